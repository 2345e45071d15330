/*
 * Moves the fighters of the vampire war by timers and by walks that call back when they end.
 * People alternate between running and standing in fear; vampires walk one tile at a time and look
 * for a bite after each step. The manager's bite() joins the two sides through attackTo and
 * attackFrom, which the states here read. Timers and walk callbacks are tied to the state's
 * scope_, so that a state that has been left does not go on acting. registWarStates() has to run
 * before an actor is sent into one of these states.
 */
#include "features/vampires/VampireWarStates.h"

#include <cstdlib>

#include "club/GameMap.h"
#include "features/vampires/VampireWarManager.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr int kFear = 1000, kLook = 500, kBite = 500, kHurt = 500, kFalling = 500;  // ms
constexpr int kFirstTile = 3;  // before it stands what is left of the furniture

rt::Timers& timers() {
  return rt::Runtime::current().timers();
}
VampireWarManager& war() {
  return rt::the<VampireWarManager>();
}

int distance(RoomTile one, RoomTile other) {
  return std::abs(one.x - other.x) + std::abs(one.y - other.y);
}

/// Leaves off fighting: stands, without a health bar.
void calmDown(Actor& actor) {
  actor.setShowHP(false);
  actor.setAction("stand", actor.getDir());
}

}  // namespace

// --- people ---

void ActorState_VWarHuman::startState(const std::any&) {
  actor_->setRun(true);
  flee();
}

// One round of running and resting. If no walk can begin, stop() is called directly, so the next
// try still comes a second later instead of at once.
void ActorState_VWarHuman::flee() {
  const auto stop = [this] {
    actor_->setAction("fear", actor_->getDir());
    timers().after(scope_, kFear, [this] { flee(); });
  };
  const Path way = InterfaceMgr::g_map->getRandomPath(actor_->getPos(), kFirstTile);
  if (!actor_->walkByPath(way, scope_.guard([stop](Actor&) { stop(); }))) stop();
}

// A bite costs 5 points every 500 ms, ten a second, the first after half a second. This state does
// not end itself; it goes on until somebody changes the actor's state.
void ActorState_VWarHumanBehit::startState(const std::any&) {
  constexpr int kLoss = 5;
  actor_->stopWalk();
  actor_->setAction("beattack", actor_->getDir());
  actor_->setShowHP(true);
  timers().every(scope_, kBite, [this] { actor_->addHP(-kLoss); });
}

void ActorState_VWarHumanBehit::endState(int nextState, const std::any& parms) {
  calmDown(*actor_);
  AbstractActorState::endState(nextState, parms);
}

// --- vampires ---

void ActorState_VWarVampire::startState(const std::any&) {
  lookAgain();
}

void ActorState_VWarVampire::lookAgain() {
  target_ = nullptr;
  timers().after(scope_, kLook, [this] { hunt(); });
}

// Biting comes before chasing: the first human in the list at most one tile away, not counting
// diagonals, is bitten even if another was being followed.
void ActorState_VWarVampire::hunt() {
  const RoomTile here = actor_->getPos();
  const auto& people = war().getHumanList();
  const auto near = std::find_if(people.begin(), people.end(), [here](const Ref<Actor>& human) {
    return distance(human->getPos(), here) <= 1;
  });
  if (near != people.end()) return war().bite(*actor_, *near);
  Ref<Actor> target = target_.get();
  // A target is kept from step to step until it is gone or another vampire bites it.
  if (!target || target->attackFrom.get()) target_ = target = war().getRandomHuman();
  // Only one tile is walked before hunting again, since the target moves too. Without a target or
  // a way, the vampire waits 500 ms and forgets whom it followed.
  if (!target ||
      !actor_->walkTo(stepTowards(here, target->getPos()), scope_.guard([this](Actor&) { hunt(); })))
    lookAgain();
}

// Goes along the longer of the two distances, and along y when they are equal. From (2,2) to (5,3)
// dx is 3 and dy is 1, so the step leads to (3,2).
RoomTile ActorState_VWarVampire::stepTowards(RoomTile from, RoomTile target) {
  const int dx = target.x - from.x, dy = target.y - from.y;
  if (std::abs(dx) > std::abs(dy)) return {from.x + (dx > 0 ? 1 : -1), from.y};
  return {from.x, from.y + (dy < 0 ? -1 : 1)};
}

void ActorState_VWarVampireHit::startState(const std::any&) {
  // attackTo must be set before this state begins; without a victim the vampire stays as it was.
  const Ref<Actor> victim = actor_->attackTo.get();
  if (!victim) return;
  actor_->stopWalk();
  // The biter moves onto the victim's own tile and takes over its direction, so that the two
  // pictures fit together.
  actor_->setPos(victim->getPos(), true);
  actor_->setAction("attack", victim->getDir());
  actor_->setShowHP(true, victim->isFlip());
}

void ActorState_VWarVampireHit::endState(int nextState, const std::any& parms) {
  calmDown(*actor_);
  AbstractActorState::endState(nextState, parms);
}

void ActorState_VWarVampireBehit::startState(const std::any&) {
  actor_->stopWalk();
  actor_->setAction("beattack", actor_->getDir());
  actor_->setShowHP(true);
  actor_->updateHurtColor();
  // A vampire that is hurt but not killed hunts again after half a second, with a new state and so
  // without its earlier target.
  timers().after(scope_, kHurt, [this] { actor_->gotoState(ActorStateID::STATE_VWAR_VAMPIRE); });
}

void ActorState_VWarVampireBehit::endState(int nextState, const std::any& parms) {
  actor_->updateNormalColor();
  calmDown(*actor_);
  AbstractActorState::endState(nextState, parms);
}

// --- both ---

void ActorState_Die::startState(const std::any&) {
  actor_->stopWalk();
  actor_->setAction("die", actor_->getDir());
  // The actor stays until the fall has been shown, and only then leaves.
  timers().after(scope_, kFalling, [this] { actor_->exited(); });
}

void registWarStates() {
  ActorStateID::regist<ActorState_VWarHuman>(ActorStateID::STATE_VWAR_HUMAN);
  ActorStateID::regist<ActorState_VWarVampire>(ActorStateID::STATE_VWAR_VAMPIRE);
  ActorStateID::regist<ActorState_VWarHumanBehit>(ActorStateID::STATE_VWAR_HUMANBEHIT);
  ActorStateID::regist<ActorState_VWarVampireHit>(ActorStateID::STATE_VWAR_VAMPIREHIT);
  ActorStateID::regist<ActorState_VWarVampireBehit>(ActorStateID::STATE_VWAR_VAMPIREBEHIT);
  ActorStateID::regist<ActorState_Die>(ActorStateID::STATE_DIE);
}

}  // namespace velora
