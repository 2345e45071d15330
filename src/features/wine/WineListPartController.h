#pragma once

// The cards of the 16 drinks, for mixing or for upgrades, and the mixing queue below them.
//
// A tapped drink is picked at once; that it flies to its place is for show.

#include "features/wine/FinishBox.h"
#include "features/wine/ItemWineRender.h"
#include "features/wine/WineMixingIconsController.h"
#include "features/wine/tiaojiuUI.h"

namespace velora {

class WineListPartController {
 public:
  explicit WineListPartController(tiaojiuUI& view);

  void switchPage(ItemWineRender::Page page);
  /// Shows everything anew.
  void update();
  /// The queue and the time left.
  void updateMixingTimer();
  void updateProgress() { icons_.updateProgress(); }
  void onPageChange();

  /// Drinks go by their ids.
  void onDragWine(int wineID);
  static void onBtnAddStorage(int wineID);
  static void askToUnlock(Scope& scope, int wineID);

 private:
  ItemWineRender* cardOf(int wineID) const;
  void fly(int wineID);
  void onBtnUpgrade(int wineID);
  void onBtnCancelAddStorage(int wineID);
  void finishUpStock(int wineID);
  void showFinishAllConfirmBox();

  tiaojiuUI& view_;
  WineMixingIconsController icons_;
  ItemWineRender::Page page_ = ItemWineRender::Mixing;
  FinishBox finish_;
  Scope scope_;
};

}  // namespace velora
