#pragma once

// The visit of a vampire. It goes to a counter and orders every drink of the cellar in turn, a second for
// each; meanwhile a number over the club counts what it spends, and the money falls on the floor in bundles.
// Then it shows its heart, dances or rests, and leaves.
//
// Its money was held as pending when it was invited. What it has no time to throw, since somebody takes it
// off the floor, is the player's at once.

#include <deque>

#include "actors/Actor.h"
#include "shell/legacy/UINumber.h"

namespace velora {

class ActorState_NeutralVampire : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  ~ActorState_NeutralVampire() override { letGo(); }

  int getStateID() const override { return ActorStateID::STATE_NEUTRAL_VAMPIRE; }
  /// Gets what it will spend, a std::uint32_t. One who gets nothing has drunk already, and shows its heart.
  void startState(const std::any& money) override;
  void endState(int nextState, const std::any& parms) override;
  void release() override;
  /// While it drinks, nothing holds it up.
  void pause() override;
  void unPause() override;

 private:
  void findDrink();
  void stroll();
  void drink();
  void order();
  void count();
  void drunk();
  void showHeart();
  void moveOn();
  void leave();

  void throwBundle();
  /// Gives back its place, and the player what it has not thrown.
  void letGo();

  enum Step { Thirsty, Drinking, Content } step_ = Thirsty;
  bool paused_ = false;
  int strolls_ = 0;
  Ref<Furniture> bar_;  // where it has its place, or none
  std::vector<Actor::BuyWine> orders_;
  std::size_t ordered_ = 0;
  std::uint32_t money_ = 0;
  std::deque<std::uint32_t> bundles_;  // still to be thrown
  std::int64_t began_ = 0;
  Ref<UINumber> number_;
  Scope waiting_;  // between walks
};

}  // namespace velora
