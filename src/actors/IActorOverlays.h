#pragma once

// What is shown at a person besides its figure: name, speech, head icon, health bar, a glow. The functions
// here show nothing.

namespace velora {

class ActorAction;

class IActorOverlays {
 public:
  virtual ~IActorOverlays() = default;

  /// Another figure of the person is shown now: glow and health bar move there.
  virtual void figureShown(ActorAction&) {}
  /// The hit points have changed, of 100.
  virtual void updateHP(int /*hp*/) {}

  virtual void removeActorName() {}
  virtual void removeHeadIcon() {}
  /// Health bar, bubbles and the area that feels the pointer go.
  virtual void release() {}
};

}  // namespace velora
