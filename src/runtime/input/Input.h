#pragma once

// Turns what the person does into events of the display tree.
//
// The window (or a test) reports presses, moves and keys at any time; they are told to the tree once a frame,
// in order. A finger is a pointer like the mouse. Two fingers pinch as soon as one of them moves, which ends the
// press without a click; until then each that is lifted has tapped. Further ones do nothing.
//
// The second half of a double click is for what took the first, never for what has come to lie there since.

#include <cstdint>
#include <deque>
#include <map>
#include <optional>

#include "base/Signal.h"
#include "runtime/display/Stage.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

class Input {
 public:
  Input(Stage& stage, const Clock& clock) : stage_(stage), clock_(clock) {}

  // Reports. Places are in units of the stage; finger 0 is the mouse.
  void press(Point at, std::int64_t finger = 0) { queue({Report::Press, at, finger}); }
  void move(Point at, std::int64_t finger = 0) { queue({Report::Move, at, finger}); }
  void release(Point at, std::int64_t finger = 0) { queue({Report::Release, at, finger}); }
  void wheel(Point at, double notches) {  // none when it is turned sideways
    if (notches != 0) queue({Report::Wheel, at, 0, notches});
  }
  /// Nobody will tell of the end of what is held now: it ends here, and taps nothing.
  void letGo() { queue({Report::LetGo}); }
  void keyDown(int key) { queue({Report::KeyDown, {}, 0, 0, key}); }
  void keyUp(int key) { queue({Report::KeyUp, {}, 0, 0, key}); }
  void text(std::string typed) { queue({Report::Text, {}, 0, 0, 0, std::move(typed)}); }
  void compose(std::string text, int caret) { queue({Report::Compose, {}, 0, 0, caret, std::move(text)}); }
  /// Which keys are held with the next reports.
  void setModifiers(bool control, bool shift, bool alt) {
    control_ = control;
    shift_ = shift;
    alt_ = alt;
  }
  /// The device is moved: metres per second squared along its axes, at rest about 9.8 in all.
  void accelerate(double x, double y, double z) { acceleration.send(x, y, z); }
  Signal<double, double, double> acceleration;

  /// Tells the tree what was reported. The runtime does this once a frame.
  void deliver();

  /// Where the pointer is.
  Point pointer() const { return pointer_; }
  /// This has come to rest by itself, and wants to know whether the mouse lies on it: it is told as if the mouse
  /// had moved onto it just now.
  void lookAgain(const DisplayObject& landed);

  /// The window does not show yet what lies on the stage: nothing that was pressed until now is for that.
  void nothingSeen() { unseen_ = clock_.now(); }

  /// When the press was made that is told of now, or whose click. While a frame takes long nobody looks; then
  /// it lies somewhere between the two.
  struct Moment {
    std::int64_t earliest, latest;
  };
  Moment pressTime() const { return telling_ ? pressTime_ : Moment{clock_.now(), clock_.now()}; }

 private:
  struct Report {
    enum Kind { Press, Move, Release, LetGo, Wheel, KeyDown, KeyUp, Text, Compose } kind;
    Point at;
    std::int64_t finger = 0;
    double notches = 0;
    int key = 0;
    std::string text;
    bool control = false, shift = false, alt = false;
    Moment time = {};
  };
  /// A tap that somebody took.
  struct Tap {
    WeakRef<DisplayObject> taker, asleep;  // who took it; a button there that took no taps just then
    Point at;
    std::int64_t ended = 0;
  };
  void queue(Report report);
  void tell(const Report& report);
  void tellPress(const Report& report);
  void tellRelease(const Report& report);
  void beginPress(const Report& report, const std::optional<Tap>& before);
  void endTap(const Report& report);
  void beginPinch();
  Ref<DisplayObject> endPress(const Report& report);
  void click(const Ref<DisplayObject>& on, const Report& report);
  bool isForAnother(const Report& press, const std::optional<Tap>& before) const;
  void pinch();
  PointerEvent event(EventType<PointerEvent> type, const Report& report, bool bubbles = true) const;
  void send(const Ref<DisplayObject>& target, EventType<PointerEvent> type, const Report& report);
  Ref<DisplayObject> under(Point at) const;
  Ref<DisplayObject> point(const Report& report);
  void hover(Ref<DisplayObject> target, const Report& report);

  Stage& stage_;
  const Clock& clock_;
  std::deque<Report> reports_;
  bool control_ = false, shift_ = false, alt_ = false;

  Point pointer_;
  bool there_ = false;  // a lifted finger is nowhere
  bool held_ = false;
  std::map<std::int64_t, Point> fingers_;
  Point pressedAt_;
  struct Second {
    Report press;
    Tap on;  // nobody's, if it was meant for what has gone
  };
  std::optional<Second> second_;  // the finger that came second, as long as it may tap or pinch
  Point pinchSpan_;
  bool pinching_ = false;
  bool telling_ = false;  // of a press or its end
  Moment pressTime_ = {};
  std::optional<std::int64_t> unseen_;  // what was pressed until then could not be seen yet
  std::optional<Tap> tap_, lastTap_;    // the press that goes on, while it may become a tap; the last one
  WeakRef<DisplayObject> pressed_, hovered_, clicked_;
  std::int64_t clickedAt_ = 0;
};

}  // namespace velora::rt
