#pragma once

// The time that the game lives by. Nothing in the game reads the system's clock itself: main hands in the
// real one, a test hands in one that it moves.

#include <atomic>
#include <cstdint>

namespace velora::rt {

class Clock {
 public:
  virtual ~Clock() = default;
  /// Milliseconds since the program started. Never goes back.
  virtual std::int64_t now() const = 0;
  /// Milliseconds since 1970-01-01 00:00 UTC, by this device's calendar.
  virtual std::int64_t date() const = 0;
};

class SystemClock : public Clock {
 public:
  SystemClock();
  std::int64_t now() const override;
  std::int64_t date() const override;

 private:
  std::int64_t start_;
};

/// Stands still until it is moved. Other threads may read it.
class ManualClock : public Clock {
 public:
  explicit ManualClock(std::int64_t date = 1'700'000'000'000) : started_(date) {}
  std::int64_t now() const override { return now_; }
  std::int64_t date() const override { return started_ + now_; }
  void advance(std::int64_t milliseconds) { now_ += milliseconds; }

 private:
  std::int64_t started_;
  std::atomic<std::int64_t> now_ = 0;
};

}  // namespace velora::rt
