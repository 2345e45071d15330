/*
 * Checks that a file's size is read before it is decoded, and that files which are cut short,
 * unfold too far or repeat themselves too often yield no picture. The files are partly real ones,
 * saved or encoded from a PictureData, and partly bytes put together by hand. Most tests change a
 * real file in one place only, so that a refusal can be put down to that place.
 */
#include "runtime/display/PictureFile.h"

#include <gtest/gtest.h>
#include <zlib.h>

#include <algorithm>
#include <fstream>

#include "runtime/TestRuntime.h"
#include "runtime/files/Zlib.h"

namespace velora::rt {
namespace {

using namespace std::string_literals;
using namespace std::string_view_literals;

constexpr std::string_view kPng = "\x89PNG\r\n\x1a\n"sv;
// Its one frame part claims a length of 267 bytes and a picture of 257 by 257. The bytes here end
// well before that length does, so whatever a test appends lies within the part.
constexpr std::string_view kSmallJpeg = "\xff\xd8\xff\xc0\1\x0b\x08\1\1\1\1\1\1\x11\1"sv;

/// An 8 × 8 picture as a PNG file.
std::string png() {
  const TemporaryFolder folder;
  const std::string path = folder.path() / "picture.png";
  EXPECT_TRUE(PictureData::create(8, 8, 0xFF336699, 1)->savePng(path));
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

/// A part of a PNG file.
std::string part(const std::string& kind, const Bytes& data) {
  const auto big = [](std::size_t number) {
    std::string bytes;
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift);
    return bytes;
  };
  const std::string body = kind + textOf(data);
  // The length counts the data alone, while the check sum goes over the kind as well.
  return big(data.size()) + body + big(crc32(0, bytesOf(body).data(), static_cast<uInt>(body.size())));
}

TEST(PictureFile, IsMeasuredBeforeItIsDecoded) {
  const struct {
    Bytes file;
    std::uint32_t width, height;  // 0 for none
  } cases[] = {
      {PictureData::create(300, 20, 0xFFFF0000, 1)->encodeJpeg(80), 300, 20},
      {bytesOf("\x89PNG\r\n\x1a\n\0\0\0\x0dIHDR\0\1\0\0\0\0\x80\0"sv), 65536, 32768},
      {bytesOf("\x89PNG\r\n\x1a\n\0\0\0\x0dtEXt\0\0\0\1\0\0\0\1"sv), 0, 0},
      {bytesOf(kPng), 0, 0},
      {bytesOf("\xff\xd8\xff\xe0\0\0"sv), 0, 0},
      {bytesOf("\xff\xd8\xff\0\0\2\xff\xc0\0\x11\x08\0\1\0\1"sv), 0, 0},
      {bytesOf("\xff\xd8\xff\xca\0\x0b\x08\xff\xff\xff\xff\1\1\x11\0"s + std::string(kSmallJpeg.substr(2))),
       0, 0},
      {bytesOf("BM"sv), 0, 0},
  };
  for (const auto& c : cases) {
    // No size becomes 0 by 0 here, which is what the table holds for files that must be refused.
    const auto size = pictureSize(c.file).value_or(PictureSize{});
    EXPECT_EQ(size.width, c.width);
    EXPECT_EQ(size.height, c.height);
  }
}

TEST(PictureFile, IsReadOnlyAsTheKindThatWasMeasured) {
  const TestRuntime game;
  const std::string drawing = "<svg xmlns='http://www.w3.org/2000/svg' width='9000' height='9000'/>";
  EXPECT_FALSE(PictureData::decode(bytesOf(std::string(kSmallJpeg) + drawing)));
  EXPECT_FALSE(PictureData::decode(bytesOf(drawing)));
}

TEST(PictureFile, GoesOverThePictureOnlySoOften) {
  const TestRuntime game;
  Bytes file = PictureData::create(16, 16, 0xFF336699, 1)->encodeJpeg(90);
  // From the first scan's marker up to the two bytes that end the file. Each copy goes in before
  // those two, so the second round sees 1001 times the scans of the first, far beyond kMostScans.
  const auto scan = std::ranges::search(file, Bytes{0xFF, 0xDA}).begin();
  const Bytes again(scan, file.end() - 2);
  for (const bool shown : {true, false}) {
    EXPECT_EQ(PictureData::decode(file) != nullptr, shown);
    for (int i = 0; i < 1000; ++i) file.insert(file.end() - 2, again.begin(), again.end());
  }
}

TEST(PictureFile, HoldsNotMuchMoreThanItsPixels) {
  const TestRuntime game;
  const std::string whole = png();
  const std::size_t at = whole.find("IDAT");
  // Eight rows, each with one byte before its 8 pixels of 4 bytes: 264 zeros. With 64 pixels the
  // limit is 576 bytes plus 16 MiB, so 1000 more pass and 64 MiB more don't.
  const Bytes pixels(8 * (1 + 8 * 4));
  for (const auto& [more, shown] : {std::pair{0, true}, {1000, true}, {64 << 20, false}}) {
    Bytes data = pixels;
    data.resize(pixels.size() + more);
    EXPECT_EQ(PictureData::decode(bytesOf(whole.substr(0, at - 4) + part("IDAT", deflated(data)) +
                                          whole.substr(whole.size() - 12))) != nullptr,
              shown)
        << more;
  }
}

TEST(PictureFile, EndsWithItsParts) {
  const TestRuntime game;
  const std::string whole = png();
  const auto picture = PictureData::decode(bytesOf(whole));
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->at(7, 7), 0xFF336699);
  // The mark's 8 bytes and the 25 of the IHDR part: 13 of content and 12 around it.
  constexpr std::size_t kHead = 33;
  for (const std::string_view part : {"\0\0\0\x10tEXt"sv, "\xff\xff\xff\xfftEXt"sv, "\0\0\0\x01tEXtx"sv}) {
    EXPECT_FALSE(PictureData::decode(bytesOf(whole.substr(0, kHead) + std::string(part))));
  }
  for (std::size_t size = 0; size < whole.size(); ++size) {
    EXPECT_FALSE(PictureData::decode(bytesOf(whole.substr(0, size)))) << size;
  }
  // What doesn't make the picture isn't looked at, however it would unfold.
  EXPECT_TRUE(PictureData::decode(
      bytesOf(whole.substr(0, kHead) + std::string("\0\0\0\4zTXt\0\0\0\0\0\0\0\0"sv) + whole.substr(kHead))));
}

}  // namespace
}  // namespace velora::rt
