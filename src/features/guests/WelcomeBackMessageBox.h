#pragma once

// Tells what the club earned while the player was away. Closed, it throws the money on the club's floor, to be
// picked up; in another place the player has it at once.

#include <cstdint>

#include "features/guests/WelcomeBackMessageBoxUI.h"

namespace velora {

class WelcomeBackMessageBox : public WelcomeBackMessageBoxUI {
 public:
  /// The money is held as pending already (GameUser).
  void setContext(std::uint32_t money);

 private:
  void onCompCreated() override;
  void throwMoney();
  std::uint32_t money_ = 0;
};

}  // namespace velora
