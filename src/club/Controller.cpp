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

void BaseControllerState::onMouseDown(rt::PointerEvent& event) {
  held_ = event.stage;
}

void BaseControllerState::onMouseUp(const rt::PointerEvent&) {
  held_.reset();
}

void BaseControllerState::onMouseMove(rt::PointerEvent& event) {
  if (!event.held || !held_) return;
  controller().map().moveView(event.stage.x - held_->x, event.stage.y - held_->y);
  held_ = event.stage;
}

void ControllerStateNormal::onMouseDown(rt::PointerEvent& event) {
  if (controller().map().getHitActor(event.stage, true)) {
    InterfaceMgr::g_boxes->showUIOK("吸血鬼战斗未开放,敬请期待!");
  }
  BaseControllerState::onMouseDown(event);
}

void ControllerStateNormal::onMouseMove(rt::PointerEvent& event) {
  if (event.held) fire(EventDef::REMOVE_ALL_DROP);
  BaseControllerState::onMouseMove(event);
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
  setStateObject(NORMAL, &normal_);
  setStateObject(PARTY, &normal_);

  rt::Runtime& game = rt::Runtime::current();
  rt::Stage& stage = game.stage();
  stage.on(scope_, rt::PointerEvent::Press, [this](rt::PointerEvent& event) {
    states_[current_]->onMouseDown(event);
    SignTap tap(event.stage);
    rt::the<SignTaps>().send(tap);
    tap.answer();
    fire(EventDef::MOUSE_DOWN_EVENT, event.stage);
  });
  // A finger may be lifted over something that keeps it from the club.
  stage.pointer.listen(scope_, [this](const rt::PointerEvent& event) {
    if (!event.held) states_[current_]->onMouseUp(event);
  });
  stage.on(scope_, rt::PointerEvent::Move,
           [this](rt::PointerEvent& event) { states_[current_]->onMouseMove(event); });
  stage.on(scope_, rt::PointerEvent::Click, [this](rt::PointerEvent& event) {
    if (!std::exchange(swallowClick_, false)) states_[current_]->onClick(event);
  });
  stage.on(scope_, rt::PointerEvent::Wheel, [this](rt::PointerEvent& event) {
    const bool in = event.wheel > 0;
    map_.zoom(event.stage, in ? 1.1 : 1 / 1.1);
    fire(EventDef::MOBILE_MOUSE_WHEEL, in);
  });
  stage.on(scope_, rt::PinchEvent::Pinch, [this](rt::PinchEvent& event) {
    map_.zoom(event.stage, (event.scaleX + event.scaleY) / 2);
    fire(EventDef::MOBILE_MOUSE_WHEEL, true);
  });
  game.frameStart.listen(scope_, [this] { states_[current_]->onFrame(); });
  game.input().acceleration.listen(scope_, [this](double x, double y, double z) { accelerated(x, y, z); });
}

void Controller::setStateObject(int id, BaseControllerState* state) {
  states_[id] = state ? state : &normal_;
  states_[id]->controller_ = this;
}

void Controller::switchState(int id, std::any attachment) {
  ControllerSwitchSignal signal{current_, id, std::move(attachment), {}};
  if (id != current_) states_[current_]->onSwitchOut(signal);
  current_ = id;
  if (!states_[id]) setStateObject(id, nullptr);
  states_[id]->onSwitchIn(signal);
}

// --- shaking ---

void Controller::accelerated(double x, double y, double z) {
  const Reading now{x / kGravity, y / kGravity, z / kGravity, rt::Runtime::current().clock().now()};
  if (reading_) {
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
