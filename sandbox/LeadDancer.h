#pragma once

// Whether somebody leads the dancing in a player's club: guests tip more then. The feature that rules over
// the staff says so.

#include <cstdint>

#include "sandbox/Player.h"

namespace velora::sandbox {

struct LeadDancer {
  virtual ~LeadDancer() = default;
  virtual bool dances(Player&, std::uint32_t /*time*/) { return false; }
};

}  // namespace velora::sandbox
