#pragma once

// How the daily draw pays: by the days that the player has signed in without a gap. The game and the built-in
// world share it; what can be won stands in dayGift.table.

#include <algorithm>
#include <array>
#include <cstdint>

namespace velora {

struct LotteryRules {
  static constexpr int kRows = 6;  // of the table that the screen shows; the last one is for all longer times
  static constexpr int row(std::uint32_t days) {
    return static_cast<int>(std::clamp<std::uint32_t>(days, 1, kRows));
  }
  /// In tenths.
  static constexpr std::uint32_t factor(int row) {
    constexpr std::array<std::uint32_t, kRows> kFactors{10, 11, 13, 15, 20, 20};
    return kFactors[static_cast<std::size_t>(row - 1)];
  }
  static constexpr std::uint32_t prize(std::uint32_t money, std::uint32_t days) {
    return static_cast<std::uint32_t>(std::uint64_t{money} * factor(row(days)) / 10);
  }
};

}  // namespace velora
