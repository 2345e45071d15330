#pragma once

// How the structs of the .schema files are described, so that one codec serves them all.
//
// A record is a plain struct. Numbers are held in 32 bits whatever their width on the wire, texts are UTF-8
// in a std::string, lists are vectors. A list's length and a union's arm are chosen by fields of their own,
// which the caller sets too, or leaves to makeReady() and choose():
//
//   cspkg::CSPkg package;
//   package.head.cmd = cspkg::CS_CMD_HIRE;
//   package.body.hire.emplace().type = cspkg::CS_HIRE_CMD_GET_INFO_REQ;
//   if (int error = package.encode(buffer)) trace(ErrorMap::getErrorString(error));
//
// `encode` and `decode` take the version at which to write or read; 0, or one above the record's own, means
// its current one. Fields younger than that version are left out. They answer 0 or a code of ErrorMap, and
// leave the buffer behind the last byte that they handled. Decoding checks every count and length before it
// takes memory for it, and broken UTF-8 arrives as U+FFFD.

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "wire/ByteBuffer.h"
#include "wire/UInt64.h"

namespace velora::wire {

enum class Kind : std::uint8_t { U8, U16, U32, I8, I16, I32, Id64, Text, Record, Union };
enum class Form : std::uint8_t { One, Optional, Counted, Fixed };

struct Type;

/// The field of a record or the arm of a union.
struct Field {
  const char* name;
  const Type* type;       // of the value, or of each element
  std::uint32_t offset;   // in the struct
  std::uint32_t refer;    // offset of the number that counts the elements or selects the arm
  std::int32_t selector;  // of an arm
  std::uint32_t limit;    // elements: at most so many, or exactly
  std::uint32_t room;     // of a text, in UTF-16 units with its closing zero
  std::uint16_t since;
  Kind kind;
  Form form;
  bool secret;  // never traced
};

/// A record or union, or the value of a field.
struct Type {
  const char* protocol;
  const char* name;
  std::span<const Field> fields;
  std::uint16_t base, current;  // versions
  bool isUnion;

  // Offsets on the wire of what encoding fills in afterwards; none where the width is 0 or the offset
  // negative.
  std::uint8_t indicatorWidth;
  std::int16_t indicatorAt;
  std::int16_t lengthAt;
  std::int16_t bodyLengthAt;
  std::int16_t body;  // index of the field with that length

  // What the codec needs to make values and lists of this type.
  std::size_t size;
  void (*construct)(void* at);
  void (*destroy)(void* value);
  void (*copy)(void* at, const void* from);
  void* (*resize)(void* list, std::size_t count);  // answers the first element
  const void* (*view)(const void* list, std::size_t& count);

  std::uint32_t cutVersion(std::uint32_t asked) const {
    return asked == 0 || asked > current ? current : asked;
  }
};

/// The types of one protocol by name, or of all.
std::span<const Type* const> types();
const Type* findType(const std::string& protocol, const std::string& name);

template <class T>
constexpr Type describeValue(Type type = {}) {
  type.size = sizeof(T);
  type.construct = [](void* at) { new (at) T(); };
  type.destroy = [](void* value) { static_cast<T*>(value)->~T(); };
  type.copy = [](void* at, const void* from) { new (at) T(*static_cast<const T*>(from)); };
  return type;
}
template <class T>
constexpr Type describeElement(Type type = {}) {
  type = describeValue<T>(type);
  type.resize = [](void* list, std::size_t count) -> void* {
    auto& elements = *static_cast<std::vector<T>*>(list);
    elements.resize(count);
    return elements.data();
  };
  type.view = [](const void* list, std::size_t& count) -> const void* {
    auto& elements = *static_cast<const std::vector<T>*>(list);
    count = elements.size();
    return elements.data();
  };
  return type;
}

extern const Type numberType, id64Type, textType;
inline const Type& wireType(const UInt64*) {
  return id64Type;
}
inline const Type& wireType(const std::string*) {
  return textType;
}

/// The arm of a union as the codec sees it.
class AnyArm {
 public:
  const void* value() const { return value_; }
  void* value() { return value_; }
  void* renew(const Type& type);
  void clear(const Type& type);

 protected:
  AnyArm() = default;
  AnyArm(const AnyArm&) = delete;
  AnyArm& operator=(const AnyArm&) = delete;
  ~AnyArm() = default;
  void take(const Type& type, AnyArm& other);
  void copy(const Type& type, const AnyArm& other);

 private:
  void* value_ = nullptr;
};

/// The arm of a union that holds a record, a text or an id: absent until it is set or decoded. A constant one
/// that is absent reads as an empty value.
template <class T>
class Arm : public AnyArm {
 public:
  using Value = T;

  Arm() = default;
  Arm(const Arm& other) { copy(type(), other); }
  Arm(Arm&& other) noexcept { take(type(), other); }
  ~Arm() {
    if (value()) clear(type());
  }
  Arm& operator=(const Arm& other) {
    if (this != &other) copy(type(), other);
    return *this;
  }
  Arm& operator=(Arm&& other) noexcept {
    if (this != &other) take(type(), other);
    return *this;
  }
  template <class Value>
  requires std::is_same_v<std::remove_cvref_t<Value>, T> Arm& operator=(Value&& set) {
    emplace() = std::forward<Value>(set);
    return *this;
  }

