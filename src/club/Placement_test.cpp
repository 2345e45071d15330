/*
 * Tests the placement rules through the map, the marks of the building grid, and the limits on how
 * many pieces of a kind a club holds. The first test sets up a furnished room and asks about many
 * places without adding anything more, so its cases don't influence each other. The others change
 * the club step by step, and each expectation builds on the steps before it.
 */
#include "club/Placement.h"

#include "club/ClubTest.h"
#include "club/Diagram.h"
#include "club/FurnitureLimits.h"
#include "tables/club.schema.h"

namespace velora {
namespace {

class Placement : public ClubTest {};

TEST_F(Placement, TellsWhereAPieceMayStand) {
  ASSERT_TRUE(map->addFurniture(SPEAKER, {5, 5}, 0));
  ASSERT_TRUE(map->addFurniture(LAMP, {0, 4}, 0));
  ASSERT_TRUE(map->addFurniture(SCREEN, {8, 0}, 1));  // over two tiles
  ASSERT_TRUE(map->addFurniture(DANCE, {8, 8}, 0));
  // Marks a tile as in use without any furniture on it; the case at {3, 3} shows that this kind of
  // block doesn't refuse a piece.
  map->setBlock(toMap({3, 3}), Node::BLOCK_WALK);
  const struct {
    const char* what;
    int id;
    RoomTile tile;
    int direction;
    bool may;
  } cases[] = {
      {"beside another", SPEAKER, {5, 6}, 0, true},
      {"on another", SPEAKER, {5, 5}, 0, false},
      {"reaching onto another", SOFA, {6, 6}, 0, false},
      {"the same, turned away", SOFA, {6, 7}, 1, true},
      {"out of the room", SOFA, {0, 5}, 0, false},
      {"in front of the room", SPEAKER, {10, 5}, 0, false},
      {"in the door's way", SPEAKER, {0, 1}, 0, false},
      {"reaching into the door's way", SOFA, {2, 2}, 0, false},
      {"beside the door's way", SPEAKER, {1, 0}, 0, true},
      {"where somebody uses a piece", SPEAKER, {3, 3}, 0, true},
      {"on a dance floor", SPEAKER, {7, 7}, 0, false},
      {"a dance floor on a dance floor", DANCE, {8, 7}, 0, false},
      {"a lamp on the wall, above a piece or not", LAMP, {3, 0}, 1, true},
      {"a lamp on another", LAMP, {0, 4}, 0, false},
      {"a lamp on no wall", LAMP, {3, 4}, 0, false},
      {"a lamp in the door", LAMP, {0, 2}, 0, false},
      {"a wide screen beside a lamp", SCREEN, {0, 6}, 0, true},
      {"a wide screen over a lamp", SCREEN, {0, 5}, 0, false},
      {"a wide screen over another", SCREEN, {7, 0}, 1, false},
      {"a wide screen over the door", SCREEN, {0, 3}, 0, false},
      {"a wide screen round the corner", SCREEN, {0, 0}, 1, false},
      {"a rug over everything", RUG, {9, 9}, 0, true},
      {"a rug outside", RUG, {10, 9}, 0, false},
      {"nothing that is known", 99, {4, 4}, 0, false},
  };
  // The tile is the front corner, and a piece reaches back from it. The screen at {0, 5} also
  // covers {0, 4}, where the lamp hangs, while at {0, 6} it ends on {0, 5} and fits.
  for (const auto& c : cases) EXPECT_EQ(map->canAddFurniture(c.id, c.tile, c.direction), c.may) << c.what;
}

TEST_F(Placement, TheGridMarksWhatTheTestRefuses) {
  const auto sofa = map->addFurniture(SOFA, {5, 5}, 0);
  map->addFurniture(SPEAKER, {8, 8}, 0);
  map->getDialogMap();
  Diagram& grid = map->diagram();
  grid.checkTitleCanAddFur(*sofa);
  // The marks are the map's topmost child at this point, so this must follow
  // checkTitleCanAddFur().
  rt::Container& marks = static_cast<rt::Container&>(*map->childAt(map->count() - 1));
  // The sofa covers six tiles, one mark for each. Its present place counts as free, since it is
  // the piece being moved.
  grid.checkPlace(*sofa, {5, 5});
  EXPECT_EQ(marks.count(), 6);
  grid.checkPlace(*sofa, {0, 1});  // half of it outside
  EXPECT_EQ(marks.count(), 2);
  // The columns run from 0 to 9, so the front corner is outside and no mark is left.
  grid.checkPlace(*sofa, {10, 1});
  EXPECT_EQ(marks.count(), 0);

  // Forbidden: the four tiles before the doors and the speaker's. Its own are free.
  const auto& lower = static_cast<rt::Container&>(*map->childAt(2));
  ASSERT_GT(lower.count(), 0);
  const auto forbidden = [&] {
    return static_cast<rt::Container*>(lower.childAt(lower.count() - 1))->count();
  };
  // Four door tiles and one for the speaker; the sofa's six would make it 11.
  EXPECT_EQ(forbidden(), 5);
  map->setRoomSize({12, 11});
  grid.changeSize({12, 11});
  EXPECT_EQ(forbidden(), 5) << "the same ones after the room has grown";
  // This corner exists only since the room has grown to 12 by 11.
  grid.checkPlace(*sofa, {11, 10});
  EXPECT_EQ(marks.count(), 6);
  grid.setCannitputHide();
  // The same place gave six marks before, so only the hiding can account for none.
  grid.checkPlace(*sofa, {5, 5});
  EXPECT_EQ(marks.count(), 0);
}

struct Boxes : IMessageBoxes {
  std::vector<std::string> told;
  void showUIOK(const std::string& content) override { told.push_back(content); }
};

TEST_F(Placement, AClubHoldsSoManyOfAKind) {
  Boxes boxes;
  InterfaceMgr::g_boxes = &boxes;
  EXPECT_TRUE(map->checkFurnitureMax(1, Furniture::FRN_TYPE_DANCE, true));
  map->addFurniture(DANCE, {5, 5}, 0);
  // The last argument tells whether the player hears of a refusal; the answer is the same either
  // way.
  EXPECT_FALSE(map->checkFurnitureMax(1, Furniture::FRN_TYPE_DANCE, false));
  EXPECT_TRUE(boxes.told.empty());
  EXPECT_FALSE(map->checkFurnitureMax(1, Furniture::FRN_TYPE_DANCE, true));
  ASSERT_EQ(boxes.told.size(), 1u);
  EXPECT_NE(boxes.told[0].find("舞池，\n再扩建"), std::string::npos) << boxes.told[0];
  // The member pointer chooses the limit's column, so that one helper serves dance floors and DJs
  // alike.
  const auto steps = [](FurnitureKind::Limit limit) {
    return getNextAddExpanCount(*ResManager::row<cspkg::CSResExpansion>(1), limit);
  };
  EXPECT_EQ(steps(&cspkg::CSResExpansion::MaxDanceCount), 2);
  EXPECT_EQ(steps(&cspkg::CSResExpansion::MaxDJCount), 0);

  // Booths of both sub-types share their limit; wall and floor have none.
  map->addFurniture(SOFA, {2, 9}, 0);
  map->addFurniture(SOFA, {9, 9}, 0);
  EXPECT_FALSE(map->checkFurnitureMax(4, Furniture::FRN_TYPE_SEAT, false));
  EXPECT_TRUE(map->checkFurnitureMax(1, Furniture::FRN_TYPE_SEAT + 1, false));

  // The dance floor's message is still in the list and would spoil the exact comparison below.
  boxes.told.clear();
  EXPECT_TRUE(map->checkFurnitureLimit());
  // addFurniture() puts the piece down although it is one too many; the excess is found by
  // checkFurnitureLimit() afterwards.
  map->addFurniture(SPEAKER, {4, 9}, 0);
  EXPECT_FALSE(map->checkFurnitureLimit());
  EXPECT_EQ(boxes.told, std::vector<std::string>{"音响数量过多"});
  // The boxes are a local of this test, so the global pointer has to be cleared.
  InterfaceMgr::g_boxes = nullptr;
}

}  // namespace
}  // namespace velora
