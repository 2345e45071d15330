/*
 * Finds the field of the configuration reply that holds a given row type, by the address of its
 * type description, or throws std::logic_error.
 */
#include "tables/Rows.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "tables/tables.schema.h"

namespace velora {

const wire::Field& tableOf(const wire::Type& row) {
  const auto fields = cspkg::CSResourceRsp_wire.fields;
  const auto found =
      std::ranges::find_if(fields, [&](const wire::Field& field) { return field.type == &row; });
  if (found == fields.end()) throw std::logic_error(std::string("no table holds ") + row.name);
  return *found;
}

}  // namespace velora
