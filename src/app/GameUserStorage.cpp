// What the player keeps: the bag, the storage, and the purchases and sales of a visit to the building mode.

#include <algorithm>

#include "app/GDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Platform.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

template <class List>
auto withId(List& list, std::uint32_t id) {
  return std::find_if(list.begin(), list.end(), [&](const auto& entry) { return entry.id == id; });
}

/// Pieces that have an end of use are never bought back.
template <class Sales>
auto permanentSale(Sales& sales, std::uint32_t id) {
  return std::find_if(sales.begin(), sales.end(),
                      [&](const auto& sale) { return sale.id == id && sale.endUseTime == 0; });
}

}  // namespace

// --- bag ---

void GameUser::addToBag(std::uint32_t itemID, int num, bool bCheckExchangeTip) {
  if (num <= 0) return;
  const auto found = withId(bagItems, itemID);
  if (found != bagItems.end()) {
    found->number = clampedSum(found->number, num);
  } else {
    cspkg::CSPackageItem item;
    item.id = itemID;
    item.number = num;
    bagItems.push_back(item);
  }
  if (bCheckExchangeTip) InterfaceMgr::g_exchangeManager->checkExchangeTips(static_cast<int>(itemID));
}

void GameUser::removeFromBag(std::uint32_t itemID, int num) {
  const auto found = withId(bagItems, itemID);
  if (found == bagItems.end() || num <= 0) return;
  found->number = clampedSum(found->number, -num);
  if (found->number == 0) bagItems.erase(found);
}

const cspkg::CSPackageItem* GameUser::getBagItem(std::uint32_t id) const {
  const auto found = withId(bagItems, id);
  return found == bagItems.end() ? nullptr : &*found;
}

// --- storage ---

void GameUser::addToStorage(std::uint32_t frnID, int number, std::uint32_t endUseTime, bool updateUI) {
  if (number <= 0) return;
  const auto stack = std::find_if(buildItems.begin(), buildItems.end(), [&](const auto& item) {
    return item.id == frnID && item.endUseTime == 0 && endUseTime == 0;
  });
  if (stack != buildItems.end()) {
    stack->number += number;
  } else {
    cspkg::CSStorageDecorationItem item;
    item.id = frnID;
    item.number = number;
    item.endUseTime = endUseTime;
    buildItems.push_back(item);
  }
  if (updateUI) fire(EventDef::UI_UPDATE_STORAGE);
}

bool GameUser::useStorageFrn(std::uint32_t frnID, std::uint32_t endUseTime, int num) {
  const auto found = std::find_if(buildItems.begin(), buildItems.end(), [&](const auto& item) {
    return item.id == frnID && item.endUseTime == endUseTime;
  });
  if (found == buildItems.end() || num < 0 || found->number < static_cast<std::uint32_t>(num)) return false;
  found->number -= num;
  if (found->number == 0) buildItems.erase(found);
  fire(EventDef::UI_UPDATE_STORAGE);
  return true;
}

void GameUser::dropOverStorage(std::int64_t now) {
  const auto over = [now](const auto& item) { return item.endUseTime != 0 && item.endUseTime < now; };
  if (std::erase_if(buildItems, over) > 0) fire(EventDef::UI_UPDATE_STORAGE);
}

bool GameUser::isInStorage(std::uint32_t frnID) const {
  return withId(buildItems, frnID) != buildItems.end();
}

int GameUser::getFrnNum(std::uint32_t frnID) const {
  const auto found = withId(buildItems, frnID);
  return found == buildItems.end() ? 0 : static_cast<int>(found->number);
}

// --- buying and selling ---

int GameUser::memberPrice(const cspkg::CSResDecoration& row, bool bMoney) const {
  std::uint32_t price = bMoney ? row.BuyPriceInPaperMoney : row.BuyPriceInGold;
  if (Platform::checkPlatformVIP(GDef::VIP_VERMO) && row.buyPriceInVermoVIP > 0 && nVermoVip > 0) {
    price = row.buyPriceInVermoVIP;
  }
  if (Platform::checkPlatformVIP(GDef::VIP_CALIX) && row.buyPriceInCalixVIP > 0 && nCalixVip > 0) {
    price = row.buyPriceInCalixVIP;
  }
  return static_cast<int>(price);
}

void GameUser::tellDeal(const cspkg::CSResDecoration& row, std::int64_t money, std::int64_t gold,
                        EventDef::Id event) {
  selectPriceMoney = static_cast<int>(money);
  selectPriceGold = static_cast<int>(gold);
  selectComfort = static_cast<int>(row.ComfortAddition);
  fire(event);
}

std::int64_t GameUser::priceOf(const std::vector<std::uint32_t>& bought, bool bMoney) const {
  std::int64_t sum = 0;
  for (const std::uint32_t id : bought) {
    if (const auto* row = ResManager::row<cspkg::CSResDecoration>(id)) sum += memberPrice(*row, bMoney);
  }
  return sum;
}

