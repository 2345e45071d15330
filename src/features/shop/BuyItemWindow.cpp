/*
 * Runs one dialog for three deals: buying an item, buying furniture and selling an item. The
 * static entry points turn a table row into a Ware, which setWare puts on screen with a count of
 * 1. Taps and held buttons change the count through setCount, which keeps it between 1 and most()
 * and redraws the total. onOK checks a purchase once more, closes the window and sends the request
 * that fits the deal.
 */
#include "features/shop/BuyItemWindow.h"

#include <algorithm>

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "club/Pictures.h"
#include "features/shop/BagRules.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/items.schema.h"

namespace velora {

namespace {

const GameScreen buying("BuyItem", [] { BuyItemWindow::buy(10501); });
const GameScreen selling("SellGoods", [] { BuyItemWindow::sell(10601); });

constexpr std::uint32_t kShort = 0xFF5A5A;  // what the purse does not pay

/// Whether the club may hold so many more of a piece, with those in storage. With `tell` the player is told why
/// not.
bool hasRoom(std::uint32_t piece, int count, bool tell) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(piece);
  // A piece without a row, or a club that is not the player's own, passes without a check.
  // Otherwise the pieces already owned and the new ones are counted together.
  return !row || !GameMap::isOwnClub() ||
         map().checkFurnitureMax(static_cast<int>(row->SubTypeID), static_cast<int>(row->TypeID), tell,
                                 user().getFrnNum(piece) + count);
}

}  // namespace

// Takes the least of what the purse pays, 99 and the room left in the bag. With a purse of 1000, a
// price of 30 and 9990 held, 33 could be paid but only 9 fit. A price of 0 skips the division and
// leaves the count as chosen.
int DealCount::mostToBuy(int chosen, std::uint32_t purse, std::uint32_t price, int held) {
  const std::uint32_t paid = price > 0 ? std::min<std::uint32_t>(purse / price, kMostInADeal) : 0;
  return std::max(chosen, std::min(static_cast<int>(paid), BagRules::kMostOfAKind - held));
}

Obstacle DealCount::mayBuy(std::int64_t total, BuyWith with, int held) {
  // A full stack is reported before the purse is looked at. How many are being bought does not
  // matter here, as mostToBuy limits that.
  if (held >= BagRules::kMostOfAKind) return {.text = "物品已经达到最大叠加数量，无法再继续购买"};
  return with == BuyWith::Gold ? needsGold(total) : needsMoney(total);
}

// --- what it is about ---

void BuyItemWindow::open(Ware ware) {
  InterfaceMgr::g_nuiDialog->showNUI<BuyItemWindow>()->setWare(std::move(ware));
}

void BuyItemWindow::buy(std::uint32_t item) {
  const auto* row = ResManager::row<cspkg::CSResPackage>(item);
  if (!row) return;
  // An item that can be had for paper money is offered for that, and for gold otherwise. Furniture
  // goes the other way round and prefers gold.
  const bool paper = row->canBuyInPaperMoney != 0;
  open({Deal::BuyItem, item, paper ? row->priceInPaperMoney : row->priceInGold,
        paper ? BuyWith::PaperMoney : BuyWith::Gold, row->name, row->desc, pictureOf(*row)});
}

void BuyItemWindow::buyFurniture(std::uint32_t piece) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(piece);
  if (!row || !hasRoom(piece, 1, true)) return;
  const bool gold = row->CanBuyInGold != 0;
  open({Deal::BuyFurniture, piece, gold ? row->BuyPriceInGold : row->BuyPriceInPaperMoney,
        gold ? BuyWith::Gold : BuyWith::PaperMoney, row->Name, row->Desc, pictureOf(*row)});
}

void BuyItemWindow::sell(std::uint32_t item) {
  const auto* row = ResManager::row<cspkg::CSResPackage>(item);
  if (!row) return;
  open({Deal::SellItem, item, row->recyclePrice, BuyWith::PaperMoney, row->name, row->desc, pictureOf(*row)});
}

void BuyItemWindow::setWare(Ware ware) {
  ware_ = std::move(ware);
  count_ = 1;
  // Stops a button still held for the previous ware, whose timer would go on changing the new
  // count.
  holding_.end();
  pic_item->setDataSource(ware_.picture);
  label_name->setText(ware_.name);
  text_ItemDesc->setText(ware_.description);
  const int sign = ware_.with == BuyWith::Gold ? 0 : 1;
  vs_priceTypeSingle->setSelectedIndex(sign);
  vs_priceTypeTotal->setSelectedIndex(sign);
  label_priceSingle->setText(std::to_string(ware_.price));
  button_OK->setLabel(ware_.deal == Deal::SellItem ? "出售" : "购买");
  showCount();
}

