#pragma once

// The thumb and the two arrows beside a text that scrolls by its lines, and the wheel anywhere on the screen.
// They are there only while the text doesn't fit.
//
//   scroll_.emplace(*getRes(), up, thumb, down, way);
//   scroll_->show(text);                           // another one, as often as the screen likes

#include <optional>

#include "runtime/text/TextField.h"
#include "ui/zk/BaseButton.h"

namespace velora {

class TextScroll {
 public:
  /// The thumb stands at its upper end now, and goes down by `way`.
  TextScroll(rt::DisplayObject& screen, Ref<zk::BaseButton> up, Ref<zk::BaseButton> thumb,
             Ref<zk::BaseButton> down, double way);

  void show(const Ref<rt::TextField>& text);
  void toEnd() { text_->setFirstLine(text_->highestFirstLine()); }

 private:
  void scroll(int lines) { text_->setFirstLine(text_->firstLine() + lines); }
  void drag(const rt::PointerEvent& event);
  void placeThumb();

  const Ref<zk::BaseButton> up_, thumb_, down_;
  const double top_, way_;
  Ref<rt::TextField> text_ = make<rt::TextField>();
  std::optional<double> held_;  // where the thumb is held, from its y
  Scope shown_, scope_;
};

}  // namespace velora
