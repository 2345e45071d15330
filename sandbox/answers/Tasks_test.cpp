/*
 * Sends requests as the game would and checks what the tasks answer: the order of main tasks, the
 * daily draw, the turn of the day and what is paid. The fixture's methods wrap those requests,
 * while book() reads the state straight from TaskBook for player 10001. Players are prepared with
 * change(), and days pass by moving the clock. The turn of the day then happens at the next look
 * at the book, so the order of those calls matters.
 */
#include "features/shop/codes.schema.h"
#include "features/shop/using.schema.h"
#include "features/tasks/codes.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/TaskBook.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;
using cspkg::CSTaskUnion;

class Tasks : public AskingTest {
 protected:
  bool accept(std::uint32_t id) {
    const auto accepted =
        answer(&CSPkgBody::task, &CSTaskUnion::acceptTaskReq, {.taskId = id}, &CSTaskUnion::acceptTaskRsp);
    // A refused request names task 0, so the echo is what shows acceptance.
    return accepted && accepted->taskId == id;
  }
  auto finish(std::uint32_t id, std::uint32_t type = 0) {
    return answer(&CSPkgBody::task, &CSTaskUnion::finishTaskReq, {.taskId = id, .finishType = type},
                  &CSTaskUnion::finishTaskRsp)
        .value();
  }
  cspkg::CSTaskData book() {
    cspkg::CSTaskData book;
    server.change([&](World& world) { book = world.the<TaskBook>().tell(world.player(10001)); });
    return book;
  }
  bool runs(std::uint32_t id) {
    const auto all = book();
    return std::ranges::count(all.runTask, id, &cspkg::CSTask::taskID) > 0;
  }
  std::uint32_t money() {
    std::uint32_t money = 0;
    change([&](Player& player) { money = player.money; });
    return money;
  }
  std::vector<std::uint32_t> daily() {
    std::vector<std::uint32_t> ids;
    for (const auto& task : book().runTask) {
      // Leaves out the pinned task 2101, which book() also tells.
      if (task.taskID > 2000 && task.taskID < 2100) ids.push_back(task.taskID);
    }
    return ids;
  }
};

TEST_F(Tasks, OpenInTheirOrder) {
  EXPECT_FALSE(accept(1)) << "the guide is still to come";
  // From level 2 on the guide counts as finished, which opens the first main task.
  change([](Player& player) { player.level = 2; });
  EXPECT_TRUE(accept(1));
  EXPECT_FALSE(accept(3)) << "after the first one";
  EXPECT_FALSE(accept(2001)) << "daily ones are given";

  const std::uint32_t before = money();
  // An unmet main task is answered with OK as well, so the next line has to look whether it still
  // runs.
  EXPECT_EQ(finish(1).result, cspkg::CS_FINISH_TASK_RESULT_OK);
  EXPECT_TRUE(runs(1)) << "nothing has been mixed";
  server.change([](World& world) {
    world.the<TaskBook>().happened(world.player(10001), cspkg::FINISH_EVENT_MIX_WINE, 1);
  });
  EXPECT_NE(finish(1).finished[0], 0u);
  EXPECT_EQ(money(), before + 1500);
  EXPECT_EQ(finish(1).result, cspkg::CS_FINISH_TASK_HAS_FINISHED);
  EXPECT_EQ(money(), before + 1500);
  EXPECT_TRUE(accept(3));
}

