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

void ActorAction::setMaskBitmap(Ref<rt::DisplayObject> mask) {
  if (mask_ == mask) return;
  animation_->setAlphaMask(nullptr);
  if (mask_) mask_->remove();
  mask_ = std::move(mask);
  if (!mask_) return;
  setShadow(nullptr);
  add(mask_);
  animation_->setAlphaMask(mask_);
}

}  // namespace velora
