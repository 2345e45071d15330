/*
 * Counts milliseconds since construction by the steady clock, and reads the date from the system
 * clock.
 */
#include "runtime/time/Clock.h"

#include <chrono>

namespace velora::rt {

namespace {
template <class Source>
std::int64_t milliseconds() {
  return std::chrono::duration_cast<std::chrono::milliseconds>(Source::now().time_since_epoch()).count();
}
}  // namespace

SystemClock::SystemClock() : start_(milliseconds<std::chrono::steady_clock>()) {}
std::int64_t SystemClock::now() const {
  return milliseconds<std::chrono::steady_clock>() - start_;
}
std::int64_t SystemClock::date() const {
  // Unlike now(), this can jump when the device's time is set.
  return milliseconds<std::chrono::system_clock>();
}

}  // namespace velora::rt
