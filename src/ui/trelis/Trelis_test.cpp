// The component framework as screens use it: deferred layout, fitting, buttons, lists, layers.

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Shape.h"
#include "ui/trelis/Clip.h"
#include "ui/trelis/ComboBox.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/DragBehavior.h"
#include "ui/trelis/DragManager.h"
#include "ui/trelis/FlingList.h"
#include "ui/trelis/FlingPanel.h"
#include "ui/trelis/Folder.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/LangManager.h"
#include "ui/trelis/List.h"
#include "ui/trelis/LoaderProxy.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/MaskedImage.h"
#include "ui/trelis/PageIndicator.h"
#include "ui/trelis/ProgressBar.h"
#include "ui/trelis/Rows.h"
#include "ui/trelis/Selection.h"
#include "ui/trelis/StringUtils.h"
#include "ui/trelis/TextArea.h"
#include "ui/trelis/TipManager.h"
#include "ui/trelis/WindowStack.h"

namespace velora::trelis {
namespace {

// A plain rectangle that gives a component an extent. Boxes in these tests hold one wherever a tap
// has to land or a width has to be measured.
Ref<rt::Shape> block(double width, double height) {
  auto shape = make<rt::Shape>();
  shape->rect({0, 0, width, height}, {});
  return shape;
}

// GoogleTest builds a new fixture for each test, so the stage is back at 800 × 480 and App::init()
// has run again before each body starts. Tests that need another stage fit it themselves.
class TrelisTest : public testing::Test, protected rt::TestRuntime {
 protected:
  TrelisTest() {
    runtime.stage().fit(800, 480);
    App::init();
    skin("skin", 40, 40);  // two frames of 40 × 20
  }
  static void skin(const std::string& name, int width, int height) {
    App::asset().cacheBitmapData(name, rt::PictureData::create(width, height, 0xFF336699, 1));
  }
  void click(rt::Point at) {
    runtime.input().press(at);
    runtime.input().release(at);
    frames(1);
  }
  // Goes through stage coordinates, so the tap lands in the middle of the object even if its
  // parents are moved or scaled.
  void click(const rt::DisplayObject& object) { click(object.toStage(object.localBounds().centre())); }
  // Presses, moves to the midpoint, moves to the end and releases, with a frame after each. From
  // 250 to 180 the pointer is seen at 215 on its way. Four frames pass in all, but an effect that
  // takes longer still needs pass() afterwards.
  void drag(rt::Point from, rt::Point to) {
    runtime.input().press(from);
    frames(1);
    runtime.input().move({(from.x + to.x) / 2, (from.y + to.y) / 2});
    frames(1);
    runtime.input().move(to);
    frames(1);
    runtime.input().release(to);
    frames(1);
  }
  Scope scope;
};

// Setters only note the change; changeSize() waits for the next frame and then runs once for all
// four calls. That is why many tests below run a frame between setting something and looking at
// it.
TEST_F(TrelisTest, ManyChangesLayOutOnce) {
  struct Counting : Component {
    int sized = 0;
    void changeSize() override { ++sized; }
  };
  auto component = make<Counting>();
  for (int i = 0; i < 3; ++i) component->setWidth(100);
  component->setHeight(30);
  EXPECT_EQ(component->sized, 0);
  frames(1);
  EXPECT_EQ(component->sized, 1);
  component->setX(10.5);
  EXPECT_EQ(component->x(), 10.5);
  // Halves go up, not away from zero: 10.5 becomes 11 and -2.5 becomes -2, where std::round would
  // give -3. The place that was set is kept unrounded in x().
  EXPECT_EQ(component->realX(), 11);
  component->setX(-2.5);
  EXPECT_EQ(component->realX(), -2);
}

TEST_F(TrelisTest, PropertiesAreSetByNameAndConverted) {
  auto label = make<Label>();
  EXPECT_TRUE(label->set("text", "你好"));
  EXPECT_TRUE(label->set("color", "0xffc94d"));
  EXPECT_TRUE(label->set("visible", "false"));
  // A name the label does not know is answered with false, so the caller can tell it from a
  // property that was set.
  EXPECT_FALSE(label->set("fullscreen", "true"));
  EXPECT_EQ(label->format().colour, 0xFFC94Du);
  EXPECT_FALSE(label->visible());
  struct Case {
    const char* text;
    double number;
    int integer;
  };
  // integer() cuts towards zero, so -3.9 gives -3 and not -4. A leading 0x is read as hexadecimal:
  // 0x4498 is 17560.
  for (const Case& c :
       {Case{"88.5", 88.5, 88}, {".6", .6, 0}, {"-3.9", -3.9, -3}, {"0x4498", 17560, 17560}}) {
    EXPECT_DOUBLE_EQ(Value(c.text).number(), c.number) << c.text;
    EXPECT_EQ(Value(c.text).integer(), c.integer) << c.text;
  }
  // Letters after the digits spoil the whole number; it does not become 12.
  EXPECT_TRUE(std::isnan(Value("12px").number()));
  label->setDataSource(1200000);  // in full, not as 1.2e+06
  EXPECT_EQ(label->text(), "1200000");
  EXPECT_EQ(Value(100000).text(), "100000");
  EXPECT_EQ(Value(0.25).text(), "0.25");
  // Only as many places are overwritten as the text has parts. "10,5" replaces the first two fours
  // and leaves the last two as defaults.
  EXPECT_EQ((StringUtils::fillArray(std::array<int, 4>{4, 4, 4, 4}, "10,5")),
            (std::array<int, 4>{10, 5, 4, 4}));
}

TEST_F(TrelisTest, TextsAreFoundByCodeAndFilledIn) {
  App::lang().setLang({{"rooms", "{0} Zimmer, {1} frei, {0}"}, {"empty", ""}});
  struct Case {
    const char* code;
    std::vector<Value> parameters;
    const char* text;
  };
  // A code without an entry is its own text, and its placeholders are filled all the same. An
  // entry that is empty counts as none, so "empty" comes back as the code. Each placeholder is
  // filled once: the second {0} of "rooms" stays as it is.
  for (const Case& c : {Case{"确定", {}, "确定"}, Case{"{0} of {1}", {3, 5}, "3 of 5"},
                        Case{"rooms", {4, "eins"}, "4 Zimmer, eins frei, {0}"}, Case{"empty", {}, "empty"}}) {
    EXPECT_EQ(App::lang().getLang(c.code, c.parameters), c.text);
  }
}

TEST_F(TrelisTest, ABoxHandsItsDataToTheChildrenOfThatName) {
  auto box = make<Box>();
  auto name = make<Label>();
  name->setName("name");
  box->add(name);
  // A field goes to the child of that name first, so "name" becomes the label's text. Where no
  // child has the name, "tag" still reaches the box's own member, but "alpha" does not: the box
  // stays at 1 instead of 0.5.
  box->setDataSource(Value::Record{{"name", "小明"}, {"tag", "t"}, {"alpha", 0.5}});
  EXPECT_EQ(name->text(), "小明");
  EXPECT_EQ(box->tag.text(), "t");
  EXPECT_EQ(box->alpha(), 1);
  Value clicked;
  box->add(block(50, 50));
  // A handler that takes a Value is given the box's data source. The test reads the name back out
  // of it, which is how a row can tell what was tapped.
  box->setClickHandler([&](const Value& data) { clicked = data; });
  App::stage().add(box);
  click({10, 10});
  EXPECT_EQ(clicked.record()->at("name").text(), "小明");
}

// One fitting: the size given to the view, how it adapts, the child's letters, and the place and
// scale expected. The child's rectangle is in the view's own units, before the scale.
struct Fit {
  double width, height;
  const char *type, *letters;
  rt::Rect child;  // of 100, 100, 50, 50
  double scale;
};

TEST_F(TrelisTest, AdaptiveViewsFitTheStageEachTimeItChanges) {
  // At 960 × 480 the scale stays 1 and 160 units are spare: R moves by all of them to 260, HM by
  // half to 180, and LR widens 50 to 210. At 1280 × 720 the scale is the smaller of 1.6 and 1.5,
  // which leaves 1280 / 1.5 - 800 = 53.3 spare. The place 126.7 is then expected as 126 and the
  // width 103.3 as 104. Neither the type nor the letters depend on capitals.
  const Fit cases[] = {{800, 480, "scaleThenAdapt", "RB", {100, 100, 50, 50}, 1},
                       {960, 480, "ScaleThenAdapt", "R", {260, 100, 50, 50}, 1},
                       {960, 480, "adapt", "LR", {100, 100, 210, 50}, 1},
                       {960, 480, "adapt", "hm", {180, 100, 50, 50}, 1},
                       {800, 600, "scaleThenAdapt", "TBL", {100, 100, 50, 170}, 1},
                       {1280, 720, "scaleThenAdapt", "HMVM", {126, 100, 50, 50}, 1.5},
                       {1280, 720, "scaleThenAdapt", "LR", {100, 100, 104, 50}, 1.5},
                       {1280, 720, "nothing", "RB", {100, 100, 50, 50}, 1}};
  for (const Fit& c : cases) {
    auto view = make<AdaptBox>();
    // The qualified call gives the view its designed size, from which spare room is reckoned. The
    // view's own setSize() further down is the one that fits.
    view->Box::setSize(800, 480);
    view->setAdaptType(c.type);
    auto child = make<Box>();
    child->setBorder(100, 100, 50, 50);
    child->setPosBehavior(c.letters);
    view->add(child);
    const auto place = [&] { return rt::Rect{child->x(), child->y(), child->width(), child->height()}; };
    view->setSize(c.width, c.height);
    EXPECT_EQ(place(), c.child) << c.letters;
    EXPECT_DOUBLE_EQ(view->scale(), c.scale) << c.letters;
    for (int i = 0; i < 5; ++i) {  // nothing creeps away when the window changes again and again
      // An odd size in between leaves fractions. If each fitting started from the result of the
      // last one instead of the designed places, the roundings would add up over five rounds and
      // the second check would fail.
      view->setSize(1001, 555);
      view->setSize(c.width, c.height);
    }
    EXPECT_EQ(place(), c.child) << c.letters;
  }
}

// A child that is only moved must keep its own measure, while one that is stretched must pass the
// new width to its children. The label is the first kind here and the bar the second.
TEST_F(TrelisTest, WhatOnlyMovesGoesOnMeasuringItself) {
  auto view = make<AdaptBox>();
  view->Box::setSize(800, 480);
  view->setAdaptType("adapt");
  auto price = make<Label>("1");
  price->setPosBehavior("HM");
  auto bar = make<TweenContainer>();  // hands its room on
  bar->setPosBehavior("LR");
  bar->add(block(300, 20));
  auto end = make<Box>();
  end->setX(260);
  end->setPosBehavior("R");
  bar->add(end);
  view->addElements({price, bar});
  view->setSize(1000, 480);
  const double narrow = price->width();
  price->setText("12,800,000");
  // The fitting has moved the label by half of the 200 spare units without fixing its width, so a
  // longer text still widens it.
  EXPECT_GT(price->width(), 5 * narrow);
  EXPECT_EQ(price->x(), 100);
  // The bar is stretched by 200, from 300 to 500, and its child at 260 keeps its distance from the
  // right edge: 260 + 200 = 460. Going back to 800 must undo exactly that.
  EXPECT_EQ(end->x(), 460);
  view->setSize(800, 480);
  EXPECT_EQ(end->x(), 260);
}

TEST_F(TrelisTest, TextsKeepToTheirLabel) {
  const std::string text = "12,800,000 people in the club";
  auto label = make<Label>(text);
  const int all = label->getTextWidth();
  // The text field only holds what was last laid out, so the label is validated by hand instead of
  // waiting for a frame.
  const auto shown = [&] {
    label->validate();
    return label->textField().textWidth();
  };
  label->setWidth(all + 4);
  EXPECT_GE(shown(), all);
  label->setWidth(all - 10);
  EXPECT_LT(shown(), all - 10);  // it ends early
  // Shortening touches only what the text field shows. The label goes on answering with the whole
  // text and its full width, so it can show all of it again when it is widened.
  EXPECT_EQ(label->getTextWidth(), all);
  EXPECT_EQ(label->text(), text);

  auto wrapped = make<Label>();
  wrapped->setWordWrap(true);
  wrapped->setText(text);
  const auto lines = [&] {
    wrapped->validate();
    return wrapped->textField().lineCount();
  };
  EXPECT_EQ(lines(), 1);
  // The text is two and a half times as wide as the label, so it needs at least three lines.
  wrapped->setWidth(all / 2.5);
  EXPECT_GT(lines(), 2);
  EXPECT_EQ(wrapped->textField().lastLine(), lines());
  // Two thirds of the height has room for two lines of three. The rest is left out of the text
  // field, yet getTextHeight() still measures the whole text and so exceeds the label's height.
  wrapped->setHeight(wrapped->getTextHeight() * 2 / 3);
  EXPECT_EQ(lines(), 2);
  EXPECT_GT(wrapped->getTextHeight(), wrapped->height());
  wrapped->setText("12,800");
  EXPECT_EQ(lines(), 1);
}

TEST_F(TrelisTest, AShortTextStandsInTheMiddleOfItsAreaAndALongOneBeginsAtTheTop) {
  auto area = make<TextArea>();
  area->setSize(200, 100);
  area->setSize(12);
  area->setMiddle(true);
  const auto above = [&](const std::string& text) {
    area->setText(text);
    area->validate();
    return area->textField().y();
  };
  // The declarations run in order, so the area holds the text of two lines when the next check
  // measures it.
  const double one = above("是否保存？"), two = above("当前已对装修进行了更改\n是否保存？");
  // Half the height of one line is a quarter of the height of the two lines now shown. Added to
  // the place of the single line it must give the middle of the area, 50 of 100, give or take 3.
  EXPECT_NEAR(one + area->textField().textHeight() / 4, 50, 3);
  EXPECT_GT(one, two);
  EXPECT_GT(two, 0);
  // Nine lines are higher than the area. Centring them would give a negative place and hide the
  // beginning, so the place stops at 0.
  EXPECT_EQ(above("一\n二\n三\n四\n五\n六\n七\n八\n九"), 0);
}

// A button answers to taps a little outside its edges, as long as nothing nearer claims them and
// it can be seen. The tick covers 100 to 120 downwards and its neighbour 122 to 142, which leaves
// a gap of 2 between them.
TEST_F(TrelisTest, WhatCanBeTappedHasRoomForAFinger) {
  auto panel = make<Box>();
  panel->add(block(400, 200));
  int ticks = 0, others = 0, rows = 0;
  panel->setClickHandler([&] { ++rows; });
  auto tick = make<Button>("skin");  // 40 × 20
  tick->setPosition(100, 100);
  tick->setClickHandler([&] { ++ticks; });
  auto other = make<Button>("skin");
  other->setPosition(100, 122);
  other->setClickHandler([&] { ++others; });
  panel->addElements({tick, other});
  App::stage().addAt(panel, 0);
  struct Case {
    rt::Point at;
    int ticks, others;
  };
  // A tap 10 above the tick still counts and one 13 above does not. At 120.4, in the gap, the tick
  // is 0.4 away and the neighbour 1.6, so the nearer one gets it. At 123 the tap is inside the
  // neighbour, which goes before any reach of the tick.
  for (const Case& c : {Case{{120, 90}, 1, 0}, {{120, 87}, 0, 0}, {{120, 120.4}, 1, 0}, {{120, 123}, 0, 1}}) {
    ticks = others = 0;
    click(c.at);
    EXPECT_EQ(ticks, c.ticks) << c.at.y;
    EXPECT_EQ(others, c.others) << c.at.y;
  }
  EXPECT_EQ(rows, 4);  // it hears of the taps on what is in it too
  ticks = others = 0;
  other->setDisabled(true);
  click({120, 123});  // a button that does nothing now is no part of its neighbour
  EXPECT_EQ(ticks, 0);
  EXPECT_EQ(others, 0);
  auto cover = make<Box>();
  // The cover ends at 98, so a tap at 95 lands on it, while the tick from 100 on stays in sight.
  // Scaled by two it reaches down to 196 and hides the tick, which then gets nothing.
  cover->add(block(400, 98));
  App::stage().addAt(cover, 1);
  click({120, 95});  // it shows nothing there, but can be seen beside it
  EXPECT_EQ(ticks, 1);
  cover->setScaleY(2);
  click({120, 95});
  EXPECT_EQ(ticks, 1);
}

TEST_F(TrelisTest, ButtonsFollowTheirStates) {
  auto button = make<Button>("skin", "好");
  App::stage().add(button);
  int clicks = 0;
  button->setClickHandler([&] { ++clicks; });
  click(*button);
  EXPECT_EQ(clicks, 1);
  // Without toggle a selected button swallows the tap, as a chosen tab does. With toggle the same
  // tap switches it off.
  button->setSelected(true);
  click(*button);
  EXPECT_EQ(clicks, 1);  // it is chosen already
  button->setToggle(true);
  bool seen = true;
  // The state changes before the handler runs, so a handler may read selected() and find the new
  // value.
  button->setClickHandler([&] { seen = button->selected(); });
  click(*button);
  EXPECT_FALSE(seen);
  button->setDisabled(true);
  click(*button);
  EXPECT_FALSE(button->selected());
  button->setSize(100, 30);
  frames(1);
  EXPECT_EQ(button->bounds().width, 100);
  // Two frames are cut from the skin and the disabled look is a third, added to the shared clips.
  // Were it added again for each use, the count would grow past 3.
  EXPECT_EQ(App::asset().getClips("skin", 1, 2)->size(), 3u);  // the grey frame is made once for all
}

TEST_F(TrelisTest, NineSlicesKeepTheirCorners) {
  auto source = rt::PictureData::create(12, 12, 0xFF0000FF, 1);
  // Only the corner is red, so its size shows in the result. It must still be 4 × 4 at 40 × 20:
  // (3, 3) is red and (5, 5) is not. Plain stretching would carry the red to about 13 × 6 and
  // cover both points.
  source->fill({0, 0, 4, 4}, 0xFFFF0000);
  const SizeGrid grid{4, 4, 4, 4};
  auto large = BitmapUtils::scale9Bmd(source, grid, 40, 20, "n");
  EXPECT_EQ(large->at(3, 3), 0xFFFF0000);
  EXPECT_EQ(large->at(5, 5), 0xFF0000FF);
  // The same name, grid and size give the same picture again, not an equal copy. If nothing has to
  // be scaled, the source itself is returned, so a caller who draws into the result would change
  // the source.
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 40, 20, "n"), large);
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 12, 12), source);
  // A size of 0 is raised to 1, and a width of 6 is accepted though the two corners together need
  // 8.
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 6, 0)->height(), 1);
  const auto cells = BitmapUtils::createClips(*rt::PictureData::create(100, 90, 0, 1), 1, 4);
  EXPECT_EQ(cells.size(), 4u);
  // 90 / 4 is 22.5; the cells are 22 high.
  EXPECT_EQ(cells[3]->height(), 22);
}

