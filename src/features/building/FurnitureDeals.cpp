/*
 * Keeps the purchases and sales of a visit until they are saved, in separate lists for paper money
 * and gold. A purchase is taken off the balance at once and added to unsavedMoney or unsavedGold;
 * a sale is only listed and counted by dealsInMoney(). Buying what is on the sell list, or selling
 * what was just bought, cancels the earlier deal instead of adding one. undoDeals() gives back
 * what was spent, clearDeals() just forgets it.
 */
#include "features/building/FurnitureDeals.h"

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Platform.h"
#include "app/Rented.h"
#include "app/TimeUtil.h"
#include "app/Totals.h"
#include "shell/Needs.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

const cspkg::CSResDecoration* rowOf(std::uint32_t id) {
  return ResManager::row<cspkg::CSResDecoration>(static_cast<int>(id));
}

std::int64_t memberPrice(const cspkg::CSResDecoration& row, bool bMoney) {
  // A member price needs three things: the platform, a price above 0 in the row and the player's
  // own membership. The first match wins, and it is counted in the currency that `bMoney` names.
  if (Platform::checkPlatformVIP(GDef::VIP_CALIX) && row.buyPriceInCalixVIP > 0 && user().nCalixVip > 0) {
    return row.buyPriceInCalixVIP;
  }
  if (Platform::checkPlatformVIP(GDef::VIP_VERMO) && row.buyPriceInVermoVIP > 0 && user().nVermoVip > 0) {
    return row.buyPriceInVermoVIP;
  }
  return bMoney ? row.BuyPriceInPaperMoney : row.BuyPriceInGold;
}

/// Below 0 it comes back.
void spend(std::int64_t price, bool bMoney) {
  (bMoney ? user().unsavedMoney : user().unsavedGold) += price;
  // The balance falls by what the unsaved sum rises: 1000 and 0 become 700 and 300 for a price of
  // 300, and a price of -300 turns that back.
  bMoney ? user().addMoney(-price) : user().addGold(-price);
}

/// Pieces that have an end of use are never bought back.
template <class Sales>
auto permanentSale(Sales& sales, std::uint32_t id) {
  return std::ranges::find_if(sales, [&](const auto& sale) { return sale.id == id && sale.endUseTime == 0; });
}

}  // namespace

Obstacle FurnitureDeals::mayPay(std::uint32_t frnID) const {
  const auto* row = rowOf(frnID);
  // Paper money goes first where a piece can be had for either.
  const bool bMoney = row && row->CanBuyInPaperMoney;
  if (!row || (!bMoney && !row->CanBuyInGold)) return {.text = "这件家具现在不出售"};
  // Taking back a sale costs nothing, so no balance is checked.
  if (isInSellList(frnID, bMoney)) return Obstacle::none();
  const std::int64_t price = memberPrice(*row, bMoney);
  // Sales pay in paper money only, so saving them first could not help with a price in gold.
  if (!bMoney) return needsGold(price);
  const Obstacle obstacle = needsSaving(price, "购买");
  return obstacle ? obstacle : needsMoney(price);
}

Obstacle FurnitureDeals::needsSaving(std::int64_t price, const std::string& deed) const {
  // For a price of 500 with 300 in hand and unsaved sales worth 250, the sum is 550 if nothing
  // else is open: enough after saving, so the player is told to save.
  if (user().clubMoney >= price || savedMoney() + dealsInMoney() < price) return Obstacle::none();
  return {.text = "卖家具的钱保存后才会到账，\n请先点保存再" + deed, .lacks = Obstacle::Money};
}

bool FurnitureDeals::buyFrn(std::uint32_t frnID) {
  // Checked again here, which also makes sure that the row below exists.
  if (mayPay(frnID)) return false;
  const auto* row = rowOf(frnID);
  const bool bMoney = row->CanBuyInPaperMoney;
  auto& sales = bMoney ? sellListMoney : sellListGold;
  const auto sold = permanentSale(sales, frnID);
  // A full list stops only a new purchase; taking back a sale adds no entry.
  if (sold == sales.end() && isBuyListFull()) return false;
  if (sold != sales.end()) {
    sales.erase(sold);  // the server has not paid yet
  } else {
    (bMoney ? buyListMoney : buyListGold).push_back(frnID);
    spend(memberPrice(*row, bMoney), bMoney);
  }
  // Set before the event, so that its listeners find the comfort of this piece.
  selectComfort = static_cast<int>(row->ComfortAddition);
  fire(EventDef::UI_ADDCOMFORT);
  return true;
}

