/*
 * Keeps the running tasks and the bits of finished ones, and asks the server to accept, finish,
 * replace or skip tasks. A block from the server replaces the book; checkCreateTask() then walks
 * the table and asks for main tasks whose conditions hold. Finish answers meet in onFinished(),
 * which updates the bits, pays, and looks for follow-up tasks. Requests go through act(), mostly
 * with a Busy flait that makes a second one wait, and accepting, guiding and skipping are tried
 * again after a pause when no answer comes.
 */
#include "features/tasks/TaskManager.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "base/Bits.h"
#include "features/tasks/IVampireTask.h"
#include "features/tasks/TaskDialogWindow.h"
#include "features/tasks/TaskFinishDialog.h"
#include "features/tasks/TaskReward.h"
#include "features/tasks/TaskRules.h"
#include "features/tasks/codes.schema.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/Needs.h"
#include "shell/legacy/UIManager.h"
#include "shell/showList.h"
#include "tables/NewbieTask.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTaskUnion;

constexpr int kAgain = 3000;  // ms until something without an answer is asked again
constexpr int kSoon = 200;    // ms between two looks whether an answer has come

/// Some tasks can only be done on another edition.
bool isForPhone(const cspkg::CSResTask& row) {
  return row.suitForMobile != 0 && row.suitForMobile != 3;
}

void tellChange() {
  fire(EventDef::UI_TASK_UPDATE);
}

}  // namespace

TaskManager::TaskManager() {
  listen(scope_, EventDef::TASK_UPDATE_FINISH_EVENT,
         [this](const TaskFinishEvent& happened) { checkFinishCondition(happened); });
}

TaskManager::Kind TaskManager::kindOf(const cspkg::CSResTask& row) {
  return static_cast<Kind>(row.type);
}

// --- the book ---

void TaskManager::updateAllTask(const cspkg::CSTaskData& block) {
  m_runTask = block.runTask;
  // A task without a row stays in the book, so the methods below look for a null row before using
  // one.
  std::erase_if(m_runTask, [](const cspkg::CSTask& task) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    return row && !isForPhone(*row);
  });
  m_finishedTask = block.finished;
  m_dayFinishedTask = block.dayTaskFinished;
  tellChange();
  checkNewbieTask();
  // Before the club is entered a block just fills the book; onEntered() then makes up for both
  // checks.
  if (entered_) checkCreateTask();
}

void TaskManager::onMinute(const cspkg::CSTaskData& block) {
  // A block with count 0 is passed over, so the tasks and bits held so far stay as they are.
  if (block.count != 0) updateAllTask(block);
}

void TaskManager::onEntered() {
  entered_ = true;
  checkNewbieTask();
  checkCreateTask();
}

void TaskManager::checkNewbieTask() {
  if (!entered_) return;
  const auto task = std::ranges::find_if(m_runTask, isNewbieTask, &cspkg::CSTask::taskID);
  if (task != m_runTask.end() && !skipping_) m_newbieTaskMgr.setNewbieTaskID(static_cast<int>(task->taskID));
}

const cspkg::CSTask* TaskManager::find(std::uint32_t id) const {
  const auto found = std::ranges::find(m_runTask, id, &cspkg::CSTask::taskID);
  return found == m_runTask.end() ? nullptr : &*found;
}

bool TaskManager::hasFinishTask(std::uint32_t id) const {
  // Id 0 stands for no task and counts as finished, which lets rows without a predecessor through
  // in checkCreateTask().
  return id == 0 || hasBit(m_finishedTask, id);
}

bool TaskManager::isOver(std::uint32_t id) const {
  return id > TaskRules::kDailyFrom ? hasFinishDayTask(id) : hasFinishTask(id);
}

bool TaskManager::hasFinishDayTask(std::uint32_t id) const {
  // Bits of daily ids start after kDailyFrom: the id kDailyFrom + 3 is bit 3. Ids up to kDailyFrom
  // answer true before the subtraction, which would wrap for smaller ones.
  return id <= TaskRules::kDailyFrom || hasBit(m_dayFinishedTask, id - TaskRules::kDailyFrom);
}

int TaskManager::getNewbieTaskID() const {
  return g_vampireTask->leads() ? IVampireTask::VampireTaskID : m_newbieTaskMgr.getNewbieTaskID();
}

