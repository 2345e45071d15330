#pragma once

// Lets wire records be members of what is kept as JSON. What an earlier version of the game has kept still
// serves: fields that a record has lost are passed over, those that it has gained start with their defaults.

#include <nlohmann/json.hpp>

#include "wire/Json.h"

namespace velora::sandbox {

/// Takes out whatever the type has no field for.
nlohmann::ordered_json withoutLostFields(const wire::Type& type, const nlohmann::ordered_json& kept);

}  // namespace velora::sandbox

namespace nlohmann {

template <class Record>
requires requires {
  Record::BASEVERSION;
}
struct adl_serializer<Record, void> {
  static void to_json(json& json, const Record& record) {
    json = velora::wire::toJson(wireType(&record), &record);
  }
  static void from_json(const json& json, Record& record) {
    const auto& type = wireType(&record);
    velora::wire::fromJson(type, &record, velora::sandbox::withoutLostFields(type, json));
  }
};

}  // namespace nlohmann
