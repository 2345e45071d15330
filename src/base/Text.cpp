/*
 * Decodes UTF-8 and finds in it where characters and words begin and end, all in byte offsets.
 * readCodePoint is the one decoder; the scans go through it, and since it moves on by at least one
 * byte, they also end in broken text. nextCharacter joins code points into characters with the
 * help of a table, and cutting, stepping back and the word steps are built on it. Nothing is kept
 * between calls.
 */
#include "base/Text.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <span>

namespace velora {

namespace {

// A U+FFFD that is really in the text decodes to the same value, so the result alone does not tell
// it from a broken byte.
constexpr char32_t kBroken = 0xFFFD, kJoiner = 0x200D;

// Both ends belong to the range. The tables must stay ascending and free of overlaps, for isIn
// searches them by halves.
struct Range {
  char32_t first, last;
};

/// What never stands alone: accents and vowel signs, variation selectors, skin tones, tags, the keycap.
constexpr std::array<Range, 26> kJoining{{
    {0x0300, 0x036F},   {0x0483, 0x0489},   {0x0591, 0x05BD},   {0x0610, 0x061A},   {0x064B, 0x065F},
    {0x0900, 0x0903},   {0x093A, 0x093C},   {0x093E, 0x094F},   {0x0E31, 0x0E31},   {0x0E34, 0x0E3A},
    {0x0E47, 0x0E4E},   {0x0F71, 0x0F84},   {0x1160, 0x11FF},   {0x1AB0, 0x1AFF},   {0x1DC0, 0x1DFF},
    {0x200C, 0x200D},   {0x20D0, 0x20F0},   {0x302A, 0x302F},   {0x3099, 0x309A},   {0xFE00, 0xFE0F},
    {0xFE20, 0xFE2F},   {0x1D165, 0x1D169}, {0x1D16D, 0x1D172}, {0x1F3FB, 0x1F3FF}, {0xE0020, 0xE007F},
    {0xE0100, 0xE01EF},
}};

/// What shows nothing by itself: blanks of all widths, breaks, directions, fillers, selectors and tags.
constexpr std::array<Range, 19> kUnseen{{
    {0x0000, 0x0020}, {0x007F, 0x00A0}, {0x00AD, 0x00AD}, {0x034F, 0x034F},   {0x061C, 0x061C},
    {0x115F, 0x1160}, {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180E},   {0x2000, 0x200F},
    {0x2028, 0x202F}, {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000},   {0x3164, 0x3164},
    {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xE0000, 0xE0FFF},
}};

// Finds the first range that does not end before c; c is in the table only if that range has also
// begun. For 0x0400 in kJoining that is 0x0483 to 0x0489, which begins later, so the answer is no.
bool isIn(std::span<const Range> sorted, char32_t c) {
  const auto range = std::ranges::lower_bound(sorted, c, {}, &Range::last);
  return range != sorted.end() && c >= range->first;
}

// The 26 regional indicator letters, two of which make a flag.
bool flagLetter(char32_t c) {
  return c >= 0x1F1E6 && c <= 0x1F1FF;
}

enum class Kind { Blank, Word, Han, Mark };

// Judges a character by its first code point. `at` is a copy, so the caller's offset stays, and it
// must lie inside the text. The full-width comma 0xFF0C is a Mark; kana, from 0x3040 on, fall
// under Han.
Kind kindAt(std::string_view text, std::size_t at) {
  const char32_t c = readCodePoint(text, at);
  if (c <= ' ' || c == 0xA0 || c == 0x3000) return Kind::Blank;
  if (c < 0x80) return std::isalnum(static_cast<int>(c)) || c == '_' ? Kind::Word : Kind::Mark;
  if ((c >= 0x2000 && c < 0x2E80) || (c > 0x3000 && c < 0x3040) || (c >= 0xFE30 && c < 0xFF10))
    return Kind::Mark;
  return c >= 0x2E80 && c < 0xA000 ? Kind::Han : Kind::Word;
}

}  // namespace

char32_t readCodePoint(std::string_view text, std::size_t& at) {
  const auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
  // Reads without a test, so `at` must be smaller than the text's size.
  const unsigned char lead = byte(at++);
  if (lead < 0x80) return lead;
  // How many bytes must follow. The last comparison gives 1 or 0, and 0 means that no character
  // can begin with this byte.
  const int more = lead >= 0xF0 && lead <= 0xF4  ? 3
                   : lead >= 0xE0 && lead < 0xF0 ? 2
                                                 : lead >= 0xC2 && lead < 0xE0;
  if (more == 0) return kBroken;
  // Keeps the lead's own bits: five, four or three of them for one, two or three bytes that
  // follow. E9 85 92 begins with 9, becomes 0x245 and then 0x9152.
  char32_t c = lead & (0x3F >> more);
  // Runs ahead of `at`, which on failure stays just behind the lead, so that the bytes after it
  // are read anew.
  std::size_t next = at;
  for (int i = 0; i < more; ++i, ++next) {
    if (next >= text.size() || (byte(next) & 0xC0) != 0x80) return kBroken;
    c = c << 6 | (byte(next) & 0x3F);
  }
  // The smallest value that needs so many bytes behind the lead. E0 80 80 would give 0, less than
  // 0x800, and is refused, as are the surrogates.
  constexpr std::array<char32_t, 4> least{0, 0x80, 0x800, 0x10000};
  if (c < least[more] || c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) return kBroken;
  at = next;
  return c;
}

// The reverse of readCodePoint, highest bits first: 0x9152 becomes E9 85 92. It does not test c; a
// surrogate would be written in a form that readCodePoint takes for broken.
void appendCodePoint(std::string& text, char32_t c) {
  const auto put = [&](char32_t byte) { text += static_cast<char>(byte); };
  if (c < 0x80) return put(c);
  if (c < 0x800) {
    put(0xC0 | c >> 6);
  } else {
    if (c < 0x10000) {
      put(0xE0 | c >> 12);
    } else {
      put(0xF0 | c >> 18);
      put(0x80 | (c >> 12 & 0x3F));
    }
    put(0x80 | (c >> 6 & 0x3F));
  }
  put(0x80 | (c & 0x3F));
}

std::string validUtf8(std::string_view text) {
  std::string valid;
  // Only a first guess: a broken byte grows to the three bytes of U+FFFD.
  valid.reserve(text.size());
  for (std::size_t at = 0; at < text.size();) appendCodePoint(valid, readCodePoint(text, at));
  return valid;
}

// Empty text is blank. A broken byte is not, as U+FFFD is missing from kUnseen.
bool isBlank(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    if (!isIn(kUnseen, readCodePoint(text, at))) return false;
  }
  return true;
}

