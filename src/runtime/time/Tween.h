#pragma once

// Values that move over time: a dialog that pops up, a coin that flies.
//
//   tweens.to(scope, panel, 300, {{prop::y, 40}, {prop::alpha, 1}},
//             {.ease = Ease::BackOut, .onEnd = [..] {...}});
//
// A tween steps once a frame and ends exactly on its last value. A new tween of the same property of the same
// object takes over from the value at hand. The object is kept alive while it moves; the scope can end the
// movement early, which leaves the object where it is and calls nothing.

#include <functional>
#include <optional>
#include <vector>

#include "base/Scope.h"
#include "runtime/display/DisplayObject.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

enum class Ease { Default, Linear, BackIn, BackOut, BackInOut };  // Default starts fast and settles softly

/// How far along the values are when `part` of the time is over; both from 0 to 1, the back eases overshoot.
double ease(Ease kind, double part);

/// A number of a display object that can be moved.
struct Property {
  const char* name;
  double (*get)(const DisplayObject&);
  void (*set)(DisplayObject&, double);
};

namespace prop {
extern const Property x, y, scaleX, scaleY, rotation, alpha, width, height;
/// By name, for layouts and tables; none for an unknown name.
const Property* find(std::string_view name);
}  // namespace prop

struct TweenTarget {
  const Property& property;
  double to;
  std::optional<double> through = {};  // the path bends towards this value in its middle
};
struct TweenOptions {
  Ease ease = Ease::Default;
  std::int64_t delay = 0;  // ms
  std::function<void()> onStep = {};
  std::function<void()> onEnd = {};
};

class Tweens {
 public:
  explicit Tweens(const Clock& clock) : clock_(clock) {}

  /// Moves values from where they are. A duration of 0 sets them and ends at the next frame.
  Subscription to(Scope& scope, Ref<DisplayObject> object, std::int64_t milliseconds,
                  std::vector<TweenTarget> targets, TweenOptions options = {});
  /// Moves values from the given ones to where they are.
  Subscription from(Scope& scope, Ref<DisplayObject> object, std::int64_t milliseconds,
                    std::vector<TweenTarget> targets, TweenOptions options = {});
  /// Moves any number. Tweens of the same `key` replace each other; none for null.
  Subscription run(Scope& scope, const void* key, double from, double to, std::int64_t milliseconds,
                   std::function<void(double)> set, TweenOptions options = {});

  /// Ends all tweens of an object where it is.
  void stop(const DisplayObject* object);

  /// Moves everything on. The runtime does this once a frame.
  void step();
  std::size_t count() const { return movements_.size(); }

 private:
  struct Value {
    const void* object;  // together with the property, what replaces what
    const void* property;
    double from, to;
    std::optional<double> through;
    std::function<void(double)> set;
    bool replaced = false;
  };
  struct Movement {
    Subscription subscription;
    Ref<DisplayObject> object;
    std::int64_t start, duration;
    TweenOptions options;
    std::vector<Value> values;
    bool begun = false;
    std::function<void(Movement&)> begin;  // takes the first values, once the delay is over
  };
  Subscription add(Scope& scope, Movement movement);

  const Clock& clock_;
  std::vector<std::shared_ptr<Movement>> movements_;
};

}  // namespace velora::rt
