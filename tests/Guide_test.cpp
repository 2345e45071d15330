// A new player is shown around: only what the guide lights is ever tapped.

#include <SDL_keycode.h>

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/tasks/ITaskList.h"
#include "features/tasks/guide/GuideMainControl.h"
#include "features/tasks/guide/GuideSteps.h"
#include "features/tasks/tasks.schema.h"
#include "features/wine/IClubWine.h"
#include "sandbox/Answers.h"
#include "sandbox/TaskBook.h"
#include "shell/EzDialogController.h"
#include "tests/Playing.h"
#include "ui/trelis/DialogLayer.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

constexpr int kMixed = 539;  // the first step for which no drink has to be under way

// Playing is a base here and not a member, so its helpers are called without a prefix. The guide
// is switched on in the constructor, before a test enters the club. Tests then read the current
// step from the screen and go on by using what is lit.
class Guide : public testing::Test, protected Playing {
 protected:
  Guide() { guided = true; }
  sandbox::GameServer& server() { return servers->game; }

  /// The step whose hint can be read; 0 for none.
  int step() const {
    // The step is known by its text on the screen alone, not by the task's state. Steps must
    // therefore differ in their hints; with equal ones the first would be returned.
    for (const GuideStep& each : GuideStep::all()) {
      const auto* hint = control<trelis::Label>("GuideMainControl/text_content");
      if (hint && hint->text() == each.hint) return each.task;
    }
    return 0;
  }
  Outcome reaches(int task) {
    return until([&] { return step() == task; });
  }
  /// Uses what is lit.
  Outcome useLit() {
    // A step that shows a piece to be dragged is done by moving it onto the frame. Otherwise the
    // lit control is tapped, and where nothing is lit, the guide's own button.
    if (const auto* floor = control("GuideMainControl/group_pic")) {
      const rt::Rect from = floor->boundsIn(runtime->stage());
      const rt::Rect to = control("GuideMainControl/pic_kuang")->boundsIn(runtime->stage());
      // Drags by the distance between the two centres, so it holds for any size of the stage.
      return drag("group_pic", to.centre() - from.centre());
    }
    const auto* lit = control("GuideMainControl/lit");
    if (!lit) return tap("GuideMainControl/btn_queding");
    const rt::Rect area = lit->boundsIn(runtime->stage()),
                   light = control("GuideMainControl/light")->boundsIn(runtime->stage());
    EXPECT_TRUE(light.x < area.x && light.right() > area.right())
        << "the light is beside what it means at step " << step();
    return tap("GuideMainControl/lit");
  }
  // Uses all steps before the given one and stops when that one can be read, without using it. The
  // first wait or tap that fails ends the way and is returned.
  Outcome playTo(int task) {
    for (int at = GuideStep::kFirst; at < task; ++at) {
      if (const auto there = reaches(at); !there) return there;
      runtime->input().keyDown(SDLK_AC_BACK);
      runtime->input().keyUp(SDLK_AC_BACK);
      // Three frames give the key time to act before the step is read again.
      pass(3 * runtime->frameLength());
      EXPECT_EQ(step(), at) << "the back key does nothing";
      if (const auto used = useLit(); !used) return used;
    }
    return reaches(task);
  }
  void expectTheEnd() {
    // The new level is the sign that the last step has been answered, so it is waited for before
    // anything else is checked.
    ASSERT_TRUE(until([] { return user().clubLevel == 2; }));
    EXPECT_EQ(InterfaceMgr::g_task->getNewbieTaskID(), 0);
    EXPECT_TRUE(until([] { return g_clubWine->getMaxWineStockByID(1) == 1050; }));
    const auto drinks = g_clubWine->drinks();
    ASSERT_FALSE(drinks.empty());
    EXPECT_GT(drinks[0].curStoreNum, 0u);
    EXPECT_TRUE(InterfaceMgr::g_map->findFurniture(20001));
    EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::NORMAL);
    EXPECT_TRUE(until([] { return InterfaceMgr::g_map->getActorList().size() > 1; }))
        << "the player and guests";
    EXPECT_TRUE(until([] { return g_taskList->runningTasks().size() >= 5; }));
  }
};