TEST_F(TrelisTest, ClipsPlayToTheirEndAndStop) {
  auto clip = make<Clip>();
  clip->setBitmapData(rt::PictureData::create(5, 15, 0, 1));
  clip->setClipY(3);
  clip->setBitmapData(rt::PictureData::create(5, 15, 0, 1));
  EXPECT_EQ(clip->totalFrame(), 3);
  // A frame outside 0 to 2 leads to the first one, not to the last.
  clip->setFrame(7);
  EXPECT_EQ(clip->frame(), 0);
  int done = 0;
  // With -1 for both ends the clip plays from its first frame to its last. It stays there on frame
  // 2 and tells of its end once, however many frames follow.
  clip->playFromTo(-1, -1, [&] { ++done; });
  frames(10);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(clip->frame(), 2);
  EXPECT_FALSE(clip->isPlaying());

  // Here the clip is told to play before it has a picture. The request is kept until the picture
  // comes, so a caller waiting for the end is not left hanging.
  auto late = make<Clip>("", 1, 3);
  late->playFromTo(-1, -1, [&] { ++done; });
  frames(2);
  late->setBitmapData(rt::PictureData::create(5, 15, 0, 1));
  frames(10);
  EXPECT_EQ(done, 2);
}

TEST_F(TrelisTest, ProgressIsClampedAndDrawn) {
  auto bar = make<ProgressBar>();
  bar->setSize(100, 55);
  bar->bar().setBitmapData(rt::PictureData::create(100, 55));
  int changes = 0;
  bar->on(scope, rt::Event::Change, [&] { ++changes; });
  bar->setValue(1.5);
  EXPECT_EQ(bar->value(), 1);
  bar->setDirection("bt");
  bar->setValue(0.3);
  frames(1);
  // Two values were set and each was a change: 1.5, taken as 1, and then 0.3.
  EXPECT_EQ(changes, 2);
  // From bottom to top, 0.3 of 55 is 16.5 and is drawn 16 high. It begins at 55 - 16 = 39, so that
  // it stands on the lower edge.
  EXPECT_EQ(bar->bar().height(), 16);
  EXPECT_EQ(bar->bar().y(), 39);
}

