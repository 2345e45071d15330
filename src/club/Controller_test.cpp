/*
 * Feeds simulated presses, moves, releases and wheel steps through the runtime to a real
 * Controller and checks what becomes of the map, the signs and the states. The view is judged by
 * the map's position and scale, or by the rectangle that the surroundings cover on the stage.
 * Shake detection is tested apart, as a plain function without a club.
 */
#include "club/Controller.h"

#include "club/ClubTest.h"
#include "club/SignTap.h"
#include "runtime/KeptPicture.h"
#include "runtime/display/Shape.h"

namespace velora {
namespace {

class ControllerTest : public ClubTest {
 protected:
  ControllerTest() { rt::the<rt::KeptPicture>().until.end(); }  // the club can be seen
  // With equal points this is a tap, which the tests below use as such.
  void drag(rt::Point from, rt::Point to) {
    runtime.input().press(from);
    runtime.input().move(to);
    runtime.input().release(to);
    frames(2);
  }
  /// The picture of the surroundings, on the stage.
  rt::Rect scene() const {
    // The offset is in map units and grows with the scale, whereas the map's position is already
    // in stage units.
    const double scale = map->scale();
    return {map->x() + GDef::MAP_OFFSET_X * scale, map->y() + GDef::MAP_OFFSET_Y * scale,
            GDef::BG_WIDTH * scale, GDef::BG_HEIGHT * scale};
  }
  Controller controller{*map};
};

TEST_F(ControllerTest, ADragMovesTheClubAsFarAsTheSceneGoes) {
  const double x = map->x(), y = map->y();
  drag({400, 200}, {430, 190});
  EXPECT_EQ(map->x(), x + 30);
  EXPECT_EQ(map->y(), y - 10);
  // Each drag asks for 700 to the right and 400 down, far more than the scene allows in total, so
  // the view has to stop with the scene's corner at the stage's corner.
  for (int i = 0; i < 5; ++i) drag({50, 50}, {750, 450});
  EXPECT_EQ(scene().x, 0);
  EXPECT_EQ(scene().y, 0);
  for (int i = 0; i < 6; ++i) drag({750, 450}, {50, 50});
  EXPECT_EQ(scene().right(), 800);
  EXPECT_EQ(scene().bottom(), 480);
}

TEST_F(ControllerTest, ASlowFingerMovesTheClubAsFarAsAQuickOne) {
  runtime.stage().fit(1280, 720);
  // One device pixel in stage units, taken after the fit because the density depends on it.
  const double x = map->x(), pixel = 1 / runtime.stage().density();
  for (const int way : {-1, 1}) {
    runtime.input().press({400, 200});
    // Thirty moves of one pixel each must add up to the full distance. Steps that were rounded or
    // dropped one by one would leave the map short. The second pass goes the other way and so ends
    // at the first x again.
    for (int i = 1; i <= 30; ++i) runtime.input().move({400 + way * i * pixel, 200});
    runtime.input().release({400 + way * 30 * pixel, 200});
    frames(1);
    EXPECT_NEAR(map->x(), way < 0 ? x - 30 * pixel : x, 1e-6);
  }
}

TEST_F(ControllerTest, PeopleWalkOnWhileTheClubIsDragged) {
  auto guest = make<TestActor>(0);
  map->addActorExisted(guest, {4, 4}, 0);
  frames(1);
  const int before = guest->time;
  runtime.input().press({400, 200});
  for (int i = 1; i <= 10; ++i) {
    runtime.input().move({400.0 + i, 200});
    pass(100);
    // A move precedes each step of 100 ms, and the guest may lag or lead by one step at most, so
    // dragging can't hold up its time.
    EXPECT_NEAR(guest->time, before + i * 100, 100);
  }
  runtime.input().release({410, 200});
}

TEST_F(ControllerTest, TheMiddleOfTheViewStaysWhenTheWindowChanges) {
  // Asks for the stage size anew at each call, since every fit changes it.
  const auto middle = [this] {
    return map->fromStage({runtime.stage().stageWidth() / 2, runtime.stage().stageHeight() / 2});
  };
  // Measured once, before all resizes, so small errors of the single steps can't pile up unnoticed
  // beyond 2 units.
  const rt::Point before = middle();
  for (const auto& [width, height] : {std::pair{1280, 720}, {2340, 1080}, {480, 800}, {800, 480}}) {
    runtime.stage().fit(width, height);
    EXPECT_NEAR(middle().x, before.x, 2) << width;
    EXPECT_NEAR(middle().y, before.y, 2) << width;
  }
}

TEST_F(ControllerTest, TheWheelZoomsAboutThePointer) {
  const rt::Point pointer{500, 300};
  const rt::Point before = map->fromStage(pointer);
  runtime.input().wheel(pointer, 1);
  frames(1);
  EXPECT_NEAR(map->scale(), 1.1, 1e-9);
  EXPECT_NEAR(map->fromStage(pointer).x, before.x, 1);
  EXPECT_NEAR(map->fromStage(pointer).y, before.y, 1);
  // Together with the first step this asks for 1.1 to the power of 41, about 50 times, so the
  // upper limit must take hold.
  for (int i = 0; i < 40; ++i) runtime.input().wheel(pointer, 1);
  frames(1);
  EXPECT_EQ(map->scale(), GameMap::kLargestScale);
  for (int i = 0; i < 80; ++i) runtime.input().wheel(pointer, -1);
  frames(1);
  // At 0.4 the scene is exactly as wide as the stage, 800, which makes it 2000 wide at scale 1.
  // Any smaller scale would uncover an edge.
  EXPECT_EQ(map->scale(), 0.4);  // the scene still covers the stage
  EXPECT_NEAR(scene().x, 0, 1e-9);
  EXPECT_NEAR(scene().right(), 800, 1e-9);
}

TEST_F(ControllerTest, WhatLiesAboveTheClubKeepsWhatIsDoneThere) {
  const auto block = [](rt::Rect area) {
    auto shape = make<rt::Shape>();
    shape->rect(area, {});
    auto box = make<rt::Container>();
    box->add(shape);
    return box;
  };
  const auto screen = block({100, 100, 200, 200}), button = block({0, 0, 50, 50});
  runtime.stage().add(screen);
  map->layerObj().add(button);
  // The button is a child of the map's layer, so its place on the stage has to be converted into
  // map coordinates.
  const rt::Point corner = map->fromStage({500, 300});
  button->setPosition(corner.x, corner.y);
  int taps = 0, pressed = 0;
  Scope scope;
  button->on(scope, rt::PointerEvent::Click, [&] { ++pressed; });
  rt::the<SignTaps>().listen(scope, [&](SignTap& tap) { tap.offerGround([&] { ++taps; }); });

  const rt::Rect before = scene();
  // A tap on the screen, a drag that starts there and ends on the club, and the wheel with and
  // without a modifier must all leave the view as it was and reach no sign.
  drag({200, 200}, {200, 200});
  drag({200, 200}, {600, 400});
  runtime.input().wheel({200, 200}, 1);
  runtime.input().setModifiers(true, false, false);
  runtime.input().wheel({200, 200}, 1);
  runtime.input().setModifiers(false, false, false);
  frames(1);
  EXPECT_EQ(scene(), before);
  EXPECT_EQ(taps, 0);

  drag({520, 320}, {520, 320});
  EXPECT_EQ(pressed, 1);
  EXPECT_EQ(taps, 0) << "a button on the club keeps its taps";
  // The slip counts as a tap and still moves the view by 5. With the next drag of 20 that makes
  // the 25 expected below, and the last one of -150, which ends over the screen, brings it to
  // -125.
  drag({400, 200}, {405, 205});
  EXPECT_EQ(taps, 1) << "a finger slips a little";
  drag({400, 200}, {420, 200});
  EXPECT_EQ(taps, 1) << "a drag is no tap";
  EXPECT_EQ(scene().x, before.x + 25);
  drag({400, 200}, {250, 200});
  EXPECT_EQ(scene().x, before.x - 125) << "a drag goes on over a screen";
}

TEST_F(ControllerTest, AStateOfItsOwnHearsThePlayerAndTakesOver) {
  struct State : BaseControllerState {
    void onSwitchIn(ControllerSwitchSignal& signal) override {
      // The cast needs a string as attachment and throws for any other, so this state may only be
      // entered by a switch that brings one.
      heard +=
          "in " + std::to_string(signal.fromState) + std::any_cast<std::string>(signal.attachment) + "; ";
    }
    void onSwitchOut(ControllerSwitchSignal& signal) override {
      heard += "out " + std::to_string(signal.toState);
    }
    void onTap(rt::Point) override { heard += "tap; "; }
    std::string heard;
  } building;
  controller.setStateObject(IController::SELECT, &building);
  controller.switchState(IController::SELECT, std::string("!"));
  EXPECT_EQ(controller.state(), IController::SELECT);
  drag({300, 300}, {300, 300});
  controller.setState(IController::NORMAL);
  EXPECT_EQ(building.heard, "in 0!; tap; out 0");
  drag({300, 300}, {300, 300});
  EXPECT_EQ(building.heard, "in 0!; tap; out 0");
  // The state is a local object and the controller belongs to the fixture, which outlives it, so
  // its pointer must be taken out first.
  controller.setStateObject(IController::SELECT, nullptr);
}

TEST(Shake, NeedsAQuickChange) {
  // With a limit of 125, these give 150 and exactly 125; the limit itself is not enough. With no
  // time between the readings, only a change of zero is no shake.
  EXPECT_TRUE(isShake(0.6, 40));
  EXPECT_FALSE(isShake(0.5, 40));
  EXPECT_TRUE(isShake(0.1, 0));
  EXPECT_FALSE(isShake(0, 0));
}

}  // namespace
}  // namespace velora
