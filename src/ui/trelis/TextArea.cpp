/*
 * Joins a multi-line text field to a vertical scroll bar at its right edge. The two keep each
 * other in step: a change of the bar sets the field's first line, and scrolling the field sets the
 * bar's range and value.
 */
#include "ui/trelis/TextArea.h"

#include <algorithm>
#include <cmath>

namespace velora::trelis {

const Properties& TextArea::properties() {
  static const Properties table(
      &TextInput::properties(),
      {property("scrollBarSkin", &TextArea::setScrollBarSkin), property("middle", &TextArea::setMiddle)});
  return table;
}

void TextArea::createChildren() {
  TextInput::createChildren();
  // Made before setSize(), because changeSize() reads the bar's width.
  scrollBar_ = make<VScrollBar>();
  add(scrollBar_);
  setSize(180, 150);
  setWordWrap(true);
  setMultiline(true);
  scrollBar_->on(scope, rt::Event::Change,
                 [this] { textField().setFirstLine(static_cast<int>(std::lround(scrollBar_->value()))); });
  textField().on(scope, rt::Event::Scroll, [this] {
    scrollBar_->setScroll(1, textField().highestFirstLine(), textField().firstLine());
  });
}

void TextArea::setScrollBarSkin(const std::string& skin) {
  scrollBar_->setSkin(skin);
  sizeChanged();
}

void TextArea::changeSize() {
  textField().setAutoSize(rt::TextField::AutoSize::None);
  // A bar without a skin is 0 wide, so at width 180 the text gets 176; a bar 16 wide leaves 160.
  textField().setWidth(width() - scrollBar_->width() - 4);
  textField().setHeight(height());
  scrollBar_->setHeight(height());
  scrollBar_->setX(width() - scrollBar_->width());
  place();
}

void TextArea::setMiddle(bool middle) {
  middle_ = middle;
  sizeChanged();
}

void TextArea::changeText() {
  TextInput::changeText();
  place();
}

void TextArea::place() {
  // For height 150 and text 40 high, room is 110 and the field stands at 55. Text higher than the
  // area makes room negative, and the field stays at 0.
  const double room = height() - textField().textHeight();
  textField().setY(middle_ ? std::max(0.0, std::floor(room / 2)) : 0);
}

}  // namespace velora::trelis
