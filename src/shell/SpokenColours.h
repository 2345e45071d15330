#pragma once

// The colours of what players write to each other in parties and chats. What travels is the number of one.

#include <array>
#include <cstdint>

namespace velora {

inline constexpr std::array<std::uint32_t, 10> kSpokenColours{
    0xA1A1A1, 0xD17600, 0xC8A500, 0xAF9001, 0x98AF01, 0x00DB05, 0x00B132, 0x0170C1, 0x0060FF, 0x0096FF};

/// The first one for a number that there is not.
inline std::uint32_t spokenColour(std::uint32_t index) {
  return kSpokenColours[index < kSpokenColours.size() ? index : 0];
}

/// How a colour is shown on the dark ground of talks, on which two of the blues can't be read.
inline constexpr std::uint32_t onDark(std::uint32_t colour) {
  return colour == 0x0170C1 ? 0x4DA9EE : colour == 0x0060FF ? 0x6E9FFF : colour;
}

}  // namespace velora