std::vector<ITaskList::Running> TaskManager::runningTasks() const {
  std::vector<Running> shown;
  for (const cspkg::CSTask& task : m_runTask) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    if (!row || isNewbieTask(row->id) || kindOf(*row) == Kind::SignIn) continue;
    if (kindOf(*row) == Kind::Main ? hasFinishTask(row->id) : hasFinishDayTask(row->id)) continue;
    shown.push_back({row->id, row->targetIcon1, isMet(*row, task), m_newTask.contains(row->id)});
  }
  return shown;
}

void TaskManager::openTask(std::uint32_t id) {
  if (!runs(id)) return;
  m_newTask.erase(id);
  InterfaceMgr::g_nuiDialog->showNUI<TaskDialogWindow>()->setTask(id);
}

std::optional<ITaskList::Daily> TaskManager::getFireDairyTask(int n) const {
  for (const cspkg::CSTask& task : m_runTask) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    // `n` counts from 1 and goes down just at daily tasks, as the tests before it end the
    // expression: with n at 2 the first daily leaves 1 and is passed, the second leaves 0 and is
    // returned.
    if (!row || kindOf(*row) != Kind::Daily || --n > 0) continue;
    const auto& condition = row->finishCondition[0];
    return Daily{row->id,
                 row->targetIcon1,
                 condition.desc,
                 getTaskFinishNum(*row, task, 0),
                 static_cast<int>(condition.objValue),
                 hasFinishDayTask(row->id)};
  }
  return std::nullopt;
}

std::optional<ITaskList::Pinned> TaskManager::getStickTask() const {
  for (const cspkg::CSTask& task : m_runTask) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    if (!row || kindOf(*row) != Kind::Pinned) continue;
    if (hasFinishDayTask(row->id)) return std::nullopt;
    return ITaskList::Pinned{
        row->id, getTaskFinishNum(*row, task, 0) >= static_cast<int>(row->finishCondition[0].objValue)};
  }
  return std::nullopt;
}

// --- new tasks ---

void TaskManager::checkCreateTask() {
  // Without any finished bits it cannot be told which tasks are done, so nothing is asked for yet.
  if (m_finishedTask.empty()) return;
  const GameUser& user = *InterfaceMgr::g_user;
  // Kinds of condition other than these three count as met.
  const auto allows = [&user](const cspkg::CSResAcceptCondition& condition) {
    const std::int64_t needed = condition.value;
    return condition.type == cspkg::ACCEPT_EVENT_COMFORT ? user.clubComfort >= needed
           : condition.type == cspkg::ACCEPT_EVENT_MONEY ? user.clubMoney >= needed
           : condition.type == cspkg::ACCEPT_EVENT_ASSET ? user.clubAssets >= needed
                                                         : true;
  };
  for (const auto& row : ResManager::rows<cspkg::CSResTask>()) {
    if (kindOf(row) != Kind::Main || hasFinishTask(row.id) || runs(row.id)) continue;
    if (isNewbieTask(row.id) && (skipping_ || user.clubLevel > 1)) continue;
    // preIDforPhone goes before preID when it is set; with both 0 the task has no predecessor and
    // passes.
    if (!hasFinishTask(row.preIDforPhone != 0 ? row.preIDforPhone : row.preID)) continue;
    if (static_cast<int>(row.level) > user.clubLevel) continue;
    if (std::ranges::all_of(row.acceptCondition, allows)) createNewTask(row.id);
  }
}

void TaskManager::createNewTask(std::uint32_t id) {
  // One flag for each id lets several tasks be asked for side by side, but none twice at once. A
  // map keeps its entries in place as it grows, so the pointer given to act() stays good.
  Busy& accepting = accepting_[id];
  if (accepting) return;
  const auto soon = [this] {
    // The retry walks the table again instead of repeating this id, so a task whose conditions no
    // longer hold is not asked for.
    later_ = rt::Runtime::current().timers().after(scope_, kAgain, [this] { checkCreateTask(); });
  };
  const bool sent =
      act(scope_, &CSPkgBody::task, &CSTaskUnion::acceptTaskReq, {.taskId = id}, &CSTaskUnion::acceptTaskRsp,
          {.busy = &accepting,
           .take =
               [this, id](const cspkg::CSAcceptTaskRsp&) {
                 // The row is there, as ids come from checkCreateTask(), which reads them from the
                 // table.
                 add(*ResManager::row<cspkg::CSResTask>(static_cast<int>(id)));
                 if (!isNewbieTask(id)) m_newTask.insert(id);
                 tellChange();
                 checkNewbieTask();
               },
           .isDone = [this, id] { return runs(id); },
           // Who refuses has a reason, which may be gone when the book comes next.
           .refused = [](wire::Said) { return Obstacle::none(); },
           .over =
               [soon](bool answered) {
                 if (!answered) soon();
               },
           .aloud = false});
  if (!sent) soon();
}

