#pragma once

// Calls a friend back to the game, which brings the player experience if nobody was faster. Nothing in the
// game does so yet.

#include <cstdint>

#include "shell/Act.h"

namespace velora {

class SummonTip {
 public:
  static constexpr std::uint32_t kTooLate = 0xFFFF'FFFF;  // somebody else has called the friend

  void sendTip(std::uint32_t uin);

 private:
  void onSent(std::uint32_t exp);
  /// Rises to the middle of the screen and is gone.
  void showPicture(int number);

  Busy sending_;
  Scope scope_;
};

}  // namespace velora
