/*
 * Parses a text table into a vector of structs whose layout is known only through wire::Type, so
 * no row type needs code of its own. Reader loads the whole file, then read() walks it line by
 * line. A line of names sets the columns and shared values for the rows below it, until the next
 * such line. Each cell of a row goes through set() and setValue() down to a number or text in
 * memory. The first error throws TableError; rows read before it remain in the vector.
 */
#include "sandbox/TableFile.h"

#include <charconv>
#include <fstream>
#include <sstream>

#include "base/Text.h"
#include "wire/Access.h"

namespace velora::sandbox {
namespace {

using namespace wire;

constexpr std::string_view BLANKS = " \r";

/// Cuts off what stands before `end`, and `end` itself. Inside quotes nothing ends.
std::string_view take(std::string_view& rest, char end) {
  bool quoted = false;
  std::size_t at = 0;
  for (; at < rest.size() && (quoted || rest[at] != end); ++at) {
    if (rest[at] == '"') quoted = !quoted;
  }
  const std::string_view taken = rest.substr(0, at);
  // Without an `end` the loop stops at the size, and at + 1 would lie past the view. The clamp
  // leaves `rest` empty instead.
  rest.remove_prefix(std::min(at + 1, rest.size()));
  return taken;
}

// Blanks go on both sides of the cell, so that an empty `line` afterwards means that no cell is
// left.
std::string_view takeCell(std::string_view& line) {
  line.remove_prefix(std::min(line.find_first_not_of(BLANKS), line.size()));
  const std::string_view cell = take(line, ' ');
  line.remove_prefix(std::min(line.find_first_not_of(BLANKS), line.size()));
  return cell;
}

class Reader {
 public:
  Reader(const std::filesystem::path& file, const Type& type, void* rows)
      : name_(file.filename().string()), type_(type), rows_(rows) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw TableError(file.string() + " cannot be read");
    std::ostringstream text;
    text << stream.rdbuf();
    text_ = std::move(text).str();
    // Tabs become blanks up front, so that cells need to be parted at ' ' only. Tabs inside quotes
    // change too.
    std::replace(text_.begin(), text_.end(), '\t', ' ');
  }

  void read() {
    for (std::string_view rest = text_; !rest.empty();) {
      const std::size_t end = std::min(rest.find('\n'), rest.size());
      std::string_view line = rest.substr(0, end);
      rest.remove_prefix(std::min(end + 1, rest.size()));
      // Counted before comments and empty lines are skipped, so that errors name the line an
      // editor shows.
      ++line_;
      // For a line of blanks only, find_last_not_of gives npos, and npos + 1 is 0, which makes the
      // line empty. The \r before a \n goes here too.
      line = line.substr(0, line.find_last_not_of(BLANKS) + 1);
      line.remove_prefix(std::min(line.find_first_not_of(BLANKS), line.size()));
      if (line.empty() || line[0] == '#') continue;
      if (line[0] >= '0' && line[0] <= '9') {
        readRow(line);
      } else {
        readNames(line);
      }
    }
  }

 private:
  struct Shared {
    const Field* field;
    // Points into text_, which stays unchanged once the constructor is done.
    std::string_view value;
  };

  [[noreturn]] void fail(const std::string& what) const {
    throw TableError(name_ + ":" + std::to_string(line_) + ": " + what);
  }
  [[noreturn]] void fail(const Field& field, std::string_view cell, const char* what) const {
    fail(std::string(field.name) + ": " + std::string(cell) + " " + what);
  }

  // `Type=dan` becomes a shared value of Type, a bare `ID` a column. Both lists start empty, so
  // nothing carries over from an earlier line of names.
  void readNames(std::string_view line) {
    columns_.clear();
    shared_.clear();
    adds_ = line[0] == '+';
    if (adds_) line.remove_prefix(1);
    while (!line.empty()) {
      std::string_view value = takeCell(line);
      const bool isShared = value.find('=') != value.npos;
      const std::string_view name = take(value, '=');
      const auto field = std::find_if(type_.fields.begin(), type_.fields.end(),
                                      [&](const Field& candidate) { return name == candidate.name; });
      if (field == type_.fields.end()) fail(std::string(type_.name) + " has no field " + std::string(name));
      if (isShared) {
        shared_.push_back({&*field, value});
      } else {
        columns_.push_back(&*field);
      }
    }
    // The first column is the key by which rows behind a + are found, and keys are compared as
    // numbers.
    if (columns_.empty() || widthOf(columns_[0]->kind) == 0) fail("the first column must be a number");
  }