  /// Holds a new value from now on.
  T& emplace() { return *static_cast<T*>(renew(type())); }
  void reset() { clear(type()); }

  explicit operator bool() const { return value() != nullptr; }
  T* get() { return static_cast<T*>(value()); }
  const T* get() const { return static_cast<const T*>(value()); }
  T& operator*() { return *get(); }
  const T& operator*() const {
    static const T nothing{};
    return value() ? *get() : nothing;
  }
  T* operator->() { return get(); }
  const T* operator->() const { return &**this; }

 private:
  static const Type& type() { return wireType(static_cast<const T*>(nullptr)); }
};

/// The arm of a union that holds a number. Absent, it is written as 0. Who reads it says what an absent one
/// means: a 0 is often a success.
struct AnyNumberArm {
  std::uint32_t bits = 0;
  bool present = false;
};
template <class T>
struct NumberArm : AnyNumberArm {
  using Value = T;

  NumberArm& operator=(T value) {
    bits = static_cast<std::uint32_t>(value);
    present = true;
    return *this;
  }
  T valueOr(T absent) const { return present ? static_cast<T>(bits) : absent; }
  /// None while it is absent.
  const T* get() const { return present ? reinterpret_cast<const T*>(&bits) : nullptr; }
};

// `select` chooses the arm of a union and means nothing to a record.
int encode(const Type& type, const void* value, ByteBuffer& buffer, std::uint32_t cutVersion,
           std::int32_t select = 0);
int decode(const Type& type, void* value, ByteBuffer& buffer, std::uint32_t cutVersion,
           std::int32_t select = 0);
/// Whether all fields that exist at the version are equal. Of a union, all arms count.
bool equal(const Type& type, const void* a, const void* b, std::uint32_t cutVersion = 0);
/// Whether every union holds the arm that its selector names. An older sender may have left it out.
bool complete(const Type& type, const void* value);

/// Gives fixed lists their elements, and counts the others.
void makeReady(const Type& type, void* value);
template <class Record>
Record& makeReady(Record& record) {
  makeReady(wireType(&record), &record);
  return record;
}

// --- choosing arms ---

/// A union inside a record, the arm that is meant, and the number in the record that selects arms.
struct Choice {
  const Field* arm;
  const void* value;
  const std::int32_t* selector;
};
/// `offset` is the arm's in its union. Throws std::logic_error when the record has no such union.
Choice findChoice(const Type& record, const void* value, const Type& unionType, std::size_t offset);

template <class Record, class Union, class Arm>
Choice findChoice(const Record& record, Arm Union::*arm) {
  static const Union some;
  const auto offset = reinterpret_cast<const char*>(&(some.*arm)) - reinterpret_cast<const char*>(&some);
  return findChoice(wireType(&record), &record, wireType(&some), offset);
}

/// Selects an arm of the union inside a record, which is then to be set:
///   choose(package, &CSPkgBody::hire).emplace()
template <class Record, class Union, class Arm>
Arm& choose(Record& record, Arm Union::*arm) {
  const Choice choice = findChoice(record, arm);
  *const_cast<std::int32_t*>(choice.selector) = choice.arm->selector;
  return static_cast<Union*>(const_cast<void*>(choice.value))->*arm;
}

/// The value of an arm, none unless it is the selected one and there.
template <class Record, class Union, class Arm>
const typename Arm::Value* chosen(const Record& record, Arm Union::*arm) {
  const Choice choice = findChoice(record, arm);
  return *choice.selector == choice.arm->selector ? (static_cast<const Union*>(choice.value)->*arm).get()
                                                  : nullptr;
}

}  // namespace velora::wire

// What generated headers say of a record before and inside its struct.

#define VELORA_WIRE_NAME(Name)                   \
  struct Name;                                   \
  extern const ::velora::wire::Type Name##_wire; \
  const ::velora::wire::Type& wireType(const Name*);

#define VELORA_WIRE_RECORD(Name, base, current)                                        \
  static constexpr std::uint32_t BASEVERSION = base, CURRVERSION = current;            \
  int encode(::velora::wire::ByteBuffer& buffer, std::uint32_t cutVersion = 0) const { \
    return ::velora::wire::encode(wireType(this), this, buffer, cutVersion);           \
  }                                                                                    \
  int decode(::velora::wire::ByteBuffer& buffer, std::uint32_t cutVersion = 0) {       \
    return ::velora::wire::decode(wireType(this), this, buffer, cutVersion);           \
  }                                                                                    \
  bool operator==(const Name& other) const {                                           \
    return ::velora::wire::equal(wireType(this), this, &other);                        \
  }

#define VELORA_WIRE_UNION(Name, base, current)                                                              \
  static constexpr std::uint32_t BASEVERSION = base, CURRVERSION = current;                                 \
  int encode(std::int32_t select, ::velora::wire::ByteBuffer& buffer, std::uint32_t cutVersion = 0) const { \
    return ::velora::wire::encode(wireType(this), this, buffer, cutVersion, select);                        \
  }                                                                                                         \
  int decode(std::int32_t select, ::velora::wire::ByteBuffer& buffer, std::uint32_t cutVersion = 0) {       \
    return ::velora::wire::decode(wireType(this), this, buffer, cutVersion, select);                        \
  }                                                                                                         \
  bool operator==(const Name& other) const {                                                                \
    return ::velora::wire::equal(wireType(this), this, &other);                                             \
  }
