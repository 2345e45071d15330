#pragma once

// Tables as texts that a person reads and tunes:
//
//   # A line of names tells what the columns hold. What all rows share stands there too, as name=value.
//   ID     Name      BuyPriceInPaperMoney  Type=dan  TypeID=1
//   20001  繁星舞池  28000
//   20002  彩虹舞池  36000
//
//   # Names behind a + tell more of rows that stand above, found by their first column.
//   + ID   Desc
//   20001  "A blank needs quotes."
//
// Columns are the fields of the record that a row becomes. Fields without a column stay 0 or empty, and so do
// those with a dot. In a list, commas part the elements and colons the fields of each: 10601:2,10602:1. What
// is left out at the end is 0. A text with such signs in a list needs quotes too.

#include <filesystem>
#include <stdexcept>
#include <vector>

#include "wire/Record.h"

namespace velora::sandbox {

/// What is wrong with a table, with file, line and field.
struct TableError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Adds the rows of a file to `rows`, a vector of structs that `type` describes.
void readTable(const std::filesystem::path& file, const wire::Type& type, void* rows);
template <class Row>
std::vector<Row> readTable(const std::filesystem::path& file) {
  std::vector<Row> rows;
  readTable(file, wireType(static_cast<const Row*>(nullptr)), &rows);
  return rows;
}

}  // namespace velora::sandbox
