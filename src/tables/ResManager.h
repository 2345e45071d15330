#pragma once

// The one place where the game looks up rows of its configuration tables, by the key of the table.
//
//   if (const auto* item = ResManager::row<cspkg::CSResPackage>(id)) show(item->name);
//   for (const auto& task : ResManager::rows<cspkg::CSResTask>()) offer(task);
//
// The rows are declared in tables/*.schema. Before the first reply of the server there are no rows, and every
// look-up answers none. Rows are read in place and live until the next reply. The tables are never sorted:
// they arrive in the order of their keys, and who wants another order sorts a copy.

#include "tables/IResState.h"
#include "tables/Rows.h"

namespace velora {

class ResManager {
 public:
  // For the game's core

  /// The server's reply, of which everything is served from now on. One that says that there is nothing new
  /// and brings no rows changes nothing.
  static void onCSResource(const ResSet& csRes);
  /// Whether there is a complete set, so that a request may name its version and time.
  static bool isTableInfoRight();
  static std::uint32_t getResVersion();
  static std::uint32_t getResTime();
  static std::uint32_t getResNum(std::string_view resType);
  /// Back to the tables on the device.
  static void onUserLocalSave();
  static bool clearLocalCache();

  // Rows

  /// The row with this key (keyOf() in tables/Rows.h), or none. Outfit 0 is outfit 1.
  template <class Row>
  static const Row* row(std::uint32_t key) {
    if (std::is_same_v<Row, cspkg::CSResAvatar> && key == 0) key = 1;
    return findRow(rows<Row>(), key);
  }
  /// A drink at a level.
  template <class Row>
  static const Row* row(std::uint32_t id, std::uint32_t level) {
    return findRow(rows<Row>(), id, level);
  }
  /// The whole table; nothing while there is none.
  template <class Row>
  static std::span<const Row> rows() {
    static const ResTable& table = tableWith(wireType(static_cast<const Row*>(nullptr)));
    const auto* rows = static_cast<const std::vector<Row>*>(heldRows(table));
    return rows ? std::span<const Row>(*rows) : std::span<const Row>();
  }

  static std::vector<const cspkg::CSResDecoration*> getResDecorationByType(std::uint32_t typeID);
  /// -1 for a piece of furniture that the table does not have, 0 without a table.
  static std::int32_t getResDecorationTypeById(std::uint32_t ID);
  static std::vector<const cspkg::CSResNPCAction*> getResNPCByType(std::uint32_t profession);
  /// Those that fight in the vampire war.
  static std::vector<const cspkg::CSResNPCAction*> getResVWarNPC();
  /// The first or last of its type in the table.
  static const cspkg::CSResNeutralVampireAttr* findResNeturalVampireType(std::int32_t type, bool bFirst);
  static const cspkg::CSResNeutralVampireAttr* findResNeturalVampireTypeLv(std::int32_t type,
                                                                           std::int32_t level);

 private:
  static const ResTable& tableWith(const wire::Type& row);
  static const void* heldRows(const ResTable& table);
};

}  // namespace velora
