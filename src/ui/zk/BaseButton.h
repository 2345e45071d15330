#pragma once

// A button drawn by the frames of its skin, see ButtonUtil for how screens make one.

#include "ui/zk/AbstractButton.h"

namespace velora::zk {

class BaseButton : public AbstractButton {
 public:
  /// The button went down. With `autoRepeat` it comes again and again for as long as the button is held.
  static constexpr rt::EventType<rt::Event> Pressed{"pressed"};
  static constexpr int kRepeatDelay = 400, kRepeatInterval = 35;  // ms

  bool autoRepeat() const { return autoRepeat_; }
  void setAutoRepeat(bool repeats) { autoRepeat_ = repeats; }

  /// A display object on top of the skin, sized with the button. A new one replaces the old one.
  rt::DisplayObject* target() const { return target_.get(); }
  void setTarget(Ref<rt::DisplayObject> target);

  /// For the owner's use.
  const Value& getUserData() const { return userData_; }
  void setUserData(const Value& data) { userData_ = data; }

 protected:
  void configUI() override;
  void drawBackground() override;
  void drawLayout() override;
  void startPress() override;
  void endPress() override { repeats_.end(); }

 private:
  void repeat();

  bool autoRepeat_ = false;
  Subscription repeats_;
  Ref<rt::DisplayObject> target_;
  Value userData_;
};

}  // namespace velora::zk
