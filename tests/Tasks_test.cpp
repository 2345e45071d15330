// Tasks as the player meets them: counted in the game and in the world, finished, and paid once.

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "core/EventCenter.h"
#include "features/tasks/ITaskList.h"
#include "features/tasks/IVampireTask.h"
#include "features/tasks/TaskGuideController.h"
#include "features/tasks/codes.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/DailyTasks.h"
#include "sandbox/TaskBook.h"
#include "shell/GameScreen.h"
#include "shell/legacy/UIDefines.h"
#include "tables/ResManager.h"
#include "tables/codes.schema.h"
#include "tables/tables.schema.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

// Tasks live on both sides: the server's world counts what happens, and the client shows what it
// has been told. The fixture is itself a Playing, already in the club as 55555; tests change the
// server's world, work the dialog as a player would, and wait with until() for the client to catch
// up.
class Tasks : public testing::Test, protected Playing {
 protected:
  // An EXPECT because gtest's ASSERT macros return from their function, which a constructor does
  // not allow.
  Tasks() { EXPECT_TRUE(enterClub("55555")); }
  sandbox::GameServer& server() { return servers->game; }
  // Tells the server only, so the client shows the new count after a delay.
  void happened(std::uint32_t event, std::uint32_t times) {
    server().change([&](sandbox::World& world) {
      world.the<sandbox::TaskBook>().happened(world.player(55555), event, 0, times);
    });
  }
  /// The one whose number is in the strip with this state.
  static std::uint32_t running(bool finished) {
    for (const auto& task : g_taskList->runningTasks()) {
      if (task.finished == finished) return task.id;
    }
    return 0;
  }
  static bool runs(std::uint32_t id) {
    return std::ranges::count(g_taskList->runningTasks(), id, &ITaskList::Running::id) > 0;
  }
  // Gives the result of looking for the dialog once it has settled, so false means that it did not
  // open.
  bool open(std::uint32_t id) {
    g_taskList->openTask(id);
    settle();
    return control("TaskDialogWindow");
  }
};

TEST_F(Tasks, AreClaimedAndPaidOnce) {
  constexpr std::uint32_t kPinned = 2101;
  ASSERT_TRUE(runs(kPinned));
  ASSERT_TRUE(open(kPinned));
  EXPECT_TRUE(sees("0/5")) << texts();
  // Five at once take the count from 0/5 to complete.
  happened(cspkg::FINISH_EVENT_CLICK_SCORE, 5);
  ASSERT_TRUE(until([&] { return control<trelis::Component>("pic_ok"); }, 70)) << "the next poll tells";
  const std::uint32_t before = user().clubMoney;
  ASSERT_TRUE(tap("btn_GetPrize"));
  ASSERT_TRUE(until([&] { return sees("今日之星") && !control("TaskDialogWindow"); }));
  settle();
  EXPECT_FALSE(runs(kPinned));
  // The range allows for a little other income, but a second payment of at least 2000 would reach
  // the upper bound and fail.
  EXPECT_GE(user().clubMoney, before + 2000);
  EXPECT_LT(user().clubMoney, before + 4000);
}

TEST_F(Tasks, SurviveALostAnswer) {
  ASSERT_TRUE(open(2101));
  happened(cspkg::FINISH_EVENT_CLICK_SCORE, 5);
  ASSERT_TRUE(until([&] { return control<trelis::Component>("pic_ok"); }, 70));
  // Switched before the tap, so the claim itself is what gets no answer; the long limit below
  // leaves time for the client to give up.
  server().behave(cspkg::CS_CMD_TASK, Manner::Silent);
  ASSERT_TRUE(tap("btn_GetPrize"));
  ASSERT_TRUE(until([&] { return sees("没有连上服务器，请再试一次。"); }, 120));
  server().behave(cspkg::CS_CMD_TASK, Manner::Answering);
  settle();
  ASSERT_TRUE(open(2101)) << "it can be claimed again";
  ASSERT_TRUE(tap("btn_GetPrize"));
  EXPECT_TRUE(until([&] { return !runs(2101); }));
}

