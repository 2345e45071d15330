#pragma once

// What a finger means that is laid on the stage. Fingers are broad: whatever hears clicks takes them on at
// least kFinger units each way, however small it is drawn, unless something else that can be tapped lies
// under the finger.

#include "runtime/display/Stage.h"

namespace velora::rt {

constexpr double kFinger = 44;

/// How far a finger may slip while it taps. What moves further drags, and taps nothing.
constexpr double kSlip = 16;

/// What takes a finger that means this box.
Rect forFinger(const Rect& box);

/// The object at a place of the stage, or a small one right beside it; none for the bare stage.
DisplayObject* touched(Stage& stage, Point at);

/// The front-most button at a place that is there, but takes no taps now; or none.
DisplayObject* asleep(Stage& stage, Point at);

}  // namespace velora::rt
