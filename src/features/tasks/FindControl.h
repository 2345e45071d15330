#pragma once

// Finds a control of what stands open by its name, for what points at it.

#include <string>

#include "runtime/display/Container.h"

namespace velora {

/// What the player has in front: a dialog, a window, or the HUD.
rt::Container* frontScreen();
/// The first one of this name, wherever it is. "a/b" is the one called b inside of the first a.
rt::DisplayObject* findControl(const rt::Container& in, const std::string& name);

}  // namespace velora
