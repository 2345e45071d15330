#pragma once

// Trying the chat out: what velora --open does for its screens.

#include <functional>

namespace velora {

struct ChatTrial {
  /// Shakes, without the animation.
  static void shake();
  /// Shakes, and opens the chat with everybody who was found. The built-in world's people are said hello to.
  /// Then it calls.
  static std::function<void()> talks(std::function<void()> then = {});
};

}  // namespace velora
