// Dice duels, as both players, the room and their purses see them.

#include "app/PartyRules.h"
#include "features/dice/codes.schema.h"
#include "features/dice/dice.schema.h"
#include "features/party/events.schema.h"
#include "sandbox/PartiesTest.h"
#include "sandbox/People.h"
#include "shell/GameUtil.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSDiceCmd;
using rtppkg::CSTcpPkgBody;

// Rows of the drinks: the first costs 500 money, the second is paid in gold.
constexpr std::uint32_t kForMoney = 2, kForGold = 3;

// Two guests in one party: one, who is kRich, challenges other, who is kMidway. The helpers send
// what a game would send, and the tests read the answers from what each guest hears and the purses
// from the world itself.
class DiceTest : public PartiesTest {
 protected:
  void SetUp() override {
    ASSERT_TRUE(enter(*one));
    ASSERT_TRUE(enter(*other));
  }
  std::uint32_t moneyOf(std::uint32_t uin) {
    std::uint32_t money = 0;
    server.change([&](World& world) { money = world.player(uin).money; });
    return money;
  }
  // Null when the guest has heard no such message. Tests lean on a message being heard once: after
  // one resetRsp has been read, the next look finds none unless another has come.
  template <class Member>
  const typename Member::Value* hears(Guest& who, Member CSDiceCmd::*member) {
    return who.hears(&CSTcpPkgBody::dice, member);
  }
  void challenge(std::uint32_t kind = kForMoney) {
    one->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq, {.beChallengedUin = kMidway, .wineType = kind});
  }
  // The wineType sent here stays the same whatever was asked for. That does no harm, as the stored
  // challenge decides the drink.
  void answer(bool yes) {
    other->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
               {.acceptOrDeny = yes, .challengerUin = kRich, .wineType = kForMoney});
  }
  // Throws nothing again, yet counts as the choice of this side.
  void keepAll(Guest& who) {
    who.say(&CSTcpPkgBody::dice, &CSDiceCmd::resetReq, {.count = 5, .diceNum = {0, 0, 0, 0, 0}});
  }
  /// Why there is no duel, as the challenger hears it.
  int refusal() {
    // 0 stands for no refusal heard.
    const auto* why = hears(*one, &CSDiceCmd::challengeErrorRsp);
    return why ? static_cast<int>(why->result) : 0;
  }

  std::unique_ptr<Guest> one = guest(kRich), other = guest(kMidway);
};

// Plays until there has been both a win and a draw, 40 duels at most, because the dice cannot be
// set from here. What is expected of each duel is worked out from the dice that it tells.
TEST_F(DiceTest, TheLoserPaysForADrinkAndOneResultSaysSo) {
  bool decided = false, drawn = false;
  for (int duel = 0; duel < 40 && !(decided && drawn); ++duel) {
    // The time goes into the throw, so without this the rounds could all bring the same dice.
    clock.advance(1000);
    const std::uint32_t before[] = {moneyOf(kRich), moneyOf(kMidway)};
    challenge();
    ASSERT_TRUE(hears(*other, &CSDiceCmd::challengeFromOtherRsp));
    answer(true);
    const auto* begun = hears(*one, &CSDiceCmd::beginRsp);
    ASSERT_TRUE(begun && hears(*other, &CSDiceCmd::beginRsp));
    // The stake is gone from the purse as soon as the duel begins, before anybody has won.
    EXPECT_EQ(begun->money.low(), before[0] - 500);
    EXPECT_EQ(begun->opponentDice[3] + begun->opponentDice[4], 0u) << "these two stay covered";
    keepAll(*one);
    EXPECT_FALSE(hears(*one, &CSDiceCmd::resultRsp)) << "the other one is still choosing";
    keepAll(*other);
    const auto* told = hears(*one, &CSDiceCmd::resultRsp);
    ASSERT_TRUE(told);
    const auto result = *told;
    const int mine = GameUtil::getDiceResult(result.myDice),
              others = GameUtil::getDiceResult(result.otherDice);
    EXPECT_EQ(result.winUin, mine == others ? 0 : mine > others ? kRich : kMidway);
    // A purse of 2000 holds 1500 during the duel, 2000 again after a win or a draw, and 1500 after
    // a defeat.
    EXPECT_EQ(moneyOf(kRich), before[0] - (result.winUin == kMidway ? 500 : 0));
    EXPECT_EQ(moneyOf(kMidway), before[1] - (result.winUin == kRich ? 500 : 0));
    (result.winUin == 0 ? drawn : decided) = true;
    // The room hears of a duel that somebody has won, but not of a draw.
    const bool isTold = event(*one, &rtppkg::CSBroadcastEventUnion::diceWineEvent) != nullptr;
    EXPECT_EQ(isTold, result.winUin != 0);
  }
  EXPECT_TRUE(decided && drawn);
}

