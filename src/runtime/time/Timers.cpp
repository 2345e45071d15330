#include "runtime/time/Timers.h"

#include <algorithm>

#include "base/Attempt.h"

namespace velora::rt {

namespace {
/// After a long standstill the rounds of shorter timers are made up, one a frame, since some count time by
/// them. Of longer ones, which mostly ask how things stand, one call is enough.
constexpr std::int64_t kLong = 60'000;
}  // namespace

Subscription Timers::after(Scope& scope, std::int64_t milliseconds, std::function<void()> call) {
  return every(scope, milliseconds, std::move(call), 1);
}

Subscription Timers::every(Scope& scope, std::int64_t milliseconds, std::function<void()> call, int times) {
  const std::int64_t period = std::max<std::int64_t>(milliseconds, 0);
  auto timer = std::make_shared<Timer>(Timer{scope.hold(Subscription::open()), clock_.now() + period, period,
                                             times, ++made_, std::move(call)});
  timers_.push_back(timer);
  return timer->subscription;
}

void Timers::run() {
  const std::int64_t now = clock_.now();
  std::vector<std::shared_ptr<Timer>> due;
  std::erase_if(timers_, [&](const auto& timer) {
    if (!timer->subscription.active()) return true;
    if (timer->due <= now) due.push_back(timer);
    return false;
  });
  std::sort(due.begin(), due.end(), [](const auto& a, const auto& b) {
    return a->due != b->due ? a->due < b->due : a->order < b->order;
  });
  for (const auto& timer : due) {
    if (!timer->subscription.active()) continue;  // ended by one that ran before it
    timer->due += timer->period;
    if (timer->period >= kLong && timer->due < now) timer->due = now + timer->period;
    if (timer->left > 0 && --timer->left == 0) timer->subscription.end();
    attempt("a timer", timer->call);
  }
}

std::size_t Timers::count() const {
  return std::count_if(timers_.begin(), timers_.end(),
                       [](const auto& t) { return t->subscription.active(); });
}

}  // namespace velora::rt
