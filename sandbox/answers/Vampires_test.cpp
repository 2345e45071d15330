// When vampires come, what they pay, and how they grow.

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSGuestScoreUnion;
using cspkg::CSPkgBody;

// Checks vampire visits from the player's side: rate sets the rating, collect asks for the guest
// score that may bring a vampire, tapHeart gives it a heart, and club shows who has come. The
// tests compare the replies with the player's stored money and stamina, so a reply that promises
// something without booking it fails. A collect itself adds a star, which is why the tests start
// at 18 or 19 to reach the 20 that brings the first vampire. The clock is moved by hand to begin
// another day.
class Vampires : public AskingTest {
 protected:
  // No answer gives result 999 instead of a crash. An answer with an empty score list makes at(0)
  // throw, which ends the test.
  cspkg::CSScore collect() {
    const auto stars = answer(&CSPkgBody::guestScore, &CSGuestScoreUnion::CollectScoreReq, {.scenarioId = 1},
                              &CSGuestScoreUnion::CollectScoreRsp);
    return stars ? stars->scoreList.score.at(0) : cspkg::CSScore{.result = 999};
  }
  cspkg::CSVampireUpgradeRsp tapHeart(std::uint32_t vampire) {
    return answer(&CSPkgBody::guestScore, &CSGuestScoreUnion::VampireUpgradeReq, {.vampireId = vampire},
                  &CSGuestScoreUnion::VampireUpgradeRsp)
        .value_or(cspkg::CSVampireUpgradeRsp{.result = 999});
  }
  cspkg::CSClubRsp club() {
    return *answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
  }
  /// Far from the next level, which would bring money of its own.
  void rate(std::uint32_t rating) {
    // The stamina of 50 leaves enough for hearts, so calling this again also undoes a test's
    // stamina of 0.
    server.change([rating](World& world) {
      Player& player = world.player(10001);
      player.score = rating;
      player.stamina = 50;
      player.level = 20;
      player.exp = world.level(20).Experience;
    });
  }
  // In milliseconds, as clock.advance takes them.
  static constexpr std::int64_t kDay = 24 * 3600 * 1000;
};

// From 18, the first collect makes 19 and brings nobody, the second makes 20 and brings vampire 1.
// At 200 two more kinds are due, and they come one per collect.
TEST_F(Vampires, ComeOncePerKindAndDayWhenTheRatingIsReached) {
  rate(18);
  EXPECT_EQ(collect().vampireId, 0u);
  EXPECT_EQ(collect().vampireId, 1u) << "the twentieth star";
  EXPECT_EQ(collect().vampireId, 0u) << "has come today";
  rate(200);
  EXPECT_EQ(collect().vampireId, 6u) << "one with each star, the first kind first";
  EXPECT_EQ(collect().vampireId, 11u);
  EXPECT_EQ(collect().vampireId, 0u);
  clock.advance(kDay);
  rate(18);
  EXPECT_EQ(collect().vampireId, 0u);
  EXPECT_EQ(collect().vampireId, 1u);
  const auto own = club().vampireList.items;
  ASSERT_EQ(own.size(), 5u);
  EXPECT_EQ(own[0].id, 1u);
  EXPECT_EQ(own[2].id, 11u);
  // The list keeps five entries, and those without a vampire have id 0.
  EXPECT_EQ(own[3].id, 0u);
}

TEST_F(Vampires, PayForWhatAllGuestsWouldHaveDrunk) {
  constexpr std::uint32_t kJuice = 1;
  ASSERT_TRUE(answer(&CSPkgBody::wineMaking, &cspkg::CSWineMakingCmd::makeWineReq, {.wineId = {kJuice}},
                     &cspkg::CSWineMakingCmd::makeWineRsp));
  clock.advance(20'000);
  rate(19);
  const auto stock = [this] { return club().wineCabinet.wineList.at(0).wineOccopied; };
  const std::uint32_t before = stock(), money = player().money;
  ASSERT_GT(before, 0u);
  const auto score = collect();
  ASSERT_EQ(score.vampireId, 1u);
  std::uint32_t price = 0;
  double orders = 0;  // for this one of the two drinks
  server.change([&](World& world) {
    const auto& drinks = world.tables().wine;
    const auto weight = [&](std::uint32_t id) {
      return 1.0 * std::ranges::find(drinks, id, &cspkg::CSResWine::id)->consumeWeight;
    };
    price = drinks.at(0).sellPriceOfPerUnitWine;
    // Drink 2 has no stock but is unlocked, so its weight still takes its share of the flow.
    orders = world.tables().expansion.at(0).FlowOfPeoplePerMin * weight(1) / (weight(1) + weight(2));
  });
  constexpr int kMinutes = 5;
  // Portions are whole and a fraction may be carried over, hence the tolerance of one.
  EXPECT_NEAR(before - stock(), orders * kMinutes, 1);
  EXPECT_EQ(score.addMoneyByConsumeWine, (before - stock()) * price);
  EXPECT_EQ(player().money, money + score.addPaperMoney + score.addMoneyByConsumeWine);
}

TEST_F(Vampires, GrowWithOneHeartForEachVisit) {
  EXPECT_EQ(tapHeart(1).result, cspkg::CS_COLLECT_SCORE_NOT_EXIST);
  for (const std::uint32_t visit : {1u, 2u, 3u}) {
    rate(19);
    ASSERT_EQ(collect().vampireId, 1u);
    change([](Player& player) { player.stamina = 0; });
    EXPECT_EQ(tapHeart(1).result, cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP);
    // Brings the stamina back after the refusal above. The refused tap has not used up the heart.
    rate(20);
    const Player before = player();
    const auto heart = tapHeart(1);
    ASSERT_EQ(heart.result, cspkg::CS_COLLECT_SCORE_OK);
    EXPECT_EQ(heart.curVampireExp, visit);
    EXPECT_EQ(heart.vampireId, visit == 3 ? 2u : 1u);
    EXPECT_EQ(heart.materialList.material.size(), 1u);
    const Player after = player();
    // The third heart turns vampire 1 into 2 and pays 1000 on top of the money named in the reply.
    EXPECT_EQ(after.money - before.money, heart.addPaperMoney + (visit == 3 ? 1000 : 0));
    EXPECT_EQ(after.stamina, before.stamina - 1);

    // Asked again, after the answer was lost.
    const auto again = tapHeart(1);
    // A repeated request gets the same reply, and neither money nor stamina moves a second time.
    EXPECT_EQ(again.curVampireExp, heart.curVampireExp);
    EXPECT_EQ(again.vampireId, heart.vampireId);
    EXPECT_EQ(player().money, after.money);
    EXPECT_EQ(player().stamina, after.stamina);
    clock.advance(kDay);
  }
  rate(19);
  EXPECT_EQ(collect().vampireId, 2u) << "as it is now";
}

}  // namespace
}  // namespace velora::sandbox
