#pragma once

// What can be done to the look of an object and everything in it, and taken off again.

#include <array>
#include <cstdint>
#include <variant>

namespace velora::rt {

/// New channels from the old ones: rows red, green, blue, alpha; columns the same and an offset in 0..255.
struct ColourMatrix {
  std::array<double, 20> entries{1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

  static ColourMatrix grey() {
    return {{0.3086, 0.6094, 0.082, 0, 0, 0.3086, 0.6094, 0.082, 0, 0,
             0.3086, 0.6094, 0.082, 0, 0, 0,      0,      0,     1, 0}};
  }
  bool operator==(const ColourMatrix&) const = default;
};

/// A soft light around the outside.
struct Glow {
  std::uint32_t colour = 0xFF0000;
  double alpha = 1;
  double blurX = 6, blurY = 6;  // how far it reaches
  double strength = 2;          // 1 is soft, 10 is nearly an outline
  bool operator==(const Glow&) const = default;
};

using Filter = std::variant<ColourMatrix, Glow>;

/// Added to each channel, -255..255.
struct ColourOffset {
  int red = 0, green = 0, blue = 0, alpha = 0;
  bool operator==(const ColourOffset&) const = default;
};

}  // namespace velora::rt
