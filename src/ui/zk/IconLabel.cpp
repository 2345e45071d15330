/*
 * Lays out a text and an optional icon inside the label's box. The setters store what changed and
 * invalidate the size. drawLayout() then measures both parts, has place() work out the positions
 * from numbers alone, and applies them to the field and the icon.
 */
#include "ui/zk/IconLabel.h"

#include <algorithm>
#include <cmath>

namespace velora::zk {

void IconLabel::setIcon(Ref<rt::DisplayObject> icon) {
  removeChild(icon_);
  icon_ = std::move(icon);
  if (icon_) add(icon_);
  invalidate(Size);
}

void IconLabel::setIconAlign(Align align) {
  iconAlign_ = align;
  invalidate(Size);
}

void IconLabel::setAlign(Align align) {
  align_ = align;
  invalidate(Size);
}

void IconLabel::configStyle() {
  TextBase::configStyle();
  const Value icon = getStyleProp("icon");
  if (const auto* symbol = icon.as<SymbolClass>()) setIcon(symbol->create());
}

IconLabel::Places IconLabel::place(rt::Point box, rt::Point text, rt::Point icon, Align iconAlign,
                                   Align align) {
  // Halves go up: 2.5 gives 3 and -2.5 gives -2.
  const auto nearest = [](double x) { return std::floor(x + 0.5); };
  const bool hasIcon = icon.x > 0 || icon.y > 0;
  const double iconWidth = hasIcon ? icon.x + kGap : 0, iconHeight = hasIcon ? icon.y + kGap : 0;
  const double margin = rt::TextField::kGutter;

  Places places;
  places.icon = {nearest((box.x - icon.x) / 2), nearest((box.y - icon.y) / 2)};
  // Without text the icon stays in the middle of the box, whatever the two alignments say.
  if (text.x <= 0) return places;
  rt::Rect& field = places.text;
  field.width = text.x + 2 * margin;
  field.height = text.y + 2 * margin;

  if (!hasIcon || iconAlign == TOP || iconAlign == BOTTOM) {
    const bool above = !hasIcon || iconAlign == TOP;
    field.width = std::max(0.0, std::min(field.width, box.x - 2 * margin));
    field.height = std::min(field.height, box.y - margin);
    field.x = align == CENTER  ? nearest((box.x - field.width) / 2)
              : align == RIGHT ? box.x - field.width - margin
                               : margin;
    // The pair is centred as one block. In a box 60 high, a field of 20 and an icon of 16 with its
    // gap of 2 start at (60 - 20 - 18) / 2 = 11. An icon above stands at 11 with the text at 29;
    // an icon below stands at 11 + 20 + 2 = 33.
    field.y = nearest((box.y - field.height - iconHeight) / 2) + (above ? iconHeight : 0);
    places.icon.y = nearest(above ? field.y - iconHeight : field.y + field.height + kGap);
    if (align == LEFT) places.icon.x = field.x;
    if (align == RIGHT) places.icon.x = field.x + field.width - icon.x;
  } else {
    // CENTER has no place of its own here and puts the icon before the text, as LEFT does.
    const bool before = iconAlign != RIGHT;
    field.width = std::max(0.0, std::min(field.width, box.x - iconWidth - 2 * margin));
    const double left = align == CENTER  ? (box.x - field.width - iconWidth) / 2
                        : align == RIGHT ? box.x - field.width - iconWidth - margin
                                         : margin;
    field.x = nearest(before ? left + iconWidth : left);
    field.y = nearest((box.y - field.height) / 2);
    places.icon.x = nearest(before ? field.x - iconWidth : field.x + field.width + kGap);
  }
  return places;
}

void IconLabel::drawLayout() {
  rt::TextField& field = textField();
  const rt::Point icon = icon_ ? rt::Point{icon_->width(), icon_->height()} : rt::Point{};
  // An empty text is passed on as no size, which makes place() centre the icon alone.
  const rt::Point text =
      field.text().empty() ? rt::Point{} : rt::Point{field.textWidth(), field.textHeight()};
  const Places places = place({width(), height()}, text, icon, iconAlign_, align_);
  field.setVisible(!field.text().empty());
  field.setAutoSize(rt::TextField::AutoSize::None);
  field.setPosition(places.text.x, places.text.y);
  field.setWidth(places.text.width);
  field.setHeight(places.text.height);
  if (icon_) icon_->setPosition(places.icon.x, places.icon.y);
}

}  // namespace velora::zk
