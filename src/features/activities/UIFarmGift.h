#pragma once

// A present of the Halloween adventure has gone into the bag of a partner's farm game.

#include "shell/legacy/IUIModule.h"

namespace velora {

class UIFarmGift : public IUIModule {
 public:
  static void open();
  /// Opens the farm game's page.
  static void goToFarm();

  void show(Ref<rt::DisplayObject> skin) override;
};

}  // namespace velora
