#pragma once

// For tests: a running game without a window, whose time stands still until pass() moves it.

#include "runtime/Runtime.h"

namespace velora::rt {

struct TestRuntime {
  ManualClock clock;
  Runtime runtime{clock, 1};

  /// Lets time pass, frame by frame.
  void pass(std::int64_t milliseconds) {
    while (milliseconds > 0) {
      const std::int64_t step = std::min(milliseconds, runtime.frameLength());
      clock.advance(step);
      milliseconds -= step;
      runtime.frame();
    }
  }
  void frames(int count = 1) { pass(count * runtime.frameLength()); }
};

}  // namespace velora::rt
