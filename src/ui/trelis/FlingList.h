#pragma once

// Lists whose pages are turned with a finger.
//
//   FlingList        pages of cells; while it is dragged, pictures of the pages move in their place
//   DragFlingList    all cells in one strip that is dragged and settles on a page
//   NoticeFlingList  a row of cards of which the middle one is active and the others are dimmed
//
// The cells come from the layout or from setRenderClass(). Each gets its entry of the data as its data
// source, then the render handler may draw more of it; showRows() (Rows.h) fills a list from the game's own
// records. Cells without an entry hide. A drag shorter than a quarter of onePageSize springs back. "change"
// tells that another page is shown.

#include "runtime/input/Touch.h"
#include "ui/trelis/Component.h"

namespace velora::trelis {

class PagedList : public Box, public IItem {
 public:
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void initItems() override;
  const Value::List& listData() const { return listData_; }
  void setListData(const Value::List& data);
  /// An array is the list's data, anything else an empty one.
  void setDataSource(const Value& data) override;

  int curPageIndex() const { return curPageIndex_; }
  void setCurPageIndex(int index);
  int totalPage() const { return totalPage_; }
  /// Shows the data again, after entries have changed in place. A drag under way ends where it began.
  void resetToIdle();
  /// Called for each cell that shows an entry, whenever it does so anew.
  std::function<void(Component& cell, int index)> renderHandler;
  Component* getOneComponent(int index) const;

  /// Builds the cells from a component class.
  template <class T>
  void setRenderClass() {
    build([] { return Ref<Component>(velora::make<T>()); });
  }

  int repeatX = 0, repeatY = 0, spaceX = 0, spaceY = 0;
  void setOnePageSize(int size) { onePageSize = size; }
  void setDirection(const std::string& axis);

 protected:
  enum class Axis { None, Horizontal, Vertical };

  explicit PagedList(double threshold) : threshold_(threshold) {}
  void createChildren() override;
  void changeSize() override;
  void onStage() override;
  void offStage() override;

  virtual void build(const std::function<Ref<Component>()>& make);
  virtual void refreshItems() = 0;
  virtual int pages(int entries) const = 0;
  virtual int firstPage() const { return 0; }
  virtual int lastPage() const { return totalPage_ - 1; }
  /// The finger is `offset` from where it began.
  virtual void dragged(rt::Point offset) = 0;
  /// It was lifted: `turn` is +1 for the next page, -1 for the one before, 0 for none. Ends in resetToIdle().
  virtual void settle(int turn) = 0;
  virtual void pageSet() {}
  virtual void idle() { refreshItems(); }
  /// Gives a cell its entry; without one it hides.
  void fill(Component& cell, int entry) const;

  Later itemsChanged{*this, [this] {
                       warnOfNoCells();
                       refreshItems();
                     }};
  std::vector<Ref<Component>> cells;
  Ref<Box> curPage;
  Axis axis = Axis::None;
  int onePageSize = 0;
  Scope slide;  // the movement after a drag

 private:
  /// Says that there are entries, but nothing that could show them.
  void warnOfNoCells() const;
  void press(rt::Point at);
  void move(const rt::PointerEvent& event);
  void release();
  /// Held cells are neither pressed nor clicked.
  void holdCells(bool hold);

  double threshold_;
  Value::List listData_;
  int curPageIndex_ = 0, totalPage_ = 0;
  enum class State { Idle, Dragging, Settling } state_ = State::Idle;
  std::optional<rt::Point> pressed_;
  rt::Point offset_;
  Ref<rt::DisplayObject> background_;  // lets the gaps take touches
  Scope stageScope_;
};

class FlingList : public PagedList {
 public:
  FlingList() : PagedList(50) {}
  void initItems() override;
  /// Lays the cells out again with other gaps; a gap that the layout left out stays out.
  void setSpaceXY(double x = 0, double y = 0);

 protected:
  void build(const std::function<Ref<Component>()>& make) override;
  void refreshItems() override;
  int pages(int entries) const override;
  void dragged(rt::Point offset) override;
  void settle(int turn) override;
  void idle() override;

 private:
  Ref<rt::DisplayObject> snapshot(Box& page);
  void place(double along);

  std::vector<Ref<Component>> before_, after_;  // cells of the neighbouring pages
  Ref<Box> prevPage_, nextPage_;
  Ref<rt::DisplayObject> current_, previous_, next_;  // pictures, while it is dragged
};

/// Moves one strip, which always comes to rest where its page asks.
class StripList : public PagedList {
 protected:
  using PagedList::PagedList;
  void dragged(rt::Point offset) override;
  void settle(int turn) override;
  void pageSet() override;
  void idle() override;

 private:
  double rest() const { return -curPageIndex() * onePageSize; }
  std::optional<double> grabbed_;  // where the strip stood when the drag began
};

class DragFlingList : public StripList {
 public:
  DragFlingList() : StripList(rt::kSlip) {}
  static const Properties& properties();
  const Properties& propertyTable() const override { return properties(); }

  void setSpaceXY(double x = 0, double y = 0, double rowHeight = 0);
  int initIndex = 0, onePageCount = 0;

 protected:
  void refreshItems() override;
  int pages(int entries) const override;
  int firstPage() const override { return initIndex; }
};

class NoticeFlingList : public StripList {
 public:
  NoticeFlingList() : StripList(50) {}

 protected:
  void refreshItems() override;
  int pages(int entries) const override { return entries; }
  int firstPage() const override { return -1; }
  int lastPage() const override { return totalPage() - 2; }
};

}  // namespace velora::trelis
