#pragma once

// Rules of the cellar that the game and the built-in world share. Stock is counted in portions; a batch is as
// many as one mixing makes, and a unit of stock has room for one.

#include <algorithm>
#include <array>
#include <cstdint>

namespace velora {

struct WineRules {
  static constexpr int kDrinks = 16, kLevels = 5, kPlaces = 10;
  static constexpr int kFirstUnits = 2, kMostUnits = 8;
  /// The club's comfort that opens each colour of mixing places.
  static constexpr std::array<int, 4> kComfort{1000, 2000, 4000, 8000};

  /// The units of a drink's stock, from what a reply says.
  static constexpr int unitsOf(std::uint32_t told) {
    return static_cast<int>(std::min<std::uint32_t>(told, kMostUnits));
  }
  /// What it costs to finish at once what still takes so long: the whole minutes and one more.
  static constexpr int finishGold(double secondsLeft) {
    return secondsLeft > 0 ? static_cast<int>(secondsLeft / 60) + 1 : 0;
  }
  /// What a guest pays on top for a batch that was ordered.
  static constexpr std::uint32_t orderReward(int clubLevel) { return 1000u * clubLevel; }
};

}  // namespace velora
