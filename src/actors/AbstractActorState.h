#pragma once

// What a person wants at the moment: to drink, to dance, to leave. A person has one state at a time or none.
//
//   class Dance : public AbstractActorState {
//     using AbstractActorState::AbstractActorState;
//     int getStateID() const override { return ActorStateID::STATE_DANCE; }
//     void startState(const std::any&) override { ... }
//   };
//   ActorStateID::regist<Dance>(ActorStateID::STATE_DANCE);
//   guest.gotoState(ActorStateID::STATE_DANCE);
//
// A state ends because its person goes on to another one (endState) or leaves (release). From then on it has
// no person, and what it still waited for must do nothing: keep such things in scope_, which ends with it.
// The object itself lasts until the next frame, so a state may bring about its own end.

#include <any>

#include "base/Ref.h"
#include "base/Scope.h"

namespace velora {

class Actor;

class AbstractActorState : public Counted {
 public:
  explicit AbstractActorState(Actor& actor) : actor_(&actor) {}

  virtual int getStateID() const;
  /// `parms` is what the caller of gotoState() passed along.
  virtual void startState(const std::any& /*parms*/) {}
  /// Gives back what the state holds. Overrides call the base last: it starts the next state.
  virtual void endState(int nextState, const std::any& parms);
  /// Ends without a successor.
  virtual void release();

  /// While somebody looks at the person closely, it waits.
  virtual void pause() {}
  virtual void unPause() {}

 protected:
  Actor* actor_;  // none once the state has ended
  Scope scope_;
};

struct ActorStateID {
  enum Id {
    STATE_NONE = 0,  // stands where it is
    STATE_GOTODRINK = 2,
    STATE_DANCE = 3,
    STATE_REST = 4,
    STATE_BORING = 16,
    STATE_FREE = 17,
    STATE_GOTOBUSINESS = 18,
    STATE_VWAR_HUMAN = 20,
    STATE_VWAR_VAMPIRE = 21,
    STATE_VWAR_HUMANBEHIT = 22,
    STATE_VWAR_VAMPIREHIT = 23,
    STATE_VWAR_VAMPIREBEHIT = 24,
    STATE_WALK_AROUND = 25,
    STATE_DIE = 26,
    STATE_BEFORE_LEAVE = 27,
    STATE_NEUTRAL_VAMPIRE = 28,
    STATE_PARTY_REST = 29,
  };

  /// The states are registered when the game starts, each by the part of the game that it belongs to.
  template <class State>
  static void regist(int id) {
    regist(id, [](Actor& actor) -> Ref<AbstractActorState> { return make<State>(actor); });
  }
  /// An id that nobody registered gives the idle state.
  static Ref<AbstractActorState> createState(int id, Actor& actor);

 private:
  using Maker = Ref<AbstractActorState> (*)(Actor&);
  static void regist(int id, Maker maker);
};

}  // namespace velora
