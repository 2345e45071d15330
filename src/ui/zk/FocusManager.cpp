/*
 * Moves the stage's focus among the components below one container. A press climbs from the
 * pressed object to a component that may take the focus, and Tab steps through a freshly collected
 * list. Both paths set the flag that says whether the focus is to be seen.
 */
#include "ui/zk/FocusManager.h"

#include <SDL_keycode.h>

#include "runtime/Runtime.h"
#include "ui/zk/Component.h"

namespace velora::zk {

FocusManager::FocusManager(rt::Container& root) : root_(root) {
  root.on(scope_, rt::PointerEvent::Press, [this](rt::PointerEvent& event) { pressed(event); });
  root.on(scope_, rt::KeyEvent::Down, [this](rt::KeyEvent& event) {
    if (event.key == SDLK_TAB) moveOn(event.shift);
  });
}

FocusManager& FocusManager::ofStage() {
  struct OfStage {
    FocusManager manager{rt::Runtime::current().stage()};
  };
  return rt::the<OfStage>().manager;
}

void FocusManager::pressed(const rt::PointerEvent& event) {
  rt::Stage* const stage = root_.stage();
  if (!stage) return;
  for (rt::DisplayObject* o = event.target(); o; o = o->parent()) {
    if (o == stage->focus()) return;
    const auto* component = dynamic_cast<Component*>(o);
    if (!component || !component->tabEnabled() || !component->mouseFocusEnabled) continue;
    if (component->focusManager() != this) return;
    indicator_ = false;
    return stage->setFocus(o);
  }
  if (dynamic_cast<Component*>(stage->focus())) stage->setFocus(nullptr);
}

void FocusManager::moveOn(bool back) {
  rt::Stage* const stage = root_.stage();
  if (!stage) return;
  std::vector<Component*> all;
  collect(root_, all);
  const auto now = std::find(all.begin(), all.end(), stage->focus());
  // Past this check the list holds at least one component, so the modulo below never divides by
  // zero.
  if (now == all.end()) return;
  // Going back adds size - 1 instead of subtracting 1, as the index is unsigned: of four, 0 + 3
  // gives 3, and forward from 3 gives 4 % 4 = 0.
  const std::size_t next = now - all.begin() + (back ? all.size() - 1 : 1);
  indicator_ = true;
  stage->setFocus(all[next % all.size()]);
}

void FocusManager::collect(const rt::Container& inside, std::vector<Component*>& found) const {
  for (const auto& child : inside.children()) {
    // A hidden container takes its whole subtree out of the round, while the children of a
    // disabled component are still searched.
    if (!child->visible()) continue;
    if (auto* component = dynamic_cast<Component*>(child.get());
        component && component->tabEnabled() && component->focusEnabled && component->enabled() &&
        component->focusManager() == this) {
      found.push_back(component);
    }
    if (const auto* box = dynamic_cast<rt::Container*>(child.get())) collect(*box, found);
  }
}

}  // namespace velora::zk
