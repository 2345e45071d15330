/*
 * Works out which furniture the building mode lists and the texts on its cards. A tab and a filter
 * number first become a list of kinds; offers() then gathers the table rows of those kinds that
 * are for sale now, and stored() picks the matching stacks from the player's storage. placeOf()
 * goes the other way, from a kind to its tab and filter. Rules of sale come from the functions in
 * sale.
 */
#include "features/building/FurnitureLists.h"

#include <algorithm>

#include "app/Amount.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TimeUtil.h"
#include "base/Day.h"
#include "features/building/FurnitureSale.h"
#include "features/building/SceneManager.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"

namespace velora {

namespace {

using Types = std::vector<int>;

// The position in the outer list is the filter number, so changing the order changes what each
// button shows. The lists are built on first use and then shared.
const std::vector<Types>& filters(FurnitureLists::Tab tab) {
  using Row = FurnitureRow;
  static const Types surroundings{Row::FRN_TYPE_WALL, Row::FRN_TYPE_FLOOR, Row::FRN_TYPE_DOOR,
                                  Row::FRN_TYPE_LIGHT};
  static const std::vector<Types> shop{{Row::FRN_TYPE_DANCE}, {Row::FRN_TYPE_DJ}, {Row::FRN_TYPE_COUNTER},
                                       {Row::FRN_TYPE_SEAT},  surroundings,       {Row::FRN_TYPE_FACADE},
                                       {Row::FRN_TYPE_LUXURY}};
  static const std::vector<Types> business{{Row::FRN_TYPE_BUSINESS}};
  static const std::vector<Types> storage = [] {
    // The empty first entry stands for all kinds, so filter n of the storage is filter n - 1 of
    // the shop.
    std::vector<Types> all{{}};
    all.insert(all.end(), shop.begin(), shop.end());
    // This has to follow the insertion: the last entry is then the copy of the luxury filter,
    // which takes the business pieces too.
    all.back().push_back(Row::FRN_TYPE_BUSINESS);
    return all;
  }();
  return tab == FurnitureLists::Shop ? shop : tab == FurnitureLists::Business ? business : storage;
}

}  // namespace

// A filter out of range gives an empty list. For offers() that means no rows, but stored() takes
// an empty list as no restriction and returns everything known.
std::vector<int> FurnitureLists::types(Tab tab, int filter) {
  const auto& all = filters(tab);
  return filter >= 0 && filter < static_cast<int>(all.size()) ? all[filter] : Types();
}

// Sorting compares the sort numbers as texts, so 10 comes before 9. Rows with equal numbers stay
// in the order in which they were gathered.
std::vector<const FurnitureLists::Row*> FurnitureLists::offers(Tab tab, int filter) {
  std::vector<const Row*> rows;
  for (const int type : types(tab, filter)) {
    for (const Row* row : ResManager::getResDecorationByType(type)) {
      if (sale::isOffered(*row, TimeUtil::getServerTime())) rows.push_back(row);
    }
  }
  // The order is that of the numbers as texts.
  std::ranges::stable_sort(rows, {}, [](const Row* row) { return std::to_string(row->sortId); });
  return rows;
}

std::vector<FurnitureLists::Stack> FurnitureLists::stored(int filter) {
  const Types wanted = types(Storage, filter);
  std::vector<Stack> stacks;
  for (const Stack& stack : InterfaceMgr::g_user->buildItems) {
    // A stack whose id has no row in the table is left out, whatever the filter.
    const Row* row = ResManager::row<cspkg::CSResDecoration>(stack.id);
    if (row && (wanted.empty() || std::ranges::count(wanted, static_cast<int>(row->TypeID))))
      stacks.push_back(stack);
  }
  return stacks;
}

// The storage is not searched, since it repeats the kinds of the other two tabs. A floor gives the
// shop and 4, a business piece the business tab and 0; a kind found in neither gives -1.
std::pair<FurnitureLists::Tab, int> FurnitureLists::placeOf(int typeID) {
  for (const Tab tab : {Shop, Business}) {
    const auto& all = filters(tab);
    const auto found =
        std::ranges::find_if(all, [&](const Types& types) { return std::ranges::count(types, typeID); });
    if (found != all.end()) return {tab, static_cast<int>(found - all.begin())};
  }
  return {Shop, -1};
}

int FurnitureLists::level(const Row& row) {
  return sale::level(row, InterfaceMgr::g_user->getVipBuildLvRef());
}

std::string FurnitureLists::price(std::uint32_t price) {
  return shortAmount(price, 100'000, 4);
}

std::string FurnitureLists::takings(const Row& row) {
  const auto* size = ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel);
  if (!size) return "";
  // Multiplies in 64 bits and divides last, so that rounding down happens once. With 20 people a
  // minute, a period of 90 minutes, a price of 5 and an occurrence of 2000, this is 18,000,000 /
  // 10,000 = 1800.
  const std::uint64_t money = std::uint64_t{size->FlowOfPeoplePerMin} * row.gatherPeriod * row.consumePrice *
                              row.consumeOccurrence / 10'000;
  return "$" + std::to_string(money) + "/" + TimeUtil::getFormatedCountDown(row.gatherPeriod * 60.0);
}

std::string FurnitureLists::season(const Row& row) {
  return TimeUtil::getTimeFormatMonthDay(row.beginSellTime) + "-" +
         TimeUtil::getTimeFormatMonthDay(row.endSellTime);
}

}  // namespace velora
