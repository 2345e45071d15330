#pragma once

// Lets wire records be members of what is kept as JSON.

#include <nlohmann/json.hpp>

#include "wire/Json.h"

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
    velora::wire::fromJson(wireType(&record), &record, ordered_json(json));
  }
};

}  // namespace nlohmann