TEST_F(Tasks, GoldFinishesADailyOne) {
  const auto daily = g_taskList->getFireDairyTask(1);
  ASSERT_TRUE(daily);
  // A daily task that is already finished would leave nothing to pay gold for.
  ASSERT_FALSE(daily->finishedToday);
  const std::uint32_t gold = user().clubGold;
  ASSERT_TRUE(open(daily->id));
  ASSERT_TRUE(tap("btn_quickComp"));
  ASSERT_TRUE(until([&] { return sees("直接完成每日任务需要消耗20金币，是否继续？"); }));
  ASSERT_TRUE(tap("button_ok"));
  EXPECT_TRUE(until([&] { return !runs(daily->id); }));
  // Exact, so paying twice would show.
  EXPECT_EQ(user().clubGold, gold - 20);
}

TEST_F(Tasks, GoldFinishesNoneThatMidnightHasReplaced) {
  const auto daily = g_taskList->getFireDairyTask(1);
  ASSERT_TRUE(daily);
  ASSERT_TRUE(open(daily->id));
  ASSERT_TRUE(tap("btn_quickComp"));
  settle();
  // Replaces the daily tasks while the question is still open. The answer goes into a local that
  // is dropped, so the client keeps offering the old task.
  server().change([&](sandbox::World& world) {
    cspkg::CSTaskData tasks;
    world.the<sandbox::DailyTasks>().refresh(world.player(55555), tasks);
  });
  const std::uint32_t gold = user().clubGold;
  ASSERT_TRUE(tap("button_ok"));
  EXPECT_TRUE(until([&] { return sees("已经被新的每日任务代替"); })) << texts();
  settle();
  EXPECT_FALSE(runs(daily->id));
  EXPECT_EQ(user().clubGold, gold);
}

TEST_F(Tasks, ACardBringsOtherDailyOnesAtOnce) {
  constexpr std::uint32_t kCard = 11005;
  ASSERT_TRUE(until([] { return runs(1); })) << "the server has just taken one";
  // A set, so the same three tasks in another order do not count as a change; value() throws if
  // one of them is missing.
  const auto today = [] {
    std::set<std::uint32_t> ids;
    for (const int n : {1, 2, 3}) ids.insert(g_taskList->getFireDairyTask(n).value().id);
    return ids;
  };
  const auto before = today();
  server().change([](sandbox::World& world) { world.player(55555).addToBag(kCard, 1); });
  // The server's bag was changed behind the client's back, so the client's copy has to receive the
  // card too.
  user().addToBag(kCard, 1);
  InterfaceMgr::g_bag->useItem(kCard);
  ASSERT_TRUE(until([&] { return sees("成功刷新日常任务"); }));
  EXPECT_NE(today(), before);
}

TEST_F(Tasks, NewOnesOpenAndLeadToTheirPlace) {
  ASSERT_TRUE(until([&] { return runs(1); })) << "the guide's steps count as done from level 2 on";
  ASSERT_TRUE(open(1));
  ASSERT_TRUE(tap("button_renwu"));
  EXPECT_TRUE(until([&] { return control("WineMainDialog"); }));
}

