/*
 * Takes one player through the life of a plan by sending the same requests a game would send and
 * moving the clock between them. The steps build on each other, since coins, returns and days
 * carry over from one to the next.
 */
#include "features/membership/PlanRules.h"
#include "features/membership/codes.schema.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSChargeUnion;
using cspkg::CSPkgBody;

class Plans : public AskingTest {
 protected:
  // In milliseconds, and in 64 bits because 400 days make 34,560,000,000 of them.
  static constexpr std::int64_t kDay = 24 * 60 * 60 * 1000;

  /// 0 for a purchase, or why not.
  std::uint32_t buy(std::uint32_t type) {
    const auto error = answer(&CSPkgBody::chargePkg, &CSChargeUnion::buyFinancialPlanReq,
                              {.type = type, .PayChannel = 1}, &CSChargeUnion::buyFinancialPlanErrorRsp);
    return error ? error->errorCode : 0;
  }
  std::uint32_t collect(std::uint32_t type) {
    const auto error = answer(&CSPkgBody::chargePkg, &CSChargeUnion::runFinancialPlanReq, {.type = type},
                              &CSChargeUnion::runFinancialPlanErrorRsp);
    return error ? error->error : 0;
  }
};

TEST_F(Plans, PayEveryFifteenDaysAndWhoComesLateLosesNone) {
  change([](Player& player) { player.level = 20, player.gold = 0; });  // has 20 Z币
  EXPECT_EQ(buy(0), 0u);
  EXPECT_EQ(buy(0), cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_BOUGHT_THE_TYPE);
  // Plan 0 cost 10 of the 20 coins. The refusal must leave the other 10, which pay for buying plan
  // 0 again at the end.
  EXPECT_EQ(buy(1), cspkg::CS_FINANCIAL_PLAN_ERROR_PAY_ERROR) << "10 are left";
  EXPECT_EQ(buy(4), cspkg::CS_FINANCIAL_PLAN_ERROR_INVALID_TYPE);
  EXPECT_EQ(collect(1), cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_NOT_BUY_ANY_TYPE_YET);
  const auto due = [this] {
    // Counting also collects: each call takes all that is due, so the next one counts only what
    // has come due since.
    int returns = 0;
    while (collect(0) == 0) ++returns;
    return returns;
  };
  clock.advance(15 * kDay - 60'000);
  EXPECT_EQ(due(), 0);
  clock.advance(60'000);
  EXPECT_EQ(due(), 1);
  // Now it is day 55, so the returns of days 30 and 45 are due.
  clock.advance(40 * kDay);
  EXPECT_EQ(due(), 2);
  clock.advance(5 * kDay);
  EXPECT_EQ(due(), 1) << "the third counts from when the second was due";
  clock.advance(400 * kDay);
  // The time would do for 26 returns, but 1 + 2 + 1 of the eight are already paid.
  EXPECT_EQ(due(), 4);
  EXPECT_EQ(collect(0), cspkg::CS_FINANCIAL_PLAN_ERROR_RETURN_FINISHED);
  EXPECT_EQ(player().gold, PlanRules::kReturns * kPlans[0].gold);

  EXPECT_EQ(buy(0), 0u) << "a finished one can be bought again";
  const auto plans = answer(&CSPkgBody::chargePkg, &CSChargeUnion::getFinancialPlanReq, {},
                            &CSChargeUnion::getFinancialPlanRsp);
  ASSERT_TRUE(plans);
  // Still one item, so the new purchase has replaced the finished plan.
  ASSERT_EQ(plans->info.items.size(), 1u);
  EXPECT_EQ(plans->info.items[0].returnCountLeft, PlanRules::kReturns);
}

}  // namespace
}  // namespace velora::sandbox
