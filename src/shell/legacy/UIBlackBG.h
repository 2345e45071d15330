#pragma once

// The half-transparent sheet under the older boxes, stretched over the stage (see ScreenCtrl). Each box
// brings one of its own, see IUIModule::dim(). It keeps keys from what it covers.

#include "runtime/input/Back.h"
#include "shell/legacy/IUIModule.h"
#include "ui/trelis/Layers.h"

namespace velora {

class UIBlackBG : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override {
    skin->on(scope, rt::Back, [] {});
    keys_.take(*skin);
    showNoTween(std::move(skin));
  }
  void hide() override {
    hideNoTween();
    keys_.giveBack();
  }
  void setPos(int, int) override {}

 private:
  trelis::KeysFromBeneath keys_;
};

}  // namespace velora
