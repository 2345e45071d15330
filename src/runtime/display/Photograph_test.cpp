#include "runtime/display/Photograph.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora::rt {
namespace {

constexpr Pixel kRed = 0xFFE02020, kGreen = 0xFF20C020, kBlue = 0xFF2020E0, kWhite = 0xFFFFFFFF;

/// 64 × 32, with another colour in each quarter: red and green above blue and white.
Bytes photograph(int orientation, bool little = true) {
  const auto picture = PictureData::create(64, 32, kRed, 1);
  picture->fill({32, 0, 32, 16}, kGreen);
  picture->fill({0, 16, 32, 16}, kBlue);
  picture->fill({32, 16, 32, 16}, kWhite);
  Bytes file = picture->encodeJpeg(95);
  const auto value = static_cast<std::uint8_t>(orientation);
  const Bytes tail =
      little ? Bytes{'I', 'I', 42, 0, 8, 0, 0, 0, 1, 0, 0x12, 1, 3, 0, 1, 0, 0, 0, value, 0, 0, 0}
             : Bytes{'M', 'M', 0, 42, 0, 0, 0, 8, 0, 1, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, value, 0, 0};
  Bytes exif{0xFF, 0xE1, 0, static_cast<std::uint8_t>(8 + tail.size()), 'E', 'x', 'i', 'f', 0, 0};
  exif.insert(exif.end(), tail.begin(), tail.end());
  file.insert(file.begin() + 2, exif.begin(), exif.end());
  return file;
}

/// Which of the four colours it is.
Pixel nearest(Pixel seen) {
  const auto far = [seen](Pixel other) {
    int sum = 0;
    for (const int shift : {0, 8, 16}) sum += std::abs(int(seen >> shift & 255) - int(other >> shift & 255));
    return sum;
  };
  return std::min({kRed, kGreen, kBlue, kWhite}, [&](Pixel a, Pixel b) { return far(a) < far(b); });
}

TEST(Photograph, StandsUprightHoweverTheCameraWasHeld) {
  const TestRuntime game;
  const struct {
    int orientation;
    Pixel corners[4];  // upper left, upper right, lower left, lower right
  } cases[] = {{1, {kRed, kGreen, kBlue, kWhite}}, {2, {kGreen, kRed, kWhite, kBlue}},
               {3, {kWhite, kBlue, kGreen, kRed}}, {4, {kBlue, kWhite, kRed, kGreen}},
               {5, {kRed, kBlue, kGreen, kWhite}}, {6, {kBlue, kRed, kWhite, kGreen}},
               {7, {kWhite, kGreen, kBlue, kRed}}, {8, {kGreen, kWhite, kRed, kBlue}},
               {9, {kRed, kGreen, kBlue, kWhite}}};
  for (const auto& c : cases) {
    for (const bool little : {true, false}) {
      const auto picture = Photograph::read(photograph(c.orientation, little), 4096);
      ASSERT_TRUE(picture);
      const double w = picture->width(), h = picture->height();
      EXPECT_EQ(w, c.orientation >= 5 && c.orientation <= 8 ? 32 : 64) << c.orientation;
      const Pixel seen[] = {picture->at(w / 4, h / 4), picture->at(w * 3 / 4, h / 4),
                            picture->at(w / 4, h * 3 / 4), picture->at(w * 3 / 4, h * 3 / 4)};
      for (int i = 0; i < 4; ++i) EXPECT_EQ(nearest(seen[i]), c.corners[i]) << c.orientation << " at " << i;
    }
  }
}

TEST(Photograph, IsMadeSmallerWhileItIsRead) {
  const TestRuntime game;
  const auto picture = Photograph::read(photograph(6), 20);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->pixelWidth(), 8);
  EXPECT_EQ(picture->pixelHeight(), 16);
  EXPECT_EQ(nearest(picture->at(2, 2)), kBlue);
  for (Bytes damaged : {Bytes(), bytesOf("no picture"), Bytes{0xFF, 0xD8, 0xFF, 0xE1}, photograph(1)}) {
    damaged.resize(damaged.size() / 3);
    Photograph::read(damaged, 4096);  // whatever comes of it, nothing breaks
  }
  EXPECT_FALSE(Photograph::read(bytesOf("GIF87"), 4096));
}

}  // namespace
}  // namespace velora::rt
