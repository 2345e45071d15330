/*
 * Converts records to JSON and back by walking the field descriptions of their Type. In each
 * direction a function for the type calls one for the member and one for the single value, which
 * returns to the first for nested records and unions. Reading changes the value in place and
 * reports bad input by throwing JsonError.
 */
#include "wire/Json.h"

#include <charconv>
#include <nlohmann/json.hpp>

#include "wire/Access.h"

namespace velora::wire {
namespace {

using Json = nlohmann::ordered_json;

bool isSigned(Kind kind) {
  return kind == Kind::I8 || kind == Kind::I16 || kind == Kind::I32;
}

// The same bits read differently by kind: 0xFFFFFFFB is -5 for a signed field and 4294967291 for
// an unsigned one.
Json numberToJson(const Field& field, std::uint32_t bits) {
  return isSigned(field.kind) ? Json(static_cast<std::int32_t>(bits)) : Json(bits);
}

Json valueToJson(const Field& field, const void* value, Secrets secrets) {
  switch (field.kind) {
    case Kind::Id64:
      // As text an id survives readers that hold numbers as doubles, which are exact only up to
      // 2^53.
      return static_cast<const UInt64*>(value)->string();
    case Kind::Text:
      return *static_cast<const std::string*>(value);
    case Kind::Record:
    case Kind::Union:
      return toJson(*field.type, value, secrets);
    default:
      return numberToJson(field, number(value));
  }
}

// Lists give all the elements they hold, whatever the record's count field says.
Json memberToJson(const Field& field, const char* member, Secrets secrets) {
  if (field.form == Form::One || field.form == Form::Optional) return valueToJson(field, member, secrets);
  Json list = Json::array();
  const Elements elements(field, member);
  for (std::size_t i = 0; i < elements.count; ++i) list.push_back(valueToJson(field, elements[i], secrets));
  return list;
}

[[noreturn]] void wrong(const Field& field, const std::string& wanted) {
  throw JsonError(std::string(field.name) + " must be " + wanted);
}

std::uint32_t numberFromJson(const Field& field, const Json& json) {
  // Any 32 bits will do; the wire keeps the low ones.
  if (json.is_number_unsigned() && json.get<std::uint64_t>() <= UINT32_MAX) return json.get<std::uint64_t>();
  // The JSON parser marks numbers without a minus sign as unsigned, so parsed numbers get here
  // only when negative. -1 becomes 0xFFFFFFFF; -2147483649 and fractions end in the error.
  if (json.is_number_integer() && !json.is_number_unsigned() && json.get<std::int64_t>() >= INT32_MIN) {
    return static_cast<std::uint32_t>(json.get<std::int64_t>());
  }
  wrong(field, "a whole number of 32 bits");
}

UInt64 idFromJson(const Field& field, const Json& json) {
  if (json.is_number_unsigned()) return UInt64(json.get<std::uint64_t>());
  if (json.is_string()) {
    const std::string& text = json.get_ref<const std::string&>();
    std::uint64_t id = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
    // The whole text has to be digits: "12x", "-1", an empty text and a number beyond 64 bits are
    // all refused.
    if (error == std::errc() && end == text.data() + text.size()) return UInt64(id);
  }
  wrong(field, "a 64-bit number in quotes");
}

void valueFromJson(const Field& field, void* value, const Json& json) {
  switch (field.kind) {
    case Kind::Id64:
      *static_cast<UInt64*>(value) = idFromJson(field, json);
      break;
    case Kind::Text:
      if (!json.is_string()) wrong(field, "a text");
      *static_cast<std::string*>(value) = json.get<std::string>();
      break;
    case Kind::Record:
    case Kind::Union:
      fromJson(*field.type, value, json);
      break;
    default:
      number(value) = numberFromJson(field, json);
  }
}

void memberFromJson(const Field& field, char* member, const Json& json) {
  if (field.form == Form::One || field.form == Form::Optional) return valueFromJson(field, member, json);
  if (!json.is_array()) wrong(field, "an array");
  // Emptied first so that no old element lives on. Otherwise an object that leaves out a field
  // would keep the value of the element formerly in its place. The record's count field is not
  // adjusted; the JSON has to set it.
  field.type->resize(member, 0);
  char* element = static_cast<char*>(field.type->resize(member, json.size()));
  for (const Json& item : json) {
    valueFromJson(field, element, item);
    element += field.type->size;
  }
}

}  // namespace

// Members appear in the order of type.fields, as ordered_json keeps the order of insertion. A
// hidden field of a record becomes "***" as a whole, even if it is a list, and `secrets` is handed
// down to nested values.
Json toJson(const Type& type, const void* value, Secrets secrets) {
  Json json = Json::object();
  for (const Field& field : type.fields) {
    const char* member = memberOf(field, value);
    if (!type.isUnion) {
      json[field.name] =
          field.secret && secrets == Secrets::Hidden ? Json("***") : memberToJson(field, member, secrets);
    } else if (widthOf(field.kind)) {
      const auto& arm = *reinterpret_cast<const AnyNumberArm*>(member);
      if (arm.present) json[field.name] = numberToJson(field, arm.bits);
    } else if (const void* held = reinterpret_cast<const AnyArm*>(member)->value()) {
      json[field.name] = valueToJson(field, held, secrets);
    }
  }
  return json;
}

// Works through the members in their JSON order, so a throw leaves those before it already
// changed. In a union, arms that the JSON does not name stay as they are.
void fromJson(const Type& type, void* value, const Json& json) {
  if (!json.is_object()) throw JsonError(std::string(type.name) + " must be an object");
  for (const auto& member : json.items()) {
    const std::string& name = member.key();
    const Json& item = member.value();
    const auto field =
        std::find_if(type.fields.begin(), type.fields.end(), [&](const Field& f) { return name == f.name; });
    if (field == type.fields.end()) throw JsonError(std::string(type.name) + " has no " + name);
    char* held = memberOf(*field, value);
    if (!type.isUnion) {
      memberFromJson(*field, held, item);
    } else if (widthOf(field->kind)) {
      *reinterpret_cast<AnyNumberArm*>(held) = {numberFromJson(*field, item), true};
    } else {
      valueFromJson(*field, reinterpret_cast<AnyArm*>(held)->renew(*field->type), item);
    }
  }
}

// An indent of -1 keeps the output on one line, and line breaks inside texts are escaped. The
// replace handler puts a substitute character for invalid UTF-8, where the default would throw.
std::string traceLine(const Type& type, const void* value) {
  return std::string(type.name) + " " +
         toJson(type, value, Secrets::Hidden).dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace velora::wire
