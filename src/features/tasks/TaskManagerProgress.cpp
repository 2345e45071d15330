// How far tasks have come. Some conditions ask for how things stand, such as a level or a balance; the others
// count what features report.

#include <algorithm>

#include "app/GameServer.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/staff/IStaff.h"
#include "features/tasks/TaskManager.h"
#include "features/vampires/IVampires.h"
#include "features/wine/IClubWine.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "tables/NewbieTask.h"
#include "tables/ResManager.h"
#include "tables/club.schema.h"
#include "tables/tasks.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTaskUnion;
using Event = TaskFinishEvent;

// Floor, wall and door are asked for apart from the furniture list, and each adds 1 when its id
// matches: three chairs of one id give 3, the id of the floor gives 1.
int piecesOf(std::uint32_t id) {
  const GameMap& map = *InterfaceMgr::g_map;
  const int wanted = static_cast<int>(id);
  const auto& pieces = map.getFurnitureList();
  return static_cast<int>(
             std::ranges::count_if(pieces, [&](const auto& piece) { return piece->getID() == wanted; })) +
         (map.getFloorID() == wanted) + (map.getWallID() == wanted) + (map.getDoorID() == wanted);
}

/// Whether the player's state says how far such a condition has come; else it is counted.
std::optional<int> liveProgress(const cspkg::CSResFinishCondition& condition) {
  const GameUser& user = *InterfaceMgr::g_user;
  const int object = static_cast<int>(condition.objId);
  const auto levelOf = [object] {
    for (const auto& drink : g_clubWine->drinks()) {
      if (drink.id == object) return drink.level;
    }
    return 0;
  };
  switch (condition.eventType) {
    case Event::ACTOR_LEVEL:
      return user.actorLevel;
    case Event::CLUB_LEVEL:
      return user.clubLevel;
    case Event::MONEY:
      // Cut at the largest int, as a balance of 3000000000 would turn negative in the cast.
      return static_cast<int>(std::min<std::uint32_t>(user.clubMoney, INT32_MAX));
    case Event::ASSETS:
      return user.clubAssets;
    case Event::COMFORT:
      return user.clubComfort;
    case Event::LEVELUP_WINE_MAX:
      return g_clubWine->getMaxWineStockByID(object);
    case Event::UNLOCK_WINE:
      return levelOf() > 0;
    case Event::LEVELUP_WINE:
      return levelOf();
    case Event::UNLOCK_WINE_CUP:
      return g_clubWine->getMixGlassNum();
    case Event::BUILDING:
      return piecesOf(condition.objId);
    case Event::EXTEND:
      return user.clubExpandLevel;
    case Event::HIRE:
      // Objects count from 1 and workers from 0, so object 3 asks for worker 2; the yes or no
      // becomes 1 or 0.
      return g_staff->hasWorker(object - 1);
    case Event::CREATE_ROOM:
      return static_cast<int>(user.partyData.popularity);
    case Event::UPLOAD_PIC:
      return static_cast<int>(user.personInfo.headImg.items.size());
    // Nobody can do these here.
    case Event::PRESTIGE:
    case Event::HIRE_SECRITY:
    case Event::HIRE_DANCER:
    case Event::HIRE_DJ:
    case Event::GIFT_TO_FRIEND:
    case Event::SCENE_CHANGE:
    case Event::GIFT_FROM_FRIEND:
      // Returning 0 instead of nothing keeps reports from counting these up, since
      // checkFinishCondition() leaves live conditions alone.
      return 0;
    default:
      return std::nullopt;
  }
}

/// What a report changes in a count; none when the condition is about something else.
std::optional<std::uint32_t> counted(const cspkg::CSResFinishCondition& condition, std::uint32_t count,
                                     const TaskFinishEvent& event) {
  const bool meant = static_cast<int>(condition.objId) == event.objID;
  switch (event.eventType) {
    case Event::VISITE_FRIEND:
    case Event::INVITE_FRIEND:
      // The report's value replaces the count here: a 5 reported over a count of 3 gives 5, not 8.
      return event.objVal;
    case Event::SPEEDUP_MIX:
    case Event::FULLSCREEN:
    case Event::MAKE_ICON_DESKTOP:
    case Event::MAKE_ICON_FAV:
    case Event::KNOW_FINANCIAL:
      return 1;
    case Event::MIX_WINE:
    case Event::INVITE_VAMPIRE:
      return meant ? std::optional(count + 1) : std::nullopt;
    case Event::LOTTERY:
    case Event::DICE:
    case Event::BUY_WINE:
      // A condition with object 0 takes any object, so a count of 2 becomes 3 with whatever is
      // reported. If it names another object than the report, nothing is returned and the 2 stays.
      return meant || condition.objId == 0 ? std::optional(count + 1) : std::nullopt;
    default:
      return count + 1;
  }
}

/// Whether the task still waits for this condition.
bool isOpen(const cspkg::CSResTask& row, const cspkg::CSTask& task, std::size_t condition) {
  const auto& wanted = row.finishCondition[condition];
  // An eventType of 0 marks an unused slot, which never holds a task back.
  return wanted.eventType != 0 &&
         TaskManager::getTaskFinishNum(row, task, condition) < static_cast<std::int64_t>(wanted.objValue);
}

}  // namespace

