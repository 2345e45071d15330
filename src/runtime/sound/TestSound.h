#pragma once

// For tests: something to play.

#include <cstdint>
#include <string>

namespace velora::rt {

/// Silence, as a WAV file of 8000 single bytes a second.
inline std::string silentTrack(int milliseconds) {
  const auto number = [](std::uint32_t value, int bytes) {
    std::string out;
    for (int i = 0; i < bytes; ++i) out += static_cast<char>(value >> (8 * i));
    return out;
  };
  const std::string data(static_cast<std::size_t>(milliseconds) * 8, '\x80');
  const auto size = static_cast<std::uint32_t>(data.size());
  return "RIFF" + number(size + 36, 4) + "WAVEfmt " + number(16, 4) + number(1, 2) + number(1, 2) +
         number(8000, 4) + number(8000, 4) + number(1, 2) + number(8, 2) + "data" + number(size, 4) + data;
}

}  // namespace velora::rt
