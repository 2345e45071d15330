// Players who ask for what no game would ask for.

#include "app/GDef.h"
#include "app/gm.schema.h"
#include "features/dice/dice.schema.h"
#include "features/membership/MemberRules.h"
#include "features/membership/rights.schema.h"
#include "features/messages/codes.schema.h"
#include "features/shop/using.schema.h"
#include "features/turntable/turntable.schema.h"
#include "features/vampires/spies.schema.h"
#include "features/wine/mixing.schema.h"
#include "runtime/files/FullDisk.h"
#include "sandbox/Chance.h"
#include "sandbox/Guard.h"
#include "sandbox/PartiesTest.h"
#include "sandbox/Postbox.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;
using rtppkg::CSDiceCmd;
using rtppkg::CSPlayerUnion;
using rtppkg::CSTcpPkgBody;

// Adds to the party fixture what these tests need: to ask as another account, to look up a
// player's room, and to read or re-seed the turntable's draws.
class Cheats : public PartiesTest {
 protected:
  // answer() asks as whoever was set here last, so a test that signs in two accounts goes on as
  // the second.
  void signIn(std::uint32_t uin) { JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin)); }
  std::uint32_t whereIs(std::uint32_t uin) {
    std::uint32_t room = 0;
    server.change([&](World& world) { room = world.the<OpenRooms>().whereIs(uin); });
    return room;
  }
  /// A room's ten latest draws.
  std::vector<std::uint32_t> draws(Guest& who) {
    who.say(&CSTcpPkgBody::vampireTurntable, &rtppkg::CSVampireTurntableCmd::getBetHistoryInfoReq, {});
    // Without a reply the list is empty, which is why the caller checks for ten draws before it
    // compares any.
    const auto* told =
        who.hears(&CSTcpPkgBody::vampireTurntable, &rtppkg::CSVampireTurntableCmd::getBetHistoryInfoRsp);
    return told ? told->lotteryNumer : std::vector<std::uint32_t>();
  }
  void guardWith(const std::string& secret) {
    server.change([&](World& world) { world.of<Secret>().key = secret; });
  }
};

TEST_F(Cheats, GetNothingByDevelopersCommandsWhereOthersPlay) {
  const auto command = [this] {
    return answer(&CSPkgBody::gm, &cspkg::CSGMUnion::gmReq, {.cmd = "money 5000000"},
                  &cspkg::CSGMUnion::gmRsp);
  };
  ASSERT_TRUE(command());
  // A small sum that the command would overwrite: if a refused command still took effect, the
  // check for 5 below would fail.
  change([](Player& player) { player.money = 5; });
  server.change([](World& world) { guard(world, false); });
  EXPECT_FALSE(command());
  EXPECT_EQ(player().money, 5u);
  server.change([](World& world) { guard(world, true); });
  EXPECT_TRUE(command());
  // An answer in place of a request.
  answer(&CSPkgBody::gm, &cspkg::CSGMUnion::gmRsp, {}, &cspkg::CSGMUnion::gmRsp);
  EXPECT_EQ(end, ServerReply::End::Failed);
}

