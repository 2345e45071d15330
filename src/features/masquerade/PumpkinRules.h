#pragma once

// How long the pumpkin-spy game runs: the game and the built-in world share it.

#include <cstdint>

namespace velora {

struct PumpkinRules {
  static constexpr std::uint32_t kPause = 180, kLasts = 30;  // s from the beginning
};

}  // namespace velora