struct Shape {
  int width, height;
};
class GuideOnScreens : public Guide, public testing::WithParamInterface<Shape> {};

TEST_P(GuideOnScreens, LeadsToLevelTwo) {
  // Fitted before the club is entered, so that everything is laid out for this shape from the
  // start.
  runtime->stage().fit(GetParam().width, GetParam().height);
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(GuideStep::kLast));
  ASSERT_TRUE(useLit());
  expectTheEnd();
  ASSERT_TRUE(until([] { return trelis::App::dialog().shown().empty(); }))
      << "the new level is told in passing";
  ASSERT_TRUE(tap("bottom/button_open"));
  settle();
  ASSERT_TRUE(tap("button_jiushui"));
  EXPECT_TRUE(until([&] { return sees("调酒队列"); }))
      << "drinks are mixed next, though upgrades were seen last";
}
INSTANTIATE_TEST_SUITE_P(All, GuideOnScreens,
                         testing::Values(Shape{800, 480}, Shape{1280, 720}, Shape{2340, 1080},
                                         Shape{1024, 768}),
                         [](const auto& shape) { return std::to_string(shape.param.width); });

/// Some of the steps, so that no test lasts long: one for each manner, since a silence takes a minute. The way
/// to the first of them is smooth.
class GuideFrom : public Guide, public testing::WithParamInterface<int> {
 public:
  static constexpr Manner kManners[] = {Manner::Failing, Manner::Silent, Manner::Rubbish, Manner::Late};
  static constexpr int kSteps = std::size(kManners);

 protected:
  void SetUp() override {
    ASSERT_TRUE(enterClub("10001"));
    ASSERT_TRUE(playTo(GetParam()));
  }
  void expectTheNext(int task) {
    if (task > GuideStep::kLast) return expectTheEnd();
    ASSERT_TRUE(goesOn(task));
  }
  /// At this step, or behind those of drinks that have all been mixed meanwhile.
  Outcome goesOn(int task) {
    // For example, while 537 is awaited the last drink may be finished; the guide then goes to
    // 539, and that counts too.
    return until([&] { return step() == task || (task < kMixed && step() == kMixed); });
  }
};

TEST_P(GuideFrom, GoesOnWhereTheGameHasEnded) {
  for (int task = GetParam(); task < GetParam() + kSteps; ++task) {
    SCOPED_TRACE(task);
    // Restarted at each step, so the guide must find its place from what the server knows.
    restart();
    ASSERT_TRUE(enterClub("10001"));
    ASSERT_TRUE(goesOn(task));
    ASSERT_TRUE(useLit());
    expectTheNext(task + 1);
  }
}

TEST_P(GuideFrom, GoesOnWhateverTheAnswersAndTheWindowDo) {
  constexpr Shape kShapes[] = {{1280, 720}, {2340, 1080}, {800, 480}};
  for (int task = GetParam(); task < GetParam() + kSteps; ++task) {
    SCOPED_TRACE(task);
    // Three shapes and four manners are gone through side by side, which changes their pairing:
    // step 536 has 800 by 480 with Failing, 537 has 1280 by 720 with Silent.
    const Shape& shape = kShapes[task % std::size(kShapes)];
    runtime->stage().fit(shape.width, shape.height);
    settle();
    const int asked = server().asked(cspkg::CS_CMD_TASK);
    server().behave(cspkg::CS_CMD_TASK, kManners[task % std::size(kManners)]);
    ASSERT_TRUE(useLit());
    // The manner may be changed back only after the request has reached the server; earlier, it
    // would simply be answered.
    ASSERT_TRUE(until([&] { return server().asked(cspkg::CS_CMD_TASK) > asked; }));
    pass(1000);
    server().behave(cspkg::CS_CMD_TASK, Manner::Answering);
    expectTheNext(task + 1);
  }
}
INSTANTIATE_TEST_SUITE_P(All, GuideFrom,
                         testing::Range(GuideStep::kFirst, GuideStep::kLast + 1, GuideFrom::kSteps),
                         testing::PrintToStringParamName());

