/*
 * Checks how long a tween holds its object, and which part of its work is done between frames and
 * which only in them.
 */
#include <gtest/gtest.h>

#include "runtime/Glide.h"
#include "runtime/TestRuntime.h"
#include "runtime/display/Container.h"

namespace velora::rt {

struct Register {
  int entries = 0;
};

/// Signs off where all its kind do.
struct Window : Container {
  ~Window() override { ++the<Register>().entries; }
};

// Otherwise the window signs off in a game that is gone, and crashes.
TEST(Tweens, LetGoOfWhatMovesBeforeTheServicesGo) {
  // The scope goes before the runtime and ends the tween, but the entry with the only Ref to the
  // window stays until a step drops it. So the window may die as late as the runtime's own
  // teardown.
  TestRuntime test;
  Scope scope;
  test.runtime.tweens().to(scope, make<Window>(), 1000, {{prop::x, 100}});
  test.frames(2);
}

TEST(Tweens, GlideBetweenFramesButBeginAndEndWithThem) {
  TestRuntime test;
  Scope scope;
  auto box = make<Container>();
  std::string happened;
  const auto note = [&](const char* what) { return [&happened, what] { happened += what; }; };
  test.runtime.tweens().to(scope, box, 100, {{prop::x, 100}}, {.ease = Ease::Linear, .onEnd = note("end ")});
  test.runtime.timers().after(scope, 90, note("timer "));
  const auto glide = [&](int milliseconds) {
    test.clock.advance(milliseconds);
    the<Glide>().run();
    return box->x();
  };
  EXPECT_EQ(glide(20), 0) << "it has not begun";
  test.runtime.frame();
  EXPECT_EQ(box->x(), 20);
  EXPECT_EQ(glide(30), 50);
  // By now 110 of 100 ms are over: the value stops at its target, but onEnd waits for the frame,
  // as does the timer due at 90.
  EXPECT_EQ(glide(60), 100);
  EXPECT_EQ(happened, "");
  test.runtime.frame();
  EXPECT_EQ(happened, "timer end ");
  box->setX(7);
  EXPECT_EQ(glide(30), 7);
  test.runtime.frame();
  EXPECT_EQ(happened, "timer end ");
}

}  // namespace velora::rt
