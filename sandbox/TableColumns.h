#pragma once

// For tables whose rows are no records of the servers' messages: what their columns are called and where they
// lie in the struct. See People.cpp.

#include <cstddef>
#include <cstdint>

#include "wire/Record.h"

namespace velora::sandbox {

inline wire::Field number(const char* name, std::size_t offset) {
  wire::Field field{};
  field.name = name;
  field.type = &wire::numberType;
  field.offset = static_cast<std::uint32_t>(offset);
  field.kind = wire::Kind::U32;
  return field;
}

inline wire::Field text(const char* name, std::size_t offset, std::uint32_t room) {
  wire::Field field = number(name, offset);
  field.type = &wire::textType;
  field.kind = wire::Kind::Text;
  field.room = room;
  return field;
}

template <class Record>
wire::Field record(const char* name, std::size_t offset) {
  wire::Field field = number(name, offset);
  field.type = &wireType(static_cast<const Record*>(nullptr));
  field.kind = wire::Kind::Record;
  return field;
}

/// The type of a struct with these columns.
template <class Row, std::size_t N>
wire::Type rowType(const char* name, const wire::Field (&fields)[N]) {
  auto described = wire::describeElement<Row>();
  described.name = name;
  described.fields = fields;
  return described;
}

}  // namespace velora::sandbox
