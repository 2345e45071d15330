#pragma once

// Makes buttons of the button clips in a screen's skin:
//
//   close_ = ButtonUtil::toButton(view->child("btn_quxiao"));
//   close_->on(scope_, rt::PointerEvent::Click, [this] { hide(); });

#include "ui/zk/BaseButton.h"
#include "ui/zk/ButtonGroup.h"

namespace velora::zk {

class ButtonUtil {
 public:
  /// A button with this skin, in the skin's place in its parent. The skin keeps its coordinates and its size
  /// inside, so that nothing moves on the screen.
  static Ref<BaseButton> toButton(rt::DisplayObject* skin, bool toggle = false);
  static std::vector<Ref<BaseButton>> toButtons(bool toggle, const std::vector<rt::DisplayObject*>& skins);
  /// Toggle buttons of which one at most is selected.
  static Ref<ButtonGroup> toGroupButtons(const std::vector<rt::DisplayObject*>& skins);
};

}  // namespace velora::zk
