#pragma once

// The vampires who come for a club's good name.

#include "actors/score.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Vampires {
  virtual ~Vampires() = default;
  /// A star has been counted. Whom it brings, if anybody, stands in its result.
  virtual void starCollected(Player&, cspkg::CSScore&) {}
  /// Whether this row is one of the player's five.
  virtual bool owns(Player&, std::uint32_t /*id*/) { return false; }
};

}  // namespace velora::sandbox
