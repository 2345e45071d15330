#pragma once

// What happens to display objects, and how one hears of it.
//
//   button->on(scope, PointerEvent::Click, [this](PointerEvent& event) { ... });
//
// An event that bubbles goes from the object it happened to up to the stage; stop() ends that after the
// present object. On one object, listeners of a higher priority come first, equal ones in the order in which
// they began.

#include <functional>
#include <string>
#include <string_view>

#include "base/Ref.h"
#include "runtime/display/Geometry.h"

namespace velora::rt {

class DisplayObject;
class Input;

/// The name of a kind of event, with the class that carries it.
template <class E>
struct EventType {
  std::string_view name;
};

class Event {
 public:
  static constexpr EventType<Event> Added{"added"};                // got a parent
  static constexpr EventType<Event> Removed{"removed"};            // lost its parent
  static constexpr EventType<Event> AddedToStage{"addedToStage"};  // can be seen from now on
  static constexpr EventType<Event> RemovedFromStage{"removedFromStage"};
  static constexpr EventType<Event> Resize{"resize"};  // the stage, or a component, has another size
  static constexpr EventType<Event> FullScreen{
      "fullScreen"};                                   // the stage fills the whole screen now, or no more
  static constexpr EventType<Event> Change{"change"};  // the person changed a value
  static constexpr EventType<Event> Scroll{"scroll"};  // a text shows other lines
  static constexpr EventType<Event> FocusIn{"focusIn"};
  static constexpr EventType<Event> FocusOut{"focusOut"};

  explicit Event(std::string_view type, bool bubbles = false) : type_(type), bubbles_(bubbles) {}
  virtual ~Event() = default;

  std::string_view type() const { return type_; }
  bool bubbles() const { return bubbles_; }
  /// The object it happened to.
  DisplayObject* target() const { return target_.get(); }
  /// The object whose listeners are hearing it now.
  DisplayObject* current() const { return current_; }
  /// No object further up hears of it; the other listeners of the present one still do.
  void stop() { stopped_ = true; }
  bool stopped() const { return stopped_; }

 private:
  friend class DisplayObject;
  friend class Input;
  std::string type_;
  bool bubbles_;
  bool stopped_ = false;
  Ref<DisplayObject> target_;
  DisplayObject* current_ = nullptr;
};

/// The mouse or a finger. A finger is told as a pointer too; `over` and `out` follow both.
class PointerEvent : public Event {
 public:
  static constexpr EventType<PointerEvent> Press{"press"};
  static constexpr EventType<PointerEvent> Release{"release"};
  static constexpr EventType<PointerEvent> Move{"move"};
  static constexpr EventType<PointerEvent> Click{"click"};  // pressed and released on the same object
  static constexpr EventType<PointerEvent> DoubleClick{
      "doubleClick"};  // the second click within half a second
  static constexpr EventType<PointerEvent> Wheel{"wheel"};
  static constexpr EventType<PointerEvent> Over{"over"};  // on any object; bubbles
  static constexpr EventType<PointerEvent> Out{"out"};
  static constexpr EventType<PointerEvent> RollOver{
      "rollOver"};  // onto an object or anything in it, once; does not bubble
  static constexpr EventType<PointerEvent> RollOut{"rollOut"};

  PointerEvent(EventType<PointerEvent> type, Point stage, bool held, bool bubbles = true)
      : Event(type.name, bubbles), stage(stage), held(held) {}

  Point stage;       // where, on the stage
  bool held;         // whether the button or finger is down
  double wheel = 0;  // notches away from the person
  bool control = false, shift = false;

  /// Where, in the coordinates of the object that is hearing it.
  Point local() const;
};

/// Two fingers, or the wheel with Ctrl held.
class PinchEvent : public Event {
 public:
  static constexpr EventType<PinchEvent> Pinch{"pinch"};
  PinchEvent(Point stage, double scaleX, double scaleY)
      : Event(Pinch.name, true), stage(stage), scaleX(scaleX), scaleY(scaleY) {}
  Point stage;            // the middle between the fingers
  double scaleX, scaleY;  // how much further apart since the last one; 1 for as far
};

class KeyEvent : public Event {
 public:
  static constexpr EventType<KeyEvent> Down{"keyDown"};
  static constexpr EventType<KeyEvent> Up{"keyUp"};
  KeyEvent(EventType<KeyEvent> type, int key, bool control, bool shift, bool alt)
      : Event(type.name, true), key(key), control(control), shift(shift), alt(alt) {}
  int key;  // an SDL key code, such as SDLK_RETURN; the phone's back key is SDLK_AC_BACK, Escape stands in
            // for it
  bool control, shift, alt;
};

/// Letters typed or composed, for the object that has the focus.
class TextEvent : public Event {
 public:
  static constexpr EventType<TextEvent> Input{"textInput"};  // they are to be put in
  static constexpr EventType<TextEvent> Compose{
      "textCompose"};  // the input method still changes them; empty: no more
  TextEvent(EventType<TextEvent> type, std::string text, int caret = 0)
      : Event(type.name, true), text(std::move(text)), caret(caret) {}
  std::string text;  // UTF-8
  int caret;         // the composition's caret, in characters
};

/// A tapped link of a text.
class LinkEvent : public Event {
 public:
  static constexpr EventType<LinkEvent> Link{"link"};        // to "event:…"; text is what stands behind it
  static constexpr EventType<LinkEvent> Address{"address"};  // to anything else; text is the whole address
  explicit LinkEvent(std::string text, EventType<LinkEvent> type = Link)
      : Event(type.name, true), text(std::move(text)) {}
  std::string text;
};

}  // namespace velora::rt
