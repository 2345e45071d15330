#include <algorithm>
#include <cctype>
#include <charconv>

#include "Schema.h"

namespace schemac {
namespace {

struct Token {
  std::string text;  // empty at the end of the file
  int line = 0;
  bool isName() const {
    return !text.empty() && (std::isalpha(static_cast<unsigned char>(text[0])) || text[0] == '_');
  }
  bool isNumber() const {
    return !text.empty() &&
           (std::isdigit(static_cast<unsigned char>(text[0])) || (text[0] == '-' && text.size() > 1));
  }
};

struct Failure {};  // leaves the statement that cannot be read

class Parser {
 public:
  Parser(const std::string& path, const std::string& text, Problems& problems) : problems_(problems) {
    file_.path = path;
    split(text);
  }

  File run() {
    while (!peek().text.empty()) {
      try {
        statement();
      } catch (Failure) {
        skipToStatement();
      }
    }
    return std::move(file_);
  }

 private:
  // Words and comments

  void split(const std::string& text) {
    int line = 1;
    bool alone = true;  // nothing but blanks so far on this line
    for (std::size_t at = 0; at < text.size();) {
      unsigned char c = text[at];
      std::size_t end = at + 1;
      if (c == '\n') {
        ++line;
        alone = true;
      } else if (c == '#') {
        end = std::min(text.find('\n', at), text.size());
        std::size_t first = text.find_first_not_of("# \t", at);
        std::string comment = first < end ? text.substr(first, end - first) : "";
        while (!comment.empty() && std::isspace(static_cast<unsigned char>(comment.back())))
          comment.pop_back();
        (alone ? above_ : behind_)[line] = comment;
      } else if (!std::isspace(c) && c != ',' && c != ';') {  // commas and semicolons may stand anywhere
        auto inWord = [&](char next) {
          return std::isalnum(static_cast<unsigned char>(next)) || next == '_';
        };
        if (inWord(c) ||
            (c == '-' && end < text.size() && std::isdigit(static_cast<unsigned char>(text[end])))) {
          while (end < text.size() && inWord(text[end])) ++end;
        } else if (c >= 0x80) {
          while (end < text.size() && static_cast<unsigned char>(text[end]) >= 0x80) ++end;
        } else if (text.compare(at, 2, "..") == 0 || text.compare(at, 2, "<=") == 0) {
          ++end;
        }
        tokens_.push_back({text.substr(at, end - at), line});
        alone = false;
      }
      at = end;
    }
    tokens_.push_back({"", line});
  }

  /// The comment lines right above a line, joined.
  std::string docAbove(int line) const {
    std::string doc;
    for (auto at = above_.find(line - 1); at != above_.end(); at = above_.find(--line - 1)) {
      doc = doc.empty() ? at->second : at->second + "\n" + doc;
    }
    return doc;
  }
  std::string docOf(int line) const {
    auto behind = behind_.find(line);
    return behind != behind_.end() ? behind->second : docAbove(line);
  }

  // Reading

  const Token& peek(std::size_t ahead = 0) const {
    return tokens_[std::min(next_ + ahead, tokens_.size() - 1)];
  }
  Token take() {
    Token token = peek();
    if (next_ + 1 < tokens_.size()) ++next_;
    return token;
  }
  bool takeIf(const std::string& text) {
    if (peek().text != text) return false;
    take();
    return true;
  }
  Place here() const { return {file_.path, peek().line}; }

