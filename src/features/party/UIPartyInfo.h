#pragma once

// How the player stands at parties, in the upper left corner: charm and credit.

#include "shell/legacy/IUIModule.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UINumber.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIPartyInfo : public IUIModule {
 public:
  void show(Ref<rt::DisplayObject> skin) override;

 private:
  void updatePartyData();

  Ref<UINumber> credit_;
  std::optional<UIBarview> charm_;
  std::array<UITooltip, 3> tips_;
};

}  // namespace velora
