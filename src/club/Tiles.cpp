/*
 * Converts between tiles and points of the scene's picture, lists the tiles under a thing and
 * keeps the picture over the stage.
 */
#include "club/Tiles.h"

#include <cmath>

namespace velora {

MapPoint tileToPoint(MapTile tile) {
  const int x = tile.x - GDef::TILE_FIX_X, y = tile.y - GDef::TILE_FIX_Y;
  return {static_cast<double>((x - y) * GDef::TILESIZE), (x + y) * GDef::TILESIZE / 2.0};
}

// Solves tileToPoint() for the tile: y + x / 2 is the tile's x times TILESIZE, y - x / 2 its y.
MapTile pointToTile(MapPoint point) {
  const auto nearest = [](double along) {
    return static_cast<int>(std::floor(along / GDef::TILESIZE + 0.5));
  };
  return {nearest(point.y + point.x / 2) + GDef::TILE_FIX_X,
          nearest(point.y - point.x / 2) + GDef::TILE_FIX_Y};
}

std::vector<RoomTile> tilesOf(RoomTile front, TileSize size) {
  std::vector<RoomTile> tiles;
  for (int x = 0; x < size.width; ++x) {
    for (int y = 0; y < size.height; ++y) tiles.push_back({front.x - x, front.y - y});
  }
  return tiles;
}

rt::Point clampScroll(rt::Point wanted, double scale, double stageWidth, double stageHeight) {
  const auto clamp = [scale](double at, double begin, double length, double stage) {
    // The limit at `begin` is applied last, so a picture smaller than the stage lines up with the
    // stage's left or upper edge.
    return std::min(-begin * scale, std::max(at, stage - (begin + length) * scale));
  };
  return {clamp(wanted.x, GDef::MAP_OFFSET_X, GDef::BG_WIDTH, stageWidth),
          clamp(wanted.y, GDef::MAP_OFFSET_Y, GDef::BG_HEIGHT, stageHeight)};
}

}  // namespace velora
