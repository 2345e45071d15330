/*
 * Fills the box that names a finished task and lists what it paid. Name and rewards are read from
 * the task's table row, not from the server's answer, and a daily task's money is worked out from
 * the club as it stands when the box is filled.
 */
#include "features/tasks/TaskFinishDialog.h"

#include "features/tasks/TaskManager.h"
#include "features/tasks/TaskReward.h"
#include "shell/GameScreen.h"
#include "shell/Rewards.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"

namespace velora {

void TaskFinishDialog::onCompCreated() {
  box->pic_title->setUrl("png.dialogbgs.taskover");
  box->button_ok->setLabel("确定");
  box->button_ok->setClickHandler([this] { close(); });
}

void TaskFinishDialog::setTask(std::uint32_t id) {
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id));
  if (!row) return;
  box->label_text->setText(row->name);
  std::vector<Reward> rewards;
  const bool daily = TaskManager::kindOf(*row) == TaskManager::Kind::Daily;
  const int money = daily ? TaskManager::getDairyTaskPrizeMoney(row->difficulty) : 0;
  if (money > 0) rewards.push_back({"png.renwu.money", "+" + std::to_string(money)});
  for (const auto& each : row->rewards) {
    // The daily sum above already stands for the money, so a Money entry in the row would list it
    // a second time.
    if (daily && each.id == TaskReward::Money) continue;
    const TaskReward reward = TaskReward::of(each);
    if (reward.amount > 0) rewards.push_back({reward.picture, "+" + std::to_string(reward.amount)});
  }
  showRewards(*box, rewards);
}

namespace {
const GameScreen screen("TaskOver",
                        [] { InterfaceMgr::g_nuiDialog->showNUI<TaskFinishDialog>()->setTask(16); });
}  // namespace

}  // namespace velora
