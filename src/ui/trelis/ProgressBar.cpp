/*
 * Draws a value between 0 and 1 as a partly filled picture with a label over it. The setters only
 * note what is new and call valueChanged, and changeValue() then works out the picture from value,
 * direction, mode and size together. A change of size takes the same path, because the filled part
 * is a share of width and height.
 */
#include "ui/trelis/ProgressBar.h"

#include <cmath>

namespace velora::trelis {

const Properties& ProgressBar::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &ProgressBar::setSkin), property("value", &ProgressBar::setValue),
       property("label", &ProgressBar::setLabel),
       property("direction", &ProgressBar::setDirection).oneOf({"lr", "tb", "bt"}),
       property("useScrollRect", &ProgressBar::setUseScrollRect),
       property("sizeGrid", &ProgressBar::setSizeGrid).as(Property::Kind::Numbers)});
  return table;
}

void ProgressBar::createChildren() {
  bar_ = make<Image>();
  barLabel_ = make<Label>();
  barLabel_->setAlign("center");
  barLabel_->setStroke("0x004080");
  barLabel_->setSize(200, 18);
  barLabel_->setSize(13);
  add(bar_);
  add(barLabel_);
  // The constructor can only keep the name, as the picture that takes it is made here.
  setSkin(firstSkin_);
}

void ProgressBar::setSkin(const std::string& skin) {
  if (skin.empty()) return;
  bar_->setUrl(skin);
  // A size that was set beforehand wins over the picture's own.
  if (explicitWidth() == 0) setWidth(bar_->width());
  if (explicitHeight() == 0) setHeight(bar_->height());
  valueChanged();
}

void ProgressBar::setValue(double value) {
  // NaN has to be turned away here, because clamp would let it through.
  if (value_ == value || std::isnan(value)) return;
  value_ = std::clamp(value, 0.0, 1.0);
  valueChanged();
  send(rt::Event(rt::Event::Change.name));
}

void ProgressBar::setDirection(const std::string& direction) {
  direction_ = direction;
  valueChanged();
}

void ProgressBar::setUseScrollRect(bool use) {
  useScrollRect_ = use;
  valueChanged();
}

void ProgressBar::changeSize() {
  barLabel_->setWidth(width());
  // 18 is the label's height from createChildren(): in a bar 30 high it stands at 4.
  barLabel_->setPosition(0, (height() - 18) / 2 - 2);
  valueChanged();
  Component::changeSize();
}

void ProgressBar::changeValue() {
  const double w = width(), h = height();
  if (useScrollRect_) {
    // The other mode may have hidden the picture at 0.
    bar_->setVisible(true);
    bar_->setSize(w, h);
    if (direction_ == "lr") bar_->setScrollRect(rt::Rect{0, 0, w * value_, h});
    if (direction_ == "tb") bar_->setScrollRect(rt::Rect{0, 0, w, h * value_});
    if (direction_ == "bt") {
      // Picture and clipping move down together, so that the picture's lower part stays in its
      // place: at height 100 and value 0.25 both begin at 75.
      bar_->setPosition(0, h * (1 - value_));
      bar_->setScrollRect(rt::Rect{0, h * (1 - value_), w, h});
    }
    return;
  }
  bar_->setScrollRect(std::nullopt);
  bar_->setVisible(value_ > 0);
  if (value_ <= 0) return;
  if (direction_ == "bt") {
    // Whole units only: 0.33 of 50 is 16.5, so 16 are filled, from 34 down.
    const double filled = std::floor(h * value_);
    bar_->setBorder(0, h - filled, w, filled);
  } else {
    bar_->setSize(direction_ == "lr" ? w * value_ : w, h);
  }
}

void ProgressBar::setDataSource(const Value& data) {
  if (data.isNumber()) return setValue(data.number());
  Component::setDataSource(data);
}

}  // namespace velora::trelis
