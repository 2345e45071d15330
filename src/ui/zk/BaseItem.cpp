/*
 * Shows one value in a view that lies over a coloured rectangle, and hides itself when the value
 * is not present. show() stores the value and calls updateView() at once, while a later Update
 * does so in draw(). Layout picks the colour for the mouse state and the selection.
 */
#include "ui/zk/BaseItem.h"

#include "ui/zk/Global.h"

namespace velora::zk {

void BaseItem::configUI() {
  AbstractButton::configUI();
  setToggle(true);
  initView();
}

void BaseItem::setView(Ref<rt::DisplayObject> view) {
  removeChild(view_);
  view_ = std::move(view);
  view_->setTakesPointer(false);  // the cell does
  add(view_);
  invalidate(State);
}

void BaseItem::initView() {
  const auto field = Global::instance().getTextField();
  field->setSelectable(false);
  setView(field);
  setDefaultStyle();
}

void BaseItem::show(const Value& value) {
  value_ = value;
  setVisible(value.present());
  if (visible()) updateView();
}

void BaseItem::hide() {
  value_ = {};
  setVisible(false);
}

void BaseItem::updateView() {
  if (auto* field = dynamic_cast<rt::TextField*>(view_.get())) field->setText(value_.text());
}

void BaseItem::draw() {
  if (isInvalid(Update)) updateView();
  AbstractButton::draw();
}

void BaseItem::drawLayout() {
  setState(mouseState());
  // The view is only ever widened, so one that is wider than the cell keeps its width.
  if (view_->width() < width()) view_->setWidth(width());
  view_->setHeight(height());
}

void BaseItem::setState(MouseState state) {
  static constexpr const char* kColours[] = {
      "upColor",         "overColor",         "downColor",         "disabledColor",
      "selectedUpColor", "selectedOverColor", "selectedDownColor", "selectedDisabledColor"};
  if (!fill_) addAt(fill_ = make<rt::Shape>(), 0);
  // skinFrame() counts from 1 and the table from 0: Over while selected is frame 6, so entry 5,
  // selectedOverColor.
  const Value colour = getStyleProp("fillColor")[kColours[skinFrame(state, selected()) - 1]];
  fill_->clear();
  fill_->rect({0, 0, width() > 0 ? width() : 200, height()},
              {.fill = colour.none() ? 0xFFFFFF : static_cast<std::uint32_t>(colour.number())});
}

}  // namespace velora::zk