TEST_F(TrelisTest, AMaskedImageShowsThePicturesMiddleInTheMasksShape) {
  auto image = make<MaskedImage>();
  auto mask = rt::PictureData::create(60, 60, 0x80111111, 1);
  image->setMaskBitmapData(mask);
  frames(1);
  const auto shown = [&] { return image->children()[0].as<rt::Picture>()->data(); };
  EXPECT_EQ(shown()->at(30, 30), 0x80118011);
  image->setBitmapData(rt::PictureData::create(100, 80, 0xFFAABBCC, 1));
  frames(1);
  // The colour comes from the picture and the alpha from the mask: 0xFFAABBCC under 0x80 gives
  // 0x80AABBCC.
  EXPECT_EQ(shown()->at(30, 30), 0x80AABBCC);
  auto striped = rt::PictureData::create(120, 120, 0xFFAABBCC, 1);
  striped->fill({0, 0, 30, 120}, 0xFF112233);
  image->setBitmapData(striped);
  // Whole shrinks the picture to the mask instead of cutting out its middle. 120 becomes 60, so
  // the stripe of 30 is 15 wide: x 10 is in it and x 20 is not.
  image->setWhole(true);
  frames(1);
  EXPECT_EQ(shown()->at(10, 30), 0x80112233);
  EXPECT_EQ(shown()->at(20, 30), 0x80AABBCC);
  image->setWhole(false);
  // A picture of 40 in a mask of 60 covers 10 to 50. At (2, 2) the mask's own colour is seen.
  image->setBitmapData(rt::PictureData::create(40, 40, 0xFF010203, 1));
  frames(1);
  EXPECT_EQ(shown()->at(30, 30), 0x80010203);
  EXPECT_EQ(shown()->at(2, 2), 0x80111111);  // nothing of the larger one is left
}

