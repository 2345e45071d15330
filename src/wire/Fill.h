#pragma once

// Makes records with something in every field, for the tests and benchmarks that run over all of them.

#include "wire/Record.h"

namespace velora::wire {

struct Fill {
  std::uint32_t version = 0;  // fields that exist at this version; 0 for the current one
  unsigned arm = 0;           // each union holds its arm of this index, counted round
  std::size_t elements = 2;   // of each list, as far as it may have so many
  bool fullLists = false;     // as many as it may have
  std::uint32_t seed = 1;     // other seeds give other values
};

/// Sets every field so that the record can be encoded and comes back equal: counts and selectors fit what
/// they stand for, version indicators hold the version. Only the lengths of a web frame are known later.
/// Answers the selector for a union, 0 for a record.
std::int32_t fill(const Type& type, void* value, const Fill& how = {});

/// The number that stands at an offset on the wire, among the first fields of a record.
std::uint32_t& numberAt(const Type& type, void* record, int offset);

}  // namespace velora::wire
