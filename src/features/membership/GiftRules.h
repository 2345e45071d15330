#pragma once

// Gold for Z币, and the presents for new players and for who buys some for the first time, as the game and the
// built-in world know them.

#include <cstdint>

namespace velora {

struct NewbieGold {
  static constexpr std::uint32_t kDays = 6;
  /// Of a day, counted from 1.
  static constexpr std::uint32_t of(std::uint32_t day) { return 5 * day; }
};

struct GoldSale {
  static constexpr std::uint32_t kMost = 100'000;  // at once
  static constexpr std::uint32_t kForCoin = 10;    // that one Z币 buys
};

struct FirstCharge {
  static constexpr std::uint32_t kFrom = 300;  // gold that is bought at once
  static constexpr std::uint32_t kMoney = 1'000'000, kFurniture = 30019;
};

}  // namespace velora
