#pragma once

// The cups that doing an exchange again and again wins: copper, silver, gold. Only the best one of an
// exchange counts. The game and the built-in world share the rule.

#include <cstdint>

#include "tables/items.schema.h"

namespace velora {

struct Cups {
  enum Cup { None, Copper, Silver, Gold };

  Cup held = None;
  Cup next = Copper;          // None once the golden one is won
  std::uint32_t done = 0;     // exchanges since the last cup
  std::uint32_t needed = 0;   // from one cup to the next
  std::uint32_t comfort = 0;  // for the club, by the cup held
  std::uint32_t nextComfort = 0;

  /// After so many exchanges.
  static Cups of(const cspkg::CSResExchange& row, std::uint32_t times) {
    const struct {
      Cup cup;
      std::uint32_t needed, comfort;
    } steps[] = {{Copper, row.copperCupCollectCount, row.addComfortByCopper},
                 {Silver, row.silverCupCollectCount, row.addComfortBySilver},
                 {Gold, row.goldCupCollectCount, row.addComfortByGold}};
    Cups cups;
    for (const auto& step : steps) {
      if (times < step.needed) {
        cups.next = step.cup;
        cups.done = times;
        cups.needed = step.needed;
        cups.nextComfort = step.comfort;
        return cups;
      }
      times -= step.needed;
      cups.held = step.cup;
      cups.comfort = step.comfort;
    }
    cups.next = None;
    return cups;
  }

  /// The cup that just this exchange has won; of several at once the first.
  static Cup wonAt(const cspkg::CSResExchange& row, std::uint32_t times) {
    std::uint32_t at = 0;
    for (const auto& [cup, needed] : {std::pair{Copper, row.copperCupCollectCount},
                                      {Silver, row.silverCupCollectCount},
                                      {Gold, row.goldCupCollectCount}}) {
      at += needed;
      if (times == at) return cup;
    }
    return None;
  }
};

}  // namespace velora
