#pragma once

// A festival: what holds from one moment to another, perhaps only for a while of each day. Times are texts
// such as "2012-10-25 00:00:00", in the player's own time zone.

#include <cstdint>
#include <string>

namespace velora {

class Activity {
 public:
  Activity(std::string startTime, std::string endTime, std::uint32_t interval = 0, std::uint32_t lastTime = 0)
      : startTime(std::move(startTime)),
        endTime(std::move(endTime)),
        interval(interval),
        lastTime(lastTime) {}
  virtual ~Activity() = default;

  std::string startTime, endTime;  // both belong to it
  std::uint32_t interval;          // ms from the start of one part to the next; 0 for a single one
  std::uint32_t lastTime;          // ms of each part

  /// Whether it is on, by the server's clock.
  bool isActive() const;
};

}  // namespace velora
