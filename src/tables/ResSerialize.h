#pragma once

// The bytes of a stored table: the number of rows, then the rows as they travel in the server's reply. A
// single value is four bytes.

#include <memory>
#include <optional>

#include "tables/IResState.h"

namespace velora {

/// A table or value as it was stored.
struct ResEntry {
  std::uint32_t ResNum = 0;  // may be more than the rows that could be read
  ResObject ResData;
  ResSet holder;  // owns the rows
};

class ResSerialize {
 public:
  static ResSerialize& instance();

  /// None for a name that is not stored, and for a table without rows. Holds whole rows only: one that cannot
  /// be encoded ends the table.
  std::optional<std::vector<std::uint8_t>> srlzRes(std::string_view resType, const ResObject& resData,
                                                   std::uint32_t resCount);
  /// None for a name that is not stored. Rows that end early are left out. They go into `holder`, or into a
  /// set of their own.
  std::optional<ResEntry> deSrzRes(std::string_view resType, std::vector<std::uint8_t> bytes,
                                   ResSet holder = nullptr);
};

}  // namespace velora
