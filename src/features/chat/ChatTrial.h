#pragma once

// Trying the chat out: what velora --open does for its screens.

#include <functional>

namespace velora {

struct ChatTrial {
  /// Shakes, without the animation.
  static void shake();
  /// Shakes, and opens the chat with everybody who was found. Then it calls.
  static std::function<void()> talks(std::function<void()> then = {});
  /// Says hello to them, so that there is something to see. Not in the player's own game.
  bool greets = false;
};

}  // namespace velora
