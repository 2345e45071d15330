#pragma once

// What guests leave: rules that the game and the built-in world share.

#include <algorithm>
#include <cstdint>

namespace velora {

/// What a guest tips who has paid for a drink. `baseOfFee` is that of the club's level; `luck` lies about 1.
inline std::uint32_t tipOf(std::uint32_t baseOfFee, std::int64_t comfort, double luck, bool hasLeadDancer) {
  const double pleased = comfort / (comfort + 20000.0) + 0.01;
  const double tip = baseOfFee * pleased * luck * 0.7 / 100 * (hasLeadDancer ? 1 : 0.8);
  return static_cast<std::uint32_t>(tip + 1);
}

/// Rating stars, by the membership level of the player, 0 without a membership, and by the days: during the
/// national holidays big ones come sooner.
struct StarRules {
  static constexpr int kBig = 10;  // a big star counts as so many small ones, and takes as much stamina

  int membership = 0;
  int moreByMembership = 0;  // maxScoreNum of its row
  bool holidays = false;

  /// The most that a day's rating can come to.
  int most() const { return 800 + moreByMembership; }
  /// The rating from which stars are big.
  int bigFrom() const {
    switch (membership) {
      case 3:
        return holidays ? 75 : 150;
      case 4:
        return 75;
      case 5:
        return 30;
      default:
        return holidays ? 75 : 250;
    }
  }
  enum Star { None, Small, Big };
  /// The star that a pleased guest shows at this rating.
  Star starAt(int rating) const {
    if (rating >= bigFrom() && rating <= most() - kBig) return Big;
    return rating < most() ? Small : None;
  }
};

}  // namespace velora
