#pragma once

// What opens over an older screen: lists, and what is to be picked. One is open at a time: a press anywhere
// else closes it, and so do a second tap on what opened it and the back key.

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "runtime/Runtime.h"
#include "runtime/display/Container.h"
#include "runtime/input/Back.h"
#include "ui/zk/BaseButton.h"

namespace velora {

/// Presses on it don't close what is open.
inline void keepsPresses(Scope& scope, rt::DisplayObject& part) {
  part.on(scope, rt::PointerEvent::Press, [](rt::PointerEvent& event) { event.stop(); });
}

/// `opened` runs before each showing.
inline void popUp(Scope& scope, const Ref<zk::BaseButton>& opener, rt::DisplayObject& list,
                  std::function<void()> opened = {}) {
  list.setVisible(false);
  keepsPresses(scope, list);
  const auto close = [&list] { list.setVisible(false); };
  listen(scope, EventDef::MOUSE_DOWN, close);
  list.on(scope, rt::Back, close);
  // The second half of a double click changes nothing.
  constexpr int kDoubleClick = 300;  // ms
  struct Tap {
    bool shuts = false, isSecond = false;
    std::int64_t time = -kDoubleClick;
  };
  const auto tap = std::make_shared<Tap>();
  const auto now = [] { return rt::Runtime::current().clock().now(); };
  opener->on(scope, rt::PointerEvent::Press, [&list, tap, now](rt::PointerEvent& event) {
    tap->shuts = list.visible();
    tap->isSecond = now() - tap->time < kDoubleClick;
    if (tap->isSecond) event.stop();
  });
  opener->on(scope, rt::PointerEvent::Click, [&list, tap, now, opened = std::move(opened)] {
    if (tap->isSecond) return;
    tap->time = now();
    fire(EventDef::MOUSE_DOWN);
    if (tap->shuts) return;
    if (opened) opened();
    list.setVisible(true);
    if (auto* parent = list.parent()) parent->addAt(Ref<rt::DisplayObject>(&list), parent->count() - 1);
  });
}

}  // namespace velora
