#pragma once

// The Halloween adventure: five stages, each with a present of the club and one of the farm.

#include <array>

#include "features/activities/HalloweenActivity.h"
#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIHalloweenAct : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void updateHalloweenActInfo();

  std::array<UITooltip, HalloweenActivity::kStages.size()> clubTips_, farmTips_;
};

}  // namespace velora
