/*
 * Fills a card from an offer or from a stack of the storage and passes a tap on it to the handler
 * that came with the content. Cards are used again for other entries, so each show() also resets
 * the parts that the other kind may have left visible. A stored piece with a term leaves its end
 * in end_, from which the timer counts down each second.
 */
#include "features/building/BuildingItem.h"

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "core/EventCenter.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/FurnitureSale.h"
#include "features/building/SellItemWindow.h"
#include "shell/EzDialogController.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/codes.schema.h"

namespace velora {

namespace {
constexpr std::uint32_t kRed = 0xFF9A9A, kWhite = 0xFFFFFF;
}

void BuildingItem::onCompCreated() {
  pic_card->on(scope, rt::PointerEvent::Click, [this] {
    // Called through a copy, since the handler may lead to a new show() that replaces take_ while
    // it still runs. Before the first show() it is empty and the tap does nothing.
    if (const auto take = take_) take();
  });
  listen(scope, EventDef::CLIENT_SECOND_TIMER, [this] { showTerm(); });
}

void BuildingItem::showTerm() {
  // Offers and pieces without a term have 0 here, so the timer leaves their label alone.
  if (end_ == 0) return;
  label_timeLimit->setText(Rented::timeLeft(end_, "还剩"));
  button_sell->setVisible(!Rented::isOver(end_, TimeUtil::getServerSeconds()));
}

void BuildingItem::showBoth(const FurnitureLists::Row& row, const std::string& term) {
  const bool hasSeason = row.specialType == cspkg::CS_TYPE_TIMELIMIT;
  label_timeLimit->setVisible(hasSeason || !term.empty());
  // A term of the piece itself goes before the season of the offer; with neither, the label is
  // hidden.
  label_timeLimit->setText(term.empty() ? FurnitureLists::season(row) : term);
  pic_limitedTime->setVisible(row.isLimitTime);
  label_upper->setVisible(!InterfaceMgr::g_map->checkFurnitureMax(static_cast<int>(row.SubTypeID),
                                                                  static_cast<int>(row.TypeID), false));
  pic_item->setDataSource(pictureOf(row));
}

void BuildingItem::show(const FurnitureLists::Row& offer, std::function<void()> take) {
  take_ = std::move(take);
  // Stops the countdown of a stack that this card may have shown before.
  end_ = 0;
  // Both are needed: with the flag set and limitDays 7 the card says "可用7天", with 0 days no term
  // is shown.
  const bool rented = offer.isLimitTime && offer.limitDays != 0;
  showBoth(offer, rented ? "可用" + std::to_string(offer.limitDays) + "天" : "");
  const int level = FurnitureLists::level(offer);
  const bool isLocked = bool(needsLevel(level));
  const bool isBusiness = offer.TypeID == FurnitureRow::FRN_TYPE_BUSINESS;
  const bool forMoney = sale::isForMoney(offer);
  pic_limitedSell->setVisible(offer.specialType == cspkg::CS_TYPE_TIMELIMIT);
  label_shoufei->setVisible(isBusiness);
  if (isBusiness) label_shoufei->setText(FurnitureLists::takings(offer));
  pic_lock->setVisible(isLocked);
  pic_money->setVisible(!isLocked && forMoney);
  pic_gold->setVisible(!isLocked && !forMoney);
  pic_shehua->setVisible(!isLocked);
  label_frnname->setText(isLocked ? "??" : offer.mobileName);
  label_shehua->setText(isLocked ? "" : "+" + std::to_string(offer.ComfortAddition));
  label_bottom->setVisible(true);
  // A locked card names the level instead of the price, such as "12级解锁" for level 12.
  label_bottom->setText(isLocked ? std::to_string(level) + "级解锁"
                                 : FurnitureLists::price(sale::price(offer)));
  // Red marks whatever stands in the way of buying, not just a lack of money. It is only a hint,
  // as take() asks again at the tap.
  label_bottom->setColor(isLocked || rt::the<FurnitureDeals>().mayPay(offer.ID) ? kRed : kWhite);
  label_count->setVisible(false);
  button_sell->setVisible(false);
}

void BuildingItem::show(const FurnitureLists::Stack& stack, std::function<void()> take) {
  take_ = std::move(take);
  const auto* row = ResManager::row<cspkg::CSResDecoration>(stack.id);
  if (!row) return;
  end_ = stack.endUseTime;
  showBoth(*row, end_ != 0 ? Rented::timeLeft(end_, "还剩") : "");
  // The parts are of different classes, so the list has to name their common base.
  for (trelis::Component* no : std::initializer_list<trelis::Component*>{
           pic_limitedSell.get(), pic_lock.get(), pic_money.get(), pic_gold.get(), label_bottom.get()}) {
    no->setVisible(false);
  }
  label_frnname->setText(row->Name);
  label_count->setVisible(true);
  label_count->setText("x" + std::to_string(stack.number));
  pic_shehua->setVisible(true);
  label_shehua->setText(std::to_string(row->ComfortAddition));
  label_shoufei->setVisible(false);
  button_sell->setVisible(true);
  // Copies of the two values, because `stack` is a reference that need not outlive this call.
  button_sell->setClickHandler([id = stack.id, end = stack.endUseTime] {
    InterfaceMgr::g_nuiDialog->showNUI<SellItemWindow>()->setSellItemID(id, end);
  });
  // After the button was made visible: it is hidden again here if the term is over, and stays for
  // a piece without a term.
  showTerm();
}

}  // namespace velora
