/*
 * Turns a pattern into ranges of code points and tests characters against them. The last range
 * that holds a character decides: in "a-z^e" the e is first allowed, then excluded.
 */
#include "runtime/text/AllowedCharacters.h"

#include "base/Text.h"

namespace velora::rt {

AllowedCharacters::AllowedCharacters(std::string_view pattern) {
  others_ = pattern.empty() || pattern.front() == '^';
  bool allowed = true;
  for (std::size_t at = 0; at < pattern.size();) {
    const auto read = [&] {
      if (pattern[at] == '\\' && at + 1 < pattern.size()) ++at;
      return readCodePoint(pattern, at);
    };
    if (pattern[at] == '^') {
      allowed = !allowed;
      ++at;
      continue;
    }
    const char32_t first = read();
    char32_t last = first;
    // A hyphen at the very end begins no range and is read next as a character.
    if (at + 1 < pattern.size() && pattern[at] == '-') {
      ++at;
      last = read();
    }
    ranges_.push_back({first, last, allowed});
  }
}

bool AllowedCharacters::allows(char32_t character) const {
  bool allowed = others_;
  for (const Range& range : ranges_) {
    if (character >= range.first && character <= range.last) allowed = range.allowed;
  }
  return allowed;
}

}  // namespace velora::rt
