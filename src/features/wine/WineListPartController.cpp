/*
 * Turns taps on the drink cards into calls of the wine model, and draws the cards and the queue
 * from its state. Cards are found by id through cellOf(), and a rendered cell finds its drink
 * through wineOf(), so the two must stay inverse. switchPage() sets the sizes for mixing or
 * upgrades and redraws; update() does the cards and then the queue, and updateMixingTimer() the
 * queue alone. Actions ask the model for an obstacle first or leave the question to the window
 * they open.
 */
#include "features/wine/WineListPartController.h"

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/wine/OneWineUplevelConfirm.h"
#include "features/wine/SpecialWineDescribe.h"
#include "features/wine/StorageUpdateConfirm.h"
#include "runtime/Runtime.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

ClubWine& wine() {
  return rt::the<ClubWine>();
}

bool guiding() {
  return InterfaceMgr::g_task->getNewbieTaskID() != 0;
}

// A page shows four drinks above the next four; the list lays its cells out in two long rows.
constexpr int kColumns = 8, kOfPage = 4;
// Drink 5 has place 4, on page 0 in row 1, so its cell is 8; drink 9 has place 8, on page 1 in row
// 0, so its cell is 4.
int cellOf(int wineID) {
  const int place = wineID - 1, page = place / kColumns, row = place / kOfPage % 2;
  return row * kColumns + page * kOfPage + place % kOfPage;
}
// The way back: cell 8 is row 1, column 0 and gives 4 + 1 = 5; cell 4 is row 0, column 4 and gives
// 8 + 1 = 9.
int wineOf(int cell) {
  const int row = cell / kColumns, column = cell % kColumns;
  return column / kOfPage * kColumns + row * kOfPage + column % kOfPage + 1;
}

}  // namespace

WineListPartController::WineListPartController(tiaojiuUI& view) : view_(view), icons_(*view.list_tiaojiu) {
  view_.list_wines->renderHandler = [this](trelis::Component& cell, int index) {
    auto& card = dynamic_cast<ItemWineRender&>(cell);
    const int id = wineOf(index);
    card.group_item->setClickHandler([this, id] {
      // A drink the store does not find is offered for unlocking on either page; a tap mixes a
      // found one on the mixing page only.
      if (!wine().getWineStoreInfoByID(id)) return askToUnlock(scope_, id);
      if (page_ == ItemWineRender::Mixing) onDragWine(id);
    });
    card.button_unlock->setClickHandler([this, id] { askToUnlock(scope_, id); });
    card.button_shengji->setClickHandler([this, id] { onBtnUpgrade(id); });
    card.button_shengjikucun->setClickHandler([this, id] { onBtnAddStorage(id); });
    card.button_cancle->setClickHandler([this, id] { onBtnCancelAddStorage(id); });
    card.button_zhijiewancheng->setClickHandler([this, id] { finishUpStock(id); });
  };
  // The records are empty and serve only to give the list its number of cells, since a card's
  // drink follows from its index.
  view_.list_wines->setDataSource(
      trelis::Value::List(WineRules::kDrinks, trelis::Value(trelis::Value::Record{})));
  view_.list_wines->on(scope_, rt::Event::Change, [this](rt::Event&) { onPageChange(); });
  view_.button_Complete->setClickHandler([this] { showFinishAllConfirmBox(); });
  view_.button_dsc->setClickHandler([] { InterfaceMgr::g_nuiDialog->showNUI<SpecialWineDescribe>(); });
}

// Null when the list has no card at that cell, so callers must check.
ItemWineRender* WineListPartController::cardOf(int wineID) const {
  return dynamic_cast<ItemWineRender*>(view_.list_wines->getOneComponent(cellOf(wineID)));
}

void WineListPartController::switchPage(ItemWineRender::Page page) {
  // Set before update(), which reads it for every card and for the time left.
  page_ = page;
  const bool mixing = page == ItemWineRender::Mixing;
  constexpr double kGap = 6;
  const double row = mixing ? ItemWineRender::kHeight : ItemWineRender::kUpgradeHeight;
  // Two rows and the gap between them: 2 * 132 + 6 = 270 for mixing, 2 * 182 + 6 = 370 for
  // upgrades.
  view_.list_wines->setHeight(2 * row + kGap);
  view_.list_wines->setSpaceXY(7, kGap, row);
  view_.pager->setY(view_.list_wines->y() + 2 * row + kGap + 2);
  view_.list_tiaojiu->setVisible(mixing);
  view_.part_desc->setVisible(mixing);
  update();
}

void WineListPartController::onPageChange() {
  view_.pager->updatePage(view_.list_wines->curPageIndex(), view_.list_wines->totalPage());
}

void WineListPartController::update() {
  // Any drink at work on its storage takes the storage button from all the cards.
  const bool growing = wine().getStockID() != 0;
  for (const WineStoreInfo& drink : wine().getWineStoreInfo()) {
    if (ItemWineRender* card = cardOf(drink.id)) card->show(drink, page_, growing);
  }
  updateMixingTimer();
}

