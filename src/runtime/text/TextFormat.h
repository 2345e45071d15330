#pragma once

// How letters look, and how the lines are set in which they stand.

#include <cstdint>
#include <string>

namespace velora::rt {

enum class TextAlign { Left, Centre, Right };

/// Sizes are design units, like everywhere on the stage.
struct TextFormat {
  double size = 12;
  std::uint32_t colour = 0;  // 0xRRGGBB
  bool bold = false, italic = false, underline = false;
  TextAlign align = TextAlign::Left;
  double leading = 0;        // more room between two lines; less when negative
  double indent = 0;         // of the first line of a paragraph
  double letterSpacing = 0;  // more room after each letter
  std::string family{};      // "monospace" for letters of equal width; whatever else is TextField::kFamily

  bool operator==(const TextFormat&) const = default;
};

}  // namespace velora::rt
