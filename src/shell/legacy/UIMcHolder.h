#pragma once

// Things one below the other: what a UIScrollPane scrolls.

#include "base/Signal.h"
#include "runtime/display/Container.h"

namespace velora {

class UIMcHolder : public rt::Container {
 public:
  void addThingMc(const Ref<rt::DisplayObject>& thing) {
    add(thing);
    resetThingMc();
  }
  void removeThingMc(const Ref<rt::DisplayObject>& thing) {
    removeChild(thing);
    resetThingMc();
  }
  void clearThingMc() {
    removeChildren();
    resetThingMc();
  }
  /// Puts them in their places again, after one of them has grown or shrunk.
  void resetThingMc() {
    contentHeight_ = 0;
    for (const auto& thing : children()) {
      thing->setY(contentHeight_);
      contentHeight_ += thing->height();
    }
    heightChange.send();
  }

  double contentHeight() const { return contentHeight_; }
  Signal<> heightChange;

 private:
  double contentHeight_ = 0;
};

}  // namespace velora
