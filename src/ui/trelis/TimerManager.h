#pragma once

// The framework's timers. A delay below one millisecond or frame calls at once and leaves nothing waiting.

#include "runtime/Runtime.h"

namespace velora::trelis {

class TimerManager {
 public:
  Subscription doOnce(Scope& scope, int milliseconds, std::function<void()> method);
  Subscription doLoop(Scope& scope, int milliseconds, std::function<void()> method);
  /// The same in frames.
  Subscription doFrameOnce(Scope& scope, int frames, std::function<void()> method);
  Subscription doFrameLoop(Scope& scope, int frames, std::function<void()> method);

 private:
  Subscription countFrames(Scope& scope, int frames, bool repeat, std::function<void()> method);
};

}  // namespace velora::trelis
