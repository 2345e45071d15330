#pragma once

// Text is UTF-8 everywhere. The game counts its length in UTF-16 units, as its servers and its input limits
// do. A "character" is what a person takes for one: a letter with its accents, an emoji with all its parts.

#include <cstddef>
#include <string>
#include <string_view>

namespace velora {

/// The same text with a U+FFFD for each broken part, as when text from outside was cut between bytes.
std::string validUtf8(std::string_view text);

/// The code point that begins at `at`, which is moved behind it. U+FFFD for a broken byte.
char32_t readCodePoint(std::string_view text, std::size_t& at);
void appendCodePoint(std::string& text, char32_t codePoint);

std::size_t utf16Length(std::string_view text);
/// The beginning of the text, as many whole characters as fit into `units` UTF-16 units.
std::string_view cutToUtf16(std::string_view text, std::size_t units);

/// Nothing of it can be seen.
bool isBlank(std::string_view text);

/// The offset behind the character at `at`; the text's end when there is none.
std::size_t nextCharacter(std::string_view text, std::size_t at);
/// The offset of the character that ends at `at`; 0 when there is none.
std::size_t previousCharacter(std::string_view text, std::size_t at);

/// Where the next word begins, and where the one before `at` does. Chinese characters in a row count as one.
std::size_t nextWord(std::string_view text, std::size_t at);
std::size_t previousWord(std::string_view text, std::size_t at);

}  // namespace velora