  // Writes the line into the rows from `first` up to, but not including, `last`. A plain row is
  // appended, so the range holds just that one. Behind a + it is the first run of neighbours with
  // the key: with keys 1 1 2 1, key 1 gives 0 to 2, and the fourth row is not touched.
  void readRow(std::string_view line) {
    if (columns_.empty()) fail("a line with the names of the columns must come first");
    std::uint32_t key = 0;
    std::string_view rest = line;
    setNumber(*columns_[0], &key, takeCell(rest));
    std::size_t count = 0;
    type_.view(rows_, count);
    std::size_t first = count, last = count;
    if (adds_) {
      for (first = 0; first < count && keyOf(first) != key; ++first) {
      }
      for (last = first; last < count && keyOf(last) == key; ++last) {
      }
      if (first == last) fail("no row " + std::to_string(key) + " stands above");
    } else {
      type_.resize(rows_, ++last);
      // Fixed lists get their full length at once, because set() fills only elements that exist.
      for (const Field& field : type_.fields) {
        if (field.form == Form::Fixed) field.type->resize(memberOf(field, row(first)), field.limit);
      }
    }
    // Shared values go first, so that a column for the same field overrides them.
    for (; first < last; ++first) {
      for (const Shared& shared : shared_)
        set(*shared.field, memberOf(*shared.field, row(first)), shared.value);
      rest = line;
      for (const Field* field : columns_) {
        if (rest.empty()) fail(std::string(field->name) + " is missing");
        set(*field, memberOf(*field, row(first)), takeCell(rest));
      }
      if (!rest.empty()) fail(std::string(rest) + " stands behind the last column");
    }
  }

  // Asks for the start of the rows on each call, since appending a row may move them.
  char* row(std::size_t index) const {
    std::size_t count = 0;
    return static_cast<char*>(const_cast<void*>(type_.view(rows_, count))) + index * type_.size;
  }
  std::uint32_t keyOf(std::size_t index) const { return number(memberOf(*columns_[0], row(index))); }

  // Splits a list at its commas: 10601:2,10602:1 gives two elements, and setValue() splits each at
  // the colon and comes back here for every part.
  void set(const Field& field, char* member, std::string_view cell) const {
    if (field.form == Form::One) return setValue(field, member, cell);
    if (field.form != Form::Fixed) fail(std::string(field.name) + " cannot be written in a table");
    char* element = member;
    std::size_t count = 0;
    element = static_cast<char*>(const_cast<void*>(field.type->view(member, count)));
    for (std::string_view rest = cell; !rest.empty(); element += field.type->size) {
      if (count-- == 0) fail(field, cell, "has too many elements");
      setValue(field, element, take(rest, ','));
    }
  }

  void setValue(const Field& field, char* value, std::string_view cell) const {
    if (field.kind == Kind::Text) return setText(field, value, cell);
    if (field.kind != Kind::Record) return setNumber(field, value, cell);
    auto part = field.type->fields.begin();
    for (std::string_view rest = cell; !rest.empty(); ++part) {
      if (part == field.type->fields.end()) fail(field, cell, "has too many parts");
      set(*part, memberOf(*part, value), take(rest, ':'));
    }
  }

  void setNumber(const Field& field, void* value, std::string_view cell) const {
    const int width = widthOf(field.kind);
    if (width == 0) fail(std::string(field.name) + " cannot be written in a table");
    std::uint64_t read = 0;
    if (cell != ".") {
      const bool hex = cell.starts_with("0x");
      const std::string_view digits = cell.substr(hex ? 2 : 0);
      const auto [end, error] =
          std::from_chars(digits.data(), digits.data() + digits.size(), read, hex ? 16 : 10);
      // from_chars stops at the first sign that is no digit, so 30x ends too early. Numbers beyond
      // 64 bits fail here as well.
      if (error != std::errc() || end != digits.data() + digits.size()) fail(field, cell, "is no number");
      // Bits above the field's width must be 0. In a field of one byte, 255 >> 8 is 0 and passes,
      // 256 >> 8 is 1 and fails.
      if (read >> (8 * width)) fail(field, cell, "is too large");
    }
    number(value) = static_cast<std::uint32_t>(read);
  }

  void setText(const Field& field, void* value, std::string_view cell) const {
    // Comes before the quotes are cut off, so a dot in quotes remains a real dot.
    if (cell == ".") cell = {};
    if (cell.starts_with('"')) {
      if (cell.size() < 2 || !cell.ends_with('"')) fail(field, cell, "lacks a closing quote");
      cell = cell.substr(1, cell.size() - 2);
    }
    // At most room - 1 units fit. A written \n counts as two here, since it becomes one line break
    // only below.
    if (utf16Length(cell) >= field.room) fail(field, cell, "is too long");
    std::string& text = *static_cast<std::string*>(value);
    text = cell;
    for (std::size_t at = 0; (at = text.find("\\n", at)) != text.npos;) text.replace(at, 2, "\n");
  }

  std::string name_, text_;
  const Type& type_;
  void* rows_;
  int line_ = 0;
  std::vector<const Field*> columns_;
  std::vector<Shared> shared_;
  bool adds_ = false;
};

}  // namespace

void readTable(const std::filesystem::path& file, const Type& type, void* rows) {
  Reader(file, type, rows).read();
}

}  // namespace velora::sandbox
