/*
 * Calls a function once or repeatedly after a number of milliseconds or frames. The millisecond
 * calls go to the runtime's timers, while both frame calls share countFrames(), which counts
 * frameStart events. What waits is tied to the caller's Scope.
 */
#include "ui/trelis/TimerManager.h"

#include "ui/trelis/App.h"

namespace velora::trelis {

TimerManager& App::timer() {
  return rt::the<TimerManager>();
}

Subscription TimerManager::doOnce(Scope& scope, int milliseconds, std::function<void()> method) {
  if (milliseconds >= 1) return rt::Runtime::current().timers().after(scope, milliseconds, std::move(method));
  method();
  return {};
}

Subscription TimerManager::doLoop(Scope& scope, int milliseconds, std::function<void()> method) {
  if (milliseconds >= 1) return rt::Runtime::current().timers().every(scope, milliseconds, std::move(method));
  method();
  return {};
}

Subscription TimerManager::doFrameOnce(Scope& scope, int frames, std::function<void()> method) {
  return countFrames(scope, frames, false, std::move(method));
}

Subscription TimerManager::doFrameLoop(Scope& scope, int frames, std::function<void()> method) {
  return countFrames(scope, frames, true, std::move(method));
}

Subscription TimerManager::countFrames(Scope& scope, int frames, bool repeat, std::function<void()> method) {
  if (frames < 1) {
    method();
    return {};
  }
  // The listener needs the subscription that listen() returns only after taking the listener, so
  // both share this one, filled in afterwards.
  auto timer = std::make_shared<Subscription>();
  *timer = rt::Runtime::current().frameStart.listen(
      scope, [frames, repeat, left = frames, method = std::move(method), timer]() mutable {
        // With frames 3, left goes 2, 1, 0 and the third frame calls; then the count starts
        // afresh.
        if (--left > 0) return;
        left = frames;
        // Ended before the call, so a single timer is already over while method runs.
        if (!repeat) timer->end();
        method();
      });
  return *timer;
}

}  // namespace velora::trelis
