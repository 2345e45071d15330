#pragma once

// Shows a part of a list of data in a fixed set of cells: the children named item0, item1 and so on.
//
// Each cell gets its entry as its data source, then the render handler may draw more of it; cells past the
// end hide. showRows() (Rows.h) fills a list from the game's own records. The chosen entry's cell shows its
// child "selectBox", the one under the pointer its "hoverBox". The window moves by pages, or with the child
// "scrollBar".

#include "ui/trelis/ViewStack.h"

namespace velora::trelis {

class ScrollBar;

class List : public Box, public IItem {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void initItems() override;
  const Value::List& array() const { return array_; }
  void setArray(const Value::List& array);
  int length() const { return static_cast<int>(array_.size()); }
  const std::vector<Ref<Component>>& items() const { return cells_; }

  /// -1 for nothing. Tells listeners of "select" and the select handler when it is another one.
  int selectedIndex() const { return selectedIndex_; }
  void setSelectedIndex(int index);
  Value selectedItem() const { return selectedIndex_ >= 0 ? array_[selectedIndex_] : Value(); }
  /// The entry in the first cell.
  int startIndex() const { return startIndex_; }
  void setStartIndex(int index);
  /// From 1.
  int page() const { return page_; }
  void setPage(int page);
  void refresh() { setStartIndex(startIndex_); }

  Handler selectHandler;     // with the new index
  Handler itemClickHandler;  // with the index, also when it is chosen already
  /// Called for each cell that shows an entry, whenever it does so anew.
  std::function<void(Component& cell, int index)> renderHandler;

  void setDataSource(const Value& data) override;

 protected:
  void mark();

 private:
  void scrollRange();
  Later pageChanged{*this, [this] { refresh(); }};

  std::vector<Ref<Component>> cells_;
  Ref<ScrollBar> scrollBar_;
  Value::List array_;
  int selectedIndex_ = -1, startIndex_ = 0, page_ = 0;
  Scope cellScope_;
};

}  // namespace velora::trelis
