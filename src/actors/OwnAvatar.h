#pragma once

// The player's own figure in the club: it comes in by the door, walks about, and changes with the outfit.
// Where the player works behind a counter, it does not come.

#include "actors/Actor.h"
#include "core/EventCenter.h"

namespace velora {

/// Walks from place to place without end, and stands about in between.
class ActorState_WalkAround : public AbstractActorState {
 public:
  using AbstractActorState::AbstractActorState;
  int getStateID() const override { return ActorStateID::STATE_WALK_AROUND; }
  void startState(const std::any&) override { next(); }
  void pause() override;
  void unPause() override;

 private:
  void next();
  void wait(int milliseconds);
  bool paused_ = false;
};

class OwnAvatar : public IActionListener {
 public:
  OwnAvatar();
  void onAction(const IEvent& event) override;

  const Ref<Actor>& actor() const { return actor_; }

 private:
  Ref<Actor> actor_;
};

}  // namespace velora
