/*
 * Answers questions about the unions in a record by walking its field table: what a package's
 * first union says, whether the selected members are set, and where a member and its selector lie.
 * A union does not know which member counts. The selector stands in the record around it, so each
 * search starts from that record. saidBy and complete look arms up at the union's current version,
 * not at that of a message.
 */
#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>
#include <string_view>

#include "wire/Access.h"
#include "wire/Said.h"

namespace velora::wire {

namespace {

bool completeArm(const Field& arm, const char* member) {
  // A number has a flag, since 0 is a value too; other arms are unset while their pointer is null.
  if (widthOf(arm.kind)) return reinterpret_cast<const AnyNumberArm*>(member)->present;
  const void* held = reinterpret_cast<const AnyArm*>(member)->value();
  return held && (arm.kind != Kind::Record || complete(*arm.type, held));
}

bool tellsResult(const Field& field) {
  constexpr std::array<std::string_view, 4> kNames{"result", "errorCode", "error", "res"};
  return field.form == Form::One && widthOf(field.kind) &&
         std::ranges::find(kNames, field.name) != kNames.end();
}

}  // namespace

Said saidBy(const Type& package, const void* value) {
  const auto answers = std::ranges::find(package.fields, Kind::Union, &Field::kind);
  if (answers == package.fields.end()) return {};
  Said said{.member = referOf(*answers, value)};
  const Field* arm = armOf(*answers->type, said.member, answers->type->current);
  // The selector is reported even if no arm belongs to it.
  if (!arm) return said;
  const char* member = memberOf(*arm, memberOf(*answers, value));
  if (widthOf(arm->kind)) {
    said.code = reinterpret_cast<const AnyNumberArm*>(member)->bits;
  } else if (const void* answer = reinterpret_cast<const AnyArm*>(member)->value();
             answer && arm->kind == Kind::Record) {
    said.type = arm->type;
    said.answer = answer;
    // The first such field in table order counts.
    const auto result = std::ranges::find_if(arm->type->fields, tellsResult);
    if (result != arm->type->fields.end()) {
      said.code = *reinterpret_cast<const std::uint32_t*>(memberOf(*result, answer));
    }
  }
  return said;
}

bool complete(const Type& type, const void* value) {
  for (const Field& field : type.fields) {
    const char* member = memberOf(field, value);
    if (field.kind == Kind::Union) {
      const Field* arm = armOf(*field.type, referOf(field, value), field.type->current);
      // A selector without an arm asks for nothing, so it passes.
      if (arm && !completeArm(*arm, memberOf(*arm, member))) return false;
    } else if (field.kind == Kind::Record && field.form == Form::One) {
      if (!complete(*field.type, member)) return false;
    } else if (field.kind == Kind::Record && field.form != Form::Optional) {
      // Optional records are not looked into, even if one holds an unset member.
      const Elements elements(field, member);
      for (std::size_t i = 0; i < elements.count; ++i) {
        if (!complete(*field.type, elements[i])) return false;
      }
    }
  }
  return true;
}

// The union is found by its type's address, the arm by its offset within the union. The pointers
// lead into value itself, so they last no longer than it does.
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
