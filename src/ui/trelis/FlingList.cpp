/*
 * Turns pointer events into page turns and fills the cells with entries. PagedList follows the
 * finger: press() notes where it began, move() starts a drag beyond the threshold and calls
 * dragged(), and release() decides on a turn and calls settle(), after which resetToIdle()
 * restores the resting state. FlingList slides pictures of the pages and refills a fixed set of
 * cells, whereas StripList moves curPage itself. What pages() divides by, the cells or
 * onePageCount, must be set before the data, as setListData() works out the number of pages.
 */
#include "ui/trelis/FlingList.h"

#include "base/Log.h"
#include "runtime/display/Picture.h"
#include "runtime/display/Shape.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/TweenProxy.h"
#include "ui/trelis/ViewStack.h"
#include "ui/trelis/Wheel.h"

namespace velora::trelis {

const Properties& PagedList::properties() {
  const auto number = [](std::string_view name, int PagedList::*member) {
    return Property{
        name, [member](Component& c, const Value& v) { static_cast<PagedList&>(c).*member = v.integer(); },
        Property::Kind::Number};
  };
  static const Properties table(
      &Box::properties(), {number("repeatX", &PagedList::repeatX), number("repeatY", &PagedList::repeatY),
                           number("spaceX", &PagedList::spaceX), number("spaceY", &PagedList::spaceY),
                           property("onePageSize", &PagedList::setOnePageSize),
                           property("direction", &PagedList::setDirection).oneOf({"horizon", "vertical"})});
  return table;
}

void PagedList::createChildren() {
  auto area = make<rt::Shape>();
  // One unit large, so that changeSize() can use the list's size as its scale.
  area->rect({0, 0, 1, 1}, {.fill = 0, .fillAlpha = 0});
  background_ = area;
  add(area);
  curPage = make<Box>();
  on(scope, rt::PointerEvent::Press, [this](rt::PointerEvent& event) { press(event.stage); });
  on(scope, rt::PointerEvent::Move, [this](rt::PointerEvent& event) { move(event); });
  on(scope, rt::PointerEvent::RollOver, [this](rt::PointerEvent& event) { move(event); });
  onWheel(scope, *this, [this](int notches) {
    if (state_ == State::Idle) setCurPageIndex(curPageIndex_ + notches);
  });
}

void PagedList::setDirection(const std::string& axisName) {
  std::string lower;
  for (char c : axisName) lower += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
  axis = lower == "horizon" ? Axis::Horizontal : lower == "vertical" ? Axis::Vertical : Axis::None;
}

void PagedList::changeSize() {
  setScrollRect(rt::Rect{0, 0, explicitWidth(), explicitHeight()});
  background_->setScaleX(explicitWidth());
  background_->setScaleY(explicitHeight());
  Box::changeSize();
}

void PagedList::initItems() {
  cells = numbered<Component>(*this, "item");
  for (const auto& cell : cells) curPage->add(cell);
  add(curPage);
  itemsChanged();
}

void PagedList::build(const std::function<Ref<Component>()>& make) {
  for (const auto& cell : cells) cell->remove();
  for (int row = 0; row < repeatY; ++row) {
    for (int column = 0; column < repeatX; ++column) {
      const Ref<Component> cell = make();
      // Numbered row by row, in the order of the entries: with repeatX 3, column 2 of row 1 is
      // item5.
      cell->setName("item" + std::to_string(column + row * repeatX));
      cell->setPosition(column * (spaceX + cell->width()), row * (spaceY + cell->height()));
      add(cell);
    }
  }
  initItems();
}

void PagedList::fill(Component& cell, int entry) const {
  const bool there = entry >= 0 && entry < static_cast<int>(listData_.size()) && !listData_[entry].none();
  cell.setVisible(there);
  if (!there) return;
  showEntry(cell, listData_[entry]);
  if (renderHandler) renderHandler(cell, entry);
}

Component* PagedList::getOneComponent(int index) const {
  return index >= 0 && index < static_cast<int>(cells.size()) ? cells[index].get() : nullptr;
}

void PagedList::setListData(const Value::List& data) {
  listData_ = data;
  totalPage_ = pages(static_cast<int>(data.size()));
  // Called even for the same index: it brings the page into the new range and has the cells filled
  // again.
  setCurPageIndex(curPageIndex_);
}

void PagedList::setDataSource(const Value& data) {
  keepData(data);
  setListData(data.list() ? *data.list() : Value::List{});
}

void PagedList::setCurPageIndex(int index) {
  const int before = curPageIndex_;
  // The lower bound is applied last and so wins. An empty FlingList has lastPage() -1 and
  // firstPage() 0, which gives 0.
  curPageIndex_ = std::max(firstPage(), std::min(index, lastPage()));
  if (curPageIndex_ != before) send(rt::Event(rt::Event::Change.name));
  // Runs without a change of page too; a strip that springs back relies on it to slide home.
  pageSet();
  itemsChanged();
}

void PagedList::onStage() {
  stage()->pointer.listen(stageScope_, [this](const rt::PointerEvent& event) {
    // A finger that has begun here is followed wherever it goes.
    if (pressed_) move(event);
    if (event.type() == rt::PointerEvent::Release.name) release();
  });
}

void PagedList::warnOfNoCells() const {
  if (cells.empty() && !listData_.empty())
    trace("list \"", name(), "\" has no cells: neither its layout nor setRenderClass() brings any");
}

void PagedList::offStage() {
  stageScope_.end();  // nobody will tell of the finger's end
  pressed_.reset();
  if (state_ != State::Idle) resetToIdle();
}

void PagedList::press(rt::Point at) {
  if (state_ == State::Dragging) return;
  pressed_ = at;
  offset_ = {};
}

void PagedList::move(const rt::PointerEvent& event) {
  if (!pressed_) {
    if (!event.held || state_ == State::Settling) return;
    press(event.stage);  // the finger came from outside
  }
  // Both points are converted, so the offset and the threshold are in the list's own units,
  // whatever its scale on the stage.
  offset_ = fromStage(event.stage) - fromStage(*pressed_);
  if (state_ != State::Dragging) {
    if (std::hypot(offset_.x, offset_.y) <= threshold_) return;
    if (state_ == State::Settling) resetToIdle();  // a hurried hand doesn't wait for the page
    state_ = State::Dragging;
    // A strip may still be sliding although the state is Idle, because setCurPageIndex() starts a
    // slide without changing the state.
    slide.end();
    holdCells(true);
  }
  dragged(offset_);
}

void PagedList::release() {
  pressed_.reset();
  if (state_ != State::Dragging) return;
  state_ = State::Settling;
  holdCells(false);
  const double along = axis == Axis::Vertical ? offset_.y : offset_.x;
  int turn = 0;
  // The whole distance counts, but only its part along the axis gives the direction. With
  // onePageSize 300 the limit is 75: a drag of -70 springs back, one of -100 turns to the next
  // page.
  if (std::hypot(offset_.x, offset_.y) >= onePageSize * 0.25) {
    if (along < 0 && curPageIndex_ < lastPage()) turn = 1;
    if (along > 0 && curPageIndex_ > firstPage()) turn = -1;
  }
  settle(turn);
}

void PagedList::holdCells(bool hold) {
  // Letting go doesn't open a list that is disabled or whose children were shut off otherwise.
  setChildrenTakePointer(!hold && mouseChildren() && !disabled());
}

void PagedList::resetToIdle() {
  slide.end();
  state_ = State::Idle;
  holdCells(false);
  // FlingList makes the page transparent during a drag.
  curPage->setAlpha(1);
  idle();
}

// ---- FlingList

void FlingList::initItems() {
  PagedList::initItems();
  before_ = numbered<Component>(*this, "item_prev");
  after_ = numbered<Component>(*this, "item_next");
  prevPage_ = make<Box>();
  nextPage_ = make<Box>();
  // The boxes of the neighbouring pages are never added to the list; they serve only as models for
  // snapshot().
  for (const auto& cell : before_) prevPage_->add(cell);
  for (const auto& cell : after_) nextPage_->add(cell);
}

void FlingList::build(const std::function<Ref<Component>()>& make) {
  for (const auto* page : {&before_, &after_}) {
    for (const auto& cell : *page) cell->remove();
  }
  // The side cells must exist before PagedList::build(), which ends in initItems(), where they are
  // collected by name.
  for (const char* name : {"item_prev", "item_next"}) {
    for (int i = 0; i < repeatX * repeatY; ++i) {
      const Ref<Component> cell = make();
      cell->setName(name + std::to_string(i));
      cell->setPosition(i % repeatX * (spaceX + cell->width()), i / repeatX * (spaceY + cell->height()));
      addAt(cell, 0);
    }
  }
  PagedList::build(make);
}

void FlingList::setSpaceXY(double x, double y) {
  const double gapX = spaceX != 0 ? x : 0, gapY = spaceY != 0 ? y : 0;
  for (const auto* page : {&cells, &before_, &after_}) {
    for (int k = 0; k < static_cast<int>(page->size()) && repeatX > 0; ++k) {
      Component& cell = *(*page)[k];
      cell.setPosition(k % repeatX * (gapX + cell.width()), k / repeatX * (gapY + cell.height()));
    }
  }
}

int FlingList::pages(int entries) const {
  const int size = std::max<int>(1, static_cast<int>(cells.size()));
  // Rounds up: 7 entries in 3 cells make (7 + 2) / 3 = 3 pages, and no entries make 0.
  return (entries + size - 1) / size;
}

void FlingList::refreshItems() {
  // On page 1 with 3 cells, before_ gets entries 0 to 2, cells 3 to 5 and after_ 6 to 8. Indexes
  // outside the data, such as -3 on page 0, make fill() hide the cell.
  const int size = static_cast<int>(cells.size()), start = curPageIndex() * size;
  for (int k = 0; k < size; ++k) {
    if (k < static_cast<int>(before_.size())) fill(*before_[k], start + k - size);
    fill(*cells[k], start + k);
    if (k < static_cast<int>(after_.size())) fill(*after_[k], start + k + size);
  }
}

Ref<rt::DisplayObject> FlingList::snapshot(Box& page) {
  page.validate();
  // Drawn at the scale at which the list appears on the screen, so that the picture is as sharp as
  // the cells it replaces.
  auto picture = rt::PictureData::create(explicitWidth() + 4, explicitHeight() + 4, 0,
                                         rootMatrix().scaleX() * App::stage().density());
  picture->draw(page);
  auto shown = make<rt::Picture>(picture);
  shown->setTakesPointer(false);  // the cells take taps while it still slides to its place
  add(shown);
  return shown;
}

void FlingList::place(double along) {
  const auto put = [&](const Ref<rt::DisplayObject>& picture, double at) {
    if (picture) axis == Axis::Vertical ? picture->setY(at) : picture->setX(at);
  };
  // The pictures stay one page apart: with pages of 300 and a drag of -100 they stand at -100, 200
  // and -400.
  put(current_, along);
  put(next_, onePageSize + along);
  put(previous_, along - onePageSize);
}

void FlingList::dragged(rt::Point offset) {
  double along = axis == Axis::Horizontal ? offset.x : axis == Axis::Vertical ? offset.y : 0;
  const bool atEnd = along > 0 ? curPageIndex() == 0 : curPageIndex() >= totalPage() - 1;
  // With no page on that side a horizontal drag follows at a third: 90 units move the picture by
  // 30.
  if (axis == Axis::Horizontal && atEnd) along /= 3;
  if (!current_) {
    current_ = snapshot(*curPage);
    // Transparent rather than invisible, so that the cells can be tapped as soon as release()
    // frees them, while the pictures still slide.
    curPage->setAlpha(0);
  }
  // A neighbour is pictured when the finger first moves towards it, and the picture is kept if the
  // finger turns back.
  if (along < 0 && !next_ && nextPage_) next_ = snapshot(*nextPage_);
  if (along > 0 && !previous_ && prevPage_) previous_ = snapshot(*prevPage_);
  place(along);
}

void FlingList::settle(int turn) {
  const rt::Property& way = axis == Axis::Vertical ? rt::prop::y : rt::prop::x;
  const auto go = [&](const Ref<rt::DisplayObject>& picture, double to, bool fades,
                      std::function<void()> end = {}) {
    if (!picture) return;
    std::vector<rt::TweenTarget> targets{{way, to}};
    if (fades) targets.push_back({rt::prop::alpha, 0});
    App::tween().to(slide, picture, 0.5, std::move(targets), TweenProxy::BACK_EASENONE, std::move(end));
  };
  const auto done = [this] { resetToIdle(); };
  if (turn != 0) {
    go(turn > 0 ? next_ : previous_, 0, false);
    // The current picture carries the end of the slide because dragged() has made it in every
    // drag, while a neighbour's may be missing.
    go(current_, -turn * onePageSize, true, done);
    // The index changes at once, not after the slide. The transparent cells take the new page's
    // entries, so a tap during the slide reaches the new page, while the pictures keep showing the
    // old state.
    setCurPageIndex(curPageIndex() + turn);
  } else {
    go(next_, onePageSize, true);
    go(previous_, -onePageSize, true);
    go(current_, 0, false, done);
  }
}

void FlingList::idle() {
  for (auto* picture : {&current_, &previous_, &next_}) {
    if (*picture) (*picture)->remove();
    *picture = nullptr;
  }
  // Filled directly rather than through itemsChanged, since a new drag that interrupts the slide
  // takes its snapshot of curPage right after this.
  refreshItems();
}

// ---- The lists that move one strip

void StripList::dragged(rt::Point offset) {
  // Taken at the first move only; later offsets count from the same start. It may lie between two
  // pages if the drag caught a sliding strip.
  if (!grabbed_) grabbed_ = curPage->x();
  if (axis == Axis::Horizontal) curPage->setX(*grabbed_ + offset.x);
}

void StripList::settle(int turn) {
  // Must come before setCurPageIndex(), as pageSet() does nothing while the strip is held. With
  // turn 0 the call still slides the strip back.
  grabbed_.reset();
  setCurPageIndex(curPageIndex() + turn);
}

void StripList::pageSet() {
  if (grabbed_) return;  // the finger's end will settle it
  slide.end();
  // Off the stage the strip goes to its place without a slide.
  if (!stage()) return curPage->setX(rest());
  App::tween().to(slide, curPage, 0.2, {{rt::prop::x, rest()}}, TweenProxy::BACK_EASENONE,
                  [this] { resetToIdle(); });
}

void StripList::idle() {
  grabbed_.reset();
  // Sets the exact place, also when a slide was cut short.
  curPage->setX(rest());
  refreshItems();
}

const Properties& DragFlingList::properties() {
  const auto number = [](std::string_view name, int DragFlingList::*member) {
    return Property{
        name,
        [member](Component& c, const Value& v) { static_cast<DragFlingList&>(c).*member = v.integer(); },
        Property::Kind::Number};
  };
  static const Properties table(
      &PagedList::properties(),
      {number("initIndex", &DragFlingList::initIndex), number("onePageCount", &DragFlingList::onePageCount)});
  return table;
}

void DragFlingList::setSpaceXY(double x, double y, double rowHeight) {
  const double gapX = spaceX != 0 ? x : 0, gapY = spaceY != 0 ? y : 0;
  for (int k = 0; k < static_cast<int>(cells.size()) && repeatX > 0; ++k) {
    // Rows are spaced by the given height, not by each cell's own, so cells of different heights
    // still line up.
    cells[k]->setPosition(k % repeatX * (gapX + cells[k]->width()), k / repeatX * (gapY + rowHeight));
  }
}

int DragFlingList::pages(int entries) const {
  const int size = std::max(1, onePageCount);
  return (entries + size - 1) / size;
}

void DragFlingList::refreshItems() {
  for (int k = 0; k < static_cast<int>(cells.size()); ++k) {
    // The strip holds a cell for each entry it can show, so the entry doesn't depend on the page.
    fill(*cells[k], k);
    if (auto* mark = cells[k]->child("pic_mark")) mark->setVisible(false);
  }
}

void NoticeFlingList::refreshItems() {
  for (int k = 0; k < static_cast<int>(cells.size()); ++k) {
    fill(*cells[k], k);
    // Page -1 puts card 0 in the middle, so the active card is one after the page index. With 5
    // entries the pages run from -1 to 3, and page 3 makes card 4 active.
    const bool active = k - 1 == curPageIndex();
    cells[k]->setTakesPointer(active);
    cells[k]->setMouseChildren(active);
    if (auto* mark = cells[k]->child("pic_mark")) mark->setVisible(cells[k]->visible() && !active);
  }
}

}  // namespace velora::trelis
