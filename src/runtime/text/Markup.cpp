/*
 * Turns marked-up text into MarkedText: a plain string, the runs that format it and the pictures
 * in it. Parser walks through the markup once and hands each '<' to readTag and each '&' to
 * readEntity; what they refuse goes into the text as it stands. Tags change the current format and
 * link through a list of open tags, and text is appended with whatever is current at that moment.
 * escapeMarkup goes the other way, so that a text comes out of the parser unchanged.
 */
#include "runtime/text/Markup.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>

#include "base/Text.h"

namespace velora::rt {

namespace {

// Values beyond these are brought back to the limit, not refused: a size of 9000 becomes 500.
constexpr double kLargestLetter = 500, kLargestPicture = 4096;

bool letter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}
bool blank(char c) {
  return c == ' ' || c == '\t' || c == '\n' || c == '\r';
}
std::string lower(std::string_view text) {
  std::string made(text);
  for (char& c : made) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
  }
  return made;
}

// Reads the number a text begins with and ignores the rest, so "20px" is 20. Empty text and words
// give none.
std::optional<double> number(std::string_view text) {
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // from_chars also accepts "inf" and "nan", which no clamp would turn into a usable size.
  if (error != std::errc() || !std::isfinite(value)) return std::nullopt;
  return value;
}

// Unlike number(), this wants the whole text to be digits. Short forms are not widened, "#c400" is
// 0x00C400, and of more than six hex digits the last six count: "#80ff0000" is 0xFF0000.
std::optional<std::uint32_t> colour(std::string_view text) {
  int base = 10;
  if (text.starts_with('#')) {
    text.remove_prefix(1);
    base = 16;
  } else if (text.starts_with("0x") || text.starts_with("0X")) {
    text.remove_prefix(2);
    base = 16;
  }
  std::uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, base);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value & 0xFFFFFF;
}

struct Tag {
  std::string name;  // in small letters
  bool closing = false;
  std::vector<std::pair<std::string, std::string>> attributes;

  // The first of several attributes with one name wins. A missing attribute and an empty one look
  // the same, and the view is only good as long as the tag. Ask in small letters, since readTag
  // stores keys so.
  std::string_view operator[](std::string_view wanted) const {
    for (const auto& [key, value] : attributes) {
      if (key == wanted) return value;
    }
    return {};
  }
};

std::string decodeEntities(std::string_view text);

/// The tag that begins at `at`, which is moved behind it; none when it is none.
std::optional<Tag> readTag(std::string_view text, std::size_t& at) {
  // Only i moves while reading; at is set at the very end. After a failure the caller therefore
  // still stands at the '<' and can keep it as text.
  std::size_t i = at + 1;
  Tag tag;
  if (i < text.size() && text[i] == '/') {
    tag.closing = true;
    ++i;
  }
  // Keeps "1 < 2", "<3" and "<!--" as text.
  if (i >= text.size() || !letter(text[i])) return std::nullopt;
  const std::size_t name = i;
  while (i < text.size() && (letter(text[i]) || (text[i] >= '0' && text[i] <= '9'))) ++i;
  tag.name = lower(text.substr(name, i - name));

  while (true) {
    while (i < text.size() && (blank(text[i]) || text[i] == '/')) ++i;
    if (i >= text.size() || text[i] == '<') return std::nullopt;  // never closed
    if (text[i] == '>') break;
    const std::size_t key = i;
    while (i < text.size() && !blank(text[i]) && text[i] != '=' && text[i] != '>' && text[i] != '<') ++i;
    const std::string_view keyText = text.substr(key, i - key);
    while (i < text.size() && blank(text[i])) ++i;
    std::string_view value;
    if (i < text.size() && text[i] == '=') {
      ++i;
      while (i < text.size() && blank(text[i])) ++i;
      const char quote = i < text.size() ? text[i] : '\0';
      // A quote that is never closed must not swallow the text behind the tag.
      std::size_t end = quote == '"' || quote == '\'' ? text.find_first_of(std::string{quote, '<'}, i + 1)
                                                      : std::string_view::npos;
      // For color='#ff0000>红</font> the search meets '<' before a second quote. The value is then
      // read like an unquoted one, up to the '>', and loses its leading quote: #ff0000. So a
      // quoted value may hold '>' but no bare '<'.
      if (end != std::string_view::npos && text[end] == quote) {
        value = text.substr(i + 1, end - i - 1);
        i = end + 1;
      } else {
        end = i;
        while (end < text.size() && !blank(text[end]) && text[end] != '>' && text[end] != '<') ++end;
        value = text.substr(i, end - i);
        if (value.starts_with('"') || value.starts_with('\'')) value.remove_prefix(1);
        i = end;
      }
    }
    // Decoded only after the value's end is known, so a &quot; within it cannot end it.
    tag.attributes.emplace_back(lower(keyText), decodeEntities(value));
  }
  at = i + 1;
  return tag;
}

