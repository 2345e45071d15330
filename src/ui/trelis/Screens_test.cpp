// Windows, dialogs, HUDs and tips: what lies over what, and who gets the finger.

#include "ui/trelis/Screens.h"
#include "ui/trelis/Button.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/HudManager.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/Label.h"
#include "ui/trelis/ProgressBar.h"
#include "ui/trelis/TipManager.h"
#include "ui/trelis/TrelisTest.h"
#include "ui/trelis/TweenContainer.h"
#include "ui/trelis/WindowStack.h"

namespace velora::trelis {
namespace {

// A window built in code and not from a layout, which is why it calls adoptComps() itself once the
// closing button is there. The button stays at the window's corner, where the tests tap it.
struct TestWindow : NitekoWindow {
  void createChildren() override {
    NitekoWindow::createChildren();
    add(block(800, 480));
    auto button = make<Button>("skin");
    button->setName("btn_close");
    add(button);
    adoptComps();
  }
};

TEST_F(TrelisTest, TheTopWindowIsOnDisplayAndClosingBringsBackTheNext) {
  auto a = make<TestWindow>(), b = make<TestWindow>();
  a->show();
  b->show();
  // Both are on the stack, but only the upper one is on the stage.
  EXPECT_EQ(a->stage(), nullptr);
  EXPECT_NE(b->stage(), nullptr);
  // An effect makes the closing last for a while, so that the second close() below falls into it.
  b->setDisappearEffectDirection("left");
  frames(1);
  // Hits btn_close in the corner of b.
  click({5, 5});
  EXPECT_NE(a->stage(), nullptr);
  b->close();  // twice does no harm
  // Long enough for b to have flown off before a is closed.
  pass(800);
  a->close();
  EXPECT_FALSE(App::windowStack().visible());
  EXPECT_EQ(App::windowStack().top(), nullptr);

  std::function<void()> barGone;
  // The hook keeps the continuation and does not run it, as if a loading bar were still on its way
  // out. Until barGone() is called the stack holds its orders back, so top() stays null.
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
  // The layout is created inside createChildren(), and nothing here calls adoptComps(). The button
  // handlers tested below must therefore be connected by the framework.
  void createChildren() override {
    Base::createChildren();
    this->createView({"own",
                      "<Screen><Box name='group'><Button name='btn_tiaoguoyindao' skin='skin'/></Box>"
                      "<Button name='btn_close' skin='skin' x='760' posBehavior='R'/></Screen>",
                      {}});
  }
  // Notes the width at the moment the children are ready, which has to be the design's 800 even on
  // a wider stage.
  void onCompCreated() override { widthThen = this->width(); }
  double widthThen = 0;
};

TEST_F(TrelisTest, AScreensClassNeedNotCallTheFrameworksPart) {
  // The height fits at scale 1 and leaves 200 units over in width. A button at 760 of 800 is 40
  // from the right edge, so it has to move to 960.
  runtime.stage().fit(1000, 480);
  auto window = make<OwnScreen<NitekoWindow>>();
  EXPECT_EQ(window->widthThen, 800);
  window->show();
  frames(1);
  click({970, 10});  // the closing button, held at the right edge
  EXPECT_EQ(App::windowStack().top(), nullptr);

  auto step = make<OwnScreen<GuideBase>>();
  step->setPos();
  EXPECT_EQ(step->child("btn_close")->x(), 960);
  // The button lies inside "group", where GuideBase looks for it.
  EXPECT_TRUE(step->btn);
}

TEST_F(TrelisTest, AHudFitsTheStageWhateverItsShape) {
  struct TestHud : Hud {};
  const TestHud& hud = App::hud().setCurHud<TestHud>();
  runtime.stage().fit(1000, 480);
  EXPECT_EQ(hud.scale(), 1);
  // A height of 720 counts as 480 units, so the width of 600 is 400 units, and a design 800 wide
  // fits at 400 / 800 = 0.5.
  runtime.stage().fit(600, 720);
  EXPECT_EQ(hud.scale(), 0.5);
}

// A plain block of known size, from which the expected places below are worked out.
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
  EXPECT_NE(App::stage().hit({5, 5}), &App::stage());
  runtime.stage().fit(600, 720);
  // The stage is now 400 units wide, half of the design's 800.
  EXPECT_EQ(a->scale(), 0.5);
  b->close();
  b->close();
  EXPECT_NE(App::stage().hit({5, 5}), &App::stage());
  a->close();
  // With the last dialog closed, nothing is left at this point to take the finger.
  EXPECT_EQ(App::stage().hit({5, 5}), nullptr);
}

TEST_F(TrelisTest, ADialogStaysWhereItWasPlaced) {
  auto placed = make<TestDialog>(), centred = make<TestDialog>();
  // Given a place of its own, this one must not be centred again when the stage changes; the other
  // one must.
  App::dialog().show(placed, 30, 40);
  centred->show();
  EXPECT_EQ(placed->x(), 30);
  runtime.stage().fit(1000, 480);
  EXPECT_EQ(placed->x(), 30);
  // (1000 - 400) / 2.
  EXPECT_EQ(centred->x(), 300);
}

TEST_F(TrelisTest, ADialogIsCentredByWhatItShowsInTheEnd) {
  auto dialog = make<TestDialog>();
  auto bar = make<ProgressBar>();  // its parts take their sizes from it one after the other
  // The picture is 700 wide and the bar only 200. Measured before the bar's layout had settled,
  // the dialog would be taken for 700 wide and stand at 50; the block of 400 gives (800 - 400) / 2
  // = 200.
  bar->bar().setBitmapData(rt::PictureData::create(700, 10));
  bar->setSize(200, 10);
  dialog->add(bar);
  dialog->show();
  EXPECT_EQ(dialog->x(), 200);
}

TEST_F(TrelisTest, ADialogsTextIsSelectedByDraggingAndLeftByPressingBesideIt) {
  auto dialog = make<TestDialog>();
  auto input = make<TextInput>("欢迎光临");
  input->setSize(300, 40);
  dialog->add(input);
  dialog->show();
  frames(1);
  // Close to the left edge and halfway down the field's height of 40, so that the drag starts
  // before the first character.
  const rt::Point left = input->toStage({3, 20});
  drag(left, {left.x + 280, left.y});
  // Moving back without a press must leave the selection as it was.
  runtime.input().move(left);  // no longer held
  frames(1);
  EXPECT_EQ(input->textField().selectedText(), "欢迎光临");
  // 100 lower is outside the field, and a press there takes the focus away.
  click({left.x, left.y + 100});
  EXPECT_EQ(App::stage().focus(), nullptr);
}

TEST_F(TrelisTest, OneHudShowsAndCoversOnlyWhatItDraws) {
  struct First : Hud {
    int shown = 0;
    void onShow() override { ++shown; }
    void createChildren() override {
      Hud::createChildren();
      add(block(50, 50));
    }
  };
  struct Second : Hud {};
  First& first = App::hud().setCurHud<First>();
  // Asking for the HUD that is already current shows it again without making another: the same
  // object counts two calls.
  App::hud().setCurHud<First>();
  EXPECT_EQ(first.shown, 2);
  frames(1);
  click({10, 10});
  EXPECT_TRUE(App::hud().hitTestAdv());
  // Outside the block of 50 × 50 the HUD draws nothing, so the tap is not its own.
  click({100, 100});
  EXPECT_FALSE(App::hud().hitTestAdv());
  App::hud().setCurHud<Second>();
  EXPECT_EQ(first.stage(), nullptr);
  // The first HUD has left the stage but is kept for its next turn.
  EXPECT_EQ(App::hud().getHud<First>(), &first);
}

TEST_F(TrelisTest, EffectsEndInTheStateThatWasAskedForLast) {
  auto box = make<TweenContainer>();
  box->add(block(100, 50));
  box->appear = {"top", "ease_backout", 0.5};
  box->disappear = {"inside", "ease_smooth", 0.5};
  App::stage().add(box);
  // The effect moves a picture of the box and not the box itself; the stage's child count shows
  // when that picture comes and goes.
  const int before = App::stage().count();
  box->setVisible(false);
  EXPECT_EQ(App::stage().count(), before + 1);  // the moving picture
  // 200 of 500 ms, so the box is caught halfway through shrinking.
  pass(200);
  box->setVisible(true);
  // The picture lies directly above its box.
  const auto moving = [&] { return App::stage().childAt(App::stage().indexOf(box.get()) + 1); };
  EXPECT_GT(moving()->scaleX(), 0.1);  // it turns round where it is
  EXPECT_LT(moving()->scaleX(), 0.9);
  // More than the 0.5 s of the effect, after which the picture must be gone again.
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

TEST_F(TrelisTest, WhatSwingsInTakesTapsWhereItWillLie) {
  auto box = make<TweenContainer>();
  auto cell = make<Cell>();
  int taps = 0;
  cell->setClickHandler([&] { ++taps; });
  box->add(block(400, 100));
  box->add(cell);
  box->setPosition(300, 100);
  // Hidden with effects switched off, so that only the later showing is animated.
  box->autoTriggerEffect = false;
  box->setVisible(false);
  box->autoTriggerEffect = true;
  box->appear = {"right", "ease_backout", 0.6};
  App::stage().add(box);
  box->setVisible(true);
  frames(1);
  const auto* picture = App::stage().childAt(App::stage().indexOf(box.get()) + 1);
  // Taps the picture where it is at this moment, still to the right of the box's place.
  click({picture->x() + 10, 150});
  EXPECT_EQ(taps, 0) << "it only flies past";
  click({310, 150});
  EXPECT_EQ(taps, 1) << "a hand that knows the place";
  pass(200);
  // The backout easing overshoots: coming from the right, the picture passes 300 and goes on to
  // the left before it settles.
  ASSERT_LT(picture->x(), 290) << "it swings beyond its place";
  // Counted from the box's final place this is 90 into the cell, however far the picture has
  // swung.
  click({390, 150});
  EXPECT_EQ(taps, 2);
}

TEST_F(TrelisTest, AWindowIsSeenWhenItHasItsPicturesButNotTooLate) {
  auto below = make<TestWindow>(), window = make<TestWindow>();
  below->show();
  // A picture that does not arrive keeps the window waiting.
  window->add(make<Image>("missing.png"));
  window->show();
  EXPECT_EQ(window->alpha(), 0);
  EXPECT_NE(below->stage(), nullptr) << "which can still be seen";
  bool seen = false;
  App::windowStack().whenSeen([&] { seen = true; });
  frames(1);
  EXPECT_FALSE(seen);
  // After this time the window is shown without its picture, and only then does the one below
  // leave the stage.
  pass(500);
  EXPECT_TRUE(seen);
  EXPECT_EQ(window->alpha(), 1);
  EXPECT_EQ(below->stage(), nullptr);
  auto above = make<TestWindow>();
  // Shown and closed before it was ever seen, so the window beneath must not have been hidden for
  // it.
  above->show();
  above->close();
  EXPECT_EQ(window->alpha(), 1) << "nothing else could be seen meanwhile";
}

TEST_F(TrelisTest, ATipWaitsAndStaysOnTheStage) {
  auto box = make<Cell>();
  box->setPosition(700, 380);
  box->setToolTip("全部");
  // Put below the stage's other children, so that the tip can lie over it.
  App::stage().addAt(box, 0);
  runtime.input().move({790, 470});
  frames(1);
  EXPECT_EQ(App::tip().count(), 0);
  pass(300);
  EXPECT_GT(App::tip().count(), 0);
  // The pointer is 10 from the right edge, so the tip has to be pushed back onto the stage, 800
  // wide; 1 is allowed for rounding.
  EXPECT_LE(App::tip().bounds().right(), 801);
  runtime.input().move({10, 10});
  frames(1);
  EXPECT_EQ(App::tip().count(), 0);
  runtime.input().move({790, 470});
  pass(400);
  EXPECT_GT(App::tip().count(), 0);
  box->remove();  // from under the pointer
  frames(2);
  // The pointer has not moved, so the tip must notice by itself that its owner is gone.
  EXPECT_EQ(App::tip().count(), 0);
}

}  // namespace
}  // namespace velora::trelis
