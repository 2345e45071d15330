// Sending vampires out to spy, calling them back, and what clubs lose by it.

#include "app/GDef.h"
#include "app/poll.schema.h"
#include "features/shop/using.schema.h"
#include "features/vampires/codes.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;
using Cmd = cspkg::CSSpyVampireCmd;

constexpr std::uint32_t kRich = 66666;                       // has vampires of several levels
constexpr std::uint32_t kGrown = 5, kRose = 8, kYoung = 16;  // three of them; the last one can't spy yet
constexpr std::uint32_t kNeighbour = 640320008, kOther = 640320011, kThird = 640320012;

class Spies : public AskingTest {
 protected:
  // Changes who asks: the requests that follow are made as this player, so a test can go from the
  // spy's master to the host and back.
  void signIn(std::uint32_t uin) { JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin)); }
  std::uint32_t moneyOf(std::uint32_t uin) {
    std::uint32_t money = 0;
    server.change([&](World& world) { money = world.player(uin).money; });
    return money;
  }
  /// The refusal's code, or none for a spy that was sent.
  std::optional<std::uint32_t> send(std::uint32_t vampire, std::uint32_t club) {
    // Only a setErrorRsp gives a value here; any other answer counts as sent.
    const auto refused =
        answer(&CSPkgBody::spyVampire, &Cmd::setReq,
               {.spyVampireId = vampire, .uinToSpy = wire::UInt64(0, club)}, &Cmd::setErrorRsp);
    return refused ? std::optional(refused->errorCode) : std::nullopt;
  }
  cspkg::CSSpyVampireRecycleRsp callBack(std::uint32_t vampire, std::uint32_t club) {
    // 99 stands for a refusal. It can't be mistaken for a real code, as those are places in a
    // table of four, 0 to 3.
    return answer(&CSPkgBody::spyVampire, &Cmd::recycleReq, {.friendUin = club, .spyVampireId = vampire},
                  &Cmd::recycleRsp)
        .value_or(cspkg::CSSpyVampireRecycleRsp{.recycleCode = 99});
  }
  cspkg::CSSpyVampireStatus status() {
    // This is a real poll with its effects: it removes the caught spies that it tells of, so two
    // calls in a row may differ.
    return answer(&CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, 0,
                  &cspkg::CSOmTimerCmd::OnTimerRsp)
        ->spyVampireStatus;
  }
};

TEST_F(Spies, AreRefusedForTheReasonsThatTheGameKnows) {
  // Asking for the player makes the world know it. The number is then refused for its lack of wine
  // and not as an unknown one, as 77 is.
  server.change([](World& world) { world.player(10002); });
  signIn(kRich);
  const struct {
    std::uint32_t vampire, club;
    // The order of the rows matters, since each accepted spy stays for the ones after it: kRose is
    // refused at kNeighbour only because kGrown went there, and kGrown at kOther because it is
    // already out.
    std::optional<std::uint32_t> refused;
  } cases[] = {
      {1, kNeighbour, cspkg::CS_SPY_VAMPIRE_SET_ERROR_INVALID_ID},  // a row of the past
      {kGrown, kRich, cspkg::CS_SPY_VAMPIRE_SET_ERROR_INVALID_ID},
      {kGrown, 77, cspkg::CS_SPY_VAMPIRE_SET_ERROR_INVALID_ID},
      {kYoung, kNeighbour, cspkg::CS_SPY_VAMPIRE_SET_ERROR_LEVEL_INVALID},
      {kGrown, 10002, cspkg::CS_SPY_VAMPIRE_SET_ERROR_NO_WINE},
      {kGrown, kNeighbour, std::nullopt},
      {kRose, kNeighbour, cspkg::CS_SPY_VAMPIRE_SET_ERROR_ALREADY_SET_IN_SAME_FRIEND},
      {kGrown, kOther, cspkg::CS_SPY_VAMPIRE_SET_ERROR_ALREADY_BEEN_SET},
      {kRose, kOther, std::nullopt},
  };
  for (const auto& c : cases) EXPECT_EQ(send(c.vampire, c.club), c.refused) << c.vampire << " to " << c.club;
  // kGrown is of type 0, so its club shows in the first slot.
  EXPECT_EQ(status().myVampires.at(0).setUin.low(), kNeighbour);
}

TEST_F(Spies, BringAPartOfWhatANeighbourSellsOnce) {
  signIn(kRich);
  ASSERT_EQ(send(kGrown, kNeighbour), std::nullopt);
  // One second short of the shortest stay. The clock counts in milliseconds, hence the factor and
  // the wider type.
  clock.advance((GDef::SPY_VAMPIRE_RECYLE_TIME - 1) * std::int64_t{1000});
  EXPECT_EQ(callBack(kGrown, kNeighbour).recycleCode, 99u) << "too early";
  clock.advance(1000);
  std::uint32_t expected = 0;
  server.change([&](World& world) {
    // Fifteen whole minutes of the neighbour's fee at an earnAbility of 80, rounded down once at
    // the end as in taken().
    expected = world.level(world.player(kNeighbour).level).baseOfFee * 15 * 80 / 10'000;
  });
  const auto back = callBack(kGrown, kNeighbour);
  EXPECT_EQ(back.moneyAdded, expected);
  EXPECT_EQ(back.totalMoney, moneyOf(kRich));
  // The first call erased the entry, so there is nothing left to find.
  EXPECT_EQ(callBack(kGrown, kNeighbour).recycleCode, 99u) << "it is at home";
}

