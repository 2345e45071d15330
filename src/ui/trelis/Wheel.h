#pragma once

// Lets the mouse wheel move what a finger can.

#include <cmath>

#include "runtime/display/DisplayObject.h"
#include "runtime/input/Event.h"

namespace velora::trelis {

/// Calls with the notches that the wheel was turned towards the person over `area`. What a touchpad tells in
/// small parts adds up to whole ones. Nothing around the area hears of it.
inline void onWheel(Scope& scope, rt::DisplayObject& area, std::function<void(int notches)> turned) {
  area.on(scope, rt::PointerEvent::Wheel,
          [turned = std::move(turned), sum = 0.0](rt::PointerEvent& event) mutable {
            event.stop();
            sum -= event.wheel;
            const double whole = std::trunc(sum);
            sum -= whole;
            if (whole != 0) turned(static_cast<int>(whole));
          });
}

}  // namespace velora::trelis