/// The character that the entity at `at` stands for; `at` is moved behind it. None when it is none.
std::optional<std::string> readEntity(std::string_view text, std::size_t& at) {
  // The ';' must be among the 12 bytes that begin with the '&', enough for &#x10FFFF; with its 10.
  // A lone '&' thus never searches the whole text.
  const std::size_t end = text.substr(0, at + 12).find(';', at);
  if (end == std::string_view::npos) return std::nullopt;
  std::string_view name = text.substr(at + 1, end - at - 1);
  constexpr std::pair<std::string_view, std::string_view> named[] = {
      {"lt", "<"}, {"gt", ">"}, {"amp", "&"}, {"quot", "\""}, {"apos", "'"}, {"nbsp", "\u00A0"}};
  for (const auto& [known, value] : named) {
    if (name == known) {
      at = end + 1;
      return std::string(value);
    }
  }
  if (!name.starts_with('#')) return std::nullopt;
  name.remove_prefix(1);
  const bool hex = name.starts_with('x') || name.starts_with('X');
  if (hex) name.remove_prefix(1);
  std::uint32_t code = 0;
  const auto [stop, error] = std::from_chars(name.data(), name.data() + name.size(), code, hex ? 16 : 10);
  if (error != std::errc() || stop != name.data() + name.size() || name.empty()) return std::nullopt;
  if (code == 13) code = '\n';
  const bool shown =
      code == '\t' || code == '\n' || (code >= ' ' && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF));
  if (!shown) return std::nullopt;
  std::string made;
  appendCodePoint(made, code);
  at = end + 1;
  return made;
}

std::string decodeEntities(std::string_view text) {
  std::string plain;
  // One pass, and what was decoded is not read again: "&amp;lt;" becomes "&lt;" and not "<".
  for (std::size_t at = 0; at < text.size();) {
    if (text[at] == '&') {
      if (const auto character = readEntity(text, at)) {
        plain += *character;
        continue;
      }
    }
    plain += text[at++];
  }
  return plain;
}

// Sets only what the tag names and leaves the rest alone, so applying the open tags from the
// outermost inwards gives the format at the innermost. Unknown tags and unreadable values change
// nothing.
void apply(const Tag& tag, TextFormat& format, std::string& link) {
  if (tag.name == "b") {
    format.bold = true;
  } else if (tag.name == "i") {
    format.italic = true;
  } else if (tag.name == "u") {
    format.underline = true;
  } else if (tag.name == "a") {
    link = tag["href"];
  } else if (tag.name == "p") {
    const std::string align = lower(tag["align"]);
    if (align == "center") format.align = TextAlign::Centre;
    if (align == "right") format.align = TextAlign::Right;
    if (align == "left" || align == "justify") format.align = TextAlign::Left;
  } else if (tag.name == "font") {
    if (const auto value = colour(tag["color"])) format.colour = *value;
    if (const auto value = number(tag["size"])) format.size = std::clamp(*value, 1.0, kLargestLetter);
    if (const auto value = number(tag["letterspacing"]))
      format.letterSpacing = std::clamp(*value, -kLargestLetter, kLargestLetter);
    if (const auto value = tag["face"]; !value.empty()) format.family = value;
  }
}

// Good for one parse(), which gives the result away. Between tags, format_ and link_ are what
// first_ becomes when all of open_ is applied in order.
class Parser {
 public:
  explicit Parser(const TextFormat& format) : first_(format), format_(format) {}

  MarkedText parse(std::string_view markup) {
    for (std::size_t at = 0; at < markup.size();) {
      if (markup[at] == '<') {
        if (const auto tag = readTag(markup, at)) {
          take(*tag);
          continue;
        }
      } else if (markup[at] == '&') {
        if (const auto character = readEntity(markup, at)) {
          put(*character);
          continue;
        }
      }
      // Searches from at + 1, so a '<' or '&' that was just refused goes out as text and the loop
      // moves on by at least one byte.
      const std::size_t end = std::min(markup.find_first_of("<&", at + 1), markup.size());
      put(markup.substr(at, end - at));
      at = end;
    }
    made_.format = format_;
    return std::move(made_);
  }

