/*
 * Binds the buttons of a drink panel once, and lets them act on whichever drink update() showed
 * last. That drink is known by wineID_ alone, so each action finds its present state in the store.
 * Mixing passes the tutorial and then mayMix(), while more storage goes the same way as from the
 * drink list.
 */
#include "features/wine/WineInformation_controller.h"

#include "app/TimeUtil.h"
#include "features/tasks/INewbieTask.h"
#include "features/wine/ClubWine.h"
#include "features/wine/OneWineUplevelConfirm.h"
#include "features/wine/WineListPartController.h"
#include "features/wine/tongUI.h"
#include "runtime/Runtime.h"
#include "runtime/text/Markup.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

}  // namespace

WineInformation_controller::WineInformation_controller(Part_WineInfoUI& view) : view_(view) {
  view_.button_mix->setClickHandler([this] { mix(); });
  view_.button_addStorage->setClickHandler([this] { onBtnAddStorage(); });
  view_.btn_cancelStorUp->setClickHandler([this] { wine().cancelUpStock(wineID_); });
  view_.button_upgrade->setClickHandler([this] {
    // The id is 0 until the first update(), when there is no drink to upgrade yet.
    if (wineID_ != 0) InterfaceMgr::g_nuiDialog->showNUI<OneWineUplevelConfirm>()->setContext(wineID_);
  });
}

void WineInformation_controller::onBtnAddStorage() {
  WineListPartController::onBtnAddStorage(wineID_);
}

void WineInformation_controller::update(const WineStoreInfo& drink) {
  wineID_ = drink.id;
  const auto& row = drink.row();
  view_.label_winename->setText(row.name);
  view_.button_upgrade->setVisible(ClubWine::canLevelUp(drink));
  view_.button_addStorage->setVisible(!drink.isStockUp);
  view_.btn_cancelStorUp->setVisible(drink.isStockUp);
  view_.label_money->setText(std::to_string(row.costPerUnitWine));
  view_.label_time->setText(TimeUtil::getFormatedCountDown(row.produceTimeInSecondPerUnitWine));
  const double batch = std::max(row.numberPerUnitWine, 1u);
  const double stock = drink.curStoreNum / batch;
  // Stock and what is to come, counted in batches, with the sum held to the room there is.
  const double coming = std::min(drink.curStoreNum + drink.addStoreNum, drink.maxStoreNum()) / batch;
  for (int i = 0; auto* barrel = view_.group_kucun->child<tongUI>("item" + std::to_string(i)); ++i) {
    // A stock of 2.5 batches fills barrels 0 and 1, half fills barrel 2 and leaves the others
    // empty.
    barrel->bar_stock->setValue(std::clamp(stock - i, 0.0, 1.0));
    barrel->bar_preStock->setValue(std::clamp(coming - i, 0.0, 1.0));
    // Frame 3 is for barrels the drink has, 2 for the next one to be gained, 1 for those after it.
    barrel->clip_bkg->setFrame(i < drink.stockCount ? 3 : i == drink.stockCount ? 2 : 1);
  }
  for (int i = 0; auto* star = view_.group_level->child<trelis::Clip>("item" + std::to_string(i)); ++i) {
    star->setFrame(i < drink.level ? 0 : 1);
  }
}

void WineInformation_controller::mix() {
  const auto* drink = wine().getWineStoreInfoByID(wineID_);
  if (!drink) return;
  const bool guided = InterfaceMgr::g_task->guiding();
  // While guided, nothing is mixed unless the tutorial accepts this very drink. Outside the
  // tutorial it is not asked at all, as the left side already decides.
  if (guided && !g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_ADD_WINE, wineID_)) return;
  if (const Obstacle obstacle = wine().mayMix(wineID_)) return obstacle.tell();
  wine().mixWine(wineID_);
}

}  // namespace velora
