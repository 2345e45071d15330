/*
 * Turns the raw columns of a decoration row into tile sizes, blocking, directions, seats and
 * picture names, with fallbacks for some values out of range.
 */
#include "club/FurnitureRow.h"

#include <algorithm>

#include "club/TileGrid.h"

namespace velora {

bool FurnitureRow::isPartOfRoom(const Row& row) {
  return row.TypeID == FRN_TYPE_WALL || row.TypeID == FRN_TYPE_FLOOR ||
         (row.TypeID == FRN_TYPE_DOOR && row.SubTypeID == 1);
}

int FurnitureRow::blockOf(const Row& row) {
  return row.TypeID == FRN_TYPE_DANCE ? Node::BLOCK_DANCETILE : static_cast<int>(row.IsBlock);
}

int FurnitureRow::directionAt(const Row& row, RoomTile tile, int direction) {
  if (row.IsStickToWall == 1 && tile.x == 0) direction = 0;
  // In the back corner, tile 0,0, both walls apply and this later test wins, giving 1.
  if (row.IsStickToWall == 1 && tile.y == 0) direction = 1;
  // With 2 directions in the row, a wish for 3 becomes 0.
  return direction >= 0 && direction < std::min<int>(row.Direction, 4) ? direction : 0;
}

TileSize FurnitureRow::sizeOf(const Row& row, int direction) {
  if (isDanceFloor(row)) return {2, 2};
  return TileSize{static_cast<int>(row.Width), static_cast<int>(row.Height)}.turned(direction);
}

std::size_t FurnitureRow::seatsOf(const Row& row) {
  constexpr std::size_t kPlaces[] = {1, 2, 3, 2};  // by kind, from 1
  // A subtype of 0 is taken as 1 and one of 7 as 4, so the index stays inside the array.
  return kPlaces[std::clamp<int>(static_cast<int>(row.SubTypeID), 1, 4) - 1];
}

std::string FurnitureRow::symbolOf(const Row& row) {
  return row.Type + (row.ResID < 100000 ? "_0" : "_") + std::to_string(row.ResID);
}

}  // namespace velora
