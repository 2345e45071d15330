#pragma once

// Calls that come later, on the frame thread.
//
// Timers run once in each frame: each that is due is called, at most once a frame, in the order of its due
// time. A repeating timer that fell behind catches up on the following frames. A timer belongs to a scope and
// ends with it.

#include <cstdint>
#include <functional>
#include <vector>

#include "base/Scope.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

class Timers {
 public:
  explicit Timers(const Clock& clock) : clock_(clock) {}

  /// Calls once, `milliseconds` from now.
  Subscription after(Scope& scope, std::int64_t milliseconds, std::function<void()> call);
  /// Calls every `milliseconds`, `times` times; 0 means until it is ended.
  Subscription every(Scope& scope, std::int64_t milliseconds, std::function<void()> call, int times = 0);

  /// Calls what is due. The runtime does this once a frame.
  void run();
  /// How many are still waiting.
  std::size_t count() const;

 private:
  struct Timer {
    Subscription subscription;
    std::int64_t due;
    std::int64_t period;
    int left;  // calls still to come; 0 for no end
    std::uint64_t order;
    std::function<void()> call;
  };

  const Clock& clock_;
  std::vector<std::shared_ptr<Timer>> timers_;
  std::uint64_t made_ = 0;
};

}  // namespace velora::rt
