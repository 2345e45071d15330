#include "features/wine/WineMainDialog.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "runtime/Runtime.h"
#include "shell/Badge.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"

namespace velora {

namespace {

/// The tab last used. It is there again when the window is opened anew.
struct LastTab {
  int index = 0;
};

}  // namespace

void WineMainDialog::onCompCreated() {
  wines_.emplace(*list_wines);
  sales_.emplace(*list_mixingWineInfo);
  tab->setSelectHandler([this] { onSubItemClick(tab->selectedIndex()); });

  for (const auto change : {EventDef::UI_WINE_MIX_TIMER, EventDef::UI_STOCK_UP_TIME,
                            EventDef::UI_WINE_STOCK_SHOW, EventDef::UPDATE_WINE_TIME}) {
    listen(scope, change, [this] { changed_(); });
  }
  listen(scope, EventDef::GOTO_UP_STOCK, [this] { changed_(); });
  for (const auto change :
       {EventDef::UI_UPDATE_MONEY, EventDef::UI_UPDATE_ALL, EventDef::UPDATE_CLUB_LEVEL}) {
    listen(scope, change, [this] {
      updateMoney();
      changed_();
    });
  }
  listen(scope, EventDef::MOBILE_WINE_MAKE, [this](int card) { wines_->onDragWine(card + 1); });
  listen(scope, EventDef::MOBILE_WINE_UPDATESTORE, [this] { wines_->onBtnAddStorage(1); });

  constexpr int kSmoothly = 100;  // ms
  rt::Runtime::current().timers().every(scope, kSmoothly, [this] { wines_->updateProgress(); });
}

void WineMainDialog::onStage() {
  WineMainDialogUI::onStage();
  onSubItemClick(rt::the<LastTab>().index);
  updateMoney();
}

void WineMainDialog::onSubItemClick(int index) {
  tab->setSelectedIndex(index);
  rt::the<LastTab>().index = index;
  list_wines->setVisible(index != 2);
  list_mixingWineInfo->setVisible(index == 2);
  if (index != 2) wines_->switchPage(index == 0 ? ItemWineRender::Mixing : ItemWineRender::Upgrading);
  updateAll();
}

void WineMainDialog::updateAll() {
  if (list_wines->visible()) {
    wines_->update();
    wines_->onPageChange();
  } else {
    sales_->updateData();
    sales_->onPageChange();
  }
  const auto drinks = rt::the<ClubWine>().getWineStoreInfo();
  showCount(*group_num, static_cast<int>(std::ranges::count_if(drinks, &ClubWine::canLevelUp)));
}

void WineMainDialog::updateMoney() {
  constexpr std::uint32_t kLimit = 10'000'000;  // more has no room
  label_gold->setText(shortAmount(InterfaceMgr::g_user->clubGold, kLimit));
  label_money->setText(shortAmount(InterfaceMgr::g_user->clubMoney, kLimit));
}

namespace {
const HudButton drinks("button_jiushui", HudButton::window<WineMainDialog>());
const GameScreen mixing("WineMain", GameScreen::window<WineMainDialog>());
const GameScreen upgrading("WineUpgrade",
                           [] { InterfaceMgr::g_nuiDialog->showNUI<WineMainDialog>()->onSubItemClick(1); });
const GameScreen sales("WineSales",
                       [] { InterfaceMgr::g_nuiDialog->showNUI<WineMainDialog>()->onSubItemClick(2); });
}  // namespace

}  // namespace velora