TEST_F(TrelisTest, ListsKeepTheirSelectionInRange) {
  auto list = make<List>();
  for (int i = 0; i < 3; ++i) {
    auto cell = make<Box>();
    // initItems() finds the rows by the names item0, item1 and so on, so they have to be named and
    // added before it is called.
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
  click({10, 50});
  // Three rows make a page, so the second one shows only d and e. The third row is hidden and
  // renderHandler is not called for an index 5.
  list->setPage(2);
  frames(1);
  EXPECT_FALSE(list->items()[2]->visible());
  EXPECT_EQ(drawn, (std::vector<int>{0, 1, 2, 3, 4}));  // no row that there is not
  // The second row on the second page stands for index 3 + 1 = 4.
  click({10, 30});
  EXPECT_EQ(list->selectedItem().text(), "e");
  // Index 4 and page 2 no longer exist with two entries. The selection moves to the last one, 1,
  // and the handler is told; the page goes back to 1. An empty list has no selection at all, which
  // is -1.
  list->setArray({"a", "b"});
  EXPECT_EQ(chosen, (std::vector<int>{2, 4, 1}));
  EXPECT_EQ(list->page(), 1);
  list->setArray({});
  EXPECT_EQ(list->selectedIndex(), -1);
}

// 100 wide, so three of them side by side fill a page of 300.
struct Cell : Box {
  void createChildren() override { add(block(100, 100)); }
};

TEST_F(TrelisTest, FlingListsTurnOnePageOrSpringBack) {
  auto list = make<FlingList>();
  list->repeatX = 3;
  list->repeatY = 1;
  list->setDirection("horizon");
  list->setOnePageSize(300);
  list->setSize(300, 100);
  list->setRenderClass<Cell>();
  Value::List data;
  int clicked = -1;
  for (int i = 0; i < 7; ++i) {
    data.push_back(Value::Record{{"clickHandler", [&clicked, i] { clicked = i; }}});
  }
  list->setDataSource(data);
  App::stage().add(list);
  frames(1);
  // Seven entries at three a page need three pages, the last with a single entry.
  EXPECT_EQ(list->totalPage(), 3);
  int changes = 0;
  list->on(scope, rt::Event::Change, [&] { ++changes; });
  // A quarter of the page is 75. This drag of 70 springs back, the next one of 100 turns the page,
  // and neither counts as a tap on the cell where it began.
  drag({250, 50}, {180, 50});  // less than a quarter
  pass(700);
  EXPECT_EQ(list->curPageIndex(), 0);
  EXPECT_EQ(clicked, -1);
  drag({250, 50}, {150, 50});
  pass(700);
  EXPECT_EQ(list->curPageIndex(), 1);
  click({250, 50});
  // The tap falls on the third cell of the second page, which shows entry 3 + 2 = 5.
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
  // One for each page turned: forward by the drag and the wheel, back by the wheel and the drag.
  // Neither the drag that sprang back nor the one before the first page is reported.
  EXPECT_EQ(changes, 4);
  list->setCurPageIndex(99);
  frames(1);
  EXPECT_EQ(list->curPageIndex(), 2);
  // 99 is held to the last page. It shows only entry 6, so the second cell has nothing to show and
  // is hidden.
  EXPECT_FALSE(list->getOneComponent(1)->visible());
}

// One row serves both entries in turn. Whatever the first entry set and the second does not
// mention has to return to what it was before any data: text, visibility and handlers.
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
  // The tap on the button was heard by the row as well, so the row counts two and the button one.
  EXPECT_EQ(visits, 2);
  list->setPage(2);
  frames(1);
  EXPECT_EQ(name->text(), "");
  EXPECT_FALSE(isNew->visible());
  EXPECT_EQ(button->label(), "好");
  // The second entry brings no handlers. If those of the first were still in place, these taps
  // would delete or open the wrong entry.
  click({5, 5});
  click({90, 30});
  EXPECT_EQ(deletes, 1);
  EXPECT_EQ(visits, 2);
  list->setPage(1);
  frames(1);
  click({5, 5});
  EXPECT_EQ(deletes, 2);
}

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
  // Cells are used again for other entries, so the handler is set anew each time a row is filled
  // and holds the entry by value.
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
  // The list goes while the finger has moved 200 to the left, far enough to turn the page, and the
  // release never reaches it there. Put back, it must neither finish that drag nor take the next
  // tap for part of it.
  list->remove();
  runtime.input().release({50, 50});
  frames(1);
  App::stage().add(list);
  click({150, 50});
  pass(700);
  // The middle cell of the first page shows 6. On the second page only 8 is left, in the first
  // cell.
  EXPECT_EQ(tapped, 6);
  EXPECT_EQ(list->curPageIndex(), 0);
  list->setCurPageIndex(1);
  frames(1);
  click({50, 50});
  EXPECT_EQ(tapped, 8);
  EXPECT_FALSE(list->getOneComponent(1)->visible());
}

