#pragma once

// One action of one person in one facing, as it is placed on the map: the moving figure, the shadow under it,
// and a mask while a seat or counter hides a part of the person. The feet are at its x and y.

#include "core/Animation.h"
#include "runtime/display/Container.h"

namespace velora {

class ActorAction : public rt::Container {
 public:
  explicit ActorAction(Ref<Animation> animation);

  Animation& animation() const { return *animation_; }
  void play(bool repeat = false) { animation_->play(repeat); }
  void stop() { animation_->stop(); }

  rt::DisplayObject* shadow() const { return shadow_.get(); }
  /// Lies under the figure. None takes it away.
  void setShadow(Ref<rt::DisplayObject> shadow);

  rt::Picture* maskBitmap() const { return mask_.get(); }
  /// Shows the figure only where the mask is opaque, and without a shadow. None shows it whole again.
  void setMaskBitmap(Ref<rt::Picture> mask);

 private:
  Ref<Animation> animation_;
  Ref<rt::DisplayObject> shadow_;
  Ref<rt::Picture> mask_;
};

}  // namespace velora
