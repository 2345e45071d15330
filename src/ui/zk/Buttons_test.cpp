// Buttons made of the clips of a screen, pressed the way a person does it.

#include <SDL_keycode.h>
#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "ui/zk/Button.h"
#include "ui/zk/ButtonUtil.h"
#include "ui/zk/TestPack.h"

namespace velora::zk {
namespace {

// Buttons stand 100 units apart at y 40, and at() points 25 units into one, so place 1 is pressed
// at 125, 50. press() and release() each run a frame, so that the button has reacted before the
// next step.
class ZkButtonTest : public testing::Test, protected rt::TestRuntime {
 protected:
  ZkButtonTest() {
    rt::Symbols::shared().add(packOf(areaClip("btn", 50, 20, 8)));
    runtime.setFrameRate(60);
  }
  /// A button in a row of them.
  Ref<BaseButton> button(int place = 0, bool toggle = false) {
    const auto skin = rt::Clip::create("btn");
    skin->setPosition(place * 100, 40);
    runtime.stage().add(skin);
    return ButtonUtil::toButton(skin.get(), toggle);
  }
  static rt::Point at(int place) { return {place * 100.0 + 25, 50}; }
  void press(int place = 0) {
    runtime.input().press(at(place));
    frames(1);
  }
  void release(rt::Point point) {
    runtime.input().release(point);
    frames(1);
  }
  void tap(int place = 0) {
    press(place);
    release(at(place));
  }
  // Runs a frame first, because a changed look is drawn only before the next drawing of the stage.
  // The cast relies on the skin being a clip, as it is for buttons made by button().
  int frameOf(const Ref<BaseButton>& button) {
    frames(1);
    return static_cast<rt::Clip*>(button->skin())->currentFrame();
  }
  // Ends the listeners together with the fixture; they capture local variables of the test by
  // reference.
  Scope scope;
};

// Being busy outranks setEnabled(true): the button shows frame 4 and takes no click until busy is
// over. The second tap then counts as the first click.
TEST_F(ZkButtonTest, AButtonRestsWhileSomethingIsUnderWay) {
  Busy busy;
  const auto one = button();
  int clicks = 0;
  one->on(scope, rt::PointerEvent::Click, [&] { ++clicks; });
  one->greyWhile(busy);
  busy.set(true);
  one->setEnabled(true);  // by who doesn't know
  tap();
  EXPECT_EQ(clicks, 0);
  EXPECT_EQ(frameOf(one), 4);
  busy.set(false);
  tap();
  EXPECT_EQ(clicks, 1);
}

TEST_F(ZkButtonTest, AButtonStandsWhereItsSkinStood) {
  // The screen is the same kind of clip as the skin, so it has a child of its own at index 0. The
  // skin goes to 1 and the container to 2, and the button has to take over 1.
  auto screen = rt::Clip::create("btn");
  auto above = make<rt::Container>();
  auto skin = rt::Clip::create("btn");
  skin->setPosition(120, 40);
  screen->add(skin);
  screen->add(above);
  runtime.stage().add(screen);
  const auto button = ButtonUtil::toButton(skin.get());
  frames(10);
  EXPECT_EQ(screen->indexOf(button.get()), 1);
  EXPECT_EQ(skin->boundsIn(runtime.stage()), (rt::Rect{120, 40, 50, 20}));
  // Ten frames have passed, so frame 1 means that the skin rests there and does not play.
  EXPECT_EQ(skin->currentFrame(), 1);
}

// The skin here belongs to the timeline of its screen. While that plays for 20 frames, it must
// neither take the area back nor add a second one, so the button remains the only child.
TEST_F(ZkButtonTest, AButtonStaysInAScreenThatPlays) {
  auto screen = rt::Clip::create("btn");  // its own area becomes the skin
  runtime.stage().add(screen);
  const Ref<rt::DisplayObject> area(screen->child("area"));
  const auto button = ButtonUtil::toButton(area.get());
  frames(20);
  EXPECT_EQ(area->parent(), button.get());
  EXPECT_EQ(screen->count(), 1);
}

// The frames checked here are 1 at rest, 2 under the pointer, 3 pressed and 4 disabled. A selected
// toggle shows 5, 7 and 8 for rest, pressed and disabled, that is 4 more than the plain look.
TEST_F(ZkButtonTest, TheSkinFollowsThePointerAndTheSelection) {
  const auto plain = button(0), toggle = button(1, true);
  EXPECT_EQ(frameOf(plain), 1);
  runtime.input().move(at(0));
  EXPECT_EQ(frameOf(plain), 2);
  press(0);
  EXPECT_EQ(frameOf(plain), 3);
  release(at(0));
  EXPECT_EQ(frameOf(plain), 2);
  // The press moves the pointer from the first button to the second, so the plain one goes back to
  // 1. The toggle is selected by the press already, hence 7 and not 3.
  press(1);
  EXPECT_EQ(frameOf(plain), 1);
  EXPECT_EQ(frameOf(toggle), 7);
  release({700, 400});
  EXPECT_EQ(frameOf(toggle), 7) << "the pointer has not moved yet";
  runtime.input().move({700, 400});
  EXPECT_EQ(frameOf(toggle), 5);
  toggle->setEnabled(false);
  EXPECT_EQ(frameOf(toggle), 8);
  // A button that is no toggle cannot stay selected: the look falls from 8 to 4 while the button
  // is still disabled.
  toggle->setToggle(false);
  EXPECT_FALSE(toggle->selected());
  EXPECT_EQ(frameOf(toggle), 4);
  toggle->setEnabled(true);
  EXPECT_EQ(frameOf(toggle), 1);
}

TEST_F(ZkButtonTest, AButtonDisabledByItsClickStaysSo) {
  const auto tab = button();
  int clicks = 0;
  tab->on(scope, rt::PointerEvent::Click, [&] {
    ++clicks;
    tab->setEnabled(false);
    // Draws inside the handler, so frame 4 shows at once and not a frame later. Neither the rest
    // of the click nor the pointer leaving may bring back an enabled look afterwards.
    tab->drawNow();
    EXPECT_EQ(static_cast<rt::Clip*>(tab->skin())->currentFrame(), 4);
  });
  tap();
  tap();
  runtime.input().move({700, 400});
  EXPECT_EQ(frameOf(tab), 4);
  EXPECT_EQ(clicks, 1);
}

TEST_F(ZkButtonTest, ALockedLookWaitsForTheKeyToIt) {
  const auto locked = button();
  locked->setMouseStateLocked(true);
  press();
  EXPECT_EQ(frameOf(locked), 1);
  // The lock holds back only the look. The button is still pressed, so unlocking goes from frame 1
  // straight to 3.
  locked->setMouseStateLocked(false);
  EXPECT_EQ(frameOf(locked), 3);
  release(at(0));
  // Enabled again behind the lock, it must not come out looking disabled.
  locked->setMouseStateLocked(true);
  locked->setEnabled(false);
  locked->setEnabled(true);
  locked->setMouseStateLocked(false);
  EXPECT_EQ(frameOf(locked), 1);
}

// Without autoRepeat a long hold counts once. With it the first repeat comes between 380 and 420
// after the press, and the next 350 bring about ten more, one every 35 or so.
TEST_F(ZkButtonTest, AHeldButtonRepeatsUntilItIsLetGo) {
  const auto held = button();
  int pressed = 0;
  held->on(scope, BaseButton::Pressed, [&] { ++pressed; });
  press();
  pass(600);
  release(at(0));
  EXPECT_EQ(pressed, 1) << "not without autoRepeat";

  held->setAutoRepeat(true);
  // Each round ends the repeating in another way, by a release and by taking the button off the
  // stage. The second round also shows that a new press starts again with the long delay.
  for (int round = 0; round < 2; ++round) {
    pressed = 0;
    press();
    pass(380);
    EXPECT_EQ(pressed, 1);
    pass(40);
    EXPECT_EQ(pressed, 2);
    pass(350);
    EXPECT_NEAR(pressed, 12, 1);
    const int before = pressed;
    if (round == 0) release(at(0));
    if (round == 1) held->remove();  // the release will not reach it
    pass(600);
    EXPECT_EQ(pressed, before);
  }
}

TEST_F(ZkButtonTest, TheSpaceBarClicksTheButtonWithTheFocus) {
  const auto focused = button();
  int pressed = 0, clicks = 0;
  focused->on(scope, BaseButton::Pressed, [&] { ++pressed; });
  focused->on(scope, rt::PointerEvent::Click, [&] { ++clicks; });
  focused->setFocus();
  // Only the first of the three counts as a press; the click waits for the key to come up.
  // Afterwards the look is 1 and not 2, as the pointer is not over the button.
  for (int i = 0; i < 3; ++i) runtime.input().keyDown(SDLK_SPACE);  // as a held key repeats
  EXPECT_EQ(frameOf(focused), 3);
  EXPECT_EQ(clicks, 0);
  runtime.input().keyUp(SDLK_SPACE);
  EXPECT_EQ(frameOf(focused), 1);
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(clicks, 1);
  focused->setEnabled(false);
  runtime.input().keyDown(SDLK_SPACE);
  runtime.input().keyUp(SDLK_SPACE);
  EXPECT_EQ(frameOf(focused), 4);
  EXPECT_EQ(clicks, 1);
}

TEST_F(ZkButtonTest, ButtonsOfAGroupExcludeEachOther) {
  // Only the first is made a toggle; the group has to turn the others into toggles. It is also
  // selected before it joins, so the group starts with index 0.
  const auto a = button(0, true), b = button(1), c = button(2);
  a->setSelected(true);
  int changes = 0;
  const auto selection = [&] {
    return std::string() + (a->selected() ? "a" : "") + (b->selected() ? "b" : "") +
           (c->selected() ? "c" : "");
  };
  {
    // The local reference ends with the block, and the buttons keep the group alive. Listening
    // starts after the buttons have joined, so only later presses are counted.
    const auto group = ButtonGroup::groupButtons({a, b, c});
    group->change.listen(scope, [&] { ++changes; });
  }  // it goes on without anybody holding it
  const auto group = a->group();
  EXPECT_EQ(group->selectedButtonIndex(), 0);
  tap(1);
  EXPECT_EQ(selection(), "b");
  EXPECT_EQ(group->selectedButtonIndex(), 1);
  // Pressing the selected button again does not deselect it, but still sends the change, which
  // makes two changes for two taps.
  tap(1);
  EXPECT_EQ(selection(), "b");
  EXPECT_EQ(changes, 2);

  // With three buttons the indices run from 0 to 2, so 3 is the first one out of range.
  group->setSelectedButtonIndex(3);
  EXPECT_EQ(selection(), "b");
  group->setSelectedButtonIndex(2);
  EXPECT_EQ(selection(), "c");
  group->remove(c);
  EXPECT_EQ(selection(), "c") << "it keeps its look";
  EXPECT_EQ(group->selectedButtonIndex(), -1);
  EXPECT_EQ(group->count(), 2);
  tap(0);
  // The removed button no longer belongs to the group, so selecting another leaves it selected.
  EXPECT_EQ(selection(), "ac");

  const auto late = button(3, true);
  late->setSelected(true);
  // The newcomer brings its selection along and deselects the first button. The one left over is
  // outside the group and keeps its own.
  group->append(late);
  EXPECT_EQ(selection(), "c");
  EXPECT_EQ(group->selectedButton(), late);
}

TEST_F(ZkButtonTest, ALabelChangesItsColourWithTheSelection) {
  const auto labelled = make<Button>();
  runtime.stage().add(labelled);
  labelled->setToggle(true);
  labelled->setSize(100, 30);
  labelled->setDefaultStyle();
  labelled->setLabel("OK");
  // The button passes its changes on to the label while it draws, and those are drawn a frame
  // later, so one frame is not enough.
  frames(3);
  const rt::TextField& field = labelled->iconLabel().textField();
  EXPECT_EQ(field.format().colour, 0x274256u);
  EXPECT_EQ(field.format().size, 12);
  EXPECT_NEAR(field.bounds().centre().x, 50, 1);
  labelled->setSelected(true);
  frames(1);
  EXPECT_EQ(field.format().colour, 0x00E1FBu);
}

TEST(ZkIconLabelTest, TextAndIconArePlacedByTheirAlignment) {
  using L = IconLabel;
  // Sizes go in as box, text and icon; the field's rectangle and the icon's corner come out. The
  // field is 4 larger than the text each way, and 2 units separate it from the icon and from the
  // edges. In the middle, 16 + 2 + 44 = 62 leaves 58 of 120, so the icon starts at 29 and the
  // field at 47.
  struct Case {
    const char* what;
    rt::Point box, text, icon;
    L::Align iconAlign, align;
    rt::Rect field;
    rt::Point at;
  };
  const rt::Point none{}, icon{16, 16};
  for (const Case& c : {
           Case{"too long without an icon",
                {100, 30},
                {200, 14},
                none,
                L::LEFT,
                L::CENTER,
                {2, 6, 96, 18},
                {2, 4}},
           Case{"icon before", {120, 30}, {40, 14}, icon, L::LEFT, L::LEFT, {20, 6, 44, 18}, {2, 7}},
           Case{"icon behind", {120, 30}, {40, 14}, icon, L::RIGHT, L::RIGHT, {56, 6, 44, 18}, {102, 7}},
           Case{
               "both in the middle", {120, 30}, {40, 14}, icon, L::LEFT, L::CENTER, {47, 6, 44, 18}, {29, 7}},
           Case{"icon above", {120, 60}, {40, 14}, icon, L::TOP, L::CENTER, {38, 30, 44, 18}, {52, 12}},
           Case{"icon below", {120, 60}, {40, 14}, icon, L::BOTTOM, L::RIGHT, {74, 12, 44, 18}, {102, 32}},
           Case{"icon alone", {120, 30}, none, icon, L::LEFT, L::LEFT, {}, {52, 7}},
       }) {
    const L::Places places = L::place(c.box, c.text, c.icon, c.iconAlign, c.align);
    EXPECT_EQ(places.text, c.field) << c.what;
    // Without an icon its place means nothing and is not compared.
    if (c.icon.x > 0) {
      EXPECT_EQ(places.icon, c.at) << c.what;
    }
  }
}

}  // namespace
}  // namespace velora::zk
