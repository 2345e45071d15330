// Lists as the older screens use them: cells of their own over rows of their own.

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "ui/zk/ListItem.h"
#include "ui/zk/SimpleTileList.h"
#include "ui/zk/TestPack.h"

namespace velora::zk {
namespace {

struct Goods {
  int id;
};

// Counts the cells that were begun and not yet disposed, and remembers the id and the number of
// updates so that tests can tell which row a cell holds and how often it was filled.
struct GoodsItem : ListItem {
  static inline int alive = 0;
  int id = -1, updates = 0;
  void initView() override {
    ++alive;
    createSkin("item_goods");
  }
  void updateView() override {
    id = value().as<Goods>()->id;
    ++updates;
  }
  void dispose() override { --alive; }
};

class ZkListTest : public testing::Test, protected rt::TestRuntime {
 protected:
  ZkListTest() {
    // The counter is static, so what an earlier test left in it would carry over.
    GoodsItem::alive = 0;
    rt::Symbols::shared().add(packOf(areaClip("item_goods", 100, 80, 8)));
    for (int i = 0; i < 20; ++i) goods.push_back({i});
  }
  template <class List>
  Ref<List> list(int width, int height, int sepW = 0, int sepH = 0) {
    auto made = make<List>(sepW, sepH);
    made->setModel(make<DefaultListModel>(owner, goods));
    // The word template is needed because the type of made depends on List.
    made->template setCellRenderer<GoodsItem>();
    made->setSize(width, height);
    runtime.stage().add(made);
    frames(1);
    return made;
  }
  /// The rows in view, "-" for a hidden cell.
  std::string shown(const Ref<AbstractList>& list) {
    // Updates wait for the next frame, so one has to pass before the cells are read.
    frames(1);
    std::string all;
    for (const auto& cell : list->cells()) {
      all += (cell->visible() ? std::to_string(static_cast<GoodsItem&>(*cell).id) : "-") + " ";
    }
    return all;
  }
  std::vector<Goods> goods;
  // Declared after goods and therefore destroyed before it: the models read that vector in place,
  // for as long as owner lasts.
  Scope owner, scope;
};

TEST_F(ZkListTest, TilesShareTheRoomEvenly) {
  const auto tiles = list<SimpleTileList>(500, 300, 2, 2);
  // Four cells of 100 fit across 500 with gaps of 2, and three of 80 fit down 300.
  EXPECT_EQ(tiles->itemCount(), 12);
  std::vector<rt::Point> places;
  for (const auto& cell : tiles->cells()) places.push_back({cell->x(), cell->y()});
  // Each column gets 500 / 4 = 125, and a cell of 100 in the middle of it leaves 12.5 on either
  // side. Rows are not spread: they follow each other at 80 + 2, so row 2 begins at 164.
  EXPECT_EQ(places[0], (rt::Point{12.5, 0}));
  EXPECT_EQ(places[3], (rt::Point{387.5, 0}));
  EXPECT_EQ(places[10], (rt::Point{262.5, 164}));
  // The point lies in column 2, from 250 to 375, and in row 2, from 164 on: 2 * 4 + 2 = 10.
  EXPECT_EQ(tiles->getIndexByPoint({270, 170}), 10);

  // The same the other way round: two rows of 150, three columns.
  const auto columns = make<SimpleTileList>(0, 0);
  columns->setHorizontal(true);
  columns->setCellRenderer<GoodsItem>();
  columns->setModel(make<DefaultListModel>(owner, goods));
  columns->setSize(300, 190);
  EXPECT_EQ(columns->itemCount(), 6);
  // Cells now run down before they run across, so index 3 is the second cell of the second column.
  // The height of 190 gives each of two rows 95, and a cell of 80 leaves 7.5 above it.
  EXPECT_EQ(columns->cells()[3]->x(), 100);
  EXPECT_EQ(columns->cells()[3]->y(), 95 + 7.5);
  EXPECT_EQ(columns->getIndexByPoint({110, 100}), 3);
}

TEST_F(ZkListTest, PagesEndWithHiddenCells) {
  goods.resize(5);
  const auto tiles = list<SimpleTileList>(200, 160);
  EXPECT_EQ(tiles->pageSize(), 4);
  EXPECT_EQ(tiles->pageCount(), 2);
  tiles->setPage(1);
  // The second page begins at row 4, the last of five, and its other three cells have no row.
  EXPECT_EQ(shown(tiles), "4 - - - ");
  EXPECT_EQ(tiles->page(), 1);
  // An index out of range is brought back into it: 99 becomes 4 and -1 becomes 0.
  tiles->setFirstindex(99);
  EXPECT_EQ(tiles->firstindex(), 4);
  tiles->setFirstindex(-1);
  EXPECT_EQ(tiles->firstindex(), 0);

  goods.clear();
  // The model sees the emptied vector itself; the list has to be told to look again.
  tiles->updatePage();
  EXPECT_EQ(shown(tiles), "- - - - ");
  EXPECT_EQ(tiles->pageCount(), 0);
  tiles->setFirstindex(3);
  EXPECT_EQ(tiles->firstindex(), 0);
}

TEST_F(ZkListTest, APlainListStopsBehindItsLastRow) {
  const auto column = list<SimpleList>(100, 250, 0, 5);  // three rows of 80 with 5 between them
  // No gap is needed behind the last row: 3 * 80 + 2 * 5 = 250 fills the height exactly.
  EXPECT_EQ(column->itemCount(), 3);
  EXPECT_EQ(column->cells()[2]->y(), 170);
  EXPECT_EQ(column->getSize(), (rt::Rect{0, 0, 100, 20 * 85 - 5}));
  // An index equal to the number of rows is accepted and shows nothing, while 21, one further, is
  // ignored and leaves the list at 2.
  column->setFirstindex(20);
  EXPECT_EQ(shown(column), "- - - ");
  column->setFirstindex(2);
  column->setFirstindex(21);
  EXPECT_EQ(shown(column), "2 3 4 ");
}

TEST_F(ZkListTest, AStepOfOneLineKeepsRowsInTheirCells) {
  const auto tiles = list<SimpleTileList>(200, 160);
  const auto before = tiles->cells();
  tiles->setFirstindex(2);
  EXPECT_EQ(shown(tiles), "2 3 4 5 ");
  // The second line of cells moves up to become the first, still holding rows 2 and 3. The two
  // cells that went out of view are used again for rows 4 and 5.
  EXPECT_EQ(tiles->cells()[0], before[2]);
  EXPECT_EQ(tiles->cells()[1], before[3]);
  EXPECT_EQ(tiles->cells()[0]->y(), 0);
  tiles->setFirstindex(0);
  EXPECT_EQ(shown(tiles), "0 1 2 3 ");
  EXPECT_EQ(tiles->cells(), before);
  // From 0 to 4 is a whole page with no row in common, so the cells stay where they are and are
  // filled anew.
  tiles->setFirstindex(4);
  EXPECT_EQ(shown(tiles), "4 5 6 7 ");
  EXPECT_EQ(tiles->cells(), before);
}

TEST_F(ZkListTest, ATapSelectsTheRow) {
  const auto tiles = list<SimpleTileList>(200, 160);
  tiles->setFirstindex(8);
  frames(1);
  std::string heard;
  // Heard on the stage with the list as its target, so the event bubbles up from the list.
  runtime.stage().on(scope, rt::Event::Change,
                     [&](rt::Event& event) { heard += event.target() == tiles.get() ? "change " : "? "; });
  tiles->on(scope, rt::PointerEvent::Click, [&] { heard += std::to_string(tiles->selectedIndex()) + " "; });
  for (int i = 0; i < 2; ++i) {  // the second tap changes nothing
    runtime.input().press({50, 120});
    runtime.input().release({50, 120});
    frames(2);
    EXPECT_EQ(tiles->selectedData().as<Goods>()->id, 10);
    EXPECT_TRUE(tiles->cells()[2]->selected());
  }
  // Change comes before the click, so a click listener already reads the new index. It is sent for
  // the second tap too, though the row stays the same.
  EXPECT_EQ(heard, "change 10 change 10 ");
  const auto frame = [&](int cell) {
    return static_cast<rt::Clip*>(tiles->cells()[cell]->childAt(0))->currentFrame();
  };
  EXPECT_EQ(frame(2), 6);
  EXPECT_EQ(frame(1), 1);
  // Row 10 is not on the first page, and a cell used again must not keep the mark.
  tiles->setPage(0);
  frames(2);
  for (const auto& cell : tiles->cells()) EXPECT_FALSE(cell->selected());
}

TEST_F(ZkListTest, RowsChangeInPlaceUntilTheirOwnerGoes) {
  goods.resize(2);
  const auto tiles = list<SimpleTileList>(200, 160);
  goods[0].id = 70;
  goods.push_back({71});
  // Without an argument the call leaves the cells alone while the first row is the same, even
  // though an id and the number of rows have changed.
  tiles->updateItem();
  EXPECT_EQ(shown(tiles), "0 1 - - ") << "the first row is the same";
  // With false the cells are filled in any case, and three calls within one frame end in a single
  // update.
  for (int i = 0; i < 3; ++i) tiles->updateItem(false);
  const int updates = static_cast<GoodsItem&>(*tiles->cells()[0]).updates;
  EXPECT_EQ(shown(tiles), "70 1 71 - ");
  EXPECT_EQ(static_cast<GoodsItem&>(*tiles->cells()[0]).updates, updates + 1);

  std::vector<Goods> others{{5}};
  int heights = 0;
  tiles->on(scope, AbstractList::HeightChange, [&] { ++heights; });
  static_cast<DefaultListModel&>(*tiles->model()).setData(owner, others);
  EXPECT_EQ(heights, 1);
  EXPECT_EQ(shown(tiles), "5 - - - ");
  // Once the owner's scope has ended the model has no rows, so the list cannot reach into a vector
  // that is gone.
  owner.end();
  tiles->updateItem(false);
  EXPECT_EQ(shown(tiles), "- - - - ");
}

TEST_F(ZkListTest, CellsAreMadeForTheSizeAndDisposedWithTheList) {
  auto tiles = make<SimpleTileList>(0, 0);
  tiles->setModel(make<DefaultListModel>(owner, goods));
  // Without a cell renderer there is no cell size, and so no pages.
  EXPECT_EQ(tiles->pageCount(), 0);
  tiles->setCellRenderer<GoodsItem>();
  // Setting the renderer makes one cell to learn its size and disposes it again.
  EXPECT_EQ(GoodsItem::alive, 0) << "the one that was measured";
  tiles->setSize(200, 160);
  EXPECT_EQ(GoodsItem::alive, 4);
  const auto first = tiles->cells()[0];
  tiles->setSize(400, 240);
  EXPECT_EQ(GoodsItem::alive, 12);
  // Shrinking disposes the surplus cells and keeps the first one.
  tiles->setSize(100, 80);
  EXPECT_EQ(GoodsItem::alive, 1);
  EXPECT_EQ(tiles->cells()[0], first);
  tiles->dispose();
  // A second call must not dispose the cells again, which would take the counter below zero.
  tiles->dispose();
  EXPECT_EQ(GoodsItem::alive, 0);
  EXPECT_EQ(tiles->count(), 0);
}

TEST_F(ZkListTest, APlainCellIsALineOnAColour) {
  const auto cell = make<BaseItem>();
  runtime.stage().add(cell);
  // None, 0, false and an empty text all hide the cell; other numbers are shown as text.
  for (const auto& [value, text] : std::vector<std::pair<Value, std::string>>{
           {Value(), ""}, {0, ""}, {false, ""}, {"", ""}, {"北京", "北京"}, {7, "7"}, {2.5, "2.5"}}) {
    cell->show(value);
    EXPECT_EQ(cell->visible(), !text.empty()) << text;
    if (!text.empty()) {
      EXPECT_EQ(static_cast<rt::TextField&>(*cell->childAt(cell->count() - 1)).text(), text);
    }
  }
  frames(1);
  EXPECT_EQ(cell->childAt(0)->bounds(), (rt::Rect{0, 0, 200, 20}));
  const auto colour = [&] {
    frames(1);
    const auto canvas = rt::Canvas::inMemory(800, 480);
    runtime.stage().draw(*canvas);
    // Near the right end of the 200 wide cell, clear of a short text. The mask drops the top byte,
    // so that the colour alone is compared.
    return canvas->read()->at(190, 10) & 0xFFFFFF;
  };
  EXPECT_EQ(colour(), 0xD6D3CEu);
  cell->setSelected(true);
  EXPECT_EQ(colour(), 0x36D9CEu);
}

TEST_F(ZkListTest, ASelectionCanBeSetByTheRow) {
  const std::vector<std::string> cities{"北京", "上海", "上海"};
  const auto model = make<DefaultListModel>(owner, cities);
  EXPECT_TRUE(model->selectedData().none());
  model->setSelectedData("上海");
  // Of two equal rows the first is selected.
  EXPECT_EQ(model->selectedIndex, 1);
  // A row that the model does not hold leaves the selection as it was.
  model->setSelectedData("广州");
  EXPECT_EQ(model->selectedData().text(), "上海");
  EXPECT_TRUE(model->getDataByIndex(3).none());
}

}  // namespace
}  // namespace velora::zk
