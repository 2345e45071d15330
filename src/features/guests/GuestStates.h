#pragma once

// What guests want, one thing after the other.
//
// Who comes in by the door goes to the bar (GOTODRINK), drinks, pays, shows a star and leaves (BEFORE_LEAVE),
// now and then with a stop on the way. Guests who are scattered over the floor after a party choose (FREE) to
// drink, to dance or to rest. Whoever finds no place goes at once. Every state gives its place back, however
// it ends.

#include "actors/Actor.h"
#include "actors/FrnService.h"
#include "core/Containers.h"

namespace velora {

/// One of a list that is not empty.
template <class T>
const T& anyOf(const std::vector<T>& all) {
  return all[Random::getIntRandom(0, static_cast<int>(all.size()) - 1)];
}

class GuestState : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  void endState(int nextState, const std::any& parms) override;
  void release() override;

 protected:
  /// Books a place at a piece and goes there. False when there is none.
  bool visit(const Ref<Furniture>& piece);
  /// The guest is at its place.
  virtual void arrived() {}
  /// Gives the place back. With `stays` the guest is on the map again, where it came from.
  virtual void leavePlace(bool stays);

  /// Walks to the door, around the furniture, and leaves.
  void exitRoom();
  /// Leaves at once, with a tip if the drink was good.
  void exited();
  /// Goes on to another service, of dancing and resting.
  void nextService();

  Ref<Furniture> piece_;  // where the guest has its place, or none
};

class ActorState_GotoDrink : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_GOTODRINK; }
  void startState(const std::any&) override;

 private:
  void arrived() override;
  void drunk();
};

class ActorState_BeforeLeave : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_BEFORE_LEAVE; }
  void startState(const std::any&) override;

 private:
  bool isFree(RoomTile tile) const;
};

class ActorState_Free : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_FREE; }
  void startState(const std::any&) override;
};

class ActorState_Dance : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_DANCE; }
  void startState(const std::any&) override;

 private:
  void arrived() override;
};

class ActorState_Rest : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_REST; }
  void startState(const std::any&) override;

 private:
  void arrived() override;
  void leavePlace(bool stays) override;

  int direction_ = 0;  // in which the guest came
  bool sits_ = false;
};

/// Strolls about once, and leaves.
class ActorState_Boring : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_BORING; }
  void startState(const std::any&) override { stroll(); }

 private:
  void stroll();
  int failed_ = 0;
};

/// Pays for a piece that earns money, and goes on.
class ActorState_GotoBusiness : public GuestState {
 public:
  using GuestState::GuestState;
  int getStateID() const override { return ActorStateID::STATE_GOTOBUSINESS; }
  void startState(const std::any&) override;

 private:
  void arrived() override;
};

/// Makes the states known to all persons.
void registGuestStates();

}  // namespace velora
