/*
 * Shows one task with its target, progress and rewards, and the buttons that fit its state. Only
 * the id is kept: update() looks up the table row and the running task anew, both after setTask()
 * and at each UI_TASK_UPDATE, then fills the progress and the rewards from them. The buttons hand
 * the id on to TaskManager or TaskGuideController.
 */
#include "features/tasks/TaskDialogWindow.h"

#include <algorithm>

#include "features/tasks/ITaskList.h"
#include "features/tasks/TaskGuideController.h"
#include "features/tasks/TaskManager.h"
#include "features/tasks/TaskReward.h"
#include "runtime/Runtime.h"
#include "shell/GameScreen.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"

namespace velora {

namespace {

constexpr std::uint32_t kToTryOut = 468;  // leads nowhere: its button only closes the window

std::string taskPicture(std::uint32_t number) {
  return "res/icon/task/" + std::to_string(number) + ".png";
}

}  // namespace

void TaskDialogWindow::onCompCreated() {
  btn_GetPrize->setClickHandler([this] { onFinishTask(); });
  btn_quickComp->setClickHandler([this] { onQuickFinishTask(); });
  button_renwu->setClickHandler([this] { onTaskGuide(); });
  listen(scope, EventDef::UI_TASK_UPDATE, [this] { update(); });
}

void TaskDialogWindow::setTask(std::uint32_t id) {
  id_ = id;
  update();
}

void TaskDialogWindow::update() {
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id_));
  const auto* task = rt::the<TaskManager>().find(id_);
  // If the row or the task can't be found, the window keeps what it showed last.
  if (!row || !task) return;
  label_taskname->setText(row->name);
  pic_taskIcon->setUrl(taskPicture(row->targetIcon1));
  label_npcname->setText(row->npcName + "说:");
  pic_npc->setUrl(taskPicture(row->taskInfoIcon));
  text_taskDesc->setText(row->dialog);
  showProgress(*row, *task);
  showRewards(*row);
}

void TaskDialogWindow::showProgress(const cspkg::CSResTask& row, const cspkg::CSTask& task) {
  const auto& condition = row.finishCondition[0];
  // The numbers are those of the first condition, while the tick and the buttons follow isMet().
  const int now = TaskManager::getTaskFinishNum(row, task, 0);
  const bool done = TaskManager::isMet(row, task);
  label_target->setText(condition.desc);
  label_targetNum->setText(std::to_string(now) + "/" + std::to_string(condition.objValue));
  label_targetNum->setVisible(!done);
  pic_ok->setVisible(done);

  // With 0 or 3 all the buttons below are hidden, and label_canCmpt stands in their place.
  const bool forPhone = row.suitForMobile != 0 && row.suitForMobile != 3;
  constexpr std::uint32_t kLeadToTheEnd[] = {17, 18};  // guides whose place is also where the reward is
  const bool toTry = row.id == kToTryOut;
  // Either the guide button or the prize button is shown, never both. A task without a guide has
  // the prize button from the start, disabled until done. With guide 17 or 18 the guide button
  // stays even after that.
  const bool leads =
      toTry ? !done : row.guideId > 0 && (!done || std::ranges::count(kLeadToTheEnd, row.guideId) > 0);
  label_canCmpt->setVisible(!forPhone);
  btn_GetPrize->setVisible(forPhone && !leads);
  btn_GetPrize->setDisabled(!done);
  button_renwu->setVisible(forPhone && leads);
  label_renwu->setVisible(forPhone && leads);
  label_renwu->setText(toTry ? "开始体验" : row.guideDesc);
  group_quickBtn->setVisible(forPhone && TaskManager::kindOf(row) == TaskManager::Kind::Daily && !done);
}

void TaskDialogWindow::showRewards(const cspkg::CSResTask& row) {
  const bool daily = TaskManager::kindOf(row) == TaskManager::Kind::Daily;
  group_stars->setVisible(daily);
  for (int star = 0; star < 5; ++star) {
    // Each star stands for 20 points of difficulty: 50 gives 2.5, 1.5, 0.5, -0.5 and -1.5, clamped
    // to two full stars, a half one and two empty ones.
    const double filled = (static_cast<double>(row.difficulty) - 20 * star) / 20;
    group_stars->child<trelis::ProgressBar>(std::to_string(star))->setValue(std::clamp(filled, 0.0, 1.0));
  }
  constexpr double kFirst = 24, kStep = 160, kLabel = 50;
  // x lives on between the calls and moves only past a reward that exists, so no gap is left. With
  // money and a thing but no experience, the money is at 24 and the thing at 184.
  auto show = [x = kFirst](trelis::Component& picture, trelis::Label& label, std::uint32_t amount) mutable {
    picture.setX(x);
    label.setX(x + kLabel);
    if (amount > 0) x += kStep;
    picture.setVisible(amount > 0);
    label.setText(amount > 0 ? "+" + std::to_string(amount) : "");
  };
  const TaskRewards rewards = TaskRewards::of(row);
  show(*pic_money, *label_money, rewards.money);
  show(*pic_exp, *label_exp, rewards.experience);
  pic_otherPrize->setUrl(rewards.thing.picture);
  show(*pic_otherPrize, *label_itemcount, rewards.thing.amount);
}

void TaskDialogWindow::onFinishTask() {
  // The window stays open when the request wasn't sent.
  if (rt::the<TaskManager>().sendFinishTask(id_)) close();
}

void TaskDialogWindow::onTaskGuide() {
  // Copied first, so that nothing of the window is read after close().
  const std::uint32_t id = id_;
  close();
  if (id != kToTryOut) rt::the<TaskGuideController>().guide(id);
}

void TaskDialogWindow::onQuickFinishTask() {
  // Closes only when TaskManager calls back, so the window stays until then.
  rt::the<TaskManager>().askToFinishNow(scope, id_, [this] { close(); });
}

namespace {
// Opened by the name "Task", the screen shows the first running task, and nothing when none runs.
const GameScreen screen("Task", [] {
  const auto running = g_taskList->runningTasks();
  if (!running.empty()) g_taskList->openTask(running.front().id);
});
}  // namespace

}  // namespace velora