TEST_F(Cheats, CannotForetellADraw) {
  const auto one = guest(kRich);
  ASSERT_TRUE(enter(*one));
  // The clock counts milliseconds, so this is ten times three minutes, and the ten draws expected
  // below are all from before the second guest came.
  clock.advance(10 * 180'000);
  const auto late = guest(kEverything);
  ASSERT_TRUE(enter(*late));
  const auto drawn = draws(*late);
  ASSERT_EQ(drawn.size(), 10u);
  EXPECT_EQ(draws(*late), drawn) << "what was drawn stays so";
  // Only the secret changes between these questions, not the time or the room. The history must
  // therefore follow from the secret each time it is asked for. Three different lists out of four
  // are enough, which leaves room for one coincidence.
  std::set<std::vector<std::uint32_t>> others;
  for (const char* secret : {"a", "b", "c", "d"}) {
    guardWith(secret);
    others.insert(draws(*late));
  }
  EXPECT_GE(others.size(), 3u) << "the same numbers, but another world";

  server.change([](World& world) {
    // Emptied first, because guard() makes a key only where there is none. Two keys of 10
    // characters give the 20 checked below, and the second call must leave them as they are.
    world.of<Secret>() = {};
    guard(world, false);
    const std::string key = world.of<Secret>().key;
    EXPECT_GE(key.size(), 20u);
    guard(world, false);
    EXPECT_EQ(world.of<Secret>().key, key) << "it lasts as long as the world";
  });
}

TEST_F(Cheats, GetAsManyDaysAsTheyHavePaidFor) {
  change([](Player& player) { player.gold = 1'000'000; });
  // So many years go beyond 32 bits: at 365 days each, 137 years are 4,320,432,000 seconds, while
  // 32 bits end at 4,294,967,295. A sum cut to that size would end the membership far too early.
  const auto bought = answer(&CSPkgBody::vipRights, &cspkg::CSVIPRightsUnion::openReq,
                             {.type = MemberRules::Year, .count = 137}, &cspkg::CSVIPRightsUnion::openRsp);
  ASSERT_TRUE(bought);
  // The clock gives milliseconds and finishedTime counts seconds; the division by kDay then drops
  // any part of a day.
  const std::uint64_t now = clock.date() / 1000;
  EXPECT_EQ((bought->vipRights.finishedTime.value() - now) / kDay,
            std::uint64_t{MemberRules::days(MemberRules::Year)} * 137);
  // kDay is in seconds and the clock takes milliseconds, so this moves on by a single day, after
  // which the membership must still hold.
  clock.advance(std::int64_t{1000} * kDay);
  EXPECT_GT(answer(&CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, 0,
                   &cspkg::CSOmTimerCmd::OnTimerRsp)
                ->vipRights.level,
            0u);
}

TEST_F(Cheats, HolyWaterNeverEndsSoonerForMoreOfIt) {
  constexpr std::uint32_t kWeek = 12006;
  change([](Player& player) { player.addToBag(kWeek, 2); });
  const auto use = [this] {
    const auto used = answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = kWeek},
                             &cspkg::CSUseItemUnion::UseItemRsp);
    const auto* end =
        used ? wire::chosen(used->addEffect, &cspkg::CSUseItemEffectUnion::holyWaterFinishTime) : nullptr;
    return end ? *end : 0;
  };
  constexpr std::uint32_t kLast = 0xFFFFFFFF;
  // Sets the clock to ten days before the last second that 32 bits can hold. The 64-bit type is
  // needed because that moment in milliseconds is far beyond 32 bits.
  clock.advance((std::int64_t{kLast} - 10 * kDay) * 1000 - clock.date());
  EXPECT_LT(use(), kLast);
  // If one use lasts the seven days of the constant's name, the first ends three days before
  // kLast. The second would end four days after it and wrap round to a time long past, so the end
  // has to stop at kLast.
  EXPECT_EQ(use(), kLast);
}

TEST_F(Cheats, SpiesBringWhatTheirHostHas) {
  constexpr std::uint32_t kGrown = 5;
  using Cmd = cspkg::CSSpyVampireCmd;
  signIn(kMidway);
  signIn(kEverything);
  // Here the expected member is the error reply, so an empty result means that the spy was not
  // turned down.
  ASSERT_FALSE(answer(&CSPkgBody::spyVampire, &Cmd::setReq,
                      {.spyVampireId = kGrown, .uinToSpy = wire::UInt64(0, kMidway)}, &Cmd::setErrorRsp));
  clock.advance(3'600'000);
  // Leaves the host less than the spy has gathered in the hour. The reply then has to tell both
  // sums apart: moneyAddedOrg is what was gathered, moneyAdded only the 7 that were there, and the
  // host ends at 0 rather than below it.
  server.change([](World& world) { world.player(kMidway).money = 7; });
  const auto back = answer(&CSPkgBody::spyVampire, &Cmd::recycleReq,
                           {.friendUin = kMidway, .spyVampireId = kGrown}, &Cmd::recycleRsp);
  ASSERT_TRUE(back);
  EXPECT_GT(back->moneyAddedOrg, 7u);
  EXPECT_EQ(back->moneyAdded, 7u);
  server.change([](World& world) { EXPECT_EQ(world.player(kMidway).money, 0u); });
}

