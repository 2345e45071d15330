#include "features/tasks/TaskManager.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/GameManager.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/club.schema.h"
#include "app/poll.schema.h"
#include "features/tasks/IVampireTask.h"
#include "features/tasks/TaskDialogWindow.h"
#include "features/tasks/TaskFinishDialog.h"
#include "features/tasks/TaskReward.h"
#include "features/tasks/codes.schema.h"
#include "features/wine/IClubWine.h"
#include "shell/Act.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/UIManager.h"
#include "shell/showList.h"
#include "tables/ResManager.h"
#include "tables/tasks.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTaskUnion;

constexpr std::uint32_t kFirstDaily = 2000;

constexpr int kAgain = 3000;  // ms until something without an answer is asked again
constexpr int kMinute = 60'000;
constexpr int kSoon = 200;  // ms between two looks whether an answer has come

/// By these a new player is shown around.
bool isNewbieTask(std::uint32_t id) {
  return id > 500 && id < 560;
}

/// Some tasks can only be done on another edition.
bool isForPhone(const cspkg::CSResTask& row) {
  return row.suitForMobile != 0 && row.suitForMobile != 3;
}

bool hasBit(const std::vector<std::uint32_t>& bits, std::uint32_t number) {
  return number / 8 < bits.size() && (bits[number / 8] & 0x80u >> number % 8);
}

/// Whether one list of bits has some that the other lacks.
bool hasMore(const std::vector<std::uint32_t>& one, const std::vector<std::uint32_t>& other) {
  for (std::size_t i = 0; i < one.size(); ++i) {
    if (one[i] & ~(i < other.size() ? other[i] : 0)) return true;
  }
  return false;
}

void tellChange() {
  fire(EventDef::UI_TASK_UPDATE);
}

}  // namespace

TaskManager::TaskManager() {
  listen(scope_, EventDef::TASK_UPDATE_FINISH_EVENT, [this](const IEvent& event) {
    if (const auto* happened = event.context<TaskFinishEvent>()) checkFinishCondition(*happened);
  });
}

TaskManager::Kind TaskManager::kindOf(const cspkg::CSResTask& row) {
  return static_cast<Kind>(row.type);
}

// --- the book ---

/// The minute's block may have been on its way while the server took or finished a task. That a daily one is
/// missing says nothing: a card from the bag has others drawn.
bool TaskManager::isOlder(const cspkg::CSTaskData& block) const {
  constexpr int kOnItsWay = 30'000;  // ms
  if (rt::Runtime::current().clock().now() > answeredAt_ + kOnItsWay) return false;
  if (hasMore(m_finishedTask, block.finished) || hasMore(m_dayFinishedTask, block.dayTaskFinished))
    return true;
  return std::ranges::any_of(m_runTask, [&](const cspkg::CSTask& task) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    return row && kindOf(*row) == Kind::Main && !hasBit(block.finished, task.taskID) &&
           std::ranges::find(block.runTask, task.taskID, &cspkg::CSTask::taskID) == block.runTask.end();
  });
}

void TaskManager::updateAllTask(const cspkg::CSTaskData& block) {
  if (isOlder(block)) return;
  m_runTask = block.runTask;
  std::erase_if(m_runTask, [](const cspkg::CSTask& task) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    return row && !isForPhone(*row);
  });
  // The answer that finished a task may still be on its way, or be lost.
  const bool learned = !m_finishedTask.empty() && hasMore(block.finished, m_finishedTask);
  m_finishedTask = block.finished;
  m_dayFinishedTask = block.dayTaskFinished;
  if (learned) checkCreateTask();
  tellChange();
  checkNewbieTask();
}

void TaskManager::onMinute(const cspkg::CSTaskData& block) {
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
  return id == 0 || hasBit(m_finishedTask, id);
}

bool TaskManager::hasFinishDayTask(std::uint32_t id) const {
  return id <= kFirstDaily || hasBit(m_dayFinishedTask, id - kFirstDaily);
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
  if (m_finishedTask.empty()) return;
  const GameUser& user = *InterfaceMgr::g_user;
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
    if (!hasFinishTask(row.preIDforPhone != 0 ? row.preIDforPhone : row.preID)) continue;
    if (static_cast<int>(row.level) > user.clubLevel) continue;
    if (std::ranges::all_of(row.acceptCondition, allows)) createNewTask(row.id);
  }
}