std::int64_t GameUser::dealsInMoney() const {
  std::int64_t sum = -priceOf(buyListMoney, true);
  for (const auto* sales : {&sellListMoney, &sellListGold}) {
    for (const Sale& sale : *sales) {
      if (const auto* row = ResManager::row<cspkg::CSResDecoration>(sale.id))
        sum += row->SellPriceInPaperMoney;
    }
  }
  return sum;
}

void GameUser::clearDeals() {
  buyListMoney.clear();
  buyListGold.clear();
  sellListMoney.clear();
  sellListGold.clear();
}

void GameUser::undoDeals() {
  const std::int64_t money = priceOf(buyListMoney, true), gold = priceOf(buyListGold, false);
  clearDeals();
  addMoney(money);
  addGold(gold);
}

bool GameUser::canPayFrn(std::uint32_t frnID) const {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(frnID);
  const bool bMoney = row && row->CanBuyInPaperMoney;
  if (!row || (!bMoney && !row->CanBuyInGold)) return false;
  return isInSellList(frnID, bMoney) ||
         (bMoney ? clubMoney : clubGold) >= static_cast<std::uint32_t>(memberPrice(*row, bMoney));
}

bool GameUser::buyFrn(std::uint32_t frnID) {
  if (!canPayFrn(frnID)) return false;
  const auto* row = ResManager::row<cspkg::CSResDecoration>(frnID);
  const bool bMoney = row->CanBuyInPaperMoney;
  auto& sales = bMoney ? sellListMoney : sellListGold;
  if (const auto sold = permanentSale(sales, frnID); sold != sales.end()) {  // the server has not paid yet
    sales.erase(sold);
    tellDeal(*row, -std::int64_t{row->SellPriceInPaperMoney}, 0, EventDef::UI_ADDCOMFORT);
    return true;
  }
  if (isBuyListFull()) return false;
  const int price = memberPrice(*row, bMoney);
  (bMoney ? buyListMoney : buyListGold).push_back(frnID);
  bMoney ? addMoney(-price) : addGold(-price);
  tellDeal(*row, bMoney ? -price : 0, bMoney ? 0 : -price, EventDef::UI_ADDCOMFORT);
  return true;
}

bool GameUser::isInBuyList(std::uint32_t frnID, bool bMoney) const {
  const auto& list = bMoney ? buyListMoney : buyListGold;
  return std::find(list.begin(), list.end(), frnID) != list.end();
}

bool GameUser::isInSellList(std::uint32_t frnID, bool bMoney) const {
  const auto& list = bMoney ? sellListMoney : sellListGold;
  return permanentSale(list, frnID) != list.end();
}

bool GameUser::sell(std::vector<Sale>& list, std::uint32_t frnID, int num, std::uint32_t endUseTime) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(frnID);
  const int noted = static_cast<int>(sellListMoney.size() + sellListGold.size());
  if (!row || num <= 0 || num > kMostSales - noted) return false;
  list.insert(list.end(), num, {frnID, endUseTime});
  tellDeal(*row, std::int64_t{row->SellPriceInPaperMoney} * num, 0, EventDef::UI_DELCOMFORT);
  return true;
}

bool GameUser::sellFrn(std::uint32_t frnID, std::uint32_t endUseTime) {
  const auto* row = ResManager::row<cspkg::CSResDecoration>(frnID);
  if (!row) return false;
  const bool bMoney = row->CanBuyInPaperMoney || !row->CanBuyInGold;
  // What was bought just now has no end of use yet: the server sets it.
  const bool isNew = endUseTime == 0 && isInBuyList(frnID, bMoney);
  if (!isNew) return sell(bMoney ? sellListMoney : sellListGold, frnID, 1, endUseTime);
  takeBack(bMoney ? buyListMoney : buyListGold, frnID, bMoney);
  return true;
}

void GameUser::takeBack(std::vector<std::uint32_t>& list, std::uint32_t frnID, bool bMoney) {
  const auto bought = std::find(list.begin(), list.end(), frnID);
  const auto* row = ResManager::row<cspkg::CSResDecoration>(frnID);
  if (bought == list.end() || !row) return;
  list.erase(bought);
  const int refund = memberPrice(*row, bMoney);
  bMoney ? addMoney(refund) : addGold(refund);
  tellDeal(*row, bMoney ? refund : 0, bMoney ? 0 : refund, EventDef::UI_DELCOMFORT);
}

void GameUser::forgetSale(std::vector<Sale>& list, std::uint32_t frnID) {
  const auto sold = withId(list, frnID);
  if (sold != list.end()) list.erase(sold);
}

}  // namespace velora
