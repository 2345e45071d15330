#include <gtest/gtest.h>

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
  TestRuntime test;
  Scope scope;
  test.runtime.tweens().to(scope, make<Window>(), 1000, {{prop::x, 100}});
  test.frames(2);
}

}  // namespace velora::rt
