#pragma once

// Lets a display object follow the finger.
//
// While the finger is down the object follows it along the allowed directions; offsets inside the dead zone
// count as none. At the end the strongest direction is reported to draged_callback, whose answer says whether
// the object springs back.
//
// In scroll-rectangle mode the target stays and its content moves under it. As soon as anything moves, what
// lies in the target takes no pointer until the finger is lifted, so that a swipe taps nothing.

#include "runtime/display/Container.h"
#include "ui/trelis/Value.h"

namespace velora::trelis {

class DragBehavior_Util {
 public:
  enum Direction { NONE = 0, UP = 1, DOWN = 2, LEFT = 4, RIGHT = 8 };

  struct Report {
    Direction direction;
    int offsetx, offsety;
    int duriation;  // ms from the press
  };

  /// `direction` is a sum of Directions. The dead zone is that part of the target's present size.
  DragBehavior_Util(rt::Container& target, int direction, double deadZoneFactor = 0.5,
                    bool scrollRectMode = false);

  void setDirection(int direction) { allowed_ = direction; }

  std::function<bool(const Report&)> draged_callback;  // true: spring back; without one it does

 private:
  void begin(rt::Point at);
  void move(const rt::PointerEvent& event, bool leaves);
  void end();
  void measure();
  void follow();
  void waitForReturn();

  rt::Container& target_;
  int allowed_;
  bool scrollRectMode_;
  double deadX_, deadY_;
  bool touched_ = false, out_ = false;
  rt::Point press_, now_, origin_, offset_;
  Direction direction_ = NONE;
  std::int64_t pressedAt_ = 0;
  std::optional<bool> childrenTook_;  // the pointer, before anything moved
  Subscription waiting_;
  Ref<rt::DisplayObject> cover_;  // catches moves a little outside the target
  Scope gesture_;
  Scope scope_;
};

}  // namespace velora::trelis
