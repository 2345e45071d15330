/*
 * Turns the server's records into a list of drinks and reckons from it how long stock lasts and
 * what it earns. Guests are shared out by consumeWeight over the whole list, sold out or not, and
 * the estimates build on that share. Both record handlers end in calcTimeForSale, since
 * getSellMinTime reads the times stored there. find and growing hand out pointers into the list,
 * which hold until it is replaced or resized.
 */
#include "features/wine/WineStore.h"

#include <algorithm>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "core/Containers.h"
#include "features/playtime/IAntiAddictSys.h"
#include "features/wine/WineRules.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

/// Guests a minute.
std::uint32_t flow() {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel);
  return size ? size->FlowOfPeoplePerMin : 0;
}

std::string countDown(int wineID) {
  return TimeUtil::CD_STOCK_WINE + std::to_string(wineID);
}

}  // namespace

const cspkg::CSResWine& WineStoreInfo::row() const {
  // Static, so that the reference stays good after the return when the table has no such row.
  static const cspkg::CSResWine none;
  const auto* row = ResManager::row<cspkg::CSResWine>(id, level);
  return row ? *row : none;
}

double WineStoreInfo::stockUpTime() const {
  return isStockUp ? TimeUtil::getCountDownTime(countDown(id)) : 0;
}

cspkg::CSResWineUpgradeStockNeed WineStoreInfo::stockNeed() const {
  const auto& needs = row().upgradeStockNeed;
  // Two units read entry 0 and five read entry 3; fewer than two read entry 0 as well. Past the
  // last entry the need is an empty one.
  const std::size_t step = std::max(stockCount - WineRules::kFirstUnits, 0);
  return step < needs.size() ? needs[step] : cspkg::CSResWineUpgradeStockNeed();
}

void WineStoreInfo::grow(std::uint32_t seconds) {
  // At 3 units with 600 seconds to go growsTo becomes 4. With 0 seconds it stays as it was, and so
  // does isStockUp, which this method can set but not clear.
  if (seconds > 0) growsTo = stockCount + 1;
  // One that is no longer told of has ended: until its result is known it still counts as growing.
  isStockUp = isStockUp || seconds > 0;
  TimeUtil::setCountDownTime(countDown(id), seconds);
}

void WineStore::onGetWineStoreInfo(const cspkg::CSWineCabinet& cabinet) {
  std::vector<WineStoreInfo> now;
  for (const auto& wine : cabinet.wineList) {
    // Points into the old list, which therefore has to stay whole until the loop is done.
    const WineStoreInfo* known = find(static_cast<int>(wine.id));
    const int units = WineRules::unitsOf(wine.stockCount);
    // A drink growing from 3 to 4 keeps its mark when the record tells 4 units and no time left;
    // told 3 and no time, it loses it. Fields that are not named here, such as addStoreNum, start
    // again from their defaults.
    now.push_back({.id = static_cast<int>(wine.id),
                   .level = static_cast<int>(wine.level),
                   .curStoreNum = wine.wineOccopied,
                   .stockCount = units,
                   .isStockUp = known && known->isStockUp && units >= known->growsTo,
                   .growsTo = known ? known->growsTo : 0});
    now.back().grow(wine.addStockStartTime);
  }
  std::ranges::sort(now, {}, &WineStoreInfo::id);
  drinks = std::move(now);
  calcTimeForSale();
}

void WineStore::onGetServerTimerInfo(const cspkg::CSWineCabinet& cabinet) {
  for (const auto& wine : cabinet.wineList) {
    WineStoreInfo* drink = find(static_cast<int>(wine.id));
    // A drink that is not in the list yet is passed over: this record adds none and removes none.
    if (!drink) continue;
    drink->curStoreNum = wine.wineOccopied;
    drink->stockCount = WineRules::unitsOf(wine.stockCount);
    drink->grow(wine.addStockStartTime);
  }
  calcTimeForSale();
}

