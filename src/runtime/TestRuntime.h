#pragma once

// For tests: a running game without a window, in a folder of its own, whose time stands still until pass()
// moves it.

#include "runtime/Runtime.h"
#include "runtime/files/TemporaryFolder.h"
#include "runtime/native/RecordingNative.h"

namespace velora::rt {

struct TestRuntime {
  TemporaryFolder folder;
  ManualClock clock;
  RecordingNative native;
  Runtime runtime{{.clock = clock,
                   .seed = 1,
                   .folders = Folders::below(folder.path()),
                   .native = native,
                   .networkInterfaces = [] {
                     return std::vector<NetworkInterface>{{"wifi test", true}};
                   }}};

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

  /// Lets frames pass until something has come true that needs the disk or a server, at most for a few real
  /// seconds.
  template <class Condition>
  bool until(Condition condition) {
    for (int i = 0; i < 1500 && !condition(); ++i) {
      runtime.http().wait(3);
      frames(1);
    }
    return condition();
  }
};

}  // namespace velora::rt
