// What visitors see of a club, and what they take home.

#include "features/friends/visit.schema.h"

#include <ctime>

#include "app/GDef.h"
#include "features/friends/friends.schema.h"
#include "sandbox/AskingTest.h"
#include "sandbox/People.h"

namespace velora::sandbox {
namespace {

using cspkg::CSFriendListCmd;

// Visits clubs as player 10001 and checks both the reply and what the visitor has afterwards.
// visit sends the request, lists reads the friends recorded at sign-in, and pass moves the clock,
// which decides whether the next request belongs to the same visit, a new one or a new day. Where
// many hosts or special values are needed, the tests write them straight into the World first.
class Visits : public AskingTest {
 protected:
  static constexpr std::uint32_t kFriend = 640320008;

  // Empty when the server refuses.
  std::optional<cspkg::CSFriendListOneFriendDetailInfo> visit(std::uint32_t uin) {
    return answer(&cspkg::CSPkgBody::friendList, &CSFriendListCmd::getOneFriendReq, uin,
                  &CSFriendListCmd::getOneFriendRsp);
  }
  cspkg::CSFriend lists() {
    return answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes)
        ->friend_;
  }
  void pass(int seconds) { clock.advance(seconds * std::int64_t{1000}); }
};

TEST_F(Visits, BringMoreTheFirstTimeAndSomethingOnceADay) {
  // Level 10 fixes the fee at 2350, and 20 stamina leaves room for the gift of 5.
  change([](Player& player) { player.level = 10, player.stamina = 20; });
  const Player before = player();
  const auto first = visit(kFriend);
  ASSERT_TRUE(first);
  EXPECT_EQ(first->addedMoney, 470u) << "a fifth of 2350";
  EXPECT_EQ(first->addedSP, 5u);
  EXPECT_EQ(player().money, before.money + 470);
  EXPECT_EQ(player().stamina, 25u);
  EXPECT_EQ(player().inBag(first->dropMaterial), before.inBag(first->dropMaterial) + 1);
  EXPECT_EQ(first->visitedFriendCountOneDay, 1u);

  // More than the 90 seconds of a stay, so this is a new visit, but on the same day it brings
  // nothing.
  pass(100);
  const auto again = visit(kFriend);
  EXPECT_EQ(again->addedMoney + again->addedSP + again->dropMaterial, 0u);
  pass(24 * 3600);
  const auto tomorrow = visit(kFriend);
  EXPECT_EQ(tomorrow->addedMoney, 470u);
  EXPECT_EQ(tomorrow->addedSP, 1u);
  EXPECT_EQ(tomorrow->dropMaterial, 0u);
}

TEST_F(Visits, LastForAsLongAsTheGameAsks) {
  const std::time_t now = server.now();
  std::tm local{};
  localtime_r(&now, &local);
  // Goes to two minutes before local midnight: at 22:30 that is 86400 - 81000 - 120 = 5280
  // seconds. The five polls below then cross it.
  pass(24 * 3600 - (local.tm_hour * 60 + local.tm_min) * 60 - 120);
  ASSERT_TRUE(visit(kFriend));
  // Over midnight: nobody has come anew.
  for (int minute = 0; minute < 5; ++minute) {
    pass(60);
    EXPECT_EQ(visit(kFriend)->addedMoney, 0u) << minute;
  }
  // Exactly 90 seconds already end the stay, and the new day allows a gift again.
  pass(90);
  EXPECT_GT(visit(kFriend)->addedMoney, 0u);
}

TEST_F(Visits, GiveSomethingForThirtyFriendsADay) {
  server.change([](World& world) {
    // Asking the World for a player is enough to create one.
    for (std::uint32_t uin = 20001; uin <= 20040; ++uin) world.player(uin);
  });
  // No time has to pass in between, since a different club is a new visit at once.
  for (std::uint32_t uin = 20001; uin <= 20030; ++uin) EXPECT_GT(visit(uin)->addedMoney, 0u) << uin;
  const auto late = visit(20031);
  EXPECT_EQ(late->addedMoney + late->addedSP, 0u);
  EXPECT_EQ(late->visitedFriendCountOneDay, 31u);
  EXPECT_EQ(lists().visitedFriends.size(), 30u);
  EXPECT_EQ(lists().visiteFriendsForOneDay.size(), 30u);
  pass(24 * 3600);
  // The late friend was not put on the list of first gifts, so the 5 stamina of a first visit are
  // still due.
  EXPECT_EQ(visit(20031)->addedSP, 5u) << "the first gift remains";
}

TEST_F(Visits, ToTheOfficialAccountOnlyCount) {
  const auto club = visit(GDef::TECHER_MIREL);
  ASSERT_TRUE(club);
  EXPECT_EQ(club->addedMoney + club->addedSP + club->dropMaterial, 0u);
  EXPECT_EQ(club->visitedFriendCountOneDay, 1u);
  EXPECT_TRUE(lists().visitedFriends.empty());
}

TEST_F(Visits, LeadOnlyToOthersWhoAreThere) {
  // The first is the visitor's own number, the second belongs to nobody.
  for (const std::uint32_t uin : {10001u, 77777u}) {
    EXPECT_FALSE(visit(uin));
    EXPECT_EQ(end, ServerReply::End::Failed) << uin;
  }
  server.change([](World& world) { EXPECT_FALSE(world.knows(77777)) << "asking makes no players"; });
}

TEST_F(Visits, ShowTheClubAsItStands) {
  server.change([](World& world) {
    Player& host = world.player(10002);
    host.level = 12;
    host.expansion = 6;
    host.scene = 2;
    // Makes the decoration differ from the one a new player has, so a reply with the default would
    // fail.
    host.decoration.items.pop_back();
  });
  const auto club = visit(10002);
  ASSERT_TRUE(club);
  server.change([&](World& world) {
    Player& host = world.player(10002);
    EXPECT_EQ(club->clubDecoration.items, host.decoration.items);
    EXPECT_EQ(club->comfort, world.comfort(host));
  });
  EXPECT_EQ(club->clubLevel, 12u);
  EXPECT_EQ(club->expansionId, 6u);
  EXPECT_EQ(club->sceneId, 2u);
}

}  // namespace
}  // namespace velora::sandbox
