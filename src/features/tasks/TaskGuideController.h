#pragma once

// Leads from a task to where it is done: opens the window or mode, and points at the control with an arrow
// that swings until the next touch anywhere, or until what it points at has gone or something opens over it.

#include <string>

#include "base/Scope.h"
#include "ui/trelis/Image.h"

namespace velora {

class TaskGuideController {
 public:
  TaskGuideController();
  /// By the guide number of the task's row. One without a way does nothing.
  void guide(std::uint32_t taskID);
  /// Points down at a control of what stands open, as soon as that is there and has come to rest. "a/b" is
  /// the one called b inside of a.
  void pointAt(const std::string& control);

 private:
  void look(const std::string& control, int attempts, rt::Rect before);
  void showExpansion();
  /// Over a place of the stage, for as long as `screen` is there.
  void showArrow(const rt::Rect& place, rt::DisplayObject& screen);
  void removeTaskGuide();

  Ref<trelis::Image> arrow_;
  Scope pointing_, leading_, scope_;
};

}  // namespace velora
