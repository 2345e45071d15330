#pragma once

// Shows any one screen of the game, for looking at it: velora --open NAME [--shot FILE].
//
// Besides the game's screens there are pages for each kind of component in all its states (Buttons, Texts,
// Bars, Lists, Dialogs, Tip, Log), for the boxes with something in them (Message, Question, Price and
// others), and for the scene (People, Club). An unknown name lists them all.

#include <string>
#include <vector>

namespace velora {

/// Puts a screen on the stage by the name of its layout or page. False for an unknown one.
bool openScreen(const std::string& name);
std::vector<std::string> screenNames();

}  // namespace velora
