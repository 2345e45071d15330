#pragma once

// Gives every fixed list in a record its elements, so that the record can be sent: they all are 0 or empty.

#include "wire/Access.h"

namespace velora::sandbox {

inline void fillLists(const wire::Type& type, void* value) {
  for (const wire::Field& field : type.fields) {
    void* member = wire::memberOf(field, value);
    if (type.isUnion) continue;  // arms are made by whoever sets them
    if (field.form == wire::Form::One) {
      if (field.kind == wire::Kind::Record) fillLists(*field.type, member);
      continue;
    }
    if (field.form == wire::Form::Fixed) field.type->resize(member, field.limit);
    if (field.kind != wire::Kind::Record) continue;
    std::size_t count = 0;
    auto* element = static_cast<char*>(const_cast<void*>(field.type->view(member, count)));
    for (; count > 0; --count, element += field.type->size) fillLists(*field.type, element);
  }
}

template <class Record>
Record& fillLists(Record& record) {
  fillLists(wireType(&record), &record);
  return record;
}

}  // namespace velora::sandbox
