#pragma once

// What a membership costs, how long it lasts and how it grows: rules that the game and the built-in world
// share. What each level allows stands in vipRights.table.

#include <algorithm>
#include <cstdint>

#include "base/Day.h"

namespace velora {

struct MemberRules {
  enum Kind : std::uint32_t { Month = 1, Year, Voucher };  // CS_VIPRIGHTS_OPEN_BY_

  static constexpr int kLevels = 5;
  static constexpr std::uint32_t kMostCards = 255;  // bought at once

  static constexpr std::uint32_t price(std::uint32_t kind) { return kind == Year ? 1980 : 198; }
  static constexpr std::uint32_t days(std::uint32_t kind) { return kind == Year ? 365 : 30; }

  // Growth decides the level. It comes every day, and goes when the membership has ended.
  static constexpr std::uint32_t kMostGrowth = 4800, kLossADay = 30;
  static constexpr std::uint32_t growthADay(std::uint32_t kind) {
    return kind == Month ? 10 : kind == Year ? 15 : 0;
  }
  /// What cards bring at once, for who has grown so far.
  static constexpr std::uint32_t bonus(std::uint32_t kind, std::uint32_t cards, std::uint32_t growth) {
    const std::uint32_t full = kind == Year ? 800 * cards : 200 * (cards / 3);
    return std::min(full, kMostGrowth - std::min(growth, kMostGrowth));
  }
};

}  // namespace velora
