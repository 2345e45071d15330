#pragma once

// The player's tasks, for other features. How a new player is shown around stands in INewbieTask.h.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSTaskData;
}  // namespace cspkg

namespace velora {

struct ITaskList {
  virtual ~ITaskList() = default;
  virtual void updateAllTask(const cspkg::CSTaskData&) {}

  /// The tasks that run now, without those that are done: what the HUD's strip shows.
  struct Running {
    std::uint32_t id;
    std::uint32_t icon;  // its picture's number
    bool finished;       // all conditions are met
    bool isNew;          // nobody has looked at it yet
  };
  virtual std::vector<Running> runningTasks() const { return {}; }
  /// Shows one of them, and takes it for seen.
  virtual void openTask(std::uint32_t /*id*/) {}
  /// One of the day's tasks, as it hangs over a member of the staff.
  struct Daily {
    std::uint32_t id;
    std::uint32_t icon;     // its picture's number
    std::string condition;  // the first one
    int done, needed;
    bool finishedToday;
  };
  /// The first, second or third of them that runs; none when there are fewer.
  virtual std::optional<Daily> getFireDairyTask(int /*n*/) const { return {}; }

  /// The task that is pinned to the edge of the own club for some days: of those that run, the one whose row
  /// in task.table has the type 3. When it is done, UI_UPDATE_STICK_TASK is fired.
  struct Pinned {
    std::uint32_t id = 0;
    bool done = false;  // as far as its first condition goes
  };
  virtual std::optional<Pinned> getStickTask() const { return {}; }
};

inline Slot<ITaskList> g_taskList;

}  // namespace velora
