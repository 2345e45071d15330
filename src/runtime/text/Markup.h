#pragma once

// Marked-up text, a small part of HTML:
//
//   b i u                                     bold, italic, underlined
//   p (align), br                             a paragraph; a line break
//   font (color, size, face, letterspacing)   a colour is "#ffcc00", "0xffcc00" or a decimal number
//   a (href)                                  a link, see LinkEvent
//   img (src, width, height, hspace, vspace)  a picture in the line
//   &lt; &gt; &amp; &quot; &apos; &nbsp; &#20013; &#x4E2D;
//
// Other tags are skipped and what they hold is kept. Nothing is an error: what cannot be read as a tag or an
// entity is text.

#include <string>
#include <string_view>
#include <vector>

#include "runtime/text/TextFormat.h"

namespace velora::rt {

/// Text whose runs have formats of their own. The runs follow each other and cover the whole text.
struct MarkedText {
  static constexpr std::string_view kPicture = "\uFFFC";  // stands in the text for each picture

  struct Run {
    std::size_t end;  // the byte after it
    TextFormat format;
    std::string link;  // "" for none
    int picture = -1;  // index into pictures
    bool operator==(const Run&) const = default;
  };
  struct Picture {
    std::string source;
    double width = 0, height = 0;     // 0 for the picture's own
    double marginX = 0, marginY = 0;  // kept free on both sides
    bool operator==(const Picture&) const = default;
  };

  std::string text;
  std::vector<Run> runs;
  std::vector<Picture> pictures;
  TextFormat format;  // of what would follow

  /// All of `text` in one format.
  static MarkedText plain(std::string text, const TextFormat& format);
  static MarkedText parse(std::string_view markup, const TextFormat& format);

  void append(std::string_view more, const TextFormat& format, const std::string& link = {},
              int picture = -1);
};

/// Marked-up text that shows exactly `text`. Whatever other players wrote goes through this before it becomes
/// part of a marked-up text.
std::string escapeMarkup(std::string_view text);

}  // namespace velora::rt