void TaskManager::createNewTask(std::uint32_t id) {
  if (!accepting_.insert(id).second) return;
  ask(scope_, &CSPkgBody::task, &CSTaskUnion::acceptTaskReq, {.taskId = id}, &CSTaskUnion::acceptTaskRsp,
      [this, id](const cspkg::CSAcceptTaskRsp* accepted, ServerReply::End end) {
        accepting_.erase(id);
        if (!accepted) createLater(end != ServerReply::End::NotSent && !mayBeDone(end));
        const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id));
        if (!accepted || accepted->taskId != id || !row || runs(id)) return;
        add(*row);
        answeredAt_ = rt::Runtime::current().clock().now();
        if (!isQuiet(id)) m_newTask.insert(id);
        tellChange();
        checkNewbieTask();
      });
}

/// What got no answer is asked for again at once. Who refuses has a reason, which a minute may change.
void TaskManager::createLater(bool refused) {
  if (refused && later_) return;
  later_.end();
  later_ = rt::Runtime::current().timers().after(scope_, refused ? kMinute : kAgain,
                                                 [this] { checkCreateTask(); });
}

void TaskManager::add(const cspkg::CSResTask& row) {
  m_runTask.push_back(
      {.taskID = row.id, .finishedNum = std::vector<std::uint32_t>(row.finishCondition.size())});
}

// --- finishing ---

bool TaskManager::sendFinishTask(std::uint32_t id, bool forGold) {
  if (std::exchange(finishing_, true)) return false;
  ask(scope_, &CSPkgBody::task, &CSTaskUnion::finishTaskReq, {.taskId = id, .finishType = forGold ? 1u : 0u},
      &CSTaskUnion::finishTaskRsp, [this, forGold](const cspkg::CSFinishTaskRsp* reply) {
        finishing_ = false;
        if (reply) return onFinished(*reply, forGold);
        MsgBox::ShowMsgBox(kNoServer);
        InterfaceMgr::g_client->askOwned(
            scope_, [](const cspkg::CSClubRsp*) { InterfaceMgr::g_client->sendTimerReq(); });
      });
  return true;
}

namespace {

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
      showList::BeforeOthers);
}

}  // namespace

void TaskManager::onFinished(const cspkg::CSFinishTaskRsp& reply, bool forGold) {
  if (reply.result == cspkg::CS_FINISH_TASK_NOT_ENOUGH_ZB) {
    return GameUtil::showUIOK("金币不够,无法直接完成任务");
  }
  const std::uint32_t id = reply.task.taskID;
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(id));
  const auto running = std::ranges::find(m_runTask, id, &cspkg::CSTask::taskID);
  if (reply.result != cspkg::CS_FINISH_TASK_RESULT_OK) {
    if (row && running != m_runTask.end() && reply.result == cspkg::CS_FINISH_TASK_NOT_SATISFIED) {
      *running = reply.task;
      showUnCompleteBox(*row, reply.task);
    }
    return tellChange();
  }
  answeredAt_ = rt::Runtime::current().clock().now();
  m_finishedTask = reply.finished;
  m_dayFinishedTask = reply.dayTaskFinished;
  if (!row) return;

  std::vector<Prize> prizes = prizesOf(reply);
  if (running == m_runTask.end()) {
    grantPrizes(prizes);
    return tellChange();
  }
  if (kindOf(*row) == Kind::Main && !hasFinishTask(id)) {
    *running = reply.task;
    showUnCompleteBox(*row, reply.task);
    return tellChange();
  }

  GameUser& user = *InterfaceMgr::g_user;
  if (forGold) user.addGold(-kFinishNow);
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
  checkCreateTask();
  tellChange();
  if (!isQuiet(id) && !guiding()) announceFinished(id);
}

// --- another daily task ---

namespace {
constexpr std::uint32_t TASK_FRESH_CARD = 11005;
constexpr const char* kNoCard = "缺少道具任务刷刷卡，无法更换任务";
}  // namespace

void TaskManager::sendRefreshTask(std::uint32_t id) {
  if (!InterfaceMgr::g_user->getBagItem(TASK_FRESH_CARD)) return GameUtil::showUIOK(kNoCard);
  ask(scope_, &CSPkgBody::task, &CSTaskUnion::refreshTaskReq, {.taskId = id}, &CSTaskUnion::refreshTaskRsp,
      [this](const cspkg::CSRefreshTaskRsp* reply) {
        if (reply) onRefreshTask(*reply);
      });
}

