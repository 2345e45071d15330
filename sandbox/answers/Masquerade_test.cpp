/*
 * Checks how many candies a day collecting stars can bring, by sending requests to a sandbox
 * server and reading its world directly. The helper refills the account before each star, adds up
 * the candies that the replies tell of, and expects the bag to have grown by as many. The calls in
 * the test build on one another: they share the world and the clock, so their order matters.
 */
#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "app/PartyRules.h"
#include "sandbox/AskingTest.h"
#include "sandbox/Candies.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;

class Masquerade : public AskingTest {
 protected:
  /// Collects so many stars as an account whose rating and stamina never run out, and counts the candies.
  std::uint32_t candiesFor(std::uint32_t uin, int stars, std::uint32_t size) {
    JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin));
    std::uint32_t told = 0;
    const auto held = [&] {
      std::uint32_t count = 0;
      server.change([&](World& world) { count = world.player(uin).inBag(PartyRules::kCandy); });
      return count;
    };
    // Only the difference is compared, because an account that gets candies has some in its bag
    // from the beginning.
    const std::uint32_t before = held();
    for (int i = 0; i < stars; ++i) {
      server.change([&](World& world) { world.player(uin).score = 600, world.player(uin).stamina = 100; });
      const auto stars = answer(&CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::CollectScoreReq,
                                {.scenarioId = 1, .type = size}, &cspkg::CSGuestScoreUnion::CollectScoreRsp);
      if (!stars) continue;
      for (const auto& material : stars->scoreList.score.at(0).materialList.material) {
        told += material.id == PartyRules::kCandy ? material.quantity : 0;
      }
    }
    EXPECT_EQ(held(), before + told);
    return told;
  }
};

TEST_F(Masquerade, StarsBringAHundredCandiesADayToWhoHasAUseForThem) {
  EXPECT_EQ(candiesFor(10001, 3, cspkg::CS_SCORE_LARGE), 0u);
  EXPECT_EQ(candiesFor(66666, 30, cspkg::CS_SCORE_SMALL), 3u);
  // The 3 candies from before count for the same day, so 100 - 3 = 97 are left, although 105 stars
  // are asked for.
  EXPECT_EQ(candiesFor(66666, 105, cspkg::CS_SCORE_LARGE), 97u);
  // A whole day passes, so the count starts anew and both large stars bring a candy again.
  clock.advance(24 * 60 * 60 * 1000);
  EXPECT_EQ(candiesFor(66666, 2, cspkg::CS_SCORE_LARGE), 2u);
}

}  // namespace
}  // namespace velora::sandbox
