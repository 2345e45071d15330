#pragma once

// What wire_bench compares with Protocol Buffers.

#include <algorithm>

#include "wire/Record.h"

/// The table set, and the reply that brings the player's club after signing in.
inline constexpr const char* kCompared[] = {"CSResourceRsp", "CSClubRsp"};

/// Whether a field only counts the elements of a list.
inline bool isCount(const velora::wire::Type& type, const velora::wire::Field& field) {
  return std::any_of(type.fields.begin(), type.fields.end(), [&](const velora::wire::Field& list) {
    return list.form == velora::wire::Form::Counted && list.refer == field.offset;
  });
}
