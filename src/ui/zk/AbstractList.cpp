/*
 * Shows a window of the model's rows, starting at firstindex_, in a fixed set of cells.
 * setShowSize() makes or drops cells to fit; later changes mark the list with Update, and draw()
 * then fills the cells through updateItemNow(). A tapped cell reports to cellChanged(), which
 * stores the selection in the model and lets the next update pass it to all cells.
 */
#include "ui/zk/AbstractList.h"

namespace velora::zk {

void AbstractList::setModel(Ref<IListModel> model) {
  modelChange_.end();
  model_ = std::move(model);
  if (model_) modelChange_ = model_->change.listen(scope, [this] { modelChanged(); });
  modelChanged();
}

void AbstractList::modelChanged() {
  countChanged();
  updateItem(false);
  send(rt::Event(HeightChange.name));
}

void AbstractList::setCellRenderer(CellRenderer renderer) {
  renderer_ = std::move(renderer);
  const Ref<BaseItem> sample = renderer_();
  itemWidth_ = sample->width();
  itemHeight_ = sample->height();
  sample->dispose();
  // Before the first setShowSize() there are no cells to replace; afterwards they are made anew at
  // the same size.
  if (!made_) return;
  dispose();  // cells of another class
  setShowSize(showWidth_, showHeight_);
}

int AbstractList::itemCount() const {
  // The last cell needs no gap after it, so one gap is added to the room. With height 95, cells of
  // 20 and gaps of 5, 100 / 25 gives 4 cells, where 95 / 25 would give 3.
  return fit(showHeight_ + sepH_, itemHeight_ + sepH_);
}

void AbstractList::setShowSize(double width, double height) {
  showWidth_ = width;
  showHeight_ = height;
  initItem();
}

void AbstractList::initItem() {
  made_ = true;
  const std::size_t wanted = renderer_ ? itemCount() : 0;
  const bool same = wanted == cells_.size();
  while (cells_.size() > wanted) {
    const Ref<BaseItem> cell = cells_.back();
    cells_.pop_back();
    cell->remove();
    cell->dispose();
  }
  while (cells_.size() < wanted) {
    const Ref<BaseItem> cell = renderer_();
    cell->setTabEnabled(false);
    cell->on(scope, rt::Event::Change, [this](rt::Event& event) { cellChanged(event); });
    cells_.push_back(cell);
    add(cell);
  }
  for (const auto& cell : cells_) cell->setWidth(showWidth_);
  // When the number of cells has changed they are filled at once; otherwise that waits for the
  // next drawing.
  same ? updateItem(false) : updateItemNow();
  countChanged();
}

void AbstractList::dispose() {
  // cells_ is emptied before the first cell is disposed, so the loop does not depend on it.
  for (const auto& cell : std::exchange(cells_, {})) {
    cell->remove();
    cell->dispose();
  }
}

// ---- Rows

void AbstractList::updateItem(bool onlyIfMoved) {
  if (made_ && !(onlyIfMoved && firstindex_ == shownIndex_)) invalidate(Update);
}

void AbstractList::draw() {
  if (isInvalid(Update)) updateItemNow();
  Component::draw();
}

void AbstractList::updateItemNow() {
  // After a step of one line, what stays in view stays in its cell.
  const int line = std::min(lineLength(), static_cast<int>(cells_.size()));
  // With lines of one row and a step from row 0 to 1, the first cell moves to the end and takes
  // the new row, while the others keep theirs.
  if (firstindex_ - shownIndex_ == lineLength()) {
    std::rotate(cells_.begin(), cells_.begin() + line, cells_.end());
  } else if (shownIndex_ - firstindex_ == lineLength()) {
    std::rotate(cells_.begin(), cells_.end() - line, cells_.end());
  }
  shownIndex_ = firstindex_;

  const Ref<IListModel> model = model_;
  const int rows = model ? model->count() : 0;
  const auto cells = cells_;  // a cell may close the screen
  for (int i = 0; i < static_cast<int>(cells.size()); ++i) {
    const int row = firstindex_ + i;
    if (row < rows) {
      moveItem(*cells[i], i);
      cells[i]->show(model->getDataByIndex(row));
      // Cells are reused for other rows, so the selection is set anew each time from the model's
      // index.
      cells[i]->setSelected(row == model->selectedIndex);
    } else {
      cells[i]->hide();
    }
  }
}

void AbstractList::moveItem(BaseItem& cell, int position) {
  cell.setY(position * (itemHeight_ + sepH_));
}

void AbstractList::setFirstindex(int index) {
  index = std::max(index, 0);
  // Negative indices have become 0 by now. Without a model only 0 gets through.
  if (index > (model_ ? model_->count() : 0)) return;
  keepFirstindex(index);
  updateItem();
}

// ---- Selection

void AbstractList::setSelectedIndex(int index) {
  // Without a model there is nowhere to keep the index. This sends no Change; only a tapped cell
  // leads to one.
  if (!model_) return;
  model_->selectedIndex = index;
  updateItem(false);
}

void AbstractList::cellChanged(rt::Event& event) {
  if (event.target() != event.current()) return;  // something in the cell, such as a text being written
  event.stop();
  const auto cell = std::find_if(cells_.begin(), cells_.end(),
                                 [&](const auto& each) { return each.get() == event.current(); });
  if (cell == cells_.end()) return;
  // The third cell of a list that starts at row 5 stands for row 7. A tap on the selected cell has
  // just switched it off; the update that follows selects it again.
  setSelectedIndex(firstindex_ + static_cast<int>(cell - cells_.begin()));
  send(rt::Event(rt::Event::Change.name, true));
}

}  // namespace velora::zk
