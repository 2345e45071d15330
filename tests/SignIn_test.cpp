// The way from the icon to the club, as players go it, with all that can go wrong on it. Each ends in a
// screen from which the player can go on.

#include <gtest/gtest.h>

#include <fstream>

#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MusicLogic.h"
#include "club/GameMap.h"
#include "club/MapActor.h"
#include "features/login/SelectGenderUI.h"
#include "sandbox/WebServer.h"
#include "tests/Playing.h"
#include "ui/trelis/App.h"
#include "ui/trelis/WindowStack.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using sandbox::GameServer;

// The map pointer is tested first, so that until() can poll this while there is no map yet. A map
// that exists but is not running does not count as the club.
bool inClub() {
  return InterfaceMgr::g_map && InterfaceMgr::g_map->gameRunning();
}

// The first sign-in has to pass through the choice of a character, the second one goes straight to
// the club, because by then the world has an avatar for 10001.
TEST(SignIn, LeadsANewPlayerToTheirClub) {
  Playing game;
  game.signIn("10001");
  ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
  EXPECT_EQ(InterfaceMgr::g_user->userid, 10001u);
  EXPECT_EQ(InterfaceMgr::g_user->clubLevel, 1);
  // The button is tapped only when no tween is left running and two more seconds have gone by.
  ASSERT_TRUE(game.until([&] { return game.runtime->tweens().count() == 0; }));
  game.pass(2000);
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return !game.sees("创建角色"); }));
  EXPECT_TRUE(inClub());
  // The servers are started anew before the world is read, so avatarId 1 must have outlived the
  // run in which it was chosen.
  game.restartServers();
  game.servers->game.change(
      [&](sandbox::World& world) { EXPECT_EQ(world.player(10001).character.avatarId, 1u); });
  game.signIn("10001");
  ASSERT_TRUE(game.until(inClub));
  EXPECT_FALSE(game.sees("创建角色"));
}

TEST(SignIn, RemembersAccountAndPasswordAcrossRestarts) {
  Playing game;
  ASSERT_TRUE(game.until([&] { return game.control("btn_login"); }));
  game.pass(2000);
  // The box is ticked before signIn() sends the form, so that the choice holds for this very
  // login.
  ASSERT_TRUE(game.tap("chk_rem_pass"));
  game.signIn("10002", "open sesame");
  ASSERT_TRUE(game.until(inClub));
  game.restart();
  ASSERT_TRUE(game.until([&] { return game.control("btn_login"); }));
  game.pass(2000);
  EXPECT_TRUE(game.sees("10002"));
  // The input is emptied first. When 10002 is seen again after the tap on b0, it can only have
  // come from the list and not from what the restart had filled in.
  game.type("input_uinInput", "");
  ASSERT_TRUE(game.tap("button_menuDown"));
  ASSERT_TRUE(game.tap("b0"));
  EXPECT_TRUE(game.sees("10002"));
  EXPECT_FALSE(game.control("b0")) << "the list stays open";
  // No password has been typed since the restart, so what is sent here comes from what the game
  // kept.
  ASSERT_TRUE(game.tap("btn_login"));
  EXPECT_TRUE(game.until(inClub));
  // Subfolders are searched too, and each file is read whole and as bytes, so the password is
  // found wherever in a file it stands in plain text. The second, empty iterator marks the end of
  // the stream.
  for (const auto& file : std::filesystem::recursive_directory_iterator(game.folder.path())) {
    if (!file.is_regular_file()) continue;
    std::ifstream in(file.path(), std::ios::binary);
    const std::string bytes{std::istreambuf_iterator<char>(in), {}};
    EXPECT_EQ(bytes.find("open sesame"), std::string::npos) << file.path();
  }
}

