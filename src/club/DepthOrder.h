#pragma once

// The order in which things that stand on a floor must be drawn, so that each hides what is behind it.
//
// Every thing has a ground, an upright rectangle of the floor. Of two grounds one is behind the other when it
// lies further back on one axis and not further in front on the other; grounds that lie side by side hide
// nothing of each other. Of two that overlap, the smaller stands on the larger.
//
// For grounds that don't overlap this relation has no circles, whatever their shapes, so there is always an
// order that keeps to it. Where several do, the one whose middle lies further back comes first. Only people who
// have walked into each other keep the order in which they are given.
//
// Things that stay (furniture) are related to each other once, not for every step that a person makes.

#include <vector>

#include "club/Tiles.h"

namespace velora {

/// In units of a sixtieth of a tile, from the corner (x0, y0) up to and without (x1, y1). The middle of room
/// tile (0, 0) lies at (30, 30).
struct Ground {
  static constexpr int kTile = 60;

  int x0 = 0, y0 = 0, x1 = 0, y1 = 0;
  bool flat = false;  // lies on the floor, beneath all that stands

  bool operator==(const Ground&) const = default;

  static Ground ofTiles(RoomTile front, TileSize size);
  /// Of something that hangs on one of the back walls: hardly more than the wall's own line.
  static Ground ofWall(RoomTile front, TileSize size, int direction);
  /// Of a person whose feet are at a point of the map, on a tile or between two.
  static Ground ofFeet(MapPoint feet);
};

enum class Depth { SideBySide, Behind, InFront };
/// Where `a` is, as seen from `b`.
Depth compairObjectDepth(const Ground& a, const Ground& b);

class DepthOrder {
 public:
  /// Those that stay. All are numbered from 0; those that move follow.
  void setFixed(std::vector<Ground> grounds);
  /// The numbers of all things, from back to front. The vector stays the same until the next call.
  const std::vector<int>& sort(const std::vector<Ground>& moving);

 private:
  void relate(int a, int b, std::vector<std::vector<int>>& inFrontOf, std::vector<int>& behind) const;

  std::vector<Ground> all_;  // fixed, then moving
  std::vector<std::vector<int>> fixedInFrontOf_, inFrontOf_;
  std::vector<int> fixedBehind_, behind_, order_;
  std::size_t fixed_ = 0;
};

}  // namespace velora
