/*
 * Checks the text functions against tables of small samples and against each other: stepping back
 * must retrace stepping on, and repairing repaired text must change nothing. The samples are
 * chosen for what takes several code points or bytes, such as flags, families, accents and cut
 * sequences.
 */
#include "base/Text.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(TextTest, LengthsAndCutsCountUtf16UnitsAndKeepCharactersWhole) {
  struct Case {
    const char* text;
    std::size_t units;      // of the whole
    std::size_t cut;        // to so many
    const char* remaining;  // whole characters
  };
  // The family counts three pictures of 2 units and two joiners, so 8, and the mark behind it
  // makes 9. With room for 7 nothing of it may remain.
  const Case cases[] = {
      {"", 0, 5, ""},
      {"Bar", 3, 2, "Ba"},
      {"调酒师", 3, 2, "调酒"},
      {"a🍸b", 4, 2, "a"},
      {"a🍸b", 4, 3, "a🍸"},
      {"e\u0301t", 3, 1, ""},                               // an accent stays with its letter
      {"👩‍👩‍👧!", 9, 8, "👩‍👩‍👧"},  // a family is one character
      {"👩‍👩‍👧!", 9, 7, ""},
      {"👍🏽👍", 6, 5, "👍🏽"},  // with its skin tone
      {"🇨🇳🇫🇷🇩", 10, 9, "🇨🇳🇫🇷"},            // flags are pairs
      {"1\uFE0F\u20E3", 3, 2, ""},         // a keycap
      {"❤\uFE0F酒", 3, 2, "❤\uFE0F"},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(utf16Length(c.text), c.units) << c.text;
    EXPECT_EQ(cutToUtf16(c.text, c.cut), c.remaining) << c.text;
  }
}

TEST(TextTest, IsBlankWhenNothingOfItCanBeSeen) {
  for (const char* blank :
       {"", "  ", " \u3000\t", "\u200B\u00A0", "\u2800\u3164\uFFA0", "\u202F\u2060\uFE0F\u00AD"})
    EXPECT_TRUE(isBlank(blank)) << blank;
  for (const char* seen : {" a ", "\u3000酒", "。", "—", "\u2764\uFE0F"}) EXPECT_FALSE(isBlank(seen)) << seen;
}

TEST(TextTest, SteppingBackMeetsTheSamePlacesAsSteppingOn) {
  const std::string text = "a\r\nb酒🇨🇳🇫🇷👩‍👩‍👧e\u0301 🍸\n中文👍🏽";
  // Both lists hold borders, not characters: one starts at 0, the other at the end, and reversed
  // the second must equal the first.
  std::vector<std::size_t> there{0}, back{text.size()};
  while (there.back() < text.size()) there.push_back(nextCharacter(text, there.back()));
  while (back.back() > 0) back.push_back(previousCharacter(text, back.back()));
  EXPECT_EQ(there, std::vector<std::size_t>(back.rbegin(), back.rend()));
  // Fourteen characters have fifteen borders; CR LF, each flag and the family count once.
  EXPECT_EQ(there.size(), 15u);
  EXPECT_EQ(previousCharacter(text, 0), 0u);
  EXPECT_EQ(nextCharacter(text, text.size()), text.size());
}

TEST(TextTest, WordsEndWhereTheKindOfLetterChanges) {
  const std::string text = "Dry  martini, 调酒 大师!";
  std::vector<std::string> on, back;
  for (std::size_t at = 0, next; at < text.size(); at = next) {
    next = nextWord(text, at);
    on.push_back(text.substr(at, next - at));
  }
  // Walks from the end and inserts in front, so that the pieces come out in reading order. Blanks
  // belong to the word before them both ways.
  for (std::size_t at = text.size(), begin; at > 0; at = begin) {
    begin = previousWord(text, at);
    back.insert(back.begin(), text.substr(begin, at - begin));
  }
  EXPECT_EQ(on, (std::vector<std::string>{"Dry  ", "martini", ", ", "调酒 ", "大师", "!"}));
  EXPECT_EQ(back, on);
}

TEST(TextTest, BrokenBytesBecomeVisibleAndTheRestStays) {
  // A refused sequence gives one U+FFFD per byte, because reading resumes right behind its lead.
  // The first four bytes of the second sample are one whole character and a lone lead, so they
  // give just one.
  const std::pair<std::string, std::string> cases[] = {
      {"酒吧", "酒吧"},
      {std::string("酒吧").substr(0, 4), "酒\uFFFD"},
      {"\x80ok\xFF", "\uFFFDok\uFFFD"},
      {"\xC0\x80", "\uFFFD\uFFFD"},              // a character written longer than it needs
      {"\xED\xA0\x80!", "\uFFFD\uFFFD\uFFFD!"},  // half of a UTF-16 pair
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},
  };
  for (const auto& [broken, valid] : cases) {
    EXPECT_EQ(validUtf8(broken), valid);
    // What has been repaired must pass through unchanged.
    EXPECT_EQ(validUtf8(valid), valid);
  }
}

}  // namespace
}  // namespace velora
