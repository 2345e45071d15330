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

/// The wheel and pinches on `on` go no further up, so that the club behind it does not zoom.
inline void keepZoomsFromTheScene(rt::DisplayObject& on, Scope& scope) {
  on.on(scope, rt::PointerEvent::Wheel, [](rt::PointerEvent& event) { event.stop(); });
  on.on(scope, rt::PinchEvent::Pinch, [](rt::PinchEvent& event) { event.stop(); });
}

/// Nor do presses and drags, so that it does not move either. Releases and clicks pass.
inline void keepPressesFromTheScene(rt::DisplayObject& on, Scope& scope) {
  const auto stopHeld = [](rt::PointerEvent& event) {
    if (event.held) event.stop();
  };
  on.on(scope, rt::PointerEvent::Press, stopHeld);
  on.on(scope, rt::PointerEvent::Move, stopHeld);
  keepZoomsFromTheScene(on, scope);
}

}  // namespace velora::trelis
