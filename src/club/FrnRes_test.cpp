/*
 * Checks the reading of tables and the playing of animations on data made in memory. Table writes
 * bytes in the layout that FrnRes::read() expects, example() uses it for one small valid piece,
 * and pictureOf() takes the place of the pack's pictures. The first two tests read that piece,
 * whole or damaged; the last sets up its frames by hand.
 */
#include "club/FrnRes.h"

#include <gtest/gtest.h>

#include "base/Log.h"
#include "club/FrnAnimation.h"

namespace velora {
namespace {

/// Writes a table as the packs hold it.
struct Table {
  rt::Pack::Bytes bytes;

  Table& numbers(std::initializer_list<int> all) {
    for (const int n : all) {
      for (int shift = 0; shift < 32; shift += 8) bytes.push_back(static_cast<std::uint8_t>(n >> shift));
    }
    return *this;
  }
  Table& name(std::string text) {
    // Pads with zero bytes, or cuts, to the fixed length of a name.
    text.resize(64);
    bytes.insert(bytes.end(), text.begin(), text.end());
    return *this;
  }
};

/// One picture of 40 × 10; an animation; something in direction 0 and 2, a mask for direction 1.
Table example() {
  Table table;
  // Two numbers that are skipped, then one image and one animation.
  table.numbers({9, 9, 1, 1});
  // The name is 灯 in GB2312; converted and without its ending it is what pictureOf() knows.
  table.numbers({7}).name("\xB5\xC6.png").numbers({3, -20, 5});
  table.numbers({4}).name("turning").numbers({3});
  table.numbers({1, 1, /**/ 7, 0, 0, 0, 0});   // key
  table.numbers({2, 0});                       // copy
  table.numbers({1, 1, /**/ 7, 0, 0, 50, 0});  // key
  // Lists follow for directions 0 and 2 and for mask 1, in this order.
  table.numbers({1, 0, 1, 0, /**/ 0, 1, 0, 0});
  table.numbers({2, /**/ 7, 0, 1, 10, 0, /**/ 0, 4, 0, 100, 0});
  table.numbers({1, /**/ 7, 0, 0, 10, 0});
  table.numbers({1, /**/ 7, 0, 1, 10, 6});
  return table;
}

Ref<rt::PictureData> pictureOf(const std::string& name) {
  return name == "灯" ? rt::PictureData::create(40, 10, 0x80FF0000, 1) : nullptr;
}

TEST(FrnRes, PutsAPieceTogetherAsItsTableSays) {
  const auto res = FrnRes::read(example().bytes, pictureOf);
  ASSERT_TRUE(res);
  ASSERT_EQ(res->directions[0].size(), 2u);
  const auto mirrored = res->picture(res->directions[0][0]), plain = res->picture(res->directions[2][0]);
  EXPECT_EQ(mirrored->bounds(), (rt::Rect{15, -20, 40, 10}));
  EXPECT_EQ(mirrored->scaleX(), -1);
  EXPECT_EQ(plain->bounds(), (rt::Rect{13, -20, 40, 10}));
  EXPECT_EQ(plain->data()->at(1, 1), 0x55FF0000u) << "half clear pixels lose a third";
  EXPECT_TRUE(res->directions[1].empty());

  const auto mask = res->mask(1);
  ASSERT_TRUE(mask);
  EXPECT_EQ(mask->x(), -10 - 5 - 40);
  EXPECT_EQ(mask->y(), -20 - 6);
  EXPECT_FALSE(res->mask(0));
}

TEST(FrnRes, ReadsNothingBeyondItsTable) {
  // A missing picture is traced, so the output is silenced here and put back at the end.
  const auto before = std::exchange(traceTo(), [](const std::string&) {});
  const rt::Pack::Bytes whole = example().bytes;
  // The last list ends with the table, so even one byte less must fail.
  for (std::size_t length = 0; length < whole.size(); ++length) {
    EXPECT_FALSE(
        FrnRes::read({whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length)}, pictureOf))
        << length;
  }
  // Names are 64 bytes long, so steps of 4 hit each number exactly. The fills make 0x7F7F7F7F, a
  // huge count, and -1.
  for (std::size_t at = 0; at + 4 <= whole.size(); at += 4) {  // counts and ids that lie
    for (const std::uint8_t byte : {0x7F, 0xFF}) {
      rt::Pack::Bytes wrong = whole;
      std::fill_n(wrong.begin() + static_cast<std::ptrdiff_t>(at), 4, byte);
      if (const auto res = FrnRes::read(wrong, pictureOf)) {
        for (const auto& direction : res->directions) {
          for (const auto& element : direction) res->picture(element);
        }
      }
    }
  }
  EXPECT_FALSE(FrnRes::read(whole, [](const std::string&) { return nullptr; })) << "a picture is missing";
  traceTo() = before;
}

TEST(FrnAnimation, HoldsAPictureOnlyForALongRowOfCopies) {
  auto res = std::make_shared<FrnRes>();
  res->images[1].bd = rt::PictureData::create(40, 10);
  const FrnResFrame copy{FrnResFrame::FRAMESTATE_COPY, {}}, empty{FrnResFrame::FRAMESTATE_EMPTY, {}};
  const auto key = [](int x) { return FrnResFrame{FrnResFrame::FRAMESTATE_KEY, {{.fileID = 1, .xpos = x}}}; };
  res->animations[1] = {key(1), copy, copy, copy, copy, key(2), copy, copy, copy, copy, copy, empty};
  const auto animation = make<FrnAnimation>(res, FrnResElement{.animationID = 1, .xpos = 100});
  const auto shown = [&] { return animation->count() ? animation->childAt(0)->x() : 0; };
  EXPECT_EQ(animation->x(), 100);
  EXPECT_EQ(shown(), 1);
  // The first call passes four copies and reaches key(2); the second ends on the fifth copy and
  // holds the picture; then come the empty frame, the wrap to key(1), and key(2) again.
  for (const double next : {2, 2, 0, 1, 2}) {
    animation->updateFrame();
    EXPECT_EQ(shown(), next);
  }
}

}  // namespace
}  // namespace velora
