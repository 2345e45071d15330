#pragma once

// A list in rows and columns.
//
//   list_ = make<SimpleTileList>(-10, 0);                       // room between the cells
//   list_->setModel(make<DefaultListModel>(scope_, goods_));
//   list_->setCellRenderer<GoodsItem>();
//   list_->setRectTarget(view->child("rect_liebiao"));          // takes the place of this child
//   list_->on(scope_, rt::Event::Change, [this] { choose(list_->selectedData()); });
//   ...
//   list_->dispose();                                           // when the screen closes
//
// The cells stand in rows, and the list scrolls by rows. With `horizontal` they stand in columns, and it
// scrolls by columns. The room across the direction of scrolling is shared out evenly between the cells.

#include "ui/zk/SimpleList.h"

namespace velora::zk {

class SimpleTileList : public SimpleList {
 public:
  explicit SimpleTileList(int sepW = 2, int sepH = 2)
      : SimpleList(sepW, sepH), givenSepW_(sepW), givenSepH_(sepH) {}

  /// To be set before the size.
  bool horizontal() const { return horizontal_; }
  void setHorizontal(bool horizontal) { horizontal_ = horizontal; }

  void setShowSize(double width, double height) override;
  int wItemCount() const { return columns_; }
  int hItemCount() const { return rows_; }
  int itemCount() const override { return columns_ * rows_; }

  /// Out of range is clamped to the model's rows.
  void setFirstindex(int index) override;
  /// The row at a point of the list.
  int getIndexByPoint(rt::Point point) const;

 protected:
  /// Columns and rows for an area, both at least 1.
  struct Grid {
    int columns, rows;
  };
  virtual Grid gridFor(double width, double height) const;
  int lineLength() const override { return horizontal_ ? rows_ : columns_; }
  void moveItem(BaseItem& cell, int position) override;

 private:
  const int givenSepW_, givenSepH_;
  int columns_ = 0, rows_ = 0;
  bool horizontal_ = false;
};

}  // namespace velora::zk
