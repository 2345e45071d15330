#pragma once

// The task that is pinned to the edge of the own club for some days: of those that run, the one whose row in
// task.table has the type 3. When it is done, UI_UPDATE_STICK_TASK is fired.

#include <optional>

#include "app/InterfaceMgr.h"

namespace velora {

struct IStickTask {
  struct Pinned {
    std::uint32_t id = 0;
    bool done = false;  // as far as its first condition goes
  };
  virtual ~IStickTask() = default;
  virtual std::optional<Pinned> getStickTask() const { return {}; }
};

inline Slot<IStickTask> g_stickTask;

}  // namespace velora
