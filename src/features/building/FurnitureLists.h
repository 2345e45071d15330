#pragma once

// What the lists of the building mode hold, and what their cards say of it.

#include <string>
#include <vector>

#include "club/FurnitureRow.h"
#include "features/building/decoration.schema.h"

namespace velora {

struct FurnitureLists {
  enum Tab { Shop, Business, Storage };
  using Row = FurnitureRow::Row;
  using Stack = cspkg::CSStorageDecorationItem;

  /// The kinds of furniture behind a tab's filter button; none for all.
  static std::vector<int> types(Tab tab, int filter);
  /// What is offered now, in its order.
  static std::vector<const Row*> offers(Tab tab, int filter);
  /// The storage, as it is kept.
  static std::vector<Stack> stored(int filter);
  /// Where a kind is offered: its tab and filter button.
  static std::pair<Tab, int> placeOf(int typeID);

  /// Of the club, from which the player can buy it.
  static int level(const Row& row);

  /// "99999", "12.3456万"
  static std::string price(std::uint32_t price);
  /// What a piece earns in one run: "$120/1小时30分". Empty for an unknown size of the club.
  static std::string takings(const Row& row);
  /// The days on which it is for sale: "11.29-12.30"
  static std::string season(const Row& row);
};

}  // namespace velora
