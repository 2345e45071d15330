#pragma once

// Shows any one screen of the game, for looking at it: velora --open NAME [--shot FILE].
//
// The screens that features have named (shell/GameScreen.h) open as in the game, with all that they do; any
// other layout by itself. Besides there are pages for each kind of component in all its states (Buttons,
// Texts, Bars, Lists, Dialogs, Tip, Log), for the boxes with something in them (Message, Question, Price and
// others), and for the scene (People, Club; Lights switches on the light shows of an account's club). An
// unknown name lists them all.

#include <string>
#include <vector>

namespace velora {

/// Whether it can be opened only in a club.
bool needsGame(const std::string& name);
/// Puts a screen on the stage by its own name or that of its layout or page. False for an unknown one.
bool openScreen(const std::string& name);
std::vector<std::string> screenNames();

/// Whether the player stands in the own club, and has a look.
bool isInClub();

}  // namespace velora
