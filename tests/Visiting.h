#pragma once

// Walking into friends' clubs in a test, and home again:
//
//   ASSERT_TRUE(visit(game, 640320005));
//   ...
//   ASSERT_TRUE(goHome(game));

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/friends/IFriendList.h"
#include "features/friends/IVisits.h"
#include "tests/Playing.h"

namespace velora {

/// Whether everything that belongs there stands in the club that is shown.
inline bool isFurnished() {
  const auto& pieces = InterfaceMgr::g_map->getFurnitureList();
  return std::ranges::all_of(pieces, [](const auto& piece) { return piece->IsResLoaded(); });
}

/// Goes there as a tap on the friend's card does, and waits until the club is furnished.
inline Playing::Outcome visit(Playing& game, std::uint32_t uin) {
  if (const auto there = game.until([] { return !g_friendList->getBuddiesInfo().empty(); }); !there)
    return there;
  const auto buddy = g_friendList->getBuddyInfo(uin);
  if (!g_visits->enterBuddyHome(uin, buddy ? buddy->urlPortrait : "")) {
    return testing::AssertionFailure() << "no visit to " << uin << " can begin now";
  }
  if (const auto came = game.until([uin] { return g_visits->clubUinKX() == uin; }); !came) return came;
  constexpr int kLargest = 10'000;  // ms, in which all pieces have come in
  game.pass(kLargest);
  return game.until(isFurnished);
}

inline Playing::Outcome goHome(Playing& game) {
  g_visits->returnHome();
  const auto came = game.until([] { return InterfaceMgr::g_buddy->isAtHome() && isFurnished(); });
  game.settle();
  return came;
}

}  // namespace velora
