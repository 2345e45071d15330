#pragma once

// Scrolls a text by its lines: by a thumb and two arrows beside it, which are there only while it doesn't fit,
// by a finger that pushes the text itself, and by the wheel anywhere on the screen.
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
  void push(double y);
  void placeThumb();

  const Ref<zk::BaseButton> up_, thumb_, down_;
  const double top_, way_;
  Ref<rt::TextField> text_ = make<rt::TextField>();
  std::optional<double> held_;  // where the thumb is held, from its y
  struct Push {
    double y;  // on the text
    int line;  // the first one then
  };
  std::optional<Push> pushed_;  // where the finger has met the text
  Scope shown_, scope_;
};

}  // namespace velora
