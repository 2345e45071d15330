// What the game loads by its address: the file cache, and the loader that fetches, keeps and decodes.

#include <fstream>

#include "base/Log.h"
#include "core/Emoticons.h"
#include "core/MobileLoaderManager.h"
#include "core/NativeFileProxy.h"
#include "core/ServedTest.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Picture.h"
#include "runtime/display/TestGif.h"

namespace velora {
namespace {

using Loader = MobileLoaderManager;
using rt::Place;
using testing::Each;
using testing::ElementsAre;

class FileCacheTest : public ServedTest {
 protected:
  // Writes straight into the test's folder, past the cache, so that a test can lay out copies the
  // cache did not write.
  void put(const std::string& file, const std::string& content) {
    const auto path = folder.path() / file;
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << content;
  }
  std::string read(const std::string& url) {
    const auto bytes = cache.read(url);
    return bytes ? rt::textOf(*bytes) : "none";
  }

  NativeFileProxy& cache = NativeFileProxy::instance();
};

TEST_F(FileCacheTest, EachAddressHasItsName) {
  const std::string tooLong(300, 'x');
  // The "://" becomes "_/" and each "?" becomes "_", while the colon of the port, "&" and "%20"
  // stay as they are.
  const std::pair<std::string, std::string> cases[] = {
      {"http://10.0.0.1:8080/a/b.png?v=2?w&%20", "http_/10.0.0.1:8080/a/b.png_v=2_w&%20"},
      {"https://host/a", "https_/host/a"},
      {"res/a.pack", "res/a.pack"}};
  for (const auto& [url, name] : cases) EXPECT_EQ(NativeFileProxy::cacheName(url), name);
  // The two addresses differ only after 300 equal letters. The shortened names must still differ,
  // or one file would be served for the other, and the last part of the path stays readable.
  const std::string one = NativeFileProxy::cacheName("http://host/" + tooLong + "1/end"),
                    two = NativeFileProxy::cacheName("http://host/" + tooLong + "2/end");
  EXPECT_NE(one, two);
  EXPECT_LT(one.size(), 250u);
  EXPECT_TRUE(one.ends_with("/end"));
}

TEST_F(FileCacheTest, ReadsTheFirstCopyThenTheNetwork) {
  cache.currentDomain = "http://files/";
  EXPECT_EQ(cache.selectFileLoadUrl("res/a.png"), "http://files/res/a.png");
  EXPECT_EQ(cache.selectFileLoadUrl("login?back=http://b/"), "http://files/login?back=http://b/");
  for (const char* url : {"http://host/a", "https://host/a"}) EXPECT_EQ(cache.selectFileLoadUrl(url), url);
  EXPECT_FALSE(cache.getFileCached("res/a.png"));
  // Each round adds a copy in a place that is looked at earlier: application wins over documents,
  // and documents over storage. Names in the application folder carry no suffix.
  for (const std::string file :
       {"storage/res/a.png_ravelle", "documents/res/a.png_ravelle", "application/res/a.png"}) {
    put(file, file);
    EXPECT_EQ(read("res/a.png"), file);
    EXPECT_EQ(cache.selectFileLoadUrl("res/a.png"), "file://" + (folder.path() / file).string());
  }
}

TEST_F(FileCacheTest, KeepsReplacesAndClearsCopies) {
  const std::string url = "http://host/a?b";
  std::vector<std::string> written;
  // The result is true when a copy was there already and nothing is written; the callback then
  // stays silent. With false the callback tells later how the write went.
  const auto write = [&](const std::string& content, bool overWrite) {
    return cache.writeToStorage(
        scope, url, rt::bytesOf(content),
        [&, content](bool good) { written.push_back(content + (good ? "+" : "-")); }, overWrite);
  };
  EXPECT_FALSE(write("first", false));
  EXPECT_TRUE(write("second", false));
  // The new content can be read at once, before its write has been reported.
  EXPECT_EQ(read(url), "first");
  EXPECT_FALSE(write("third", true));
  ASSERT_TRUE(settle([&] { return written.size() == 2; }));
  EXPECT_THAT(written, ElementsAre("first+", "third+"));
  EXPECT_EQ(read(url), "third");
  cache.deleteOneCached(url);
  EXPECT_FALSE(cache.getFileCached(url));

  write("again", false);
  put("storage/old/b_ravelle", "old");
  put("application/c", "shipped");
  put("player/accounts", "mine");
  // This address climbs out of the cache's folders with "..". The player's file must come through
  // both this write and the clearing unchanged.
  cache.writeToStorage(scope, "../player/accounts", rt::bytesOf("theirs"), {}, true);
  cache.clearCache();
  // Both copies are gone, the one just written and the one laid in storage, while the file shipped
  // in the application folder stays.
  EXPECT_EQ(read(url) + read("old/b") + read("c"), "nonenoneshipped");
  EXPECT_EQ(rt::textOf(runtime.files().read(Place::Player, "accounts").value()), "mine");
}

class LoaderTest : public FileCacheTest {
 protected:
  LoaderTest() { Loader::setUrl(server.url("/")); }

