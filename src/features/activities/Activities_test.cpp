/*
 * Checks on which days activities are on, and plays a finished task and a festival gift through to
 * what the player sees. The first test needs only a runtime and sets the server's time itself. The
 * others enter a club in a whole game and act by events, calls and taps, with settle() or pass()
 * giving the game time to follow.
 */
#include <gtest/gtest.h>

#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "features/activities/ActivityMgr.h"
#include "features/activities/FestivalGifts.h"
#include "features/hud/IHuds.h"
#include "tests/Playing.h"

namespace velora {
namespace {

TEST(Activities, AreOnFromTheirFirstSecondToTheirLast) {
  rt::TestRuntime runtime;
  const ActivityMgr activities;
  EXPECT_FALSE(activities.isActive(ActivityDef::QIXI)) << "no server has told the time";
  const auto at = [&](const char* time) {
    // getTimeByDesc() counts in milliseconds, the server's time in seconds.
    TimeUtil::adjustServerTime(static_cast<std::uint32_t>(TimeUtil::getTimeByDesc(time) / 1000));
    std::string active;
    // The order here is the order in the expected texts, as in "MidAutumn National ".
    for (const auto key : {ActivityDef::QIXI, ActivityDef::KXGAME, ActivityDef::MIDAUTUMN,
                           ActivityDef::NATIONAL, ActivityDef::HALLOWEEN}) {
      if (activities.isActive(key)) active += std::string(key) + " ";
    }
    return active;
  };
  // Pairs one second apart hold the edges: 21:11:00 is still on and 21:11:01 is off. KXGame also
  // has a gap until the next evening at 21:00:00, and the last row shows that the year counts.
  const std::pair<const char*, std::string> cases[] = {{"2012-08-19 23:59:59", ""},
                                                       {"2012-08-20 00:00:00", "Qixi "},
                                                       {"2012-09-18 21:11:00", "KXGame "},
                                                       {"2012-09-18 21:11:01", ""},
                                                       {"2012-09-19 20:59:59", ""},
                                                       {"2012-09-19 21:00:00", "KXGame "},
                                                       {"2012-10-01 12:00:00", "MidAutumn National "},
                                                       {"2012-10-12 23:59:59", "MidAutumn "},
                                                       {"2012-10-13 00:00:00", ""},
                                                       {"2012-11-11 23:59:59", "Halloween "},
                                                       {"2026-10-03 12:00:00", ""}};
  for (const auto& [time, active] : cases) EXPECT_EQ(at(time), active) << time;
}

TEST(Activities, AFinishedPinnedTaskShowsAtTheEdgeOfTheClub) {
  Playing game;
  ASSERT_TRUE(game.enterClub("55555"));
  const auto shows = [&](const char* name) { return game.control<rt::DisplayObject>(name) != nullptr; };
  EXPECT_FALSE(shows("btn_guoqinhuikuiOK"));
  // The fifth of these finishes the task, and the tip must be there without a frame between.
  for (int star = 0; star < 5; ++star) fireTaskEvent(TaskFinishEvent::EVALUATION_CLICK);
  EXPECT_TRUE(shows("tips_renwuwancheng2"));
  fire(EventDef::UI_TASK_UPDATE);
  EXPECT_TRUE(shows("btn_guoqinhuikuiOK")) << "news of other tasks leave it there";
  // A little over five seconds: the tip has gone by then, while the button stays and can be
  // tapped.
  game.pass(5100);
  EXPECT_FALSE(shows("tips_renwuwancheng2"));
  ASSERT_TRUE(game.tap("btn_guoqinhuikuiOK"));
  game.settle();
  EXPECT_TRUE(game.control("TaskDialogWindow"));
  EXPECT_TRUE(game.sees("今日之星")) << game.texts();
  g_huds->showFriend();
  game.settle();
  EXPECT_FALSE(shows("btn_guoqinhuikuiOK"));
}

TEST(Activities, ThePoetComesOnceAndForSomeDays) {
  Playing game;
  ASSERT_TRUE(game.enterClub("10001"));
  auto* festival =
      dynamic_cast<MidAutumnActivity*>(rt::the<ActivityMgr>().getActivity(ActivityDef::MIDAUTUMN));
  ASSERT_TRUE(festival);
  Scope scope;
  std::string told;
  // Notes each update in turn, so that one too many shows as well as a wrong one.
  listen(scope, EventDef::UI_MIDAUTUMN_UPDATE, [&](bool toBeHad) { told += toBeHad ? "yes " : "no "; });
  festival->getGiftStatus();
  game.settle();
  // The same request twice: the first is granted, the second refused with a text of its own.
  for (const char* text : {"【吟诗女郎家俱】已经放入您的仓库", "您已领取过该礼品了，不要混水摸鱼喔"}) {
    festival->reqGetGift();
    game.settle();
    EXPECT_TRUE(game.sees(text));
  }
  ASSERT_TRUE(game.tap("button_ok"));  // only the refusal is a box
  game.settle();
  festival->getGiftStatus();
  game.settle();
  // Three updates for four calls: to be had before the gift was taken, and not afterwards.
  EXPECT_EQ(told, "yes no no ");
  const auto& stored = InterfaceMgr::g_user->buildItems;
  // Asked for twice, but stored once.
  ASSERT_EQ(stored.size(), 1u);
  EXPECT_GT(stored[0].endUseTime, TimeUtil::getServerSeconds()) << "he is lent";
}

}  // namespace
}  // namespace velora
