// The world that lasts: from start to start, and for all games on this machine together.

#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <fstream>

#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/gm.schema.h"
#include "club/GameMap.h"
#include "sandbox/SharedSandbox.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using sandbox::FileLock;
using sandbox::SharedSandbox;

// Lets several games use one world folder and checks that its servers outlive the game that
// started them, end when nobody needs them, and keep what has to last. Bare processes from
// otherGame() stand for further games and can be killed at will. A Playing game gets its addresses
// from a SharedSandbox through builtInServers. Whether the servers have gone is read from
// serving.lock, which can be taken alone only after they have let go of it; each SharedWorld test
// ends with that check. DamagedWorld works with a folder of its own.
bool inClub() {
  return InterfaceMgr::g_map && InterfaceMgr::g_map->gameRunning();
}

class SharedWorld : public testing::Test {
 protected:
  void TearDown() override { EXPECT_TRUE(serversEnd()); }

  /// A game that does nothing but be there, in a process of its own, until it is killed.
  pid_t otherGame() {
    int pipe[2];
    if (::pipe(pipe) != 0) return 0;
    const pid_t other = fork();
    if (other == 0) {
      const SharedSandbox joined(folder, VELORA_PROGRAM);
      if (write(pipe[1], "!", 1) == 1) pause();
      // Ends the child without running the exit handlers and static destructors it inherited from
      // the test program.
      _exit(0);
    }
    // With its own write end closed, the parent does not keep the pipe open itself. The read below
    // then holds it until the child has joined and sent its one byte.
    close(pipe[1]);
    char there = 0;
    EXPECT_EQ(read(pipe[0], &there, 1), 1);
    close(pipe[0]);
    return other;
  }
  void end(pid_t game) {
    // SIGKILL cannot be caught, so the process leaves no cleanup behind, just like a crash.
    // waitpid then collects it.
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
  }
  /// Whether the servers end within a few seconds.
  bool serversEnd() {
    FileLock serving(folder / "serving.lock");
    for (int i = 0; i < 1000; ++i) {
      if (serving.take(FileLock::Alone)) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
  }

  rt::TemporaryFolder temporary;
  const std::filesystem::path folder = temporary.path() / "velora" / "world";
};

TEST_F(SharedWorld, GoesOnWhenTheGameThatStartedItIsKilled) {
  const pid_t first = otherGame();
  {
    // Declared before `game` and so destroyed after it: the game never outlives its hold on the
    // servers.
    std::optional<SharedSandbox> shared;
    Playing game([&](Playing& playing) {
      playing.builtInServers = [&] { return shared.emplace(folder, VELORA_PROGRAM).servers(); };
    });
    game.signIn("10001");
    ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
    // The starter dies while the new character is still unsaved, so the tap on btn_submit has to
    // be served by what lives on.
    end(first);
    game.pass(2000);
    ASSERT_TRUE(game.tap("btn_submit"));
    ASSERT_TRUE(game.until([&] { return !game.sees("创建角色"); }));
    EXPECT_TRUE(inClub());
  }
  // The test opens world.db itself next, so the servers must have finished with it.
  EXPECT_TRUE(serversEnd());
  sandbox::World world(VELORA_APP "/sandbox", folder / "world.db");
  world.begin(0);
  EXPECT_EQ(world.player(10001).character.avatarId, 1u);
}

TEST_F(SharedWorld, StartsWhateverKilledServersHaveLeft) {
  std::filesystem::create_directories(folder);
  // An address left over from servers that no longer run. Joining must not believe it but replace
  // it.
  std::ofstream(folder / "address.json") << R"({"game": "http://127.0.0.1:1/"})";
  std::vector<pid_t> games;
  for (int i = 0; i < 3; ++i) games.push_back(otherGame());
  const SharedSandbox joined(folder, VELORA_PROGRAM);
  EXPECT_NE(joined.servers().game, "http://127.0.0.1:1/");
  for (const pid_t game : games) end(game);
  EXPECT_EQ(SharedSandbox(folder, VELORA_PROGRAM).servers().game, joined.servers().game);
  using std::filesystem::perms;
  const perms all = std::filesystem::status(folder / "address.json").permissions();
  EXPECT_EQ(all & (perms::group_all | perms::others_all), perms::none);
}

/// Players can have the game remember what it has signed in with.
TEST_F(SharedWorld, HasAPasswordOfItsOwnThatLasts) {
  // The temporary SharedSandbox is gone at the end of this statement, so the servers can end and
  // the second password can only come from the folder.
  const std::string password = SharedSandbox(folder, VELORA_PROGRAM).servers().password;
  EXPECT_NE(password, sandbox::LoginService::kPassword);
  EXPECT_TRUE(serversEnd());
  EXPECT_EQ(SharedSandbox(folder, VELORA_PROGRAM).servers().password, password);
}

TEST_F(SharedWorld, ObeysDevelopersWhereOneOfThemStartedIt) {
  for (const bool obeys : {false, true}) {
    {
      std::optional<SharedSandbox> shared;
      Playing game([&](Playing& playing) {
        playing.builtInServers = [&] { return shared.emplace(folder, VELORA_PROGRAM, obeys).servers(); };
      });
      game.signIn("10001");
      ASSERT_TRUE(game.until([&] { return game.sees("创建角色"); }));
      Scope scope;
      std::optional<ServerReply::End> end;
      ask(scope, &cspkg::CSPkgBody::gm, &cspkg::CSGMUnion::gmReq, {.cmd = "money 7"},
          &cspkg::CSGMUnion::gmRsp, [&](const cspkg::CSGMCmdRsp*, ServerReply::End how) { end = how; });
      ASSERT_TRUE(game.until([&] { return end.has_value(); }));
      EXPECT_EQ(*end == ServerReply::End::Answered, obeys);
    }
    // The setting belongs to servers from their start, so the next round needs new ones.
    ASSERT_TRUE(serversEnd());
  }
}

TEST_F(SharedWorld, SaysWhyItCannotStart) {
  // A folder in the place of the database file cannot be opened as one, which makes the start
  // fail.
  std::filesystem::create_directories(folder / "world.db");
  EXPECT_THROW(SharedSandbox(folder, VELORA_PROGRAM), std::runtime_error);
  EXPECT_GT(std::filesystem::file_size(folder / "trace"), 0u);
}

TEST(DamagedWorld, IsToldBeforeThePlayerSignsIn) {
  // Ten thousand bytes of x count as damaged and an empty file as lost. Either way the player is
  // told and can then play.
  for (const auto& [size, told] : {std::pair(10'000, "已损坏"), std::pair(0, "已丢失")}) {
    Playing game([size](Playing& playing) {
      playing.servers.reset();
      std::ofstream(playing.folder.path() / "world.db") << std::string(size, 'x');
      playing.startServers();
    });
    EXPECT_TRUE(game.until([&] { return game.sees(told); }));
    game.pass(1000);
    ASSERT_TRUE(game.tap("button_ok"));
    game.signIn("10001");
    EXPECT_TRUE(game.until(inClub));
  }
}

}  // namespace
}  // namespace velora