TEST_F(Tasks, NewOnesAreAskedForUntilTheServerGivesThem) {
  // The fixture has already entered as 55555; this test needs the refusal in place before the
  // player enters.
  restart();
  server().behave(cspkg::CS_CMD_TASK, Manner::Failing);
  ASSERT_TRUE(enterClub("88888"));
  EXPECT_FALSE(runs(1));
  const int asked = server().asked(cspkg::CS_CMD_TASK);
  pass(30'000);
  // A refused request is not repeated while nothing changes: the count must stand still through
  // the whole pass. Once the server answers again, the task has to arrive with no step by the
  // player.
  EXPECT_EQ(server().asked(cspkg::CS_CMD_TASK), asked) << "it was refused, and has not changed";
  server().behave(cspkg::CS_CMD_TASK, Manner::Answering);
  EXPECT_TRUE(until([&] { return runs(1); }));
}

TEST_F(Tasks, TheArrowGoesWithTheNextTouchOrWithItsScreen) {
  constexpr std::uint32_t kStools = 4;
  // Used twice, because each way of dismissing the arrow needs a new one.
  const auto points = [&] {
    rt::the<TaskGuideController>().guide(kStools);
    return until([&] { return control("arrow"); });
  };
  ASSERT_TRUE(points());
  runtime->input().keyDown(SDLK_AC_BACK);
  runtime->input().keyUp(SDLK_AC_BACK);
  settle();
  // Shows that the back key really left the building screen, so the arrow went together with it.
  ASSERT_FALSE(InterfaceMgr::g_controller->isBuilding());
  EXPECT_FALSE(control("arrow"));
  ASSERT_TRUE(points());
  ASSERT_TRUE(tap("item23001"));
  EXPECT_FALSE(control("arrow"));
}

TEST_F(Tasks, TheArrowGoesWhenABoxOpensOverIt) {
  constexpr std::uint32_t kExpand = 62;
  // Both kinds of window are tried, as each is opened in its own way.
  const std::pair<const char*, std::function<void()>> boxes[] = {
      {"a dialog", GameScreen::all().at("LevelUp")},
      {"an older one", GameScreen::all().at(std::string(UIDefines::UIID_MOVE_TIP))}};
  for (const auto& [what, show] : boxes) {
    rt::the<TaskGuideController>().guide(kExpand);
    ASSERT_TRUE(until([&] { return control("arrow"); }));
    settle();
    // Checked after a settle(), so that the later absence can be put down to the box and not to
    // the arrow fading by itself.
    ASSERT_TRUE(control("arrow")) << "it stays until then";
    show();
    settle();
    EXPECT_FALSE(control("arrow")) << what;
    // Closes the box, so that the next round starts with nothing over the arrow.
    runtime->input().keyDown(SDLK_AC_BACK);
    runtime->input().keyUp(SDLK_AC_BACK);
    settle();
  }
}

TEST_F(Tasks, OneIsOnlyToBeTriedOut) {
  constexpr std::uint32_t kToTryOut = 468;
  // Replaces the task table with a single task that needs one ROLL_CHAT. The player's state then
  // has it running at zero, so the single event fired below completes it.
  cspkg::CSResourceRsp tables{.taskCount = 1};
  tables.isUpdate = cspkg::CS_UPDATE_RES_YES;
  tables.task = {{.id = kToTryOut,
                  .finishCondition = {{.eventType = TaskFinishEvent::ROLL_CHAT, .objValue = 1}, {}, {}},
                  .suitForMobile = 1}};
  ResManager::onCSResource(std::make_shared<cspkg::CSResourceRsp>(tables));
  g_taskList->updateAllTask({.runTask = {{.taskID = kToTryOut, .finishedNum = {0, 0, 0}}},
                             .finished = std::vector<std::uint32_t>(128, 0xff),
                             .dayTaskFinished = std::vector<std::uint32_t>(32, 0xff)});
  ASSERT_TRUE(open(kToTryOut));
  EXPECT_TRUE(sees("开始体验") && !control("btn_GetPrize"));
  ASSERT_TRUE(tap("button_renwu"));
  fireTaskEvent(TaskFinishEvent::ROLL_CHAT);
  ASSERT_TRUE(open(kToTryOut));
  // The two buttons change places: starting is offered before the event, the prize after it.
  EXPECT_TRUE(control("btn_GetPrize") && !control("button_renwu"));
}

TEST_F(Tasks, TheVampiresTutorialGoesOnFromItsPresentStepOnly) {
  // Reports a step as finished and returns the step the tutorial stands at afterwards, so a report
  // that is ignored returns the same number again.
  const auto end = [](int step) {
    fire(EventDef::TASK_VAMPIRE_FINISH, step);
    return g_vampireTask->getCurStep();
  };
  EXPECT_EQ(end(0), 0) << "it has not begun";
  g_vampireTask->startListen();
  EXPECT_EQ(InterfaceMgr::g_task->getNewbieTaskID(), 0) << "nothing rests before the player agrees";
  EXPECT_EQ(end(4), 2) << "a visit out of turn";
  EXPECT_EQ(end(2), 3);
  EXPECT_EQ(InterfaceMgr::g_task->getNewbieTaskID(), 999);
  EXPECT_EQ(end(3), 4);
  // From step 4 back to 3; the steps from there must be finished again in order, and after step 6
  // the tutorial returns to 0 and stops guiding.
  g_vampireTask->goBack(3);
  for (const int step : {3, 4, 5}) end(step);
  EXPECT_EQ(end(6), 0);
  EXPECT_FALSE(InterfaceMgr::g_task->guiding());
}

}  // namespace
}  // namespace velora
