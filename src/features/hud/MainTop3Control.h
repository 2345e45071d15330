#pragma once

// What the club is worth to its guests: its comfort, and the day's rating with the way to the vampires.

#include "features/hud/MainHudTop3UI.h"

namespace velora {

class MainTop3Control {
 public:
  explicit MainTop3Control(MainHudTop3UI& ui);

 private:
  void updateComfort();
  void updateEvalution();

  MainHudTop3UI& mui_;
  Scope scope_;
};

}  // namespace velora
