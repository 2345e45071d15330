#pragma once

// A list in pages, which a screen turns by its own buttons.

#include "ui/zk/AbstractList.h"

namespace velora::zk {

class SimpleList : public AbstractList {
 public:
  using AbstractList::AbstractList;

  /// The component's size is that of its cells' area.
  void setSize(double width, double height) override;

  int pageSize() const { return pageSize_; }
  int pageCount() const { return pageCount_; }
  int page() const { return pageSize_ > 0 ? firstindex() / pageSize_ : 0; }
  void setPage(int page) { setFirstindex(page * pageSize_); }
  /// Counts the pages and shows the rows anew, after the screen has added some or taken some away.
  void updatePage();

  /// The room that all rows would take.
  rt::Rect getSize() const;

 protected:
  bool focusManaged() const override { return true; }
  void countChanged() override { countPages(); }

 private:
  void countPages();
  int pageSize_ = 0, pageCount_ = 0;
};

}  // namespace velora::zk
