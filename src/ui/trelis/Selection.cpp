/*
 * Keeps one item of a group chosen and reports a change of choice. ButtonSelection works on
 * buttons named item0, item1 and so on, found among its children or built from a list of labels;
 * RadioGroup adds lookup by value. initItems() ties each button to its index, a tap then goes to
 * setSelectedIndex(), which switches the buttons and tells the listeners. Label and style setters
 * record their value and request a build, which items() settles before handing out the list.
 * SelectableButtonGroup keeps a choice of its own, over buttons or on/off pairs.
 */
#include "ui/trelis/Selection.h"

#include "ui/trelis/StringUtils.h"

namespace velora::trelis {

const Properties& RadioButton::properties() {
  static const Properties table(&CheckBox::properties(), {property("value", &RadioButton::setValue)});
  return table;
}

// With toggling off, the listener below does the selecting, and it passes nothing but true, so a
// second tap changes nothing.
void RadioButton::createChildren() {
  CheckBox::createChildren();
  setToggle(false);
  on(scope, rt::PointerEvent::Click, [this] {
    if (!disabled()) setSelected(true);
  });
}

// ---- ButtonSelection

const Properties& ButtonSelection::properties() {
  static const Properties table(
      &Box::properties(),
      {property("selectedIndex", &ButtonSelection::setSelectedIndex),
       property("selectHandler", &ButtonSelection::setSelectHandler),
       property("labels", &ButtonSelection::setLabels), property("skin", &ButtonSelection::setSkin),
       property("labelColors", &ButtonSelection::setLabelColors).as(Property::Kind::Numbers),
       property("labelStroke", &ButtonSelection::setLabelStroke).as(Property::Kind::Numbers),
       property("labelMargin", &ButtonSelection::setLabelMargin).as(Property::Kind::Numbers),
       property("labelSize", &ButtonSelection::setLabelSize),
       property("labelBold", &ButtonSelection::setLabelBold)});
  return table;
}

// The index a button reports is its place in items_, so the list ends at the first item that
// accepts() refuses rather than skipping it. selectedIndex_ is left alone: an index set before the
// buttons existed shows on them here, without an event.
void ButtonSelection::initItems() {
  items_.clear();
  for (const auto& item : numbered<Button>(*this, "item")) {
    if (!accepts(*item)) break;
    const int index = static_cast<int>(items_.size());
    item->setSelected(index == selectedIndex_);
    item->setClickHandler([this, index] { setSelectedIndex(index); });
    items_.push_back(item);
  }
}

// The cast is needed because settling the requested build replaces children and items_.
// buildItems() and initItems() must keep using items_ directly, as calling items() from there
// would lead back into the build.
const std::vector<Ref<Button>>& ButtonSelection::items() const {
  const_cast<ButtonSelection*>(this)->labelsChanged.now();
  return items_;
}

// The old button is deselected first, while selectedIndex_ still leads selection() to it. From 0
// to 2, item0 goes off, the index becomes 2, item2 goes on. Listeners and the handler run last and
// so read the new index.
void ButtonSelection::setSelectedIndex(int index) {
  if (index == selectedIndex_) return;
  if (Button* before = selection()) before->setSelected(false);
  selectedIndex_ = index;
  if (Button* now = selection()) now->setSelected(true);
  sendEvent(SELECT.name);
  selectHandler_.executeWith(index);
}

Button* ButtonSelection::selection() const {
  return selectedIndex_ >= 0 && selectedIndex_ < static_cast<int>(items().size())
             ? items_[selectedIndex_].get()
             : nullptr;
}

// A button that is not in the list, or null, gives -1 and so deselects all.
void ButtonSelection::setSelection(const Button* item) {
  const auto found = std::find(items_.begin(), items_.end(), item);
  setSelectedIndex(found == items_.end() ? -1 : static_cast<int>(found - items_.begin()));
}

// setLabels() and setSkin() pass an empty name: they need a new build but have no property to
// record. A name given again replaces its earlier value.
void ButtonSelection::style(const std::string& name, const std::string& value) {
  if (!name.empty()) styles_[name] = value;
  labelsChanged();
}

// Without labels the children from the layout stay; with labels all children are replaced.
void ButtonSelection::buildItems() {
  if (labels_.empty()) return;
  removeChildren();
  double x = 0;
  for (const std::string& label : StringUtils::split(labels_)) {
    const Ref<Button> item = build(skin_, label);
    // Styles go on before the width is read below, since they can change how wide the item is.
    for (const auto& [name, value] : styles_) item->set(name, value);
    // Named before it is added, so count() is still the item's own index: the first becomes item0,
    // the name initItems() looks for. With widths 60 and 50 the items stand at 0 and 60, and a
    // third at 110.
    item->setName("item" + std::to_string(count()));
    addElement(item, x, 0);
    x += item->width();
  }
  initItems();
}

void ButtonSelection::setDataSource(const Value& data) {
  if (data.isNumber()) return setSelectedIndex(data.integer());
  Component::setDataSource(data);
}

// ---- RadioGroup

const Properties& RadioGroup::properties() {
  static const Properties table(&ButtonSelection::properties(),
                                {property("selectedValue", &RadioGroup::setSelectedValue)});
  return table;
}

Value RadioGroup::selectedValue() const {
  // The cast relies on RadioGroup::accepts(), which lets nothing but RadioButtons into the list.
  const auto* chosen = static_cast<RadioButton*>(selection());
  return chosen ? chosen->value() : Value();
}

// Both sides are compared as text, so their kinds may differ. A value that no item has leaves the
// choice as it was.
void RadioGroup::setSelectedValue(const Value& value) {
  for (std::size_t i = 0; i < items().size(); ++i) {
    if (static_cast<const RadioButton&>(*items()[i]).value().text() == value.text()) {
      return setSelectedIndex(static_cast<int>(i));
    }
  }
}

// ---- SelectableButtonGroup

const Properties& SelectableButtonGroup::properties() {
  static const Properties table(
      &Box::properties(), {property("mode", &SelectableButtonGroup::setMode).oneOf({"button", "doubleView"}),
                           property("selectIndex", &SelectableButtonGroup::setSelectIndex)});
  return table;
}

void SelectableButtonGroup::setMode(const std::string& mode) {
  mode_ = mode;
  initItems();
}

void SelectableButtonGroup::initItems() {
  // Ends the click listeners of the last round; otherwise an off view would call setSelectIndex()
  // once more for each time initItems() has run.
  itemScope_.end();
  items_.clear();
  onViews_.clear();
  offViews_.clear();
  if (mode_ == "button") {
    items_ = numbered<Button>(*this, "item");
    for (int i = 0; i < itemCount(); ++i) items_[i]->setClickHandler([this, i] { setSelectIndex(i); });
  } else {
    onViews_ = numbered<Component>(*this, "itemOn");
    offViews_ = numbered<Component>(*this, "itemOff");
    // updateState() uses one index for both lists, so they are cut to equal length: three on views
    // and two off views make two pairs.
    const std::size_t pairs = std::min(onViews_.size(), offViews_.size());
    onViews_.resize(pairs);
    offViews_.resize(pairs);
    for (int i = 0; i < itemCount(); ++i) {
      // The on view lets the pointer through, and the click listener sits on the off view alone.
      onViews_[i]->setTakesPointer(false);
      onViews_[i]->setMouseChildren(false);
      offViews_[i]->on(itemScope_, rt::PointerEvent::Click, [this, i] { setSelectIndex(i); });
    }
  }
  stateChanged();
}

// The display is refreshed even for the same index, but the event is sent just for another one.
// The index is not checked against the items: one beyond them selects no button and shows the off
// views.
void SelectableButtonGroup::setSelectIndex(int index) {
  const bool other = index != selectIndex_;
  selectIndex_ = index;
  stateChanged();
  if (other) sendEvent(SELECT.name);
}

// The mode fills either items_ or the view lists, so one of the two loops has nothing to do. With
// index 1 of three pairs, itemOn1, itemOff0 and itemOff2 show.
void SelectableButtonGroup::updateState() {
  for (int i = 0; i < static_cast<int>(items_.size()); ++i) items_[i]->setSelected(i == selectIndex_);
  for (int i = 0; i < static_cast<int>(onViews_.size()); ++i) {
    onViews_[i]->setVisible(i == selectIndex_);
    offViews_[i]->setVisible(i != selectIndex_);
    if (i == selectIndex_) add(onViews_[i]);
  }
}

}  // namespace velora::trelis
