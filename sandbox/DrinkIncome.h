#pragma once

// What the guests have paid for drinks, for features whose rewards follow from it.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct DrinkIncome {
  virtual ~DrinkIncome() = default;
  /// All that a player has ever taken.
  virtual std::uint64_t total(Player&) { return 0; }
  /// What guests pay for a portion on average, whatever is in stock.
  virtual double averagePrice(Player&) { return 0; }
  /// Somebody drinks at once what all guests together buy in so many seconds, and pays this for it.
  virtual std::uint64_t sellNow(Player&, std::uint32_t /*seconds*/) { return 0; }
};

}  // namespace velora::sandbox
