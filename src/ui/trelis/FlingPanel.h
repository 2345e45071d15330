#pragma once

// A window onto a larger content that a finger moves under it. When the finger is lifted the content settles
// on a step, if there is one, and inside its limits.

#include "ui/trelis/Component.h"
#include "ui/trelis/DragBehavior.h"

namespace velora::trelis {

class FlingPanel : public Box {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  /// Holding "横" it can be dragged across, holding "竖" up and down.
  void setDirection(const std::string& direction);
  /// Steps on which it settles; -1 for none.
  void setStepH(int step) { stepH_ = step == 0 ? 1 : step; }
  void setStepV(int step) { stepV_ = step == 0 ? 1 : step; }

  void scrollReset() { scrollSet(0, 0); }
  /// Moves the window to a place of the content, whatever the steps and limits say.
  void scrollSet(double x, double y);
  void fixOffLimit();
  rt::Point scrolled() const { return {window_.x, window_.y}; }

 protected:
  void createChildren() override;
  void changeSize() override;

 private:
  rt::Rect content() const;

  rt::Rect window_{0, 0, 100, 100};
  int stepH_ = -1, stepV_ = -1;
  Ref<rt::DisplayObject> sensor_;  // lets the gaps take touches
  std::unique_ptr<DragBehavior_Util> drag_;
};

}  // namespace velora::trelis