  [[noreturn]] void fail(const std::string& text) {
    problems_.add(here(), text);
    throw Failure{};
  }
  std::string shown(const Token& token) const {
    return token.text.empty() ? "the file ends" : "`" + token.text + "` stands";
  }
  void expect(const std::string& text, const std::string& example) {
    if (!takeIf(text))
      fail(shown(peek()) + " where `" + text + "` belongs; write it as in `" + example + "`");
  }
  std::string name(const std::string& what, const std::string& example) {
    if (!peek().isName())
      fail(shown(peek()) + " where " + what + " belongs; write it as in `" + example + "`");
    return take().text;
  }
  Value value(const std::string& what, const std::string& example) {
    Value value;
    value.place = here();
    if (peek().isNumber()) {
      std::string text = take().text;
      bool minus = text[0] == '-';
      bool hex = text.size() > 2 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X');
      const char* from = text.data() + (hex ? 2 : minus ? 1 : 0);
      auto [end, error] = std::from_chars(from, text.data() + text.size(), value.number, hex ? 16 : 10);
      if (error != std::errc() || end != text.data() + text.size()) {
        problems_.add(value.place,
                      "`" + text + "` is no number; write digits only, or 0x and hexadecimal digits");
      }
      if (minus) value.number = -value.number;
    } else {
      value.name = name(what, example);
    }
    return value;
  }

  // Statements

  void statement() {
    const Token start = peek();
    if (start.text == "protocol") return protocol();
    if (file_.protocol.empty()) {
      problems_.add(here(), "the protocol is missing; begin the file with `protocol cspkg`");
      file_.protocol = "?";
    }
    if (start.text == "const") return constants();
    if (start.text == "record" || start.text == "union") return record();
    fail("`" + start.text + "` begins no statement; write `record`, `union` or `const`" +
         didYouMean(start.text, std::vector<std::string>{"record", "union", "const", "protocol"}));
  }

  void skipToStatement() {
    int line = peek().line;
    while (!peek().text.empty()) {
      const std::string& word = peek().text;
      bool first = next_ == 0 || tokens_[next_ - 1].line < peek().line;
      if (first && peek().line > line && (word == "record" || word == "union" || word == "const")) return;
      take();
    }
  }

  void protocol() {
    if (!file_.protocol.empty())
      problems_.add(here(), "a file has one protocol; move what follows into a file of its own");
    take();
    Place place = here();
    std::string wanted = name("the protocol's name", "protocol cspkg");
    if (std::find(kProtocols.begin(), kProtocols.end(), wanted) == kProtocols.end()) {
      problems_.add(place, "there is no protocol `" + wanted + "`; write cspkg, rtppkg, chatsvrpkg or rmpkg");
      wanted = "?";
    }
    if (file_.protocol.empty()) file_.protocol = wanted;
  }

  void constants() {
    Token start = take();
    std::string family = name("a constant's name", "const CS_MAX_HIRE = 10");
    if (takeIf("{")) {
      const Constant* before = nullptr;
      while (!takeIf("}")) {
        std::string member =
            peek().isNumber() ? take().text : name("a constant's name", "{ GET_INFO_REQ = 0  GET_INFO_RSP }");
        before = &constant(family + member, before);
      }
    } else {
      std::string doc = docOf(start.line);
      if (peek().text != "=")
        fail("the constant `" + family + "` has no value; write `const " + family + " = 10`");
      constant(family, nullptr).doc = doc;
    }
  }

  Constant& constant(const std::string& name, const Constant* before) {
    auto made = std::make_unique<Constant>();
    int line = tokens_[next_ - 1].line;
    made->place = {file_.path, line};
    made->name = name;
    made->doc = docOf(line);
    made->before = before;
    if (takeIf("=")) made->value = value("a number", "const CS_MAX_HIRE = 10");
    file_.constants.push_back(std::move(made));
    return *file_.constants.back();
  }

  void record() {
    auto made = std::make_unique<Record>();
    Token start = take();
    made->place = {file_.path, start.line};
    made->doc = docAbove(start.line);
    made->isUnion = start.text == "union";
    made->protocol = file_.protocol;
    made->name = name("the " + start.text + "'s name", start.text + " CSHirePkg 8..141 {");
    const std::string example = start.text + " " + made->name + " 8..141 {";
    made->base = value("the oldest version", example);
    if (takeIf("..")) {
      made->current = value("the current version", example);
    } else {
      made->current = made->base;  // one version only
    }
    expect("{", example);
    while (!takeIf("}")) {
      if (peek().text.empty()) fail("`" + made->name + "` does not end; close it with `}`");
      int line = peek().line;
      std::size_t from = next_;
      try {
        if (made->isUnion || !ownEntry(*made)) made->fields.push_back(field(made->isUnion));
      } catch (Failure) {  // the next line may be well
        if (next_ == from) take();
        while (peek().line == line && !peek().text.empty() && peek().text != "}") take();
      }
    }
    file_.records.push_back(std::move(made));
  }

