/*
 * Builds small GIFs in memory, reads them and compares the frames as text, one letter a pixel. The
 * cases cover how pictures lie over each other, what is refused and what survives damage; a last
 * test steps the clock to watch one play.
 */
#include "runtime/display/Gif.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"
#include "runtime/display/TestGif.h"

namespace velora::rt {
namespace {

// A space ends each row and a dot stands for any other pixel, clear ones included.
std::string look(const PictureData& picture) {
  std::string look;
  for (int y = 0; y < picture.pixelHeight(); ++y) {
    for (int x = 0; x < picture.pixelWidth(); ++x) {
      const Pixel pixel = picture.at(x, y);
      look += pixel == 0xFFFF0000 ? 'r' : pixel == 0xFF00FF00 ? 'g' : pixel == 0xFF0000FF ? 'b' : '.';
    }
    look += ' ';
  }
  return look;
}

std::string looks(const std::string& file) {
  std::string all;
  for (const Gif::Frame& frame : Gif::read(bytesOf(file))) all += look(*frame.picture) + "| ";
  return all;
}

TEST(Gif, DrawsEachPictureOverWhatIsLeft) {
  const TestRuntime game;
  // In the second case red asks to be cleared (2) and green to give back what was there before
  // (3), so blue stands alone: "r.", ".g", "b.". In the interlaced one the rows arrive as 0, 4, 2,
  // 1, 3.
  const struct {
    std::string file, looks;
  } cases[] = {
      {TestGif::file(3, 2, {{0, 0, 3, 2, "rrrrrr"}, {1, 0, 1, 2, "g."}}), "rrr rrr | rgr rrr | "},
      {TestGif::file(2, 1, {{0, 0, 1, 1, "r", 0, 2}, {1, 0, 1, 1, "g", 0, 3}, {0, 0, 1, 1, "b"}}),
       "r. | .g | b. | "},
      {TestGif::file(1, 5, {{0, 0, 1, 5, "rgbgr", 0, 0, true}}), "r g b r g | "},
      {TestGif::file(2, 2, {{1, 1, 2, 2, "rgbb"}}), ".. .r | "},  // sticks out
      {TestGif::file(0, 0, {{0, 0, 2, 1, "gb"}}), "gb | "},
      {TestGif::file(1, 1, {{0, 0, 1, 1, "r"}, {0, 0, 2, 1, "gg"}}), "r | "},   // larger than the whole
      {TestGif::file(1, 2, {{0, 0, 1, 1, "r"}, {0, 0, 1, 2, "g"}}), "r . | "},  // a pixel is missing
      {TestGif::file(65535, 65535, {{0, 0, 1, 1, "r"}}), ""},
      {TestGif::file(1, 1, {{0, 0, 65535, 65535, "r"}}), ""},
      {TestGif::file(4, 4, {}), ""},
      {"GIF89a", ""},
  };
  for (const auto& c : cases) EXPECT_EQ(looks(c.file), c.looks);
}

TEST(Gif, BreaksNothingWhereverItEnds) {
  const TestRuntime game;
  const std::string file = TestGif::file(3, 2, {{0, 0, 3, 2, "rrrrrr"}, {1, 0, 1, 2, "g."}});
  // Nothing is compared: whatever the frames are, reading must come back from every cut and every
  // changed byte.
  for (std::size_t size = 0; size < file.size(); ++size) looks(file.substr(0, size));
  for (std::size_t at = 0; at < file.size(); ++at) {
    for (const char other : {'\0', '\x7f', '\xff'}) {
      std::string damaged = file;
      damaged[at] = other;
      looks(damaged);
    }
  }
}

TEST(Gif, PlaysByItselfAndAPictureOfItIsTheFirst) {
  TestRuntime game;
  const Bytes file = bytesOf(TestGif::file(1, 1, {{0, 0, 1, 1, "r", 50}, {0, 0, 1, 1, "g", 100}}));
  EXPECT_EQ(look(*PictureData::decode(file)), "r ");
  // The frames last 500 and 1000 ms, so a round takes 1500 ms: in steps of 500 that is one red and
  // two greens, and the seventh look begins the third round.
  const auto gif = make<Gif>(Gif::read(file));
  std::string seen;
  for (int i = 0; i < 7; ++i) {
    seen += look(*gif->data());
    game.pass(500);
  }
  EXPECT_EQ(seen, "r g g r g g r ");
}

}  // namespace
}  // namespace velora::rt
