#pragma once

// Texts that layouts and screens write values in.

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "ui/trelis/Value.h"

namespace velora::trelis {

class StringUtils {
 public:
  static bool isNotEmpty(std::string_view text) { return !text.empty(); }

  /// The defaults, with the first ones replaced by a comma-separated list: fillArray({4, 4, 4, 4}, "10") is
  /// 10,4,4,4. Fields beyond the defaults are ignored, what is no number counts as 0.
  template <class T, std::size_t N>
  static std::array<T, N> fillArray(std::array<T, N> defaults, std::string_view text) {
    const std::vector<std::string> fields = split(text);
    for (std::size_t i = 0; i < N && i < fields.size(); ++i) {
      const double number = Value(fields[i]).number();
      defaults[i] = number == number ? static_cast<T>(number) : T{};
    }
    return defaults;
  }
  static std::vector<std::string> split(std::string_view text, char separator = ',');

  // Marked-up text. Contents are inserted unchanged: text from players goes through rt::escapeMarkup() first.
  static std::string htmlSimple(std::string_view text, std::string_view colour = "#ffffff", int size = 12,
                                bool bold = false);
  static std::string getHref(std::string_view command, std::string_view content, std::string_view colour,
                             int size = 12);
  static std::string getHtmlImg(std::string_view address);
};

}  // namespace velora::trelis
