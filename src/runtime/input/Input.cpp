#include "runtime/input/Input.h"

#include <tuple>

#include "runtime/Glide.h"
#include "runtime/display/Seen.h"
#include "runtime/input/LastLook.h"
#include "runtime/input/Touch.h"

namespace velora::rt {

namespace {
constexpr std::int64_t kDoubleClick = 500;  // ms between the clicks
constexpr std::int64_t kSecondHalf = 300;   // ms between a tap and the second half of a double click
constexpr double kWheelPinch = 1.1;         // how much one notch with Ctrl held counts

/// A drag is never a tap.
bool drags(Point from, Point to) {
  return std::hypot(to.x - from.x, to.y - from.y) > kSlip;
}

/// What was tapped. Somebody may have walked under the finger meanwhile: then it is what holds both, below
/// the stage. A box that has come over it takes no tap away that had begun.
Ref<DisplayObject> tapped(const Ref<DisplayObject>& pressed, const Ref<DisplayObject>& released) {
  if (pressed == released) return pressed;
  DisplayObject* both = pressed.get();
  while (both && !both->holds(released.get())) both = both->parent();
  if (!both) return nullptr;  // it has gone
  return both->parent() ? Ref<DisplayObject>(both) : isShown(*pressed) ? pressed : nullptr;
}

/// Who takes a tap on an object: the nearest, upwards, that hears of it. Where things come and go by themselves
/// it is the whole place.
DisplayObject* takerOf(DisplayObject* object) {
  DisplayObject* nearest = nullptr;
  for (; object && object->parent(); object = object->parent()) {
    const auto* container = dynamic_cast<const Container*>(object);
    if (container && container->lively()) return object;
    const bool hears = object->hears(PointerEvent::Press.name) || object->hears(PointerEvent::Click.name);
    if (hears && !nearest) nearest = object;
  }
  return nearest;
}

/// An object with all that hold it, from the stage down.
using Way = std::vector<Ref<DisplayObject>>;
Way wayTo(const Ref<DisplayObject>& object) {
  Way way;
  for (DisplayObject* o = object.get(); o; o = o->parent()) way.emplace_back(o);
  std::ranges::reverse(way);
  return way;
}

/// The last one on the way that has not left its place since.
Ref<DisplayObject> lastInPlace(const Way& way) {
  std::size_t i = 1;
  while (i < way.size() && way[i]->parent() == way[i - 1].get()) ++i;
  return way[i - 1];
}
}  // namespace

void Input::queue(Report report) {
  const std::int64_t now = clock_.now();
  report.time = {report.kind == Report::Press ? LastLook::at.value_or(now) : now, now};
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
  if (Glide::underWay()) {  // only what is held moves, and nothing overtakes what came before
    while (held_ && !second_ && !reports_.empty() && reports_.front().kind == Report::Move) {
      const Report move = std::move(reports_.front());
      reports_.pop_front();
      tell(move);
    }
    return;
  }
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

/// A press, a move or a release. An object that leaves when it hears of it takes nothing along: for all others
/// it happened to what the object lay on.
void Input::send(const Ref<DisplayObject>& target, EventType<PointerEvent> type, const Report& report) {
  const Way way = wayTo(target);
  PointerEvent made = event(type, report);
  target->send(made);
  made.target_ = lastInPlace(way);
  stage_.pointer.send(made);
}

Ref<DisplayObject> Input::under(Point at) const {
  DisplayObject* found = touched(stage_, at);
  return Ref<DisplayObject>(found ? found : &stage_);
}

/// Moves the pointer, and tells who lies there. What is picked up by that uncovers what it lay on.
Ref<DisplayObject> Input::point(const Report& report) {
  pointer_ = report.at;
  for (;;) {
    const Ref<DisplayObject> target = under(report.at);
    const Way way = wayTo(target);
    hover(target, report);
    if (lastInPlace(way) == target) return target;
  }
}

void Input::lookAgain(const DisplayObject& landed) {
  if (!there_ || !fingers_.empty()) return;
  const Report move{Report::Move, pointer_};
  // It met the mouse on its way.
  if (landed.holds(hovered_.get().get())) hover(Ref<DisplayObject>(landed.parent()), move);
  point(move);
}

void Input::tell(const Report& report) {
  switch (report.kind) {
    case Report::Press:
    case Report::Release:
      telling_ = true;
      report.kind == Report::Press ? tellPress(report) : tellRelease(report);
      telling_ = false;
      return;
    case Report::LetGo:
      if (held_) endPress({Report::Release, pointer_});
      fingers_.clear();
      second_.reset();
      pinching_ = false;
      return;
    case Report::Move:
      if (const auto finger = fingers_.find(report.finger); finger != fingers_.end()) {
        const bool isSecond = second_ && second_->press.finger == report.finger;
        if (second_ && drags(isSecond ? second_->press.at : pressedAt_, report.at)) beginPinch();
        finger->second = report.at;
      } else if (!fingers_.empty() || report.finger != 0) {
        return;  // the mouse, while a finger is down; or a finger that does nothing
      }
      if (pinching_) return pinch();
      if (second_) return;  // a finger that rests trembles
      if (drags(pressedAt_, report.at)) {
        pressed_ = nullptr;
        tap_.reset();
      }
      send(point(report), PointerEvent::Move, report);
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
  if (fingers_.size() == 2) return;
  fingers_[report.finger] = report.at;
  if (fingers_.size() == 1) return beginPress(report, lastTap_);
  if (pinching_) return beginPinch();
  second_ = Second{report, {.at = report.at, .ended = report.time.latest}};
  if (isForAnother(report, lastTap_)) return;
  second_->on.taker = WeakRef<DisplayObject>(takerOf(under(report.at).get()));
  second_->on.asleep = WeakRef<DisplayObject>(asleep(stage_, report.at));
}

/// `before` is the tap that it may be the second half of.
void Input::beginPress(const Report& report, const std::optional<Tap>& before) {
  pressedAt_ = report.at;
  pressTime_ = report.time;
  if (isForAnother(report, before)) return;
  held_ = true;
  const Ref<DisplayObject> target = point(report);
  pressed_ = target;
  tap_.reset();
  if (DisplayObject* taker = takerOf(target.get())) {
    tap_ = Tap{WeakRef<DisplayObject>(taker), WeakRef<DisplayObject>(asleep(stage_, report.at)), report.at};
  }
  send(target, PointerEvent::Press, report);
}

/// Whether a press is not for who lies there now: that could not be seen yet, or the press is the second half of a
/// double click on somebody else. A neighbour who was there before is meant, and so is a button that has woken up.
bool Input::isForAnother(const Report& press, const std::optional<Tap>& before) const {
  if (unseen_ && press.time.earliest <= *unseen_) return true;
  if (!before || press.time.earliest - before->ended >= kSecondHalf || drags(before->at, press.at))
    return false;
  const auto takerAt = [this](Point at) { return takerOf(under(at).get()); };
  const Ref<DisplayObject> first = before->taker.get(), asleep = before->asleep.get();
  const DisplayObject* now = takerAt(press.at);
  if (now && (now == first.get() || now == asleep.get())) return false;
  return !first || takerAt(before->at) != first.get();
}

/// Tells of the end of what is held, and returns who lies there.
Ref<DisplayObject> Input::endPress(const Report& report) {
  held_ = false;
  pressed_ = nullptr;
  tap_.reset();
  const Ref<DisplayObject> target = under(report.at);
  send(target, PointerEvent::Release, report);
  return target;
}

void Input::tellRelease(const Report& report) {
  if (fingers_.erase(report.finger) == 0) return;
  if (pinching_) {
    pinching_ = !fingers_.empty();  // the finger left over does nothing until it is lifted too
    return;
  }
  const auto second = std::exchange(second_, std::nullopt);
  if (!second) return endTap(report);
  if (second->press.finger != report.finger) {
    endTap(report);
    return beginPress(second->press, second->on);
  }
  // The first one rests on, and may still tap when it is lifted.
  const auto first = std::tuple(held_, pressed_, tap_, pressedAt_, pressTime_);
  if (held_) endPress({Report::Release, pointer_});
  beginPress(second->press, second->on);
  endTap(report);
  std::tie(held_, pressed_, tap_, pressedAt_, pressTime_) = first;
  if (held_) point({Report::Move, fingers_.begin()->second});
}

void Input::endTap(const Report& report) {
  if (held_) {
    pointer_ = report.at;
    const bool drag = drags(pressedAt_, report.at);
    const Ref<DisplayObject> began = drag ? nullptr : pressed_.get();
    lastTap_ = drag ? std::nullopt : tap_;
    if (lastTap_) lastTap_->ended = report.time.latest;
    const Ref<DisplayObject> on = tapped(began, endPress(report));
    if (on) click(on, report);
  }
  if (report.finger != 0) hover(nullptr, report);  // a lifted finger is nowhere
}

void Input::click(const Ref<DisplayObject>& on, const Report& report) {
  const bool again = clicked_.get() == on && report.time.latest - clickedAt_ <= kDoubleClick;
  clicked_ = again ? WeakRef<DisplayObject>() : WeakRef<DisplayObject>(on);
  clickedAt_ = report.time.latest;
  on->send(event(PointerEvent::Click, report));
  if (again) on->send(event(PointerEvent::DoubleClick, report));
}

/// What the first finger began is no tap then.
void Input::beginPinch() {
  second_.reset();
  pinching_ = true;
  if (held_) endPress({Report::Release, pointer_});
  hover(nullptr, {Report::Release, pointer_});
  pinchSpan_ = {};
  pinch();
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
  there_ = bool(target);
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
