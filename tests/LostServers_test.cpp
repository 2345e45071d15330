// A game whose servers are gone says so, and finds them again.

#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "shell/ItemDeals.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

struct LostServers : testing::Test, protected Playing {
  /// What follows after the game has told what is wrong.
  void signInAgain(const std::string& account) {
    pass(1000);
    ASSERT_TRUE(tap("button_ok"));
    // The old game goes before the runtime is renewed, and the new one is built on the renewed
    // runtime. It takes its servers from builtInServers, so a test that replaced this has to put
    // it back first.
    game.reset();
    ASSERT_TRUE(runtime->renew());
    game = std::make_unique<VantorMobile>(builtInServers);
    signIn(account);
    EXPECT_TRUE(until([] { return InterfaceMgr::g_map->gameRunning(); }));
  }
};

TEST_F(LostServers, AreMissedWithinAMinute) {
  ASSERT_TRUE(enterClub("10001"));
  // Counts at the server how often the game has asked for a sign of life. It reads servers anew at
  // each call.
  const auto signs = [this] { return servers->game.asked(cspkg::CS_CMD_SYNCHRONIZE_SP); };
  const int before = signs();
  pass(100'000);
  EXPECT_EQ(signs(), before) << "only a question without an answer calls for one";
  startServers();  // elsewhere
  // After 20 seconds it is too early to tell; the 40 allowed below make up the minute.
  pass(20'000);
  EXPECT_FALSE(sees("断开"));
  ASSERT_TRUE(until([this] { return sees("与服务器的连接已断开"); }, 40));
  signInAgain("10001");
  pass(100'000);
  EXPECT_FALSE(sees("断开"));
}

TEST_F(LostServers, TellThatTheAccountIsInUseElsewhere) {
  ASSERT_TRUE(enterClub("10001"));
  // A second sign-in to the same account behind the game's back makes the game's own one out of
  // date.
  servers->accounts.signIn(10001);
  ASSERT_TRUE(until([this] { return sees("请重新登录"); }, 60)) << "by the next minute's question";
  signInAgain("10001");
  servers->accounts.signIn(10001);
  Scope scope;
  sendBuyItemsVec(scope, {{10501, 1}}, BuyWith::Gold);
  // The limit of 1 is far below the minute between regular questions, so the news must come with
  // the answer to the purchase.
  EXPECT_TRUE(until([this] { return sees("请重新登录"); }, 1)) << "or by what the player does before";
}

TEST_F(LostServers, AreLookedForAgainWhenTheyDidNotStart) {
  // Keeps the working starter and puts one in its place that throws, as if no server could be
  // started.
  const auto found = std::exchange(builtInServers, []() -> Servers { throw std::runtime_error("no room"); });
  restart();
  ASSERT_TRUE(until([this] { return sees("无法启动"); }));
  EXPECT_TRUE(sees((folder.path() / "player").string()));
  // Needed before signInAgain(), which builds the new game from this very variable.
  builtInServers = found;
  signInAgain("10001");
}

/// While the device sleeps, nobody is asked and nobody can answer.
TEST_F(LostServers, AreNotMissedAfterSleep) {
  ASSERT_TRUE(enterClub("10001"));
  sleep(8 * 3600'000);
  // Eight hours passed for the clock while asleep. A minute awake gives the regular question time
  // to go out and be answered.
  pass(60'000);
  EXPECT_FALSE(sees("请重新登录"));
}

}  // namespace
}  // namespace velora
