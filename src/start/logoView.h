#pragma once

// The first thing that a player sees: the studio's sign for a moment, then the game's picture, which stays up
// while the packs load and the version is checked.

#include "start/logoViewUI.h"

namespace velora {

class logoView : public logoViewUI {
 public:
  static constexpr int kTime = 1500;  // ms that the studio's sign is seen

  /// Shows both and calls when it is the game's turn. A missing picture changes nothing about that.
  void playZenviaLogo(std::function<void()> start);
};

}  // namespace velora
