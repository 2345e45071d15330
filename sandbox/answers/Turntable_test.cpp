// The vampire turntable: who may bet, what is drawn, and that each bet is paid once.

#include <cmath>

#include "features/turntable/TurntableRules.h"
#include "features/turntable/codes.schema.h"
#include "features/turntable/turntable.schema.h"
#include "sandbox/PartiesTest.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSTcpPkgBody;
using rtppkg::CSVampireTurntableCmd;

// Plays the turntable through the messages of two guests in a room and compares what they hear
// with the money in the world. Most tests bet on all six vampires at once, so that one bet must
// win whichever is drawn, and the expected win follows from the announced vampire or from the
// table of rates. Time moves by pass or by the clock alone; the cases within a test build on each
// other, so their order matters.
class TurntableTest : public PartiesTest {
 protected:
  void SetUp() override {
    // A fatal failure here keeps the test body from running, so the tests may count on both guests
    // being in the room.
    ASSERT_TRUE(enter(*one));
    ASSERT_TRUE(enter(*other));
  }
  template <class Member>
  const typename Member::Value* hears(Guest& who, Member CSVampireTurntableCmd::*member) {
    return who.hears(&CSTcpPkgBody::vampireTurntable, member);
  }
  std::uint32_t bet(Guest& who, std::uint32_t vampire, std::uint32_t money) {
    who.say(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betReq,
            {.betNumber = vampire, .betMoney = money});
    const auto* answer = hears(who, &CSVampireTurntableCmd::betRsp);
    return answer ? answer->betResultCode : 0;
  }
  // Without an answer this is an empty one, which then fails the check for one better.
  rtppkg::CSVampireTurntableGetBetInfoRsp turn(Guest& who) {
    who.say(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetInfoReq, {});
    const auto* info = hears(who, &CSVampireTurntableCmd::getBetInfoRsp);
    return info ? *info : rtppkg::CSVampireTurntableGetBetInfoRsp();
  }
  std::uint32_t moneyOf(std::uint32_t uin) {
    std::uint32_t money = 0;
    server.change([&](World& world) { money = world.player(uin).money; });
    return money;
  }

  // A second payment is sure to show only if a win is above the tolerance: a tenth of the stake is
  // 10'000, so a rate of 4 or more is needed.
  static constexpr std::uint32_t kStake = 100'000, kMeanwhile = 30'000;  // the latter earned by the club
  std::unique_ptr<Guest> one = guest(kRich), other = guest(kMidway);
};

TEST_F(TurntableTest, EverybodySeesTheBetsAndTheSameVampireWhoPays) {
  // Each round passes 150 + 30 seconds, a whole turn, so the next begins at the same point of a
  // new one.
  for (int turns = 0; turns < 3; ++turns) {
    const std::uint32_t before = moneyOf(kRich), start = turn(*one).startTime;
    for (std::uint32_t vampire = 0; vampire < 6; ++vampire) {
      EXPECT_EQ(bet(*one, vampire, kStake), rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_OK);
    }
    EXPECT_EQ(moneyOf(kRich), before - 6 * kStake);
    EXPECT_TRUE(hears(*other, &CSVampireTurntableCmd::oneBetInfoRsp));
    // Six bets of one player are grouped into one entry.
    EXPECT_EQ(turn(*other).betInfo.size(), 1u);

    pass(150, {one.get(), other.get()});
    const auto* others = hears(*other, &CSVampireTurntableCmd::betResultRsp);
    const auto* told = hears(*one, &CSVampireTurntableCmd::betResultRsp);
    ASSERT_TRUE(told && others);
    // A copy, so that the checks below don't hang on what the guest hears later.
    const auto mine = *told;
    EXPECT_EQ(mine, *others);
    EXPECT_EQ(mine.nextTurnStartTime, start + 180);
    ASSERT_EQ(mine.resultInfo.size(), 1u);
    const std::uint32_t win = kStake / 10 * TurntableRules::kRates[mine.lotteryNumer];
    EXPECT_EQ(mine.resultInfo[0].winMoney, win);
    EXPECT_NEAR(moneyOf(kRich), before - 6 * kStake + win, kMeanwhile);
    // Stake and vampire are valid, and this vampire already has a bet of this player. The time is
    // checked before that, hence this code and not the one for a repeated bet.
    EXPECT_EQ(bet(*one, 0, 1000), rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_TIME_INCORRECT);
    EXPECT_EQ(turn(*one).betInfo.at(0).betInfo.at(mine.lotteryNumer).winMoney, win)
        << "who comes now learns it";
    // Takes the turn past its end, where settle removes the bets; the balance must not move by
    // another win.
    pass(30, {one.get(), other.get()});
    EXPECT_NEAR(moneyOf(kRich), before - 6 * kStake + win, kMeanwhile) << "once";
  }
}

