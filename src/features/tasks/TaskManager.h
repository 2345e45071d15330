#pragma once

// The task book: what the player is working on, how far it has come, and what has been finished.
//
// The server's blocks replace the whole book each minute. In between the game counts by itself what features
// report by fireTaskEvent(). It accepts main tasks when their time has come; the server gives the daily ones
// and the pinned one. UI_TASK_UPDATE tells that the book has changed.
//
// A finish is asked for once at a time. What it brings is paid with the answer.

#include <map>
#include <set>

#include "app/InterfaceMgr.h"
#include "app/TaskFinishEvent.h"
#include "features/tasks/INewbieTask.h"
#include "features/tasks/ITaskList.h"
#include "features/tasks/guide/NewbieTaskManager.h"
#include "features/tasks/tasks.schema.h"
#include "shell/Act.h"

namespace cspkg {
struct CSResTask;
}

namespace velora {

class TaskManager : public ITaskManager, public ITaskList, public INewbieTask {
 public:
  enum class Kind : std::uint32_t { Main, Daily, SignIn, Pinned };  // as the table has them
  static Kind kindOf(const cspkg::CSResTask& row);

  TaskManager();

  void updateAllTask(const cspkg::CSTaskData& block) override;
  void onEntered();
  void onMinute(const cspkg::CSTaskData& block);
  void checkCreateTask();
  void checkNewbieTask() override;
  bool guiding() const override { return getNewbieTaskID() != 0; }
  int getNewbieTaskID() const override;
  void finishCurrTask() override { m_newbieTaskMgr.finishCurrTask(); }
  bool newbieTaskFinish(Button button, int value) override {
    return m_newbieTaskMgr.newbieTaskFinish(button, value);
  }
  std::vector<Running> runningTasks() const override;
  void openTask(std::uint32_t id) override;
  std::optional<Daily> getFireDairyTask(int n) const override;
  std::optional<Pinned> getStickTask() const override;

  /// None when it does not run.
  const cspkg::CSTask* find(std::uint32_t id) const;
  bool hasFinishTask(std::uint32_t id) const;
  /// Of daily and pinned ones.
  bool hasFinishDayTask(std::uint32_t id) const;
  /// How far a condition has come.
  static int getTaskFinishNum(const cspkg::CSResTask& row, const cspkg::CSTask& task, std::size_t condition);
  static bool isMet(const cspkg::CSResTask& row, const cspkg::CSTask& task);
  /// What a daily task pays.
  static int getDairyTaskPrizeMoney(std::uint32_t difficulty);

  /// False while another finish is under way.
  bool sendFinishTask(std::uint32_t id, bool forGold = false);
  /// Asks whether to finish a daily task for gold. `sent` hears of a yes.
  void askToFinishNow(Scope& scope, std::uint32_t id, std::function<void()> sent);
  /// Draws another daily task in place of this one, for a card from the bag.
  void sendRefreshTask(std::uint32_t id);
  /// One of those by which a new player is shown around. Asks until there is an answer.
  void finishNewbieTask(std::uint32_t id);
  /// All of those that are left. So does this.
  void sendNewbieFinishTask(bool again = false);

 private:
  bool runs(std::uint32_t id) const { return find(id) != nullptr; }
  bool isOver(std::uint32_t id) const;
  void createNewTask(std::uint32_t id);
  void checkFinishCondition(const TaskFinishEvent& event);
  void report(int eventType);
  void onFinished(const cspkg::CSFinishTaskRsp& reply, bool forGold);
  void onSkipped();
  void add(const cspkg::CSResTask& row);
  static void showUnCompleteBox(const cspkg::CSResTask& row, const cspkg::CSTask& task);

  std::vector<cspkg::CSTask> m_runTask;
  std::vector<std::uint32_t> m_finishedTask, m_dayFinishedTask;  // bits, the highest of a byte first
  std::set<std::uint32_t> m_newTask;                             // nobody has looked at them yet
  std::map<std::uint32_t, Busy> accepting_;
  std::set<std::uint32_t> met_;      // told already
  Subscription later_;               // until new tasks are asked for again
  Busy finishing_, guideFinishing_;  // by the player, and by those who show around
  bool skipping_ = false;
  bool entered_ = false;  // the club can be seen: new players may be shown around
  NewbieTaskManager m_newbieTaskMgr{*this};
  Scope scope_;
};

}  // namespace velora
