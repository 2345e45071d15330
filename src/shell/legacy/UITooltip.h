#pragma once

// The small tip that shows while the mouse rests on something.
//
//   UITooltip tip_;                                    // of the one who shows the target
//   tip_.msg = "还需要3个";
//   tip_.addTip(icon_);                                // or with a function that brings msg up to date
//
// It comes after a moment, and goes when the pointer leaves, on a press, and by itself after ten seconds. An
// empty text shows nothing. An object has one tip: the first, until that is removed. Pictures and texts can
// have one as well as clips. One that lies over a button takes the button's taps; what a button is made of
// gives its tip to the button.

#include <functional>
#include <optional>
#include <string>

#include "runtime/display/Container.h"

namespace velora {

class UITooltip {
 public:
  static constexpr int kWaitShowTime = 100, kWaitDestroyTime = 10'000;  // ms
  enum Area { SHOW_NORTH = 1, SHOW_EAST, SHOW_SOUTH, SHOW_WEST };

  std::string msg;
  bool useHtml = false;                // msg is marked up
  std::optional<std::uint32_t> color;  // the skin's own unless set
  bool isFollow = true;                // goes with the pointer; else it stands at a side of the target
  Area showArea = SHOW_NORTH;

  UITooltip() = default;
  ~UITooltip() { removeTip(); }

  /// `refresh` runs right before the tip shows.
  void addTip(const Ref<rt::DisplayObject>& on, std::function<void()> refresh = {});
  void removeTip();

 private:
  void enter();
  void show();
  void leave();
  void follow();
  void put(rt::Point place);

  WeakRef<rt::DisplayObject> target_;
  std::function<void()> refresh_;
  Ref<rt::Container> holder_;  // while it shows
  Scope stay_;                 // for as long as the pointer rests there
  Scope scope_;
};

}  // namespace velora
