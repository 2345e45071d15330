#pragma once

// What an answer says in short, for whoever handles all of them alike.

#include "wire/Record.h"

namespace velora::wire {

struct Said {
  std::int32_t member = 0;  // which of a package's answers it is: the number that selects it
  std::uint32_t code = 0;   // its result or error; 0 when it has none

  /// The answer itself, for who has to know more of it; none when it is another record. It lasts as long as
  /// the package.
  template <class Answer>
  const Answer* as() const {
    return type == &wireType(static_cast<Answer*>(nullptr)) ? static_cast<const Answer*>(answer) : nullptr;
  }
  const Type* type = nullptr;  // of the answer, if it is a record
  const void* answer = nullptr;

  bool operator==(const Said& other) const { return member == other.member && code == other.code; }
};

/// Of a feature's package: a record with a union.
Said saidBy(const Type& package, const void* value);
template <class Package>
Said saidBy(const Package& package) {
  return saidBy(wireType(&package), &package);
}

}  // namespace velora::wire