TEST_F(Cheats, FillNobodysInbox) {
  server.change([](World& world) {
    Player& player = world.player(10001);
    // Posts 600 messages, 300 of each kind, with opUin from 0 to 299 so that the kept ones can be
    // told by their number.
    for (std::uint32_t i = 0; i < 300; ++i) {
      for (const int type : {cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY, cspkg::CS_MSGTYPE_SERVE_GUEST}) {
        world.the<Postbox>().post(player, {.opUin = wire::UInt64(std::uint64_t{i}),
                                           .msgType = static_cast<std::uint32_t>(type),
                                           .itemId = 1});
      }
    }
  });
  // Taken after posting and before the inbox is opened, so the 300 points counted below come from
  // opening it.
  const std::uint32_t exp = player().exp;
  const auto got =
      answer(&CSPkgBody::message, &cspkg::CSMessageCmd::getAllReq, 0, &cspkg::CSMessageCmd::getAllRsp);
  ASSERT_TRUE(got);
  EXPECT_EQ(player().exp, exp + 300) << "what brings something stays";
  const rt::TemporaryFolder copy;  // the server has the file for itself
  std::filesystem::copy(folder.path(), copy.path());
  const auto kept = nlohmann::json::parse(Store(copy.path() / "world.db").read(10001).at("state inbox"));
  const auto& messages = kept["messages"]["frdMsg"]["msgs"];
  // Of the numbers 0 to 299 the newest 200 are 100 to 299, and the front of the list is the oldest
  // of these, 100.
  ASSERT_EQ(messages.size(), 200u);
  EXPECT_NE(messages.front().dump().find("100"), std::string::npos) << "the newest";
}

TEST_F(Cheats, AskForOneDanceAtATime) {
  const auto one = guest(kRich), other = guest(kEverything);
  ASSERT_TRUE(enter(*one) && enter(*other));
  // Says whether a new invitation reached the other guest. hears() removes what it finds, so an
  // earlier invitation cannot be counted again.
  const auto asked = [&] {
    one->say(&CSTcpPkgBody::player, &CSPlayerUnion::danceInvitorReq, {.toUin = wire::UInt64(0, kEverything)});
    return other->hears(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeForwardRsp) != nullptr;
  };
  EXPECT_TRUE(asked());
  // The first invitation is still unanswered, so the second is not passed on. Leaving the room and
  // a rejection each close the question, and after either one the next invitation arrives.
  EXPECT_FALSE(asked());
  one->say(&CSTcpPkgBody::room, &rtppkg::CSRoomUnion::leaveRoomReq, {});
  ASSERT_TRUE(enter(*one));
  EXPECT_TRUE(asked()) << "games close the question of who leaves";
  EXPECT_FALSE(asked());
  other->say(&CSTcpPkgBody::player, &CSPlayerUnion::danceInviteeConfirmReq,
             {.fromUin = wire::UInt64(0, kRich), .result = rtppkg::RESULT_REJECT});
  EXPECT_TRUE(asked());
}

TEST_F(Cheats, LeaveAPartyThatTheyCameToWithoutALogin) {
  const auto one = guest(kRich);
  ASSERT_TRUE(enter(*one));
  // The last argument leaves out the login package, so entering the room is the first thing this
  // connection says.
  Guest cheat(party, accounts, kEverything, false);
  ASSERT_TRUE(enter(cheat));
  EXPECT_NE(whereIs(kEverything), 0u);
  cheat.hangUp();
  pass(17, {one.get()});
  EXPECT_EQ(whereIs(kEverything), 0u);
  // The guest who stayed shows that the hang-up removed only the one who left, not the whole room.
  EXPECT_NE(whereIs(kRich), 0u);
}

TEST_F(Cheats, CanComeAgainWhenTheirEndCouldNotBeWritten) {
  const auto one = guest(kRich);
  auto other = guest(kMidway);
  ASSERT_TRUE(enter(*one) && enter(*other));
  one->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq, {.beChallengedUin = kMidway, .wineType = 2});
  other->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
             {.acceptOrDeny = 1, .challengerUin = kRich, .wineType = 2});
  {
    // Lasts to the end of the block. hangUp() returns only when the server has caught up, so the
    // end of the connection is handled while nothing can be written.
    const rt::FullDisk full;
    other->hangUp();
  }
  // The failed write leaves the player in the room. Coming back must work from that state, and a
  // second hang-up, now with room on the disk, must clear it.
  EXPECT_NE(whereIs(kMidway), 0u);
  other = guest(kMidway);
  EXPECT_TRUE(enter(*other));
  other->hangUp();
  pass(17, {one.get()});
  EXPECT_EQ(whereIs(kMidway), 0u);
}

}  // namespace
}  // namespace velora::sandbox
