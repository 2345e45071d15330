#pragma once

// Tells which vampire is coming.

#include "features/vampires/VampireWelcomeWindowUI.h"

namespace velora {

class VampireWelcomeWindow : public VampireWelcomeWindowUI {
 public:
  /// `closed` is called once, when the player has read it, or when another window has lain over this one
  /// until the next vampire is announced in it.
  void setVampire(int type, std::function<void()> closed);

 private:
  void onCompCreated() override;
  std::function<void()> closed_;
};

}  // namespace velora
