#pragma once

// Keys for developers; they work only with debugMode in the settings.
//
//   Insert        shows and hides the field for commands to the game server
//   Ctrl+Up       collects rating stars until the stamina is spent
//   Ctrl+Num .    hires somebody for the first vacant post
//   Ctrl+Num +    shows and hides the server's clock
//   Ctrl+Home     shows the version
//   Ctrl+Delete   empties the file cache

#include "runtime/input/Event.h"

namespace velora {

void developerKey(const rt::KeyEvent& event);

}  // namespace velora
