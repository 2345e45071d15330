/*
 * Prepares a filled-in record for encoding by walking its description recursively. Nested records
 * and list elements are made ready first, then the record's own count fields are set from the
 * lengths of its lists. A union has no counts to set: only those of its arms that hold a record
 * are followed.
 */
#include "wire/Access.h"

namespace velora::wire {

namespace {

void readyElements(const Field& field, void* member) {
  std::size_t count = 0;
  // `view` answers a const pointer whatever the list is; the cast is sound because the member
  // belongs to the mutable record given to makeReady().
  auto* element = static_cast<char*>(const_cast<void*>(field.type->view(member, count)));
  for (; count > 0; --count, element += field.type->size) makeReady(*field.type, element);
}

void readyArm(const Field& arm, char* member) {
  if (arm.kind != Kind::Record) return;
  // An absent arm stays absent.
  if (void* held = reinterpret_cast<AnyArm*>(member)->value()) makeReady(*arm.type, held);
}

}  // namespace

void makeReady(const Type& type, void* value) {
  char* record = static_cast<char*>(value);
  for (const Field& field : type.fields) {
    char* member = memberOf(field, record);
    if (type.isUnion) {
      readyArm(field, member);
    } else if (field.form == Form::One || field.form == Form::Optional) {
      if (field.kind == Kind::Record || field.kind == Kind::Union) makeReady(*field.type, member);
    } else {
      // Resizing comes before readyElements(), so that elements added here are made ready too.
      if (field.form == Form::Fixed) field.type->resize(member, field.limit);
      if (field.kind == Kind::Record) readyElements(field, member);
    }
  }
  if (type.isUnion) return;
  // Lists that share a count are as long as the longest; one that is shorter cannot be written.
  const auto counted = [&](auto call) {
    for (const Field& field : type.fields) {
      if (field.form != Form::Counted) continue;
      const std::size_t held = Elements(field, memberOf(field, record)).count;
      call(number(record + field.refer), static_cast<std::uint32_t>(held));
    }
  };
  // All counts are cleared before any is raised. With lists of 3 and 2 sharing a count that held
  // 5, the result is 3; clearing it at each list would leave 2, and not clearing it 5.
  counted([](std::uint32_t& count, std::uint32_t) { count = 0; });
  counted([](std::uint32_t& count, std::uint32_t held) { count = std::max(count, held); });
}

}  // namespace velora::wire