  /// What a record says of itself: `indicator u16 at 0`, `length at 1`, `length of Body at 5`.
  bool ownEntry(Record& record) {
    if (peek().text == "indicator" && peek(2).text == "at") {
      take();
      std::string type = take().text;
      if (type != "u8" && type != "u16") fail("a version indicator is u8 or u16; write `indicator u16 at 0`");
      take();
      record.indicatorWidth = type == "u8" ? 1 : 2;
      record.indicatorAt = value("an offset", "indicator u16 at 0");
      return true;
    }
    if (peek().text == "length" && peek(1).text == "at") {
      take();
      take();
      record.lengthAt = value("an offset", "length at 1");
      return true;
    }
    if (peek().text == "length" && peek(1).text == "of" && peek(3).text == "at") {
      take();
      take();
      record.body = take().text;
      take();
      record.bodyLengthAt = value("an offset", "length of Body at 5");
      return true;
    }
    return false;
  }

  Field field(bool arm) {
    const std::string example = arm ? "0 getHireInfoReq CSHireGetInformationReq" : "position u8";
    Field made;
    made.place = here();
    made.doc = docOf(peek().line);
    if (arm) made.selector = value("the arm's selector", example);
    made.name = name(arm ? "the arm's name" : "a field's name", example);
    if (!arm && peek().isNumber() && peek().line == made.place.line) {
      fail("`" + made.name + " " + peek().text + "` says nothing here; a version is written `since " +
           peek().text + "`");
    }
    if (!peek().isName() || peek().line != made.place.line) {
      problems_.add(made.place, "`" + made.name + "` has no type; write `" + made.name + " u8` or the like");
      throw Failure{};
    }
    made.type = take().text;
    if (takeIf("(")) {
      if (made.type == "text") {
        made.room = value("the text's size", "text(32)");
      } else {
        made.refer = path("the field that selects the arm", made.type + "(type)");
      }
      expect(")", made.type == "text" ? "text(32)" : made.type + "(type)");
    }
    if (takeIf("?")) {
      const std::string how = made.type + "?(hasReply)";
      made.form = Field::Form::Optional;
      expect("(", how);
      made.refer = path("the field that tells whether it is there", how);
      expect(")", how);
    }
    if (takeIf("[")) list(made);
    while (peek().line == made.place.line) {
      if (takeIf("since")) {
        made.since = value("a version", "since 20");
      } else if (peek().text == "secret" &&
                 (peek(1).line != peek().line || peek(1).text == "since" || peek(1).text == "}")) {
        take();
        made.secret = true;
      } else if (arm && takeIf("asks")) {
        made.asks = true;
      } else {
        break;
      }
    }
    return made;
  }

  std::string path(const std::string& what, const std::string& example) {
    std::string path = name(what, example);
    while (takeIf(".")) path += "." + name(what, example);
    return path;
  }

  void list(Field& field) {
    const std::string example = field.type + "[count <= 10]";
    Value first = value("the number of elements", example);
    if (takeIf("<=") || takeIf("<")) {
      field.form = Field::Form::Counted;
      field.refer = first.name;
      if (first.name.empty())
        fail("a number counts nothing; name the field that does, as in `" + example + "`");
      field.count = value("the most elements", example);
    } else {
      field.form = Field::Form::Fixed;
      field.count = first;
    }
    expect("]", example);
  }

  Problems& problems_;
  File file_;
  std::vector<Token> tokens_;
  std::size_t next_ = 0;
  std::map<int, std::string> above_, behind_;  // comments alone on their line, and behind something
};

}  // namespace

File parse(const std::string& path, const std::string& text, Problems& problems) {
  return Parser(path, text, problems).run();
}

}  // namespace schemac