TEST_F(TrelisTest, CardsAlwaysStopAtAPlace) {
  auto list = make<NoticeFlingList>();
  list->repeatX = 5;
  list->repeatY = 1;
  list->setDirection("horizon");
  list->setOnePageSize(100);
  list->setSize(300, 100);
  list->setRenderClass<Cell>();
  list->setDataSource(Value::List(5, Value("x")));
  App::stage().add(list);
  frames(1);
  // Where the first card stands on the stage tells how far the strip has moved; with cards of 100
  // it must come to rest on a multiple of 100.
  const auto strip = [&] { return list->getOneComponent(0)->toStage({0, 0}).x; };
  list->setCurPageIndex(1);
  pass(100);
  list->setCurPageIndex(2);  // while it still moves
  pass(400);
  EXPECT_EQ(strip(), -200);
  list->setCurPageIndex(3);
  pass(100);
  // The finger takes hold while the strip is on its way to card 3, and drags back by 130. It must
  // settle on card 2, at -200, not wherever it was caught.
  drag({50, 50}, {180, 50});
  pass(400);
  EXPECT_EQ(strip(), -200);
}

TEST_F(TrelisTest, AListInAHudHearsTheFingerLiftedBesideIt) {
  struct Bar : Hud {
    Ref<FlingList> list = velora::make<FlingList>();
    void createChildren() override {
      Hud::createChildren();
      // The block fills the whole stage, so the release at 300 lands on the Hud and not on the
      // list, which is only 100 high. The list has to follow the finger beyond its own area to
      // turn the page.
      add(block(800, 480));
      list->repeatX = list->repeatY = 1;
      list->setDirection("horizon");
      list->setOnePageSize(100);
      list->setSize(100, 100);
      list->setRenderClass<Cell>();
      list->setDataSource(Value::List{"a", "b"});
      add(list);
    }
  };
  FlingList& list = *App::hud().setCurHud<Bar>().list;
  frames(1);
  runtime.input().press({90, 50});
  frames(1);
  runtime.input().move({20, 50});
  frames(1);
  runtime.input().release({20, 300});
  pass(700);
  EXPECT_EQ(list.curPageIndex(), 1);
}

TEST_F(TrelisTest, StripsSettleOnTheNextPageWithOneChange) {
  auto list = make<DragFlingList>();
  list->repeatX = 6;
  list->repeatY = 1;
  list->onePageCount = 2;
  list->setDirection("horizon");
  list->setOnePageSize(200);
  list->setSize(200, 100);
  list->setRenderClass<Cell>();
  list->setDataSource(Value::List(6, Value("x")));
  App::stage().add(list);
  frames(1);
  int changes = 0;
  list->on(scope, rt::Event::Change, [&] { ++changes; });
  // Six entries at two a page make pages 0 to 2. The third drag has nowhere to go, so the strip
  // stays at -400 and only two changes are told.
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
  // Five units are still a tap; fifteen are a scroll, even though that drag ends on the cell where
  // it began and springs back to 0.
  drag({200, 50}, {195, 50});
  EXPECT_EQ(panel->scrolled().x, 0);
  EXPECT_EQ(taps, 1);
  drag({50, 50}, {35, 50});  // ends on the cell where it began
  EXPECT_EQ(panel->scrolled().x, 0);
  // 100 is nearer to the step at 135 than to 0. The 40 downwards are ignored, as the panel moves
  // only sideways.
  drag({250, 50}, {150, 90});
  EXPECT_EQ(panel->scrolled().x, 135);
  EXPECT_EQ(panel->scrolled().y, 0);
  for (int i = 0; i < 4; ++i) drag({280, 50}, {10, 50});
  // The last cell ends at 775 and 300 of it are seen, so scrolling stops at 475. That lies between
  // the steps 405 and 540: the end goes before the steps, or the last cell could not be seen
  // whole.
  EXPECT_EQ(panel->scrolled().x, 5 * 135 + 100 - 300);  // the end of the content
  EXPECT_EQ(taps, 1);
  click({10, 50});
  EXPECT_EQ(taps, 2);
  runtime.input().wheel({50, 50}, 1);
  frames(1);
  // One notch back from 475 leads to the next step before it, 405.
  EXPECT_EQ(panel->scrolled().x, 3 * 135);
}