TEST_F(DiceTest, WhoeverThrowsAgainGetsThoseDiceOnlyAndOnlyOnce) {
  challenge();
  answer(true);
  const auto before = hears(*one, &CSDiceCmd::beginRsp)->myDice;
  // The flags ask for the dice at 0 and 2. Those may fall on the same numbers again, so only the
  // three that are kept can be compared.
  one->say(&CSTcpPkgBody::dice, &CSDiceCmd::resetReq, {.count = 5, .diceNum = {1, 0, 1, 0, 0}});
  const auto* thrown = hears(*one, &CSDiceCmd::resetRsp);
  ASSERT_TRUE(thrown);
  const auto after = thrown->dice;
  for (const int kept : {1, 3, 4}) EXPECT_EQ(after[kept], before[kept]);
  keepAll(*one);
  EXPECT_FALSE(hears(*one, &CSDiceCmd::resetRsp)) << "leaving the window sends another choice";
  // One second more than the 15 for choosing, so the clock ends the duel for the silent side. The
  // dice of the first choice must still be in the result.
  pass(16, {one.get(), other.get()});  // the other one says nothing
  const auto* result = hears(*one, &CSDiceCmd::resultRsp);
  ASSERT_TRUE(result);
  EXPECT_EQ(result->myDice, after);
}

// Goes through the refusals one after another. That works because each challenge leaves the table
// again, by denial, by being busy or by a failed acceptance; one left behind would make the next
// be refused as already made.
TEST_F(DiceTest, WhyThereIsNoDuel) {
  challenge();
  answer(false);
  EXPECT_EQ(refusal(), rtppkg::CS_DICE_CHALLENGE_DENY);
  challenge();
  other->say(&CSTcpPkgBody::dice, &CSDiceCmd::busyHandlingChallengeReq, {.opponentUin = kRich});
  EXPECT_TRUE(hears(*one, &CSDiceCmd::busyHandlingChallengeRsp));
  // Drinks are rows 2 to 4, so 7 is refused at once and nothing is stored.
  challenge(7);
  EXPECT_EQ(refusal(), rtppkg::CS_DICE_CHALLENGE_INVALID_WINE_TYPE);
  // An empty purse on the other side does not stop the challenge, which looks at the challenger's
  // alone. It comes out on accepting, and each side gets its own wording of it.
  server.change([](World& world) { world.player(kMidway).gold = 0; });
  challenge(kForGold);
  answer(true);
  EXPECT_EQ(refusal(), rtppkg::CS_DICE_CHALLENGE_OPPONENT_NO_ENOUGH_ZB);
  const auto* why = hears(*other, &CSDiceCmd::acceptChallengeErrorRsp);
  ASSERT_TRUE(why);
  EXPECT_EQ(why->result, rtppkg::CS_DICE_CHALLENGE_NO_ENOUGH_ZB);
  other->say(&CSTcpPkgBody::room, &rtppkg::CSRoomUnion::leaveRoomReq, {});
  challenge();
  EXPECT_EQ(refusal(), rtppkg::CS_DICE_CHALLENGE_NO_CHALLENGED_UIN_IN_PARTY);
}

TEST_F(DiceTest, WhoeverDuelsHearsNothingOfEarlierChallenges) {
  const auto third = guest(kEverything);
  ASSERT_TRUE(enter(*third));
  one->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq,
           {.beChallengedUin = kEverything, .wineType = kForMoney});
  other->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq,
             {.beChallengedUin = kRich, .wineType = kForMoney});
  // Accepting begins a duel and so drops the challenge that this same player had made to the third
  // guest. The refusal that follows finds nothing to refuse and reaches nobody.
  one->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
           {.acceptOrDeny = 1, .challengerUin = kMidway, .wineType = kForMoney});
  ASSERT_TRUE(hears(*one, &CSDiceCmd::beginRsp));
  third->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
             {.acceptOrDeny = 0, .challengerUin = kRich, .wineType = kForMoney});
  EXPECT_EQ(refusal(), 0) << "it would close the window of the duel";
}

