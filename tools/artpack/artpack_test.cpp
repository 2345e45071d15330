// Packs written by artpack, read by the game; and the search for pictures that nobody has drawn.

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "base/Log.h"
#include "runtime/TestRuntime.h"
#include "runtime/files/Pack.h"

using namespace velora;
using namespace velora::rt;
namespace fs = std::filesystem;

namespace {

// Ten by four units, with the left half in half-transparent orange. A point at x 2 therefore has
// colour and one at x 7 is clear.
constexpr char kPicture[] =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="10" height="4"><rect width="5" height="4" fill="#ff8000" fill-opacity=".5"/></svg>)";

// Each test stages files with put(), runs the tool with pack() and looks at the output folder.
// Runs within one test share the cache folder, which is how the tests of repeated runs reach it.
struct ArtpackTest : testing::Test {
  TemporaryFolder folder;
  // Both paths are built from folder, so folder has to be declared first.
  const fs::path staging = folder.path() / "staging", output = folder.path() / "app";

  void put(const fs::path& name, std::string_view text) const {
    fs::create_directories((staging / name).parent_path());
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before the tool starts. A second put() of the same name replaces the content.
    std::ofstream(staging / name) << text;
  }
  // Returns the status from std::system, zero on success. The tool's error stream goes to the file
  // "errors", which each run begins anew.
  int pack() const {
    return std::system((ARTPACK " " + staging.string() + " " + output.string() + " " +
                        (folder.path() / "cache").string() + " 2> " + (folder.path() / "errors").string())
                           .c_str());
  }
  // A file that cannot be opened gives no bytes, so a missing output fails in the expectation that
  // follows.
  static Pack::Bytes bytes(const fs::path& path) {
    std::ifstream file(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(file), {}};
  }
};

TEST_F(ArtpackTest, WhatIsStagedCanBeRead) {
  put("res/ui/a.pack/png.x.a$b.svg", kPicture);
  put("res/ui/a.pack/digits.clip.json",
      R"({"frames": 13, "labels": {"2": "two"}, "children": [{"symbol": "png.x.a$b", "first": 2, "last": 3, "x": -4.5}]})");
  // The length is given because the text starts with a zero byte, where a plain literal would end.
  put("res/ui/a.pack/table.data", std::string("\0\1\2", 3));
  ASSERT_EQ(pack(), 0);
  const auto pack = Pack::open(output / "res/ui/a.pack");
  ASSERT_TRUE(pack);
  // Names come sorted and not in the order of staging. They lose .svg, .clip.json or .data but
  // keep their inner dots.
  EXPECT_THAT(pack->names(), testing::ElementsAre("digits", "png.x.a$b", "table"));

  const auto picture = pack->picture("png.x.a$b");
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->width(), 10);
  EXPECT_EQ(picture->pixelWidth(), 20);
  // Opacity .5 becomes alpha 0x80, while the colour stays FF8000 and is not multiplied by it.
  EXPECT_EQ(picture->at(2, 2), 0x80FF8000);
  // Coordinates count units here: pixel 7 of 20 would lie at 3.5 units, inside the rectangle.
  EXPECT_EQ(picture->at(7, 2), 0u);

  const auto clip = pack->clip("digits");
  ASSERT_TRUE(clip);
  EXPECT_EQ(clip->frames, 13);
  EXPECT_EQ(clip->labels.at(2), "two");
  EXPECT_EQ(clip->children.at(0).x, -4.5);
  EXPECT_EQ(clip->children.at(0).last, 3);
  // A picture can also be asked for as a clip, whose first child is the picture itself.
  EXPECT_EQ(pack->clip("png.x.a$b")->children.at(0).symbol, "png.x.a$b");

  EXPECT_EQ(*pack->data("table"), (Pack::Bytes{0, 1, 2}));
  EXPECT_FALSE(pack->picture("digits"));
  EXPECT_FALSE(pack->data("none"));
}

