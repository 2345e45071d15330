/*
 * Turns a Value into bytes and back, and answers what is asked of a Value. encode() walks the tree
 * and appends each part to a Writer. decode() lets a Reader take the parts off again in the same
 * order; a length beyond the end throws Damaged, which decode() turns into no value. A change to
 * the form has to be made in both.
 */
#include "runtime/files/Value.h"

#include <bit>
#include <cmath>
#include <stdexcept>

namespace velora::rt {

namespace {

// The form of a file: "VLRO", the version, one value. A value is its kind and then
//   Flag: one byte          Integer, Number: 8 bytes      Text, Binary: length, bytes
//   List: count, values     Object: class name, count, then name and value of each field
// Lengths and counts have 4 bytes, names are a length and bytes.
constexpr std::string_view kMark = "VLRO";
constexpr std::uint8_t kVersion = 1;
// These numbers stand in files, from Nothing as 0 to Object as 7. A new kind belongs at the end,
// here and in the variant of Value.
enum class Kind : std::uint8_t { Nothing, Flag, Integer, Number, Text, Binary, List, Object };

// The outermost value has depth 0, so 64 lists around one value still pass. Each level is a nested
// call, and the limit keeps them from using up the stack.
constexpr int kDeepest = 64;
constexpr int kMostValues = 1'000'000;  // keeps a small hostile file from filling the memory

class Writer {
 public:
  Bytes out = bytesOf(kMark);

  void kind(Kind kind) { out.push_back(static_cast<std::uint8_t>(kind)); }
  void number(std::uint64_t value, int bytes) {
    // The lowest byte goes first on every machine: 258 in 4 bytes is 2, 1, 0, 0.
    for (int i = 0; i < bytes; ++i) out.push_back(static_cast<std::uint8_t>(value >> (8 * i)));
  }
  void count(std::size_t size) {
    if (size > 0xFFFFFFFF) throw std::length_error("a value too long for a file");
    number(size, 4);
  }
  template <class Sequence>
  void bytes(const Sequence& sequence) {
    count(sequence.size());
    out.insert(out.end(), sequence.begin(), sequence.end());
  }
};

struct Damaged {};

class Reader {
 public:
  explicit Reader(ByteView file) : left_(file) {}

  ByteView take(std::size_t size) {
    // Has to come before first(), which must not be asked for more than there is.
    if (size > left_.size()) throw Damaged();
    const ByteView taken = left_.first(size);
    left_ = left_.subspan(size);
    return taken;
  }
  std::uint64_t number(int bytes) {
    std::uint64_t value = 0;
    int shift = 0;
    for (const std::uint8_t byte : take(static_cast<std::size_t>(bytes))) {
      // Widened before the shift, since a byte would otherwise be shifted as an int, too narrow
      // for the upper half of 8 bytes.
      value |= std::uint64_t{byte} << shift;
      shift += 8;
    }
    return value;
  }
  ByteView bytes() { return take(number(4)); }
  bool atEnd() const { return left_.empty(); }

  Value value(int depth = 0) {
    // values_ counts through the whole file, nested values included. One byte of a file can become
    // a Value many times its size.
    if (depth > kDeepest || ++values_ > kMostValues) throw Damaged();
    switch (static_cast<Kind>(number(1))) {
      case Kind::Nothing:
        return {};
      case Kind::Flag:
        return number(1) != 0;
      case Kind::Integer:
        return static_cast<std::int64_t>(number(8));
      case Kind::Number:
        return std::bit_cast<double>(number(8));
      case Kind::Text:
        return textOf(bytes());
      case Kind::Binary: {
        const ByteView content = bytes();
        return Bytes(content.begin(), content.end());
      }
      case Kind::List: {
        List list;
        // The count is not trusted with a reservation: a list that claims 0xFFFFFFFF entries grows
        // only by those that are there, and then take() throws.
        for (std::uint64_t count = number(4); count > 0; --count) list.push_back(value(depth + 1));
        return list;
      }
      case Kind::Object: {
        Object object{textOf(bytes()), {}};
        for (std::uint64_t count = number(4); count > 0; --count) {
          // Read in a statement of its own, because the order in which arguments are evaluated is
          // not fixed and the name comes first in the file. If a name occurs twice, the later
          // value stays.
          std::string name = textOf(bytes());
          object.fields.insert_or_assign(std::move(name), value(depth + 1));
        }
        return object;
      }
    }
    // Reached by a kind byte above 7.
    throw Damaged();
  }

