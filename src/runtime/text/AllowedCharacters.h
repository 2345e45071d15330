#pragma once

// Which characters a field takes: single ones and ranges one after the other, "0-9" or "a-z 0-9" (with the
// blank). What follows a ^ is excluded; a pattern that begins with one allows all others. A backslash takes
// the next character as it is.

#include <string_view>
#include <vector>

namespace velora::rt {

class AllowedCharacters {
 public:
  /// An empty pattern allows all.
  explicit AllowedCharacters(std::string_view pattern = {});
  bool allows(char32_t character) const;

 private:
  struct Range {
    char32_t first, last;
    bool allowed;
  };
  std::vector<Range> ranges_;
  bool others_ = true;
};

}  // namespace velora::rt
