#pragma once

// Turns a picture of a full bar into one that shows how far something is.
//
//   UIBarview cooldown_{view->child("jdt_1"), UIBarview::Mode_Right};
//   cooldown_.update(secondsGone, secondsInAll);

#include "runtime/display/Shape.h"

namespace velora {

class UIBarview {
 public:
  enum Mode { Mode_Right = 1, Mode_Up };  // where it fills to

  /// The whole bar shows until the first update.
  UIBarview(const Ref<rt::DisplayObject>& view, Mode mode);

  /// More than the maximum counts as full. Of a maximum of 0 there is nothing.
  void update(double current, double maximum);

 private:
  Ref<rt::DisplayObject> view_;
  Mode mode_;
  rt::Rect full_;
  Ref<rt::Shape> mask_;
};

}  // namespace velora
