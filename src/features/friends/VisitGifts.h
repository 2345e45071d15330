#pragma once

// Whose clubs the player has been to, today and ever, and so who still has a gift for them.
//
// There is one a day from each friend, for the first thirty; who was never visited before has a better one.
// The official account has none.

#include <cstdint>
#include <vector>

#include "base/Scope.h"
#include "base/Signal.h"

namespace cspkg {
struct CSFriend;
}

namespace velora {

class VisitGifts {
 public:
  static constexpr std::size_t kFriendsADay = 30, kFriendsEver = 2000;
  enum Gift { None, Again, First };

  VisitGifts();

  /// What the player would get for a visit now.
  Gift giftOf(std::uint32_t uin) const;
  /// Whether there is still one to be had today.
  bool canGetBuddyGift() const { return today_.size() < kFriendsADay; }
  bool canGetNewGift() const { return ever_.size() < kFriendsEver; }

  void onGetVisitInfo(const cspkg::CSFriend& visits);
  /// The player has come into somebody's club.
  void addVisit(std::uint32_t uin);

  Signal<> changed;

 private:
  void onSecond();

  std::vector<std::uint32_t> today_, ever_;
  std::int64_t day_ = 0;  // a time of the day that today_ is about
  Scope scope_;
};

}  // namespace velora