// What is kept of a file server goes by that server's address. After the servers have been
// restarted, only the entry of the ones now running may be left.
TEST(SignIn, KeepsNothingOfServersThatAreGone) {
  Playing game;
  std::vector<std::string> kept;
  // kept is overwritten in each round, so the comparison after the loop is about the second run.
  // One entry in that round means that none from the first was left beside it.
  for (int run = 0; run < 2; ++run) {
    if (run > 0) game.restartServers();
    ASSERT_TRUE(game.enterClub("55555"));  // with a head that the file server has
    kept = game.runtime->files().list(rt::Place::Documents, "http_");
    EXPECT_EQ(kept.size(), 1u);
  }
  // An entry is the address without its scheme, which is put in front again to compare it with the
  // address of the heads.
  EXPECT_EQ("http://" + kept[0], game.servers->files.heads());
}

// An account and a part of the message that it has to bring up. The output operator lets gtest
// print that text for a failing case instead of the bytes of the struct.
struct Refusal {
  const char* account;
  const char* says;
  friend std::ostream& operator<<(std::ostream& out, const Refusal& each) { return out << each.says; }
};
class LoginRefusals : public testing::TestWithParam<Refusal> {};
// After the message the login button must come back by itself, and a second account must get in
// with the same running game, so nothing of the refused attempt may block the next one.
TEST_P(LoginRefusals, GiveTheInputsBack) {
  Playing game;
  // Switched on before the first sign-in, because the account alone decides how the login server
  // answers.
  game.servers->login.trySpecialAccounts();
  game.signIn(GetParam().account);
  ASSERT_TRUE(game.until([&] { return game.sees(GetParam().says); }, 120));
  ASSERT_TRUE(game.until([&] { return game.control("btn_login"); }));
  game.signIn("10003");
  EXPECT_TRUE(game.until(inClub));
}
// gtest takes only letters, digits and underscores in the name of a case, and no name twice. The
// texts are Chinese, "a b" has a space and two cases share one message, so the index is used:
// 90005 stands third and becomes Case2.
INSTANTIATE_TEST_SUITE_P(All, LoginRefusals,
                         testing::Values(Refusal{"90001", "密码不正确"}, Refusal{"90002", "冻结"},
                                         Refusal{"90005", "网络错误"}, Refusal{"90006", "操作失败"},
                                         Refusal{"90007", "操作失败"}, Refusal{"a b", "用户名错误"}),
                         [](const auto& each) { return "Case" + std::to_string(each.index); });

// A wrong setting shows itself only after the login, when the game server is to be reached. The
// message has to name the setting, and the inputs have to return after it.
TEST(SignIn, NamesAGameServerThatIsNoAddress) {
  // The settings are written by the function given to the constructor, so that they are on the
  // disk before the game starts and reads them.
  Playing game([](Playing& game) {
    const auto folder = rt::Folders::below(game.folder.path()).player;
    std::filesystem::create_directories(folder);
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // when the function returns.
    std::ofstream(folder / GameConfig::kFile) << R"({"gameServer": "game.example/data"})";
  });
  // With settings of the player's own the update step comes before the login, and it has to be
  // skipped to get there.
  ASSERT_TRUE(game.until([&] { return game.control("btn_skipupdate"); }));
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_skipupdate"));
  game.signIn("10001");
  EXPECT_TRUE(game.until([&] { return game.sees("“gameServer”不是网址"); }));
  EXPECT_TRUE(game.until([&] { return game.control("btn_login"); }, 120)) << "the inputs come back";
}

TEST(SignIn, TakesTheCodeOfAPicture) {
  Playing game;
  game.servers->login.trySpecialAccounts();
  game.signIn("90004");
  ASSERT_TRUE(game.until([&] { return game.sees("验证码"); }));
  game.pass(1000);
  // The code is fetched from the server only now that the dialog is up, so it belongs to the
  // picture that is being asked about.
  game.type("input_code", game.servers->login.pictureCode());
  ASSERT_TRUE(game.tap("btn_ok"));
  EXPECT_TRUE(game.until(inClub));
}

