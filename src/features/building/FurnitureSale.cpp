/*
 * Answers from a furniture row, and the time or level handed in, what a piece costs and when it
 * can be had, keeping no state.
 */
#include "features/building/FurnitureSale.h"

#include "app/TimeUtil.h"
#include "base/Day.h"
#include "tables/codes.schema.h"

namespace velora::sale {

// A row with neither currency counts as money, though its price() is 0.
bool isForMoney(const FurnitureRow::Row& row) {
  return row.CanBuyInPaperMoney || !row.CanBuyInGold;
}

std::uint32_t price(const FurnitureRow::Row& row) {
  if (row.CanBuyInPaperMoney) return row.BuyPriceInPaperMoney;
  return row.CanBuyInGold ? row.BuyPriceInGold : 0;
}

bool isOffered(const FurnitureRow::Row& row, std::int64_t now) {
  if (row.specialType == cspkg::CS_TYPE_FREE || row.onlyBuyByVermoVIP == 1 || row.onlyBuyByCalixVIP == 1) {
    return false;
  }
  if (row.specialType != cspkg::CS_TYPE_TIMELIMIT) return true;
  const std::int64_t begin = TimeUtil::getTimeByDesc(row.beginSellTime);
  const std::int64_t end = TimeUtil::getTimeByDesc(row.endSellTime);
  // Both ends belong to the season; a date that reads as 0 closes it.
  return begin != 0 && end != 0 && begin <= now && now <= end;
}

// With level 10 and 2 levels earlier, a gold piece opens at 8, even if paper money buys it too.
int level(const FurnitureRow::Row& row, int earlier) {
  return static_cast<int>(row.requireClubLevel) - (row.CanBuyInGold ? earlier : 0);
}

std::uint32_t endUseTime(const FurnitureRow::Row& row, std::uint32_t now) {
  return row.isLimitTime && row.limitDays ? now + row.limitDays * kDay : 0;
}

}  // namespace velora::sale
