#pragma once

// Where furniture may stand.
//
// One rule for each tile serves the test, the marks of the building grid and so what the player sees: a tile
// is refused when something of the same kind is there, when it keeps the way to a door free, and, for what
// hangs on a wall, when it isn't along one or the door is there. What blocks nothing may lie over anything.
//
// These are pure functions of a grid and a row of the decoration table. They need neither a scene nor a
// running game: a server that asks mayStandAt() for each piece of a club, and then calls blockTiles(), comes
// to the same answers as the building mode.

#include "club/FurnitureRow.h"
#include "club/TileGrid.h"

namespace velora {

/// Whether one tile of a piece may be this one.
bool mayCoverTile(const TileGrid& grid, const FurnitureRow::Row& row, RoomTile tile);
/// Whether a piece may stand with its front corner on `tile`. What the piece itself blocks must be taken away
/// before.
bool mayStandAt(const TileGrid& grid, const FurnitureRow::Row& row, RoomTile tile, int direction);

/// Writes into the grid what a piece makes of the tiles that it covers, or takes that away again.
void blockTiles(TileGrid& grid, const FurnitureRow::Row& row, RoomTile front, TileSize size,
                bool blocked = true);

/// Seats, and the tiles beside one from which people sit down.
struct Seats {
  enum Kind { Stool = 1, Pair, Booth, Sofa };  // the row's SubTypeID
  static Kind kindOf(const FurnitureRow::Row& row);
  static std::vector<RoomTile> sidesOf(const FurnitureRow::Row& row, RoomTile front, int direction);
};

}  // namespace velora
