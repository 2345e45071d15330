#pragma once

// Turns what the player does on the club scene into what happens there: taps, drags, pinches, the wheel,
// shakes.
//
// What a tap or a drag means depends on the state. State 0 is the running club. The building mode brings the
// objects of states 1 to 4 (setStateObject); in state 5, a party room, the party handles its own input and
// the view moves as in state 0.
//
// It listens on the stage, and so hears every pointer that the layers above the club let through.

#include <any>
#include <array>
#include <optional>

#include "app/InterfaceMgr.h"
#include "base/Scope.h"
#include "runtime/input/Event.h"

namespace velora {

class Controller;
class GameMap;

/// Hands over from one state to the next.
struct ControllerSwitchSignal {
  int fromState = 0, toState = 0;
  std::any attachment;  // from whoever switches
  std::any transfer;    // from the state that is left
};

class BaseControllerState {
 public:
  virtual ~BaseControllerState() = default;
  virtual void onSwitchIn(ControllerSwitchSignal&) {}
  virtual void onSwitchOut(ControllerSwitchSignal&) {}
  virtual void onMouseDown(rt::PointerEvent& event);
  virtual void onMouseUp(const rt::PointerEvent& event);
  /// Moves the view while the pointer is held.
  virtual void onMouseMove(rt::PointerEvent& event);
  virtual void onClick(rt::PointerEvent&) {}
  virtual void onFrame() {}
  virtual void onShake() {}

 protected:
  friend class Controller;
  Controller& controller() const { return *controller_; }

 private:
  Controller* controller_ = nullptr;
  std::optional<rt::Point> held_;  // where the pointer was last while the club is held
};

class ControllerStateNormal : public BaseControllerState {
 public:
  void onMouseDown(rt::PointerEvent& event) override;
  void onMouseMove(rt::PointerEvent& event) override;
  void onShake() override;
};

class Controller : public IController {
 public:
  explicit Controller(GameMap& map);

  int state() const override { return current_; }
  /// Switching to the present state lets it take the attachment.
  void switchState(int id, std::any attachment = {});
  void setState(int id) { switchState(id); }
  /// The building mode brings its states. None takes one away.
  void setStateObject(int id, BaseControllerState* state);
  BaseControllerState* stateObject(int id) const { return states_[id]; }

  /// The next click is part of something that is over.
  void CancelOneClick() { swallowClick_ = true; }
  void emuShake() override { shaken(); }

  GameMap& map() const { return map_; }

 private:
  void accelerated(double x, double y, double z);
  void shaken();

  GameMap& map_;
  int current_ = NORMAL;
  ControllerStateNormal normal_;
  std::array<BaseControllerState*, 6> states_{};
  bool swallowClick_ = false;
  struct Reading {
    double x, y, z;
    std::int64_t time;
  };
  std::optional<Reading> reading_;
  Scope scope_;
};

/// Whether two readings, in units of gravity, so many ms apart are a shake.
bool isShake(double change, std::int64_t milliseconds);

}  // namespace velora
