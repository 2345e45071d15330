#pragma once

// The guests of the private rooms: rules that the game and the built-in world share. What the rooms
// themselves take stands in club/PrivateRoom.h.

#include <cstddef>
#include <cstdint>

namespace velora {

struct RoomRules {
  static constexpr std::int64_t kListTime = 7200;  // s, until other guests are on offer
  static constexpr std::int64_t kDiceTime = 3600;  // s, until a guest plays again

  /// What a game of dice with a guest of this level is about.
  static constexpr std::uint32_t stake(std::uint32_t level) { return 1000 * level; }

  /// How many are on offer, by the level of the player's membership.
  static constexpr std::size_t offered(std::uint32_t membership) { return membership < 3 ? 2 : 3; }
};

}  // namespace velora