// A command that the game server handles badly, the manner in which it does so, and what the
// player then sees and taps. The name becomes part of the test's name, so it has to be unique and
// without spaces.
struct Trouble {
  const char* name;
  int cmd;
  GameServer::Manner manner;
  const char* says;
  const char* way;  // the button that leads on
  friend std::ostream& operator<<(std::ostream& out, const Trouble& each) { return out << each.says; }
};
class GameServerTroubles : public testing::TestWithParam<Trouble> {};
// The trouble is set for one command only, so that the rest of the way to the club works and the
// message can come from nothing else.
TEST_P(GameServerTroubles, LeaveAWayOn) {
  const Trouble& trouble = GetParam();
  Playing game;
  game.servers->game.behave(trouble.cmd, trouble.manner);
  game.signIn("10004");
  ASSERT_TRUE(game.until([&] { return game.sees(trouble.says); }, 120));
  // The server answers again before the button is tapped, so that the new attempt which the tap
  // sets off can succeed.
  game.servers->game.behave(trouble.cmd, GameServer::Manner::Answering);
  game.pass(1000);
  ASSERT_TRUE(game.tap(trouble.way));
  // After a ban the way on leads back to the login, so the account has to be entered once more. In
  // the other cases the button itself tries again.
  if (trouble.manner == GameServer::Manner::Banned) game.signIn("10004");
  EXPECT_TRUE(game.until(inClub, 120));
}
INSTANTIATE_TEST_SUITE_P(
    All, GameServerTroubles,
    testing::Values(
        Trouble{"TablesFail", cspkg::CS_CMD_RESOURCE, GameServer::Manner::Failing, "重试", "button_ok"},
        Trouble{"TablesSilent", cspkg::CS_CMD_RESOURCE, GameServer::Manner::Silent, "重试", "button_ok"},
        Trouble{"TablesRubbish", cspkg::CS_CMD_RESOURCE, GameServer::Manner::Rubbish, "重试", "button_ok"},
        Trouble{"ClubFails", cspkg::CS_CMD_CLUB, GameServer::Manner::Failing, "重试", "button_ok"},
        Trouble{"ClubSilent", cspkg::CS_CMD_CLUB, GameServer::Manner::Silent, "重试", "button_ok"},
        Trouble{"Banned", cspkg::CS_CMD_CLUB, GameServer::Manner::Banned, "封号", "button_ok"}),
    [](const auto& each) { return each.param.name; });

// A silent server must not need the player's help: no button is tapped between the first request
// for the tables and the club.
TEST(SignIn, AsksForTheTablesAgainUntilTheyCome) {
  Playing game;
  game.servers->game.behave(cspkg::CS_CMD_RESOURCE, GameServer::Manner::Silent);
  game.signIn("10005");
  // A count of 2 means that the first request was given up and repeated by the game itself.
  ASSERT_TRUE(game.until([&] { return game.servers->game.asked(cspkg::CS_CMD_RESOURCE) == 2; }));
  game.servers->game.behave(cspkg::CS_CMD_RESOURCE, GameServer::Manner::Answering);
  EXPECT_TRUE(game.until(inClub));
  // The repeated request for the tables must not lead to a second one for the club.
  EXPECT_EQ(game.servers->game.asked(cspkg::CS_CMD_CLUB), 1);
}

