#pragma once

// What an answer says in short, for whoever handles all of them alike.

#include "wire/Record.h"

namespace velora::wire {

struct Said {
  std::int32_t member = 0;  // which of a package's answers it is: the number that selects it
  std::uint32_t code = 0;   // its result or error; 0 when it has none

  bool operator==(const Said&) const = default;
};

/// Of a feature's package: a record with a union.
Said saidBy(const Type& package, const void* value);
template <class Package>
Said saidBy(const Package& package) {
  return saidBy(wireType(&package), &package);
}

}  // namespace velora::wire
