#pragma once

// The drinks window: mixing, upgrades, and what the drinks bring.

#include "features/wine/WineListPartController.h"
#include "features/wine/WineMainDialogUI.h"
#include "features/wine/WineMixingInfoPart.h"

namespace velora {

class WineMainDialog : public WineMainDialogUI {
 public:
  /// 0 mixes, 1 upgrades, 2 tells of sales.
  void onSubItemClick(int tab);

 private:
  void onCompCreated() override;
  void onStage() override;
  void updateAll();
  void updateMoney();

  std::optional<WineListPartController> wines_;
  std::optional<WineMixingInfoPart> sales_;
  Later changed_{*this, [this] { updateAll(); }};
};

}  // namespace velora
