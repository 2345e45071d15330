// Lists and panels that a finger moves, and their rows.

#include "ui/trelis/FlingList.h"
#include "ui/trelis/Button.h"
#include "ui/trelis/DragBehavior.h"
#include "ui/trelis/FlingPanel.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/Label.h"
#include "ui/trelis/List.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/Screens.h"
#include "ui/trelis/ScrollBar.h"
#include "ui/trelis/TrelisTest.h"
#include "ui/trelis/Value.h"

namespace velora::trelis {
namespace {

/// Cells of 100 units beside each other, which move sideways.
void inOneRow(PagedList& list, int cells, int pageSize, int width) {
  // The repeats come before setRenderClass(), which builds as many cells as they say at that
  // moment. The callers set the data afterwards, when the cells are there to be counted.
  list.repeatX = cells;
  list.repeatY = 1;
  list.setDirection("horizon");
  list.setOnePageSize(pageSize);
  list.setSize(width, 100);
  list.setRenderClass<Cell>();
}

// Three rows of 20 units show five entries, so page 2 has only "d" and "e". The selection is an
// index into the whole data, not into the rows.
TEST_F(TrelisTest, ListsKeepTheirSelectionInRange) {
  auto list = make<List>();
  for (int i = 0; i < 3; ++i) {
    auto cell = make<Box>();
    cell->setName("item" + std::to_string(i));
    cell->setY(i * 20);
    cell->add(block(20, 20));
    list->add(cell);
  }
  list->initItems();
  App::stage().add(list);
  EXPECT_FALSE(list->items()[0]->visible());  // nothing to show yet
  std::vector<int> drawn;
  list->renderHandler = [&](Component&, int index) { drawn.push_back(index); };
  std::vector<int> chosen;
  list->selectHandler = Handler([&](const Value& index) { chosen.push_back(index.integer()); });
  list->setDataSource(Value::List{"a", "b", "c", "d", "e"});
  frames(1);
  // y 50 lies in the third row, which is entry 2.
  click({10, 50});
  list->setPage(2);
  frames(1);
  EXPECT_FALSE(list->items()[2]->visible());
  EXPECT_EQ(drawn, (std::vector<int>{0, 1, 2, 3, 4}));  // no row that there is not
  // The second row of page 2: 3 + 1 = 4, the "e".
  click({10, 30});
  EXPECT_EQ(list->selectedItem().text(), "e");
  // Shorter data pulls the selection from 4 to 1 and the page back to 1; the handler hears of the
  // new index as well.
  list->setArray({"a", "b"});
  EXPECT_EQ(chosen, (std::vector<int>{2, 4, 1}));
  EXPECT_EQ(list->page(), 1);
  list->setArray({});
  EXPECT_EQ(list->selectedIndex(), -1);
}

TEST_F(TrelisTest, FlingListsTurnOnePageOrSpringBack) {
  auto list = make<FlingList>();
  inOneRow(*list, 3, 300, 300);
  Value::List data;
  int clicked = -1;
  for (int i = 0; i < 7; ++i) {
    data.push_back(Value::Record{{"clickHandler", [&clicked, i] { clicked = i; }}});
  }
  list->setDataSource(data);
  App::stage().add(list);
  frames(1);
  // 7 entries in 3 cells: two full pages and one with a single entry.
  EXPECT_EQ(list->totalPage(), 3);
  int changes = 0;
  list->on(scope, rt::Event::Change, [&] { ++changes; });
  drag({250, 50}, {180, 50});  // less than a quarter
  pass(700);
  EXPECT_EQ(list->curPageIndex(), 0);
  EXPECT_EQ(clicked, -1);
  // 100 units are beyond the quarter of 300, which is 75.
  drag({250, 50}, {150, 50});
  pass(700);
  EXPECT_EQ(list->curPageIndex(), 1);
  // The third cell of page 1 holds entry 3 + 2 = 5.
  click({250, 50});
  EXPECT_EQ(clicked, 5);
  for (int i = 0; i < 2; ++i) runtime.input().wheel({50, 50}, -0.5);  // a touchpad tells of half notches
  frames(1);
  EXPECT_EQ(list->curPageIndex(), 2);
  runtime.input().wheel({50, 50}, 1);
  frames(1);
  EXPECT_EQ(list->curPageIndex(), 1);
  drag({50, 50}, {250, 50});
  pass(700);
  drag({50, 50}, {250, 50});  // there is none before the first
  pass(700);
  EXPECT_EQ(list->curPageIndex(), 0);
  // From 0 to 1, to 2 by the wheel, back to 1 and back to 0. Neither the drag that sprang back nor
  // the one at the first page counts.
  EXPECT_EQ(changes, 4);
  // The finger is lifted at y 180, below the list's 100 units, so the release reaches the list
  // through the stage.
  runtime.input().press({250, 50});  // a quick one that ends outside
  runtime.input().move({150, 180});
  runtime.input().release({150, 180});
  frames(2);
  EXPECT_EQ(list->curPageIndex(), 1);
  // The page before is still settling; this drag ends that slide and starts from page 1, which is
  // already the current one.
  drag({250, 50}, {150, 50});  // at once the next
  frames(2);
  EXPECT_EQ(list->curPageIndex(), 2);
  // The cells already hold page 2 under the moving pictures, so the first one answers for entry 6.
  click({50, 50});
  EXPECT_EQ(clicked, 6) << "while the page still slides";
  list->setCurPageIndex(99);
  frames(1);
  EXPECT_EQ(list->curPageIndex(), 2);
  EXPECT_FALSE(list->getOneComponent(1)->visible());
}

// One row shows two records in turn, the second of which names only the button's label. What the
// first one set must go back to the layout's state, handlers included.
TEST_F(TrelisTest, ARowKeepsNothingOfAnotherEntry) {
  auto list = make<List>();
  auto row = make<Box>();
  row->setName("item0");
  auto name = make<Label>(), isNew = make<Label>("new");
  auto button = make<Button>("skin");
  name->setName("name");
  isNew->setName("isNew");
  isNew->setVisible(false);
  button->setName("button");
  row->addElements({block(100, 40), name, isNew, button});
  list->add(row);
  list->initItems();
  App::stage().add(list);
  int visits = 0, deletes = 0;
  list->setArray({Value::Record{{"name", "小雨"},
                                {"isNew", Value::Record{{"visible", true}}},
                                {"clickHandler", [&] { ++visits; }},
                                {"button", Value::Record{{"clickHandler", [&] { ++deletes; }}}}},
                  Value::Record{{"button", Value::Record{{"label", "好"}}}}});
  frames(1);
  EXPECT_EQ(name->text(), "小雨");
  EXPECT_TRUE(isNew->visible());
  click({5, 5});  // the button
  click({90, 30});
  EXPECT_EQ(deletes, 1);
  // A click on the button counts for the row as well: two visits, but one delete.
  EXPECT_EQ(visits, 2);
  list->setPage(2);
  frames(1);
  EXPECT_EQ(name->text(), "");
  EXPECT_FALSE(isNew->visible());
  EXPECT_EQ(button->label(), "好");
  // Neither handler of the first record may answer now, so both counts stay.
  click({5, 5});
  click({90, 30});
  EXPECT_EQ(deletes, 1);
  EXPECT_EQ(visits, 2);
  list->setPage(1);
  frames(1);
  // Back on the first record, its button handler works again.
  click({5, 5});
  EXPECT_EQ(deletes, 2);
}

// The list is taken off the stage in the middle of a drag and misses the release. When it returns,
// it must be at rest on its old page, with cells that can be tapped.
TEST_F(TrelisTest, AListThatLeavesUnderTheFingerBeginsAnew) {
  struct Row : Cell {
    int entry = -1;
  };
  auto list = make<FlingList>();
  list->repeatX = 3;
  list->repeatY = 1;
  list->setDirection("horizon");
  list->setOnePageSize(300);
  list->setSize(300, 100);
  list->setRenderClass<Row>();
  int tapped = -1;
  showRows<Row>(*list, std::vector<int>{5, 6, 7, 8}, [&](Row& row, int entry) {
    row.entry = entry;
    row.setClickHandler([&tapped, entry] { tapped = entry; });
  });
  App::stage().add(list);
  frames(1);
  runtime.input().press({250, 50});
  frames(1);
  runtime.input().move({50, 50});
  frames(1);
  list->remove();
  runtime.input().release({50, 50});
  frames(1);
  App::stage().add(list);
  // The second cell of page 0, which holds the 6; a drag still held would swallow the click.
  click({150, 50});
  pass(700);
  EXPECT_EQ(tapped, 6);
  EXPECT_EQ(list->curPageIndex(), 0);
  list->setCurPageIndex(1);
  frames(1);
  // Page 1 begins with entry 3, the 8, and has nothing for the second cell.
  click({50, 50});
  EXPECT_EQ(tapped, 8);
  EXPECT_FALSE(list->getOneComponent(1)->visible());
}

// A slide takes 200 ms, so 100 ms leave the strip between two places. Whether a new page or a
// finger interrupts it there, it must stop at an exact multiple of 100.
TEST_F(TrelisTest, CardsAlwaysStopAtAPlace) {
  auto list = make<NoticeFlingList>();
  inOneRow(*list, 5, 100, 300);
  list->setDataSource(Value::List(5, Value("x")));
  App::stage().add(list);
  frames(1);
  const auto strip = [&] { return list->getOneComponent(0)->toStage({0, 0}).x; };
  list->setCurPageIndex(1);
  pass(100);
  list->setCurPageIndex(2);  // while it still moves
  pass(400);
  EXPECT_EQ(strip(), -200);
  list->setCurPageIndex(3);
  pass(100);
  // 130 units to the right turn from page 3 to page 2, so the strip rests at -200 wherever the
  // finger caught it.
  drag({50, 50}, {180, 50});
  pass(400);
  EXPECT_EQ(strip(), -200);
}

// The hud's block fills the area beside the list, and the finger is lifted over it at y 300. The
// list must still learn of the release and turn its page.
TEST_F(TrelisTest, AListInAHudHearsTheFingerLiftedBesideIt) {
  struct Bar : Hud {
    Ref<FlingList> list = velora::make<FlingList>();
    void createChildren() override {
      Hud::createChildren();
      add(block(800, 480));
      inOneRow(*list, 1, 100, 100);
      list->setDataSource(Value::List{"a", "b"});
      add(list);
    }
  };
  FlingList& list = *App::hud().setCurHud<Bar>().list;
  frames(1);
  runtime.input().press({90, 50});
  frames(1);
  // 70 units exceed both the threshold of 50 and a quarter of the page, which is 25.
  runtime.input().move({20, 50});
  frames(1);
  runtime.input().release({20, 300});
  pass(700);
  EXPECT_EQ(list.curPageIndex(), 1);
}

TEST_F(TrelisTest, StripsSettleOnTheNextPageWithOneChange) {
  auto list = make<DragFlingList>();
  list->onePageCount = 2;
  inOneRow(*list, 6, 200, 200);
  list->setDataSource(Value::List(6, Value("x")));
  App::stage().add(list);
  frames(1);
  int changes = 0;
  list->on(scope, rt::Event::Change, [&] { ++changes; });
  int taps = 0;
  list->getOneComponent(0)->on(scope, rt::PointerEvent::Click, [&] { ++taps; });
  // Ten units stay within the slip that a tap allows, so the strip doesn't move and the cell is
  // clicked.
  drag({50, 50}, {60, 50});
  EXPECT_EQ(taps, 1) << "a finger slips a little";
  // Six cells, two to a page, make pages 0 to 2. The third drag finds no further page and the
  // strip returns to -400, which is why only two changes are counted.
  for (int page = 1; page <= 3; ++page) {
    drag({150, 50}, {50, 50});
    pass(400);
    EXPECT_EQ(list->curPageIndex(), std::min(page, 2));
    EXPECT_EQ(list->getOneComponent(0)->toStage({0, 0}).x, -200 * std::min(page, 2));
  }
  EXPECT_EQ(changes, 2);
}

TEST_F(TrelisTest, APanelSettlesOnItsSteps) {
  auto panel = make<FlingPanel>();
  panel->setDirection("横");
  panel->setStepH(135);
  panel->setSize(300, 100);
  int taps = 0;
  for (int i = 0; i < 6; ++i) {
    const auto cell = make<Cell>();
    cell->setClickHandler([&taps] { ++taps; });
    panel->addElement(cell, i * 135, 0);
  }
  App::stage().add(panel);
  frames(1);
  drag({200, 50}, {195, 50});
  EXPECT_EQ(panel->scrolled().x, 0);
  EXPECT_EQ(taps, 1);
  // 15 units are a drag but too short for a step: the panel springs back, and the cell under the
  // finger isn't tapped.
  drag({50, 50}, {35, 50});  // ends on the cell where it began
  EXPECT_EQ(panel->scrolled().x, 0);
  // The 40 units downwards have no effect, as the panel moves only sideways.
  drag({250, 50}, {150, 90});
  EXPECT_EQ(panel->scrolled().x, 135);
  EXPECT_EQ(panel->scrolled().y, 0);
  for (int i = 0; i < 4; ++i) drag({280, 50}, {10, 50});
  // The last cell ends at 775, so a panel of 300 stops at 475, although that is no multiple of
  // 135.
  EXPECT_EQ(panel->scrolled().x, 5 * 135 + 100 - 300);  // the end of the content
  EXPECT_EQ(taps, 1);
  // At 475 the point 10 shows content at 485, inside the fourth cell, which covers 405 to 505.
  click({10, 50});
  EXPECT_EQ(taps, 2);
  runtime.input().wheel({50, 50}, 1);
  frames(1);
  // One notch back from the end goes to the nearest step before it, 405.
  EXPECT_EQ(panel->scrolled().x, 3 * 135);
}

// The cell is 100 wide, so the default factor of 0.5 gives a dead zone of 50. A swipe of exactly
// 50 isn't reported, one of 70 is.
TEST_F(TrelisTest, SwipesAreReportedAndTapNothing) {
  auto box = make<Cell>();
  App::stage().add(box);
  DragBehavior_Util swipe(*box, DragBehavior_Util::LEFT);
  int taps = 0, direction = 0;
  bool back = false;
  box->on(scope, rt::PointerEvent::Click, [&] { ++taps; });
  swipe.draged_callback = [&](const auto& report) {
    direction = report.direction;
    return back;
  };
  click({50, 50});
  EXPECT_EQ(taps, 1);
  drag({50, 50}, {90, 50});  // not allowed
  EXPECT_EQ(direction, 0);
  EXPECT_EQ(box->x(), 0);
  drag({90, 50}, {40, 50});  // half its width is not enough yet
  EXPECT_EQ(direction, 0);
  EXPECT_EQ(box->x(), 0);
  drag({90, 50}, {20, 50});
  EXPECT_EQ(direction, DragBehavior_Util::LEFT);
  // The callback answered false, so the object stays where the finger left it; with true it
  // springs back to 0.
  EXPECT_EQ(box->x(), -70);
  back = true;
  box->setX(0);
  drag({90, 50}, {20, 50});
  EXPECT_EQ(box->x(), 0);
  // Still the one click from the start: no swipe has counted as a tap.
  EXPECT_EQ(taps, 1);
}

}  // namespace
}  // namespace velora::trelis
