/*
 * The state of a figure that sits: startState hands it from the map to the seat's service, and
 * endState hands it back. In between, seat_ keeps the seat, which seatOf reads.
 */
#include "features/party/PartyRest.h"

#include "club/GameMap.h"

namespace velora {

void ActorState_PartyRest::startState(const std::any& seat) {
  if (const auto* given = std::any_cast<Ref<Furniture>>(&seat)) seat_ = *given;
  if (!seat_) return actor_->gotoState(ActorStateID::STATE_NONE);
  const Ref<MapActor> self(actor_);
  // Noted before the figure leaves the map, because endState puts it back with exactly these
  // values.
  tile_ = actor_->getPos();
  direction_ = actor_->getDir();
  InterfaceMgr::g_map->removeActor(self);
  actor_->regRollEvent({-13, -100, 26, 100}, false);
  seat_->service().doService(self);
}

void ActorState_PartyRest::endState(int nextState, const std::any& parms) {
  // An empty seat_ means that startState found no seat and took nothing off the map.
  if (const Ref<Furniture> seat = std::exchange(seat_, nullptr)) {
    const Ref<MapActor> self(actor_);
    seat->service().endServiceActor(self);
    InterfaceMgr::g_map->addActorExisted(self, tile_, direction_);
  }
  AbstractActorState::endState(nextState, parms);
}

void ActorState_PartyRest::release() {
  seat_ = nullptr;
  AbstractActorState::release();
}

Ref<Furniture> ActorState_PartyRest::seatOf(const Actor& actor) {
  const auto* rest = dynamic_cast<const ActorState_PartyRest*>(actor.getState());
  return rest ? rest->seat_ : nullptr;
}

}  // namespace velora
