#pragma once

// How many pieces of each kind a club of some size may and must hold.
//
// The kinds and their limits are rows of one table. Taking a piece in and saving the club both count with it,
// so what was let in can be saved.
//
// These are pure functions of rows of the tables. They need neither a scene nor a running game, so a server
// can go by the same limits.

#include <string>
#include <vector>

#include "club/FurnitureRow.h"

namespace velora {

/// The rows of all pieces in a club, one for each piece.
using FurnitureRows = std::vector<const FurnitureRow::Row*>;

struct FurnitureKind {
  using Limit = std::uint32_t cspkg::CSResExpansion::*;

  int typeID;
  std::vector<int> subTypeIDs;  // none for all of the type
  Limit most, least;            // least is none where there is no such limit
  const char* name;             // as refusals call it
  const char* nameInSave;       // as the warnings when the club is saved call it

  bool includes(int type, int subType) const;
  bool includes(const FurnitureRow::Row& row) const {
    return includes(static_cast<int>(row.TypeID), static_cast<int>(row.SubTypeID));
  }
  int countIn(const FurnitureRows& pieces) const;

  /// In the order in which they are tested.
  static const std::vector<FurnitureKind>& all();
  /// None for what has no limit.
  static const FurnitureKind* of(int typeID, int subTypeID);
};

/// How often the club must grow until it may hold more of a kind; 0 when it never will.
int getNextAddExpanCount(const cspkg::CSResExpansion& now, FurnitureKind::Limit limit);

/// What is wrong with the number of pieces in a club, as the player is told; empty for nothing. Of a party
/// room only that it has a floor to dance on, a DJ and a bar.
std::string limitWarning(const FurnitureRows& pieces, const cspkg::CSResExpansion& expansion, bool party);

}  // namespace velora
