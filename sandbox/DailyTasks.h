#pragma once

// What the refresh card asks of the tasks.

#include "features/shop/codes.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct DailyTasks {
  virtual ~DailyTasks() = default;
  /// Gives a player new daily tasks, and tells how all tasks stand then. Answers CS_USEITEM_RESULT_.
  virtual std::uint32_t refresh(Player&, cspkg::CSTaskData&) { return cspkg::CS_USEITEM_RESULT_CANNOT_USE; }
};

}  // namespace velora::sandbox
