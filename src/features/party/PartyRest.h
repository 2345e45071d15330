#pragma once

// Somebody sits in a party room. The seat draws the figure, and the map does not list it meanwhile. Whoever
// gets up stands again where they stood before, and looks the same way.
//
//   if (seat->serviceActor(figure)) figure->gotoState(ActorStateID::STATE_PARTY_REST, seat);
//   figure->gotoState(ActorStateID::STATE_NONE);

#include "actors/Actor.h"
#include "club/Furniture.h"

namespace velora {

class ActorState_PartyRest : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_PARTY_REST; }
  void startState(const std::any& seat) override;
  void endState(int nextState, const std::any& parms) override;
  void release() override;

  /// What somebody sits in, or none.
  static Ref<Furniture> seatOf(const Actor& actor);

 private:
  Ref<Furniture> seat_;
  RoomTile tile_;
  int direction_ = 0;
};

}  // namespace velora
