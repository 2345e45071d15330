/*
 * Lets the user choose one of several texts from a list that drops down below a button. The rows
 * are built ahead, whenever the labels or the size change. The open list is a child of the stage
 * and not of this component, so it is placed in stage coordinates and has to be taken away when
 * the component leaves. A click on a row only chooses; the click then reaches the stage, whose
 * listener closes the list.
 */
#include "ui/trelis/ComboBox.h"

#include "runtime/display/Shape.h"
#include "ui/trelis/Selection.h"
#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

const Properties& ComboBox::properties() {
  static const Properties table(
      &Component::properties(),
      {property("skin", &ComboBox::setSkin), property("labels", &ComboBox::setLabels),
       property("selectedIndex", &ComboBox::setSelectedIndex)});
  return table;
}

void ComboBox::createChildren() {
  button_ = make<Button>();
  button_->setLabelMargin("5");
  button_->setClickHandler([this] { setIsOpen(!isOpen()); });
  add(button_);
  list_ = make<Box>();
  // A component's children take no pointer by default, and the button would get no taps.
  setMouseChildren(true);
}

void ComboBox::changeSize() {
  button_->setSize(width(), height());
  buildRows();
  Component::changeSize();
}

void ComboBox::setLabels(const std::string& labels) {
  labels_ = StringUtils::split(labels);
  buildRows();
  setSelectedIndex(-1);
}

// Three labels give a ground 66 high with rows at 0, 22 and 44. The ground is added first, so it
// lies beneath them.
void ComboBox::buildRows() {
  list_->removeChildren();
  const auto& colours = Styles::comboBoxItemColors;
  auto ground = make<rt::Shape>();
  ground->rect({0, 0, width(), kRow * static_cast<double>(labels_.size())},
               {.fill = colours[4], .fillAlpha = 0.8, .line = 1, .lineColour = colours[3]});
  list_->add(ground);
  for (int i = 0; i < static_cast<int>(labels_.size()); ++i) {
    auto row = make<Box>();
    auto label = make<Label>(labels_[i]);
    label->setSize(14);
    label->setColor(colours[2]);
    label->setBackgroundColor(colours[0]);
    label->setSize(width() - 2, kRow);
    row->addElement(label, 1, 0);
    row->setClickHandler([this, i] { setSelectedIndex(i); });
    // `colours` refers to the table in Styles, not to a local, so the handlers may use it after
    // this method has returned.
    const auto hover = [label, &colours](bool over) {
      label->setBackground(over);
      label->setColor(colours[over ? 1 : 2]);
    };
    row->on(scope, rt::PointerEvent::RollOver, [hover] { hover(true); });
    row->on(scope, rt::PointerEvent::RollOut, [hover] { hover(false); });
    list_->addElement(row, 0, kRow * i);
  }
}

void ComboBox::setSelectedIndex(int index) {
  // With three labels 7 becomes 2; without labels the only value left is -1.
  index = std::clamp(index, -1, static_cast<int>(labels_.size()) - 1);
  if (index == selectedIndex_) return;
  selectedIndex_ = index;
  button_->setLabel(selectedLabel());
  sendEvent(SELECT.name);
  selectHandler.executeWith(index);
}

std::string ComboBox::selectedLabel() const {
  return selectedIndex_ < 0 ? "" : labels_[selectedIndex_];
}

void ComboBox::setIsOpen(bool open) {
  if (open == isOpen()) return;
  // Ends both the timer and the stage listener of the last opening.
  open_.end();
  // A selected button without toggle ignores clicks, so a tap on it while the list is open closes
  // the list through the stage alone.
  button_->setSelected(open);
  if (!open) return list_->remove();
  const rt::Point below = toStage({0, height()});
  list_->setPosition(below.x, below.y);
  App::stage().add(list_);
  // The click that opened it is still on its way up.
  rt::Runtime::current().timers().after(
      open_, 1, [this] { App::stage().on(open_, rt::PointerEvent::Click, [this] { setIsOpen(false); }); });
}

}  // namespace velora::trelis
