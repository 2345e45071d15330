#pragma once

// The geometry of the club: which tile is where.
//
// Three kinds of places, each a type of its own:
//   RoomTile      counts from the room's back corner; x leads to the lower right, y to the lower left
//   MapTile       the same tile as the block grid numbers it: 50 more on both axes
//   rt::Point     a point on the stage
// Between them lies MapPoint, a point of the scene's picture before it is scrolled and zoomed: where display
// objects of the club are placed.
//
// A tile is a diamond 60 wide and 30 high. A thing that covers several tiles stands at its front corner, the
// tile with the greatest x and y. Directions: 0 looks along x, 1 along y, 2 and 3 the other way.

#include <cstdint>
#include <vector>

#include "app/GDef.h"
#include "runtime/display/Geometry.h"

namespace velora {

struct RoomTile {
  int x = 0, y = 0;
  bool operator==(const RoomTile&) const = default;
};

struct MapTile {
  int x = 0, y = 0;
  bool operator==(const MapTile&) const = default;
};

struct MapPoint {
  double x = 0, y = 0;
  bool operator==(const MapPoint&) const = default;
};

constexpr MapTile toMap(RoomTile tile) {
  return {tile.x + GDef::ROOM_TILE_X, tile.y + GDef::ROOM_TILE_Y};
}
constexpr RoomTile toRoom(MapTile tile) {
  return {tile.x - GDef::ROOM_TILE_X, tile.y - GDef::ROOM_TILE_Y};
}

/// The middle of a tile.
MapPoint tileToPoint(MapTile tile);
/// The tile whose diamond holds a point; its right and lower edges belong to the next ones.
MapTile pointToTile(MapPoint point);

/// Where people come into a club and leave it.
constexpr RoomTile kEntrance{0, 2};

/// Width and height in tiles, along x and y.
struct TileSize {
  int width = 1, height = 1;
  bool operator==(const TileSize&) const = default;

  /// The size of a thing that looks in `direction`, of what it is in direction 0.
  TileSize turned(int direction) const { return direction % 2 == 0 ? *this : TileSize{height, width}; }
};

/// The tiles that a thing covers, its front corner first, then along y, then along x.
std::vector<RoomTile> tilesOf(RoomTile front, TileSize size);

/// Where the map stands on the stage so that the scene's picture covers the stage: `wanted`, or the nearest
/// place.
rt::Point clampScroll(rt::Point wanted, double scale, double stageWidth, double stageHeight);

}  // namespace velora
