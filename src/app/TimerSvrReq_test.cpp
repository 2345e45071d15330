// The clock of every second, the poll of every minute, and who hears what of its answer.

#include "app/TimerSvrReq.h"

#include "app/AppTest.h"
#include "app/ClubReplies.h"
#include "app/GDef.h"
#include "app/TimeUtil.h"
#include "app/codes.schema.h"
#include "app/poll.schema.h"
#include "wire/Fill.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::Contains;
using testing::IsEmpty;

// Stands in for the real controllers, so that a test can switch the state at will.
struct AnyState : IController {
  int now = NORMAL;
  int state() const override { return now; }
};

// Gives each test a server answer that it can alter, and a controller whose state it sets. reply
// reads `state` and `kind` when a question arrives, so changes made before poll() show in the
// answer.
class PollTest : public AppTest {
 protected:
  PollTest() {
    ResManager::onCSResource(levels(80));
    InterfaceMgr::g_controller = &controller;
    wire::fill(cspkg::CSOnTimerRsp_wire, &state);
    // Set after fill(), so that these values stand whatever it writes. The tests below count on
    // them.
    state.TotalInPaperMoeny = wire::UInt64(std::uint64_t{1000});
    state.TotalInGold = wire::UInt64(std::uint64_t{50});
    // The number fits in the low half, so it reads as whole seconds with 0 ms.
    state.ServerTime = wire::UInt64(std::uint64_t{1'350'000'000});
    state.ClubLevel = 7;
    state.HP = 33;
    state.holyWaterFinishTime = 1'350'000'100;
    reply = [this](const cspkg::CSPkg&) {
      auto made = command(cspkg::CS_CMD_ON_TIMER_EVENT);
      auto& poll = made.body.onTimerEvent.emplace();
      poll.OnTimerCmdID = kind;
      if (kind == cspkg::CS_ON_TIMER_CMD_ON_TIMER_ERROR_RSP) {
        poll.content.ServerTimeRsp.emplace() = wire::UInt64(std::uint64_t{1'400'000'000});
      } else {
        poll.content.OnTimerRsp = state;
      }
      return made;
    };
  }
  // The controller is a member and dies with the test, so the global pointer must not outlive it.
  ~PollTest() override { InterfaceMgr::g_controller = nullptr; }
  /// Asks in a state in which that may be, and hears the answer in another.
  void poll(int then = IController::NORMAL) {
    controller.now = IController::NORMAL;
    timer.sendMsg();
    controller.now = then;
    ASSERT_TRUE(settle());
  }

  AnyState controller;
  cspkg::CSOnTimerRsp state;
  std::uint32_t kind = cspkg::CS_ON_TIMER_CMD_ON_TIMER_RSP;
  TimerSvrReq timer;
};

TEST_F(PollTest, GoesOutEachMinuteUnlessTheClubIsBeingFurnished) {
  // No answer comes, so questions stay under way and their number tells how many were sent.
  NetClient::instance().setServerIP(server.url("/silent"));
  reply = {};
  struct Broken : IActionListener {
    int heard = 0;
    void onAction(const IEvent&) override {
      ++heard;
      // Throws at each tick, so the counts below also show that a failing listener stops neither
      // the clock nor the poll.
      throw std::runtime_error("a listener's mistake");
    }
  } listener;
  EventCenter::instance().addActionListener(&listener, EventDef::CLIENT_SECOND_TIMER);
  const auto seconds = [this](int count) {
    for (int i = 0; i < count; ++i) {
      clock.advance(1000);
      runtime.timers().run();
    }
  };
  const auto polls = [] { return NetClient::instance().underWay(); };
  timer.startTimer();
  // The second start must change nothing, or 118 ticks would be heard below instead of 59.
  timer.startTimer();
  seconds(1);
  EXPECT_EQ(polls(), 1) << "the sign-in may have set the clock late";
  seconds(58);
  EXPECT_EQ(listener.heard, 59);
  EXPECT_EQ(polls(), 1);
  // The first tick asked because no answer had come yet, and left the countdown at 59. The
  // sixtieth brings it to 0.
  seconds(1);
  EXPECT_EQ(polls(), 2);
  controller.now = IController::SELECT;
  // The poll due at the last of these ticks is dropped and the countdown starts over, so the party
  // has to wait for a full sixty ticks.
  seconds(60);
  EXPECT_EQ(polls(), 2);
  controller.now = IController::PARTY;
  seconds(59);
  EXPECT_EQ(polls(), 2);
  seconds(1);
  EXPECT_EQ(polls(), 3);
}

TEST_F(PollTest, SecondsBeginWithTheServers) {
  Events seconds{EventDef::CLIENT_SECOND_TIMER};
  const auto pass = [this](int milliseconds) {
    clock.advance(milliseconds);
    runtime.timers().run();
  };
  // At 700 ms past the second the first tick is 300 ms away: 299 must be silent, and one more
  // brings it.
  TimeUtil::adjustServerTime(1'350'000'000, 700);
  timer.startTimer();
  pass(299);
  EXPECT_EQ(seconds.heard().size(), 0u);
  pass(1);
  EXPECT_EQ(seconds.heard().size(), 1u);
  // The answer moves the clock from about 1 s to 10.500 s, far more than 100 ms. The ticks are
  // lined up again and the next comes after 500 ms, not 1000.
  state.ServerTime = wire::UInt64(500, 1'350'000'010);
  poll();
  pass(500);
  EXPECT_EQ(seconds.heard().size(), 1u) << "also after the clock was set";

  TimeUtil::adjustServerTime(1'350'000'020, 100);
  state.ServerTime = wire::UInt64(200, 1'350'000'020);
  timer.sendMsg();
  // The clock shows 20.500 s when the answer arrives. Told 20.200 with 400 ms on the way, anything
  // up to 20.600 may be right, so it must not fall back to 20.200.
  clock.advance(400);
  ASSERT_TRUE(settle());
  EXPECT_NEAR(TimeUtil::getServerTime(), 1'350'000'020'500, 50) << "an answer that was long on its way";
}

TEST_F(PollTest, ASlowAnswerIsNotAskedForAgainAndAMissingOneSoon) {
  int asked = 0;
  // `answer` keeps a copy of the former reply, as the new one would otherwise call itself. Only
  // poll questions are counted.
  reply = [&, answer = reply](const cspkg::CSPkg& question) {
    asked += question.head.cmd == cspkg::CS_CMD_ON_TIMER_EVENT;
    return answer(question);
  };
  const auto seconds = [this](int count) {
    for (int i = 0; i < count; ++i) {
      clock.advance(1000);
      runtime.timers().run();
      // Lets each answer arrive 400 ms after its question.
      clock.advance(400);
      ASSERT_TRUE(settle());
    }
  };
  timer.startTimer();
  seconds(10);
  EXPECT_EQ(asked, 1);

  kind = cspkg::CS_ON_TIMER_CMD_ON_TIMER_ERROR_RSP;
  // This is the second question. Its error answer cuts the countdown to five ticks, so the third
  // goes out well within the twenty rounds, and its good answer leads to no fourth.
  timer.sendMsg();
  ASSERT_TRUE(settle());
  kind = cspkg::CS_ON_TIMER_CMD_ON_TIMER_RSP;
  seconds(20);
  EXPECT_EQ(asked, 3) << "what was in doubt doesn't wait for the next minute";
  EXPECT_EQ(user.clubMoney, 1000u);
}

TEST_F(PollTest, WhatThePlayerDoesDecidesWhoHearsTheAnswer) {
  std::string heard;
  ClubReplies& replies = rt::the<ClubReplies>();
  replies.minute.listen(scope, [&](const auto&) { heard += "minute "; });
  replies.news.listen(scope, [&](const auto&) { heard += "news "; });
  // Held money is taken off what the server tells: 1000 shows as 900.
  user.holdMoney(100);
  // The same level as in the answer, so that no level-up plays a part.
  user.clubLevel = 7;
  for (const int then : {IController::NORMAL, IController::SELECT, IController::NO_PLACE, IController::MOVING,
                         IController::PARTY}) {
    // Values that no answer contains, so each round proves that its own answer was taken.
    user.clubMoney = user.clubGold = 5;
    poll(then);
    EXPECT_EQ(user.clubMoney, 900u) << then;
    EXPECT_EQ(user.clubGold, 50u) << then;
    // Emptied for the next round. News comes before minute, and only MOVING leaves minute out.
    EXPECT_EQ(std::exchange(heard, ""), then == IController::MOVING ? "news " : "news minute ") << then;
    EXPECT_EQ(user.actorHP, 33);
  }
}

TEST_F(PollTest, GoldIsThereWhenTheBalanceIsTold) {
  struct Purse : IActionListener {
    std::uint32_t gold = 0;
    // Reads the gold at the very moment the balance is told; were money set first, it would catch
    // the old amount.
    void onAction(const IEvent&) override { gold = InterfaceMgr::g_user->clubGold; }
  } purse;
  EventCenter::instance().addActionListener(&purse, EventDef::UI_UPDATE_MONEY);
  poll();
  EXPECT_EQ(purse.gold, 50u);
}

TEST_F(PollTest, TheTotalsHoldTheRewardsOfANewLevel) {
  auto tables = levels(80);
  tables->upgrade[6].rewards[0] = {.type = 1, .value = 70};
  ResManager::onCSResource(tables);
  // One level below the answer's 7, so the poll brings a level-up. A reward added on top of the
  // totals would spoil the exact 1000 or 33.
  user.clubLevel = 6;
  poll();
  EXPECT_EQ(user.clubLevel, 7);
  EXPECT_EQ(user.clubMoney, 1000u);
  EXPECT_EQ(user.actorHP, 33);
}

TEST_F(PollTest, TotalsStopAtTheMostThatCanBeCounted) {
  // The smallest total beyond 32 bits and the largest of 64. Merely cut to 32 bits, the first
  // would become 0.
  for (const std::uint64_t total : {std::uint64_t{1} << 32, ~std::uint64_t{0}}) {
    state.TotalInPaperMoeny = state.TotalInGold = wire::UInt64(total);
    poll();
    EXPECT_EQ(user.clubMoney, GDef::MAX_UINT) << total;
    EXPECT_EQ(user.clubGold, GDef::MAX_UINT) << total;
  }
}

TEST_F(PollTest, RightsAreToldWhenTheyChange) {
  Events events{EventDef::VIP_INFO_UPDATE};
  poll();
  EXPECT_EQ(events.heard().size(), 1u);
  poll();
  EXPECT_THAT(events.heard(), IsEmpty());
  state.vipRights.finishedTime =
      wire::UInt64(state.vipRights.finishedTime.value() + (std::uint64_t{1} << 40));
  poll();
  EXPECT_EQ(events.heard().size(), 1u);
}

TEST_F(PollTest, HolyWaterEndsByTheServersClock) {
  poll();
  EXPECT_NEAR(user.nHolyLeftTime, 100, 1);
  // 1000 seconds before the server's time, which must show as 0 and not as -1000.
  state.holyWaterFinishTime = 1'349'999'000;
  poll();
  EXPECT_EQ(user.nHolyLeftTime, 0);
}

TEST_F(PollTest, AFailedPollTellsTheTimeOnly) {
  kind = cspkg::CS_ON_TIMER_CMD_ON_TIMER_ERROR_RSP;
  // SERVER_TIME_EVENT is among them because it goes out with a full answer only, though the clock
  // is set here too.
  Events events{EventDef::UI_UPDATE_MONEY, EventDef::SERVER_TIME_EVENT, EventDef::UI_UPDATE_HP};
  poll();
  EXPECT_NEAR(static_cast<double>(TimeUtil::getServerTime()), 1.4e12, 3000);
  EXPECT_EQ(user.clubMoney, 0u);
  EXPECT_THAT(events.heard(), IsEmpty());
}

}  // namespace
}  // namespace velora
