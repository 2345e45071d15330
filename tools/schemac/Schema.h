#pragma once

// What the .schema files say, after reading and checking them. docs/schema.md describes the language.

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace schemac {

struct Place {
  std::string file;  // relative to the folder of sources
  int line = 0;
};

struct Problem {
  Place place;
  std::string text;         // what is wrong; how to mend it
  bool undeclared = false;  // names a record or constant that no file declares
};

class Problems {
 public:
  void add(const Place& place, std::string text) { all_.push_back({place, std::move(text), false}); }
  void undeclared(const Place& place, std::string text) { all_.push_back({place, std::move(text), true}); }
  /// By file and line, undeclared names last.
  std::vector<Problem> sorted() const;

 private:
  std::vector<Problem> all_;
};

/// A number as it was written: itself, or the name of a constant.
struct Value {
  Place place;
  std::string name;
  std::int64_t number = 0;  // known after the checks
};

struct Constant {
  Place place;
  std::string name, doc;
  std::optional<Value> value;  // left out: one more than the constant before it
  const Constant* before = nullptr;
  std::int64_t number = 0;
};

struct Record;

/// The field of a record or the arm of a union.
struct Field {
  enum class Form { One, Optional, Counted, Fixed };

  Place place;
  std::string name, doc;
  std::string type;
  Form form = Form::One;
  std::optional<Value> room;   // text(room)
  std::optional<Value> count;  // most or exact number of elements
  std::string refer;           // path of the field that counts the elements or selects the arm
  std::optional<Value> since;
  std::optional<Value> selector;  // of an arm
  bool secret = false;
  bool asks = false;  // an arm that changes nothing

  Record* record = nullptr;  // the type, when it is a record or a union
  std::int64_t version() const { return since->number; }
};

struct Record {
  Place place;
  std::string protocol, name, doc;
  bool isUnion = false;
  Value base, current;
  std::vector<Field> fields;
  std::optional<Value> indicatorAt;  // its own version, written over the bytes at this offset
  int indicatorWidth = 0;
  std::optional<Value> lengthAt;      // its whole length
  std::optional<Value> bodyLengthAt;  // the length of its field `body`
  std::string body;

  bool inArray = false;  // some record holds a list of them
};

struct File {
  std::string path;  // relative to the folder of sources
  std::string protocol;
  std::vector<std::unique_ptr<Constant>> constants;
  std::vector<std::unique_ptr<Record>> records;
};

struct Protocol {
  std::map<std::string, Constant*> constants;
  std::map<std::string, Record*> records;
};

struct Schema {
  std::vector<File> files;
  std::map<std::string, Protocol> protocols;
};

inline const std::vector<std::string> kProtocols = {"cspkg", "rtppkg", "chatsvrpkg", "rmpkg"};

inline bool isNumber(const std::string& type) {
  return type == "u8" || type == "u16" || type == "u32" || type == "i8" || type == "i16" || type == "i32";
}

/// Reads one file. What cannot be read is reported and left out.
File parse(const std::string& path, const std::string& text, Problems& problems);

/// Resolves all names and numbers across the files.
void check(Schema& schema, Problems& problems);

/// ", did you mean `x`?" when one of the names is close, else nothing.
template <class Names>
std::string didYouMean(const std::string& name, const Names& names);
std::size_t distance(const std::string& a, const std::string& b);

template <class Names>
std::string didYouMean(const std::string& name, const Names& names) {
  std::string best;
  std::size_t least = name.size() / 4 + 2;
  for (const std::string& candidate : names) {
    if (std::size_t d = distance(name, candidate); d < least) {
      least = d;
      best = candidate;
    }
  }
  return best.empty() ? "" : "; did you mean `" + best + "`?";
}

/// Writes headers and tables below `folder`, touching only the files whose text changes.
void writeCpp(const Schema& schema, const std::string& folder);

}  // namespace schemac
