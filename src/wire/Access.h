#pragma once

// How the codec, the comparison and the JSON texts reach into a record by its description.

#include <algorithm>

#include "wire/ErrorMap.h"
#include "wire/Record.h"

namespace velora::wire {

inline const char* memberOf(const Field& field, const void* record) {
  return static_cast<const char*>(record) + field.offset;
}
inline char* memberOf(const Field& field, void* record) {
  return static_cast<char*>(record) + field.offset;
}

/// The count or selector that a field refers to, as a signed number.
inline std::int32_t referOf(const Field& field, const void* record) {
  return *reinterpret_cast<const std::int32_t*>(static_cast<const char*>(record) + field.refer);
}

/// How many elements of a list, or of an optional record, travel. An error code if there can't be so many.
inline int countOf(const Field& field, const void* record, std::size_t& count) {
  count = field.limit;
  if (field.form == Form::Fixed) return ErrorMap::NO_ERROR;
  const std::int32_t refer = referOf(field, record);
  if (refer < 0) return ErrorMap::ERR_MINUS_REFER_VALUE;
  if (static_cast<std::uint32_t>(refer) > field.limit) return ErrorMap::ERR_REFER_BIGGER_THAN_COUNT;
  count = refer;
  return ErrorMap::NO_ERROR;
}

inline std::uint32_t& number(void* member) {
  return *static_cast<std::uint32_t*>(member);
}
inline std::uint32_t number(const void* member) {
  return *static_cast<const std::uint32_t*>(member);
}

constexpr int widthOf(Kind kind) {
  switch (kind) {
    case Kind::U8:
    case Kind::I8:
      return 1;
    case Kind::U16:
    case Kind::I16:
      return 2;
    case Kind::U32:
    case Kind::I32:
      return 4;
    default:
      return 0;
  }
}

/// The arm that a selector chooses, none if there is none at this version.
inline const Field* armOf(const Type& type, std::int32_t select, std::uint32_t cut) {
  for (const Field& arm : type.fields) {
    if (arm.selector == select) return arm.since <= cut ? &arm : nullptr;
  }
  return nullptr;
}

/// The elements of a list.
struct Elements {
  const char* first;
  std::size_t count, stride;

  Elements(const Field& field, const void* member)
      : first(static_cast<const char*>(field.type->view(member, count))), stride(field.type->size) {}
  const void* operator[](std::size_t i) const { return first + i * stride; }
};

}  // namespace velora::wire
