/*
 * Shows the drinks window and keeps it fresh. Tab clicks, the named screens at the end and onStage
 * all lead to onSubItemClick, which shows one of two lists and then has updateAll refill the
 * visible one. Game events go through changed_ to the same updateAll, so a tab needs no event
 * wiring of its own. The tab last used lives outside the window, in LastTab.
 */
#include "features/wine/WineMainDialog.h"

#include "app/Amount.h"
#include "app/GameUser.h"
#include "runtime/Runtime.h"
#include "shell/Badge.h"
#include "shell/GameScreen.h"
#include "shell/HudButton.h"

namespace velora {

namespace {

enum Tab { Mix, Upgrade, Sales };

/// The tab last used. It is there again when the window is opened anew. Where a new player was led to does not
/// count.
struct LastTab {
  int index = Mix;
};

GameScreen::Open open(Tab tab) {
  return [tab] { InterfaceMgr::g_nuiDialog->showNUI<WineMainDialog>()->onSubItemClick(tab); };
}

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
  for (const auto change : {EventDef::UI_UPDATE_MONEY, EventDef::UI_UPDATE_ALL, EventDef::UPDATE_CLUB_LEVEL,
                            EventDef::UI_UPDATE_BAG, EventDef::UI_UPDATE_COMFORT}) {
    listen(scope, change, [this] {
      updateMoney();
      changed_();
    });
  }
  // The event counts cards from 0 and onDragWine gets numbers from 1, so card 0 arrives as 1.
  listen(scope, EventDef::MOBILE_WINE_MAKE, [this](int card) { wines_->onDragWine(card + 1); });
  listen(scope, EventDef::MOBILE_WINE_UPDATESTORE, [this] { wines_->onBtnAddStorage(1); });

  constexpr int kSmoothly = 100;  // ms
  // Between events only the progress moves; the lists are not refilled on this beat.
  rt::Runtime::current().timers().every(scope, kSmoothly, [this] { wines_->updateProgress(); });
}

void WineMainDialog::onStage() {
  WineMainDialogUI::onStage();
  onSubItemClick(InterfaceMgr::g_task->guiding() ? Mix : rt::the<LastTab>().index);
  updateMoney();
}

void WineMainDialog::onSubItemClick(int index) {
  tab->setSelectedIndex(index);
  rt::the<LastTab>().index = InterfaceMgr::g_task->guiding() ? Mix : index;
  list_wines->setVisible(index != Sales);
  list_mixingWineInfo->setVisible(index == Sales);
  // Mix and Upgrade share list_wines and differ in its page, which is switched before updateAll
  // fills it.
  if (index != Sales) wines_->switchPage(index == Mix ? ItemWineRender::Mixing : ItemWineRender::Upgrading);
  updateAll();
}

void WineMainDialog::updateAll() {
  // Visibility decides which list is filled, so onSubItemClick has to set it first.
  if (list_wines->visible()) {
    wines_->update();
    wines_->onPageChange();
  } else {
    sales_->updateData();
    sales_->onPageChange();
  }
  auto& wine = rt::the<ClubWine>();
  // mayLevelUp answers with what stands in the way, so a drink counts when that answer is empty.
  // Drinks are counted, not levels.
  showCount(*group_num, static_cast<int>(std::ranges::count_if(
                            wine.drinks(), [&](const auto& drink) { return !wine.mayLevelUp(drink.id); })));
}

void WineMainDialog::updateMoney() {
  constexpr std::uint32_t kLimit = 10'000'000;  // more has no room
  label_gold->setText(shortAmount(InterfaceMgr::g_user->clubGold, kLimit));
  label_money->setText(shortAmount(InterfaceMgr::g_user->clubMoney, kLimit));
}

namespace {
const HudButton drinks("button_jiushui", HudButton::window<WineMainDialog>());
const GameScreen mixing("WineMain", open(Mix));
const GameScreen upgrading("WineUpgrade", open(Upgrade));
const GameScreen sales("WineSales", open(Sales));
}  // namespace

}  // namespace velora
