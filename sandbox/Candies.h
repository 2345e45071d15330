#pragma once

// Candies, with which costumes and furniture for masquerades are got. Only the account that owns something of
// everything wins any: the ordinary game has no use for them.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Candies {
  virtual ~Candies() = default;
  /// Puts one into the bag. False for who gets none, or none any more today.
  virtual bool give(Player&) { return false; }
};

}  // namespace velora::sandbox
