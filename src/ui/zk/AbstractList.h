#pragma once

// A column of cells that are used again and again for the rows of a model. There are only as many as fit.
//
// A screen sets the model, then the class of the cells, then the size. Rows that it changes afterwards are
// shown by updateItem(false). Tapping a cell selects its row and sends Event::Change, which bubbles; the
// click follows.

#include "ui/zk/BaseItem.h"
#include "ui/zk/DefaultListModel.h"

namespace velora::zk {

class AbstractList : public Component {
 public:
  /// There is another model, or other data in it.
  static constexpr rt::EventType<rt::Event> HeightChange{"heightChange"};

  /// With the room between two cells.
  explicit AbstractList(int sepW = 0, int sepH = 0) : sepW_(sepW), sepH_(sepH) {}

  const Ref<IListModel>& model() const { return model_; }
  void setModel(Ref<IListModel> model);

  /// Makes one cell to measure it; what it is drawn of must have been loaded.
  using CellRenderer = std::function<Ref<BaseItem>()>;
  void setCellRenderer(CellRenderer renderer);
  template <class Cell>
  void setCellRenderer() {
    setCellRenderer([] { return make<Cell>(); });
  }
  double itemWidth() const { return itemWidth_; }
  double itemHeight() const { return itemHeight_; }
  int sepW() const { return sepW_; }
  int sepH() const { return sepH_; }

  /// The area that the cells fill. Makes them.
  virtual void setShowSize(double width, double height);
  int showWidth() const { return static_cast<int>(showWidth_); }
  int showHeight() const { return static_cast<int>(showHeight_); }
  /// How many cells fit.
  virtual int itemCount() const;
  /// The cells in the order of their rows.
  const std::vector<Ref<BaseItem>>& cells() const { return cells_; }

  /// Shows the rows anew before the next drawing; with `onlyIfMoved` not when the first one is the same.
  void updateItem(bool onlyIfMoved = true);
  /// The row that the first cell shows. Past the model's end it is not changed.
  int firstindex() const { return firstindex_; }
  virtual void setFirstindex(int index);

  int selectedIndex() const { return model_ ? model_->selectedIndex : -1; }
  void setSelectedIndex(int index);
  Value selectedData() const { return model_ ? model_->selectedData() : Value(); }

  /// Takes the cells away and disposes them.
  void dispose() override;

 protected:
  void draw() override;
  /// The cells have been made, or the model has changed.
  virtual void countChanged() {}
  /// How many rows of the model stand in one line of cells.
  virtual int lineLength() const { return 1; }
  virtual void moveItem(BaseItem& cell, int position);
  void keepFirstindex(int index) { firstindex_ = index; }
  void setSeparation(int sepW, int sepH) {
    sepW_ = sepW;
    sepH_ = sepH;
  }
  /// How many cells fit one after the other.
  static int fit(double room, double step) {
    return step > 0 && room > 0 ? static_cast<int>(room / step) : 0;
  }

 private:
  void modelChanged();
  void initItem();
  void updateItemNow();
  void cellChanged(rt::Event& event);

  int sepW_, sepH_;
  Ref<IListModel> model_;
  Subscription modelChange_;
  CellRenderer renderer_;
  double itemWidth_ = 0, itemHeight_ = 0, showWidth_ = 0, showHeight_ = 0;
  std::vector<Ref<BaseItem>> cells_;
  bool made_ = false;
  int firstindex_ = 0;
  int shownIndex_ = -10;  // the first one when the rows were last shown
};

}  // namespace velora::zk