void WineListPartController::updateMixingTimer() {
  icons_.update();
  const double left = wine().getMixWineTime();
  view_.part_timeleft->setVisible(page_ == ItemWineRender::Mixing && left > 0);
  view_.label_time->setText(TimeUtil::UintToTime(static_cast<std::uint32_t>(left)));
}

// --- mixing ---

void WineListPartController::onDragWine(int wineID) {
  if (const Obstacle obstacle = wine().mayMix(wineID)) {
    // A lack of room is shown by shaking the card; other obstacles are put in words.
    if (obstacle.lacks != Obstacle::Room) return obstacle.tell();
    if (ItemWineRender* card = cardOf(wineID)) card->shake();
    return;
  }
  // The flight goes first, so that its landing place is read before the drink can join the queue.
  fly(wineID);
  wine().mixWine(wineID);
}

void WineListPartController::fly(int wineID) {
  constexpr int kFlight = 1000;
  constexpr double kRise = 20;
  ItemWineRender* card = cardOf(wineID);
  const auto* drink = wine().getWineStoreInfoByID(wineID);
  // Without a card there is nothing to fly from, but the caller mixes the drink all the same.
  if (!card || !drink) return;
  // The copy becomes a child of view_, so the icon's corner is needed in the coordinates of view_.
  const rt::Point start = card->pic_icon->convert({0, 0}, view_);
  const rt::Point slot = icons_.getWineMixingLength();
  const auto copy = make<trelis::Image>("res/wine/" + std::to_string(drink->row().resId1) + ".png");
  copy->setSize(60, 60);
  // On its way the copy passes over other controls and must not catch their taps.
  copy->setTakesPointer(false);
  view_.addElement(copy, start.x, start.y);
  auto& tweens = rt::Runtime::current().tweens();
  // Each flight holds on to its own copy, so quick taps in a row remove the right picture each
  // time.
  tweens.to(scope_, copy, kFlight,
            {{rt::prop::x, view_.list_tiaojiu->x() + slot.x + 5},
             {rt::prop::y, view_.list_tiaojiu->y() + slot.y + 6}},
            {.onEnd = [this, copy] { view_.removeElement(copy); }});

  view_.label_flyMoney->setText("-" + std::to_string(drink->row().costPerUnitWine));
  view_.label_flygold->setText("+" +
                               TimeUtil::getFormatedCountDown(drink->row().produceTimeInSecondPerUnitWine));
  // Just right of the copy, which is 60 wide.
  view_.group_fly->setPosition(start.x + 62, start.y + 6);
  view_.group_fly->setVisible(true);
  tweens.to(scope_, view_.group_fly, kFlight, {{rt::prop::y, start.y + 6 - kRise}},
            {.onEnd = [this] { view_.group_fly->setVisible(false); }});
  fire(EventDef::MOBILE_MIXINGWINE);
}

void WineListPartController::showFinishAllConfirmBox() {
  // At club level 1 everything is finished for 0 gold and without a question.
  if (InterfaceMgr::g_user->clubLevel == 1) return wine().finishAllWineMixing(0);
  finish_.ask([] { return wine().getAllWineMixFshGold(); },
              [](int gold) { wine().finishAllWineMixing(gold); });
}

// --- upgrades ---

void WineListPartController::askToUnlock(Scope& scope, int wineID) {
  if (guiding()) return;
  if (const Obstacle obstacle = wine().mayUnlock(wineID)) return obstacle.tell();
  // A locked drink may not be in the store, so a record with nothing but the id serves to reach
  // its table row.
  const WineStoreInfo drink{.id = wineID};
  // Widened before the minus, which would wrap on an unsigned 32-bit price: 500 has to become
  // -500.
  GameUtil::showMoneyUIYesNo(scope, "解锁需要花费钞票", -std::int64_t{drink.row().unlockRequirePaperMoney},
                             [wineID] { wine().unlockWine(wineID); });
}

void WineListPartController::onBtnUpgrade(int wineID) {
  InterfaceMgr::g_nuiDialog->showNUI<OneWineUplevelConfirm>()->setContext(wineID);
}

void WineListPartController::onBtnAddStorage(int wineID) {
  const auto* drink = wine().getWineStoreInfoByID(wineID);
  if (!drink) return;
  // With all units built the window stays shut, and mayAddStock() is asked only for the words to
  // tell.
  if (drink->stockCount >= WineRules::kMostUnits) return wine().mayAddStock(wineID).tell();
  InterfaceMgr::g_nuiDialog->popupNUI<StorageUpdateConfirm>()->setContext(wineID);
}

void WineListPartController::onBtnCancelAddStorage(int wineID) {
  wine().cancelUpStock(wineID);
}

void WineListPartController::finishUpStock(int wineID) {
  if (guiding()) return;
  // finish_ also serves the question about mixing, and follows the price of whichever was asked
  // last.
  finish_.ask([wineID] { return wine().getStockGold(wineID); },
              [wineID](int gold) { wine().finishUpStock(wineID, gold); });
}

}  // namespace velora
