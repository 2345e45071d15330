#pragma once

// Money that comes in by itself, a moment earlier.
//
// On the player's screen chance rules over the guests, so some of it may have been paid there already. That
// can be spent: a request that is refused is decided anew with what comes within the next seconds, or minutes.

#include "sandbox/World.h"

namespace velora::sandbox {

struct Advance {
  virtual ~Advance() = default;
  /// Brings forward what comes within so many seconds. It does not come again.
  virtual void payAhead(Player&, std::uint32_t /*seconds*/) {}
};

/// Whether the player has so much, with what has to come early for that. For party rooms, where a refusal is
/// told to others, too, and so can't be decided anew.
inline bool canSpend(World& world, Player& player, std::uint64_t money) {
  constexpr std::uint32_t kStep = 15, kMost = 300;  // seconds
  for (std::uint32_t ahead = kStep; money > player.money && ahead <= kMost; ahead += kStep) {
    world.the<Advance>().payAhead(player, ahead);
  }
  return money <= player.money;
}

}  // namespace velora::sandbox
