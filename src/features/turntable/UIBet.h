#pragma once

// Asks how much to bet on a vampire.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"
#include "shell/legacy/UITabGroup.h"

namespace velora {

class UIBet : public IUIModule {
 public:
  static void open(int vampire);
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void setVampire(int vampire);
  void confirm();

  int vampire_ = 0;
  UITabGroup stakes_;
  PictureAt portrait_;
};

}  // namespace velora
