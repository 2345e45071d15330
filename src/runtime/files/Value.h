#pragma once

// A value that can be kept in a file: a flag, a number, a text, bytes, a list, or an object with a class name
// and named fields.
//
//   Value settings = Object{"settings", {{"musicOn", true}, {"server", "http://..."}}};
//   Bytes file = encode(settings);
//   if (auto read = decode(file)) read->field("musicOn").boolean(true);
//
// Reading is forgiving: asking a value for what it isn't gives the fallback, so that a file of an older or
// newer version of the game still serves with the fields that both know.
//
// The file form begins with "VLRO" and a version; all numbers are little-endian. decode() takes any bytes,
// also hostile ones, and gives none for what encode() hasn't written.

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "runtime/files/Bytes.h"

namespace velora::rt {

class Value;
using List = std::vector<Value>;
struct Object {
  std::string className;
  std::map<std::string, Value, std::less<>> fields;
  bool operator==(const Object&) const;
};

class Value {
 public:
  Value() = default;  // nothing
  Value(bool value) : value_(value) {}
  Value(double value) : value_(value) {}
  template <class Integer>
  requires std::is_integral_v<Integer> Value(Integer value) : value_(static_cast<std::int64_t>(value)) {}
  Value(std::string value) : value_(std::move(value)) {}
  Value(std::string_view value) : value_(std::string(value)) {}
  Value(const char* value) : value_(std::string(value)) {}
  Value(Bytes value) : value_(std::move(value)) {}
  Value(List value) : value_(std::move(value)) {}
  Value(Object value) : value_(std::move(value)) {}

  bool nothing() const { return std::holds_alternative<std::monostate>(value_); }

  bool boolean(bool fallback = false) const;
  /// Whole numbers and fractions stand in for each other.
  std::int64_t integer(std::int64_t fallback = 0) const;
  double number(double fallback = 0) const;
  std::string text(std::string_view fallback = {}) const;
  /// Empty when it is something else, as are the next two.
  const Bytes& bytes() const;
  const List& list() const;
  const Object& object() const;
  /// A field of an object; nothing when it is no object or has no such field.
  const Value& field(std::string_view name) const;

  bool operator==(const Value&) const = default;

 private:
  friend Bytes encode(const Value& value);
  std::variant<std::monostate, bool, std::int64_t, double, std::string, Bytes, List, Object> value_;
};

Bytes encode(const Value& value);
std::optional<Value> decode(ByteView file);

}  // namespace velora::rt
