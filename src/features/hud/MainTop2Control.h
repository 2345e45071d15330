#pragma once

// The counters for stamina, gold and money, and the panel with the hourly income.

#include "features/hud/MainHudTop2UI.h"

namespace velora {

class MainTop2Control {
 public:
  explicit MainTop2Control(MainHudTop2UI& ui);

 private:
  void updateTili();
  void updateGold();
  void updateMoney();
  void showIncome(bool open);
  void askForPotion();

  MainHudTop2UI& mui_;
  Scope scope_;
};

}  // namespace velora
