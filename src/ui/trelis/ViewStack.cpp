/*
 * Shows one page at a time out of the children named item0, item1 and so on. initItems() gathers
 * them into items_ and sets the visibility of each; from then on setSelectedIndex() touches only
 * the page that goes and the one that comes. A choice by handler, by page or by data ends there
 * too.
 */
#include "ui/trelis/ViewStack.h"

namespace velora::trelis {

const Properties& ViewStack::properties() {
  static const Properties table(&Box::properties(),
                                {property("selectedIndex", &ViewStack::setSelectedIndex)});
  return table;
}

void ViewStack::createChildren() {
  setIndexHandler = Handler([this](const Value& index) { setSelectedIndex(index.integer()); });
}

void ViewStack::initItems() {
  items_ = numbered<rt::DisplayObject>(*this, "item");
  // An index without a page hides them all.
  for (int i = 0; i < static_cast<int>(items_.size()); ++i) items_[i]->setVisible(i == selectedIndex_);
}

void ViewStack::setItems(const std::vector<Ref<rt::DisplayObject>>& pages) {
  int number = 0;
  for (const auto& page : pages) {
    // Nulls use up no number: a, null, b become item0 and item1.
    if (!page) continue;
    page->setName("item" + std::to_string(number++));
    add(page);
  }
  initItems();
}

void ViewStack::addItem(const Ref<rt::DisplayObject>& page) {
  page->setName("item" + std::to_string(items_.size()));
  initItems();
}

void ViewStack::setSelectedIndex(int index) {
  if (index == selectedIndex_) return;
  // The old page must be found before selectedIndex_ changes, as selection() reads it. An index
  // out of range is kept and shows nothing until initItems() finds a page for it.
  if (auto* before = selection()) before->setVisible(false);
  selectedIndex_ = index;
  if (auto* now = selection()) now->setVisible(true);
}

rt::DisplayObject* ViewStack::selection() const {
  return selectedIndex_ >= 0 && selectedIndex_ < static_cast<int>(items_.size())
             ? items_[selectedIndex_].get()
             : nullptr;
}

void ViewStack::setSelection(const rt::DisplayObject* page) {
  const auto found = std::find(items_.begin(), items_.end(), page);
  // A page that is not among the items gives -1, so none is shown.
  setSelectedIndex(found == items_.end() ? -1 : static_cast<int>(found - items_.begin()));
}

void ViewStack::setDataSource(const Value& data) {
  // Only a true number chooses a page; the text "2" goes on to Component.
  if (data.isNumber()) return setSelectedIndex(data.integer());
  Component::setDataSource(data);
}

}  // namespace velora::trelis
