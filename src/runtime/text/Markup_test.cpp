/*
 * Checks the markup parser and, at the end, the patterns of AllowedCharacters. For the parser,
 * described() writes the runs of a MarkedText as one readable line, so that a table can pair each
 * markup with what it should become. Two further tests look for properties instead of fixed
 * results: escaped text comes back unchanged, and random rubbish does not swallow the text behind
 * it.
 */
#include "runtime/text/Markup.h"

#include <gtest/gtest.h>

#include <iomanip>
#include <random>
#include <sstream>

#include "runtime/text/AllowedCharacters.h"

namespace velora::rt {
namespace {

/// Each run in brackets behind what sets it apart from a plain one: {b ffcc00}text.
std::string described(const MarkedText& marked) {
  std::ostringstream out;
  std::size_t begin = 0;
  const TextFormat plain;
  for (const MarkedText::Run& run : marked.runs) {
    std::ostringstream marks;
    if (run.format.bold) marks << " b";
    if (run.format.italic) marks << " i";
    if (run.format.underline) marks << " u";
    if (run.format.align == TextAlign::Centre) marks << " centre";
    if (run.format.align == TextAlign::Right) marks << " right";
    // Colour 0 is left out, so black set by a tag looks here like no colour at all.
    if (run.format.colour)
      marks << ' ' << std::hex << std::setw(6) << std::setfill('0') << run.format.colour << std::dec;
    if (run.format.size != plain.size) marks << " size" << run.format.size;
    if (run.format.letterSpacing != 0) marks << " space" << run.format.letterSpacing;
    if (!run.format.family.empty()) marks << ' ' << run.format.family;
    if (!run.link.empty()) marks << " ->" << run.link;
    if (run.picture >= 0) {
      const auto& picture = marked.pictures.at(run.picture);
      marks << " img " << picture.source << ' ' << picture.width << 'x' << picture.height << '+'
            << picture.marginX;
    }
    const std::string text = marked.text.substr(begin, run.end - begin);
    // Each mark begins with a space; the first one is cut off.
    if (!marks.str().empty()) out << '{' << marks.str().substr(1) << '}';
    out << (run.picture >= 0 ? "" : text);
    if (!marks.str().empty()) out << "{}";
    begin = run.end;
  }
  // The runs must cover the text to its last byte, which is checked for each case that is
  // described.
  EXPECT_EQ(begin, marked.text.size());
  return out.str();
}

TEST(MarkupTest, TagsBecomeFormatsAndBrokenOnesStayText) {
  // The line end between paragraphs belongs to the one before it, hence "{centre}a\n{}". In "<b
  // <i>x</i>" the second '<' shows that the first tag was never closed, so "<b " stays text and
  // the <i> still counts.
  const std::pair<const char*, const char*> cases[] = {
      {"plain 文字", "plain 文字"},
      {"<b>小丽</b> 到访", "{b}小丽{} 到访"},
      {"<B><i>a</b>b</I>c", "{b i}a{}{i}b{}c"},  // each end tag ends its own
      {"<font color='#ff0000'>x</font>", "{ff0000}x{}"},
      {"<font color = \"0xFF6600\" size=\"20\">x", "{ff6600 size20}x{}"},
      {"<font color='#c400'>x</font>", "{00c400}x{}"},
      {"<font color='16711680'>x</font>", "{ff0000}x{}"},
      {"<font color='red' size='big'>x</font>", "x"},
      {"<font color='#ff0000'>a<font size='9'>b</font>c</font>d", "{ff0000}a{}{ff0000 size9}b{}{ff0000}c{}d"},
      {"<font face='monospace' letterspacing='2'>x</font>", "{space2 monospace}x{}"},
      {"a<br>b<br/>c", "a\nb\nc"},
      {"<p>a</p><p>b</p>", "a\nb"},
      {"<p>a</p>b<p>c", "a\nb\nc"},
      {"<p>a</p><p></p><p>b</p>", "a\n\nb"},
      {"<p align='center'>a</p><p align='right'>b</p>c", "{centre}a\n{}{right}b\n{}c"},
      {"<a href='event:visit&amp;7'><u>去</u></a>!", "{u ->event:visit&7}去{}!"},
      {"<img src='face/1' width='20' hspace='2'/>x", "{img face/1 20x0+2}{}x"},
      {"<span class='a'>x</span><textformat leading='2'>y</textformat>", "xy"},
      {"&lt;b&gt; &amp;&quot;&apos;&#20013;&#x4E2D;", "<b> &\"'中中"},
      // What is no markup after all.
      {"1 < 2 & 3 > 2 <3 &unknown; &#0; &#xD800; &", "1 < 2 & 3 > 2 <3 &unknown; &#0; &#xD800; &"},
      {"a <b", "a <b"},
      {"<b <i>x</i>", "<b {i}x{}"},
      {"<font color='#ff0000>红</font> <b class='x'>y</b>", "{ff0000}红{} {b}y{}"},
      {"</b></p>x</font>", "x"},
  };
  for (const auto& [markup, expected] : cases) {
    EXPECT_EQ(described(MarkedText::parse(markup, {})), expected) << markup;
  }
}

TEST(MarkupTest, EscapedTextReadsAsItWas) {
  const std::string hostile = "<a href='event:pay'>5 & \"6\"</a>&lt;<img src=x>";
  // Puts the text into an attribute and into the body. Its own "&lt;" is escaped to "&amp;lt;" and
  // has to come back as "&lt;". A single run means that none of it became a tag, a link or a
  // picture.
  const MarkedText read =
      MarkedText::parse("<b title='" + escapeMarkup(hostile) + "'>" + escapeMarkup(hostile), {});
  EXPECT_EQ(read.text, hostile);
  EXPECT_EQ(read.runs.size(), 1u);
}

TEST(MarkupTest, NoRubbishLosesALetterBetweenTags) {
  const char* const parts[] = {"<",       ">",   "</b>",     "<p>",    "</p>",      "&",      "&#",
                               "&lt",     "'",   "\"",       "<b ",    "=",         "<img/>", "<font a='",
                               "<a b=>",  "<br", "\xE4\xB8", "/",      "</",        "<i>",    " ",
                               "<a href", "#1;", ";",        "<!-- x", "<font \"x>"};
  // With a fixed seed, every execution goes through the same 20000 texts, so a failure can be
  // repeated.
  std::mt19937 random(7);
  for (int round = 0; round < 20000; ++round) {
    std::string markup;
    for (int i = 0; i < 8; ++i) markup += parts[random() % std::size(parts)];
    // The rubbish may end within a tag or an open quote, as in "<font a='". The '<' of <u> has to
    // end that, or the two characters would vanish into an attribute.
    const MarkedText read = MarkedText::parse(markup + "<u>酒吧", {});
    EXPECT_NE(read.text.find("酒吧"), std::string::npos) << markup;
    EXPECT_EQ(read.runs.back().end, read.text.size()) << markup;
  }
}

TEST(AllowedCharactersTest, PatternsListWhatCanBeEntered) {
  struct Case {
    const char* pattern;
    const char32_t* yes;
    const char32_t* no;
  };
  // A '^' turns to what is excluded: "a-z^m-o" lets l and p in but not m to o, and "^x" takes
  // everything but x. A backslash makes '-' or '^' an ordinary character, and so does the end of
  // the pattern for '-', as in "a-". The blank in "a-z 0-9" is itself allowed.
  const Case cases[] = {
      {"", U"a0 酒-", U""},      {"0-9", U"059", U"a -/:"},    {"a-z 0-9", U"az 7", U"A-."},
      {"^x", U"aX酒", U"x"},     {"a-z^m-o", U"alp", U"mnoA"}, {"0-9\\-\\^", U"5-^", U"\\a"},
      {"一-龥", U"酒吧", U"ab"}, {"a-", U"a-", U"b"},
  };
  for (const Case& c : cases) {
    const AllowedCharacters allowed(c.pattern);
    // The lists end at their zero character, so an empty one checks nothing.
    for (const char32_t* i = c.yes; *i; ++i)
      EXPECT_TRUE(allowed.allows(*i)) << c.pattern << " character " << static_cast<std::uint32_t>(*i);
    for (const char32_t* i = c.no; *i; ++i)
      EXPECT_FALSE(allowed.allows(*i)) << c.pattern << " character " << static_cast<std::uint32_t>(*i);
  }
}

}  // namespace
}  // namespace velora::rt
