// The small parts of older screens: numbers, bars, tabs, scroll panes and tips.

#include "shell/legacy/LegacyTest.h"
#include "shell/legacy/PopUp.h"
#include "shell/legacy/UIBarview.h"
#include "shell/legacy/UINumber.h"
#include "shell/legacy/UIScrollPane.h"
#include "shell/legacy/UITabGroup.h"
#include "shell/legacy/UITooltip.h"
#include "shell/legacy/mui_ToolTip.h"
#include "ui/zk/ButtonUtil.h"

namespace velora {
namespace {

class WidgetsTest : public LegacyTest {
 protected:
  // Stands at the stage's origin, so the taps below can use the skin's own coordinates.
  Ref<rt::Clip> skin(const std::string& name) {
    const auto made = rt::Clip::create(name);
    runtime.stage().add(made);
    return made;
  }
};

TEST_F(WidgetsTest, NumbersAreMadeOfOverlappingPictures) {
  make<UINumber>("num")->show(1);  // too early, which must not spoil the digits for later

  // Each frame is as wide as its number, so that the places tell which picture stands where.
  std::string digits;
  // Frame n shows one area 10 + n wide: '1' is 11, '0' in frame 10 is 20, '+' is 21, '-' is 22 and
  // '.' is 23.
  for (int frame = 1; frame <= 13; ++frame) {
    digits += std::string(digits.empty() ? "" : ",") + R"({"name":"","area":true,"height":10,"width":)" +
              std::to_string(10 + frame) + R"(,"first":)" + std::to_string(frame) + R"(,"last":)" +
              std::to_string(frame) + "}";
  }
  addSkins(R"({"kind":"clip","name":"num","frames":13,"children":[)" + digits + "]}");
  // Each place is the one before plus the width less 8. For "+1205" that is 21 - 8 = 13, then 13 +
  // 3 = 16, 16 + 4 = 20 and 20 + 12 = 32. Without the sign -3 has a single picture.
  const struct {
    double value;
    bool sign;
    UINumber::Align align;
    std::vector<double> places;
  } cases[] = {
      {1205, true, UINumber::ALIGN_LEFT, {0, 13, 16, 20, 32}},
      {-3, true, UINumber::ALIGN_LEFT, {0, 14}},
      {-3, false, UINumber::ALIGN_LEFT, {0}},
      {2.5, false, UINumber::ALIGN_LEFT, {0, 4, 19}},
      {11, false, UINumber::ALIGN_MID, {13, 16}},
      {11, false, UINumber::ALIGN_RIGHT, {27, 30}},
  };
  for (const auto& one : cases) {
    // The box of 41 counts for the middle and the right only; on the left the row starts at 0.
    const auto number = make<UINumber>("num", -8, one.align, 41);
    number->show(one.value, one.sign);
    std::vector<double> places;
    for (const auto& picture : number->children()) places.push_back(picture->x());
    EXPECT_EQ(places, one.places) << one.value;
  }
}

TEST_F(WidgetsTest, BarsShowTheirPart) {
  addSkins(zk::areaClip("bar", 80, 40));
  // 30 of 40 shows 60 of the 80 in width, and more than the maximum shows all. Upwards a quarter
  // is the lowest 10 of 40, so it starts at 30. A maximum of 0 shows nothing instead of dividing
  // by it.
  const struct {
    UIBarview::Mode mode;
    int current, maximum;
    rt::Rect shown;
  } cases[] = {{UIBarview::Mode_Right, 30, 40, {0, 0, 60, 40}},
               {UIBarview::Mode_Right, 50, 40, {0, 0, 80, 40}},
               {UIBarview::Mode_Up, 1, 4, {0, 30, 80, 10}},
               {UIBarview::Mode_Up, 1, 0, {0, 0, 0, 0}}};
  for (const auto& one : cases) {
    const auto bar = rt::Clip::create("bar");
    UIBarview view(bar, one.mode);
    // Until the first update() the bar is whole.
    EXPECT_EQ(bar->localBounds(), (rt::Rect{0, 0, 80, 40}));
    view.update(one.current, one.maximum);
    EXPECT_EQ(bar->localBounds(), one.shown) << one.current << "/" << one.maximum;
  }
}

TEST_F(WidgetsTest, ATabIsChosenOnce) {
  addSkins(zk::areaClip("tabs", 1, 1, 1, child("a", 0, 0, 50, 20) + child("b", 100, 0, 50, 20)));
  const auto tabs = skin("tabs");
  UITabGroup group;
  std::string heard;
  group.setClickFunc([&](int index) { heard += std::to_string(index); });
  std::vector<Ref<zk::BaseButton>> buttons =
      zk::ButtonUtil::toButtons(false, {tabs->child("a"), tabs->child("b")});
  for (const auto& button : buttons) group.addBtn(button);
  // None of these three may call: the first is the silent way, the second chooses the same again,
  // and the third is out of range with two buttons.
  group.setSel_noCallBack(0);
  group.setSel(0);
  group.setSel(2);
  EXPECT_EQ(heard, "");
  tap({110, 10});
  // The chosen tab takes no taps, so "1" is heard once.
  tap({110, 10});
  EXPECT_EQ(heard, "1");
  EXPECT_TRUE(buttons[1]->selected());
  group.setEnabled(false);
  // The tap still flips the button, and the group has to flip it back though it ignores the
  // choice.
  tap({10, 10});
  EXPECT_EQ(group.curIndex(), 1);
  EXPECT_FALSE(buttons[0]->selected());

  // The first group still listens to these buttons, but it is switched off and calls nothing.
  // setSel(0) and the tap on the chosen tab add a "0" each to the "1" from before.
  UITabGroup asking;
  asking.setAsksAgain();
  asking.setClickFunc([&](int index) { heard += std::to_string(index); });
  for (const auto& button : buttons) asking.addBtn(button);
  asking.setSel(0);
  tap({10, 10});
  EXPECT_EQ(heard, "100");
  EXPECT_TRUE(buttons[0]->selected());
}

TEST_F(WidgetsTest, APaneScrollsWhatDoesNotFit) {
  // The thumb's way goes from 20 - 6 = 14 to 80 - 20 + 6 = 66, which makes the 52 used below. At
  // its top the thumb covers y 14 to 34, where the lambda looks for it.
  addSkins(zk::areaClip("pane", 1, 1, 1,
                        child("rect", 0, 0, 100, 100) + child("btn_up", 110, 0, 20, 20) +
                            child("btn_down", 110, 80, 20, 20) + child("btn_scrollbar", 110, 20, 20, 20)));
  addSkins(zk::areaClip("line", 100, 90));
  const auto screen = skin("pane");
  UIScrollPane pane(*screen, "rect");
  const auto top = rt::Clip::create("line"), middle = rt::Clip::create("line"),
             last = rt::Clip::create("line");
  const auto thumb = [&] { return runtime.stage().hit({120, 30}); };
  pane.content()->addThingMc(top);
  EXPECT_FALSE(thumb() && thumb() != screen.get()) << "it all fits";
  pane.content()->addThingMc(middle);
  pane.content()->addThingMc(last);
  EXPECT_EQ(pane.content()->contentHeight(), 270);

  tap({120, 90});  // 48 down: to the end of the thumb's way, which is 52 - 0 long
  EXPECT_NEAR(pane.content()->y(), -170 * 48.0 / 52, 0.01);
  // Two notches down are 20 more for the thumb, which stops after the 4 that are left. The content
  // then stands at its end, 270 - 100 = 170.
  runtime.input().wheel({50, 50}, -2);
  frames(1);
  EXPECT_EQ(pane.content()->y(), -170);
  // Now 180 high, it can scroll by 80 only. The old offset of 170 lies beyond that, so the pane
  // starts again at the top.
  pane.content()->removeThingMc(middle);
  EXPECT_EQ(last->y(), 90);
  EXPECT_EQ(pane.content()->y(), 0) << "it stood beyond the new end";

  // The press is 6 below the thumb's top at 14. Moving to 46 puts the top at 40, half of the 52,
  // and so the content at half of 80.
  runtime.input().press({120, 20});  // drags the thumb
  runtime.input().move({120, 46});
  frames(1);
  EXPECT_NEAR(pane.content()->y(), -40, 0.01);
  runtime.input().release({120, 46});
  // After the release the pointer no longer moves anything.
  runtime.input().move({120, 20});
  frames(1);
  EXPECT_NEAR(pane.content()->y(), -40, 0.01);
  pane.content()->clearThingMc();
  EXPECT_EQ(pane.content()->y(), 0);
}

TEST_F(WidgetsTest, ATapTipStandsWhereThereIsRoom) {
  // The tip is 100 x 50. It goes below if it can, as in 10 + 20 = 30, and else above, as in 440 -
  // 50 = 390. At x 700 it goes left to 600. Beside the tall target it stands at its right edge,
  // 60, and where no side has room it goes to the corner.
  const struct {
    rt::Rect target;
    rt::Point place;
  } cases[] = {{{10, 10, 50, 20}, {10, 30}},   {{10, 440, 50, 20}, {10, 390}},
               {{700, 10, 50, 20}, {600, 10}}, {{700, 440, 50, 20}, {600, 390}},
               {{10, 400, 50, 35}, {10, 350}}, {{10, 20, 50, 440}, {60, 20}},
               {{20, 20, 700, 440}, {0, 0}}};  // wherever it is, it stays on the stage
  for (const auto& one : cases) {
    EXPECT_EQ(mui_ToolTip::placeNear(one.target, {100, 50}, {800, 480}), one.place) << one.target.x;
  }
}

TEST_F(WidgetsTest, ATapTipStaysUntilTheNextPress) {
  writePack("res/mui/login", zk::areaClip("club_toolTip", 1, 1, 1,
                                          child("bkg", 0, 0, 50, 50) + child("content", 0, 0, 50, 50, true)));
  addSkins(zk::areaClip("part", 50, 50));
  const auto part = skin("part");
  std::string text;
  // The function is asked at each tap, so the later change of `text` counts without binding again.
  mui_ToolTip::bindToolTip(scope, *part, [&] { return text; });
  ASSERT_TRUE(until([&] { return layer->isUILoaded(UIDefines::UIID_TIPS); }));
  const int before = runtime.stage().count();
  tap({10, 10});
  EXPECT_EQ(runtime.stage().count(), before) << "nothing to say";
  text = "钞票";
  tap({10, 10});
  ASSERT_EQ(runtime.stage().count(), before + 1);
  EXPECT_EQ(runtime.stage().childAt(before)->y(), 50);
  tap({300, 300});  // anywhere else
  pass(250);
  // The old tip is still fading. When its end comes, it must not take the new one with it, so one
  // tip is left after a second.
  tap({10, 10});  // while it fades
  pass(1000);
  EXPECT_EQ(runtime.stage().count(), before + 1);
  fire(EventDef::MOUSE_DOWN);
  pass(700);
  EXPECT_EQ(runtime.stage().count(), before);
}

TEST_F(WidgetsTest, ADoubleClickOnWhatOpensAPopUpIsOneTap) {
  addSkins(zk::areaClip("opener", 50, 50) + "," + zk::areaClip("list", 50, 50));
  const auto list = skin("list");
  list->setX(100);
  popUp(scope, zk::ButtonUtil::toButton(skin("opener").get()), *list);
  // Passes each press on as the event that closes pop-ups, so every tap on the opener also tries
  // to close the list.
  runtime.stage().on(scope, rt::PointerEvent::Press, [] { fire(EventDef::MOUSE_DOWN); });
  // The first tap opens, and a second one right after it must not close again. After a pause of
  // 500 ms a tap closes, and its double must not open again.
  for (const auto& [pause, isOpen] : {std::pair{1000, true}, {0, true}, {500, false}, {0, false}}) {
    pass(pause);
    tap({10, 10});
    EXPECT_EQ(list->visible(), isOpen);
  }
}

TEST_F(WidgetsTest, AHoverTipComesAndGoes) {
  addSkins(zk::areaClip("part", 50, 50) + "," + zk::areaClip("wnd_tips3", 10, 10));
  const auto part = skin("part");
  part->setX(750);
  UITooltip tip, other;
  tip.msg = "还需要3个";
  tip.isFollow = false;
  tip.showArea = UITooltip::SHOW_EAST;
  tip.addTip(part);
  other.msg = "另一个";
  // The part has its tip already, so this one does nothing and a single tip is counted below.
  other.addTip(part);
  const int before = runtime.stage().count();
  const auto shown = [&] { return runtime.stage().count() - before; };

  runtime.input().move({760, 10});
  // One frame is less than the wait of 100 ms.
  frames(1);
  runtime.input().move({10, 10});
  pass(300);
  EXPECT_EQ(shown(), 0) << "the pointer only passed by";

  runtime.input().move({760, 10});
  pass(800);
  ASSERT_EQ(shown(), 1);
  // East of a part that ends at 800 there is no room, so the tip is moved back to end at the edge.
  EXPECT_NEAR(onStage(*runtime.stage().childAt(before)).right(), 800, 0.01);
  // 9800 ms after the roll-over the tip is still there: it leaves at 100 + 10000. The next 2000 ms
  // cover that and the 500 ms of fading.
  pass(9000);
  EXPECT_EQ(shown(), 1);
  pass(2000);
  EXPECT_EQ(shown(), 0) << "it goes by itself";

  runtime.input().move({10, 10});
  runtime.input().move({760, 10});
  pass(300);
  // Taken away while it still fades in. It has to fade out all the same and not stay on the stage
  // for good.
  tip.removeTip();
  pass(700);
  EXPECT_EQ(shown(), 0);
}

TEST_F(WidgetsTest, QuickTapsOnWhatHasATipAllCount) {
  addSkins(zk::areaClip("part", 50, 50) + "," + zk::areaClip("wnd_tips3", 10, 10));
  const auto part = skin("part");
  auto row = make<rt::Container>();
  runtime.stage().add(row);
  row->add(part);
  int taps = 0;
  // Counted on the parent, so a tap counts only if it reaches the part, or the row itself, and not
  // the tip that lies in front at the pointer.
  row->on(scope, rt::PointerEvent::Click, [&] { ++taps; });
  UITooltip tip;
  tip.msg = "还需要3个";
  tip.addTip(part);
  const int before = runtime.stage().count();
  runtime.input().move({10, 10});
  pass(300);
  EXPECT_EQ(runtime.stage().count(), before + 1);
  for (int i = 0; i < 3; ++i) tap({10, 10});
  EXPECT_EQ(taps, 3);
  pass(700);
  EXPECT_EQ(runtime.stage().count(), before) << "a press takes it away";
}

}  // namespace
}  // namespace velora
