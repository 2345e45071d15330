/*
 * Turns the pointer events of a container into a drag. begin() notes where the finger and the
 * target started, each move is measured against that start and not against the last move, and
 * follow() shifts the target or its scroll rectangle accordingly. end() closes the gesture,
 * reports a drag that has a direction, and puts the target back unless the callback returns false.
 * The listeners of one gesture live in gesture_, which begin() and end() both clear.
 */
#include "ui/trelis/DragBehavior.h"

#include <cmath>

#include "runtime/Runtime.h"
#include "runtime/display/Shape.h"

namespace velora::trelis {

namespace {
constexpr int kPriority = 10;  // before the target's ordinary listeners
constexpr int kReturn = 500;   // ms for a finger that left to come back
}  // namespace

DragBehavior_Util::DragBehavior_Util(rt::Container& target, int direction, double deadZoneFactor,
                                     bool scrollRectMode)
    : target_(target),
      allowed_(direction),
      scrollRectMode_(scrollRectMode),
      deadX_(std::trunc(target.width() * deadZoneFactor)),
      deadY_(std::trunc(target.height() * deadZoneFactor)) {
  auto cover = make<rt::Shape>();
  cover->rect({0, 0, 1, 1}, {.fill = 0, .fillAlpha = 0});
  cover_ = cover;
  using rt::PointerEvent;
  target.on(
      scope_, PointerEvent::Press,
      [this](PointerEvent& event) {
        begin(event.stage);
        out_ = false;
        waitForReturn();
      },
      kPriority);
  target.on(
      scope_, PointerEvent::Move, [this](PointerEvent& event) { move(event, false); }, kPriority);
  target.on(
      scope_, PointerEvent::RollOut, [this](PointerEvent& event) { move(event, true); }, kPriority);
  target.on(
      scope_, PointerEvent::Release,
      [this] {
        if (touched_) end();
      },
      kPriority);
}

void DragBehavior_Util::begin(rt::Point at) {
  touched_ = true;
  press_ = now_ = at;
  pressedAt_ = rt::Runtime::current().clock().now();
  const auto part = target_.scrollRect();
  gesture_.end();
  if (target_.stage()) {  // the finger may be lifted elsewhere
    target_.stage()->pointer.listen(gesture_, [this](const rt::PointerEvent& event) {
      if (event.type() == rt::PointerEvent::Release.name && touched_) end();
    });
  }
  target_.on(gesture_, rt::Event::RemovedFromStage, [this] {
    now_ = press_;  // nobody has decided on anything
    measure();
    follow();
    end();
  });
  origin_ = scrollRectMode_ && part ? rt::Point{part->x, part->y} : rt::Point{target_.x(), target_.y()};
  if (allowed_ == NONE) return;
  // The invisible cover reaches 5 units beyond the dead zone on each side. The target stands still
  // within that zone, and without the cover a finger near its edge would leave it before the drag
  // begins.
  cover_->setPosition(-deadX_ - 5, -deadY_ - 5);
  cover_->setScaleX(target_.width() + 2 * deadX_ + 10);
  cover_->setScaleY(target_.height() + 2 * deadY_ + 10);
  if (!scrollRectMode_) target_.addAt(cover_, 0);  // behind the buttons that lie on the target
}

void DragBehavior_Util::measure() {
  offset_ = now_ - press_;
  if (!(allowed_ & UP)) offset_.y = std::max(offset_.y, 0.0);
  if (!(allowed_ & DOWN)) offset_.y = std::min(offset_.y, 0.0);
  if (!(allowed_ & LEFT)) offset_.x = std::max(offset_.x, 0.0);
  if (!(allowed_ & RIGHT)) offset_.x = std::min(offset_.x, 0.0);
  // Inside the dead zone nothing moves, and beyond it the full distance counts: with a zone of 20,
  // an offset of 20 gives 0 and one of 21 gives 21.
  if (std::abs(offset_.x) <= deadX_) offset_.x = 0;
  if (std::abs(offset_.y) <= deadY_) offset_.y = 0;
  direction_ = NONE;
  if (std::abs(offset_.y) > deadY_) direction_ = offset_.y > 0 ? DOWN : UP;
  // Sideways has to be strictly the larger to win: with both beyond the zone, 30 across and 30
  // down is DOWN, 31 across is RIGHT.
  if (std::abs(offset_.x) > deadX_ && std::abs(offset_.x) > std::abs(offset_.y)) {
    direction_ = offset_.x > 0 ? RIGHT : LEFT;
  }
}

void DragBehavior_Util::move(const rt::PointerEvent& event, bool leaves) {
  if (!event.held || (leaves && !touched_)) return;  // a press elsewhere takes the pointer away, too
  out_ = leaves;
  if (!touched_) begin(event.stage);
  now_ = event.stage;
  measure();
  // Saved once per gesture. A later move would read back the false set here, and end() would then
  // restore that.
  if (direction_ != NONE && !childrenTook_) {
    childrenTook_ = target_.childrenTakePointer();
    target_.setChildrenTakePointer(false);
  }
  follow();
  waitForReturn();
}

void DragBehavior_Util::follow() {
  if (scrollRectMode_) {
    if (auto part = target_.scrollRect()) {
      // The rectangle moves against the finger, so that the content seen through it moves with the
      // finger.
      part->x = origin_.x - offset_.x;
      part->y = origin_.y - offset_.y;
      target_.setScrollRect(part);
    }
  } else if (allowed_ != NONE) {
    target_.setPosition(origin_.x + offset_.x, origin_.y + offset_.y);
  }
}

void DragBehavior_Util::waitForReturn() {
  waiting_.end();
  waiting_ =
      rt::Runtime::current().timers().after(scope_, kReturn, [this] { out_ ? end() : waitForReturn(); });
}

void DragBehavior_Util::end() {
  // Measured anew because direction_ may be left from the gesture before; a press without a move
  // gives NONE here and is not reported.
  measure();
  touched_ = false;
  gesture_.end();
  if (childrenTook_) target_.setChildrenTakePointer(*std::exchange(childrenTook_, std::nullopt));
  waiting_.end();
  cover_->remove();
  if (direction_ == NONE) return;
  const auto time = static_cast<int>(rt::Runtime::current().clock().now() - pressedAt_);
  const Report report{direction_, static_cast<int>(offset_.x), static_cast<int>(offset_.y), time};
  if (draged_callback && !draged_callback(report)) return;
  if (!scrollRectMode_) {
    target_.setPosition(origin_.x, origin_.y);
  } else if (auto part = target_.scrollRect()) {
    part->x = origin_.x;
    part->y = origin_.y;
    target_.setScrollRect(part);
  }
}

}  // namespace velora::trelis
