#pragma once

// How many close friends there may be: rules that the game and the built-in world share.

#include <cstdint>

namespace velora {

struct CloseRules {
  static constexpr std::uint32_t ofClub(int level) { return level < 20 ? 1 : level < 30 ? 2 : 3; }
  static constexpr std::uint32_t ofMembership(std::uint32_t tier) { return tier == 0 ? 0 : tier < 3 ? 1 : 2; }
};

}  // namespace velora
