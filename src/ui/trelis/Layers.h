#pragma once

// What the framework's layers on the stage have in common.

#include "ui/trelis/App.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

/// The one T of the running game, where T is a display object.
template <class T>
T& layer() {
  struct Held {
    Ref<T> object = velora::make<T>();
  };
  return *rt::the<Held>().object;
}

/// While a box is up, what lies beneath it gets no keys.
class KeysFromBeneath {
 public:
  void take(const rt::DisplayObject& box) {
    rt::DisplayObject* const focus = App::stage().focus();
    if (!focus || box.holds(focus)) return;
    before_ = WeakRef<rt::DisplayObject>(focus);
    App::stage().setFocus(nullptr);
  }
  /// One goes on writing where one was.
  void giveBack() {
    const Ref<rt::DisplayObject> before = std::exchange(before_, nullptr).get();
    if (before && before->stage() && !App::stage().focus()) App::stage().setFocus(before.get());
  }

 private:
  WeakRef<rt::DisplayObject> before_;
};

}  // namespace velora::trelis
