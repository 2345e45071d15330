// The club's music: its list, its order, and the player's choice to hear it.

#include "app/MusicLogic.h"

#include <fstream>

#include "app/AppTest.h"
#include "core/MobileLoaderManager.h"
#include "runtime/sound/TestSound.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

std::string list(const std::vector<std::string>& ids) {
  std::string xml = "<list>";
  for (const std::string& id : ids) {
    xml += "<music><resId>" + id + "</resId><title>Track " + id + "</title></music>";
  }
  return xml + "</list>";
}

TEST(MusicList, NeverLeadsOutOfItsFolder) {
  std::vector<std::string> found;
  for (const MusicDesc& track :
       readMusicList(list({"a", "../../a", "b/c", "", ".b", "http://a", "%2e%2e", "b-1"}))) {
    found.push_back(track.Url() + " " + track.ResDesc);
  }
  EXPECT_THAT(found, ElementsAre("music/a.mp3 Track a", "music/b-1.mp3 Track b-1"));
  // The last text breaks off inside an element, and the parser may keep what it had read by then;
  // hence at most one track, not none.
  for (const char* none : {"", "<list/>", "no list", "<list><music><resId>a"}) {
    EXPECT_LE(readMusicList(none).size(), 1u) << none;
  }
}

class MusicTest : public AppTest {
 protected:
  MusicTest() {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    // Code that looks for the music through InterfaceMgr finds this one; the destructor clears the
    // pointer before the member goes.
    InterfaceMgr::g_music_mobile = &music;
    MobileLoaderManager::setUrl(server.url("/"));
    server.other = [](const std::string&) { return "HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n"; };
  }
  ~MusicTest() override { InterfaceMgr::g_music_mobile = nullptr; }

