/*
 * Chooses a grid for the area, stretches the gaps across the scroll direction to fill it, and uses
 * the resulting steps to place cells and to find the row at a point.
 */
#include "ui/zk/SimpleTileList.h"

namespace velora::zk {

SimpleTileList::Grid SimpleTileList::gridFor(double width, double height) const {
  return {std::max(1, fit(std::floor(width) - sepW(), itemWidth() + sepW())),
          std::max(1, fit(std::floor(height) - sepH(), itemHeight() + sepH()))};
}

void SimpleTileList::setShowSize(double width, double height) {
  // gridFor() reads the current gaps, so those stretched by an earlier call must first give way to
  // the given ones.
  setSeparation(givenSepW_, givenSepH_);
  const Grid grid = gridFor(width, height);
  columns_ = grid.columns;
  rows_ = grid.rows;
  if (horizontal_) {
    setSeparation(givenSepW_, static_cast<int>(height / rows_ - itemHeight()));
  } else {
    // A width of 200 with 3 columns of 60 gives 66.67 - 60, cut to a gap of 6.
    setSeparation(static_cast<int>(width / columns_ - itemWidth()), givenSepH_);
  }
  SimpleList::setShowSize(width, height);
}

void SimpleTileList::moveItem(BaseItem& cell, int position) {
  const double stepX = itemWidth() + sepW(), stepY = itemHeight() + sepH();
  if (horizontal_) {
    cell.setPosition(position / rows_ * stepX, position % rows_ * stepY + sepH() / 2.0);
  } else {
    cell.setPosition(position % columns_ * stepX + sepW() / 2.0, position / columns_ * stepY);
  }
}

void SimpleTileList::setFirstindex(int index) {
  // An empty model makes this -1, which the outer max below turns into 0.
  const int last = model() ? model()->count() - 1 : 0;
  keepFirstindex(std::max(0, std::min(index, last)));
  updateItem();
}

int SimpleTileList::getIndexByPoint(rt::Point point) const {
  const auto cellsTo = [](double distance, double step) {
    return step > 0 ? static_cast<int>(distance / step) : 0;
  };
  const int column = cellsTo(point.x, itemWidth() + sepW()), row = cellsTo(point.y, itemHeight() + sepH());
  return firstindex() + (horizontal_ ? column * rows_ + row : row * columns_ + column);
}

}  // namespace velora::zk