TEST_F(ArtpackTest, LooseFilesKeepTheNamesTheGameAsksFor) {
  put("res/icon/money.svg", kPicture);
  // With .jpg before .svg the output keeps the name bg1.jpg; without it, money.svg becomes
  // money.png.
  put("res/bg/bg1.jpg.svg", kPicture);
  put("fileList.data", "raw");
  put("res/face/face.xml", "<faces/>");
  ASSERT_EQ(pack(), 0);
  for (const char* name : {"res/icon/money.png", "res/bg/bg1.jpg"}) {
    const auto picture = PictureData::decode(bytes(output / name));
    ASSERT_TRUE(picture) << name;
    EXPECT_EQ(picture->width(), 10) << name;
    EXPECT_EQ(picture->density(), 2) << name;
  }
  EXPECT_EQ(bytes(output / "fileList").size(), 3u);
  EXPECT_TRUE(fs::exists(output / "res/face/face.xml"));
}

TEST_F(ArtpackTest, LargePicturesAreCutIntoTiles) {
  const auto scene = [](const char* colour) {
    return std::string("<svg xmlns='http://www.w3.org/2000/svg' width='400' height='600'>") +
           "<rect width='400' height='600' fill='#102030'/><rect x='200' y='400' width='9' height='9' "
           "fill='" +
           colour + "'/></svg>";
  };
  for (const char* colour : {"#ff0000", "#00ff00", "#ff0000"}) {  // drawn, drawn anew, from the cache
    put("bg/bg1.tiles.svg", scene(colour));
    ASSERT_EQ(pack(), 0);
    // The tile in column 1, row 2 begins at 200, 400, just where the small rectangle stands, so 4,
    // 4 lies in it and 20, 4 lies beside it.
    const auto last = PictureData::decode(bytes(output / "bg/bg1/1_2.jpg"));
    ASSERT_TRUE(last);
    EXPECT_EQ(last->rect(), (Rect{0, 0, 200, 200}));
    EXPECT_EQ(last->at(4, 4), colour == std::string("#ff0000") ? 0xFFFF0000 : 0xFF00FF00);
    EXPECT_EQ(last->at(20, 4), 0xFF102030);
    // 400 by 600 in tiles of 200 makes two columns and three rows, six files.
    EXPECT_EQ(std::distance(fs::directory_iterator(output / "bg/bg1"), {}), 6);
  }
}

TEST_F(ArtpackTest, AnotherRunFollowsTheSources) {
  put("a.pack/one.svg", kPicture);
  put("old.svg", kPicture);
  put("old.pack/one.svg", kPicture);
  ASSERT_EQ(pack(), 0);
  // The tool did not write this file, so clearing away old.png and old.pack must leave it alone.
  std::ofstream(output / "settings") << "somebody else's";
  fs::remove(staging / "old.svg");
  fs::remove_all(staging / "old.pack");
  // The first "10" in the text is the width, so the picture becomes 30 wide and nothing else
  // changes.
  const std::string wider = std::string(kPicture).replace(std::string(kPicture).find("10"), 2, "30");
  put("a.pack/one.svg", wider);
  ASSERT_EQ(pack(), 0);
  EXPECT_EQ(Pack::open(output / "a.pack")->picture("one")->width(), 30);
  EXPECT_FALSE(fs::exists(output / "old.png"));
  EXPECT_FALSE(fs::exists(output / "old.pack"));
  EXPECT_TRUE(fs::exists(output / "settings"));
  put("a.pack/one.svg", kPicture);
  ASSERT_EQ(pack(), 0);
  EXPECT_EQ(Pack::open(output / "a.pack")->picture("one")->width(), 10);
}

TEST_F(ArtpackTest, MistakesAreNamedAndFail) {
  // The first pair is spelled out to give the list its type; the others follow it.
  for (const auto& [name, text] :
       {std::pair{"a.pack/broken.svg", "<svg"}, {"a.pack/list.clip.json", "[1"}, {"a.pack/what.txt", ""}}) {
    // Each mistake stands alone, or an earlier one would make the later runs fail too.
    fs::remove_all(staging);
    put(name, text);
    EXPECT_NE(pack(), 0) << name;
    const auto errors = bytes(folder.path() / "errors");
    EXPECT_THAT(std::string(errors.begin(), errors.end()), testing::HasSubstr(fs::path(name).filename()))
        << name;
  }
}

