/*
 * Maps a window of array_ onto a fixed row of cells. startIndex_ says which entry the first cell
 * shows; pages, the scroll bar and direct calls all move the window by changing it.
 * setStartIndex() fills the cells and mark() then shows which one is chosen, so both work from the
 * same startIndex_. New data goes through setArray(), which brings page, selection and scroll
 * range within the new length.
 */
#include "ui/trelis/List.h"

#include <cmath>

#include "ui/trelis/Clip.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/ScrollBar.h"
#include "ui/trelis/Selection.h"

namespace velora::trelis {

const Properties& List::properties() {
  static const auto ignored = [](Component&, const Value&) {};  // read by the view that builds the cells
  static const Properties table(&Box::properties(), {property("selectedIndex", &List::setSelectedIndex),
                                                     property("page", &List::setPage),
                                                     property("startIndex", &List::setStartIndex),
                                                     {"repeatX", ignored},
                                                     {"repeatY", ignored},
                                                     {"spaceX", ignored},
                                                     {"spaceY", ignored}});
  return table;
}

// Ending cellScope_ first drops the listeners of an earlier call, so a second call does not make
// each click count twice.
void List::initItems() {
  cellScope_.end();
  cells_ = numbered<Component>(*this, "item");
  scrollBar_ = Ref<ScrollBar>(child<ScrollBar>("scrollBar"));
  for (int k = 0; k < static_cast<int>(cells_.size()); ++k) {
    const auto hover = [cell = cells_[k].get()](bool shown) {
      if (auto* box = cell->child<Component>("hoverBox")) box->setVisible(shown);
    };
    // The cell number is turned into an entry at the time of the click: cell 2 with startIndex_ 6
    // chooses entry 8. The item handler runs even if setSelectedIndex() returned early.
    cells_[k]->on(cellScope_, rt::PointerEvent::Click, [this, k, hover] {
      setSelectedIndex(startIndex_ + k);
      itemClickHandler.executeWith(selectedIndex_);
      hover(false);
    });
    cells_[k]->on(cellScope_, rt::PointerEvent::RollOver, [hover] { hover(true); });
    cells_[k]->on(cellScope_, rt::PointerEvent::RollOut, [hover] { hover(false); });
    hover(false);
  }
  refresh();
  if (!scrollBar_) return;
  scrollBar_->on(cellScope_, rt::Event::Change, [this] {
    // The bar's value may lie between entries. 1.4 rounds to 1, and if 1 is the first entry
    // already, the cells are not filled again.
    const int start = static_cast<int>(std::lround(scrollBar_->value()));
    if (start != startIndex_) setStartIndex(start);
  });
  on(cellScope_, rt::PointerEvent::Wheel,
     [this](rt::PointerEvent& event) { scrollBar_->setValue(scrollBar_->value() - event.wheel); });
}

// Only the lower end is limited. With 5 entries, 3 cells and index 4, the first cell shows entry 4
// and the other two hide. page_ stays as it was.
void List::setStartIndex(int index) {
  startIndex_ = std::max(0, index);
  for (int k = 0; k < static_cast<int>(cells_.size()); ++k) {
    const int entry = startIndex_ + k;
    cells_[k]->setVisible(entry < length());
    // A hidden cell keeps its old data and the render handler is not called, so array_ is never
    // read past its end.
    if (entry >= length()) continue;
    showEntry(*cells_[k], array_[entry]);
    if (renderHandler) renderHandler(*cells_[k], entry);
  }
  mark();
}

// The choice is an index into the data, not a cell, so it has to be marked anew whenever the
// window moves. -1 matches no cell, as startIndex_ is never negative.
void List::mark() {
  for (int k = 0; k < static_cast<int>(cells_.size()); ++k) {
    auto* box = cells_[k]->child<Clip>("selectBox");
    if (!box) continue;
    const bool chosen = selectedIndex_ == startIndex_ + k;
    box->setVisible(chosen);
    if (chosen) box->setFrame(1);
  }
}

void List::setPage(int page) {
  // Rounds up: 7 entries in 3 cells give (7 + 2) / 3 = 3 pages, and page 3 starts at entry 6. At
  // least one cell is assumed, which avoids a division by zero. An empty list has 0 pages, and
  // page_ becomes 0.
  const int cells = std::max<int>(1, static_cast<int>(cells_.size())), total = (length() + cells - 1) / cells;
  page_ = page < 1 ? 1 : std::min(page, total);
  startIndex_ = std::max((page_ - 1) * cells, 0);
  pageChanged();
}

// array_ must be set first, because the calls below limit themselves by its length. Choice 8
// becomes 4 when only 5 entries are left, and listeners hear of it; an index that still fits stays
// without a word, even if its entry is another one. The scroll range comes last because it takes
// the startIndex_ that setPage() found.
void List::setArray(const Value::List& array) {
  array_ = array;
  setPage(std::max(page_, 1));
  setSelectedIndex(selectedIndex_);
  scrollRange();
}

// 10 entries in 4 cells leave 6 steps to scroll, so the bar runs from 0 to 6. It hides when
// everything fits.
void List::scrollRange() {
  if (!scrollBar_) return;
  const int more = std::max(length() - static_cast<int>(cells_.size()), 0);
  scrollBar_->setVisible(more > 0);
  scrollBar_->setScroll(0, more, startIndex_);
}

void List::setSelectedIndex(int index) {
  index = std::clamp(index, -1, length() - 1);
  if (index == selectedIndex_) return;
  // Stored before anyone is told, so that a listener asking for selectedItem() gets the new entry.
  selectedIndex_ = index;
  mark();
  sendEvent(SELECT.name);
  selectHandler.executeWith(index);
}

// Anything but a list empties the cells and, through setArray(), the choice.
void List::setDataSource(const Value& data) {
  keepData(data);
  setArray(data.list() ? *data.list() : Value::List{});
}

}  // namespace velora::trelis
