#pragma once

// What the vampire says in its tutorial, and the button with which the player agrees. Each step shows it
// anew.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIVampireGuide : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;
  /// In a friend's club it leaves room for the spy tool and the spy.
  void setPos(int x, int y) override;
};

}  // namespace velora
