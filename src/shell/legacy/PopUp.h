#pragma once

// What opens over an older screen: lists, and what is to be picked. One is open at a time: a press anywhere
// else closes it, and so do a second tap on what opened it and the back key.

#include "app/EventDef.h"
#include "core/EventCenter.h"
#include "runtime/display/Container.h"
#include "runtime/input/Back.h"
#include "runtime/input/DoubleClick.h"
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
  struct Tap {
    rt::DoubleClick doubled;
    bool isSecond = false, shuts = false;
  };
  const auto tap = std::make_shared<Tap>();
  opener->on(scope, rt::PointerEvent::Press, [&list, tap](rt::PointerEvent& event) {
    tap->isSecond = tap->doubled.isSecond();
    tap->shuts = list.visible();
    if (tap->isSecond) event.stop();
  });
  opener->on(scope, rt::PointerEvent::Click, [&list, tap, opened = std::move(opened)] {
    if (tap->isSecond) return;
    fire(EventDef::MOUSE_DOWN);
    if (tap->shuts) return;
    if (opened) opened();
    list.setVisible(true);
    if (auto* parent = list.parent()) parent->addAt(Ref<rt::DisplayObject>(&list), parent->count() - 1);
  });
}

}  // namespace velora
