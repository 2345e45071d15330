// The settings across starts, and what the network checker and the channel table make of their surroundings.

#include "app/GameConfig.h"

#include <fstream>

#include "app/AppTest.h"
#include "app/Channel.h"
#include "app/GDef.h"
#include "app/NetworkChecker.h"
#include "app/Platform.h"
#include "runtime/files/FullDisk.h"

namespace velora {
namespace {

using testing::HasSubstr;

// Lets a test lay down the raw text of a settings file, so that the next GameConfig built here
// starts from it.
class GameConfigTest : public AppTest {
 protected:
  // The folder has to be made first, as an ofstream creates none. The stream is a temporary,
  // closed at the end of its statement, so the text is in the file when this returns. What stood
  // there before is replaced.
  void put(rt::Place place, const std::string& text) {
    const auto path = runtime.files().path(place, GameConfig::kFile);
    std::filesystem::create_directories(path.parent_path());
    std::ofstream(path) << text;
  }
};

// Each GameConfig() stands for a new start that reads the file. Half a second after the first
// change the file still gives the defaults; a second later both changes are in it.
TEST_F(GameConfigTest, SettingsLastAcrossStarts) {
  config.config.musicOn = false;
  config.syncSetting();
  clock.advance(500);
  runtime.frame();
  config.config.loginServer = "https://login.example";
  config.syncSetting();
  EXPECT_EQ(GameConfig().config, ConfigDataFile()) << "not yet";
  clock.advance(1000);
  runtime.frame();
  EXPECT_EQ(GameConfig().config, config.config);
  // Rules out that the two were equal just because both were still at their defaults.
  EXPECT_NE(config.config, ConfigDataFile());
  // musicOn is false by now, so both rounds bring a real change. The last one leaves false in the
  // file, which makes the true set below a change as well.
  for (const bool on : {true, false}) {
    config.config.musicOn = on;
    config.syncSetting();
    pass(2000);
    EXPECT_EQ(GameConfig().config.musicOn, on);
  }
  {
    // No time passes and no frame runs while this one lives, so its end has to bring the change
    // into the file.
    GameConfig last;
    last.config.musicOn = true;
    last.syncSetting();
  }
  EXPECT_TRUE(GameConfig().config.musicOn) << "the game ended right after the change";
}

// The first round turns musicOn to false on a full disk, and the next change carries it into the
// file along with animationOn. The second round turns musicOn back to true with no change after
// it, so only the end of the settings can still write it.
TEST_F(GameConfigTest, WhatCouldNotBeWrittenIsWrittenLater) {
  put(rt::Place::Player, R"({"animationOn": false, "musicOn": true})");
  for (const bool anotherFollows : {true, false}) {
    ConfigDataFile chosen;
    {
      GameConfig settings;
      {
        const rt::FullDisk full;
        settings.config.musicOn = !settings.config.musicOn;
        settings.syncSetting();
        pass(2000);
        // Has the write fail while the disk is still full. One that was still waiting after this
        // block could succeed and prove nothing.
        runtime.files().finish();
      }
      pass(100);
      EXPECT_NE(GameConfig().config, settings.config) << "the disk was full";
      if (anotherFollows) {
        settings.config.animationOn = true;
        settings.syncSetting();
        pass(2000);
        EXPECT_EQ(GameConfig().config, settings.config);
      }
      chosen = settings.config;
    }
    runtime.files().finish();
    EXPECT_EQ(GameConfig().config, chosen) << "at the game's end at the latest";
  }
}

// A value of the wrong kind costs only itself: musicOn falls back to its default, while
// animationOn from the same text is taken and the unknown colour does no harm.
TEST_F(GameConfigTest, WhatCannotBeReadIsLeftToItsDefault) {
  put(rt::Place::Player, R"({"musicOn": "no", "animationOn": true, "colour": "red"})");
  EXPECT_EQ(GameConfig().config, (ConfigDataFile{.animationOn = true}));
  EXPECT_EQ(GameConfig().damagedFile(), "");
  put(rt::Place::Application, R"({"debugMode": true})");
  EXPECT_TRUE(GameConfig().config.debugMode) << "the shipped file comes first";
}

// Names are compared with their case, so gameserver is as unknown as rooms. Both must survive a
// write that changes musicOn.
TEST_F(GameConfigTest, WhatTheGameDoesNotKnowStaysInTheFile) {
  put(rt::Place::Player, R"({"gameserver": "http://game.example/data", "musicOn": true, "rooms": [1, 2]})");
  {
    GameConfig settings;
    settings.config.musicOn = false;
    settings.syncSetting();
  }
  runtime.files().finish();
  const std::string text = rt::textOf(*runtime.files().read(rt::Place::Player, GameConfig::kFile));
  const auto file = nlohmann::json::parse(text);
  EXPECT_EQ(file["gameserver"], "http://game.example/data");
  EXPECT_EQ(file["rooms"], nlohmann::json({1, 2}));
  EXPECT_EQ(file["musicOn"], false);
}

// The settings are read before the file is laid down, so they know nothing of its text. A write
// must therefore put its change into what the file holds now and not replace it with what was read
// at the start.
TEST_F(GameConfigTest, WhatIsWrittenIntoTheFileMeanwhileStays) {
  GameConfig settings;
  const std::string named = R"({"gameServer": "http://game.example/data", "animationOn": true})";
  for (const std::string& text : {named, named.substr(0, 20)}) {  // half written, too
    put(rt::Place::Player, text);
    settings.config.musicOn = !settings.config.musicOn;
    settings.syncSetting();
    pass(2000);
    runtime.files().finish();
    const std::string kept = rt::textOf(*runtime.files().read(rt::Place::Player, GameConfig::kFile));
    // The first 20 characters end inside the address, right after http. No change can be put into
    // such a text, so it has to stay as it is, character for character.
    if (text != named) {
      EXPECT_EQ(kept, text);
      continue;
    }
    EXPECT_THAT(kept, HasSubstr(R"("gameServer": "http://game.example/data")"));
    EXPECT_THAT(kept, HasSubstr(R"("animationOn": true)"));
    EXPECT_THAT(kept, HasSubstr(R"("musicOn": false)"));
  }
}

// Naming no server at all is fine, and so is naming the game server along with others. Only
// another server without the game server is reported.
TEST_F(GameConfigTest, OtherServersNeedAGameServer) {
  EXPECT_FALSE(config.lacksGameServer());
  config.config.chatServer = "chat.example:6670";
  EXPECT_TRUE(config.lacksGameServer());
  config.config.gameServer = "http://game.example/data";
  EXPECT_FALSE(config.lacksGameServer());
}

// The first text breaks off within false. The second is well-formed, but a list as loginServer
// spoils the whole file, unlike the wrong musicOn above. In both cases even the readable
// gameServer is not taken, and a later syncSetting() leaves the text alone.
TEST_F(GameConfigTest, ADamagedFileIsLeftAsItIs) {
  for (const std::string text :
       {R"({"gameServer": "http://game.example/data", "musicOn": fal)",
        R"({"gameServer": "http://game.example/data", "loginServer": ["https://a", "https://b"]})"}) {
    put(rt::Place::Player, text);
    GameConfig damaged;
    EXPECT_EQ(damaged.config, ConfigDataFile());
    EXPECT_EQ(damaged.damagedFile(), runtime.files().path(rt::Place::Player, GameConfig::kFile).string());
    damaged.syncSetting();
    pass(2000);
    runtime.files().finish();
    EXPECT_EQ(rt::textOf(*runtime.files().read(rt::Place::Player, GameConfig::kFile)), text);
  }
}

// A party server alone yields nothing; the game server decides. Login addresses are split at
// spaces, where two in a row make no empty entry, and an address without a port gets port 0.
TEST_F(GameConfigTest, NamesItsServersOrNone) {
  config.config.partyServer = "party.example:443";
  EXPECT_FALSE(config.servers());
  config.config.gameServer = "http://game.example/data";
  config.config.chatServer = "chat.example";
  config.config.loginServer = "https://one.example  https://two.example";
  const Servers servers = *config.servers();
  EXPECT_THAT(servers.login, testing::ElementsAre("https://one.example", "https://two.example"));
  EXPECT_EQ(servers.party.host, "party.example");
  EXPECT_EQ(servers.party.port, 443);
  EXPECT_EQ(servers.chat.host, "chat.example");
  EXPECT_EQ(servers.chat.port, 0);
  EXPECT_FALSE(servers.builtIn);
}

TEST(AppConstants, NameChannelVersionAndPlatform) {
  Channel channel;
  EXPECT_EQ(channel.getCurChannel(), 0);
  const std::pair<int, int> codes[] = {{0, 2001},
                                       {10, 2063},
                                       {22, 2007},
                                       {23, 2022},
                                       {24, 2101},
                                       {38, 2115},
                                       {Channel::CHANNEL_PHONE_OWNER, 2200},
                                       {41, 2202},
                                       {42, 0},
                                       {-1, 0}};
  // getChannel() also makes its code the current one. An index without a code does so too: after
  // 41 has set 2202, 42 sets 0.
  for (const auto& [index, code] : codes) {
    EXPECT_EQ(channel.getChannel(index), code) << index;
    EXPECT_EQ(channel.getCurChannel(), code) << index;
  }
  EXPECT_EQ(GDef::versionLabel("12.0.116"), "Niteko1.012Demo0_Build116");
  for (int tier = 0; tier <= 8; ++tier) EXPECT_FALSE(Platform::checkPlatformVIP(tier)) << tier;
  EXPECT_TRUE(Platform::checkPlatformVIP(GDef::VIP_KXVIP, "zplus"));
}

// The connection drops three times: before any request, after an answered one and during an open
// one. Only the third may bring up a box.
TEST(NetworkCheckerTest, OffersToSendOnlyWhatIsUnanswered) {
  rt::TemporaryFolder folder;
  rt::ManualClock clock;
  rt::RecordingNative native;
  // lo stays active throughout, yet hasWifi() turns false with eth0, so the loopback does not
  // count as a connection.
  std::vector<rt::NetworkInterface> interfaces{{"lo", true}, {"eth0", true}};
  rt::Runtime game{{.clock = clock,
                    .seed = 1,
                    .folders = rt::Folders::below(folder.path()),
                    .native = native,
                    .networkInterfaces = [&] { return interfaces; }}};
  RecordingBoxes boxes;
  InterfaceMgr::g_boxes = &boxes;
  NetClient& client = NetClient::instance();
  NetworkChecker checker;
  EXPECT_TRUE(checker.hasWifi());
  // The list is looked at again only once kInterval has passed and a frame has run, so both belong
  // to every change.
  const auto change = [&](bool up) {
    interfaces[1].active = up;
    clock.advance(rt::NetworkState::kInterval);
    game.frame();
  };
  change(false);
  EXPECT_FALSE(checker.hasWifi());
  EXPECT_EQ(boxes.shown.size(), 0u) << "nothing was asked yet";
  change(true);
  EXPECT_TRUE(checker.hasWifi());

  rt::WebServer server;
  server.answers["/data"] = rt::WebServer::ok("x");
  Scope scope;
  int answers = 0;
  client.setServerIP(server.url("/data"));
  const auto ask = [&] { client.request(scope, {1}, [&](const NetClient::Answer&) { ++answers; }); };
  ask();
  // Server and client share this thread, so each round has to move both. The limit turns an answer
  // that never comes into a failed check and not an endless loop.
  for (int i = 0; i < 3000 && answers == 0; ++i) {
    server.step();
    game.http().wait(1);
    game.http().poll();
  }
  ASSERT_EQ(answers, 1);
  change(false);
  EXPECT_EQ(boxes.shown.size(), 0u) << "the last one is answered";
  change(true);
  // The server is not stepped again, so this request is still open when the connection drops.
  ask();
  change(false);
  ASSERT_EQ(boxes.shown.size(), 1u);
  boxes.shown[0].no();
  EXPECT_TRUE(game.quitting());
  // boxes ends with this test, and the global pointer must not outlive it.
  InterfaceMgr::g_boxes = nullptr;
}

}  // namespace
}  // namespace velora
