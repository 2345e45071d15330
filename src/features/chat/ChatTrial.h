#pragma once

// Trying the chat out: what velora --open does for its screens.

#include <functional>

namespace velora {

struct ChatTrial {
  /// Shakes, without the animation.
  static void shake();
  /// Shakes, and says hello to everybody who was found, in the open chat. Then it calls.
  static std::function<void()> talks(std::function<void()> then = {});
};

}  // namespace velora
