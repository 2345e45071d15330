#pragma once

// A 64-bit id: account numbers, whose high half is 0, and some server times.

#include <cstdint>
#include <string>

#include "wire/ByteBuffer.h"

namespace velora::wire {

class UInt64 {
 public:
  static constexpr int size = 8;  // on the wire
  static constexpr int COMPARE_RESULT_UNKOWN = -2;
  static constexpr int COMPARE_RESULT_SMALLER = -1;
  static constexpr int COMPARE_RESULT_EQUAL = 0;
  static constexpr int COMPARE_RESULT_LARGER = 1;

  UInt64() = default;
  UInt64(std::uint32_t high, std::uint32_t low) { setValue(high, low); }
  explicit UInt64(std::uint64_t value) : value_(value) {}

  void setValue(std::uint32_t high, std::uint32_t low) { value_ = std::uint64_t{high} << 32 | low; }
  std::uint32_t high() const { return static_cast<std::uint32_t>(value_ >> 32); }
  std::uint32_t low() const { return static_cast<std::uint32_t>(value_); }
  std::uint64_t value() const { return value_; }
  /// The exact decimal text.
  std::string string() const { return std::to_string(value_); }
  std::string toString() const { return string(); }

  /// COMPARE_RESULT_UNKOWN against none.
  int compare(const UInt64* other) const {
    if (!other) return COMPARE_RESULT_UNKOWN;
    return value_ < other->value_   ? COMPARE_RESULT_SMALLER
           : value_ > other->value_ ? COMPARE_RESULT_LARGER
                                    : COMPARE_RESULT_EQUAL;
  }
  bool operator==(const UInt64&) const = default;

  int getSize() const { return size; }
  int encode(ByteBuffer& buffer) const;
  /// With fewer than 8 bytes the value and the position stay as they are.
  int decode(ByteBuffer& buffer);

 private:
  std::uint64_t value_ = 0;
};

}  // namespace velora::wire