TEST_F(Spies, OfAnotherPlayerTakeFromWhatIsSoldAndAreToldOfUntilThatIsRead) {
  // The host signs in first, because a spy can only be sent to a club that the world knows.
  signIn(55555);
  constexpr std::uint32_t kHost = 55555;
  signIn(kRich);
  ASSERT_EQ(send(kGrown, kHost), std::nullopt);
  clock.advance(3600 * std::int64_t{1000});
  // Read after the hour has passed, so that the difference below is the spy's part alone and not
  // mixed with what the club earned meanwhile.
  const std::uint32_t before = moneyOf(kHost);
  const auto back = callBack(kGrown, kHost);
  EXPECT_GT(back.moneyAdded, 0u);
  EXPECT_EQ(moneyOf(kHost), before - back.moneyAdded);

  signIn(kHost);
  // Twice, to show that a poll repeats the loss and doesn't use it up.
  for (int polls = 0; polls < 2; ++polls) {
    const auto lost = status().loseMoneyInfo.info;
    ASSERT_EQ(lost.size(), 1u);
    EXPECT_EQ(lost[0].setterUin.low(), kRich);
    EXPECT_EQ(lost[0].moneyStolen, back.moneyAdded);
  }
  // This request does use it up, and the poll after it finds an empty list.
  EXPECT_EQ(answer(&CSPkgBody::spyVampire, &Cmd::getLoseMoneyInfoReq, {}, &Cmd::getLoseMoneyInfoRsp)
                ->loseMoneyInfo.info.size(),
            1u);
  EXPECT_TRUE(status().loseMoneyInfo.info.empty());
}

TEST_F(Spies, AreCaughtAfterEightHoursWhichIsSaidOnce) {
  signIn(kRich);
  ASSERT_EQ(send(kGrown, kNeighbour), std::nullopt);
  // Exactly eight hours, the first moment at which a spy counts as caught.
  clock.advance(8 * 3600 * std::int64_t{1000});
  const std::uint32_t money = moneyOf(kRich);
  // Refused already, although no poll has told the master yet.
  EXPECT_EQ(callBack(kGrown, kNeighbour).recycleCode, 99u);
  const auto caught = status();
  ASSERT_EQ(caught.spyVampireKilledInfo.killInfo.size(), 1u);
  EXPECT_EQ(caught.spyVampireKilledInfo.killInfo[0].setteeUin.low(), kNeighbour);
  // A start of 0 is the mark of an empty slot.
  EXPECT_EQ(caught.myVampires.at(0).setStartTime, 0u);
  EXPECT_TRUE(status().spyVampireKilledInfo.killInfo.empty());
  // Not less than before: the master loses the vampire's takings but no money of his own.
  EXPECT_GE(moneyOf(kRich), money);
  EXPECT_EQ(send(kGrown, kNeighbour), std::nullopt) << "it can go again";
}

TEST_F(Spies, OfNeighboursComeOnceADayButNotThroughHolyWater) {
  constexpr std::int64_t kHour = 3600 * 1000, kDay = 24 * kHour;
  constexpr std::uint32_t kHost = kRich, kHolyWater = 12005;
  signIn(kHost);
  clock.advance(12 * kHour);  // not around midnight
  status();
  // What is known of losses after the first hours of another day, with drinks to sell.
  const auto nextDay = [&] {
    // The wine is begun at the start of the visit, so that there are sales in the two hours that
    // follow. By then the visitor's hour is over. The first status() lets accepted() settle the
    // visit, and the second shows the entry.
    clock.advance(kDay);
    EXPECT_TRUE(answer(&CSPkgBody::wineMaking, &cspkg::CSWineMakingCmd::makeWineReq, {.wineId = {8, 8, 8}},
                       &cspkg::CSWineMakingCmd::makeWineRsp));
    clock.advance(2 * kHour);
    status();
    return status().loseMoneyInfo.info.size();
  };
  // Nothing here reads the losses with getLoseMoneyInfoReq, so the entries add up from day to day.
  EXPECT_EQ(nextDay(), 1u);
  EXPECT_EQ(nextDay(), 2u);
  server.change([](World& world) { world.player(kHost).addToBag(kHolyWater, 3); });
  for (int days = 0; days < 3; ++days) {
    EXPECT_TRUE(answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = kHolyWater},
                       &cspkg::CSUseItemUnion::UseItemRsp));
  }
  // Still two: newDay() lets no spy in while the water works.
  EXPECT_EQ(nextDay(), 2u);
  // One below the level from which a club is worth a visit.
  server.change([](World& world) { world.player(kHost).level = 9; });
  clock.advance(3 * kDay);
  EXPECT_EQ(nextDay(), 2u) << "too small for them";
}

}  // namespace
}  // namespace velora::sandbox