void TaskManager::add(const cspkg::CSResTask& row) {
  // One zero for each finish condition, as counts are matched to conditions by index.
  m_runTask.push_back(
      {.taskID = row.id, .finishedNum = std::vector<std::uint32_t>(row.finishCondition.size())});
}

// --- finishing ---

namespace {

/// Refusals, too, say how the task stands.
constexpr std::uint32_t kAnyResult = cspkg::CS_FINISH_TASK_HAS_FINISHED;

std::vector<Prize> prizesOf(const cspkg::CSFinishTaskRsp& reply) {
  std::vector<Prize> prizes;
  for (const auto& item : reply.goods) prizes.push_back({Prize::Item, item.id, item.quantity});
  for (const auto& [kind, list] :
       {std::pair(Prize::Furniture, &reply.furniture), {Prize::Outfit, &reply.avtar}}) {
    for (const auto& won : *list) prizes.push_back({kind, won.id, won.quantity, won.endUseTime});
  }
  return prizes;
}

void announceFinished(std::uint32_t id) {
  rt::the<showList>().setUIInArray(
      [id] {
        const auto box = InterfaceMgr::g_nuiDialog->showNUI<TaskFinishDialog>();
        box->setTask(id);
        return box;
      },
      showList::Briefly, showList::BeforeOthers);
}

}  // namespace

bool TaskManager::sendFinishTask(std::uint32_t id, bool forGold) {
  // `fine` lets refusals reach onFinished() too, which has to look at the result itself. isDone
  // goes by the finished bits and brings up the announcement itself, since it has no reply to pass
  // to onFinished().
  return act(scope_, &CSPkgBody::task, &CSTaskUnion::finishTaskReq,
             {.taskId = id, .finishType = forGold ? 1u : 0u}, &CSTaskUnion::finishTaskRsp,
             {.busy = &finishing_,
              .take = [this, forGold](const cspkg::CSFinishTaskRsp& reply) { onFinished(reply, forGold); },
              .isDone =
                  [this, id] {
                    if (isOver(id)) announceFinished(id);
                    return isOver(id);
                  },
              .fine = kAnyResult});
}

void TaskManager::askToFinishNow(Scope& scope, std::uint32_t id, std::function<void()> sent) {
  // Gold is looked at before the question, and `sent` runs after a yes only if the request went
  // out; while another finish is under way it does not.
  if (const Obstacle obstacle = needsGold(TaskRules::kFinishNow)) return obstacle.tell();
  GameUtil::showUIYesNo(scope, "直接完成每日任务需要消耗20金币，是否继续？",
                        [this, id, sent = std::move(sent)] {
                          if (sendFinishTask(id, true)) sent();
                        });
}

