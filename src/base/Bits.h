#pragma once

// Numbers that servers keep as bits, such as finished tasks and fetched gifts: each entry of the list is a
// byte, whose highest bit comes first.

#include <cstdint>
#include <vector>

namespace velora {

inline bool hasBit(const std::vector<std::uint32_t>& bits, std::size_t number) {
  return number / 8 < bits.size() && (bits[number / 8] & 0x80u >> number % 8) != 0;
}

/// A number that the list has no room for is left out.
inline void setBit(std::vector<std::uint32_t>& bits, std::size_t number) {
  if (number / 8 < bits.size()) bits[number / 8] |= 0x80u >> number % 8;
}

}  // namespace velora