TEST_F(TurntableTest, WhatIsNoBet) {
  // The cases use up this sum in order. 200'000 would leave 10'000 and is refused; 100'000 leaves
  // 110'000; 50'000 more would leave 60'000 and is refused. So the reserve must lie above 60'000
  // and not above 110'000. The daily limit is checked before the money, so this player's level has
  // to allow 200'000.
  server.change([](World& world) { world.player(kMidway).money = 210'000; });
  const struct {
    std::uint32_t vampire, money;
    int result;
  } cases[] = {
      {6, 1000, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_WRONG_TABLE},
      {0, 1234, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_INCORRECT},
      {0, 200'000, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_NOT_ENOUGH},
      {0, 100'000, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_OK},  // leaves more than has to be left
      {0, 1000, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MAX_BET_MONEY_REACHED},  // once on each
      {1, 50'000, rtppkg::CS_VAMPIRE_TURNTABLE_RESULT_CODE_BET_ERROR_MONEY_NOT_ENOUGH},
  };
  for (const auto& c : cases)
    EXPECT_EQ(bet(*other, c.vampire, c.money), c.result) << c.vampire << " " << c.money;
}

TEST_F(TurntableTest, ABetIsPaidWhenItsPlayerHasLongGone) {
  const std::uint32_t before = moneyOf(kRich);
  for (std::uint32_t vampire = 0; vampire < 6; ++vampire) bet(*one, vampire, kStake);
  one->hangUp();
  other->hangUp();
  // An hour in milliseconds, 20 turns, so the turn of these bets is long over when the first poll
  // comes.
  clock.advance(3'600'000);
  server.change([](World& world) {
    cspkg::CSOnTimerRsp poll;
    // The first round pays and removes the bets; the second would show if they were paid again.
    for (int i = 0; i < 2; ++i) {
      for (const auto& each : world.answers()) each->poll(world.player(kRich), poll);
    }
  });
  // What the club earns in the hour is allowed for with 20 times the tolerance of one turn,
  // 600'000.
  const std::uint32_t won = moneyOf(kRich) - (before - 6 * kStake), hour = 20 * kMeanwhile;
  // No guest heard the draw, so a win at any of the rates will do.
  EXPECT_TRUE(std::ranges::any_of(TurntableRules::kRates, [&](std::uint32_t rate) {
    return won >= kStake / 10 * rate && won < kStake / 10 * rate + hour;
  })) << won;
}

TEST_F(TurntableTest, EachVampireGetsItsShare) {
  constexpr int kTurns = 400;
  std::map<std::uint32_t, int> drawn;
  for (int turns = 0; turns < kTurns; turns += 10) {
    pass(5, {one.get()});
    // Together with the 5 seconds above this makes 1800 s, exactly ten turns. As the history holds
    // ten results, each round reads ten new ones, none twice and none left out.
    clock.advance(10 * 180'000 - 5000);
    const auto late = guest(kEverything);
    ASSERT_TRUE(enter(*late));
    late->say(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::getBetHistoryInfoReq, {});
    const auto* history = hears(*late, &CSVampireTurntableCmd::getBetHistoryInfoRsp);
    ASSERT_TRUE(history);
    ASSERT_EQ(history->lotteryNumer.size(), 10u);
    for (const std::uint32_t vampire : history->lotteryNumer) ++drawn[vampire];
  }
  // The shares of the draw in Turntable.cpp; both must be changed together.
  constexpr double kShares[] = {0.5, 0.2, 0.16, 0.08, 0.04, 0.02};
  for (std::uint32_t vampire = 0; vampire < std::size(kShares); ++vampire) {
    const double expected = kTurns * kShares[vampire];
    // The square root serves as the spread of a count. For the first vampire that allows 200 give
    // or take 42, for the last 8 give or take 8.5, so even none at all would pass there.
    EXPECT_NEAR(drawn[vampire], expected, 3 * std::sqrt(expected)) << vampire;
  }
}

}  // namespace
}  // namespace velora::sandbox