int TaskManager::getTaskFinishNum(const cspkg::CSResTask& row, const cspkg::CSTask& task,
                                  std::size_t condition) {
  if (condition >= row.finishCondition.size() || condition >= task.finishedNum.size()) return 0;
  const auto& wanted = row.finishCondition[condition];
  if (const auto live = liveProgress(wanted)) return *live;
  const int count = static_cast<int>(std::min<std::uint32_t>(task.finishedNum[condition], INT32_MAX));
  // Today's stars tell of a vampire who came before the task did.
  const bool came = wanted.eventType == Event::INVITE_VAMPIRE &&
                    g_vampires->getEvaluationLevel() - 1 > static_cast<int>(wanted.objId);
  // With an evaluation level of 4, objects up to 2 count as already come, since 4 - 1 is more than
  // 2. This lifts a count of 0 to 1 and lowers none.
  return came ? std::max(count, 1) : count;
}

bool TaskManager::isMet(const cspkg::CSResTask& row, const cspkg::CSTask& task) {
  for (std::size_t i = 0; i < row.finishCondition.size(); ++i) {
    if (isOpen(row, task, i)) return false;
  }
  return true;
}

// A report first moves the counts of the conditions that match it, then the whole task is judged,
// and one report can move several tasks. The general change event, the report to the server and
// the search for new tasks wait until the loop is done, when all counts are up to date.
void TaskManager::checkFinishCondition(const TaskFinishEvent& event) {
  bool concerned = false, newlyMet = false;
  for (cspkg::CSTask& task : m_runTask) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    if (!row || isNewbieTask(row->id)) continue;
    bool asks = false;
    for (std::size_t i = 0; i < row->finishCondition.size() && i < task.finishedNum.size(); ++i) {
      const auto& condition = row->finishCondition[i];
      if (static_cast<int>(condition.eventType) != event.eventType) continue;
      asks = true;
      if (liveProgress(condition)) continue;
      task.finishedNum[i] = counted(condition, task.finishedNum[i], event).value_or(task.finishedNum[i]);
    }
    if (!asks) continue;
    concerned = true;
    if (!isMet(*row, task)) {
      // A live value can fall again, such as money that is spent; forgetting the task here lets it
      // be told anew when it is met next.
      met_.erase(row->id);
    } else if ((kindOf(*row) == Kind::Main || !hasFinishDayTask(row->id)) && met_.insert(row->id).second) {
      newlyMet = true;
      if (kindOf(*row) == Kind::SignIn) fire(EventDef::UI_UPDATE_SIGN_BTN);
      if (kindOf(*row) == Kind::Pinned) fire(EventDef::UI_UPDATE_STICK_TASK);
    }
  }
  if (newlyMet) fire(EventDef::UI_TASK_UPDATE);
  // Goes by the order of the event numbers: those from FULLSCREEN up are sent on. A new event's
  // place among them decides whether the server hears of it.
  if (concerned && event.eventType >= Event::FULLSCREEN) report(event.eventType);
  // A club level counts even if no running task asked for it, because rows ask for a level of
  // their own.
  if (event.eventType == Event::CLUB_LEVEL ||
      (concerned && (event.eventType == Event::MONEY || event.eventType == Event::HIRE))) {
    checkCreateTask();
  }
}

/// The server cannot see these by itself.
void TaskManager::report(int eventType) {
  for (const cspkg::CSTask& task : m_runTask) {
    const auto* row = ResManager::row<cspkg::CSResTask>(static_cast<int>(task.taskID));
    if (!row || std::ranges::none_of(row->finishCondition, [eventType](const auto& condition) {
          return static_cast<int>(condition.eventType) == eventType;
        })) {
      continue;
    }
    // The whole task goes out with counts already raised by checkFinishCondition(); the reply is
    // not used.
    ask(scope_, &CSPkgBody::task, &CSTaskUnion::specailTaskReq, task, &CSTaskUnion::result,
        [](const std::uint32_t*) {});
  }
}

void TaskManager::showUnCompleteBox(const cspkg::CSResTask& row, const cspkg::CSTask& task) {
  std::string missing;
  for (std::size_t i = 0; i < row.finishCondition.size(); ++i) {
    if (isOpen(row, task, i)) missing += "<br/>" + rt::escapeMarkup(row.finishCondition[i].desc);
  }
  if (!missing.empty()) GameUtil::showUIOK("不满足任务完成条件:" + missing);
}

int TaskManager::getDairyTaskPrizeMoney(std::uint32_t difficulty) {
  const auto* room = ResManager::row<cspkg::CSResExpansion>(InterfaceMgr::g_user->clubExpandLevel);
  // Without a room row the prize is 0. As a double, this keeps the division and multiplication by
  // 1000 below from cutting to thousands: 25 guests, an average of 15 and difficulty 2 give 1500,
  // not 1000. The cast then drops any fraction.
  const double guests = room ? room->FlowOfPeoplePerMin : 0;
  // By the same steps as the server, so that both round alike.
  return static_cast<int>(guests * g_clubWine->getAvrSellMoney() * difficulty * 2 / 1000 * 1000);
}

}  // namespace velora
