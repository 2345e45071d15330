#pragma once

// The running tasks at the left edge of the main HUD. At rest only the first one looks out; an arrow or a
// swipe slides the others out, and a touch anywhere else puts them back. A tap opens the task. Without a task
// there is no strip.

#include "app/InterfaceMgr.h"
#include "features/hud/MainHudTop1UI.h"
#include "features/tasks/ITaskList.h"
#include "ui/trelis/DragBehavior.h"

namespace velora {

class TaskStrip {
 public:
  static constexpr int kShown = 5, ONETASKWIDTH = 61;

  explicit TaskStrip(MainHudTop1UI& ui);

 private:
  void update();
  void guideHere();
  void slide(bool open);
  double openPosition() const;
  void select(int slot);

  TaskPartUI& strip_;
  trelis::Component& guide_;  // leads new players here
  const double rest_;
  std::vector<ITaskList::Running> tasks_;  // in the order shown
  bool open_ = false;
  Subscription guideEnd_;
  std::unique_ptr<trelis::DragBehavior_Util> swipe_;
  Scope scope_;
};

}  // namespace velora
