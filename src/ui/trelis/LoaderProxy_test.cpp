// What screens load from files: the kinds, progress, and pictures that come a little later.

#include "ui/trelis/LoaderProxy.h"

#include "core/MobileLoaderManager.h"
#include "core/ServedTest.h"
#include "runtime/display/Clip.h"
#include "runtime/files/Zlib.h"
#include "ui/trelis/App.h"
#include "ui/trelis/Image.h"
#include "ui/trelis/LogManager.h"
#include "ui/zk/TestPack.h"

namespace velora::trelis {
namespace {

using testing::ElementsAre;

// Lets the loader fetch from a test server and turns its callbacks into results a test can
// compare.
class LoaderProxyTest : public ServedTest {
 protected:
  // Addresses are relative to the server's root, so a load of "pack" gets what was served as
  // "/pack".
  LoaderProxyTest() { MobileLoaderManager::setUrl(server.url("/")); }

  void serve(const std::string& path, const rt::Bytes& body) {
    server.answers[path] = rt::WebServer::ok(rt::textOf(body));
  }
  // Seven wide, so that tests can tell this picture from others by its width.
  static rt::Bytes picture() { return rt::PictureData::create(7, 1, 0xFFFFFFFF, 1)->encodeJpeg(90); }

  /// What a load delivers.
  LoaderProxy::Content load(const std::string& url, LoaderProxy::Kind kind) {
    // The optional tells "no answer yet" from "ended with nothing", which is an answer too, with
    // index 0.
    std::optional<LoaderProxy::Content> got;
    loader.load(url, kind, [&](const LoaderProxy::Content& content) { got = content; });
    EXPECT_TRUE(settle([&] { return got.has_value(); }));
    return got.value_or(LoaderProxy::Content());
  }

