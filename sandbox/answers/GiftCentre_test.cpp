/*
 * Plays a player through the gift centre's three kinds of gift and checks both the replies and
 * what the player ends up with. The fixture's helpers send one request each and unwrap the reply,
 * while the tests move the clock to reach another day and change the world directly where a
 * request would be a detour. Signing in again shows what the centre remembers, so many checks come
 * in pairs: fetch, then enter. The steps within a test build on each other and can't be reordered.
 */
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/building/scene.schema.h"
#include "features/membership/codes.schema.h"
#include "features/membership/newbie-gold.schema.h"
#include "features/messages/messages.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;

// In milliseconds, the unit of clock.advance.
constexpr std::int64_t kDay = 24 * 3600 * 1000;

class GiftCentre : public AskingTest {
 protected:
  // Refusals arrive in the same member of the union as successes, so value() works for both.
  auto portion(std::uint32_t day) {
    return answer(&CSPkgBody::dayFreeZBPkg, &cspkg::CSDayFreeZBUnion::dayFreeZBReq, {.type = day},
                  &cspkg::CSDayFreeZBUnion::dayFreeZBRsp)
        .value();
  }
  std::uint32_t fetch(std::uint32_t package) {
    return answer(&CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::fetchPhoneGiftReq, {.actId = package},
                  &cspkg::CSTmpActUnion::fetchPhoneGiftRsp)
        .value()
        .result;
  }
  auto enter() {
    return answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes).value();
  }
};

TEST_F(GiftCentre, HandsOutGoldOnSixDaysWithGaps) {
  EXPECT_EQ(enter().dayFreeZB.canGetZB, 0u);
  EXPECT_EQ(portion(2).result, cspkg::CS_DAY_FREE_ZB_ERROR_NOT_QUALIFIED);
  EXPECT_EQ(portion(1).addZB, 5u);
  EXPECT_EQ(portion(2).result, cspkg::CS_DAY_FREE_ZB_ERROR_HAS_GOTTEN);
  EXPECT_NE(enter().dayFreeZB.canGetZB, 0u);
  for (std::uint32_t day = 2; day <= 6; ++day) {
    // Waits two days, then three, up to six, which shows that a missed day costs no portion.
    clock.advance(day * kDay);
    EXPECT_EQ(enter().dayFreeZB.type, day);
    EXPECT_EQ(portion(day).addZB, 5 * day);
  }
  // The new day rules out HAS_GOTTEN, so the refusal of portion 7 comes from the limit of six.
  clock.advance(kDay);
  EXPECT_NE(enter().dayFreeZB.canGetZB, 0u);
  EXPECT_EQ(portion(7).result, cspkg::CS_DAY_FREE_ZB_ERROR_NOT_QUALIFIED);
  // The player had 20 and the portions add 5 + 10 + 15 + 20 + 25 + 30 = 105.
  server.change([](World& world) { EXPECT_EQ(world.player(10001).gold, 20u + 105); });
}

TEST_F(GiftCentre, SendsEachPackageOnce) {
  EXPECT_EQ(fetch(1), cspkg::CS_PHONE_GIFTPACKAGE_RESULT_OK);
  EXPECT_EQ(fetch(1), cspkg::CS_PHONE_GIFTPACKAGE_RESULT_GOTTEN);
  EXPECT_EQ(fetch(0), cspkg::CS_PHONE_GIFTPACKAGE_RESULT_INVALID_ACT_ID);
  // Below the limit of 256, so it is refused for having no row.
  EXPECT_EQ(fetch(200), cspkg::CS_PHONE_GIFTPACKAGE_RESULT_INVALID_ACT_ID);
  const auto fetched = answer(&CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::getPhoneGiftInfoReq, 0,
                              &cspkg::CSTmpActUnion::getPhoneGiftInfoRsp);
  ASSERT_TRUE(fetched);
  // Package 1 is the second bit from the top.
  EXPECT_EQ(fetched->phoneGift[0], 0x40u);

  const auto packages = enter().message.messageIn.giftPackageMsg.msgs;
  ASSERT_EQ(packages.size(), 2u) << "and the day's own one";
  const auto contents = answer(&CSPkgBody::message, &cspkg::CSMessageCmd::getGiftPackageReq,
                               packages[0].msgId, &cspkg::CSMessageCmd::getGiftPackageRsp);
  ASSERT_TRUE(contents);
  EXPECT_EQ(contents->items.size(), 2u);
  server.change([](World& world) {
    EXPECT_EQ(world.player(10001).money, 10000u);
    EXPECT_EQ(world.player(10001).inBag(10501), 2u);
  });
  // Opening the package used up its message, so one of the two is left.
  EXPECT_EQ(enter().message.messageIn.giftPackageMsg.msgs.size(), 1u);
}

TEST_F(GiftCentre, TheSceneBonusComesOnceADayAndNotInTheFirstScene) {
  // A refusal comes in getIncomeErrorRsp, another member than the one asked for here, so it shows
  // as an empty answer.
  const auto bonus = [this] {
    return answer(&CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::getIncomeReq, {.sceneId = 2},
                  &cspkg::CSChangeSceneUion::getIncomeRsp);
  };
  enter();
  EXPECT_FALSE(bonus());
  server.change([](World& world) { world.player(10001).scene = 2; });
  ASSERT_TRUE(bonus());
  // A bonus of zero is still a success, which is why asking twice in a row works here.
  EXPECT_EQ(bonus()->income, 0u) << "nothing has been sold yet";
  EXPECT_EQ(enter().hasGetSceneIncome, 0u) << "and that is not the day's bonus";
  // The first round stays an hour after the empty bonuses, the second moves on a whole day, when a
  // bonus is due again.
  for (const std::int64_t later : {kDay / 24, kDay}) {
    // Made before the clock moves, so that there is time for the drinks to sell.
    EXPECT_TRUE(answer(&CSPkgBody::wineMaking, &cspkg::CSWineMakingCmd::makeWineReq, {.wineId = {1}},
                       &cspkg::CSWineMakingCmd::makeWineRsp));
    clock.advance(later);
    const auto today = bonus();
    ASSERT_TRUE(today);
    EXPECT_GT(today->income, 0u);
    EXPECT_FALSE(bonus());
    EXPECT_EQ(enter().hasGetSceneIncome, 1u);
  }
}

}  // namespace
}  // namespace velora::sandbox
