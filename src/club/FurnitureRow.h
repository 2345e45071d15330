#pragma once

// What a row of the decoration table says of a piece of furniture: what kind it is, which tiles it covers and
// how it blocks them. Pure functions of the row that need neither a scene nor a running game, so that the
// club and the servers go by the same rules.

#include <string>

#include "club/Tiles.h"
#include "tables/club.schema.h"

namespace velora {

struct FurnitureRow {
  enum Type {  // TypeID
    FRN_TYPE_DANCE = 1,
    FRN_TYPE_DJ,
    FRN_TYPE_COUNTER,
    FRN_TYPE_SEAT,
    FRN_TYPE_WALL,
    FRN_TYPE_FLOOR,
    FRN_TYPE_DOOR,
    FRN_TYPE_LIGHT,
    FRN_TYPE_FACADE,
    FRN_TYPE_LUXURY,
    FRN_TYPE_BUSINESS,
  };

  using Row = cspkg::CSResDecoration;
  /// A floor of four tiles that light up.
  static bool isDanceFloor(const Row& row) { return row.TypeID == FRN_TYPE_DANCE && row.SubTypeID == 1; }
  /// Whether it is a wall, a floor or the club's door instead of a piece.
  static bool isPartOfRoom(const Row& row);
  /// What it makes of its tiles, a Node::Block.
  static int blockOf(const Row& row);
  /// The direction that it takes on a tile when it is asked to take `direction`. What hangs on a wall looks
  /// away from it.
  static int directionAt(const Row& row, RoomTile tile, int direction);
  /// Its tiles in a direction.
  static TileSize sizeOf(const Row& row, int direction);
  /// How many people a seat has room for: a stool, a pair of chairs, a booth, a sofa.
  static std::size_t seatsOf(const Row& row);
  /// The name of its pictures: type and number, the latter with a zero in front below 100000.
  static std::string symbolOf(const Row& row);
};

}  // namespace velora
