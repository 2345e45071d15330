#pragma once

// Shows a new player around: one task after the other, those from 531 to 550 as steps on the screen.
//
// The task book hands over the task that runs. Its step stays until the next one comes; a finish that was not
// answered is asked for again.

#include "features/tasks/INewbieTask.h"
#include "features/tasks/guide/GuideMainControl.h"

namespace velora {

class TaskManager;

class NewbieTaskManager {
 public:
  explicit NewbieTaskManager(TaskManager& tasks) : m_taskManager(tasks) {}

  /// Shows what belongs to the task, once.
  void setNewbieTaskID(int id);
  /// 0 when the player is not being shown around, though the last step may still stand there.
  int getNewbieTaskID() const;
  bool newbieTaskFinish(INewbieTask::Button button, int value);
  void finishCurrTask();
  /// Skips the rest.
  void quickNewbie();
  /// The guide is over: the people come back.
  void end();

 private:
  void showNewbieTaskUI();
  void askToSkip();

  TaskManager& m_taskManager;
  int m_newbieTaskID = 0;
  std::uint32_t player_ = 0;  // who is shown around
  Ref<GuideMainControl> host_;
  Scope question_, scope_;
};

}  // namespace velora
