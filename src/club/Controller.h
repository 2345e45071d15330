#pragma once

// Turns what the player does on the club scene into what happens there: taps, drags, pinches, the wheel,
// shakes.
//
// What a tap or a drag means depends on the state. State 0 is the running club. The building mode brings the
// objects of states 1 to 4 (setStateObject); in state 5, a party room, the party handles its own input and
// the view moves as in state 0.
//
// Only what is done to the club itself counts: nothing answers through a screen that lies above it, and a
// button on the club keeps its taps. A drag that began on the club goes on wherever the finger moves.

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
  virtual void onMouseDown(const rt::PointerEvent& event);
  virtual void onMouseUp(const rt::PointerEvent& event);
  /// Moves the view while the pointer is held.
  virtual void onMouseMove(const rt::PointerEvent& event);
  /// A tap that no sign above the club has answered.
  virtual void onTap(rt::Point /*stage*/) {}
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
  void onMouseMove(const rt::PointerEvent& event) override;
  void onTap(rt::Point stage) override;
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

  void emuShake() override { shaken(); }

  GameMap& map() const { return map_; }

 private:
  /// Whether it happened to the club, or to what stands there, and not to a screen above it.
  bool isOnClub(const rt::Event& event) const;
  void listenToPointer();
  void tap(const rt::PointerEvent& event);
  void accelerated(double x, double y, double z);
  void shaken();

  GameMap& map_;
  int current_ = NORMAL;
  ControllerStateNormal normal_;
  std::array<BaseControllerState*, 6> states_{};
  bool held_ = false;  // the press that goes on began on the club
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