TEST_F(TrelisTest, SwipesAreReportedAndTapsToldApart) {
  auto box = make<Cell>();
  App::stage().add(box);
  DragBehavior_Util swipe(*box, DragBehavior_Util::LEFT);
  int taps = 0, direction = 0;
  bool back = false;
  swipe.pureClickHandler = Handler([&] { ++taps; });
  swipe.draged_callback = [&](const auto& report) {
    direction = report.direction;
    // The answer decides what becomes of the box after a swipe: false leaves it where the finger
    // let go, true sends it back to where it started.
    return back;
  };
  click({50, 50});
  EXPECT_EQ(taps, 1);
  drag({50, 50}, {90, 50});  // not allowed, and near enough for a tap
  EXPECT_EQ(direction, 0);
  EXPECT_EQ(taps, 2);
  EXPECT_EQ(box->x(), 0);
  drag({90, 50}, {40, 50});  // half its width is not enough yet
  EXPECT_EQ(direction, 0);
  EXPECT_EQ(box->x(), 0);
  drag({90, 50}, {20, 50});
  EXPECT_EQ(direction, DragBehavior_Util::LEFT);
  EXPECT_EQ(box->x(), -70);
  back = true;
  // At -70 the box reaches only to 30, so a press at 90 would miss it.
  box->setX(0);
  drag({90, 50}, {20, 50});
  EXPECT_EQ(box->x(), 0);
  EXPECT_EQ(taps, 3);
}

TEST_F(TrelisTest, DroppedThingsReachWhatLiesUnderThem) {
  auto thing = make<Cell>(), target = make<Cell>();
  target->setX(300);
  App::stage().add(target);
  App::stage().add(thing);
  std::string heard;
  thing->on(scope, DragEvent::DRAG_COMPLETE, [&] { heard += "complete"; });
  target->on(scope, DragEvent::DRAG_DROP, [&](DragEvent& event) { heard += event.data.text() + " "; });
  runtime.input().press({10, 10});
  frames(1);
  // The data given here arrives with the drop event. The thing keeps its distance to the pointer:
  // moved from 10 to 330, it ends at x 320.
  App::drag().doDrag(thing, nullptr, "wine");
  runtime.input().move({330, 20});
  runtime.input().release({330, 20});
  frames(1);
  // The thing itself is uppermost under the pointer, yet the drop is told to the target below. It
  // comes before the thing hears that the drag is complete.
  EXPECT_EQ(heard, "wine complete");
  EXPECT_EQ(thing->x(), 320);
}

TEST_F(TrelisTest, GroupsChooseOneAndTellIt) {
  auto tab = make<Tab>();
  tab->setSkin("skin");
  tab->setLabels("一,二,三");
  ASSERT_EQ(tab->items().size(), 3u);
  App::stage().add(tab);
  frames(1);
  EXPECT_EQ(tab->items()[2]->x(), 80);
  std::vector<int> chosen;
  tab->setSelectHandler([&](const Value& index) { chosen.push_back(index.integer()); });
  click(*tab->items()[1]);
  click(*tab->items()[1]);
  // The second tap on the same tab is no new choice and is not reported.
  EXPECT_EQ(chosen, std::vector<int>{1});
  EXPECT_TRUE(tab->items()[1]->selected());
  EXPECT_FALSE(tab->items()[0]->selected());
  // An index beyond the tabs leaves none selected. A radio value that nobody has, further down,
  // leaves the earlier choice alone.
  tab->setSelectedIndex(9);
  EXPECT_EQ(tab->selection(), nullptr);

  auto radios = make<RadioGroup>();
  for (const char* name : {"item0", "item1"}) {
    auto radio = make<RadioButton>("skin");
    radio->setName(name);
    radio->setValue(name[4] == '0' ? "man" : "woman");
    radios->add(radio);
  }
  radios->initItems();
  EXPECT_TRUE(radios->selectedValue().none());
  radios->setSelectedValue("woman");
  EXPECT_EQ(radios->selectedIndex(), 1);
  radios->setSelectedValue("nobody");
  EXPECT_EQ(radios->selectedIndex(), 1);

  auto combo = make<ComboBox>();
  combo->setSkin("skin");
  combo->setSize(100, 20);
  combo->setLabels("a,b");
  App::stage().removeChild(tab);
  App::stage().add(combo);
  frames(1);
  click({50, 10});
  EXPECT_TRUE(combo->isOpen());
  frames(1);
  // The open list begins below the box's 20 units, and 33 further down is its second row. The
  // frame before this lets the list lay itself out.
  click({50, 20 + 33});
  EXPECT_EQ(combo->selectedLabel(), "b");
  EXPECT_FALSE(combo->isOpen());
}

TEST_F(TrelisTest, AFolderGoesWhereItWasSentLast) {
  auto folder = make<Folder>();
  auto open = make<Button>("skin"), close = make<Button>("skin");
  auto inside = make<TweenContainer>();
  inside->add(block(100, 100));
  inside->appear = inside->disappear = {"bottom", "ease_smooth", 0.5};
  // The folder goes by these tags: it shows btn_open while closed, and btn_close with the part
  // tagged opened while open.
  open->tag = "btn_open";
  close->tag = "btn_close";
  inside->tag = "opened";
  folder->addElements({open, close, inside});
  inside->setX(200);
  folder->initItems();
  App::stage().add(folder);
  frames(1);
  EXPECT_EQ(folder->count(), 3);  // nothing flies out as it comes
  EXPECT_FALSE(inside->visible());
  EXPECT_TRUE(open->visible());
  std::vector<bool> told;
  folder->on(scope, rt::Event::Change, [&] { told.push_back(folder->state_open()); });
  // Both buttons stand at the same place, so each tap hits the one now shown. The taps come faster
  // than the effect of 0.5 seconds, and each one turns the folder round at once.
  for (int taps = 0; taps < 3; ++taps) click({5, 5});
  EXPECT_EQ(told, (std::vector<bool>{true, false, true}));
  pass(700);
  EXPECT_TRUE(inside->visible());
  EXPECT_TRUE(close->visible());
  click({5, 5});
  pass(700);
  EXPECT_FALSE(inside->visible());
  EXPECT_EQ(folder->count(), 3);
}

