// The play-time limit: nothing in the game starts it, here the test does.

#include "features/playtime/AntiAddictSystem.h"

#include <gtest/gtest.h>

#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "features/playtime/IAntiAddictSys.h"
#include "tests/Playing.h"

namespace velora {
namespace {

constexpr int kHour = 3600;  // seconds

class PlayTimeTest : public testing::Test, protected Playing {
 protected:
  /// Enters the club of a player who has played for so long today, and starts the limit.
  void start(int secondsPlayed) {
    // A failed ASSERT leaves this helper, not the test that called it.
    ASSERT_TRUE(enterClub("10001"));
    InterfaceMgr::g_config->config.debugMode = true;
    InterfaceMgr::g_config->config.identityPage = "https://identity.example/";
    // Sent before start(), because the time played is taken from the server's answer once and
    // counted locally afterwards.
    InterfaceMgr::g_client->GMCall("limit " + std::to_string(secondsPlayed));
    settle();
    limit().start();
    ASSERT_TRUE(until([&] { return limit().bActive; }));
  }
  static AntiAddictSystem& limit() { return rt::the<AntiAddictSystem>(); }
  static std::uint32_t shareOfHundred() { return g_antiAddictSys->shareOf(100); }
};

// Begins at 10,790 seconds, which is still healthy. Ten ticks later the total is 10,800 seconds:
// the status turns tired and the half-hour remainder is 0, so the warning and the halved share
// come together.
TEST_F(PlayTimeTest, WarnsByTheHourAndTakesHalfOfTheIncomeFromTheThirdOn) {
  start(3 * kHour - 10);
  EXPECT_EQ(shareOfHundred(), 100u);
  EXPECT_FALSE(sees("您的收益将减半"));
  ASSERT_TRUE(until([&] { return sees("您的收益将减半"); }, 15));
  EXPECT_EQ(shareOfHundred(), 50u);
  EXPECT_TRUE(until([&] { return !sees("您的收益将减半"); }, 25)) << "it goes by itself";
}

// At 18,000 seconds the answer itself brings up the warning. The tap is meant for its button,
// which here opens the identity page instead of closing; a minute is three times TIRED_DELAY, so a
// closing timer would have shown.
TEST_F(PlayTimeTest, WhoPlaysFarTooLongIsWarnedForGood) {
  start(5 * kHour);
  ASSERT_TRUE(until([&] { return sees("不健康游戏时间"); }, 5));
  settle();
  EXPECT_EQ(shareOfHundred(), 0u);
  tapAt({400, 360});
  pass(60'000);
  EXPECT_TRUE(sees("不健康游戏时间"));
  EXPECT_EQ(native.calls.back().name, "openAddress");
}

TEST_F(PlayTimeTest, AdultsAreLeftAlone) {
  ASSERT_TRUE(enterClub("10001"));
  limit().start();
  ASSERT_TRUE(until([&] { return limit().bActive; }));
  pass(5000);
  // Stays 0 because onAnswer() returns for adults before it stores the time or starts counting.
  EXPECT_EQ(limit().getOnLineTime(), 0u);
}

}  // namespace
}  // namespace velora
