#pragma once

// Tells what a finished task has brought.

#include "features/tasks/TaskFinishDialogUI.h"

namespace velora {

class TaskFinishDialog : public TaskFinishDialogUI {
 public:
  void setTask(std::uint32_t id);

 private:
  void onCompCreated() override;
};

}  // namespace velora
