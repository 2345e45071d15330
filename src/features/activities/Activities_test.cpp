#include <gtest/gtest.h>

#include "app/GameUser.h"
#include "app/TimeUtil.h"
#include "features/activities/ActivityMgr.h"
#include "features/tasks/IStickTask.h"
#include "shell/legacy/UIManager.h"
#include "tests/Playing.h"

namespace velora {
namespace {

TEST(Activities, AreOnFromTheirFirstSecondToTheirLast) {
  rt::TestRuntime runtime;
  const ActivityMgr activities;
  EXPECT_FALSE(activities.isActive(ActivityDef::QIXI)) << "no server has told the time";
  const auto at = [&](const char* time) {
    TimeUtil::adjustServerTime(static_cast<std::uint32_t>(TimeUtil::getTimeByDesc(time) / 1000));
    std::string active;
    for (const auto key : {ActivityDef::QIXI, ActivityDef::KXGAME, ActivityDef::MIDAUTUMN,
                           ActivityDef::NATIONAL, ActivityDef::HALLOWEEN}) {
      if (activities.isActive(key)) active += std::string(key) + " ";
    }
    return active;
  };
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

struct Pinned : IStickTask {
  std::optional<IStickTask::Pinned> getStickTask() const override { return IStickTask::Pinned{2001, true}; }
};
struct Book : ITaskManager {
  void openTask(std::uint32_t id) override { opened = id; }
  std::uint32_t opened = 0;
};

TEST(Activities, AFinishedPinnedTaskShowsAtTheEdgeOfTheClub) {
  Playing game;
  Pinned pinned;
  Book book;
  ASSERT_TRUE(game.enterClub("55555"));
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_guoqinhuikuiOK"));
  g_stickTask = &pinned;
  InterfaceMgr::g_task = &book;
  EventCenter::instance().fireAction({}, EventDef::UI_UPDATE_STICK_TASK);
  EXPECT_TRUE(game.control<rt::DisplayObject>("tips_renwuwancheng2"));
  ASSERT_TRUE(game.tap("btn_guoqinhuikuiOK"));
  EXPECT_EQ(book.opened, 2001u);
  EXPECT_FALSE(game.control<rt::DisplayObject>("tips_renwuwancheng2"));
  InterfaceMgr::g_huds->showFriend();
  game.settle();
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_guoqinhuikuiOK"));
  g_stickTask = nullptr;
  InterfaceMgr::g_task = nullptr;
}

}  // namespace
}  // namespace velora
