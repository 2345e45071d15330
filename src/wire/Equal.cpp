/*
 * Compares two values of the same Type field by field, ignoring fields newer than the cut version.
 * equal() and equalValue() call each other for nested records and unions, and the first difference
 * ends the comparison.
 */
#include "wire/Access.h"

namespace velora::wire {
namespace {

bool equalValue(const Field& field, const void* a, const void* b, std::uint32_t cut) {
  switch (field.kind) {
    case Kind::Id64:
      return *static_cast<const UInt64*>(a) == *static_cast<const UInt64*>(b);
    case Kind::Text:
      return *static_cast<const std::string*>(a) == *static_cast<const std::string*>(b);
    case Kind::Record:
    case Kind::Union:
      return equal(*field.type, a, b, cut);
    default:
      return number(a) == number(b);
  }
}

bool equalMember(const Type& type, const Field& field, const char* a, const char* b, std::uint32_t cut) {
  // Number arms are compared by their bits alone; the present flag plays no part.
  if (type.isUnion && widthOf(field.kind)) {
    return reinterpret_cast<const AnyNumberArm*>(a)->bits == reinterpret_cast<const AnyNumberArm*>(b)->bits;
  }
  if (type.isUnion) {
    const void* heldA = reinterpret_cast<const AnyArm*>(a)->value();
    const void* heldB = reinterpret_cast<const AnyArm*>(b)->value();
    // Two empty arms are equal, an empty and a filled one are not.
    return heldA && heldB ? equalValue(field, heldA, heldB, cut) : heldA == heldB;
  }
  // An optional record is compared whatever its count says; the count matters only as a field of
  // its own.
  if (field.form == Form::One || field.form == Form::Optional) return equalValue(field, a, b, cut);
  const Elements elementsA(field, a), elementsB(field, b);
  if (elementsA.count != elementsB.count) return false;
  for (std::size_t i = 0; i < elementsA.count; ++i) {
    if (!equalValue(field, elementsA[i], elementsB[i], cut)) return false;
  }
  return true;
}

}  // namespace

bool equal(const Type& type, const void* a, const void* b, std::uint32_t cutVersion) {
  const std::uint32_t cut = type.cutVersion(cutVersion);
  for (const Field& field : type.fields) {
    if (field.since <= cut && !equalMember(type, field, memberOf(field, a), memberOf(field, b), cut))
      return false;
  }
  return true;
}

}  // namespace velora::wire