TEST_F(Tasks, ThreeComeEachDayAndCanBeBought) {
  // High enough for more than three daily tasks to choose from, which the card needs.
  change([](Player& player) { player.level = 20; });
  const auto first = daily();
  ASSERT_EQ(first.size(), 3u);
  EXPECT_EQ(finish(first[0]).result, cspkg::CS_FINISH_TASK_NOT_SATISFIED);
  EXPECT_EQ(finish(first[0], 1).result, cspkg::CS_FINISH_TASK_RESULT_OK);  // a new player has 20 gold
  EXPECT_EQ(finish(first[1], 1).result, cspkg::CS_FINISH_TASK_NOT_ENOUGH_ZB);
  EXPECT_EQ(daily(), first) << "a finished one stays until tomorrow";

  change([](Player& player) { player.addToBag(11005, 1); });
  EXPECT_EQ(answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = 11005},
                   &cspkg::CSUseItemUnion::UseItemRsp)
                .value()
                .result,
            cspkg::CS_USEITEM_RESULT_OK);
  // Two were replaced and appended behind the finished one, so positions can be compared.
  const auto second = daily();
  EXPECT_EQ(second.size(), 3u);
  EXPECT_EQ(second[0], first[0]) << "the finished one stays";
  EXPECT_NE(second[1], first[1]);

  // Hides the fixture's change(), hence this-> further down.
  const auto change = [&](std::uint32_t id) {
    return answer(&CSPkgBody::task, &CSTaskUnion::refreshTaskReq, {.taskId = id},
                  &CSTaskUnion::refreshTaskRsp)
        .value();
  };
  EXPECT_EQ(change(second[1]).result, cspkg::CS_REFRESH_TASK_NO_GOODS);
  this->change([](Player& player) { player.addToBag(11005, 1); });
  // Refused before the bag is touched, so the card is still there for the next request.
  EXPECT_EQ(change(first[0]).result, cspkg::CS_REFRESH_TASK_NO_EXIST) << "it is done";
  const std::uint32_t drawn = change(second[1]).newTaskId;
  EXPECT_EQ(daily().back(), drawn);
  EXPECT_EQ(std::ranges::count(daily(), second[1]), 0);

  clock.advance(24 * 3'600'000);
  EXPECT_EQ(daily().size(), 3u);
  EXPECT_EQ(book().dayTaskFinished[0], 0u);
}

TEST_F(Tasks, ThoseOfTheDayStandBehindThoseThatLeadOn) {
  change([](Player& player) { player.level = 2; });
  ASSERT_TRUE(accept(1));
  EXPECT_EQ(book().runTask.back().taskID, 1u);
  // Turning the day over draws new tasks, which are appended and must then be moved in front of
  // the main one.
  clock.advance(24 * 3'600'000);
  EXPECT_EQ(book().runTask.back().taskID, 1u) << "the game shows the last one first";
}

TEST_F(Tasks, OfYesterdayCanStillBeClaimed) {
  constexpr std::uint32_t kPinned = 2101;
  ASSERT_TRUE(runs(kPinned));
  server.change([](World& world) {
    // Five clicks meet the pinned task's goal today, so it keeps its counts when the day turns.
    world.the<TaskBook>().happened(world.player(10001), cspkg::FINISH_EVENT_CLICK_SCORE, 0, 5);
  });
  clock.advance(24 * 3'600'000);
  EXPECT_EQ(finish(kPinned).result, cspkg::CS_FINISH_TASK_RESULT_OK);
  // Claimed today, it is not opened a second time until the next day.
  EXPECT_FALSE(runs(kPinned));
  clock.advance(24 * 3'600'000);
  EXPECT_EQ(finish(kPinned).result, cspkg::CS_FINISH_TASK_NOT_SATISFIED) << "it begins anew";
  EXPECT_EQ(daily().size(), 3u);
}

TEST_F(Tasks, ACardIsKeptWhereThereAreNoOthers) {
  // The daily tasks for this level all run already, so the refusal comes before a card is taken.
  const auto first = daily();
  change([](Player& player) { player.addToBag(11005, 1); });
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(answer(&CSPkgBody::task, &CSTaskUnion::refreshTaskReq, {.taskId = first[0]},
                     &CSTaskUnion::refreshTaskRsp)
                  .value()
                  .result,
              cspkg::CS_REFRESH_TASK_NO_TASK);
  }
  EXPECT_EQ(daily(), first);
}

TEST_F(Tasks, WhoSkipsTheGuideIsPaidOnce) {
  const std::uint32_t before = money();
  // The second time no step is open any more.
  for (int times = 0; times < 2; ++times) {
    answer(&CSPkgBody::task, &CSTaskUnion::finishAllFreshTaskReq, {.value = 1},
           &CSTaskUnion::finishAllFreshTaskRsp);
  }
  std::uint32_t levelGift = 0;
  server.change([&](World& world) {
    // The guide's experience lifts the player to level 2, whose own money gift has to be added to
    // the sum expected below.
    EXPECT_EQ(world.player(10001).level, 2u);
    for (const auto& reward : world.level(2).rewards) {
      if (reward.type == 1) levelGift += reward.value;
    }
  });
  EXPECT_EQ(money(), before + 30000 + levelGift);
}

}  // namespace
}  // namespace velora::sandbox
