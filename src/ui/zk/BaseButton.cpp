/*
 * Shows the mouse state as a frame of the skin, keeps the target as large as the button, and sends
 * Pressed when a press starts and, with autoRepeat, while it lasts.
 */
#include "ui/zk/BaseButton.h"

#include "runtime/Runtime.h"

namespace velora::zk {

void BaseButton::configUI() {
  AbstractButton::configUI();
  setChildrenTakePointer(false);
}

void BaseButton::setTarget(Ref<rt::DisplayObject> target) {
  removeChild(target_);
  target_ = std::move(target);
  if (target_) add(target_);
  invalidate(Size);
}

void BaseButton::drawBackground() {
  if (auto* clip = dynamic_cast<rt::Clip*>(skin())) clip->gotoAndStop(skinFrame(mouseState(), selected()));
}

void BaseButton::drawLayout() {
  if (target_) {
    target_->setWidth(width());
    target_->setHeight(height());
  }
  AbstractButton::drawLayout();
}

void BaseButton::startPress() {
  repeats_.end();
  if (autoRepeat_) {
    // While held, the button sends Pressed at 0, 400, 435 and 470 ms and so on. repeats_ holds
    // first the delay and then the interval, so endPress() stops either.
    repeats_ = rt::Runtime::current().timers().after(scope, kRepeatDelay, [this] {
      repeats_ = rt::Runtime::current().timers().every(scope, kRepeatInterval, [this] { repeat(); });
      repeat();
    });
  }
  send(rt::Event(Pressed.name));
}

void BaseButton::repeat() {
  // Switching autoRepeat off during a press stops the timer at its next call.
  if (!autoRepeat_) return endPress();
  send(rt::Event(Pressed.name));
}

}  // namespace velora::zk
