/*
 * Checks the geometry of tiles and the rules of the block grid with numbers small enough to follow
 * by hand. The grid tests lay out a room with clearGrid(), then set blocks and ask about tiles or
 * ways. Blocks stay from one step of a test to the next, so the order of the steps matters.
 */
#include "club/Tiles.h"

#include <gmock/gmock.h>

#include "club/TileGrid.h"

namespace velora {
namespace {

TEST(Tiles, PointsOfATilesDiamondLeadToIt) {
  const MapPoint back = tileToPoint(toMap({0, 0}));
  EXPECT_EQ(back, (MapPoint{1110, 675}));
  // 21 steps along each axis cancel out sideways and add up to 21 * 30 = 630 downwards.
  EXPECT_EQ(tileToPoint(toMap({21, 21})), (MapPoint{1110, 1305}));
  const struct {
    double dx, dy;
    RoomTile tile;
  } cases[] = {{0, 0, {0, 0}},  {29, 0, {0, 0}},   {30, 0, {1, 0}},  {-29, 0, {0, 0}}, {0, 14, {0, 0}},
               {0, 15, {1, 1}}, {-31, 0, {-1, 1}}, {30, 15, {1, 0}}, {-30, 15, {0, 1}}};
  // For the offset 30, 0 the sum y + x / 2 is 15, and 15 / 30 + 0.5 is just 1, so the right corner
  // already belongs to the next tile along x.
  for (const auto& c : cases) {
    EXPECT_EQ(toRoom(pointToTile({back.x + c.dx, back.y + c.dy})), c.tile) << c.dx << ", " << c.dy;
  }
}

TEST(Tiles, AThingReachesBackFromItsFrontCorner) {
  // turned(1) makes 2 by 3 into 3 by 2: three tiles along x, two along y.
  EXPECT_THAT(tilesOf({5, 7}, TileSize{2, 3}.turned(1)),
              testing::ElementsAre(RoomTile{5, 7}, RoomTile{5, 6}, RoomTile{4, 7}, RoomTile{4, 6},
                                   RoomTile{3, 7}, RoomTile{3, 6}));
}

TEST(Tiles, TheSceneAlwaysCoversTheStage) {
  EXPECT_EQ(clampScroll({10, -5000}, 1, 800, 480), (rt::Point{-8, 480 - 1601}));
  EXPECT_EQ(clampScroll({-640, -505}, 1, 800, 480), (rt::Point{-640, -505}));
  // At half scale the picture's right edge is at 1004, so the map can go no further left than 853
  // - 1004 = -151.
  EXPECT_EQ(clampScroll({-5000, 3}, 0.5, 853, 480), (rt::Point{853 - 1004, -0.5}));
}

TEST(TileGrid, WhatIsOnATileStopsSomeAndLetsOthersPass) {
  // A row for each value that the tile holds, in the order of Node::Block.
  const bool blocked[7][7] = {
      // asked by: none, furniture, dance tile, wall light, walker, party walker, all
      {0, 0, 0, 0, 0, 0, 0}, {1, 1, 1, 0, 1, 1, 1}, {1, 1, 1, 0, 0, 1, 1}, {1, 0, 0, 1, 0, 1, 1},
      {1, 0, 0, 0, 1, 1, 1}, {1, 0, 0, 0, 0, 1, 1}, {1, 1, 1, 1, 1, 1, 1},
  };
  for (int value = 0; value < 7; ++value) {
    for (int kind = 0; kind < 7; ++kind) {
      EXPECT_EQ(Node{.walkable = value}.isBlock(kind), blocked[value][kind])
          << value << " asked for " << kind;
    }
  }
}

TEST(TileGrid, OutsideTheRoomEverythingIsBlocked) {
  TileGrid grid;
  grid.clearGrid({10, 10});
  const MapTile beside = toMap({10, 0});
  grid.setBlock(beside, Node::BLOCK_DANCETILE);
  grid.setBlock(toMap({40, 0}), Node::BLOCK_ALL);
  EXPECT_EQ(grid.getBlockValue(beside), Node::BLOCK_ALL);
  EXPECT_TRUE(grid.isBlock(beside, Node::BLOCK_WALK));
  EXPECT_TRUE(grid.isWallBlock(beside));
  grid.setSpWidth(7);  // now the tile belongs to the private rooms
  // The block set while the tile was outside has been kept and shows now.
  EXPECT_EQ(grid.getBlockValue(beside), Node::BLOCK_DANCETILE);
  EXPECT_FALSE(grid.isBlock(beside, Node::BLOCK_WALK));
  // Wall lights go by inRoom(), which leaves out the columns beside the room.
  EXPECT_TRUE(grid.isWallBlock(beside));
}

TEST(TileGrid, WalkersFindTheShortestWay) {
  TileGrid grid;
  grid.clearGrid({6, 6});
  EXPECT_EQ(grid.findPath({0, 2}, {3, 2}), (Path{{0, 2}, {1, 2}, {2, 2}, {3, 2}}));
  // Covers 2, 5 back to 2, 1, so the gap is at 2, 0.
  grid.setMultiBlock(toMap({2, 5}), {1, 5}, Node::BLOCK_FURNITURE);  // a wall with one gap, far from the way
  const Path around = grid.findPath({0, 2}, {4, 2});
  // Two steps up to the gap's row, four across and two down again make eight steps, so nine tiles.
  ASSERT_EQ(around.size(), 9u);
  for (std::size_t i = 1; i < around.size(); ++i) {
    const int step = std::abs(around[i].x - around[i - 1].x) + std::abs(around[i].y - around[i - 1].y);
    EXPECT_EQ(step, 1);
    EXPECT_FALSE(grid.isBlock(toMap(around[i]), Node::BLOCK_WALK));
  }
  grid.setBlock(toMap({2, 2}), Node::BLOCK_DANCETILE);
  EXPECT_EQ(grid.findPath({0, 2}, {4, 2}).size(), 5u);  // across the dance floor

  grid.setBlock(toMap({0, 2}), Node::BLOCK_WALK);
  EXPECT_EQ(grid.findPath({0, 2}, {1, 2}).size(), 2u) << "somebody who sits gets up";
  EXPECT_EQ(grid.findPath({0, 2}, {0, 2}), (Path{{0, 2}}));
  EXPECT_TRUE(grid.findPath({1, 2}, {0, 2}).empty()) << "the place is taken";
  // Column 6 is the first one outside a room of six.
  EXPECT_TRUE(grid.findPath({1, 2}, {6, 2}).empty());
  // With 2, 0 and 2, 2 blocked as well, column 2 is closed from end to end.
  grid.setBlock(toMap({2, 0}), Node::BLOCK_ALL);
  grid.setBlock(toMap({2, 2}), Node::BLOCK_ALL);
  EXPECT_TRUE(grid.findPath({1, 2}, {4, 2}).empty()) << "the gap is closed";
}

}  // namespace
}  // namespace velora