struct TestWindow : NitekoWindow {
  void createChildren() override {
    NitekoWindow::createChildren();
    add(block(800, 480));
    auto button = make<Button>("skin");
    button->setName("btn_close");
    add(button);
    // Called after the button is added, so that the window can find btn_close by its name and
    // close when it is tapped.
    adoptComps();
  }
};

TEST_F(TrelisTest, TheTopWindowIsOnDisplayAndClosingBringsBackTheNext) {
  auto a = make<TestWindow>(), b = make<TestWindow>();
  a->show();
  b->show();
  // Only the top window is on the stage. The one below is kept in the stack and comes back as soon
  // as the top one is closed, without waiting for its effect.
  EXPECT_EQ(a->stage(), nullptr);
  EXPECT_NE(b->stage(), nullptr);
  b->setDisappearEffectDirection("left");
  frames(1);
  click({5, 5});
  EXPECT_NE(a->stage(), nullptr);
  b->close();  // twice does no harm
  pass(800);
  a->close();
  EXPECT_FALSE(App::windowStack().visible());
  EXPECT_EQ(App::windowStack().top(), nullptr);

  std::function<void()> barGone;
  // The stack hands over what to do once the loading bar is gone. Until the test calls it, showing
  // and closing are held back, and top() stays empty.
  App::windowStack().closeLoadingDlg = [&](std::function<void()> then) { barGone = std::move(then); };
  a->show();
  b->show();
  b->close();
  EXPECT_EQ(App::windowStack().top(), nullptr);
  barGone();
  EXPECT_EQ(App::windowStack().top(), a.get());  // all three were carried out, in order
}

/// A screen whose class does its own work only.
template <class Base>
struct OwnScreen : Base {
  void createChildren() override {
    Base::createChildren();
    // The base depends on a template parameter, so its members are only found through this->.
    this->createView({"own",
                      "<Screen><Box name='group'><Button name='btn_tiaoguoyindao' skin='skin'/></Box>"
                      "<Button name='btn_close' skin='skin' x='760' posBehavior='R'/></Screen>",
                      {}});
  }
  void onCompCreated() override { widthThen = this->width(); }
  double widthThen = 0;
};

TEST_F(TrelisTest, AScreensClassNeedNotCallTheFrameworksPart) {
  runtime.stage().fit(1000, 480);
  auto window = make<OwnScreen<NitekoWindow>>();
  // The view is ready at its designed width of 800, before it is fitted to the stage of 1000. It
  // also shows that createChildren() runs after construction, since a call from the base's
  // constructor would not reach this class.
  EXPECT_EQ(window->widthThen, 800);
  window->show();
  frames(1);
  // The button stands at 760 and is held at the right, so it moves by 200 to 960 and covers the
  // tap at 970.
  click({970, 10});  // the closing button, held at the right edge
  EXPECT_EQ(App::windowStack().top(), nullptr);

  auto step = make<OwnScreen<GuideBase>>();
  step->setPos();
  EXPECT_EQ(step->child("btn_close")->x(), 960);
  EXPECT_TRUE(step->btn);
}

struct TestDialog : Dialog {
  void createChildren() override { add(block(400, 300)); }
};

TEST_F(TrelisTest, DialogsStackAndDimAndFitTheStage) {
  runtime.stage().fit(1280, 720);
  auto a = make<TestDialog>(), b = make<TestDialog>();
  a->show();
  b->show();
  b->show();  // comes to the front, once
  // The stage is 853 × 480 units, so that dialogs keep their size.
  EXPECT_EQ(a->scale(), 1);
  EXPECT_NEAR(a->x(), (853.3 - 400) / 2, 1);
  // The dimmed ground beside the dialogs takes the touch, so it does not reach the stage.
  EXPECT_NE(App::stage().hit({5, 5}), &App::stage());
  runtime.stage().fit(600, 720);
  // 720 pixels for 480 units are 1.5 a unit, so 600 pixels are 400 units, half the designed width
  // of 800.
  EXPECT_EQ(a->scale(), 0.5);
  b->close();
  b->close();
  EXPECT_NE(App::stage().hit({5, 5}), &App::stage());
  a->close();
  EXPECT_EQ(App::stage().hit({5, 5}), nullptr);
}

TEST_F(TrelisTest, ADialogStaysWhereItWasPlaced) {
  auto placed = make<TestDialog>(), centred = make<TestDialog>();
  App::dialog().show(placed, 30, 40);
  centred->show();
  EXPECT_EQ(placed->x(), 30);
  runtime.stage().fit(1000, 480);
  EXPECT_EQ(placed->x(), 30);
  // (1000 - 400) / 2 = 300 for the centred one, while the dialog shown with a place of its own
  // keeps it.
  EXPECT_EQ(centred->x(), 300);
}

TEST_F(TrelisTest, ADialogIsCentredByWhatItShowsInTheEnd) {
  auto dialog = make<TestDialog>();
  auto bar = make<ProgressBar>();  // its parts take their sizes from it one after the other
  bar->bar().setBitmapData(rt::PictureData::create(700, 10));
  bar->setSize(200, 10);
  dialog->add(bar);
  dialog->show();
  // (800 - 400) / 2. Measured while the bar's picture was still 700 wide, the dialog would have
  // come out at 50.
  EXPECT_EQ(dialog->x(), 200);
}

TEST_F(TrelisTest, ADialogsTextIsSelectedByDraggingAndLeftByPressingBesideIt) {
  auto dialog = make<TestDialog>();
  auto input = make<TextInput>("欢迎光临");
  input->setSize(300, 40);
  dialog->add(input);
  dialog->show();
  frames(1);
  const rt::Point left = input->toStage({3, 20});
  drag(left, {left.x + 280, left.y});
  runtime.input().move(left);  // no longer held
  frames(1);
  EXPECT_EQ(input->textField().selectedText(), "欢迎光临");
  // 100 further down is still inside the dialog but beside the input, and that is enough to take
  // the focus away.
  click({left.x, left.y + 100});
  EXPECT_EQ(App::stage().focus(), nullptr);
}

