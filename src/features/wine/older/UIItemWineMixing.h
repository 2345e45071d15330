#pragma once

// A place of the mixing queue in the older mixing window.

#include "features/wine/WineMixed.h"
#include "features/wine/older/SkinCell.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class UIItemWineMixing : public SkinCell {
 public:
  UIItemWineMixing() : SkinCell("item_tiaojiuchao") {}

 private:
  void initView() override;
  void updateView() override;
  void showMark(const cspkg::CSSpecialWineQueueElement& mark);
  void updateBar();

  int place_ = 0;
  Ref<zk::BaseButton> cancel_, expand_;
  std::optional<UIBarview> bar_;
  Ref<trelis::Image> picture_, ordered_;
  UITooltip tip_, markTip_;
};

}  // namespace velora
