#pragma once

// Balances where there is little room for them.

#include <cstdint>
#include <string>

namespace velora {

/// A balance; from `limit` on only its ten-thousands.
inline std::string shortAmount(std::uint32_t value, std::uint32_t limit) {
  return value < limit ? std::to_string(value) : std::to_string(value / 10'000) + "万";
}

}  // namespace velora
