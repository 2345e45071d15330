#pragma once

// The first thing that a player sees: the game's picture, which stays up while the packs load and the version is
// checked.

#include "start/logoUI.h"

namespace velora {

class logoView : public logoUI {
 public:
  static constexpr int kTime = 1500;  // ms that it is seen at least

  /// Fades the picture in and calls once it has been seen. A missing picture changes nothing about that.
  void playZenviaLogo(std::function<void()> start);
};

}  // namespace velora
