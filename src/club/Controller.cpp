/*
 * Listens to the stage, the frame clock and the accelerometer and passes what arrives to the state
 * object at states_[current_], while wheel and pinch zoom the map directly. The controller's own
 * held_ decides whether a held move belongs to the club; the held_ of a state keeps the last
 * pointer position, from which the view is moved. A click goes to buttons first, then to the
 * signs, and reaches the state only if neither takes it.
 */
#include "club/Controller.h"

#include <cmath>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "club/SignTap.h"
#include "runtime/Runtime.h"
#include "ui/trelis/App.h"
#include "ui/trelis/HudManager.h"

namespace velora {

namespace {

constexpr double kGravity = 9.80665;

}  // namespace

bool isShake(double change, std::int64_t milliseconds) {
  constexpr double kShakeThreshold = 125;
  return change > 0 && (milliseconds <= 0 || change / double(milliseconds) * 10000 > kShakeThreshold);
}

// --- states ---

void BaseControllerState::onMouseDown(const rt::PointerEvent& event) {
  held_ = event.stage;
}

void BaseControllerState::onMouseUp(const rt::PointerEvent&) {
  held_.reset();
}

void BaseControllerState::onMouseMove(const rt::PointerEvent& event) {
  // A state that did not see the press has no starting point, so it leaves the view alone until
  // the next one.
  if (!event.held || !held_) return;
  controller().map().moveView(event.stage.x - held_->x, event.stage.y - held_->y);
  held_ = event.stage;
}

void ControllerStateNormal::onMouseMove(const rt::PointerEvent& event) {
  if (event.held) fire(EventDef::REMOVE_ALL_DROP);
  BaseControllerState::onMouseMove(event);
}

void ControllerStateNormal::onTap(rt::Point stage) {
  if (controller().map().getHitActor(stage, true)) {
    InterfaceMgr::g_boxes->showUIOK("吸血鬼战斗未开放,敬请期待!");
  }
}

void ControllerStateNormal::onShake() {
  const int stamina = InterfaceMgr::g_user->actorHP;
  if (stamina > 0) {
    InterfaceMgr::g_headIcons->collectAll(stamina);
  } else {
    InterfaceMgr::g_boxes->showAddSpUI("体力不够，无法收集评价，使用体力恢复药水补充？");
  }
}

// --- the controller ---

Controller::Controller(GameMap& map) : map_(map) {
  // Both ids share one object, so a drag keeps its last position across a switch between them.
  // They must be set before the listeners, which use states_[current_] unchecked.
  setStateObject(NORMAL, &normal_);
  setStateObject(PARTY, &normal_);

  listenToPointer();
  rt::Runtime& game = rt::Runtime::current();
  game.frameStart.listen(scope_, [this] { states_[current_]->onFrame(); });
  game.input().acceleration.listen(scope_, [this](double x, double y, double z) { accelerated(x, y, z); });
}

bool Controller::isOnClub(const rt::Event& event) const {
  const rt::DisplayObject* on = event.target();
  return on == &rt::Runtime::current().stage() || map_.holds(on);
}

void Controller::listenToPointer() {
  rt::Stage& stage = rt::Runtime::current().stage();
  stage.pointer.listen(scope_, [this](const rt::PointerEvent& event) {
    if (event.type() == rt::PointerEvent::Press.name) {
      held_ = isOnClub(event);
      if (!held_) return;
      states_[current_]->onMouseDown(event);
      fire(EventDef::MOUSE_DOWN_EVENT, event.stage);
    }
    if (event.type() == rt::PointerEvent::Move.name && (event.held ? held_ : isOnClub(event)))
      states_[current_]->onMouseMove(event);
    // Runs for every event without a held pointer, hovering moves included, so onMouseUp must bear
    // being called repeatedly and without a press.
    if (event.held) return;
    held_ = false;
    states_[current_]->onMouseUp(event);
  });
  stage.on(scope_, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
    if (isOnClub(event)) tap(event);
  });
  stage.on(scope_, rt::PointerEvent::Wheel, [this](rt::PointerEvent& event) {
    // The factors are reciprocal, so one step in and one step out restore the scale.
    if (isOnClub(event)) map_.zoom(event.stage, event.wheel > 0 ? 1.1 : 1 / 1.1);
  });
  stage.on(scope_, rt::PinchEvent::Pinch, [this](rt::PinchEvent& event) {
    if (isOnClub(event)) map_.zoom(event.stage, (event.scaleX + event.scaleY) / 2);
  });
}

void Controller::tap(const rt::PointerEvent& event) {
  for (const rt::DisplayObject* on = event.target(); on->parent() && on != &map_; on = on->parent()) {
    if (on->hears(rt::PointerEvent::Click.name)) return;  // a button that stands there
  }
  SignTap tap(event.stage);
  rt::the<SignTaps>().send(tap);
  if (!tap.answer()) states_[current_]->onTap(event.stage);
}

void Controller::setStateObject(int id, BaseControllerState* state) {
  // The caller keeps ownership, so an object must be replaced here before it dies.
  states_[id] = state ? state : &normal_;
  states_[id]->controller_ = this;
}

void Controller::switchState(int id, std::any attachment) {
  ControllerSwitchSignal signal{current_, id, std::move(attachment), {}};
  // The state that is left may fill signal.transfer for the next one. It still sees the old id in
  // state(), while onSwitchIn sees the new one.
  if (id != current_) states_[current_]->onSwitchOut(signal);
  current_ = id;
  if (!states_[id]) setStateObject(id, nullptr);
  states_[id]->onSwitchIn(signal);
}

// --- shaking ---

void Controller::accelerated(double x, double y, double z) {
  const Reading now{x / kGravity, y / kGravity, z / kGravity, rt::Runtime::current().clock().now()};
  if (reading_) {
    // Comparing readings cancels the steady pull of gravity; the first reading has no predecessor
    // and is only stored.
    const double change =
        std::abs(now.x - reading_->x) + std::abs(now.y - reading_->y) + std::abs(now.z - reading_->z);
    if (isShake(change, now.time - reading_->time)) shaken();
  }
  reading_ = now;
}

void Controller::shaken() {
  const trelis::Hud* hud = trelis::App::hud().getCurHud();
  if (hud && hud->stage()) states_[current_]->onShake();  // before it is there, nobody is in a club yet
}

}  // namespace velora
