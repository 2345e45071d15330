#pragma once

// What members of the platform get at Halloween: three pieces of furniture, and an outfit.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIHalloweenGift : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void dispByPlatform();
  void showGifts();

  bool mayClaim_ = false;
};

}  // namespace velora
