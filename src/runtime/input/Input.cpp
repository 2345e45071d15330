#include "runtime/input/Input.h"

#include "runtime/input/Touch.h"

namespace velora::rt {

namespace {
constexpr std::int64_t kDoubleClick = 500;  // ms between the clicks
constexpr double kWheelPinch = 1.1;         // how much one notch with Ctrl held counts

/// A drag is never a tap.
bool drags(Point from, Point to) {
  return std::hypot(to.x - from.x, to.y - from.y) > kSlip;
}

bool isSeen(const DisplayObject& object) {
  const DisplayObject* hidden = &object;
  while (hidden && hidden->visible()) hidden = hidden->parent();
  return !hidden;
}

/// What was tapped. Somebody may have walked under the finger meanwhile: then it is what holds both, below
/// the stage. A box that has come over it takes no tap away that had begun.
Ref<DisplayObject> tapped(const Ref<DisplayObject>& pressed, const Ref<DisplayObject>& released) {
  if (pressed == released) return pressed;
  DisplayObject* both = pressed.get();
  while (both && !both->holds(released.get())) both = both->parent();
  if (!both) return nullptr;  // it has gone
  return both->parent() ? Ref<DisplayObject>(both) : isSeen(*pressed) ? pressed : nullptr;
}
}  // namespace

void Input::queue(Report report) {
  report.control = control_;
  report.shift = shift_;
  report.alt = alt_;
  // Of several moves in a frame only the last counts.
  if (report.kind == Report::Move && !reports_.empty() && reports_.back().kind == Report::Move &&
      reports_.back().finger == report.finger) {
    reports_.back() = std::move(report);
    return;
  }
  reports_.push_back(std::move(report));
}

void Input::deliver() {
  const auto now = std::exchange(reports_, {});
  for (const Report& report : now) tell(report);
}

PointerEvent Input::event(EventType<PointerEvent> type, const Report& report, bool bubbles) const {
  PointerEvent made(type, report.at, held_, bubbles);
  made.wheel = report.notches;
  made.control = report.control;
  made.shift = report.shift;
  return made;
}

/// A press, a move or a release.
void Input::send(const Ref<DisplayObject>& target, EventType<PointerEvent> type, const Report& report) {
  PointerEvent made = event(type, report);
  target->send(made);
  stage_.pointer.send(made);
}

Ref<DisplayObject> Input::under(Point at) const {
  DisplayObject* found = touched(stage_, at);
  return Ref<DisplayObject>(found ? found : &stage_);
}

void Input::tell(const Report& report) {
  switch (report.kind) {
    case Report::Press:
      return tellPress(report);
    case Report::Release:
      return tellRelease(report);
    case Report::Move:
      if (const auto finger = fingers_.find(report.finger); finger != fingers_.end()) {
        finger->second = report.at;
      } else if (!fingers_.empty()) {
        return;  // the mouse, while a finger is down
      }
      if (pinching_) return pinch();
      pointer_ = report.at;
      if (drags(pressedAt_, report.at)) pressed_ = nullptr;
      {
        const Ref<DisplayObject> target = under(report.at);
        hover(target, report);
        send(target, PointerEvent::Move, report);
      }
      return;
    case Report::Wheel:
      if (report.control) {
        const double factor = std::pow(kWheelPinch, report.notches);
        under(report.at)->send(PinchEvent(report.at, factor, factor));
      } else {
        under(report.at)->send(event(PointerEvent::Wheel, report));
      }
      return;
    case Report::KeyDown:
    case Report::KeyUp: {
      const bool has = stage_.focus() && stage_.focus()->stage();
      const Ref<DisplayObject> target(has ? stage_.focus() : &stage_);
      target->send(KeyEvent(report.kind == Report::KeyDown ? KeyEvent::Down : KeyEvent::Up, report.key,
                            report.control, report.shift, report.alt));
      return;
    }
    case Report::Text:
    case Report::Compose:
      if (const Ref<DisplayObject> target{stage_.focus()}) {
        target->send(TextEvent(report.kind == Report::Text ? TextEvent::Input : TextEvent::Compose,
                               report.text, report.key));
      }
      return;
  }
}

void Input::tellPress(const Report& report) {
  fingers_[report.finger] = report.at;
  if (fingers_.size() == 2) {  // the second finger: what the first one began is no tap
    pinching_ = true;
    pinchSpan_ = {};
    if (held_) {
      held_ = false;
      send(under(pointer_), PointerEvent::Release, {Report::Release, pointer_});
    }
    pressed_ = nullptr;
    pinch();
    return;
  }
  if (fingers_.size() > 2) return;
  pointer_ = pressedAt_ = report.at;
  held_ = true;
  const Ref<DisplayObject> target = under(report.at);
  hover(target, report);
  pressed_ = target;
  send(target, PointerEvent::Press, report);
}

void Input::tellRelease(const Report& report) {
  if (fingers_.erase(report.finger) == 0) return;
  if (pinching_) {
    pinching_ = !fingers_.empty();  // the finger left over does nothing until it is lifted too
    return;
  }
  if (!held_) return;
  held_ = false;
  pointer_ = report.at;
  const Ref<DisplayObject> target = under(report.at);
  const Ref<DisplayObject> began = drags(pressedAt_, report.at) ? nullptr : pressed_.get();
  pressed_ = nullptr;
  send(target, PointerEvent::Release, report);
  if (const Ref<DisplayObject> on = tapped(began, target)) {
    const bool again = clicked_.get() == on && clock_.now() - clickedAt_ <= kDoubleClick;
    clicked_ = again ? WeakRef<DisplayObject>() : WeakRef<DisplayObject>(on);
    clickedAt_ = clock_.now();
    on->send(event(PointerEvent::Click, report));
    if (again) on->send(event(PointerEvent::DoubleClick, report));
  }
  if (report.finger != 0) hover(nullptr, report);  // a lifted finger is nowhere
}

void Input::pinch() {
  if (fingers_.size() < 2) return;
  const Point a = fingers_.begin()->second, b = std::next(fingers_.begin())->second;
  const Point span{std::abs(a.x - b.x), std::abs(a.y - b.y)}, centre = (a + b) * 0.5;
  const Point before = std::exchange(pinchSpan_, span);
  if (before == Point{}) return;  // the first look only takes the measure
  // Fingers side by side say nothing of the other axis; the distance stands in for it.
  const double whole =
      std::hypot(before.x, before.y) > 0 ? std::hypot(span.x, span.y) / std::hypot(before.x, before.y) : 1;
  const auto factor = [&](double was, double is) { return was >= 20 && is >= 20 ? is / was : whole; };
  under(centre)->send(PinchEvent(centre, factor(before.x, span.x), factor(before.y, span.y)));
}

void Input::hover(Ref<DisplayObject> target, const Report& report) {
  const Ref<DisplayObject> before = hovered_.get();
  if (before == target) return;
  hovered_ = target;
  if (before) {
    before->send(event(PointerEvent::Out, report));
    for (Ref<DisplayObject> o = before; o; o = Ref<DisplayObject>(o->parent())) {
      if (!o->holds(target.get())) o->send(event(PointerEvent::RollOut, report, false));
    }
  }
  if (!target) return;
  std::vector<Ref<DisplayObject>> entered;
  for (Ref<DisplayObject> o = target; o; o = Ref<DisplayObject>(o->parent())) {
    if (!o->holds(before.get())) entered.push_back(o);
  }
  for (auto o = entered.rbegin(); o != entered.rend(); ++o)
    (*o)->send(event(PointerEvent::RollOver, report, false));
  target->send(event(PointerEvent::Over, report));
}

}  // namespace velora::rt
