#pragma once

// Where furniture may stand.
//
// One rule for each tile serves the test, the marks of the building grid and so what the player sees: a tile
// is refused when something of the same kind is there, when it keeps the way to a door free, and, for what
// hangs on a wall, when it isn't along one. What blocks nothing may lie over anything.

#include "club/Furniture.h"

namespace velora {

/// Whether one tile of a piece may be this one.
bool mayCoverTile(const TileGrid& grid, const Furniture::Row& row, RoomTile tile);
/// Whether a piece may stand with its front corner on `tile`. What the piece itself blocks must be taken away
/// before.
bool mayStandAt(const TileGrid& grid, const Furniture::Row& row, RoomTile tile, int direction);

}  // namespace velora
