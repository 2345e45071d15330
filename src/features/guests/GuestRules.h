#pragma once

// What guests leave: rules that the game and the built-in world share.

#include <cstdint>

namespace velora {

/// What a guest tips who has paid for a drink. `baseOfFee` is that of the club's level; `luck` lies about 1.
inline std::uint32_t tipOf(std::uint32_t baseOfFee, std::int64_t comfort, double luck, bool hasLeadDancer) {
  const double pleased = comfort / (comfort + 20000.0) + 0.01;
  const double tip = baseOfFee * pleased * luck * 0.7 / 100 * (hasLeadDancer ? 1 : 0.8);
  return static_cast<std::uint32_t>(tip + 1);
}

}  // namespace velora