  LoaderProxy& loader = App::loader();
};

TEST_F(LoaderProxyTest, EachKindDeliversItsOwn) {
  serve("/pack", zk::packFile(zk::areaClip("dancer", 10, 10)));
  serve("/picture", picture());
  serve("/bytes", rt::deflated(rt::bytesOf("plain")));
  EXPECT_TRUE(std::get<bool>(load("pack", LoaderProxy::PACK)));
  EXPECT_TRUE(rt::Symbols::shared().has("dancer"));
  EXPECT_EQ(std::get<Ref<rt::PictureData>>(load("picture", LoaderProxy::BMD))->width(), 7);
  EXPECT_EQ(*std::get<std::shared_ptr<const rt::Bytes>>(load("bytes", LoaderProxy::BYTE)),
            rt::bytesOf("plain"));
  // The same address as the line before, but another kind. Results are kept by address and kind,
  // so this must not return the inflated bytes; as a text the file comes as it was served, still
  // deflated.
  EXPECT_EQ(std::get<std::string>(load("bytes", LoaderProxy::TXT)),
            rt::textOf(rt::deflated(rt::bytesOf("plain"))));
}

// An image is given an address and then something else before the picture has been waited for.
// Neither an empty address nor a picture set by hand may be overwritten by it. The last step shows
// that the same address does bring the picture when nothing replaces it.
TEST_F(LoaderProxyTest, ALatePictureIsNotShownForAnotherEntry) {
  serve("/late", picture());
  const auto image = make<Image>();
  // Waits for the same file through a listener of its own. Once that has been called the picture
  // has arrived, so checking the image afterwards means something.
  const auto settled = [&] {
    bool loaded = false;
    loader.loadBMD(scope, "late", [&](const auto&) { loaded = true; });
    EXPECT_TRUE(settle([&] { return loaded; }));
  };
  image->setDataSource("late");
  image->setDataSource("");  // the row shows an entry without a picture now
  settled();
  EXPECT_FALSE(image->bitmapData());
  // Three wide against the served seven, so the two cannot be mistaken for each other.
  const auto own = rt::PictureData::create(3, 3);
  image->setDataSource("late");
  image->setBitmapData(own);
  settled();
  EXPECT_EQ(image->bitmapData(), own);
  image->setDataSource("late");
  EXPECT_TRUE(settle([&] { return image->bitmapData() && image->bitmapData()->width() == 7; }));
}

// The served body is neither a pack, a picture nor deflated bytes. TXT is left out because any
// bytes make a text.
TEST_F(LoaderProxyTest, ADamagedFileIsNotKept) {
  for (const auto kind : {LoaderProxy::PACK, LoaderProxy::BMD, LoaderProxy::BYTE}) {
    const std::string url = "file" + std::to_string(kind);
    serve("/" + url, rt::bytesOf("<html>busy</html>"));
    // Counts each kind by itself. Two requests also show that the damaged copy was dropped after
    // the first attempt: had it been kept, the second could have been answered without the server.
    server.requests.clear();
    EXPECT_EQ(load(url, kind).index(), 0u);
    EXPECT_EQ(server.requests.size(), 2u) << "it is tried once more";
    EXPECT_FALSE(MobileLoaderManager::fileCheck(url));
  }
}

TEST_F(LoaderProxyTest, ABatchTellsHowFarItIs) {
  // 8 MB, large enough that the load should span several frames and tell a fraction before it
  // ends. With shares of 3 and 1, the first file ends at 3 / 4 = 0.75 and the second at 1.
  serve("/large", rt::Bytes(8 << 20, 'x'));
  serve("/small", rt::bytesOf("x"));
  std::vector<double> told;
  bool complete = false;
  loader.loadAssets(
      {{"large", LoaderProxy::TXT, 3}, {"small", LoaderProxy::TXT, 1}}, [&] { complete = true; },
      [&](double fraction) { told.push_back(fraction); });
  ASSERT_TRUE(settle([&] { return complete; }));
  EXPECT_TRUE(std::is_sorted(told.begin(), told.end()));
  EXPECT_LT(told.front(), 0.75) << "within the first file";
  EXPECT_THAT(told, testing::Contains(0.75));
  EXPECT_EQ(told.back(), 1);
}

TEST_F(LoaderProxyTest, PicturesAtHandComeAtOnce) {
  serve("/a.jpg", picture());
  std::vector<std::string> heard;
  Ref<rt::PictureData> shown;
  loader.loadBMD(scope, "a.jpg", [&](const auto& picture) { shown = picture; });
  ASSERT_TRUE(settle([&] { return static_cast<bool>(shown); }));

  const auto hear = [&](const std::string& who) {
    return [&heard, who](const Ref<rt::PictureData>&) { heard.push_back(who); };
  };
  loader.loadBMD(scope, "a.jpg", hear("at hand"));
  // Checked without waiting in between: a picture at hand must have been delivered before
  // loadBMD() returned.
  EXPECT_THAT(heard, ElementsAre("at hand"));

  // Three requests for one file: the first is ended by hand, the second by the end of its scope,
  // and only the third may be answered.
  loader.loadBMD(scope, "b.jpg", hear("given up")).end();
  {
    Scope brief;
    loader.loadBMD(brief, "b.jpg", hear("gone"));
  }
  loader.loadBMD(scope, "b.jpg", hear("wanted"));
  serve("/b.jpg", picture());
  ASSERT_TRUE(settle([&] { return heard.size() > 1; }));
  // Gives calls that should not come two more frames to show up.
  frames(2);
  EXPECT_THAT(heard, ElementsAre("at hand", "wanted"));
}

TEST_F(LoaderProxyTest, LoadsAlwaysEndAndAreKept) {
  std::vector<std::string> ends;
  const auto end = [&](const std::string& name) {
    return [&ends, name](const LoaderProxy::Content& content) {
      ends.push_back(name + (content.index() ? "+" : "-"));
    };
  };
  // The server has none of these files, so a.txt can only come from the one written below.
  server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  rt::Files& files = runtime.files();
  files.write(scope, rt::Place::Documents, "a.txt_ravelle", rt::bytesOf("text"));
  loader.load("a.txt", LoaderProxy::TXT, end("a"));
  loader.load("missing.txt", LoaderProxy::TXT, end("m"));
  loader.load("a.txt", LoaderProxy::TXT, end("b"));
  bool batch = false;
  loader.loadAssets({{"a.txt", LoaderProxy::TXT, 3}, {"none.pack"}}, [&] { batch = true; });
  EXPECT_TRUE(settle([&] { return batch; }));
  // "b" was asked for after "m" but ends before it: the first failure of missing.txt puts it
  // behind all that wait, and b finds a's result kept.
  EXPECT_EQ(ends, (std::vector<std::string>{"a+", "b+", "m-"}));
  std::string log;
  for (const std::string& line : App::log().lines()) {
    // Takes the letter before "oad ": "L" from the error "Load Error: ", "l" from the warning
    // "load error: ". The order of the letters is thus the order of the log lines.
    if (const auto at = line.find("oad "); at != line.npos && line.find("missing") != line.npos)
      log += line[at - 1];
  }
  EXPECT_EQ(log, "LLl");  // an error for each attempt, then a warning
  bool empty = false;
  loader.loadAssets({}, [&] { empty = true; });
  EXPECT_TRUE(empty);
  loader.load("a.txt", LoaderProxy::TXT, end("c"));
  EXPECT_EQ(ends.back(), "c+");  // at once
}

}  // namespace
}  // namespace velora::trelis
