// Components as screens use them: deferred layout, properties, fitting, texts, buttons, pictures and choices.

#include "ui/trelis/Adapt.h"
#include "ui/trelis/Button.h"
#include "ui/trelis/Clip.h"
#include "ui/trelis/ComboBox.h"
#include "ui/trelis/DragManager.h"
#include "ui/trelis/Folder.h"
#include "ui/trelis/Label.h"
#include "ui/trelis/LangManager.h"
#include "ui/trelis/MaskedImage.h"
#include "ui/trelis/ProgressBar.h"
#include "ui/trelis/Selection.h"
#include "ui/trelis/StringUtils.h"
#include "ui/trelis/TextArea.h"
#include "ui/trelis/TrelisTest.h"
#include "ui/trelis/TweenContainer.h"
#include "ui/trelis/Value.h"

namespace velora::trelis {
namespace {

// Layout is counted here: changeSize() is overridden with a counter, which shows how often the
// Later behind it has run.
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
  // The exact place is kept for reading back, while halves are drawn towards the right: 10.5 at
  // 11, and -2.5 at -2, not -3.
  EXPECT_EQ(component->realX(), 11);
  component->setX(-2.5);
  EXPECT_EQ(component->realX(), -2);
}

TEST_F(TrelisTest, PropertiesAreSetByNameAndConverted) {
  auto label = make<Label>();
  EXPECT_TRUE(label->set("text", "你好"));
  EXPECT_TRUE(label->set("color", "0xffc94d"));
  EXPECT_TRUE(label->set("visible", "false"));
  EXPECT_FALSE(label->set("fullscreen", "true"));
  EXPECT_EQ(label->format().colour, 0xFFC94Du);
  EXPECT_FALSE(label->visible());
  struct Case {
    const char* text;
    double number;
    int integer;
  };
  // Fractions are cut towards zero when an integer is asked for, so -3.9 gives -3. Hexadecimal
  // text counts as a number: 0x4498 is 4 · 4096 + 4 · 256 + 9 · 16 + 8 = 17560.
  for (const Case& c :
       {Case{"88.5", 88.5, 88}, {".6", .6, 0}, {"-3.9", -3.9, -3}, {"0x4498", 17560, 17560}}) {
    EXPECT_DOUBLE_EQ(Value(c.text).number(), c.number) << c.text;
    EXPECT_EQ(Value(c.text).integer(), c.integer) << c.text;
  }
  EXPECT_TRUE(std::isnan(Value("12px").number()));
  label->setDataSource(1200000);  // in full, not as 1.2e+06
  EXPECT_EQ(label->text(), "1200000");
  EXPECT_EQ(Value(100000).text(), "100000");
  EXPECT_EQ(Value(0.25).text(), "0.25");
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
  // A code with no entry is its own text, and parameters are filled into it all the same. A
  // placeholder is filled once, so the second {0} of "rooms" stays. An entry with an empty text
  // counts as none, which gives the code back.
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
  // "name" is the name of a child and goes to it. "tag" names no child and sets the box's own
  // property. "alpha" names none either, yet the box must stay fully opaque.
  box->setDataSource(Value::Record{{"name", "小明"}, {"tag", "t"}, {"alpha", 0.5}});
  EXPECT_EQ(name->text(), "小明");
  EXPECT_EQ(box->tag.text(), "t");
  EXPECT_EQ(box->alpha(), 1);
  Value clicked;
  box->add(block(50, 50));
  box->setClickHandler([&](const Value& data) { clicked = data; });
  App::stage().add(box);
  click({10, 10});
  EXPECT_EQ(clicked.record()->at("name").text(), "小明");
}

struct Fit {
  double width, height;
  const char *type, *letters;
  rt::Rect child;  // of 100, 100, 50, 50
  double scale;
};

// The layout is made for 800 × 480, and the letters share out what the stage has beyond that. At
// 960 × 480 there are 160 units to spare: R moves from 100 to 260, LR widens 50 to 210, and HM
// moves by half, to 180. With scaling the smaller factor counts: 1280 × 720 gives min(1.6, 1.5) =
// 1.5, which leaves 1280 / 1.5 = 853.3 of the view's own units, about 53 to spare.
TEST_F(TrelisTest, AdaptiveViewsFitTheStageEachTimeItChanges) {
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
    // The qualified call takes the inherited setSize(), which gives the size that the layout is
    // made for. The plain call below fits the view to a stage.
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
      // 1001 × 555 divides unevenly, so rounding that started from the last place instead of the
      // original one would add up over the five rounds.
      view->setSize(1001, 555);
      view->setSize(c.width, c.height);
    }
    EXPECT_EQ(place(), c.child) << c.letters;
  }
}