TEST(SignIn, PollsTheServerOnceAMinute) {
  Playing game;
  game.signIn("10006");
  ASSERT_TRUE(game.until(inClub));
  // Counts the requests that have reached the server, and counts them afresh at each call.
  const auto polls = [&] { return game.servers->game.asked(cspkg::CS_CMD_ON_TIMER_EVENT); };
  for (int i = 0; i < 3; ++i)
    game.pass(1500), game.settle();  // the first one crosses others, and is repeated
  const int before = polls();
  EXPECT_GE(before, 1);
  // Only the server's world is changed. The game can learn of the 77'000 in no other way than by
  // its next poll.
  game.servers->game.change([&](sandbox::World& world) { world.player(10006).money = 77'000; });
  // After 45 seconds no further poll may have come. The limit of 20 more takes the clock past the
  // full minute, by which time exactly one has to have been made.
  game.pass(45'000);
  EXPECT_EQ(polls(), before);
  EXPECT_TRUE(game.until([&] { return InterfaceMgr::g_user->clubMoney == 77'000; }, 20));
  EXPECT_EQ(polls(), before + 1);
}

// An answer that can't be read must not count as a character: the choice stays open, and a second
// submit finishes it.
TEST(Character, IsChosenUntilItExists) {
  Playing game;
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Rubbish);
  game.signIn("10008");
  ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
  game.pass(2000);
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return game.sees("再试一次"); }));
  game.pass(1000);
  ASSERT_TRUE(game.tap("button_ok"));
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Answering);
  game.pass(1000);
  // The dialog must still be there after the message is closed, before anything is submitted
  // again.
  ASSERT_TRUE(game.sees("创建角色"));
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return !game.sees("创建角色"); }));
  EXPECT_EQ(InterfaceMgr::dressup->avatarId(), 1u);
  EXPECT_TRUE(game.until([&] { return game.sees("10008"); })) << "nobody stands behind the counter";
}

// The selection changes while the request is under way. The look that was submitted has to win
// over the one selected when the answer arrives.
TEST(Character, HasTheLookThatWasSent) {
  Playing game;
  game.signIn("10009");
  ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
  game.pass(2000);
  // This refers to the window on top of the stack, so it may be used only while the dialog is
  // open.
  auto& dialog = *dynamic_cast<SelectGenderUI*>(trelis::App::windowStack().top());
  // Set before the tap, so that the answer is held back long enough for the selection to change in
  // between.
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Late);
  ASSERT_TRUE(game.tap("btn_submit"));
  dialog.actorList->setSelectedIndex(2);
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Answering);
  ASSERT_TRUE(game.until([&] { return !game.sees("创建角色"); }));
  EXPECT_EQ(InterfaceMgr::dressup->avatarId(), 1u);
}

// The server already has the character when the player submits once more with another look. The
// player has to be let in, with the look that the server has.
TEST(Character, MadeWithALostAnswerLeadsIntoTheClub) {
  Playing game;
  game.signIn("10010");
  ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
  game.pass(2000);
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Silent);
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return game.sees("再试一次"); }));
  game.pass(1000);
  ASSERT_TRUE(game.tap("button_ok"));
  game.servers->game.change([&](sandbox::World& world) {
    world.player(10010).character.avatarId = 1;  // it was made all the same
  });
  game.servers->game.behave(cspkg::CS_CMD_CHARACTER, GameServer::Manner::Answering);
  game.pass(1000);
  // The second attempt asks for another look, so that the 1 at the end can come only from the
  // server's record.
  dynamic_cast<SelectGenderUI&>(*trelis::App::windowStack().top()).actorList->setSelectedIndex(2);
  ASSERT_TRUE(game.tap("btn_submit"));
  ASSERT_TRUE(game.until([&] { return !game.sees("创建角色"); }));
  EXPECT_TRUE(inClub());
  EXPECT_EQ(InterfaceMgr::dressup->avatarId(), 1u);
}

/// As if the settings named the servers. The game's own ones are never asked for a newer version.
void playOnOthers(Playing& game, const std::string& files = {}) {
  // The function is kept in the game and called later, so it holds its own copy of files, while
  // the game is referred to. It asks for the servers at each call and so also gives the right
  // addresses after they have been restarted. With files left empty, the sandbox's own file server
  // stays.
  game.builtInServers = [&game, files] {
    Servers servers = game.servers->servers();
    servers.builtIn = false;
    if (!files.empty()) servers.files = files;
    return servers;
  };
}

TEST(Update, IsNotLookedForOnTheGamesOwnServers) {
  // The newer version is there before the game starts, so a look for updates would find it and
  // hold up the login.
  Playing game([](Playing& playing) { playing.servers->files.publish("13.0.1", "a package"); });
  const std::int64_t start = game.clock.now();
  ASSERT_TRUE(game.until([&] { return game.control("btn_login"); }));
  EXPECT_LT(game.clock.now() - start, 2000);
}