  void serve(const std::string& path, const std::string& body) {
    server.answers[path] = rt::WebServer::ok(body);
  }
  // The width tells one test picture from another, after decoding too.
  static std::string picture(int width) {
    return rt::textOf(rt::PictureData::create(width, 1, 0xFFFFFFFF, 1)->encodeJpeg(90));
  }
  /// A pack that holds a clip of this name.
  static std::string pack(const std::string& clip) {
    // A pack is an 8-byte head, the length of the index in four bytes with the lowest first, and
    // the index as JSON. For "clip" the index has 68 bytes. Only the first length byte is filled,
    // so the index must stay below 256 bytes.
    const std::string index =
        R"({"entries":[{"kind":"clip","name":")" + clip + R"(","frames":1,"children":[]}]})";
    // The explicit 8 keeps the zero bytes of the head; without it the string would end at the
    // first of them.
    return std::string("VPAK\1\0\0\0", 8) + static_cast<char>(index.size()) + std::string(3, '\0') + index;
  }

  /// Handlers that note what they get.
  Loader::OnBytes bytes(const std::string& who) {
    return [this, who](const rt::Bytes& file) { heard.push_back(who + ": " + rt::textOf(file)); };
  }
  std::function<void()> note(const std::string& what) {
    return [this, what] { heard.push_back(what); };
  }

