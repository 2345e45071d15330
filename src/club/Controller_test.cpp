#include "club/Controller.h"

#include "club/ClubTest.h"

namespace velora {
namespace {

class ControllerTest : public ClubTest {
 protected:
  void drag(rt::Point from, rt::Point to) {
    runtime.input().press(from);
    runtime.input().move(to);
    runtime.input().release(to);
    frames(2);
  }
  Controller controller{*map};
};

TEST_F(ControllerTest, ADragMovesTheClubAsFarAsTheSceneGoes) {
  const double x = map->x(), y = map->y();
  drag({400, 200}, {430, 190});
  EXPECT_EQ(map->x(), x + 30);
  EXPECT_EQ(map->y(), y - 10);
  for (int i = 0; i < 5; ++i) drag({50, 50}, {750, 450});
  EXPECT_EQ(map->x(), 0);
  EXPECT_EQ(map->y(), 0);
  for (int i = 0; i < 6; ++i) drag({750, 450}, {50, 50});
  EXPECT_EQ(map->x(), 800 - Controller::kSceneWidth);
  EXPECT_EQ(map->y(), 480 - Controller::kSceneHeight);
}

TEST_F(ControllerTest, TheWheelZoomsAboutThePointer) {
  const rt::Point pointer{500, 300};
  const rt::Point before = map->fromStage(pointer);
  runtime.input().wheel(pointer, 1);
  frames(1);
  EXPECT_NEAR(map->scale(), 1.1, 1e-9);
  EXPECT_NEAR(map->fromStage(pointer).x, before.x, 1);
  EXPECT_NEAR(map->fromStage(pointer).y, before.y, 1);
  for (int i = 0; i < 40; ++i) runtime.input().wheel(pointer, 1);
  frames(1);
  EXPECT_EQ(map->scale(), Controller::kLargestScale);
  for (int i = 0; i < 80; ++i) runtime.input().wheel(pointer, -1);
  frames(1);
  EXPECT_EQ(map->scale(), 0.4);  // the scene still covers the stage
  EXPECT_EQ(map->x(), 0);
}

TEST_F(ControllerTest, AStateOfItsOwnHearsThePlayerAndTakesOver) {
  struct State : BaseControllerState {
    void onSwitchIn(ControllerSwitchSignal& signal) override {
      heard +=
          "in " + std::to_string(signal.fromState) + std::any_cast<std::string>(signal.attachment) + "; ";
    }
    void onSwitchOut(ControllerSwitchSignal& signal) override {
      heard += "out " + std::to_string(signal.toState);
    }
    void onClick(rt::PointerEvent&) override { heard += "click; "; }
    std::string heard;
  } building;
  controller.setStateObject(IController::SELECT, &building);
  controller.switchState(IController::SELECT, std::string("!"));
  EXPECT_EQ(controller.state(), IController::SELECT);
  drag({300, 300}, {300, 300});
  controller.CancelOneClick();
  drag({300, 300}, {300, 300});
  controller.setState(IController::NORMAL);
  EXPECT_EQ(building.heard, "in 0!; click; out 0");
  drag({300, 300}, {300, 300});
  EXPECT_EQ(building.heard, "in 0!; click; out 0");
  controller.setStateObject(IController::SELECT, nullptr);
}

TEST(Shake, NeedsAQuickChange) {
  EXPECT_TRUE(isShake(0.6, 40));
  EXPECT_FALSE(isShake(0.5, 40));
  EXPECT_TRUE(isShake(0.1, 0));
  EXPECT_FALSE(isShake(0, 0));
}

}  // namespace
}  // namespace velora
