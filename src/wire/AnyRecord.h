/*
 * Holds one value of a type known by its table alone, in memory of that type's size, and passes
 * both to the codec and the comparison.
 */
#pragma once

// A record or union whose type is known only while running: for the command `wire`, tests and benchmarks.

#include <new>

#include "wire/Record.h"

namespace velora::wire {

class AnyRecord {
 public:
  explicit AnyRecord(const Type& type) : type_(&type), value_(::operator new(type.size)) {
    type.construct(value_);
  }
  // The other keeps a null value, so its destructor destroys nothing, and its get gives null from
  // then on.
  AnyRecord(AnyRecord&& other) noexcept : type_(other.type_), value_(std::exchange(other.value_, nullptr)) {}
  AnyRecord& operator=(AnyRecord&&) = delete;
  ~AnyRecord() {
    if (value_) type_->destroy(value_);
    ::operator delete(value_);
  }

  const Type& type() const { return *type_; }
  void* get() { return value_; }
  const void* get() const { return value_; }

  int encode(ByteBuffer& buffer, std::uint32_t cutVersion = 0, std::int32_t select = 0) const {
    return wire::encode(*type_, value_, buffer, cutVersion, select);
  }
  int decode(ByteBuffer& buffer, std::uint32_t cutVersion = 0, std::int32_t select = 0) {
    return wire::decode(*type_, value_, buffer, cutVersion, select);
  }
  bool operator==(const AnyRecord& other) const {
    // Types are compared by address, before equal reads both values by one table.
    return type_ == other.type_ && equal(*type_, value_, other.value_);
  }

 private:
  const Type* type_;
  void* value_;
};

}  // namespace velora::wire
