#pragma once

// What the player has opened over a club, whichever kind of screen it is.

#include <functional>

#include "shell/legacy/IUIModule.h"
#include "ui/trelis/Screens.h"

namespace velora {

/// Whether an older screen is one that the player can close, as no part of the display is.
bool isWindow(const IUIModule& screen);

/// Closes all windows, also those that are still to be shown, but for one that `stays`.
void closeWindows(const std::function<bool(const trelis::NitekoWindow&)>& stays);

}  // namespace velora