bool FurnitureDeals::sellFrn(std::uint32_t frnID, std::uint32_t endUseTime) {
  const auto* row = rowOf(frnID);
  if (!row) return false;
  // Only a piece sold for gold alone goes to the gold list; one that can't be bought at all counts
  // as paper money.
  const bool bMoney = row->CanBuyInPaperMoney || !row->CanBuyInGold;
  // What was bought just now has no end of use yet: the server sets it.
  if (endUseTime == 0 && isInBuyList(frnID, bMoney)) {
    auto& bought = bMoney ? buyListMoney : buyListGold;
    // Removes a single entry, as the same model may have been bought several times.
    bought.erase(std::ranges::find(bought, frnID));
    spend(-memberPrice(*row, bMoney), bMoney);
  } else {
    // The limit holds for both lists together.
    if (sellListMoney.size() + sellListGold.size() >= kMostSales) return false;
    (bMoney ? sellListMoney : sellListGold).push_back({frnID, endUseTime});
  }
  selectComfort = static_cast<int>(row->ComfortAddition);
  fire(EventDef::UI_DELCOMFORT);
  return true;
}

bool FurnitureDeals::isInBuyList(std::uint32_t frnID, bool bMoney) const {
  const auto& list = bMoney ? buyListMoney : buyListGold;
  return std::ranges::find(list, frnID) != list.end();
}

bool FurnitureDeals::isInSellList(std::uint32_t frnID, bool bMoney) const {
  const auto& list = bMoney ? sellListMoney : sellListGold;
  return permanentSale(list, frnID) != list.end();
}

std::int64_t FurnitureDeals::dealsInMoney() const {
  // What was spent counts as negative. Sales from both lists are added, since those of gold pieces
  // pay paper money as well.
  std::int64_t sum = -user().unsavedMoney;
  for (const auto* sales : {&sellListMoney, &sellListGold}) {
    for (const Sale& sale : *sales) {
      if (const auto* row = rowOf(sale.id)) sum += row->SellPriceInPaperMoney;
    }
  }
  return sum;
}

std::int64_t FurnitureDeals::dealsInGold() {
  return -user().unsavedGold;
}

std::int64_t FurnitureDeals::savedMoney() {
  // Adds back what spend() has already taken off, so purchases of this visit don't move this
  // figure.
  return user().clubMoney - rt::the<Totals>().shortOfMoney + user().unsavedMoney;
}

std::int64_t FurnitureDeals::savedGold() {
  return user().clubGold - rt::the<Totals>().shortOfGold + user().unsavedGold;
}

void FurnitureDeals::dropOver() {
  std::vector<std::string> names;
  for (auto* sales : {&sellListMoney, &sellListGold}) {
    std::erase_if(*sales, [&names](const Sale& sale) {
      const bool over = Rented::isOver(sale.endUseTime, TimeUtil::getServerSeconds());
      // The row is there, as sellFrn() lists no ID without one.
      if (over) names.push_back(rowOf(sale.id)->Name);
      return over;
    });
  }
  Rented::tellOver(names);
}

void FurnitureDeals::clearDeals() {
  buyListMoney.clear();
  buyListGold.clear();
  sellListMoney.clear();
  sellListGold.clear();
  // The balances stay as spend() left them; only the record of it is dropped.
  user().unsavedMoney = user().unsavedGold = 0;
}

void FurnitureDeals::undoDeals() {
  // Read before clearDeals() sets them to 0. Sales need no correction, because they never raised
  // the balance.
  const std::int64_t money = user().unsavedMoney, gold = user().unsavedGold;
  clearDeals();
  user().addMoney(money);
  user().addGold(gold);
}

}  // namespace velora
