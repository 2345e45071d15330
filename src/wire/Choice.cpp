#include <stdexcept>
#include <string>

#include "wire/Access.h"

namespace velora::wire {

namespace {

bool completeArm(const Field& arm, const char* member) {
  if (widthOf(arm.kind)) return reinterpret_cast<const AnyNumberArm*>(member)->present;
  const void* held = reinterpret_cast<const AnyArm*>(member)->value();
  return held && (arm.kind != Kind::Record || complete(*arm.type, held));
}

}  // namespace

bool complete(const Type& type, const void* value) {
  for (const Field& field : type.fields) {
    const char* member = memberOf(field, value);
    if (field.kind == Kind::Union) {
      const Field* arm = armOf(*field.type, referOf(field, value), field.type->current);
      if (arm && !completeArm(*arm, memberOf(*arm, member))) return false;
    } else if (field.kind == Kind::Record && field.form == Form::One) {
      if (!complete(*field.type, member)) return false;
    } else if (field.kind == Kind::Record && field.form != Form::Optional) {
      const Elements elements(field, member);
      for (std::size_t i = 0; i < elements.count; ++i) {
        if (!complete(*field.type, elements[i])) return false;
      }
    }
  }
  return true;
}

Choice findChoice(const Type& record, const void* value, const Type& unionType, std::size_t offset) {
  for (const Field& field : record.fields) {
    if (field.kind != Kind::Union || field.type != &unionType) continue;
    for (const Field& arm : unionType.fields) {
      if (arm.offset != offset) continue;
      return {&arm, memberOf(field, value),
              reinterpret_cast<const std::int32_t*>(static_cast<const char*>(value) + field.refer)};
    }
  }
  throw std::logic_error(std::string(record.name) + " does not hold a " + unionType.name);
}

}  // namespace velora::wire
