#pragma once

// What guests leave besides the price of their drinks.
//
// The cellar sells also while the player is away. It asks the feature that rules over the
// guests what they tip for that, and pays it out with the price; both are in what a player has earned when
// coming back.

#include <cstdint>
#include <vector>

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Tips {
  /// So many portions of a drink, of so many guests, bought within a minute at most, which ended at `time`.
  struct Sale {
    std::uint32_t drink, level, portions, time;
  };
  virtual ~Tips() = default;
  /// For all portions together. Each sale is told once, in the order of the times.
  virtual std::uint64_t forSales(Player&, const std::vector<Sale>&) { return 0; }
};

}  // namespace velora::sandbox