// --- counting ---

std::uint32_t BuyItemWindow::purse() const {
  return ware_.with == BuyWith::Gold ? InterfaceMgr::g_user->clubGold : InterfaceMgr::g_user->clubMoney;
}

int BuyItemWindow::held() const {
  if (ware_.deal == Deal::BuyFurniture) return InterfaceMgr::g_user->getFrnNum(ware_.id);
  const auto* item = InterfaceMgr::g_user->getBagItem(ware_.id);
  return item ? static_cast<int>(item->number) : 0;
}

int BuyItemWindow::most() const {
  if (ware_.deal == Deal::SellItem) return std::max(count_, std::min(held(), DealCount::kMostInADeal));
  int most = DealCount::mostToBuy(count_, purse(), ware_.price, held());
  // Goes down from what purse and bag allow until the club has room, without telling the player.
  // If 12 could be paid but only 4 fit, the result is 4. It stops at the present count.
  if (ware_.deal == Deal::BuyFurniture) {
    while (most > count_ && !hasRoom(ware_.id, most, false)) --most;
  }
  return most;
}

void BuyItemWindow::setCount(int count) {
  // most() never returns less than count_, which starts at 1, so the upper bound cannot fall below
  // the lower one, as std::clamp requires.
  count_ = std::clamp(count, 1, most());
  showCount();
}

void BuyItemWindow::showCount() {
  // Multiplied in 64 bits, because a price of 100,000,000 times 99 would not fit into 32.
  const std::uint64_t total = std::uint64_t{ware_.price} * static_cast<std::uint64_t>(count_);
  label_itemCount->setText(std::to_string(count_));
  label_priceAll->setText(std::to_string(total));
  label_priceAll->setColor(
      ware_.deal != Deal::SellItem && total > purse() ? kShort : label_priceSingle->format().colour);
  button_add->setVisible(count_ < most());
}

// A click counts by one, while holding counts on a timer every 100 ms by the time held. The step
// is 0 for the first 500 ms, so a short tap is not counted twice, then 1, and 2 from 1000 ms on.
void BuyItemWindow::hold(trelis::Button& button, int way) {
  button.setClickHandler([this, way] { setCount(count_ + way); });
  const auto begin = [this, way] {
    rt::Runtime& runtime = rt::Runtime::current();
    // Ends a timer that may still run, so that two never count at the same time.
    holding_.end();
    since_ = runtime.clock().now();
    runtime.timers().every(holding_, DealCount::kHoldStep, [this, way] {
      setCount(count_ + way * DealCount::step(rt::Runtime::current().clock().now() - since_));
    });
  };
  button.on(scope, rt::PointerEvent::Press, begin);
  // Coming back onto the button while still pressed starts again from the slowest step, as rolling
  // out ended the timer.
  button.on(scope, rt::PointerEvent::RollOver, [begin](const rt::PointerEvent& event) {
    if (event.held) begin();
  });
  for (const auto& end : {rt::PointerEvent::Release, rt::PointerEvent::RollOut}) {
    button.on(scope, end, [this] { holding_.end(); });
  }
}

// --- dealing ---

void BuyItemWindow::onCompCreated() {
  hold(*button_add, 1);
  hold(*button_minus, -1);
  button_OK->setClickHandler([this] { onOK(); });
  button_close->setClickHandler([this] { close(); });
}

void BuyItemWindow::onOK() {
  if (ware_.deal == Deal::SellItem) {
    close();
    // The request runs in the scope of g_ui, not in that of this window, which has just been
    // closed.
    return sendSellItem(InterfaceMgr::g_ui->scope, {ware_.id, count_});
  }
  const std::int64_t total = std::int64_t{ware_.price} * count_;
  // Purse and stack are checked again at the moment of buying, since even a count of 1 may cost
  // too much. If a check fails the window stays open.
  if (const Obstacle obstacle = DealCount::mayBuy(total, ware_.with, held())) return obstacle.tell();
  if (ware_.deal == Deal::BuyFurniture && !hasRoom(ware_.id, count_, true)) return;
  close();
  const ItemToBuy ware{ware_.id, count_};
  if (ware_.deal == Deal::BuyFurniture) return sendBuyFrn(InterfaceMgr::g_ui->scope, ware, ware_.with);
  sendBuyItemsVec(InterfaceMgr::g_ui->scope, {ware}, ware_.with);
}

}  // namespace velora
