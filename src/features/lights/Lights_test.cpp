// The light shows, on a small club's floor and walls.

#include <fstream>

#include "club/ClubTest.h"
#include "club/TestPack.h"
#include "features/lights/FrnDanceMgr.h"
#include "features/lights/LightEffect.h"

namespace velora {
namespace {

// Draws one step of a pattern as text: a row for each y, # for a lit tile, and a space after each
// row. The field is five tiles wide and three deep and doesn't start at 0, so a pattern that
// forgot the offset would show.
std::string shown(int strategy, int step) {
  const DanceField field{{5, 2}, {9, 4}};
  std::string rows;
  for (int y = field.first.y; y <= field.last.y; ++y) {
    for (int x = field.first.x; x <= field.last.x; ++x) {
      rows += DanStrategy::all[strategy].isLit(field, {x, y}, step) ? '#' : '.';
    }
    rows += ' ';
  }
  return rows;
}

// The steps looked at include the ends of the patterns. The eighth wave of B starts at step 21 and
// reaches the far corner, six diagonals on, at step 27; step 28 is dark.
TEST(DanStrategy, DrawsBandWavesStripesAndAChequer) {
  enum { A, B, C, D };
  const struct {
    int strategy, step;
    const char* rows;
  } cases[] = {
      {A, 0, "#.... #.... #.... "},  {A, 4, "##### ##### ##### "},  {A, 6, "..### ..### ..### "},
      {A, 9, "..... ..... ..... "},  {B, 0, "#.... ..... ..... "},  {B, 5, "..#.. .#..# #..#. "},
      {B, 27, "..... ..... ....# "}, {B, 28, "..... ..... ..... "}, {C, 0, "....# ..... ..... "},
      {C, 3, "#.#.# .#.#. #.#.# "},  {D, 0, "#.#.# .#.#. #.#.# "},  {D, 1, ".#.#. #.#.# .#.#. "},
      {D, 16, "..... ..... ..... "},
  };
  for (const auto& c : cases)
    EXPECT_EQ(shown(c.strategy, c.step), c.rows) << c.strategy << ", step " << c.step;
  const DanceField field{{5, 2}, {9, 4}};
  // A takes 5 + 5, B 7 + 1 + 21, C 6 / 2 + 1 and D 16 + 1.
  const int steps[] = {10, 29, 4, 17};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(DanStrategy::all[i].steps(field), steps[i]) << i;
}

// isLit counts from the end of the floor's children, so it depends on the order in which a floor
// adds them.
class Lights : public ClubTest {
 protected:
  /// Whether the tile in front of a dance floor shines.
  static bool isLit(const Ref<Furniture>& floor) { return floor->childAt(floor->count() - 3)->visible(); }
};

TEST_F(Lights, OfAllDanceFloorsAreOneFieldThatStartsAfreshEachRound) {
  FrnDanceMgr lights;
  // This tick returns before the step is counted, so the rounds below still begin at step 0 of the
  // first pattern.
  lights.tick();  // without a floor nothing happens
  const auto left = map->addFurniture(DANCE, {3, 5}, 0);
  const auto room = map->addFurnitureSRoom(DANCE, {13, 5}, 0);
  ASSERT_TRUE(left && room);
  std::string rounds[2];
  for (std::string& round : rounds) {
    for (int i = 0, steps = 0; i < 4; ++i) {
      // The floors at 3,5 and 13,5 each reach one tile back, which makes one field from 2,4 to
      // 13,5. Its patterns take 17, 35, 7 and 17 steps, 76 in a round.
      steps = DanStrategy::all[i].steps({{2, 4}, {13, 5}});
      for (int step = 0; step < steps; ++step) {
        lights.tick();
        round += std::to_string(isLit(left)) + std::to_string(isLit(room));
      }
    }
  }
  // Equal rounds show that pattern and step are both back at their start after the fourth pattern.
  EXPECT_EQ(rounds[0], rounds[1]);
  EXPECT_NE(rounds[0].find("10"), std::string::npos) << "the band comes to one floor before the other";
  EXPECT_NE(rounds[0].find("01"), std::string::npos);
  map->removeFurniture(left);
  map->removeSRoomFrn(room);
  lights.tick();
}

TEST_F(Lights, OfTheWallsFlickerForAMomentAndAreHungUpForEachRoom) {
  TestPack pack;
  pack.picture("beam", 0xFFFFFFFF);
  pack.clip("eff_010001", 3, {{{"symbol", "beam"}}});
  // The stream is a temporary, closed at the end of this statement, so the pack is complete on
  // disk before create() asks for it.
  std::ofstream(shipped("res/effect/eff_010001.pack"), std::ios::binary)
      .write(reinterpret_cast<const char*>(pack.file().data()),
             static_cast<std::streamsize>(pack.file().size()));
  LightEffect lights;
  // Lights are added after the map's own children, so whatever lies from this index on is counted
  // as a light.
  const int layers = map->count();
  const auto lit = [&] {
    int count = 0;
    for (int i = layers; i < map->count(); ++i) count += map->childAt(i)->visible();
    return count;
  };
  lights.create();
  // The first create() has to wait for the pack; the second one below hangs the lights before it
  // returns.
  until([&] { return map->count() > layers; });
  EXPECT_EQ(map->count(), layers + 3 + 3) << "every third tile of both walls";
  map->setRoomSize({20, 10});
  lights.create();
  // Lights at 1, 4 and so on to 19 make seven, and 1, 4 and 7 make three. The sum also shows that
  // the earlier six were taken down.
  EXPECT_EQ(map->count(), layers + 7 + 3);
  EXPECT_EQ(lit(), 0);
  lights.beginColorDance(LightEffect::kTicks);
  int most = 0;
  for (int i = 0; i < 15; ++i) {
    pass(LightEffect::kTick);
    // The highest count is kept because chance may leave a single tick with no light at all.
    most = std::max(most, lit());
  }
  EXPECT_GT(most, 0);
  // The lights go out 1 ms after the fifteenth tick, so a little more time has to pass.
  pass(LightEffect::kTick);
  EXPECT_EQ(lit(), 0);
}

}  // namespace
}  // namespace velora
