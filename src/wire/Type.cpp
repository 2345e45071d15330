/*
 * Manages the memory behind a union's arms without knowing their C++ types, and finds types by
 * name. An arm owns at most one heap value, which is made, copied and destroyed through the
 * functions in its Type, so each call must get the Type with which the value was made.
 */
#include <new>

#include "wire/Record.h"

namespace velora::wire {

constexpr Type numberType = describeElement<std::uint32_t>();
constexpr Type id64Type = describeElement<UInt64>();
constexpr Type textType = describeElement<std::string>();

void* AnyArm::renew(const Type& type) {
  clear(type);
  void* memory = ::operator new(type.size);
  type.construct(memory);
  return value_ = memory;
}

void AnyArm::clear(const Type& type) {
  if (!value_) return;
  type.destroy(value_);
  ::operator delete(std::exchange(value_, nullptr));
}

void AnyArm::take(const Type& type, AnyArm& other) {
  clear(type);
  value_ = std::exchange(other.value_, nullptr);
}

// The copy is made before the old value goes, so a failed allocation leaves the arm as it was.
// Copying an absent arm empties this one.
void AnyArm::copy(const Type& type, const AnyArm& other) {
  void* memory = nullptr;
  if (other.value_) {
    memory = ::operator new(type.size);
    type.copy(memory, other.value_);
  }
  clear(type);
  value_ = memory;
}

const Type* findType(const std::string& protocol, const std::string& name) {
  for (const Type* type : types()) {
    if (type->protocol == protocol && type->name == name) return type;
  }
  return nullptr;
}

}  // namespace velora::wire
