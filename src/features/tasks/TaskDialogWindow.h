#pragma once

// One running task: what is to be done, who asks for it, and what it brings. Its button claims the reward, or
// leads to where the task is done.

#include "features/tasks/TaskDialogWindowUI.h"

namespace cspkg {
struct CSResTask;
struct CSTask;
}  // namespace cspkg

namespace velora {

class TaskDialogWindow : public TaskDialogWindowUI {
 public:
  void setTask(std::uint32_t id);

 private:
  void onCompCreated() override;
  void update();
  void showProgress(const cspkg::CSResTask& row, const cspkg::CSTask& task);
  void showRewards(const cspkg::CSResTask& row);
  void onFinishTask();
  void onTaskGuide();
  void onQuickFinishTask();

  std::uint32_t id_ = 0;
};

}  // namespace velora
