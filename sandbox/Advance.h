#pragma once

// Money that comes in by itself, a moment earlier.
//
// On the player's screen chance rules over the guests, so some of it may have been paid there already. That
// can be spent: a request that is refused is decided anew with what comes within the next seconds, or minutes.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Advance {
  virtual ~Advance() = default;
  /// Brings forward what comes within so many seconds. It does not come again.
  virtual void payAhead(Player&, std::uint32_t /*seconds*/) {}
};

}  // namespace velora::sandbox
