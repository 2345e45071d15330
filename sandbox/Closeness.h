#pragma once

// How close players are to their friends, for features that ask for it.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Closeness {
  virtual ~Closeness() = default;
  /// The level with the closest friend.
  virtual std::uint32_t highest(Player&) { return 0; }
};

}  // namespace velora::sandbox
