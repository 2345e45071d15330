#pragma once

// Slides in at the bottom right when the player gets something that the trader takes, and goes by itself.

#include "features/shop/ExchangeManager.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/PictureAt.h"

namespace velora {

class UIExchangeTip : public IUIModule {
 public:
  static void offer(const ExchangeManager::Row& row);

  void show(Ref<rt::DisplayObject> skin) override;
  void postShow() override;

 private:
  void showRow(const ExchangeManager::Row& row);
  /// Between 100 below its place, where it can't be seen, and its place.
  void slide(bool in, std::function<void()> done);

  PictureAt materials_[4], prize_;
};

}  // namespace velora
