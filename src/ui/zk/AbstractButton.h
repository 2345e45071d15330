#pragma once

// What all buttons and list cells of the older screens have in common: a state that follows the pointer, and
// with `toggle` a selection that flips on the press.
//
// Event::Change (it bubbles) tells that the person has flipped the selection; the click comes after it. The
// space bar clicks the button that has the focus.

#include "base/Busy.h"
#include "ui/zk/Component.h"

namespace velora::zk {

class ButtonGroup;

enum class MouseState { Up, Over, Down, Disabled };

class AbstractButton : public Component {
 public:
  /// A disabled button does not notice the pointer.
  void setEnabled(bool enabled) override;
  /// Disabled, too, for as long as this is under way. There is one such thing at a time.
  void greyWhile(const Busy& busy);

  MouseState mouseState() const { return mouseState_; }
  void setMouseState(MouseState state);
  /// While locked the button keeps its look. Afterwards it takes that of the last state it was given.
  bool mouseStateLocked() const { return lockedState_.has_value(); }
  void setMouseStateLocked(bool locked);

  bool toggle() const { return toggle_; }
  void setToggle(bool toggle);
  /// Never without `toggle`.
  bool selected() const { return toggle_ && selected_; }
  virtual void setSelected(bool selected);
  /// What flips the selection; the press unless set.
  void setSelectedEvent(rt::EventType<rt::PointerEvent> event);

  /// The group whose buttons exclude each other, or none.
  Ref<ButtonGroup> group() const;
  void setGroup(Ref<ButtonGroup> group);

 protected:
  AbstractButton();
  ~AbstractButton() override;
  bool focusManaged() const override { return true; }
  void configUI() override;
  void keyDown(rt::KeyEvent& event) override;
  void keyUp(rt::KeyEvent& event) override;
  void offStage() override;

  /// The button is held down, by the pointer or the space bar, and is so no more.
  virtual void startPress() {}
  virtual void endPress() {}

  /// Skins of buttons draw up, over, down and disabled in frames 1 to 4, and the same selected in 5 to 8.
  static int skinFrame(MouseState state, bool selected) {
    return static_cast<int>(state) + (selected ? 5 : 1);
  }

 private:
  void changeEnabled();
  void point(MouseState state);
  void releaseKey();

  MouseState mouseState_ = MouseState::Up;
  std::optional<MouseState> lockedState_;  // the one to take once the lock is off
  std::optional<MouseState> keyState_;     // the one from before the space bar went down
  bool toggle_ = false, selected_ = false;
  bool off_ = false, waits_ = false;  // by setEnabled(), by greyWhile()
  Subscription waiting_;
  rt::EventType<rt::PointerEvent> selectedEvent_ = rt::PointerEvent::Press;
  Subscription flips_;
  Ref<ButtonGroup> group_;
};

}  // namespace velora::zk
