/*
 * Decides tile by tile where furniture may stand, writes its blocks into the grid and lists the
 * tiles beside a seat. mayStandAt() turns the piece, finds the tiles that it would cover and asks
 * mayCoverTile() for each; blockTiles() then writes what later questions read.
 */
#include "club/Placement.h"

#include <algorithm>

namespace velora {

namespace {

constexpr RoomTile kDoorTiles[] = {{0, 0}, {0, 1}, {0, 2}, {2, 0}};
constexpr RoomTile kDoorInWall[] = {{0, 1}, {0, 2}};  // where the wall has its opening

template <std::size_t n>
bool isOneOf(const RoomTile (&tiles)[n], RoomTile tile) {
  return std::find(std::begin(tiles), std::end(tiles), tile) != std::end(tiles);
}

}  // namespace

bool mayCoverTile(const TileGrid& grid, const FurnitureRow::Row& row, RoomTile tile) {
  if (row.IsStickToWall == 1 && tile.x != 0 && tile.y != 0) return false;
  switch (const int kind = FurnitureRow::blockOf(row)) {
    case Node::BLOCK_NONE:
      return true;
    case Node::BLOCK_WALLIGHT:
      // Lamps have a wall grid of their own, so one may hang above a piece that stands on the
      // floor.
      return !grid.isWallBlock(toMap(tile)) && !isOneOf(kDoorInWall, tile);
    default:
      return !grid.isBlock(toMap(tile), kind) && !isOneOf(kDoorTiles, tile);
  }
}

bool mayStandAt(const TileGrid& grid, const FurnitureRow::Row& row, RoomTile tile, int direction) {
  // What blocks nothing is never checked against the grid, so the room's bounds are asked for
  // here, and for the front tile alone.
  if (FurnitureRow::blockOf(row) == Node::BLOCK_NONE)
    return grid.inRoom(tile) && mayCoverTile(grid, row, tile);
  // The direction is settled first, because the size depends on it.
  const int turned = FurnitureRow::directionAt(row, tile, direction);
  const auto tiles = tilesOf(tile, FurnitureRow::sizeOf(row, turned));
  return std::all_of(tiles.begin(), tiles.end(), [&](RoomTile t) { return mayCoverTile(grid, row, t); });
}

void blockTiles(TileGrid& grid, const FurnitureRow::Row& row, RoomTile front, TileSize size, bool blocked) {
  const int kind = FurnitureRow::blockOf(row);
  if (kind == Node::BLOCK_WALLIGHT) {
    for (const RoomTile tile : tilesOf(front, size)) grid.setWallBlock(toMap(tile), blocked);
  } else if (kind != Node::BLOCK_NONE) {
    // Taking away clears the tiles whatever kind they hold.
    grid.setMultiBlock(toMap(front), size, blocked ? kind : Node::BLOCK_NONE);
  }
}

// --- seats ---

Seats::Kind Seats::kindOf(const FurnitureRow::Row& row) {
  // Unknown sub-types go to the nearest kind: 0 becomes Stool, 9 becomes Sofa.
  return static_cast<Kind>(std::clamp<int>(static_cast<int>(row.SubTypeID), Stool, Sofa));
}

std::vector<RoomTile> Seats::sidesOf(const FurnitureRow::Row& row, RoomTile front, int direction) {
  std::vector<RoomTile> from;  // the front corner
  switch (kindOf(row)) {
    case Stool:
      from = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};
      break;
    case Pair:
      // Both long sides of a seat three tiles long: with the front corner on {5, 5} and direction
      // 0, {5, 4} to {3, 4} and {5, 6} to {3, 6}.
      from = direction % 2 == 0
                 ? std::vector<RoomTile>{{0, -1}, {-1, -1}, {-2, -1}, {0, 1}, {-1, 1}, {-2, 1}}
                 : std::vector<RoomTile>{{1, 0}, {1, -1}, {1, -2}, {-1, 0}, {-1, -1}, {-1, -2}};
      break;
    default: {
      constexpr RoomTile kSides[4][3] = {{{1, 0}, {1, -1}, {1, -2}},
                                         {{0, 1}, {-1, 1}, {-2, 1}},
                                         {{-2, 0}, {-2, -1}, {-2, -2}},
                                         {{0, -2}, {-1, -2}, {-2, -2}}};
      // The direction is an index here and must be 0 to 3.
      from.assign(std::begin(kSides[direction]), std::end(kSides[direction]));
      if (kindOf(row) == Sofa && direction == 0) from.push_back({0, 1});
      if (kindOf(row) == Sofa && direction == 1) from.push_back({1, 0});
    }
  }
  // The tiles may lie outside the room or be taken; that is left to the caller.
  for (RoomTile& tile : from) tile = {front.x + tile.x, front.y + tile.y};
  return from;
}

}  // namespace velora
