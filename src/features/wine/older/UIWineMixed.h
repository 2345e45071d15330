#pragma once

// The older mixing window: two pages of drinks, the queue, and what it costs to finish it now.

#include "features/wine/ClubWine.h"
#include "features/wine/FinishBox.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"
#include "ui/zk/SimpleTileList.h"

namespace velora {

class UIWineMixed : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void release() override;
  void update();
  void turn(int pages);
  void showColours();

  int page_ = 0;
  std::vector<WineStoreInfo> drinks_;
  std::array<WineMixingInfo, WineRules::kPlaces> places_;
  Ref<zk::SimpleTileList> drinkList_, placeList_;
  Ref<zk::BaseButton> mix_, finishAll_;
  FinishBox finish_;
  std::array<UITooltip, 4> colourTips_;
};

}  // namespace velora
