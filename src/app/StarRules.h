#pragma once

// Rating stars that guests leave: a rule that the game and the built-in world share.

#include <algorithm>
#include <array>
#include <cstdint>

#include "tables/gifts.schema.h"

namespace velora {

struct StarRules {
  static constexpr int kBig = 10;  // a big star counts as so many small ones, and takes as much stamina

  cspkg::CSResVIPRights rights;  // what the player's membership allows
  bool holidays = false;         // national ones: big stars come sooner

  /// The most that a day's rating can come to.
  int most() const { return 800 + static_cast<int>(rights.maxScoreNum); }
  /// Behind whose visit stars are big: one of the vampires, from 0.
  int vampire() const {
    constexpr int kUsual = 3, kOnHolidays = 1;
    const int own = rights.largeScore != 0 ? static_cast<int>(rights.largeScore) - 1 : kUsual;
    return holidays ? std::min(own, kOnHolidays) : own;
  }
  /// The rating from which they are.
  int bigFrom() const {
    constexpr std::array kRatings{30, 75, 150, 250};
    return kRatings.at(static_cast<std::size_t>(vampire()));
  }
  enum Star { None, Small, Big };
  /// The star that a pleased guest shows at this rating.
  Star starAt(int rating) const {
    if (rating >= bigFrom() && rating <= most() - kBig) return Big;
    return rating < most() ? Small : None;
  }
};

}  // namespace velora
