/*
 * Writes two backgrounds to disk, each tile in a colour of its own, then moves a Surroundings over
 * them and reads single points to tell what is on top there. Pictures come some time after they
 * are asked for, so the checks on new ones wait with until().
 */
#include "club/Surroundings.h"

#include "club/ClubTest.h"

namespace velora {
namespace {

class SurroundingsTest : public ClubTest {
 protected:
  SurroundingsTest() {
    for (int number : {1, 2}) {
      const std::string name = "res/bg/bg" + std::to_string(number);
      rt::PictureData::create(800, 480, kSmall)->savePng(shipped(name + "_m.jpg"));
      // Ten columns and eight rows: tile 23 is column 3, row 2.
      for (int tile = 0; tile < 80; ++tile) {
        rt::PictureData::create(200, 200, colour(number, tile), 1)
            ->savePng(
                shipped(name + "/" + std::to_string(tile % 10) + "_" + std::to_string(tile / 10) + ".jpg"));
      }
    }
    runtime.stage().add(shown);
  }
  static rt::Pixel colour(int number, int tile) {
    // tile + 1 is at most 80, so it stays in the low eight bits and leaves the number's bits
    // alone.
    return 0xFF000000 | static_cast<rt::Pixel>(number << 8 | (tile + 1));
  }
  /// What can be seen there, 0 for nothing.
  rt::Pixel at(rt::Point place) const {
    rt::Pixel found = 0;
    // Later children lie in front, so the last one that holds the place counts.
    for (const auto& child : shown->children()) {
      const auto& picture = static_cast<const rt::Picture&>(*child);
      if (picture.bounds().contains(place))
        found = picture.data()->at(place.x - picture.x(), place.y - picture.y());
    }
    return found;
  }

  static constexpr rt::Pixel kSmall = 0xFFFFFFFF;
  Ref<Surroundings> shown = make<Surroundings>();
};

TEST_F(SurroundingsTest, HoldWhatIsInView) {
  shown->change(1);
  ASSERT_TRUE(until([&] { return at({800, 600}) == kSmall; }));
  shown->look({600, 500, 800, 480});
  // Grown by 300 the part spans 300 to 1700 and 200 to 1280, which touches columns 1 to 8 and rows
  // 1 to 6.
  ASSERT_TRUE(until([&] { return shown->count() == 8 * 6; }))
      << "with those around, without the small picture";
  EXPECT_EQ(at({610, 510}), colour(1, 23));
  EXPECT_EQ(at({1390, 970}), colour(1, 46));

  shown->look({1200, 1120, 800, 480});  // into the corner
  ASSERT_TRUE(until([&] { return at({1990, 1590}) == colour(1, 79); }));
  // Tiles are kept from x = 800 and y = 720 on; this one ends at 800 and 600.
  EXPECT_EQ(at({610, 510}), 0u) << "let go";

  shown->change(2);
  EXPECT_EQ(at({1990, 1590}), colour(1, 79)) << "stays until something new is there";
  shown->look({1200, 1120, 800, 480});
  ASSERT_TRUE(until([&] { return at({1990, 1590}) == colour(2, 79); }));
  shown->change(1);
  shown->change(2);  // back before anything came
  shown->look({0, 0, 100, 100});
  ASSERT_TRUE(until([&] { return shown->count() == 2 * 2; }));
  EXPECT_EQ(at({10, 10}), colour(2, 0));
}

}  // namespace
}  // namespace velora
