/*
 * Shows price, time and barrels for one more batch of room, and starts the work on the player's
 * yes. The drink's id is kept in wineID_, with which each change of money or timers runs
 * setContext() again, so calling it repeatedly must do no harm.
 */
#include "features/wine/StorageUpdateConfirm.h"

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/tasks/INewbieTask.h"
#include "features/wine/UpgradeMaterials.h"
#include "shell/GameScreen.h"

namespace velora {

void StorageUpdateConfirm::onCompCreated() {
  button_ok->setClickHandler([this] {
    ClubWine& wine = rt::the<ClubWine>();
    if (const Obstacle obstacle = wine.mayAddStock(wineID_)) return obstacle.tell();
    close();
    wine.upWineStock(wineID_);
    // Reported only once the obstacle check has passed and the work has been asked for.
    g_newbieTask->newbieTaskFinish(INewbieTask::BTN_CLICK_WINESTORE_FINISH);
  });
  button_cancel->setClickHandler([this] { close(); });
  for (const auto change :
       {EventDef::UI_UPDATE_MONEY, EventDef::UI_WINE_MIX_TIMER, EventDef::UPDATE_WINE_TIME}) {
    listen(scope, change, [this] { setContext(wineID_); });
  }
}

void StorageUpdateConfirm::setContext(int wineID) {
  wineID_ = wineID;
  const auto* drink = rt::the<ClubWine>().getWineStoreInfoByID(wineID);
  if (!drink) return;
  const auto need = drink->stockNeed();
  pic_item->setDataSource("res/wine/" + std::to_string(drink->row().resId1) + ".png");
  label_text->setMarkup(needed(need.papaerMoney, InterfaceMgr::g_user->clubMoney));
  label_time->setText(TimeUtil::getFormatedCountDown(need.time));
  for (int i = 0; i < WineRules::kMostUnits; ++i) {
    auto* barrel = group_kucun->child<trelis::Clip>(std::to_string(i));
    // With a stockCount of 3, barrels 0 to 2 get frame 0, barrel 3, the one to be gained, frame 1,
    // and the rest frame 2.
    if (barrel) barrel->setFrame(i < drink->stockCount ? 0 : i == drink->stockCount ? 1 : 2);
  }
  // The bar spans all kMostUnits batches, not just the room there is now. A batch counts as at
  // least 1 to keep the divisor from 0.
  const double all = WineRules::kMostUnits * std::max(drink->row().numberPerUnitWine, 1u);
  group_kucun->bar_stock->setValue(drink->curStoreNum / all);
  group_kucun->bar_preStock->setVisible(false);
}

namespace {
const GameScreen screen("WineStorage",
                        [] { InterfaceMgr::g_nuiDialog->showNUI<StorageUpdateConfirm>()->setContext(1); });
}  // namespace

}  // namespace velora
