/*
 * Derives the pages from itemCount() and the model's rows, and measures the room of all rows.
 */
#include "ui/zk/SimpleList.h"

namespace velora::zk {

void SimpleList::setSize(double width, double height) {
  AbstractList::setSize(width, height);
  setShowSize(width, height);
}

void SimpleList::countPages() {
  pageSize_ = itemCount();
  const int rows = model() ? model()->count() : 0;
  // Rounds up: 9 rows at 4 a page make (9 + 3) / 4 = 3 pages.
  pageCount_ = pageSize_ > 0 ? (rows + pageSize_ - 1) / pageSize_ : 0;
}

void SimpleList::updatePage() {
  countPages();
  updateItem(false);
}

rt::Rect SimpleList::getSize() const {
  const int rows = model() ? model()->count() : 0;
  const double width = itemWidth() > 0 ? itemWidth() : showWidth() - 1;
  // No gap follows the last row: 3 rows of 20 with gaps of 2 take 64.
  return {0, 0, width, rows > 0 ? rows * (itemHeight() + sepH()) - sepH() : 0};
}

}  // namespace velora::zk