WineStoreInfo* WineStore::find(int wineID) {
  const auto found = std::ranges::find(drinks, wineID, &WineStoreInfo::id);
  return found == drinks.end() ? nullptr : &*found;
}

WineStoreInfo* WineStore::growing() {
  const auto found = std::ranges::find_if(drinks, &WineStoreInfo::isStockUp);
  return found == drinks.end() ? nullptr : &*found;
}

std::uint32_t WineStore::totalWeight() const {
  std::uint32_t weight = 0;
  for (const auto& drink : drinks) weight += drink.row().consumeWeight;
  return weight;
}

void WineStore::calcTimeForSale() {
  const double guests = flow(), weight = totalWeight();
  for (auto& drink : drinks) {
    // With 20 guests a minute and weights 30 and 10 the first drink loses 15 portions a minute: 90
    // last 6 minutes, and a batch of 40 lasts 2, cut down from 2.67. Without guests or weight both
    // times are 0.
    const double aMinute = weight > 0 ? guests * drink.row().consumeWeight / weight : 0;
    drink.timeForSale = aMinute > 0 ? static_cast<int>(drink.curStoreNum / aMinute) : 0;
    drink.timePerUnit = aMinute > 0 ? static_cast<int>(drink.row().numberPerUnitWine / aMinute) : 0;
  }
}

double WineStore::getAvrSellMoney() const {
  double money = 0;
  const double weight = totalWeight();
  // Prices 10 and 30 with weights 30 and 10 give 600 / 40 = 15. The leading 1.0 makes the products
  // doubles, so they cannot wrap.
  for (const auto& drink : drinks)
    money += 1.0 * drink.row().sellPriceOfPerUnitWine * drink.row().consumeWeight;
  return weight > 0 ? money / weight : 0;
}

std::uint32_t WineStore::calculateWineIncom() const {
  const double guests = flow(), weight = totalWeight();
  std::uint32_t income = 0;
  for (const auto& drink : drinks) {
    // A sold-out drink earns nothing yet keeps its weight in the divisor, so its guests are not
    // passed on to the others. A single portion in stock counts as a full hour's sale.
    if (drink.curStoreNum == 0 || weight == 0) continue;
    const auto& row = drink.row();
    income +=
        static_cast<std::uint32_t>(60 * guests * row.consumeWeight / weight * row.sellPriceOfPerUnitWine);
  }
  return g_antiAddictSys->shareOf(income);
}

double WineStore::served() const {
  double inStock = 0;
  const double weight = totalWeight();
  for (const auto& drink : drinks) inStock += drink.curStoreNum > 0 ? drink.row().consumeWeight : 0;
  return weight > 0 ? inStock / weight : 0;
}

const WineStoreInfo* WineStore::getSellMinTime() const {
  const auto least = std::ranges::min_element(drinks, {}, &WineStoreInfo::timeForSale);
  // Times are whole minutes, so a drink with less than one minute left also makes this null.
  return least == drinks.end() || least->timeForSale == 0 ? nullptr : &*least;
}

const WineStoreInfo* WineStore::getRandomWine() const {
  // The factor falls by 2 a place, from 16 at place 0 to 2 at place 7, and is 1 from place 8 on.
  const auto weightOf = [this](std::size_t place) {
    return static_cast<int>(drinks[place].row().consumeWeight) *
           std::max(1, 16 - 2 * static_cast<int>(place));
  };
  int total = 0;
  for (std::size_t i = 0; i < drinks.size(); ++i) total += weightOf(i);
  if (total == 0) return nullptr;
  // With weights 3 and 2 the shares are 48 and 28 of 76: a draw of 48 takes the first drink, 49
  // the second.
  int drawn = Random::getIntRandom(1, total);
  for (std::size_t i = 0; i < drinks.size(); ++i) {
    drawn -= weightOf(i);
    if (drawn <= 0) return &drinks[i];
  }
  return &drinks.back();
}

}  // namespace velora