 private:
  void put(std::string_view text) {
    endParagraph();
    made_.append(text, format_, link_);
  }

  /// A closed paragraph ends its line, but only once something follows.
  void endParagraph() {
    // The line end takes the format of the run before it, so it keeps the alignment of the
    // paragraph it closes and not that of the next.
    if (paragraphClosed_) made_.append("\n", made_.runs.empty() ? format_ : made_.runs.back().format);
    paragraphClosed_ = false;
  }

  void take(const Tag& tag) {
    if (tag.name == "br") {
      put("\n");
    } else if (tag.name == "img") {
      if (!tag.closing) putPicture(tag);
    } else if (tag.closing) {
      close(tag.name);
    } else {
      if (tag.name == "p") {
        close("p");  // paragraphs do not nest
        endParagraph();
        // Text in front of a paragraph gets a line of its own: "x<p>a" gives "x\na". After a <br>
        // the line has already ended, and no empty one is added.
        if (!made_.text.empty() && made_.text.back() != '\n') made_.append("\n", format_);
      }
      open_.push_back(tag);
      apply(tag, format_, link_);
    }
  }

  /// What was opened within stays open: <b><i>x</b>y</i> ends only the bold.
  void close(const std::string& name) {
    const auto found =
        std::find_if(open_.rbegin(), open_.rend(), [&](const Tag& t) { return t.name == name; });
    // An end tag without a beginning is dropped.
    if (found == open_.rend()) return;
    if (name == "p") {
      endParagraph();  // an empty one has its line too
      paragraphClosed_ = true;
    }
    open_.erase(std::next(found).base());
    // A tag does not record what it replaced, so the format is built anew from the tags still
    // open. Closing the inner font of two thereby brings back the colour and size of the outer
    // one.
    format_ = first_;
    link_.clear();
    for (const Tag& tag : open_) apply(tag, format_, link_);
  }

  void putPicture(const Tag& tag) {
    const auto size = [&](std::string_view name) {
      // Missing, unreadable and negative values all become 0, which for width and height means the
      // picture's own size.
      return std::clamp(number(tag[name]).value_or(0), 0.0, kLargestPicture);
    };
    endParagraph();
    made_.pictures.push_back(
        {std::string(tag["src"]), size("width"), size("height"), size("hspace"), size("vspace")});
    made_.append(MarkedText::kPicture, format_, link_, static_cast<int>(made_.pictures.size()) - 1);
  }

  const TextFormat first_;
  TextFormat format_;
  std::string link_;
  std::vector<Tag> open_;
  bool paragraphClosed_ = false;
  MarkedText made_;
};

}  // namespace

void MarkedText::append(std::string_view more, const TextFormat& format, const std::string& link,
                        int picture) {
  // Keeps every run at least one byte long, and an empty text without runs.
  if (more.empty()) return;
  text += more;
  // Text that looks like the run before it lengthens that run. Pictures never join, even two equal
  // ones side by side, because each run holds a single index.
  if (!runs.empty() && picture < 0 && runs.back().picture < 0 && runs.back().format == format &&
      runs.back().link == link) {
    runs.back().end = text.size();
  } else {
    runs.push_back({text.size(), format, link, picture});
  }
}

MarkedText MarkedText::plain(std::string text, const TextFormat& format) {
  MarkedText made;
  made.append(text, format);
  made.format = format;
  return made;
}

MarkedText MarkedText::parse(std::string_view markup, const TextFormat& format) {
  return Parser(format).parse(markup);
}

// Both kinds of quotes are replaced too, so the result can also stand within a quoted attribute
// value.
std::string escapeMarkup(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    switch (c) {
      case '<':
        escaped += "&lt;";
        break;
      case '>':
        escaped += "&gt;";
        break;
      case '&':
        escaped += "&amp;";
        break;
      case '"':
        escaped += "&quot;";
        break;
      case '\'':
        escaped += "&apos;";
        break;
      default:
        escaped += c;
    }
  }
  return escaped;
}

}  // namespace velora::rt