// The same version is offered twice, first as a package that doesn't arrive whole and then as a
// good one. Only the second may be handed on to the platform.
TEST(Update, InstallsAWholePackageOnly) {
  Playing game([](Playing& playing) {
    playing.servers->files.publish("13.0.1", "a package", true);
    playOnOthers(playing);
  });
  ASSERT_TRUE(game.until([&] { return game.control("btn_doUpdate"); }));
  game.pass(1000);
  EXPECT_FALSE(game.control("btn_skipupdate"));  // a newer first number has to be installed
  ASSERT_TRUE(game.tap("btn_doUpdate"));
  ASSERT_TRUE(game.until([&] { return game.sees("不完整"); }));
  // No call at all may have gone to the platform by now, as the package was found incomplete.
  EXPECT_TRUE(game.native.calls.empty());
  game.servers->files.publish("13.0.1", "a package");
  // playOnOthers() holds beyond the restart, so the game looks for the update again and finds the
  // whole package.
  game.restart();
  ASSERT_TRUE(game.until([&] { return game.control("btn_doUpdate"); }));
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_doUpdate"));
  ASSERT_TRUE(game.until([&] { return !game.native.calls.empty(); }));
  EXPECT_EQ(game.native.calls.front().name, "installPackage");
}

TEST(Update, GoesOnWithoutAnAnswer) {
  sandbox::WebServer slow;  // its answer takes minutes, though it never falls silent
  // A byte goes out every millisecond and the end is never announced, so a limit on the silence
  // between two bytes doesn't strike. Only a limit on the whole request gets the game past this
  // server.
  slow.server.Get(".*", [](const httplib::Request&, httplib::Response& response) {
    response.set_content_provider("text/plain", [](std::size_t, httplib::DataSink& to) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      return to.write("x", 1);
    });
  });
  slow.start();
  // The first round uses the sandbox's file server, the second the slow one. That one is declared
  // outside the loop and so outlives each game that talks to it.
  for (const std::string& files : {std::string(), slow.address() + "/"}) {
    Playing game([&](Playing& playing) {
      playing.servers->files.publish("", "");
      playOnOthers(playing, files);
    });
    ASSERT_TRUE(game.until([&] { return game.control("btn_skipupdate"); }));
    game.pass(1000);
    ASSERT_TRUE(game.tap("btn_skipupdate"));
    EXPECT_TRUE(game.until([&] { return game.control("btn_login"); }));
  }
}

// Leaving the app silences the music only until it is active again. A pause made by the player
// also holds after a restart.
TEST(Music, PlaysInTheClubUntilThePlayerPausesIt) {
  Playing game;
  game.signIn("10007");
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_music_mobile->sounding(); }, 120));
  const std::string first = InterfaceMgr::g_music_mobile->getCurMusic()->ResId;
  game.runtime->deactivated.send();
  EXPECT_FALSE(InterfaceMgr::g_music_mobile->sounding());
  game.runtime->activated.send();
  EXPECT_TRUE(InterfaceMgr::g_music_mobile->sounding());
  InterfaceMgr::g_music_mobile->NextMusic();
  // For a while after NextMusic() there may be no current piece, hence the test for null. The
  // change counts only when another piece is also sounding.
  ASSERT_TRUE(game.until([&] {
    const auto* now = InterfaceMgr::g_music_mobile->getCurMusic();
    return now && now->ResId != first && InterfaceMgr::g_music_mobile->sounding();
  }));
  InterfaceMgr::g_music_mobile->pauseCurrentMusic();
  game.pass(2000);
  game.restart();
  game.signIn("10007");
  // The piece has to be there first, as before that nothing sounds anyway and the check below
  // would prove nothing.
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_music_mobile->getCurMusic() != nullptr; }, 120));
  EXPECT_FALSE(InterfaceMgr::g_music_mobile->sounding());
}

}  // namespace
}  // namespace velora
