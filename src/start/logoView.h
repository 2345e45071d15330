#pragma once

// The first thing that a player sees: the studio's sign for a moment, while the packs load, then the
// game's picture, which stays up until they are there and the version has been checked.

#include "start/logoViewUI.h"

namespace velora {

class logoView : public logoViewUI {
 public:
  static constexpr int kTime = 1000;  // ms that the studio's sign is seen

  /// Shows both and calls when it is the game's turn. A missing picture changes nothing about that.
  void playZenviaLogo(std::function<void()> start);
};

}  // namespace velora
