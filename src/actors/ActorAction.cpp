/*
 * Keeps the figure, its shadow and its mask in step: the shadow is the lowest child, and setting a
 * mask drops it, while clearing the mask does not bring it back.
 */
#include "actors/ActorAction.h"

namespace velora {

ActorAction::ActorAction(Ref<Animation> animation) : animation_(std::move(animation)) {
  add(animation_);
  setTakesPointer(false);
  setChildrenTakePointer(false);
}

void ActorAction::setShadow(Ref<rt::DisplayObject> shadow) {
  if (shadow_) removeChild(shadow_);
  shadow_ = std::move(shadow);
  if (shadow_) addAt(shadow_, 0);
}

void ActorAction::setMaskBitmap(Ref<rt::Picture> mask) {
  if (mask) setShadow(nullptr);
  animation_->setAlphaMask(mask);
  mask_ = std::move(mask);
}

}  // namespace velora
