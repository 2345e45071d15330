#pragma once

// What winning the vampire war brings: rules that the game and the built-in world share.

#include <cstdint>

namespace velora {

struct WarRules {
  static constexpr std::uint32_t kExp = 5;
  static constexpr std::uint32_t money(std::uint32_t clubLevel) { return 2000 + 500 * clubLevel; }
};

}  // namespace velora
