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

/// Keys are for a screen that has come up, no more for what lies beneath it.
inline void takeKeysFromBeneath(const rt::DisplayObject& screen) {
  if (!screen.holds(App::stage().focus())) App::stage().setFocus(nullptr);
}

}  // namespace velora::trelis
