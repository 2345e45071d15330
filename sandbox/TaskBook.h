#pragma once

// What other answers tell the tasks, and ask of them: world().the<TaskBook>().

#include "features/tasks/codes.schema.h"
#include "features/tasks/tasks.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct TaskBook {
  virtual ~TaskBook() = default;
  /// Something that a task may count (FINISH_EVENT_) has happened, to this object, so many times.
  virtual void happened(Player&, std::uint32_t /*event*/, std::uint32_t /*object*/ = 0,
                        std::uint32_t /*times*/ = 1) {}
  /// The player knows the game already: the guide is over, and pays nothing.
  virtual void passGuide(Player&) {}
  /// The whole book, as replies carry it.
  virtual cspkg::CSTaskData tell(Player&) { return {}; }
};

}  // namespace velora::sandbox
