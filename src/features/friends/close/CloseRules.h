#pragma once

// How many close friends there may be, besides those of a membership, how close they become by themselves, and
// who may marry: rules that the game and the built-in world share.

#include <cstdint>

namespace velora {

struct CloseRules {
  static constexpr std::uint32_t ofClub(int level) { return level < 20 ? 1 : level < 30 ? 2 : 3; }
  static constexpr std::uint32_t kFreely = 3;     // the level from which on the friend has a say
  static constexpr std::uint32_t kMarriage = 25;  // the level that both clubs need for it
};

}  // namespace velora
