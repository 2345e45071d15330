/*
 * Moves numbers over time. The public methods to(), from() and run() pack their values into a
 * Movement, and add() gives it a subscription and a start time. Nothing moves until step() finds
 * that time reached; it then reads the first values, puts aside older tweens of the same values
 * and sets every number along its curve. Ending a subscription only marks the movement, and step()
 * drops it from movements_ afterwards. While a Glide is under way, step() moves values but leaves
 * beginnings, ends and callbacks to the next frame.
 */
#include "runtime/time/Tween.h"

#include <algorithm>
#include <array>

#include "base/Attempt.h"
#include "runtime/Glide.h"

namespace velora::rt {

double ease(Ease kind, double part) {
  constexpr double kOver = 1.70158;  // overshoots by a tenth
  const double t = std::clamp(part, 0.0, 1.0);
  const auto backIn = [](double p, double over) { return p * p * ((over + 1) * p - over); };
  switch (kind) {
    case Ease::Linear:
      return t;
    case Ease::BackIn:
      return backIn(t, kOver);
    case Ease::BackOut:
      return 1 - backIn(1 - t, kOver);
    case Ease::BackInOut: {
      constexpr double kBoth = kOver * 1.525;
      // Each half is backIn at double speed and half height. They meet at t = 0.5, where the
      // second half gives 1 - 1 / 2 = 0.5.
      return t < 0.5 ? backIn(2 * t, kBoth) / 2 : 1 - backIn(2 - 2 * t, kBoth) / 2;
    }
    case Ease::Default:
      break;
  }
  return 1 - (1 - t) * (1 - t);
}

namespace prop {
const Property x{"x", [](const DisplayObject& o) { return o.x(); },
                 [](DisplayObject& o, double v) { o.setX(v); }};
const Property y{"y", [](const DisplayObject& o) { return o.y(); },
                 [](DisplayObject& o, double v) { o.setY(v); }};
const Property scaleX{"scaleX", [](const DisplayObject& o) { return o.scaleX(); },
                      [](DisplayObject& o, double v) { o.setScaleX(v); }};
const Property scaleY{"scaleY", [](const DisplayObject& o) { return o.scaleY(); },
                      [](DisplayObject& o, double v) { o.setScaleY(v); }};
const Property rotation{"rotation", [](const DisplayObject& o) { return o.rotation(); },
                        [](DisplayObject& o, double v) { o.setRotation(v); }};
const Property alpha{"alpha", [](const DisplayObject& o) { return o.alpha(); },
                     [](DisplayObject& o, double v) { o.setAlpha(v); }};
const Property width{"width", [](const DisplayObject& o) { return o.width(); },
                     [](DisplayObject& o, double v) { o.setWidth(v); }};
const Property height{"height", [](const DisplayObject& o) { return o.height(); },
                      [](DisplayObject& o, double v) { o.setHeight(v); }};

// Hands out the constants themselves, not copies: step() compares their addresses to see whether
// two tweens move the same property.
const Property* find(std::string_view name) {
  for (const Property* property : {&x, &y, &scaleX, &scaleY, &rotation, &alpha, &width, &height}) {
    if (name == property->name) return property;
  }
  return nullptr;
}
}  // namespace prop

Subscription Tweens::add(Scope& scope, Movement movement) {
  movement.subscription = scope.hold(Subscription::open());
  movement.start = clock_.now() + movement.options.delay;
  movements_.push_back(std::make_shared<Movement>(std::move(movement)));
  return movements_.back()->subscription;
}

Subscription Tweens::to(Scope& scope, Ref<DisplayObject> object, std::int64_t milliseconds,
                        std::vector<TweenTarget> targets, TweenOptions options) {
  Movement movement{{}, object, 0, milliseconds, std::move(options), {}, false, {}};
  // A plain pointer is enough for the setters, since movement.object holds the Ref that keeps the
  // object alive.
  DisplayObject* o = object.get();
  for (const TweenTarget& target : targets) {
    movement.values.push_back({o, &target.property, 0, target.to, target.through,
                               [o, &p = target.property](double v) { p.set(*o, v); }});
  }
  // Read only when the movement begins, so changes during the delay count. m.values and targets
  // have the same order.
  movement.begin = [o, targets = std::move(targets)](Movement& m) {
    for (std::size_t i = 0; i < targets.size(); ++i) m.values[i].from = targets[i].property.get(*o);
  };
  return add(scope, std::move(movement));
}

// Puts the object on the given values at once, even before a delay, and lets to() bring it back:
// with x at 40 and a target of 0, x becomes 0 and the target 40.
Subscription Tweens::from(Scope& scope, Ref<DisplayObject> object, std::int64_t milliseconds,
                          std::vector<TweenTarget> targets, TweenOptions options) {
  for (TweenTarget& target : targets) {
    const double now = target.property.get(*object);
    target.property.set(*object, target.to);
    target.to = now;
  }
  return to(scope, std::move(object), milliseconds, std::move(targets), std::move(options));
}

// The key stands where to() puts the object, beside a null property, so step() matches both kinds
// by one rule. stop() does not look at keys.
Subscription Tweens::run(Scope& scope, const void* key, double from, double to, std::int64_t milliseconds,
                         std::function<void(double)> set, TweenOptions options) {
  Movement movement{{}, nullptr, 0, milliseconds, std::move(options), {}, false, {}};
  movement.values.push_back({key, nullptr, from, to, std::nullopt, std::move(set)});
  return add(scope, std::move(movement));
}

void Tweens::stop(const DisplayObject* object) {
  for (const auto& movement : movements_) {
    if (movement->object == object) movement->subscription.end();
  }
}

void Tweens::step() {
  const std::int64_t now = clock_.now();
  const bool glides = Glide::underWay();  // then it neither begins nor ends
  // A copy, since setters and callbacks may add tweens and so reallocate movements_. What they add
  // is first looked at in the next step.
  const auto running = movements_;
  for (const auto& movement : running) {
    if (!movement->subscription.active() || now < movement->start) continue;
    if (!movement->begun) {
      if (glides) continue;
      movement->begun = true;
      if (movement->begin) movement->begin(*movement);
      for (const auto& other : movements_) {  // what moved the same values before gives way
        // A tween still waiting for its delay is left alone and takes over when it begins. Of one
        // that has begun, only the shared values stop: its others go on, and its onEnd still
        // comes.
        if (other == movement || !other->begun) continue;
        for (Value& old : other->values) {
          for (const Value& value : movement->values) {
            if (old.object && old.object == value.object && old.property == value.property)
              old.replaced = true;
          }
        }
      }
    }
    const double part = movement->duration > 0 ? static_cast<double>(now - movement->start) /
                                                     static_cast<double>(movement->duration)
                                               : 1;
    const double along = ease(movement->options.ease, part);
    const auto at = [&](const Value& value) {
      if (part >= 1) return value.to;
      if (!value.through) return value.from + (value.to - value.from) * along;
      // With from and to at 0 and through at -60, halfway gives 2 * 0.5 * 0.5 * -60 = -30, so the
      // path gets only half as far as the middle value.
      const double rest = 1 - along;  // a curve that is drawn towards the middle value
      return rest * rest * value.from + 2 * rest * along * *value.through + along * along * value.to;
    };
    for (const Value& value : movement->values) {
      if (!value.replaced) attempt("a tween", value.set, at(value));
    }
    if (glides) continue;
    const bool done = part >= 1;
    // Ended before the callbacks run, so that they already find this tween over, and the next step
    // cannot call onEnd again.
    if (done) movement->subscription.end();
    if (movement->options.onStep) attempt("a tween", movement->options.onStep);
    if (done && movement->options.onEnd) attempt("a tween's end", movement->options.onEnd);
  }
  std::erase_if(movements_, [](const auto& m) { return !m->subscription.active(); });
}

}  // namespace velora::rt
