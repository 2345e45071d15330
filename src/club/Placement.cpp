#include "club/Placement.h"

#include <algorithm>

namespace velora {

namespace {

constexpr RoomTile kDoorTiles[] = {{0, 0}, {0, 1}, {0, 2}, {2, 0}};

}  // namespace

bool mayCoverTile(const TileGrid& grid, const Furniture::Row& row, RoomTile tile) {
  if (row.IsStickToWall == 1 && tile.x != 0 && tile.y != 0) return false;
  switch (const int kind = Furniture::blockOf(row)) {
    case Node::BLOCK_NONE:
      return true;
    case Node::BLOCK_WALLIGHT:
      return !grid.isWallBlock(toMap(tile));
    default:
      return !grid.isBlock(toMap(tile), kind) &&
             std::find(std::begin(kDoorTiles), std::end(kDoorTiles), tile) == std::end(kDoorTiles);
  }
}

bool mayStandAt(const TileGrid& grid, const Furniture::Row& row, RoomTile tile, int direction) {
  const int kind = Furniture::blockOf(row);
  if (kind == Node::BLOCK_NONE) return grid.inRoom(tile) && mayCoverTile(grid, row, tile);
  if (kind == Node::BLOCK_WALLIGHT) return mayCoverTile(grid, row, tile);  // it hangs from one tile, however wide it is
  const auto tiles = tilesOf(tile, Furniture::sizeOf(row, Furniture::directionAt(row, tile, direction)));
  return std::all_of(tiles.begin(), tiles.end(), [&](RoomTile t) { return mayCoverTile(grid, row, t); });
}

}  // namespace velora
