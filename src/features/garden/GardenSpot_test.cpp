/*
 * Checks how a garden spot ages and where it lies: a plant's stage between its begin and end
 * times, a shown flower's picture, tip and comfort on both sides of its end, and the tiles of
 * neighbouring spots.
 */
#include "features/garden/GardenSpot.h"

#include <gtest/gtest.h>

#include <set>

namespace velora {
namespace {

TEST(GardenSpot, PlantsGrowByTimeAlone) {
  using Spot = GardenSpot;
  // Half the time divides seed from child: from 1000 to 2000 it is 1500, which still counts as
  // seed, as the end second still counts as child. The odd span of 101 has its half at 50.5, so 50
  // is seed and 51 child.
  const struct {
    std::uint32_t begin, end;
    std::int64_t now;
    Spot::Status status;
  } cases[] = {
      {1000, 2000, 1500, Spot::STATUS_SEED},  {1000, 2000, 1501, Spot::STATUS_CHILD},
      {1000, 2000, 2000, Spot::STATUS_CHILD}, {1000, 2000, 2001, Spot::STATUS_ADULT},
      {0, 101, 50, Spot::STATUS_SEED},        {0, 101, 51, Spot::STATUS_CHILD},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(
        Spot::of(cspkg::CSFlowerPlanting{.id = 1, .beginTime = c.begin, .endTime = c.end}).statusAt(c.now),
        c.status)
        << c.begin << " to " << c.end << " at " << c.now;
  }
}

TEST(GardenSpot, AFlowerOnShowIsWitheredFromItsEndTimeOnForAllWhoAsk) {
  const cspkg::CSResSeed rose{.id = 1, .name = "玫瑰", .iconId = 13001, .addHotDegree = 30};
  const cspkg::CSGardenShow area{.show = {{.id = 1, .endTime = 500}}};
  const auto spot = GardenSpot::of(GardenSpot::Show, area.show[0]);
  const auto seed = [&](std::uint32_t) { return &rose; };
  // At 499 the rose still adds its 30. At 500, the end time itself, picture, tip and comfort have
  // to turn together.
  EXPECT_EQ(spot.pictureAt(499, &rose), "res/garden/13001_b.png");
  EXPECT_EQ(spot.tipAt(499, &rose, true), "玫瑰\n奢华度增加：30");
  EXPECT_EQ(GardenRules::comfort(area, 499, seed), 30);
  EXPECT_EQ(spot.pictureAt(500, &rose), "res/garden/old.png");
  EXPECT_EQ(spot.tipAt(500, &rose, true), "点击铲除枯萎植物");
  EXPECT_EQ(spot.tipAt(500, &rose, false), "已经枯萎");
  EXPECT_EQ(GardenRules::comfort(area, 500, seed), 0);
}

TEST(GardenSpot, ATileBelongsToOneSpot) {
  constexpr int kHeight = 12;
  std::set<std::pair<int, int>> taken;
  for (int index = 0; index < 22; ++index) {
    for (const RoomTile tile : tilesOf(GardenSpot::cornerOf(index, kHeight), {2, 2})) {
      // The set refuses a tile it already holds, so an overlap of two spots shows up here.
      EXPECT_TRUE(taken.emplace(tile.x, tile.y).second) << tile.x << ":" << tile.y;
      EXPECT_TRUE(tile.x >= 0 && tile.y >= kHeight && tile.y < kHeight + 4) << tile.x << ":" << tile.y;
    }
  }
}

}  // namespace
}  // namespace velora
