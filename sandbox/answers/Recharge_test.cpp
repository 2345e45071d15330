/*
 * Plays recharges and balance questions against the test server, reading most results from the
 * answers and the first-charge gift also from the player's state. Both helpers unwrap the answer
 * at once, so a missing one stops the test.
 */
#include "features/membership/charge.schema.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSChargeUnion;

class Recharge : public AskingTest {
 protected:
  auto charge(std::uint32_t gold, std::uint32_t channel = 1) {
    return answer(&cspkg::CSPkgBody::chargePkg, &CSChargeUnion::chargeReq,
                  {.PayChannel = channel, .gold = gold}, &CSChargeUnion::chargeRsp)
        .value();
  }
  int balance() {
    return answer(&cspkg::CSPkgBody::chargePkg, &CSChargeUnion::balanceReq, {}, &CSChargeUnion::balanceRsp)
        .value()
        .Zb;
  }
};

TEST_F(Recharge, EachLevelBuysTenGold) {
  EXPECT_EQ(balance(), 100);
  const auto bought = charge(10);
  EXPECT_EQ(bought.Result, 0);
  // The player starts with 20 gold, so ten more make 30.
  EXPECT_EQ(bought.Balance, 30u);
  EXPECT_EQ(bought.Gift, 0u);
  EXPECT_EQ(balance(), 0);
  server.change([](World& world) { world.player(10001).level = 3; });
  // Zb counts tenths of gold: level 3 allows 30, ten are bought, so 20 remain, told as 200.
  EXPECT_EQ(balance(), 200);
}

TEST_F(Recharge, RefusesWhatCannotBePaid) {
  struct Case {
    std::uint32_t gold, channel;
    int code;
  };
  // 100001 is also far above the allowance, yet gives code 3, so the range is judged first.
  for (const Case& each : {Case{11, 1, 1}, Case{10, 3, 2}, Case{0, 1, 3}, Case{100001, 1, 3}}) {
    const auto refused = charge(each.gold, each.channel);
    EXPECT_EQ(refused.Result, 2) << each.gold;
    EXPECT_EQ(refused.ErrCode, each.code) << each.gold;
    EXPECT_EQ(refused.Balance, 20u) << each.gold;
  }
  EXPECT_EQ(balance(), 100);
}

TEST_F(Recharge, TheFirstLargeChargeBringsItsGiftOnce) {
  // Level 80 allows 800 gold, room for all 699 charged below.
  server.change([](World& world) { world.player(10001).level = 80; });
  EXPECT_EQ(charge(299).Gift, 0u);
  EXPECT_EQ(charge(300).Gift, 1u);
  EXPECT_EQ(charge(100).Gift, 0u);
  server.change([](World& world) {
    const Player& player = world.player(10001);
    EXPECT_EQ(player.money, 1005000u);
    ASSERT_EQ(player.storage.items.size(), 1u);
    EXPECT_EQ(player.storage.items[0].id, 30019u);
  });
}

}  // namespace
}  // namespace velora::sandbox
