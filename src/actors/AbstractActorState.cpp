/*
 * Ends a person's state, with or without a successor, and makes states by id from a table of
 * makers.
 */
#include "actors/AbstractActorState.h"

#include <map>

#include "actors/Actor.h"

namespace velora {

int AbstractActorState::getStateID() const {
  return ActorStateID::STATE_NONE;
}

void AbstractActorState::endState(int, const std::any& parms) {
  scope_.end();
  // actor_ is emptied before the call, so a second endState() on the same state finds no person
  // and starts nothing.
  if (Actor* actor = std::exchange(actor_, nullptr)) actor->endStateOver(parms);
}

void AbstractActorState::release() {
  scope_.end();
  actor_ = nullptr;
}

namespace {
using Maker = Ref<AbstractActorState> (*)(Actor&);
std::map<int, Maker>& makers() {
  static std::map<int, Maker> all;
  return all;
}
}  // namespace

void ActorStateID::regist(int id, Maker maker) {
  makers()[id] = maker;
}

Ref<AbstractActorState> ActorStateID::createState(int id, Actor& actor) {
  const auto found = makers().find(id);
  return found == makers().end() ? make<AbstractActorState>(actor) : found->second(actor);
}

}  // namespace velora