/// The drinks that are being mixed take twenty seconds each.
TEST_F(Guide, CancelsADrinkHoweverSlowlyThePlayerReads) {
  constexpr int kCancel = 536;
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(kCancel));
  // Waits until the first place alone is still taken, so that cancelling it empties the queue.
  ASSERT_TRUE(until([] { return g_clubWine->lastPlace() == 0; }));
  ASSERT_TRUE(reaches(kCancel));
  pass(1000);
  EXPECT_EQ(control("GuideMainControl/lit")->boundsIn(runtime->stage()).x,
            control("list_tiaojiu/item0")->boundsIn(runtime->stage()).x);
  const std::uint32_t money = user().clubMoney;
  ASSERT_TRUE(useLit());
  // The refund is a lower bound, as guests may pay meanwhile. A last place below 0 means that no
  // drink is left.
  EXPECT_TRUE(until([&] { return user().clubMoney >= money + 1000 && g_clubWine->lastPlace() < 0; }));
  ASSERT_TRUE(reaches(kMixed)) << "nothing is left to be hurried";
}

TEST_F(Guide, LeavesOutWhatIsDoneToDrinksWhenAllHaveBeenMixed) {
  constexpr int kCancel = 536;
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(kCancel));
  // Nothing is tapped: time alone finishes the drinks, and the guide must move on by itself.
  EXPECT_TRUE(reaches(kMixed));
  EXPECT_FALSE(sees("取消的酒会退回钞票"));
}

TEST_F(Guide, PaysOnceWhenAnAnswerIsLost) {
  constexpr int kPaid = 544;
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(kPaid));
  // The world does the step and pays for it, but the client isn't told. Its next try must not be
  // paid a second time.
  server().behave(cspkg::CS_CMD_TASK, Manner::Unheard);
  ASSERT_TRUE(useLit());
  pass(5000);
  server().behave(cspkg::CS_CMD_TASK, Manner::Answering);
  ASSERT_TRUE(reaches(kPaid + 1));
  std::uint32_t money = 0;
  server().change([&](sandbox::World& world) { money = world.player(10001).money; });
  constexpr std::int64_t kGuests = 200;  // bring less than this meanwhile, and a step more
  // Subtracted as signed 64-bit numbers, because the client may be behind: 900 against 1000 gives
  // -100, where unsigned numbers would wrap round.
  EXPECT_TRUE(until([&] { return std::abs(std::int64_t{user().clubMoney} - money) < kGuests; }))
      << user().clubMoney << " of " << money;
}

TEST_F(Guide, OpensTheNextTasksWhenAnotherAnswerTellsOfTheLastStep) {
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(GuideStep::kLast));
  const int asked = server().asked(cspkg::CS_CMD_TASK);
  server().behave(cspkg::CS_CMD_TASK, Manner::Unheard);
  ASSERT_TRUE(useLit());
  ASSERT_TRUE(until([&] { return server().asked(cspkg::CS_CMD_TASK) > asked; }));
  server().behave(cspkg::CS_CMD_TASK, Manner::Answering);
  // The answer to this request, not that of the task, has to tell the client that the last step is
  // done.
  InterfaceMgr::g_client->sendTimerReq();
  expectTheEnd();
}

TEST_F(Guide, IsSkippedFromTheMiddleOfFurnishing) {
  ASSERT_TRUE(enterClub("10001"));
  ASSERT_TRUE(playTo(547));
  ASSERT_TRUE(tap("btn_tiaoguoyindao"));
  ASSERT_TRUE(until([&] { return sees("跳过新手引导") && control("button_close"); }));
  // Closing the question means no: the guide must stay at the same step and still be skippable
  // afterwards.
  ASSERT_TRUE(tap("button_close"));
  ASSERT_TRUE(reaches(547)) << "it goes on";
  ASSERT_TRUE(tap("btn_tiaoguoyindao"));
  ASSERT_TRUE(until([&] { return control("button_close"); }));
  ASSERT_TRUE(tap("MsgBoxYesNoUI/button_ok"));
  ASSERT_TRUE(until([] { return user().clubLevel == 2; }));
  EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::NORMAL);
  EXPECT_FALSE(InterfaceMgr::g_map->findFurniture(20001)) << "it was not saved";
  EXPECT_FALSE(control("GuideMainControl"));
  EXPECT_GE(user().clubMoney, 58'000u);
}

}  // namespace
}  // namespace velora
