#pragma once

// Plain bytes, as they come from files and servers, and their two everyday conversions.

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velora::rt {

using Bytes = std::vector<std::uint8_t>;
using ByteView = std::span<const std::uint8_t>;

inline Bytes bytesOf(std::string_view text) {
  return {text.begin(), text.end()};
}
inline std::string textOf(ByteView bytes) {
  return {bytes.begin(), bytes.end()};
}

}  // namespace velora::rt
