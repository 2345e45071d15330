#pragma once

// Records as JSON: an object with one member for each field, under its declared name. Integers are numbers, a
// 64-bit id is its decimal text, a union is an object that holds only the arms that are present.

#include <nlohmann/json_fwd.hpp>
#include <stdexcept>

#include "wire/Record.h"

namespace velora::wire {

enum class Secrets { Shown, Hidden };

nlohmann::ordered_json toJson(const Type& type, const void* value, Secrets secrets = Secrets::Shown);

/// What is wrong with a JSON text, for a person to read.
struct JsonError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

/// Sets the fields that `json` has; the others keep their values. Throws JsonError for members that the
/// record does not have and for values that do not suit their field.
void fromJson(const Type& type, void* value, const nlohmann::ordered_json& json);

/// The record's name and contents in one line for the debug trace, without secrets.
std::string traceLine(const Type& type, const void* value);
template <class Record>
std::string traceLine(const Record& record) {
  return traceLine(wireType(&record), &record);
}

}  // namespace velora::wire
