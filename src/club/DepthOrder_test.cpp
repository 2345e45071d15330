/*
 * Checks the relation between two grounds on hand-made cases, then the complete drawing order on
 * randomly furnished rooms. The last two tests take grounds that overlap, where the order can't
 * follow from position alone: people who have met keep the order given, and each thing still
 * appears exactly once.
 */
#include "club/DepthOrder.h"

#include <gtest/gtest.h>

#include <random>

namespace velora {
namespace {

// Turns room tiles, fractions allowed, into the map point that Ground::ofFeet turns back: a step
// in x goes 30 right and 15 down, a step in y 30 left and 15 down. Feet on (6, 5) get the middle
// (390, 330) and a ground from (378, 318) to (402, 342).
Ground feetOn(double x, double y) {
  const MapPoint origin = tileToPoint(toMap({0, 0}));
  return Ground::ofFeet({origin.x + (x - y) * 30, origin.y + (x + y) * 15});
}

TEST(DepthOrder, KnowsWhatIsBehindWhat) {
  // Its ground runs from (243, 183) to (357, 357). The lamp below shares a tile with it, but its
  // ground ends at y 181 and so lies behind.
  const Ground sofa = Ground::ofTiles({5, 5}, {2, 3});  // x 4 to 5, y 3 to 5
  Ground carpet = Ground::ofTiles({5, 5}, {3, 3});
  carpet.flat = true;
  const struct {
    const char* what;
    Ground thing;
    Depth of;  // the thing, as seen from the sofa
  } cases[] = {
      {"right in front of it", feetOn(6, 5), Depth::InFront},
      {"in front of its other side", feetOn(4, 6), Depth::InFront},
      {"right behind it", feetOn(3, 4), Depth::Behind},
      {"behind its other side", feetOn(5, 2), Depth::Behind},
      {"between two tiles, coming round the front", feetOn(5.5, 6), Depth::InFront},
      {"far to the left", feetOn(0, 9), Depth::SideBySide},
      {"a carpet below it", carpet, Depth::Behind},
      {"a carpet in front", {600, 600, 700, 700, true}, Depth::Behind},
      {"a lamp on the wall above it", Ground::ofWall({5, 3}, {1, 1}, 1), Depth::Behind},
      {"somebody who has climbed its far end", feetOn(4, 3), Depth::InFront},
      {"a long counter in front", Ground::ofTiles({6, 9}, {1, 9}), Depth::InFront},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(compairObjectDepth(c.thing, sofa), c.of) << c.what;
    // Seen from the other side, the answer must be the mirror image, or the order would depend on
    // which of the two is numbered first.
    const Depth back = c.of == Depth::Behind    ? Depth::InFront
                       : c.of == Depth::InFront ? Depth::Behind
                                                : Depth::SideBySide;
    EXPECT_EQ(compairObjectDepth(sofa, c.thing), back) << c.what;
  }
}

TEST(DepthOrder, KeepsToAllRelationsAtOnceHoweverTheRoomIsFurnished) {
  // The fixed seed gives the same rooms in every run, so a failure can be repeated.
  std::mt19937 random(7);
  const auto upTo = [&](int most) { return static_cast<int>(random() % (most + 1)); };
  for (int club = 0; club < 60; ++club) {
    bool taken[22][22]{};
    std::vector<Ground> fixed, moving;
    for (int tries = 0; tries < 200; ++tries) {
      const TileSize size{1 + upTo(4), 1 + upTo(4)};
      // A piece reaches back from its front tile, so a width of 3 allows a front x from 2 to 21.
      const RoomTile front{size.width - 1 + upTo(21 - size.width + 1),
                           size.height - 1 + upTo(21 - size.height + 1)};
      bool free = true;
      for (RoomTile t : tilesOf(front, size)) free = free && !taken[t.x][t.y];
      if (!free) continue;
      for (RoomTile t : tilesOf(front, size)) taken[t.x][t.y] = true;
      fixed.push_back(Ground::ofTiles(front, size));
    }
    for (int x = 0; x < 22; ++x) {
      for (int y = 0; y < 22; ++y) {
        if (!taken[x][y] && upTo(3) == 0) moving.push_back(feetOn(x, y));
      }
    }
    DepthOrder depth;
    depth.setFixed(fixed);
    const std::vector<int> order = depth.sort(moving);
    std::vector<Ground> all = fixed;
    all.insert(all.end(), moving.begin(), moving.end());
    ASSERT_EQ(order.size(), all.size());
    // Compares all pairs, not just neighbours: nothing drawn earlier may be in front of something
    // drawn later.
    for (std::size_t i = 0; i < order.size(); ++i) {
      for (std::size_t j = i + 1; j < order.size(); ++j) {
        ASSERT_NE(compairObjectDepth(all[order[i]], all[order[j]]), Depth::InFront) << "club " << club;
      }
    }
  }
}

TEST(DepthOrder, LetsNobodyFlickerWhoWalksInSomebodyElse) {
  DepthOrder depth;
  depth.setFixed({});
  // A person's ground is 24 units wide, 0.4 of a tile. At 0.3 apart the two still overlap and keep
  // their order; at 0.5 they have parted and position decides.
  for (const double ahead : {-0.1, 0.0, 0.1, -0.3, 0.3}) {
    EXPECT_EQ(depth.sort({feetOn(5, 5), feetOn(5 + ahead, 5)}), (std::vector{0, 1})) << ahead;
  }
  EXPECT_EQ(depth.sort({feetOn(5, 5), feetOn(4.5, 5)}), (std::vector{1, 0})) << "they have parted";
}

TEST(DepthOrder, ShowsEveryoneEvenWhenThingsStandInEachOther) {
  DepthOrder depth;
  depth.setFixed({Ground::ofTiles({5, 5}, {5, 2}), Ground::ofTiles({5, 5}, {2, 5}),
                  Ground::ofTiles({4, 4}, {1, 1}), Ground::ofTiles({5, 5}, {5, 2})});
  // Has to be a copy, because sort returns its own vector and the next call refills it.
  std::vector<int> order = depth.sort({feetOn(5, 5), feetOn(5, 5)});
  EXPECT_EQ(depth.sort({feetOn(5, 5), feetOn(5, 5)}), order);
  std::sort(order.begin(), order.end());
  EXPECT_EQ(order, (std::vector{0, 1, 2, 3, 4, 5}));
}

}  // namespace
}  // namespace velora
