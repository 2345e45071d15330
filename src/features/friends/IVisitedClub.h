#pragma once

// For features that have something to show in a friend's club while the player is there, such as its spies:
//
//   rt::the<VisitedClub>().entered.listen(scope_, [this](const auto& club) { show(club.spyVampireStatus); });
//   rt::the<VisitedClub>().left.listen(scope_, [this] { showOwn(); });
//
// What they showed of the club before goes with it: `entered` comes also when the player goes on from one
// friend to the next. Whoever only wants to know where the player is asks g_buddy and g_visits, or listens to
// ENTER_BUDDY_HOME.

#include "base/Signal.h"
#include "features/friends/visit.schema.h"
#include "runtime/Runtime.h"

namespace velora {

struct VisitedClub {
  /// The room stands, with floor, walls and counters, and nobody is in it yet.
  Signal<const cspkg::CSFriendListOneFriendDetailInfo&> entered;
  /// How the club is now, once a minute for as long as the player stays.
  Signal<const cspkg::CSFriendListOneFriendDetailInfo&> updated;
  /// The player's own club stands again, and nobody is in it yet.
  Signal<> left;
};

}  // namespace velora