TEST_F(TrelisTest, WhatOnlyMovesGoesOnMeasuringItself) {
  auto view = make<AdaptBox>();
  view->Box::setSize(800, 480);
  view->setAdaptType("adapt");
  // The label has no explicit size. Moving it must not give it one, or its width would no longer
  // follow the text that is set later.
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
  EXPECT_GT(price->width(), 5 * narrow);
  EXPECT_EQ(price->x(), 100);
  // The bar is stretched by all 200 units to spare and passes them on, so its child goes from 260
  // to 460.
  EXPECT_EQ(end->x(), 460);
  view->setSize(800, 480);
  EXPECT_EQ(end->x(), 260);
}

TEST_F(TrelisTest, TextsKeepToTheirLabel) {
  const std::string text = "12,800,000 people in the club";
  auto label = make<Label>(text);
  const int all = label->getTextWidth();
  const auto shown = [&] {
    label->validate();
    return label->textField().textWidth();
  };
  label->setWidth(all + 4);
  EXPECT_GE(shown(), all);
  label->setWidth(all - 10);
  EXPECT_LT(shown(), all - 10);  // it ends early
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
  wrapped->setWidth(all / 2.5);
  EXPECT_GT(lines(), 2);
  EXPECT_EQ(wrapped->textField().lastLine(), lines());
  // Two thirds of the height leaves room for two lines out of three. The rest is not shown, though
  // getTextHeight() still counts it.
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
  const double one = above("是否保存？"), two = above("当前已对装修进行了更改\n是否保存？");
  // The field holds the two-line text by now, so a quarter of its height is half of one line. The
  // top of the single line plus that is the middle of the area, 100 / 2.
  EXPECT_NEAR(one + area->textField().textHeight() / 4, 50, 3);
  EXPECT_GT(one, two);
  EXPECT_GT(two, 0);
  // Nine lines are higher than the area. Centring alone would put their top above it, so the place
  // stops at 0.
  EXPECT_EQ(above("一\n二\n三\n四\n五\n六\n七\n八\n九"), 0);
}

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
  // The tick covers y from 100 to 120, the other from 122 to 142. A tap 10 above the tick still
  // reaches it, one 13 above does not. Between the two the nearer wins: 120.4 is 0.4 from the tick
  // and 1.6 from the other. At 123 the other is hit itself, which comes before its neighbour's
  // margin.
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
  cover->add(block(400, 98));
  App::stage().addAt(cover, 1);
  click({120, 95});  // it shows nothing there, but can be seen beside it
  EXPECT_EQ(ticks, 1);
  // At twice the height the cover reaches down to 196 and hides the tick, so the count stays at
  // the 1 from the tap before.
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
  button->setSelected(true);
  click(*button);
  EXPECT_EQ(clicks, 1);  // it is chosen already
  button->setToggle(true);
  bool seen = true;
  // The state changes before the handler is called: the button was selected, and the handler must
  // already see it switched off.
  button->setClickHandler([&] { seen = button->selected(); });
  click(*button);
  EXPECT_FALSE(seen);
  button->setDisabled(true);
  click(*button);
  EXPECT_FALSE(button->selected());
  button->setSize(100, 30);
  frames(1);
  EXPECT_EQ(button->bounds().width, 100);
  EXPECT_EQ(App::asset().getClips("skin", 1, 2)->size(), 3u);  // the grey frame is made once for all
}

TEST_F(TrelisTest, AButtonIsGreyWhileSomethingIsUnderWayWhateverElseIsSaidOfIt) {
  Busy busy, other;
  const auto button = velora::make<Button>("skin");
  App::stage().add(button);
  // Grey means busy or off: neither setDisabled(false) during the work nor the end of the work
  // while it is off makes the button usable.
  const struct {
    bool busy, off, grey;
  } steps[] = {{true, false, true}, {true, true, true}, {false, true, true}, {false, false, false}};
  button->greyWhile(busy);
  for (const auto& step : steps) {
    busy.set(step.busy);
    button->setDisabled(step.off);
    EXPECT_EQ(button->disabled(), step.grey) << step.busy << step.off;
  }
  busy.set(true);
  // The first is still busy, but the button now follows the second instead, which is not.
  button->greyWhile(other);
  EXPECT_FALSE(button->disabled()) << "a cell shows something else now";
}

