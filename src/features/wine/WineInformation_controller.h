#pragma once

// Shows one drink in a panel, and does what its buttons say. Whoever shows the panel calls update() after
// each change.

#include "features/wine/Part_WineInfoUI.h"
#include "features/wine/WineStore.h"

namespace velora {

class WineInformation_controller {
 public:
  explicit WineInformation_controller(Part_WineInfoUI& view);

  bool visible() const { return view_.visible(); }
  void setVisible(bool visible) { view_.setVisible(visible); }
  void update(const WineStoreInfo& drink);
  void onBtnAddStorage();

 private:
  void mix();

  Part_WineInfoUI& view_;
  int wineID_ = 0;
};

}  // namespace velora