void TaskManager::onFinished(const cspkg::CSFinishTaskRsp& reply, bool forGold) {
  if (reply.result == cspkg::CS_FINISH_TASK_NOT_ENOUGH_ZB) {
    return Obstacle{.text = "金币不够，无法直接完成任务", .lacks = Obstacle::Gold}.tell();
  }
  const std::uint32_t id = reply.task.taskID;
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id));
  // The iterator holds until m_runTask changes, so its last use is the erase below, ahead of
  // checkCreateTask() and the listeners of the change.
  const auto running = std::ranges::find(m_runTask, id, &cspkg::CSTask::taskID);
  if (row && kindOf(*row) == Kind::Daily && reply.result == cspkg::CS_FINISH_TASK_NOT_EXIST) {
    GameUtil::showUIOK("新的一天开始了，这个任务已经被新的每日任务代替");
    return InterfaceMgr::g_client->sendTimerReq();  // brings them
  }
  if (reply.result != cspkg::CS_FINISH_TASK_RESULT_OK) {
    if (row && running != m_runTask.end() && reply.result == cspkg::CS_FINISH_TASK_NOT_SATISFIED) {
      *running = reply.task;
      showUnCompleteBox(*row, reply.task);
    }
    return tellChange();
  }
  // Taken over first, since hasFinishTask() below and checkCreateTask() read these bits.
  m_finishedTask = reply.finished;
  m_dayFinishedTask = reply.dayTaskFinished;
  if (!row) return;

  std::vector<Prize> prizes = prizesOf(reply);
  // A new block may have dropped the task while the answer was on its way; then just the prizes in
  // the reply are granted.
  if (running == m_runTask.end()) {
    grantPrizes(prizes);
    return tellChange();
  }
  // An OK result is not enough for a main task: its bit must be set too, else it stays in the book
  // with the server's counts.
  if (kindOf(*row) == Kind::Main && !hasFinishTask(id)) {
    *running = reply.task;
    showUnCompleteBox(*row, reply.task);
    return tellChange();
  }

  GameUser& user = *InterfaceMgr::g_user;
  if (forGold) user.addGold(-TaskRules::kFinishNow);
  // A daily task pays by formula and stays in the book with the reply's state, so that
  // getFireDairyTask() can still show it as finished. Main and pinned ones pay the row's money and
  // leave. A sign-in task stays and gets no money from its row.
  if (kindOf(*row) == Kind::Daily) {
    prizes.push_back({Prize::Money, 0, static_cast<std::uint32_t>(getDairyTaskPrizeMoney(row->difficulty))});
    *running = reply.task;
  } else if (kindOf(*row) != Kind::SignIn) {
    for (const auto& reward : row->rewards) {
      if (reward.id == TaskReward::Money) prizes.push_back({Prize::Money, 0, reward.value});
    }
    m_runTask.erase(running);
  }
  m_newTask.erase(id);
  met_.erase(id);
  grantPrizes(prizes);
  if (kindOf(*row) != Kind::SignIn) {
    user.setExp(static_cast<int>(reply.curClubExp), static_cast<int>(reply.curClubLevel));
  }
  // Comes after the bits and the new level, because both decide which follow-up tasks are open.
  checkCreateTask();
  tellChange();
  if (!isNewbieTask(id) && !guiding()) announceFinished(id);
}

// --- another daily task ---

namespace {
constexpr const char* kNoCard = "缺少道具任务刷新卡，无法更换任务";
}  // namespace

void TaskManager::sendRefreshTask(std::uint32_t id) {
  if (!InterfaceMgr::g_user->getBagItem(TaskRules::kCard)) return GameUtil::showUIOK(kNoCard);
  // Shares finishing_ with the player's finishes, so a task cannot be replaced while one is being
  // finished, nor the other way round.
  act(scope_, &CSPkgBody::task, &CSTaskUnion::refreshTaskReq, {.taskId = id}, &CSTaskUnion::refreshTaskRsp,
      {.busy = &finishing_,
       .take =
           [this](const cspkg::CSRefreshTaskRsp& reply) {
             // The card goes with the answer, not with the request, so a refusal leaves it in the
             // bag.
             InterfaceMgr::g_user->removeFromBag(TaskRules::kCard, 1);
             fire(EventDef::UI_UPDATE_BAG);
             std::erase_if(m_runTask, [&](const auto& task) { return task.taskID == reply.oldTaskId; });
             const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(reply.newTaskId));
             if (row && !runs(row->id)) add(*row);
             tellChange();
           },
       .isDone = [this, id] { return !runs(id); },
       .refused = [](wire::Said said) -> std::string {
         return said.code == cspkg::CS_REFRESH_TASK_NO_GOODS  ? kNoCard
                : said.code == cspkg::CS_REFRESH_TASK_NO_TASK ? "没有可用的日常任务刷新"
                                                              : "程序错误，Dovan要被开除了";
       }});
}

// --- showing a new player around ---

