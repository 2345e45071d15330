/*
 * Filters kept JSON down to the fields that a wire type knows, at every depth.
 */
#include "sandbox/RecordJson.h"

namespace velora::sandbox {

nlohmann::ordered_json withoutLostFields(const wire::Type& type, const nlohmann::ordered_json& kept) {
  if (kept.is_array()) {
    auto each = nlohmann::ordered_json::array();
    // An array's elements are filtered by the type passed for the array itself, and values that
    // are no objects pass unchanged.
    for (const auto& element : kept) each.push_back(withoutLostFields(type, element));
    return each;
  }
  if (!kept.is_object()) return kept;
  auto left = nlohmann::ordered_json::object();
  for (const wire::Field& field : type.fields) {
    if (const auto found = kept.find(field.name); found != kept.end()) {
      left[field.name] = withoutLostFields(*field.type, *found);
    }
  }
  return left;
}

}  // namespace velora::sandbox