TEST_F(TrelisTest, TheClubBehindADialogNeitherMovesNorZooms) {
  int scene = 0;
  App::stage().on(scope, rt::PointerEvent::Press, [&] { ++scene; });
  App::stage().on(scope, rt::PointerEvent::Wheel, [&] { ++scene; });
  App::stage().on(scope, rt::PinchEvent::Pinch, [&] { ++scene; });
  const auto tryAll = [&] {
    click({10, 10});
    runtime.input().wheel({10, 10}, 1);
    runtime.input().setModifiers(true, false, false);
    runtime.input().wheel({10, 10}, 1);
    runtime.input().setModifiers(false, false, false);
    frames(1);
    // Returns the count and sets it back to 0, so each round starts fresh. Without a dialog it is
    // 3, one for each of the tap and the two turns of the wheel.
    return std::exchange(scene, 0);
  };
  auto dialog = make<TestDialog>();
  dialog->show();
  EXPECT_EQ(tryAll(), 0);
  dialog->close();
  EXPECT_EQ(tryAll(), 3);
}

TEST_F(TrelisTest, OneHudShowsAndKeepsItsTouches) {
  struct First : Hud {
    int shown = 0;
    void onShow() override { ++shown; }
    void createChildren() override {
      Hud::createChildren();
      add(block(50, 50));
    }
  };
  struct Second : Hud {};
  int scene = 0;
  App::stage().on(scope, rt::PointerEvent::Press, [&] { ++scene; });
  First& first = App::hud().setCurHud<First>();
  // Asking again for the Hud that is already there makes no second one; it is shown again, so
  // onShow() runs twice on the same object.
  App::hud().setCurHud<First>();
  EXPECT_EQ(first.shown, 2);
  frames(1);
  click({10, 10});
  EXPECT_EQ(scene, 0);
  EXPECT_TRUE(App::hud().hitTestAdv());
  click({100, 100});
  // The Hud keeps the touches on its 50 × 50 block from the scene, and those beside it pass
  // through.
  EXPECT_EQ(scene, 1);
  EXPECT_FALSE(App::hud().hitTestAdv());
  App::hud().setCurHud<Second>();
  EXPECT_EQ(first.stage(), nullptr);
  // The Hud that was replaced leaves the stage but is kept, so the reference taken above stays
  // good.
  EXPECT_EQ(App::hud().getHud<First>(), &first);
}

TEST_F(TrelisTest, EffectsEndInTheStateThatWasAskedForLast) {
  auto box = make<TweenContainer>();
  box->add(block(100, 50));
  box->appear = {"top", "ease_backout", 0.5};
  box->disappear = {"inside", "ease_smooth", 0.5};
  App::stage().add(box);
  const int before = App::stage().count();
  box->setVisible(false);
  EXPECT_EQ(App::stage().count(), before + 1);  // the moving picture
  pass(200);
  // Asked for 200 ms into an effect of 500. The moving picture must go on from the size it has
  // now, neither starting over nor jumping to full size, and it is gone at the end.
  box->setVisible(true);
  const auto moving = [&] { return App::stage().childAt(App::stage().indexOf(box.get()) + 1); };
  EXPECT_GT(moving()->scaleX(), 0.1);  // it turns round where it is
  EXPECT_LT(moving()->scaleX(), 0.9);
  pass(700);
  EXPECT_TRUE(box->visible());
  EXPECT_EQ(App::stage().count(), before);
  int ended = 0;
  box->custom.seconds = 0.2;
  box->playCustomEffect([&] { ++ended; });
  pass(400);
  EXPECT_EQ(ended, 1);
  EXPECT_TRUE(box->visible());
}

TEST_F(TrelisTest, ATipWaitsAndStaysOnTheStage) {
  auto box = make<Cell>();
  box->setPosition(700, 380);
  box->setToolTip("全部");
  App::stage().addAt(box, 0);
  runtime.input().move({790, 470});
  frames(1);
  EXPECT_EQ(App::tip().count(), 0);
  pass(300);
  EXPECT_GT(App::tip().count(), 0);
  // The pointer is 10 from the right edge, so a tip placed beside it would run off the stage of
  // 800 and has to be moved in. One unit is allowed for rounding.
  EXPECT_LE(App::tip().bounds().right(), 801);
  runtime.input().move({10, 10});
  frames(1);
  EXPECT_EQ(App::tip().count(), 0);
  runtime.input().move({790, 470});
  pass(400);
  EXPECT_GT(App::tip().count(), 0);
  box->remove();  // from under the pointer
  frames(2);
  EXPECT_EQ(App::tip().count(), 0);
}

TEST_F(TrelisTest, LoadsAlwaysEndAndAreKept) {
  std::filesystem::create_directories(folder.path());
  std::vector<std::string> ends;
  const auto end = [&](const std::string& name) {
    return [&ends, name](const LoaderProxy::Content& content) {
      // The first alternative stands for a load that failed, so the sign after the name tells how
      // each one ended.
      ends.push_back(name + (content.index() ? "+" : "-"));
    };
  };
  rt::Files& files = runtime.files();
  files.write(scope, rt::Place::Documents, "a.txt_ravelle", rt::bytesOf("text"));
  App::loader().load("a.txt", LoaderProxy::TXT, end("a"));
  App::loader().load("missing.txt", LoaderProxy::TXT, end("m"));
  App::loader().load("a.txt", LoaderProxy::TXT, end("b"));
  bool batch = false;
  App::loader().loadAssets({{"a.txt", LoaderProxy::TXT, 3}, {"none.pack"}}, [&] { batch = true; });
  EXPECT_TRUE(until([&] { return batch; }));
  // The second request for a.txt is answered although the first is still under way. The missing
  // file ends last, after its attempts, and it does end, as does the batch with a file that is not
  // there.
  EXPECT_EQ(ends, (std::vector<std::string>{"a+", "b+", "m-"}));
  std::string log;
  for (const std::string& line : App::log().lines()) {
    // Takes the letter before "oad ", so a capital or small L tells the two kinds of message apart
    // without comparing whole lines.
    if (const auto at = line.find("oad "); at != line.npos && line.find("missing") != line.npos)
      log += line[at - 1];
  }
  EXPECT_EQ(log, "LLl");  // an error for each attempt, then a warning
  bool empty = false;
  App::loader().loadAssets({}, [&] { empty = true; });
  // No frame has run since the call: a batch with nothing in it ends before loadAssets() returns.
  // The kept text below is handed over the same way, inside load().
  EXPECT_TRUE(empty);
  App::loader().load("a.txt", LoaderProxy::TXT, end("c"));
  EXPECT_EQ(ends.back(), "c+");  // at once
}

}  // namespace
}  // namespace velora::trelis