void TaskManager::finishNewbieTask(std::uint32_t id) {
  if (!runs(id)) return checkCreateTask();  // the next one has not been accepted yet
  const auto later = [this, id](int milliseconds) {
    rt::Runtime::current().timers().after(scope_, milliseconds, [this, id] {
      if (runs(id)) finishNewbieTask(id);
    });
  };
  if (finishing_ || guideFinishing_)
    return later(kSoon);  // the minute's reply has brought this one before the answer to the last
  const bool sent =
      act(scope_, &CSPkgBody::task, &CSTaskUnion::finishTaskReq, {.taskId = id}, &CSTaskUnion::finishTaskRsp,
          {.busy = &guideFinishing_,
           .take = [this](const cspkg::CSFinishTaskRsp& reply) { onFinished(reply, false); },
           .isDone = [this, id] { return !runs(id); },
           .refused =
               [this](wire::Said said) {
                 // An earlier answer was lost: it is done, and has been paid.
                 if (said.code != 0) InterfaceMgr::g_client->askOwned(scope_);
                 return said.code != 0 ? Obstacle::none() : Obstacle{.text = kTryAgain};
               },
           .over =
               [this, id, later](bool done) {
                 if (!done) return later(kAgain);
                 if (id == GuideStep::kLast) m_newbieTaskMgr.end();
                 if (id == TaskRules::kFreeFinish) InterfaceMgr::g_client->askOwned(scope_);
               },
           .aloud = false});
  if (!sent) later(kAgain);
}

void TaskManager::sendNewbieFinishTask(bool again) {
  const auto skipped = [this] { return hasFinishTask(GuideStep::kLast); };
  // A retry first looks whether the bits say the work is done, since the earlier answer may have
  // been lost though the server did it.
  if (again && skipped()) return onSkipped();
  // Holds back the new player's tasks in checkNewbieTask() and checkCreateTask() until onSkipped()
  // clears it; it stays set through retries.
  skipping_ = true;
  UIManager& screens = *InterfaceMgr::g_ui;
  const auto box = again ? nullptr : screens.showUI(UIDefines::UIID_PENDING);
  if (box) box->setTips("完成新手任务中...");
  // Runs after an answer as well as when nothing could be sent. It takes the pending box away, and
  // retries do not show it again, so they go on unseen.
  const auto end = [this, &screens](bool done) {
    screens.hideUI(UIDefines::UIID_PENDING);
    if (done) return onSkipped();
    rt::Runtime::current().timers().after(scope_, kAgain, [this] { sendNewbieFinishTask(true); });
  };
  const bool sent =
      act(scope_, &CSPkgBody::task, &CSTaskUnion::finishAllFreshTaskReq, {.value = 1},
          &CSTaskUnion::finishAllFreshTaskRsp,
          {.take =
               [this](const cspkg::CSFinishAllFreshTaskRsp& reply) {
                 m_finishedTask = reply.finished;
                 GameUser& user = *InterfaceMgr::g_user;
                 user.setExp(static_cast<int>(reply.curClubExp), static_cast<int>(reply.curClubLevel));
                 user.addMoney(TaskRules::kSkipped);
               },
           .isDone = skipped,
           .over = end,
           .aloud = false});
  if (!sent) end(false);
}

void TaskManager::onSkipped() {
  skipping_ = false;
  // The skipped tasks leave the book and the guide ends before checkCreateTask() asks for what
  // follows them. Whatever still runs is then marked as new.
  std::erase_if(m_runTask, [](const cspkg::CSTask& task) { return isNewbieTask(task.taskID); });
  m_newbieTaskMgr.end();
  checkCreateTask();
  for (const cspkg::CSTask& task : m_runTask) m_newTask.insert(task.taskID);
  tellChange();
}

namespace {
// Static objects that put the manager behind its three interfaces and link it to its messages: the
// club reply's block goes to updateAllTask(), entering the club to onEntered(), and the timer
// reply's block to onMinute().
const JoinsGame<TaskManager> joins(InterfaceMgr::g_task, g_taskList, g_newbieTask);
const Hears told(&cspkg::CSClubRsp::task, &TaskManager::updateAllTask);
const Hears entered(&TaskManager::onEntered, Phase::Entered);
const Hears minute(&cspkg::CSOnTimerRsp::task, &TaskManager::onMinute);
}  // namespace

}  // namespace velora
