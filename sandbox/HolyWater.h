#pragma once

// The holy water that keeps vampires from a club.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct HolyWater {
  virtual ~HolyWater() = default;
  /// Until when it works there.
  virtual std::uint32_t holyUntil(Player&) { return 0; }
};

}  // namespace velora::sandbox
