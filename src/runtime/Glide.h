#pragma once

// What moves between two frames, so that motion looks smooth.
//
// The game lives in frames. Between them the window lets it glide: what moves by the clock alone is shown where
// it is by now, and what is held follows the finger. Nothing begins, ends or is decided there, so a game
// without a window is the same game.
//
// Tweens and input do no more than that while it is under way. What moves in a way of its own listens to
// `moved` and reckons its place from the clock.

#include "runtime/Runtime.h"

namespace velora::rt {

class Glide {
 public:
  void run();
  static bool underWay();
  Signal<> moved;
};

}  // namespace velora::rt