  std::vector<std::string> heard;
};

// Three kinds of request meet in one loader: pictures, downloads and bytes. The one request at the
// server shows that they shared a fetch.
TEST_F(LoaderTest, OneFetchServesAllWhoWait) {
  serve("/a.jpg", picture(7));
  std::vector<Ref<rt::PictureData>> pictures;
  const auto keep = [&](const Ref<rt::PictureData>& picture) { pictures.push_back(picture); };
  Scope brief;
  const LoaderInfo info = Loader::getBitmapLoader(scope, "a.jpg", keep);
  Loader::getBitmapLoader(scope, "a.jpg", keep);
  Loader::getBitmapLoader(brief, "a.jpg", [](const auto&) { ADD_FAILURE() << "nobody waits any more"; });
  for (const char* who : {"one", "two"}) Loader::downloadFile(scope, "a.jpg", note(who));
  Loader::getBinaryLoader(scope, "a.jpg", [&](const rt::Bytes& file) {
    heard.push_back("bytes");
    EXPECT_EQ(rt::textOf(file), picture(7));
  });
  // Ending a scope silences its own handler only; the load goes on for the others.
  brief.end();
  EXPECT_FALSE(info->isLoaded());
  ASSERT_TRUE(settle([&] { return heard.size() == 3 && pictures.size() == 2; }));
  EXPECT_THAT(heard, testing::UnorderedElementsAre("one", "two", "bytes"));
  EXPECT_EQ(server.requests.size(), 1u);
  EXPECT_TRUE(info->isLoaded());
  EXPECT_EQ(info->getbytesLoaded(), static_cast<std::int64_t>(picture(7).size()));

  // From now on it is at hand: as a picture while somebody shows it, else as a file.
  EXPECT_EQ(Loader::getBitmapLoader(scope, "a.jpg", keep), nullptr);
  EXPECT_EQ(Loader::downloadFile(scope, "a.jpg", note("three")), nullptr);
  EXPECT_EQ(heard.back(), "three");
  ASSERT_EQ(pictures.size(), 3u);
  EXPECT_EQ(pictures[0]->width(), 7);
  EXPECT_THAT(pictures, Each(pictures[0]));
  // With the last reference gone the decoded picture goes too. The next request has to decode the
  // file again, which happens later and returns a loader, but needs no second fetch.
  pictures.clear();
  EXPECT_NE(Loader::getBitmapLoader(scope, "a.jpg", keep), nullptr);
  EXPECT_TRUE(pictures.empty());
  ASSERT_TRUE(settle([&] { return pictures.size() == 1; }));
  EXPECT_EQ(server.requests.size(), 1u);
}

TEST_F(LoaderTest, TheLastToAskIsServedFirst) {
  serve("/a", "x");
  for (const char* who : {"a", "b", "c"}) Loader::getBinaryLoader(scope, "a", bytes(who));
  ASSERT_TRUE(settle([&] { return heard.size() == 3; }));
  EXPECT_THAT(heard, ElementsAre("c: x", "b: x", "a: x"));
}

// The six odd names are answered and the six even ones fail after all their tries, so the limit is
// checked across successes, failures and retries.
TEST_F(LoaderTest, FiveFetchesRunAtOnce) {
  for (int i = 0; i < 12; ++i) {
    const std::string name = std::to_string(i);
    if (i % 2) serve("/" + name, name);  // the others fail
    Loader::getBinaryLoader(scope, name, bytes(name));
  }
  server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  EXPECT_EQ(runtime.http().underWay(), 5u);
  ASSERT_TRUE(settle([&] {
    EXPECT_LE(runtime.http().underWay(), 5u);
    return heard.size() == 6 && runtime.http().underWay() == 0;
  }));
  Loader::getBinaryLoader(scope, "1", bytes("1"));
  EXPECT_TRUE(settle([&] { return heard.size() == 7; })) << "each has given its place back";
}

TEST_F(LoaderTest, CopiesOnTheDeviceWaitForNoDownload) {
  // These five take all the places for fetches. The hundred copies must arrive all the same.
  for (int i = 0; i < 5; ++i) Loader::getBinaryLoader(scope, "never" + std::to_string(i), bytes("never"));
  for (int i = 0; i < 100; ++i) {
    const std::string name = "icon" + std::to_string(i);
    put("documents/" + name + "_ravelle", "x");
    Loader::getBinaryLoader(scope, name, bytes(name));
  }
  // A copy is not handed out within the call that asks for it, but in the next frame, and then all
  // hundred at once, since no pictures are decoded.
  EXPECT_EQ(heard.size(), 0u);
  clock.advance(1);
  runtime.frame();
  EXPECT_EQ(heard.size(), 100u);
}

// Each picture has 160,000 pixels and a turn goes on until 1,000,000 are reached, so it decodes
// seven: after six there are 960,000, which is still below. The 29 good pictures thus need five
// turns. The checks leave some room on both sides.
TEST_F(LoaderTest, ManyPicturesOnTheDeviceAreDecodedAFewAFrame) {
  constexpr int kAll = 30;
  const std::string large = rt::textOf(rt::PictureData::create(400, 400, 0xFFFFFFFF, 1)->encodeJpeg(90));
  std::vector<Ref<rt::PictureData>> pictures;
  server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  for (int i = 0; i < kAll; ++i) {
    const std::string name = "tile" + std::to_string(i);
    // The damaged copy sends its load to the network, where each try gets a 404. It has to end as
    // a failure and not hold up the others.
    put("documents/" + name + "_ravelle", i == 3 ? "damaged" : large);
    Loader::getBitmapLoader(scope, name, [&](const auto& picture) { pictures.push_back(picture); });
    Loader::onFailed(scope, name, note(name));
  }
  std::size_t before = 0, frames = 0;
  ASSERT_TRUE(settle([&] {
    EXPECT_LE(pictures.size() - before, 10u);
    frames += pictures.size() > before;
    before = pictures.size();
    return pictures.size() + heard.size() == kAll;
  }));
  EXPECT_GT(frames, 3u);
  EXPECT_THAT(heard, ElementsAre("tile3")) << "each load ends";
}

// The bound includes its own value: five bytes fail against 4 and pass with 5. The second call
// starts a fresh load, so the failure handler of the first does not hear of it.
TEST_F(LoaderTest, ADownloadHasTheBoundThatItIsGiven) {
  serve("/a", "12345");
  Loader::downloadFile(scope, "a", note("too long"), true, 4);
  Loader::onFailed(scope, "a", note("failed"));
  ASSERT_TRUE(settle([&] { return !heard.empty(); }));
  Loader::downloadFile(scope, "a", note("downloaded"), true, 5);
  ASSERT_TRUE(settle([&] { return heard.size() == 2; }));
  EXPECT_THAT(heard, ElementsAre("failed", "downloaded"));
}

TEST_F(LoaderTest, AFileThatCannotBeHadIsTriedSixTimes) {
  // Three ways to fail: the server refuses, the body ends before its announced length, or it is
  // complete but no picture.
  const std::pair<std::string, std::string> cases[] = {
      {"missing", "HTTP/1.1 404 Not Found\r\nContent-Length: 4\r\n\r\ngone"},
      {"cut", "HTTP/1.1 200 OK\r\nContent-Length: 50\r\n\r\nhello"},
      {"damaged", rt::WebServer::ok("no picture")}};
  std::vector<std::string> traced;
  // The trace goes into a local list and is put back after the loop. The loop uses EXPECT and no
  // ASSERT, since an early return would leave the trace writing to a list that is gone.
  const auto before = std::exchange(traceTo(), [&](const std::string& line) { traced.push_back(line); });
  for (const auto& [url, answer] : cases) {
    SCOPED_TRACE(url);
    server.answers["/" + url] = answer;
    server.requests.clear();
    traced.clear();
    heard.clear();
    Loader::getBitmapLoader(scope, url, [](const auto&) { ADD_FAILURE(); });
    Loader::onFailed(scope, url, note("failed"));
    EXPECT_TRUE(settle([&] { return !heard.empty(); }));
    // A few more frames, so that a seventh try or a second report would be noticed.
    frames(3);
    EXPECT_THAT(heard, ElementsAre("failed"));
    // One try and five repeats. Only the last failure is traced and told.
    EXPECT_EQ(server.requests.size(), 6u);
    EXPECT_THAT(traced, ElementsAre(testing::StartsWith("load file error: " + url + ", ")));
    EXPECT_FALSE(Loader::fileCheck(url)) << "only what is whole is kept";
  }
  traceTo() = before;
  // A failure is not remembered: the next request for the address starts with all its tries. The
  // list still holds "failed" from the last case, hence two entries.
  serve("/missing", "there now");
  Loader::getBinaryLoader(scope, "missing", bytes("later"));
  ASSERT_TRUE(settle([&] { return heard.size() == 2; }));
  EXPECT_EQ(heard.back(), "later: there now");
}

TEST_F(LoaderTest, ADamagedCopyIsFetchedAnew) {
  // A cut picture and a broken pack lie on the device while the server has good ones. The widths 7
  // and 9 show which picture was used. For b.jpg both are bad, so the load fails and no copy may
  // remain.
  put("documents/a.jpg_ravelle", picture(7).substr(0, 20));
  put("storage/a.pack_ravelle", "VPAK?");
  put("documents/b.jpg_ravelle", "nor has the server a good one");
  serve("/b.jpg", "damaged");
  serve("/a.jpg", picture(9));
  serve("/a.pack", pack("clip"));
  Ref<rt::PictureData> got;
  Ref<rt::Pack> gotPack;
  Loader::getBitmapLoader(scope, "a.jpg", [&](const auto& picture) { got = picture; });
  Loader::getAppDomainLoader(scope, "a.pack", [&](const auto& pack) { gotPack = pack; });
  Loader::getBitmapLoader(scope, "b.jpg", [](const auto&) { ADD_FAILURE(); });
  Loader::onFailed(scope, "b.jpg", note("failed"));
  ASSERT_TRUE(settle([&] { return got && gotPack && !heard.empty(); }));
  EXPECT_FALSE(Loader::fileCheck("b.jpg"));
  EXPECT_EQ(got->width(), 9);
  // The fetched file has replaced the damaged copy and not merely been handed out.
  EXPECT_EQ(read("a.jpg"), picture(9));
  EXPECT_EQ(read("a.pack"), pack("clip"));
}

TEST_F(LoaderTest, PacksStayAndAreSharedOnlyWhenAskedFor) {
  serve("/a.pack", pack("dancer"));
  std::vector<Ref<rt::Pack>> packs;
  const auto keep = [&](const Ref<rt::Pack>& pack) { packs.push_back(pack); };
  Loader::getAppDomainLoader(scope, "a.pack", keep);
  ASSERT_TRUE(settle([&] { return packs.size() == 1; }));
  EXPECT_TRUE(packs[0]->has("dancer"));
  EXPECT_FALSE(rt::Symbols::shared().has("dancer"));
  // The pack is at hand, so the handler runs within the call and null comes back. Only now, when
  // asked to, does the pack join the shared symbols.
  EXPECT_EQ(Loader::getAppDomainLoader(scope, "a.pack", keep, true), nullptr);
  EXPECT_THAT(packs, ElementsAre(packs[0], packs[0]));
  EXPECT_TRUE(rt::Symbols::shared().has("dancer"));

  serve("/b.pack", pack("singer"));
  // One load serves both requests with the same pack, and it is shared because one of the two
  // asked for that.
  Loader::getAppDomainLoader(scope, "b.pack", keep, true);
  Loader::getAppDomainLoader(scope, "b.pack", keep);
  ASSERT_TRUE(settle([&] { return packs.size() == 4; }));
  EXPECT_EQ(packs[2], packs[3]);
  EXPECT_TRUE(rt::Symbols::shared().has("singer"));
}

TEST_F(LoaderTest, ErasingTheOldFetchesANewCopy) {
  serve("/list", "new");
  // In the second round a load of the old copy has already begun when the download asks for a new
  // one. The download joins that load and must turn it to the network before the copy is opened.
  for (const bool beingRead : {false, true}) {
    SCOPED_TRACE(beingRead);
    cache.writeToStorage(scope, "list", rt::bytesOf("old"), {}, true);
    heard.clear();
    if (beingRead) Loader::getBinaryLoader(scope, "list", [](const auto&) {});
    // The handler reads the cache itself, so it also shows that the new copy is in place when a
    // download is reported.
    Loader::downloadFile(
        scope, "list", [&] { heard.push_back(read("list")); }, true);
    ASSERT_TRUE(settle([&] { return !heard.empty(); }));
    EXPECT_THAT(heard, ElementsAre("new"));
  }
}

TEST_F(LoaderTest, ADownloadThatCannotBeKeptHasFailed) {
  // A plain file in the place of the folder makes the write fail although the fetch succeeds.
  // Nobody asked for the content itself, so nothing was gained and the load counts as failed.
  put("documents", "a file where the folder should be");
  serve("/a", "x");
  Loader::downloadFile(scope, "a", note("downloaded"));
  Loader::onFailed(scope, "a", note("failed"));
  ASSERT_TRUE(settle([&] { return !heard.empty(); }));
  EXPECT_THAT(heard, ElementsAre("failed"));
}

TEST_F(LoaderTest, AHandlerMayAskForTheSameAgain) {
  serve("/a", "x");
  // The handler runs inside the load it belongs to. That load has already left the registry, so
  // the same address gets a new loader, and with the copy deleted it fetches a second time.
  Loader::getBinaryLoader(scope, "a", [this](const rt::Bytes&) {
    Loader::clearOneCache("a");
    Loader::getBinaryLoader(scope, "a", bytes("again"));
  });
  ASSERT_TRUE(settle([&] { return !heard.empty(); }));
  EXPECT_THAT(heard, ElementsAre("again: x"));
  EXPECT_EQ(server.requests.size(), 2u);
}

TEST_F(LoaderTest, ServersHearWhereTheGameIs) {
  Loader::setReferer("http://game/page");
  serve("/a", "x");
  Loader::getBinaryLoader(scope, "a", bytes("a"));
  ASSERT_TRUE(settle([&] { return !heard.empty(); }));
  EXPECT_THAT(server.requests, ElementsAre(testing::HasSubstr("Referer: http://game/page\r\n")));
}

TEST_F(LoaderTest, EmoticonsComeWithoutThoseThatCannotBeHad) {
  server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  // The list itself cannot be had here, so the handler must stay silent. Ending the scope
  // afterwards keeps this request out of the second part.
  Emoticons::load(scope, [] { FAIL() << "there is no list yet"; });
  ASSERT_TRUE(settle());
  scope.end();
  // Of the six, b.png is not on the server, a.png is no GIF and no symbol is called Frown, so [b],
  // [d] and [f] drop out.
  serve("/res/face/face.xml", R"(<face><icon iconStr="[a]" iconUrl="a.png" iconType="jpg"/>)"
                              R"(<icon iconStr="[b]" iconUrl="b.png" iconType="jpg"/>)"
                              R"(<icon iconStr="[c]" iconUrl="c.gif" iconType="gif"/>)"
                              R"(<icon iconStr="[d]" iconUrl="a.png" iconType="gif"/>)"
                              R"(<icon iconStr="[e]" iconUrl="Smile" iconType="movieClip"/>)"
                              R"(<icon iconStr="[f]" iconUrl="Frown" iconType="movieClip"/></face>)");
  serve("/a.png", picture(5));
  serve("/c.gif", rt::TestGif::file(1, 1, {{0, 0, 1, 1, "r", 50}, {0, 0, 1, 1, "g", 50}}));
  rt::Symbols::shared().add(rt::Pack::open(std::make_shared<const rt::Bytes>(rt::bytesOf(pack("Smile")))));
  bool loaded = false;
  Emoticons::load(scope, [&] { loaded = true; });
  ASSERT_TRUE(settle([&] { return loaded; }));
  std::string codes;
  for (const auto& icon : Emoticons::all()) codes += icon.code;
  EXPECT_EQ(codes, "[a][c][e]");
  // A code without its picture stays in the text as it was typed.
  EXPECT_EQ(Emoticons::markup("[a][b]", 18), "<img src='a.png' width='18' height='18'/>[b]");
  const auto moving = Emoticons::picture("c.gif");
  // Reads the pixel anew at each call, so the comparison shows whether the GIF has moved on to its
  // second frame.
  const auto now = [&] { return dynamic_cast<const rt::Picture&>(*moving).data()->at(0, 0); };
  const rt::Pixel before = now();
  pass(500);
  EXPECT_NE(now(), before);
}

}  // namespace
}  // namespace velora