// First a duel lost by leaving, then one cut off by the end of the server. The first costs the
// stake, the second gives it back at the next sign-in.
TEST_F(DiceTest, LeavingLosesButAServerThatEndsTakesNothing) {
  const std::uint32_t before = moneyOf(kMidway);
  challenge();
  answer(true);
  other->say(&CSTcpPkgBody::room, &rtppkg::CSRoomUnion::leaveRoomReq, {});
  const auto* result = hears(*one, &CSDiceCmd::resultRsp);
  ASSERT_TRUE(result);
  EXPECT_EQ(result->winUin, kRich);
  EXPECT_EQ(moneyOf(kMidway), before - 500);

  ASSERT_TRUE(enter(*other));
  challenge();
  answer(true);
  // 500 lost in the first duel and 500 put up in the second.
  EXPECT_EQ(moneyOf(kMidway), before - 1000);
  const rt::TemporaryFolder copy;  // as a crash leaves the world
  std::filesystem::copy(folder.path(), copy.path());
  GameServer next{accounts, clock, dataFolder(), copy.path() / "world.db"};
  next.change([&](World& world) {
    Player& player = world.player(kMidway);
    cspkg::CSClubRsp club;
    // Signs the player in with every part of the world. The 500 of the open duel come back, the
    // 500 lost before do not, and the count still shows one defeat.
    for (const auto& each : world.answers()) each->signIn(player, club);
    EXPECT_EQ(player.money, before - 500);
    EXPECT_EQ(club.partyData.diceWineLoseCount, 1u);
  });
}

TEST_F(DiceTest, APartyThatEndsDecidesNothing) {
  std::uint32_t ending = 0;
  server.change([&](World& world) {
    auto& rooms = world.the<OpenRooms>();
    // Created so that 5 seconds of the party are left. It ends within the 6 that pass below, well
    // before the 15 for choosing, so the result cannot come from the duel's own clock.
    Room* room = rooms.openParty({.createTime = world.now() - PartyRules::kLasts + 5, .maxMemberCount = 4},
                                 world.player(kRich));
    // Without a dice table in the room every challenge is refused.
    room->data.decorationList.items.push_back({.id = GDef::DICE_FRN_ID});
    ending = room->id();
  });
  for (Guest* each : {one.get(), other.get()}) {
    each->say(&CSTcpPkgBody::room, &rtppkg::CSRoomUnion::leaveRoomReq, {});
    ASSERT_TRUE(enter(*each, ending));
  }
  const std::uint32_t before = moneyOf(kMidway);
  challenge();
  answer(true);
  ASSERT_TRUE(hears(*one, &CSDiceCmd::beginRsp));
  pass(6, {one.get(), other.get()});
  for (Guest* each : {one.get(), other.get()}) {
    const auto* result = hears(*each, &CSDiceCmd::resultRsp);
    ASSERT_TRUE(result);
    EXPECT_EQ(result->winUin, 0u);
  }
  EXPECT_EQ(moneyOf(kMidway), before);
}

// Somebody of the world comes to the party, is challenged and accepts within 3 seconds. The result
// is there right after the player's choice, without waiting, because the other side chose when the
// duel began.
TEST_F(DiceTest, TheWorldsPeopleAlwaysDuel) {
  company(true);
  const auto late = guest(kEverything);
  ASSERT_TRUE(enter(*late));
  pass(3, {late.get()});
  const auto* came = event(*late, &rtppkg::CSBroadcastEventUnion::enterEvent);
  ASSERT_TRUE(came && livesHere(came->player.uin.low()));
  late->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq,
            {.beChallengedUin = came->player.uin.low(), .wineType = kForMoney});
  pass(3, {late.get()});
  ASSERT_TRUE(hears(*late, &CSDiceCmd::beginRsp));
  keepAll(*late);
  EXPECT_TRUE(hears(*late, &CSDiceCmd::resultRsp));
}

}  // namespace
}  // namespace velora::sandbox
