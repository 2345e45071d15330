#pragma once

// The rows of a set of configuration tables, by their type. The game asks ResManager, the built-in server its
// World; both look up by what stands here.

#include <span>

#include "wire/Record.h"

namespace cspkg {
struct CSResAvatar;
struct CSResCalixVIPGift;
struct CSResDecoration;
struct CSResNPCAction;
struct CSResNeutralVampireAttr;
struct CSResWine;
struct CSResourceRsp;
}  // namespace cspkg

namespace velora {

/// The field by which a table is looked up, in whose order its rows stand.
template <class Row>
std::uint32_t keyOf(const Row& row) {
  if constexpr (std::is_same_v<Row, cspkg::CSResCalixVIPGift>) {
    return row.level;
  } else if constexpr (requires { row.id; }) {
    return row.id;
  } else if constexpr (requires { row.NPCID; }) {
    return row.NPCID;
  } else if constexpr (requires { row.ID; }) {
    return row.ID;
  } else if constexpr (requires { row.level; }) {
    return row.level;
  } else if constexpr (requires { row.Level; }) {
    return row.Level;
  } else if constexpr (requires { row.ExpansionID; }) {
    return row.ExpansionID;
  } else if constexpr (requires { row.friendLevel; }) {
    return row.friendLevel;
  } else {
    return row.provinceId;
  }
}

/// The row for which `orderAt` answers 0, found by halving, or none. It answers less than 0 for a row that
/// lies behind the wanted one, more for one before it.
template <class Row, class OrderAt>
const Row* halve(std::span<const Row> rows, OrderAt orderAt) {
  while (!rows.empty()) {
    const std::size_t middle = (rows.size() - 1) / 2;
    const std::int32_t order = orderAt(rows[middle]);
    if (order == 0) return &rows[middle];
    rows = order < 0 ? rows.first(middle) : rows.subspan(middle + 1);
  }
  return nullptr;
}

/// The row with this key, or none.
template <class Row>
const Row* findRow(std::span<const Row> rows, std::uint32_t key) {
  static_assert(!std::is_same_v<Row, cspkg::CSResWine>, "a drink has a row for each of its levels");
  return halve(rows, [key](const Row& row) { return static_cast<std::int32_t>(key - keyOf(row)); });
}

/// The row of a drink at a level, or none.
template <class Row>
const Row* findRow(std::span<const Row> rows, std::uint32_t id, std::uint32_t level) {
  return halve(rows, [&](const Row& row) {
    return static_cast<std::int32_t>(row.id == id ? level - row.level : id - row.id);
  });
}

/// The field of CSResourceRsp that holds rows of this type.
const wire::Field& tableOf(const wire::Type& row);

/// The whole table of a set.
template <class Row>
std::span<const Row> rowsOf(const cspkg::CSResourceRsp& tables) {
  static const wire::Field& table = tableOf(wireType(static_cast<const Row*>(nullptr)));
  return *reinterpret_cast<const std::vector<Row>*>(reinterpret_cast<const char*>(&tables) + table.offset);
}

}  // namespace velora
