// Packs from outside: what would unfold without end is refused before anything of it is shown.

#include "runtime/files/Pack.h"

#include <gtest/gtest.h>

#include <fstream>

#include "runtime/display/Clip.h"
#include "runtime/files/Bytes.h"
#include "runtime/files/TemporaryFolder.h"
#include "runtime/files/Zlib.h"

namespace velora::rt {
namespace {

/// A pack of these entries (JSON).
Bytes fileOf(const std::string& entries, const Bytes& blobs = {}) {
  const std::string index = R"({"entries":[)" + entries + "]}";
  Bytes file = bytesOf("VPAK");
  // The version and the length of the index, lowest byte first: a length of 300 becomes 44, 1, 0,
  // 0.
  for (const std::size_t number : {std::size_t{1}, index.size()}) {
    for (int shift = 0; shift < 32; shift += 8) file.push_back(static_cast<std::uint8_t>(number >> shift));
  }
  file.insert(file.end(), index.begin(), index.end());
  file.insert(file.end(), blobs.begin(), blobs.end());
  return file;
}
bool opens(const std::string& entries) {
  return Pack::open(std::make_shared<const Bytes>(fileOf(entries))) != nullptr;
}
/// A pack with one picture, "dot", of one pixel, and other entries.
Bytes dotFile(const Bytes& pixel = deflated(Bytes{1, 2, 3, 255}), const std::string& others = "") {
  // The packed length is that of the bytes given, so even rubbish lies properly within the file
  // and passes open().
  return fileOf(R"({"kind":"picture","name":"dot","width":1,"height":1,"offset":0,"size":4,"packed":)" +
                    std::to_string(pixel.size()) + "}" + others,
                pixel);
}

/// A clip that shows another symbol so many times.
std::string clip(const std::string& name, const std::string& symbol, int times = 1) {
  std::string children;
  for (int i = 0; i < times; ++i) children += (i ? "," : "") + (R"({"symbol":")" + symbol + R"("})");
  return R"({"kind":"clip","name":")" + name + R"(","children":[)" + children + "]}";
}

// Claims a size without bringing any bytes. That is enough here, as open() judges a table by its
// claim and doesn't inflate it.
std::string table(std::uint64_t size) {
  return R"({"kind":"data","name":"t","offset":0,"packed":0,"size":)" + std::to_string(size) + "}";
}

TEST(PackTest, WhatWouldNeverEndDoesNotOpen) {
  // Large but finite: "c" counts 1 + 20 = 21, "b" 1 + 20 * 21 = 421 and "a" 1 + 20 * 421 = 8421,
  // below the 10,000 allowed. A symbol that isn't in the pack counts as one.
  EXPECT_TRUE(opens(clip("a", "b", 20) + "," + clip("b", "c", 20) + "," + clip("c", "elsewhere", 20)));
  EXPECT_FALSE(opens(clip("a", "a")));
  EXPECT_FALSE(opens(clip("a", "b") + "," + clip("b", "c", 2) + "," + clip("c", "a")));
  // A chain of 40 stays below the allowed depth of 64, so the number of parts has to stop it. From
  // the far end the clips count 3, 7, 15 and so on; the thirteenth would have 16,383.
  std::string doubling;  // to 2 to the power of 40
  for (int i = 0; i < 40; ++i) {
    doubling += (i ? "," : "") + clip("c" + std::to_string(i), "c" + std::to_string(i + 1), 2);
  }
  EXPECT_FALSE(opens(doubling));
  const auto playing = [](int frames) {
    return R"({"kind":"clip","name":"a","frames":)" + std::to_string(frames) + "}";
  };
  EXPECT_TRUE(opens(playing(300)));
  // This number still fits an int, so it is the bound on frames that refuses it and not the
  // conversion.
  EXPECT_FALSE(opens(playing(2'000'000'000)));
  EXPECT_TRUE(opens(table(1 << 20)));
  EXPECT_FALSE(opens(table(1 << 30)));
}

TEST(PackTest, ADamagedPictureIsLeftOut) {
  const auto pack =
      Pack::open(std::make_shared<const Bytes>(dotFile(bytesOf("rubbish"), "," + clip("a", "dot"))));
  ASSERT_TRUE(pack);
  EXPECT_FALSE(Clip::create("dot", pack));
  // The clip itself is sound, so it is created; its only child is missing, which leaves it without
  // width.
  const auto holder = Clip::create("a", pack);
  ASSERT_TRUE(holder);
  EXPECT_EQ(holder->width(), 0);
}

TEST(PackTest, PicturesGoAWhileAfterTheLastWhoShowedThem) {
  const auto pack = Pack::open(std::make_shared<const Bytes>(dotFile()));
  ASSERT_TRUE(pack);
  auto shown = pack->picture("dot");
  ASSERT_TRUE(shown);
  for (int i = 0; i < 3; ++i) Pack::tidy();
  // Asking also marks the picture again, which is why it takes two rounds of tidy() below until it
  // goes.
  EXPECT_EQ(pack->picture("dot"), shown) << "as long as somebody shows it there is no second one";
  // Emptying shown leaves the pack as the only holder.
  const WeakRef<PictureData> held = std::exchange(shown, nullptr);
  Pack::tidy();
  EXPECT_TRUE(held.get()) << "it was asked for a moment ago";
  Pack::tidy();
  EXPECT_FALSE(held.get());
  // Inflated anew from the pack: the bytes 1, 2, 3, 255 read as one little-endian number.
  EXPECT_EQ(pack->picture("dot")->at(0, 0), 0xFF030201);
}

/// Where that pack lies as a file.
std::string savedDot(const TemporaryFolder& folder) {
  const std::string path = (folder.path() / "dot.pack").string();
  const Bytes file = dotFile();
  std::ofstream(path, std::ios::binary).write(reinterpret_cast<const char*>(file.data()), file.size());
  return path;
}

TEST(PackTest, AFileThatIsDeletedLaterStillHoldsItsPictures) {
  const TemporaryFolder folder;
  const std::string path = savedDot(folder);
  const auto pack = Pack::open(path);
  ASSERT_TRUE(pack);
  // The name goes, but the content stays as long as the pack has the file open.
  std::filesystem::remove(path);
  const auto picture = pack->picture("dot");
  ASSERT_TRUE(picture);
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(picture->at(0, 0), 0xFF030201);
    // After two rounds the picture has let go of its pixels, so the next at() has to read the file
    // again.
    for (int j = 0; j < 2; ++j) PictureData::tidy();
  }
  EXPECT_FALSE(Pack::open(path));
}

TEST(PackTest, AFileThatIsDamagedLaterShowsNothing) {
  const TemporaryFolder folder;
  const std::string path = savedDot(folder);
  const auto pack = Pack::open(path);
  const auto picture = pack->picture("dot");
  // Shortens the very file that the pack has open. The cut falls within the index, so the blob is
  // gone and a new open() fails too.
  std::filesystem::resize_file(path, std::filesystem::file_size(path) / 2);
  EXPECT_EQ(picture->at(0, 0), 0xFF030201) << "it has been read";
  for (int i = 0; i < 2; ++i) PictureData::tidy();
  // Inflating again gives no pixels now, and the picture answers 0 instead of failing.
  EXPECT_EQ(picture->at(0, 0), 0u);
  EXPECT_FALSE(Pack::open(path));
}

}  // namespace
}  // namespace velora::rt
