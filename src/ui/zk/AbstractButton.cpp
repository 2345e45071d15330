/*
 * Turns pointer events, the space bar, the two reasons for being disabled and the lock into one
 * mouse state, and asks for a redraw when that changes. Pointer events go through point() and keys
 * through keyDown() and keyUp(); both ways call startPress() and endPress(), which subclasses fill
 * in. setMouseState() is where the lock holds a change back.
 */
#include "ui/zk/AbstractButton.h"

#include <SDL_keycode.h>

#include "ui/zk/ButtonGroup.h"

namespace velora::zk {

AbstractButton::AbstractButton() = default;
AbstractButton::~AbstractButton() {
  if (group_) group_->forgetLost();
}

void AbstractButton::configUI() {
  Component::configUI();
  on(scope, rt::PointerEvent::Press, [this] {
    point(MouseState::Down);
    if (enabled()) startPress();
  });
  for (const auto& type : {rt::PointerEvent::RollOver, rt::PointerEvent::Release}) {
    on(scope, type, [this] { point(MouseState::Over); });
  }
  on(scope, rt::PointerEvent::RollOut, [this] { point(MouseState::Up); });
}

void AbstractButton::point(MouseState state) {
  if (!enabled()) return;  // the pointer leaves a button that was disabled under it
  setMouseState(state);
  if (state != MouseState::Down) endPress();
}

void AbstractButton::setEnabled(bool enabled) {
  off_ = !enabled;
  changeEnabled();
}

void AbstractButton::greyWhile(const Busy& busy) {
  const auto follow = [this, &busy] {
    waits_ = bool(busy);
    changeEnabled();
  };
  waiting_.end();
  waiting_ = busy.changed.listen(scope, follow);
  follow();
}

// The button is enabled only when neither reason holds: setEnabled(true) during a greyWhile() wait
// changes nothing until the wait is over.
void AbstractButton::changeEnabled() {
  const bool enabled = !off_ && !waits_;
  if (enabled == this->enabled()) return;
  Component::setEnabled(enabled);
  setTakesPointer(enabled);
  if (!enabled) {
    // This has to come before Disabled is set, because it puts back the state from before the key
    // went down.
    releaseKey();
    endPress();
    setMouseState(MouseState::Disabled);
  } else if (lockedState_.value_or(mouseState_) == MouseState::Disabled) {
    setMouseState(MouseState::Up);
  }
}

void AbstractButton::setMouseState(MouseState state) {
  if (lockedState_) {
    lockedState_ = state;
  } else if (mouseState_ != state) {
    mouseState_ = state;
    invalidate(State);
  }
}

void AbstractButton::setMouseStateLocked(bool locked) {
  if (locked == mouseStateLocked()) return;
  if (locked) {
    lockedState_ = mouseState_;
  } else {
    const MouseState last = *lockedState_;
    // The lock has to go first, or setMouseState() would only store the state again. A button
    // locked while Up that the pointer has since entered becomes Over here.
    lockedState_.reset();
    setMouseState(last);
  }
}

void AbstractButton::setToggle(bool toggle) {
  if (!toggle) setSelected(false);
  toggle_ = toggle;
  // Ending the old listener keeps a repeated call from flipping the selection twice for one event.
  // setSelectedEvent() relies on this to move the listener to its new event.
  flips_.end();
  if (toggle) {
    flips_ = on(scope, selectedEvent_, [this] {
      setSelected(!selected_);
      send(rt::Event(rt::Event::Change.name, true));
    });
  }
  invalidate(State);
}

void AbstractButton::setSelected(bool selected) {
  if (selected_ == selected) return;
  selected_ = selected;
  if (toggle_) invalidate(State);
}

void AbstractButton::setSelectedEvent(rt::EventType<rt::PointerEvent> event) {
  selectedEvent_ = event;
  if (toggle_) setToggle(true);
}

Ref<ButtonGroup> AbstractButton::group() const {
  return group_;
}

void AbstractButton::setGroup(Ref<ButtonGroup> group) {
  group_ = std::move(group);
}

// ---- The space bar

void AbstractButton::keyDown(rt::KeyEvent& event) {
  if (event.key != SDLK_SPACE || !enabled() || keyState_) return;  // a held key repeats itself
  // Besides the state to return to, this marks the space bar as down, which keyUp() and
  // releaseKey() check.
  keyState_ = mouseState_;
  setMouseState(MouseState::Down);
  startPress();
}

void AbstractButton::keyUp(rt::KeyEvent& event) {
  if (event.key != SDLK_SPACE || !keyState_) return;
  releaseKey();
  send(rt::PointerEvent(rt::PointerEvent::Click, toStage(localBounds().centre()), false));
}

void AbstractButton::releaseKey() {
  if (!keyState_) return;
  setMouseState(*keyState_);
  keyState_.reset();
  endPress();
}

// A button taken off the stage while held down must not stay pressed, so both kinds of press end
// here.
void AbstractButton::offStage() {
  releaseKey();
  endPress();
  Component::offStage();
}

}  // namespace velora::zk