TEST_F(ArtpackTest, DamagedPacksAreRefusedOrLackPictures) {
  put("a.pack/one.svg", kPicture);
  put("a.pack/two.clip.json", R"({"children": [{"symbol": "one"}]})");
  ASSERT_EQ(pack(), 0);
  const auto whole = bytes(output / "a.pack");
  // Tracing is dropped while packs are damaged. The former function waits in quiet and is put back
  // at the end.
  const auto quiet = std::exchange(traceTo(), [](const std::string&) {});
  // Every shorter length is tried, from nothing to one byte less than the whole, and none may
  // open.
  for (std::size_t length = 0; length < whole.size(); ++length) {
    EXPECT_FALSE(Pack::open(
        std::make_shared<Pack::Bytes>(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(length))))
        << "cut to " << length;
  }
  for (std::size_t at = 0; at < whole.size(); ++at) {
    // A fresh copy each time, so that exactly one byte is wrong. Such a pack may still open and
    // lack pictures, but a picture that it gives must have as many pixels as its size says.
    auto damaged = std::make_shared<Pack::Bytes>(whole);
    (*damaged)[at] ^= 0x11;
    if (const auto pack = Pack::open(damaged)) {
      for (const std::string& name : pack->names()) {
        if (const auto picture = pack->picture(name)) {
          EXPECT_EQ(picture->pixels().size(),
                    static_cast<std::size_t>(picture->pixelWidth()) * picture->pixelHeight());
        }
        // The result does not matter, only that reading a damaged clip returns.
        pack->clip(name);
      }
    }
  }
  traceTo() = quiet;
}

TEST_F(ArtpackTest, WhatIsAskedForAndMissingIsNamedWithItsPlace) {
  put("resource/a.pack/png.x.there.svg", kPicture);
  put("res/icon/there.svg", kPicture);
  ASSERT_EQ(pack(), 0);
  const fs::path source = folder.path() / "source";
  const auto write = [&](const fs::path& name, std::string_view text) {
    fs::create_directories((source / name).parent_path());
    std::ofstream(source / name) << text;
  };
  const auto search = [&] {
    // The script's output and errors both replace the content of "errors". With -B Python leaves
    // no compiled files beside the script.
    return std::system(("python3 -B " ART_GAPS " " + source.string() + " " + output.string() + " " +
                        (folder.path() / "listed").string() + " > " + (folder.path() / "errors").string() +
                        " 2>&1")
                           .c_str());
  };
  const auto text = [&](const char* name) {
    const auto read = bytes(folder.path() / name);
    return std::string(read.begin(), read.end());
  };
  // A name listed here may be missing without failing the search; it lands in "listed" unless a
  // pack has it already.
  write("art/asked.txt", "# a comment\npng.x.there\npng.x.later\n");
  write("src/a.xml", "<View>\n<Image url=\"png.x.there\"/></View>");
  // Only the first name counts as a use: the others are a log message, a beginning to which code
  // adds the rest, and a comment.
  write("src/a.cpp",
        "load(\"res/icon/there.png\"); log(\"Miss Asset: png.x.none\"); use(\"png.x.\" + n);  // "
        "\"png.x.told\"");
  write("src/a_test.cpp", "load(\"png.x.tested\");");
  EXPECT_EQ(search(), 0) << text("errors");
  EXPECT_EQ(text("listed"), "png.x.later\n");

  // These three are used but not listed as asked for, so the search fails and names each with file
  // and line.
  write("src/b.xml", "<View>\n<Image url=\"png.x.gone\"/></View>");
  write("src/b.cpp", "load(\"res/icon/gone.png\");");
  write("sandbox/tables.json", "{\"picture\": \"res/shop/gone.jpg\"}");
  EXPECT_NE(search(), 0);
  for (const char* line :
       {"src/b.xml:2: no pack holds png.x.gone", "src/b.cpp:1: no pack holds res/icon/gone.png",
        "sandbox/tables.json:1: no pack holds res/shop/gone.jpg"}) {
    EXPECT_THAT(text("errors"), testing::HasSubstr(line));
  }
}

}  // namespace