 private:
  ByteView left_;
  int values_ = 0;
};

template <class... Cases>
struct Match : Cases... {
  using Cases::operator()...;
};
template <class... Cases>
Match(Cases...) -> Match<Cases...>;  // older compilers want to be told

}  // namespace

bool Object::operator==(const Object& other) const {
  return className == other.className && fields == other.fields;
}

bool Value::boolean(bool fallback) const {
  const bool* value = std::get_if<bool>(&value_);
  return value ? *value : fallback;
}

std::int64_t Value::integer(std::int64_t fallback) const {
  // Returned without a detour through double, which would round whole numbers beyond 2^53.
  if (const auto* whole = std::get_if<std::int64_t>(&value_)) return *whole;
  const double* value = std::get_if<double>(&value_);
  // The limit lies just below 2^63, about 9.22e18, beyond which the cast is undefined. NaN fails
  // the comparison too and gives the fallback. Fractions are cut towards zero: -7.9 gives -7.
  return value && std::abs(*value) < 9e18 ? static_cast<std::int64_t>(*value) : fallback;
}

double Value::number(double fallback) const {
  if (const double* value = std::get_if<double>(&value_)) return *value;
  const auto* whole = std::get_if<std::int64_t>(&value_);
  return whole ? static_cast<double>(*whole) : fallback;
}

std::string Value::text(std::string_view fallback) const {
  const std::string* value = std::get_if<std::string>(&value_);
  return value ? *value : std::string(fallback);
}

template <class T>
static const T& part(const T* found) {
  // One empty T for the whole run, so that the reference returned stays valid when nothing was
  // found.
  static const T none;
  return found ? *found : none;
}

const Bytes& Value::bytes() const {
  return part(std::get_if<Bytes>(&value_));
}
const List& Value::list() const {
  return part(std::get_if<List>(&value_));
}
const Object& Value::object() const {
  return part(std::get_if<Object>(&value_));
}

// What is missing gives a Value that is nothing, and its object() is empty, so calls can be
// chained without a check between them.
const Value& Value::field(std::string_view name) const {
  const auto& fields = object().fields;
  const auto found = fields.find(name);
  return part(found == fields.end() ? nullptr : &found->second);
}

Bytes encode(const Value& value) {
  Writer writer;
  writer.number(kVersion, 1);
  // A lambda can't call itself by name, so it is handed itself as self. The return type is written
  // out because the recursive calls need it before the body ends.
  const auto write = [&writer](const auto& self, const Value& value) -> void {
    writer.kind(static_cast<Kind>(value.value_.index()));  // the variant lists its types in the order of Kind
    std::visit(Match{
                   [](std::monostate) {},
                   [&](bool flag) { writer.number(flag, 1); },
                   [&](std::int64_t whole) { writer.number(static_cast<std::uint64_t>(whole), 8); },
                   [&](double number) { writer.number(std::bit_cast<std::uint64_t>(number), 8); },
                   [&](const std::string& text) { writer.bytes(text); },
                   [&](const Bytes& bytes) { writer.bytes(bytes); },
                   [&](const List& list) {
                     writer.count(list.size());
                     for (const Value& entry : list) self(self, entry);
                   },
                   [&](const Object& object) {
                     writer.bytes(object.className);
                     writer.count(object.fields.size());
                     // The map is sorted by name, so equal objects give equal bytes.
                     for (const auto& [name, field] : object.fields) {
                       writer.bytes(name);
                       self(self, field);
                     }
                   },
               },
               value.value_);
  };
  write(write, value);
  return std::move(writer.out);
}

std::optional<Value> decode(ByteView file) {
  try {
    Reader reader(file);
    if (textOf(reader.take(kMark.size())) != kMark || reader.number(1) != kVersion) return {};
    Value value = reader.value();
    // Bytes after the one value mean that encode() didn't write this.
    if (!reader.atEnd()) return {};
    return value;
  } catch (const Damaged&) {
    return {};
  }
}

}  // namespace velora::rt
