/*
 * Brings the player's figure into the club and keeps it walking. On each event onAction() compares
 * what is there with what is wanted, and removes the figure, changes its look or adds it at the
 * entrance. From then on ActorState_WalkAround drives itself: an arrival or a timer calls next(),
 * which starts the following walk or wait.
 */
#include "actors/OwnAvatar.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "core/Containers.h"
#include "runtime/Runtime.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

// --- walking about ---

void ActorState_WalkAround::next() {
  if (paused_ || !actor_) return;
  const bool stands = Random::getIntRandom(0, 1) == 0;
  const Path path = stands ? Path() : InterfaceMgr::g_map->getRandomPath(actor_->getPos());
  // Guarded by scope_, so an arrival after the state has ended calls nothing.
  const auto arrived = scope_.guard([this](auto&&...) { next(); });
  // Standing, finding no way and a refused walk all lead to a wait, so the chain goes on.
  if (path.empty() || !actor_->walkByPath(path, arrived)) wait(1000);
}

void ActorState_WalkAround::wait(int milliseconds) {
  rt::Runtime::current().timers().after(scope_, milliseconds, [this] { next(); });
}

void ActorState_WalkAround::pause() {
  // Set before the walk is stopped, so that a next() called meanwhile returns at once.
  if (std::exchange(paused_, true)) return;
  if (actor_->isWalking()) actor_->stopWalk();
}

void ActorState_WalkAround::unPause() {
  if (std::exchange(paused_, false)) wait(500);
}

// --- the player ---

OwnAvatar::OwnAvatar() {
  ActorStateID::regist<ActorState_WalkAround>(ActorStateID::STATE_WALK_AROUND);
  EventCenter::instance().addActionListener(this, EventDef::GENERATOR_WORKER);
  EventCenter::instance().addActionListener(this, EventDef::UI_DRESSUP_UPDATE);
}

void OwnAvatar::onAction(const IEvent&) {
  GameMap& map = *InterfaceMgr::g_map;
  const std::uint32_t outfit = InterfaceMgr::dressup->avatarId();
  const auto* row = outfit ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit)) : nullptr;
  if (!row || !map.gameRunning() || !GameMap::isOwnClub() || InterfaceMgr::g_controller->isBuilding()) return;
  const auto& people = map.getActorList();
  if (InterfaceMgr::g_hire->isOwnerAtWork()) {
    if (const Ref<Actor> gone = std::exchange(actor_, nullptr)) map.removeActorReal(gone);
    return;
  }
  // The map may have dropped the figure since; then a new one comes in by the door.
  if (actor_ && std::find(people.begin(), people.end(), Ref<MapActor>(actor_)) != people.end()) {
    if (actor_->getResID() == static_cast<int>(row->actionId)) return;
    actor_->changeView(static_cast<int>(row->actionId));
    actor_->resetAction();
    return;
  }
  actor_ =
      map.addActor(static_cast<int>(row->actionId), kEntrance, 0, InterfaceMgr::g_user->userid).as<Actor>();
  if (actor_) actor_->gotoState(ActorStateID::STATE_WALK_AROUND);
}

}  // namespace velora