std::size_t utf16Length(std::string_view text) {
  std::size_t units = 0;
  for (std::size_t at = 0; at < text.size();) units += readCodePoint(text, at) >= 0x10000 ? 2 : 1;
  return units;
}

// Stops at the first character that does not fit, even if a shorter one follows. The result points
// into the caller's text.
std::string_view cutToUtf16(std::string_view text, std::size_t units) {
  std::size_t end = 0;
  while (end < text.size()) {
    const std::size_t next = nextCharacter(text, end);
    const std::size_t length = utf16Length(text.substr(end, next - end));
    if (length > units) break;
    units -= length;
    end = next;
  }
  return text.substr(0, end);
}

std::size_t nextCharacter(std::string_view text, std::size_t at) {
  if (at >= text.size()) return text.size();
  char32_t before = readCodePoint(text, at);
  if (before == '\r' && at < text.size() && text[at] == '\n') return at + 1;
  if (before < 0x20) return at;
  bool flagOpen = flagLetter(before);  // a flag is a pair of letters
  while (at < text.size()) {
    std::size_t next = at;
    const char32_t c = readCodePoint(text, next);
    const bool secondOfFlag = flagOpen && flagLetter(c);
    // Behind a joiner only a picture goes on; a letter begins anew.
    const bool joined = before == kJoiner && c >= 0x2190;
    // The joiner is in kJoining itself, so it is taken first and lets the next picture follow.
    if (!isIn(kJoining, c) && !secondOfFlag && !joined) break;
    // One step closes the flag, so a third letter in a row begins the next one.
    flagOpen = false;
    before = c;
    at = next;
  }
  return at;
}

std::size_t previousCharacter(std::string_view text, std::size_t at) {
  // What belongs together can only be told from its beginning: step back to a place that surely is one.
  at = std::min(at, text.size());
  std::size_t start = at;
  while (start > 0) {
    --start;
    while (start > 0 && (static_cast<unsigned char>(text[start]) & 0xC0) == 0x80) --start;
    // ASCII begins a character wherever it stands, except for a line feed, which may be the second
    // half of CR LF.
    if (static_cast<unsigned char>(text[start]) < 0x80 && text[start] != '\n') break;
    if (at - start > 256) break;
  }
  // Goes forward again until a step would reach `at`; `start` is then the character that ends
  // there.
  std::size_t next = start;
  while ((next = nextCharacter(text, start)) < at) start = next;
  return start;
}

std::size_t nextWord(std::string_view text, std::size_t at) {
  if (at >= text.size()) return text.size();
  const Kind kind = kindAt(text, at);
  while (at < text.size() && kindAt(text, at) == kind) at = nextCharacter(text, at);
  while (at < text.size() && kindAt(text, at) == Kind::Blank) at = nextCharacter(text, at);
  return at;
}

std::size_t previousWord(std::string_view text, std::size_t at) {
  const auto before = [&] { return kindAt(text, previousCharacter(text, at)); };
  while (at > 0 && before() == Kind::Blank) at = previousCharacter(text, at);
  // before() needs a character in front of `at`.
  if (at == 0) return 0;
  const Kind kind = before();
  while (at > 0 && before() == kind) at = previousCharacter(text, at);
  return at;
}

}  // namespace velora