  // Ids in `missing` stand in the list but get no file, so the server answers 404 for them. The
  // others get a minute of silence.
  void publish(const std::vector<std::string>& ids, const std::vector<std::string>& missing = {}) {
    server.answers[std::string("/") + MusicLogic::kList] = rt::WebServer::ok(list(ids));
    for (const std::string& id : ids) {
      if (std::find(missing.begin(), missing.end(), id) == missing.end()) {
        server.answers["/music/" + id + ".mp3"] = rt::WebServer::ok(rt::silentTrack(60'000));
      }
    }
  }
  // musicInit only starts the loading, so there is no current track until the list and a first
  // file have arrived.
  bool begin() {
    music.musicInit();
    EXPECT_EQ(music.getCurMusic(), nullptr);
    return settle([&] { return music.getCurMusic() != nullptr; });
  }
  std::string current() const { return music.getCurMusic() ? music.getCurMusic()->ResId : ""; }
  /// Lets what is under way arrive.
  void load() {
    settle([&] { return runtime.http().underWay() == 0; });
    // A finished download may still be on its way to the disk, and NextMusic passes over a track
    // whose file isn't there.
    runtime.files().finish();
    runtime.frame();
  }
  auto requests(const std::string& id) const {
    return std::count_if(server.requests.begin(), server.requests.end(), [&](const std::string& request) {
      return request.starts_with("GET /music/" + id + ".mp3");
    });
  }
  // Loads before the step so that the next track is ready, and after it because a new cycle may
  // have to fetch its first one.
  std::string next() {
    load();
    music.NextMusic();
    load();
    return current();
  }

  MusicLogic music;
};

TEST_F(MusicTest, PlaysEveryTrackOfACycle) {
  publish({"a", "b", "c"});
  ASSERT_TRUE(begin());
  EXPECT_TRUE(music.sounding());
  const std::string first = current();
  load();
  // The length of the silent track, so its end moves the music on without a call of NextMusic.
  clock.advance(60'000);  // to its end
  runtime.frame();
  const std::string second = current();
  EXPECT_TRUE(runtime.sound().playing());
  const std::string third = next();
  EXPECT_THAT((std::vector{first, second, third}), UnorderedElementsAre("a", "b", "c"));

  // Going back puts third and then second at the front of the queue, so the two steps forward
  // below meet them in the same order.
  music.PrevMusic();
  EXPECT_EQ(current(), second);
  music.PrevMusic();
  EXPECT_EQ(current(), first);
  // Nothing was played before the first track, so this call changes nothing.
  music.PrevMusic();
  EXPECT_EQ(current(), first);
  EXPECT_EQ(next(), second);
  EXPECT_EQ(next(), third);
  // The queue is empty by now. The new cycle clears played_, so PrevMusic has nowhere to go and
  // the sound must simply carry on.
  next();  // shuffled anew
  music.PrevMusic();
  EXPECT_TRUE(runtime.sound().playing());
}

TEST_F(MusicTest, NeverPlaysOneTrackTwiceInARow) {
  publish({"a", "b", "c"});
  ASSERT_TRUE(begin());
  // Three tracks make a cycle, so thirty steps cross the border between two shufflings many times,
  // where a repeat could happen.
  for (int i = 0; i < 30; ++i) {
    const std::string before = current();
    EXPECT_NE(next(), before) << i;
  }
}

TEST_F(MusicTest, PassesOverWhatCannotBeHad) {
  publish({"a", "b", "c", "d"}, {"a", "c"});
  // This one downloads well but can't be played, unlike a and c, which fail at the download. Only
  // b is left, so it may follow itself.
  server.answers["/music/d.mp3"] = rt::WebServer::ok("no music");
  ASSERT_TRUE(begin());
  for (int i = 0; i < 8; ++i) {
    EXPECT_EQ(current(), "b");
    next();
  }
  EXPECT_TRUE(runtime.sound().playing());
}

TEST_F(MusicTest, NothingToPlayIsNoEndlessSearch) {
  publish({"a", "b"}, {"a"});
  server.answers["/music/b.mp3"] = rt::WebServer::ok("no music");
  music.musicInit();
  // The missing file is asked for six times before its download counts as failed, and only then
  // does the search move past it.
  settle([&] { return requests("a") == 6 && requests("b") > 0; });
  for (int i = 0; i < 5; ++i) load();
  EXPECT_EQ(requests("a"), 6) << "one, and five more tries";
  // Two tracks in the list allow two failures in a row, so the damaged file is fetched at most
  // twice.
  EXPECT_LE(requests("b"), 2);
  EXPECT_EQ(music.getCurMusic(), nullptr);
  // Replaces the damaged answer for b. The list already read stays, and a step by hand starts the
  // search again.
  publish({"b"});
  EXPECT_EQ(next(), "b");
}

// The page holds no track, so its cached copy is dropped and the list stays empty; the second
// musicInit can therefore ask the server again.
TEST_F(MusicTest, AWebPageInPlaceOfTheListIsNotKept) {
  server.answers[std::string("/") + MusicLogic::kList] =
      rt::WebServer::ok("<html><body>Welcome!</body></html>");
  music.musicInit();
  load();
  publish({"a"});
  EXPECT_TRUE(begin());
}

TEST_F(MusicTest, TheBackgroundIsNoChoiceOfThePlayer) {
  publish({"a", "b"});
  ASSERT_TRUE(begin());
  clock.advance(700);
  const std::int64_t position = runtime.sound().position();
  Events events{EventDef::MOBILE_MUSIC_CHANGE};
  runtime.deactivated.send();
  EXPECT_FALSE(runtime.sound().playing());
  EXPECT_TRUE(config.config.musicOn);
  EXPECT_EQ(events.heard().size(), 1u);
  // Time spent in the back must not count towards the position in the track.
  clock.advance(5000);
  runtime.activated.send();
  EXPECT_TRUE(music.sounding());
  EXPECT_EQ(runtime.sound().position(), position);

  music.pauseCurrentMusic();
  EXPECT_FALSE(config.config.musicOn);
  EXPECT_FALSE(runtime.sound().playing());
  runtime.deactivated.send();
  runtime.activated.send();
  EXPECT_FALSE(runtime.sound().playing()) << "the choice stays";
  // A track that starts while the music is switched off has to be paused at once.
  next();
  EXPECT_FALSE(runtime.sound().playing());
  music.resumeMusic();
  EXPECT_TRUE(config.config.musicOn);
  EXPECT_TRUE(runtime.sound().playing());
}

}  // namespace
}  // namespace velora