TEST_F(TrelisTest, NineSlicesKeepTheirCorners) {
  auto source = rt::PictureData::create(12, 12, 0xFF0000FF, 1);
  source->fill({0, 0, 4, 4}, 0xFFFF0000);
  const SizeGrid grid{4, 4, 4, 4};
  auto large = BitmapUtils::scale9Bmd(source, grid, 40, 20, "n");
  // The 4 × 4 corner is copied unscaled, so 3, 3 is still red, while 5, 5 lies in the stretched
  // middle.
  EXPECT_EQ(large->at(3, 3), 0xFFFF0000);
  EXPECT_EQ(large->at(5, 5), 0xFF0000FF);
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 40, 20, "n"), large);
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 12, 12), source);
  EXPECT_EQ(BitmapUtils::scale9Bmd(source, grid, 6, 0)->height(), 1);
  const auto cells = BitmapUtils::createClips(rt::PictureData::create(100, 90, 0, 1), 1, 4);
  EXPECT_EQ(cells.size(), 4u);
  EXPECT_EQ(cells[3]->height(), 22);
}

TEST_F(TrelisTest, ClipsPlayToTheirEndAndStop) {
  auto clip = make<Clip>();
  clip->setBitmapData(rt::PictureData::create(5, 15, 0, 1));
  clip->setClipY(3);
  clip->setBitmapData(rt::PictureData::create(5, 15, 0, 1));
  EXPECT_EQ(clip->totalFrame(), 3);
  clip->setFrame(7);
  EXPECT_EQ(clip->frame(), 0);
  int done = 0;
  // With -1 for both ends the whole clip plays once, from frame 0 to 2, and stays on the last.
  clip->playFromTo(-1, -1, [&] { ++done; });
  frames(10);
  EXPECT_EQ(done, 1);
  EXPECT_EQ(clip->frame(), 2);
  EXPECT_FALSE(clip->isPlaying());

  auto late = make<Clip>("", 1, 3);
  late->playFromTo(-1, -1, [&] { ++done; });
  // There is no picture to play yet. The request has to outlast the wait, so that the handler is
  // still called after one arrives.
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
  EXPECT_EQ(changes, 2);
  // 55 · 0.3 = 16.5 is cut to 16, and as the bar grows from the bottom up it begins at 55 − 16 =
  // 39.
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
  EXPECT_EQ(shown()->at(30, 30), 0x80AABBCC);
  auto striped = rt::PictureData::create(120, 120, 0xFFAABBCC, 1);
  striped->fill({0, 0, 30, 120}, 0xFF112233);
  image->setBitmapData(striped);
  image->setWhole(true);
  frames(1);
  // Shown whole, the 120 units shrink to 60 and the stripe of 30 to 15, so 10 lies in it and 20
  // beside it. Unshrunk, the middle from 30 to 90 would show none of the stripe.
  EXPECT_EQ(shown()->at(10, 30), 0x80112233);
  EXPECT_EQ(shown()->at(20, 30), 0x80AABBCC);
  image->setWhole(false);
  image->setBitmapData(rt::PictureData::create(40, 40, 0xFF010203, 1));
  frames(1);
  // The 40 × 40 picture stands in the middle of 60 × 60, from 10 to 50. So 30, 30 lies in it, and
  // 2, 2 beside it shows the mask's own colour.
  EXPECT_EQ(shown()->at(30, 30), 0x80010203);
  EXPECT_EQ(shown()->at(2, 2), 0x80111111);  // nothing of the larger one is left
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
  App::drag().doDrag(thing, nullptr, "wine");
  runtime.input().move({330, 20});
  runtime.input().release({330, 20});
  frames(1);
  EXPECT_EQ(heard, "wine complete");
  // The thing has moved by 330 − 10, so the point it was taken by is still under the pointer.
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
  EXPECT_EQ(chosen, std::vector<int>{1});
  EXPECT_TRUE(tab->items()[1]->selected());
  EXPECT_FALSE(tab->items()[0]->selected());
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
  // An unknown value leaves the choice as it was, unlike the index without an item above, which
  // cleared it.
  EXPECT_EQ(radios->selectedIndex(), 1);

  auto combo = make<ComboBox>();
  combo->setSkin("skin");
  combo->setSize(100, 20);
  combo->setLabels("a,b");
  App::stage().removeChild(tab);
  App::stage().add(combo);
  pass(300);  // or the tap would still be meant for the tab
  click({50, 10});
  EXPECT_TRUE(combo->isOpen());
  frames(1);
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
  // A tap comes 300 ms after the last, while the movement takes 500, so the folder has to turn
  // round under way. Both buttons lie at 0, 0, so the same point serves for opening and closing.
  for (int taps = 0; taps < 3; ++taps) {
    click({5, 5});
    pass(300);
  }
  EXPECT_EQ(told, (std::vector<bool>{true, false, true}));
  pass(700);
  EXPECT_TRUE(inside->visible());
  EXPECT_TRUE(close->visible());
  click({5, 5});
  pass(700);
  EXPECT_FALSE(inside->visible());
  EXPECT_EQ(folder->count(), 3);
}

}  // namespace
}  // namespace velora::trelis
