#pragma once

// The materials of drinks that players win here and there.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Materials {
  virtual ~Materials() = default;
  /// Puts one into the bag that is of use at the player's level, and says which; 0 when there is
  /// none, or no room for any.
  virtual std::uint32_t give(Player&) { return 0; }
};

}  // namespace velora::sandbox
