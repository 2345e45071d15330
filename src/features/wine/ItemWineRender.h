#pragma once

// The card of a drink.

#include "features/wine/ItemWineRenderUI.h"
#include "features/wine/WineStore.h"

namespace velora {

class ItemWineRender : public ItemWineRenderUI {
 public:
  enum Page { Mixing, Upgrading };
  static constexpr int kHeight = 132, kUpgradeHeight = 182;

  /// `growing` says that some drink is getting more room: only one can at a time.
  void show(const WineStoreInfo& drink, Page page, bool growing);
  /// Says no without words.
  void shake();

 private:
  void showStock(const WineStoreInfo& drink);
  Scope shaking_;
};

}  // namespace velora
