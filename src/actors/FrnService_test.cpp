// Where guests use counters and dance floors, and what becomes of the tiles they stand on.

#include "actors/FrnService.h"

#include <gmock/gmock.h>

#include "club/ClubTest.h"

namespace velora {
namespace {

using testing::ElementsAre;

class FrnServiceTest : public ClubTest {
 protected:
  // Set before a test adds its pieces, so that they get the services tested here.
  FrnServiceTest() { map->makers.service = makeFrnService; }

  // The block value of every tile in a fixed order, so two snapshots are equal only if no tile has
  // changed.
  std::vector<int> marks() const {
    std::vector<int> all;
    for (int x = 0; x < map->sizeX(); ++x) {
      for (int y = 0; y < map->sizeY(); ++y) all.push_back(map->getBlockValue(toMap({x, y})));
    }
    return all;
  }
  /// Sends somebody to a place. Where it stands then, or none.
  std::optional<RoomTile> served(const Furniture& piece, const Ref<MapActor>& guest = make<TestActor>()) {
    // Only books: nobody walks, and doService() isn't called.
    const Path way = piece.service().getServicePath(guest.get());
    if (way.empty() || !bookPlace(piece, guest, way.back())) return std::nullopt;
    return way.back();
  }
};

// With the bar on (3, 6), direction 0 puts the row of guests at x = 4 and direction 1 at y = 7.
// When the whole row is built up, one guest still gets (4, 6); nobody is served once the tiles
// around the row are built up too.
TEST_F(FrnServiceTest, CountersAreUsedWhereNothingIsBuilt) {
  struct Case {
    const char* what;
    int direction;
    std::vector<RoomTile> built, used;  // used one after the other
  };
  const Case cases[] = {
      {"free", 0, {}, {{4, 6}, {4, 5}, {4, 4}}},
      {"turned", 1, {}, {{3, 7}, {2, 7}, {1, 7}}},
      {"one left", 0, {{4, 6}, {4, 4}}, {{4, 5}}},
      {"built up", 0, {{4, 6}, {4, 5}, {4, 4}}, {{4, 6}}},
      {"built up on all sides", 0, {{4, 6}, {4, 5}, {4, 4}, {5, 6}, {5, 5}, {5, 4}, {4, 7}, {4, 3}}, {}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    map->removeAllFurniture();
    const auto bar = map->addFurniture(BAR, {3, 6}, c.direction);
    ASSERT_TRUE(bar);
    for (const RoomTile tile : c.built) ASSERT_TRUE(map->addFurniture(PLANT, tile, 0));
    const auto before = marks();
    EXPECT_EQ(bar->canServiceActor(), !c.used.empty());
    EXPECT_EQ(bar->service().getServicePath(nullptr).empty(), c.used.empty());
    EXPECT_EQ(marks(), before) << "asking changes nothing";

    // Guests come until one gets no place. That last one is in the list as well, so ending the
    // service of somebody who was never booked must change nothing.
    std::vector<Ref<MapActor>> guests;
    std::vector<RoomTile> used;
    while (const auto place = served(*bar, guests.emplace_back(make<TestActor>()))) used.push_back(*place);
    EXPECT_EQ(used, c.used);
    EXPECT_FALSE(bar->canServiceActor());
    for (const auto& guest : guests) bar->service().endServiceActor(guest);
    EXPECT_EQ(marks(), before) << "every tile is again what it was";
  }
}

TEST_F(FrnServiceTest, DancersHaveATileEach) {
  const auto floor = map->addFurniture(DANCE, {6, 6}, 0);
  const auto before = marks();
  const Ref<MapActor> first = make<TestActor>(), other = make<TestActor>();
  // Offsets count from the floor's position (6, 6): (-1, -1) is tile (5, 5), while (1, 0) is (7,
  // 6), off the floor.
  EXPECT_TRUE(floor->service().serviceActor(first, -1, -1));
  EXPECT_FALSE(floor->service().serviceActor(other, -1, -1)) << "taken";
  EXPECT_FALSE(floor->service().serviceActor(other, 1, 0)) << "beside it";
  // Three more fill the four places, so once `first` has left, only (5, 5) is to be had.
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(served(*floor));
  EXPECT_FALSE(served(*floor, other));
  floor->service().endServiceActor(first);
  EXPECT_TRUE(floor->canServiceActor(1));
  EXPECT_FALSE(floor->canServiceActor(2));
  EXPECT_EQ(served(*floor, other), (RoomTile{5, 5}));
  floor->service().stopService();
  EXPECT_EQ(marks(), before);
}

TEST_F(FrnServiceTest, ACounterIsReachedFromWhereTheGuestStands) {
  const auto bar = map->addFurniture(BAR, {3, 6}, 0);
  const auto guest = make<TestActor>();
  guest->tile = {9, 9};
  const Path way = bar->service().getServicePath(guest.get());
  ASSERT_FALSE(way.empty());
  EXPECT_EQ(way.front(), guest->tile);
  // From (9, 9) to (4, 6) it is 5 + 3 = 8 steps without diagonals, and the way includes the tile
  // it starts on.
  EXPECT_EQ(way.size(), 9u) << "the shortest";
}

}  // namespace
}  // namespace velora
