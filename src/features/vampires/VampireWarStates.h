#pragma once

// What the fighters of the vampire war do. People run about in fear until one of the vampires reaches them;
// vampires go after the nearest chance to bite. A bite lasts until one of the two has died.

#include "actors/Actor.h"

namespace velora {

class ActorState_VWarHuman : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_VWAR_HUMAN; }
  void startState(const std::any&) override;

 private:
  void flee();
};

class ActorState_VWarVampire : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_VWAR_VAMPIRE; }
  void startState(const std::any&) override;

  /// The next tile of somebody who goes straight for a place.
  static RoomTile stepTowards(RoomTile from, RoomTile target);

 private:
  void hunt();
  void lookAgain();
  WeakRef<Actor> target_;
};

class ActorState_VWarHumanBehit : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_VWAR_HUMANBEHIT; }
  void startState(const std::any&) override;
  void endState(int nextState, const std::any& parms) override;
};

class ActorState_VWarVampireHit : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_VWAR_VAMPIREHIT; }
  void startState(const std::any&) override;
  void endState(int nextState, const std::any& parms) override;
};

class ActorState_VWarVampireBehit : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_VWAR_VAMPIREBEHIT; }
  void startState(const std::any&) override;
  void endState(int nextState, const std::any& parms) override;
};

class ActorState_Die : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_DIE; }
  void startState(const std::any&) override;
};

/// Makes the states known to all persons.
void registWarStates();

}  // namespace velora
