#pragma once

// Escape and the device's back key.
//
// The key goes to the front-most thing on the stage that hears Back: the button that closes a screen, or
// cancels; or what keeps the player from all that lies behind it, such as the sheet that a box darkens the
// screen with. So a screen that can't be closed now does nothing.
//
//   <Button back="true" …/>              in layouts; a closing button's look has it
//   closingButton("btn_queding", …);     in older screens

#include "runtime/display/Container.h"

namespace velora::rt {

inline constexpr EventType<Event> Back{"back"};

/// For a button. One that is grey or can't be seen keeps the key and does nothing.
void pressedByBack(Scope& scope, DisplayObject& button);

/// Gives the key to whoever it is for. False when nobody in `screen` hears it.
bool goBack(const Container& screen);

}  // namespace velora::rt