void TaskManager::onRefreshTask(const cspkg::CSRefreshTaskRsp& reply) {
  if (reply.result == cspkg::CS_REFRESH_TASK_NO_GOODS) return GameUtil::showUIOK(kNoCard);
  if (reply.result == cspkg::CS_REFRESH_TASK_NO_TASK) return GameUtil::showUIOK("没有可用的日常任务刷新");
  if (reply.newTaskId == 0) return GameUtil::showUIOK("程序错误，Dovan要被开除了");
  answeredAt_ = rt::Runtime::current().clock().now();
  InterfaceMgr::g_user->removeFromBag(TASK_FRESH_CARD, 1);
  fire(EventDef::UI_UPDATE_BAG);
  std::erase_if(m_runTask, [&](const cspkg::CSTask& task) { return task.taskID == reply.oldTaskId; });
  const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(reply.newTaskId));
  if (row && !runs(row->id)) add(*row);
  tellChange();
}

// --- showing a new player around ---

void TaskManager::finishNewbieTask(std::uint32_t id) {
  if (!runs(id)) return checkCreateTask();  // the next one has not been accepted yet
  if (std::exchange(finishing_, true)) {
    // The minute's reply has brought this one before the answer to the last.
    rt::Runtime::current().timers().after(scope_, kSoon, [this, id] {
      if (runs(id)) finishNewbieTask(id);
    });
    return;
  }
  ask(scope_, &CSPkgBody::task, &CSTaskUnion::finishTaskReq, {.taskId = id}, &CSTaskUnion::finishTaskRsp,
      [this, id](const cspkg::CSFinishTaskRsp* reply) {
        finishing_ = false;
        if (!reply) {
          rt::Runtime::current().timers().after(scope_, kAgain, [this, id] {
            if (runs(id)) finishNewbieTask(id);
          });
          return;
        }
        if (reply->result == cspkg::CS_FINISH_TASK_RESULT_OK) {
          onFinished(*reply, false);
        } else {
          // An earlier answer was lost: it is done, and has been paid.
          answeredAt_ = rt::Runtime::current().clock().now();
          m_finishedTask = reply->finished;
          std::erase_if(m_runTask, [id](const cspkg::CSTask& task) { return task.taskID == id; });
          InterfaceMgr::g_client->askOwned(scope_, [](const cspkg::CSClubRsp*) {});  // also while furnishing
          checkCreateTask();
        }
        if (id == GuideStep::kLast) m_newbieTaskMgr.end();
        if (id == GuideStep::kFreeFinish) {
          InterfaceMgr::g_client->askOwned(scope_, [](const cspkg::CSClubRsp* club) {
            if (!club) return;
            g_clubWine->onGetWineStoreInfo(club->wineCabinet);
            g_clubWine->onGetWineMixedInfo(club->mixingGlass);
          });
        }
      });
}

void TaskManager::sendNewbieFinishTask(bool again) {
  skipping_ = true;
  UIManager& screens = *InterfaceMgr::g_ui;
  if (!again) {
    if (const auto box = screens.showUI(UIDefines::UIID_PENDING)) box->setTips("完成新手任务中...");
  }
  ask(scope_, &CSPkgBody::task, &CSTaskUnion::finishAllFreshTaskReq, {.value = 1},
      &CSTaskUnion::finishAllFreshTaskRsp,
      [this, again, &screens](const cspkg::CSFinishAllFreshTaskRsp* reply) {
        if (!again) screens.hideUI(UIDefines::UIID_PENDING);
        if (reply) return onSkipped(*reply, again);
        rt::Runtime::current().timers().after(scope_, kAgain, [this] { sendNewbieFinishTask(true); });
      });
}

void TaskManager::onSkipped(const cspkg::CSFinishAllFreshTaskRsp& reply, bool again) {
  constexpr int kGift = 30000;
  skipping_ = false;
  answeredAt_ = rt::Runtime::current().clock().now();
  m_finishedTask = reply.finished;
  std::erase_if(m_runTask, [](const cspkg::CSTask& task) { return isNewbieTask(task.taskID); });
  InterfaceMgr::g_user->setExp(static_cast<int>(reply.curClubExp), static_cast<int>(reply.curClubLevel));
  if (again) {
    InterfaceMgr::g_client->sendTimerReq();  // it may have been paid already
  } else {
    InterfaceMgr::g_user->addMoney(kGift);
  }
  m_newbieTaskMgr.end();
  checkCreateTask();
  for (const cspkg::CSTask& task : m_runTask) m_newTask.insert(task.taskID);
  tellChange();
}

namespace {
const JoinsGame<TaskManager> joins(InterfaceMgr::g_task, g_taskList, g_newbieTask);
const Hears told(&cspkg::CSClubRsp::task, &TaskManager::updateAllTask);
const Hears entered(&TaskManager::onEntered, Phase::Entered);
const Hears minute(&cspkg::CSOnTimerRsp::task, &TaskManager::onMinute);
}  // namespace

}  // namespace velora
