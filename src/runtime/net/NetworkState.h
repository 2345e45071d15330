#pragma once

// Which network interfaces the device has, and a notice when that changes.

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Signal.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

struct NetworkInterface {
  std::string name;  // "wifi wlan0" for a wireless one, whatever the system calls it, else the system's name
  bool active;       // up, connected, and with an address
  bool operator==(const NetworkInterface&) const = default;
};

class NetworkState {
 public:
  static constexpr std::int64_t kInterval = 2'000;  // ms from one look to the next

  using Look = std::function<std::vector<NetworkInterface>()>;
  static std::vector<NetworkInterface> ofSystem();

  explicit NetworkState(const Clock& clock, Look look = ofSystem);

  const std::vector<NetworkInterface>& interfaces() const { return interfaces_; }
  Signal<> changed;

  /// Looks again when it is time to. The runtime does this once a frame.
  void poll();

 private:
  const Clock& clock_;
  const Look look_;
  std::vector<NetworkInterface> interfaces_;
  std::int64_t looked_;
};

}  // namespace velora::rt
