#pragma once

// The half-transparent sheet under the older boxes, stretched over the stage (see ScreenCtrl). Each box
// brings one of its own, see IUIModule::dim().

#include "runtime/input/Back.h"
#include "shell/legacy/IUIModule.h"

namespace velora {

class UIBlackBG : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    skin->on(scope, rt::Back, [] {});
    showNoTween(std::move(skin));
  }
  void hide() override { hideNoTween(); }
  void setPos(int, int) override {}
};

}  // namespace velora
