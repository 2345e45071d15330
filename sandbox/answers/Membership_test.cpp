/*
 * Drives the server with requests and a movable clock and checks what a membership brings: its
 * price, length and growth, the messages about its end, and what it opens in the shop, the
 * building, scoring, the rooms, the daily draw and the gifts. The fixture's helpers send requests
 * through answer, while change and server.change set or read the state directly. A test sets purse
 * and level, asks, moves the clock with pass and asks again, so the order of its lines is part of
 * the check. DrawTest builds on the same helpers and adds the request for the daily gift.
 */
#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "features/building/codes.schema.h"
#include "features/building/expansion.schema.h"
#include "features/membership/MemberRules.h"
#include "features/membership/codes.schema.h"
#include "features/membership/daily.schema.h"
#include "features/membership/gifts.schema.h"
#include "features/messages/codes.schema.h"
#include "features/rooms/codes.schema.h"
#include "features/rooms/private-rooms.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "features/shop/using.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/Members.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;

// The kinds that buy accepts; standing shows the month as kind 1 and the year as kind 2. Kind 3 is
// what a voucher gives, and buy is refused for it.
constexpr std::uint32_t kMonth = MemberRules::Month, kYear = MemberRules::Year;
constexpr std::uint32_t kVoucher = 12041;

// The helpers call each other: standing and news both read a fresh club answer from enter, so what
// they report is the state at the clock's present time.
class MembershipTest : public AskingTest {
 protected:
  auto enter() {
    return answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes).value();
  }
  // A refused purchase comes back as a response too, with its reason in result, so value() can be
  // taken in either case.
  cspkg::CSVIPRightsOpenRsp buy(std::uint32_t kind, std::uint32_t count) {
    return answer(&CSPkgBody::vipRights, &cspkg::CSVIPRightsUnion::openReq, {.type = kind, .count = count},
                  &cspkg::CSVIPRightsUnion::openRsp)
        .value();
  }
  std::uint32_t use(std::uint32_t item) {
    return answer(&CSPkgBody::useItem, &cspkg::CSUseItemUnion::UseItemReq, {.id = item},
                  &cspkg::CSUseItemUnion::UseItemRsp)
        .value()
        .result;
  }
  // The clock counts milliseconds, while now() and the times in the answers are in seconds. Parts
  // of a day are allowed: 0.2 days advance it by 17280000.
  void pass(double days) { clock.advance(static_cast<std::int64_t>(days * 24 * 3600 * 1000)); }
  std::int64_t now() {
    std::int64_t time = 0;
    server.change([&](World& world) { time = world.now(); });
    return time;
  }
  /// "VIP3 1250, 29 days by kind 1"
  std::string standing() {
    const auto held = enter().vipRights;
    // Made signed before the subtraction, because a membership that has ended gives a negative
    // difference.
    const auto until = static_cast<std::int64_t>(held.finishedTime.value());
    // Rounds up to whole days: one second left gives (1 + 86399) / 86400 = 1, and nothing left
    // gives 0. The max keeps a membership that ended days ago at 0.
    const auto left = std::max<std::int64_t>(until - now() + kDay - 1, 0) / kDay;
    return "VIP" + std::to_string(held.level) + " " + std::to_string(held.exp) + ", " + std::to_string(left) +
           " days by kind " + std::to_string(held.type);
  }
  // The types of the messages about the end of a membership, in the order of the list. Other news
  // in the same list is left out by the range of its type.
  std::vector<std::uint32_t> news() {
    std::vector<std::uint32_t> types;
    // The loop reads a member of the temporary that enter returns; bound directly like this, the
    // whole response lives until the loop ends.
    for (const auto& each : enter().message.messageIn.frdMsg.msgs) {
      if (each.msgType >= cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_7 &&
          each.msgType <= cspkg::CS_MSGTYPE_VIP_EXPIRE)
        types.push_back(each.msgType);
    }
    return types;
  }
};

TEST_F(MembershipTest, GrowsWhileItRunsAndKeepsItsLevelAfterwards) {
  change([](Player& player) { player.gold = 10000; });
  EXPECT_EQ(standing(), "VIP0 0, 0 days by kind 0");
  // Kind, count and price are refused one by one, and the purse is compared afterwards to show
  // that none of the refusals cost anything.
  EXPECT_EQ(buy(3, 1).result, cspkg::CS_VIP_RIGHTS_ERROR_INVALID_TYPE);
  EXPECT_EQ(buy(kMonth, 0).result, cspkg::CS_VIP_RIGHTS_ERROR_INVALID_COUNT);
  EXPECT_EQ(buy(kYear, 6).result, cspkg::CS_VIP_RIGHTS_ERROR_NOT_ENOUGH_ZB);
  EXPECT_EQ(player().gold, 10000u);

  EXPECT_EQ(buy(kMonth, 3).curZB.value(), 10000u - 3 * 198);
  // Three months bought at once bring 200 points at the start; a single month, bought further
  // down, brings none.
  EXPECT_EQ(standing(), "VIP1 200, 90 days by kind 1");
  pass(31);
  // Ten points a day by the month: 200 + 31 * 10 = 510, with 90 - 31 = 59 days left.
  EXPECT_EQ(standing(), "VIP2 510, 59 days by kind 1");
  buy(kYear, 1);
  // A year adds 800 points at once and 365 days to those still left: 510 + 800 = 1310 and 59 + 365
  // = 424.
  EXPECT_EQ(standing(), "VIP3 1310, 424 days by kind 2");
  buy(kMonth, 1);
  EXPECT_EQ(standing(), "VIP3 1310, 454 days by kind 2") << "the better kind stays";
  // Nothing is asked in between, so the growth up to the end and the loss after it have to come
  // out right from one long step.
  pass(454 + 10);
  EXPECT_EQ(standing(), "VIP5 4500, 0 days by kind 0") << "it had reached the most, and lost ten days' worth";
  pass(300);
  // 4500 points are gone after 300 days, which takes a loss of at least 15 a day. The level stays
  // at 5 even with no points left.
  EXPECT_EQ(standing(), "VIP5 0, 0 days by kind 0");
}

TEST_F(MembershipTest, MessagesSayWhatIsTrueOnTheirDay) {
  change([](Player& player) { player.gold = 1000; });
  buy(kMonth, 1);
  // A month lasts 30 days, so 7.1 are left here and the message at seven days isn't due yet; 0.2
  // days later 6.9 are left and it is.
  pass(22.9);
  EXPECT_TRUE(news().empty());
  pass(0.2);
  EXPECT_EQ(news(), (std::vector<std::uint32_t>{cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_7}));
  // Asking again on the same day must not bring a second copy.
  pass(0.2);
  EXPECT_EQ(news().size(), 1u);
  // Now 29.3 days have passed and 0.7 are left. The step jumps over the whole time of the
  // three-day message, which must not turn up late.
  pass(6);  // the day for the message at three days has passed
  EXPECT_EQ(news(), (std::vector<std::uint32_t>{cspkg::CS_MSGTYPE_VIP_EXPIRE_BEFORE_1}))
      << "in place of the one before";
  pass(30);
  EXPECT_EQ(news(), (std::vector<std::uint32_t>{cspkg::CS_MSGTYPE_VIP_EXPIRE}));
  buy(kMonth, 1);
  EXPECT_TRUE(news().empty()) << "none is true any more";
}

TEST_F(MembershipTest, VouchersAreForThoseWhoAreNoMembers) {
  change([](Player& player) { player.gold = 1000, player.addToBag(kVoucher, 3); });
  EXPECT_EQ(use(kVoucher), cspkg::CS_USEITEM_RESULT_OK);
  EXPECT_EQ(standing(), "VIP1 0, 7 days by kind 3");
  EXPECT_EQ(use(kVoucher), cspkg::CS_USEITEM_RESULT_IS_VIP);
  // One of three was used up; the refused one is still in the bag.
  EXPECT_EQ(player().inBag(kVoucher), 2u);
  buy(kMonth, 1);
  // The voucher's seven days are kept and the month is added, 7 + 30 = 37, while the kind changes
  // from 3 to 1. Neither brings points.
  EXPECT_EQ(standing(), "VIP1 0, 37 days by kind 1");
}

TEST_F(MembershipTest, AYearCardComesWithAPackage) {
  change([](Player& player) { player.gold = 4000; });
  buy(kYear, 2);
  // Copied out of the response, which is gone at the end of this line; a reference into it would
  // dangle.
  const auto packages = enter().message.messageIn.giftPackageMsg.msgs;
  const auto isCards = [](const auto& each) { return each.itemId == 9; };
  // One package for each year bought. The assertion also lets the search below use its result
  // without comparing it with end().
  ASSERT_EQ(std::ranges::count_if(packages, isCards), 2);
  const auto contents =
      answer(&CSPkgBody::message, &cspkg::CSMessageCmd::getGiftPackageReq,
             std::ranges::find_if(packages, isCards)->msgId, &cspkg::CSMessageCmd::getGiftPackageRsp);
  ASSERT_TRUE(contents);
  const Player held = player();
  // Just one of the two packages was opened, so the bag and the storage hold the contents of one.
  EXPECT_EQ(held.inBag(12042), 5u);
  ASSERT_EQ(held.storage.items.size(), 1u);
  EXPECT_EQ(held.storage.items[0].endUseTime, now() + 7 * 24 * 3600) << "the floor is lent";
}

TEST_F(MembershipTest, TheRightsHoldEverywhereAtOnce) {
  constexpr std::uint32_t kGoldPiece = 20005;  // from level 20
  change([](Player& player) { player.gold = 10000, player.money = 1000000, player.level = 19; });
  const auto buysPiece = [this] {
    const auto shop = answer(
        &CSPkgBody::shop, &cspkg::CSShopCmd::dealReq,
        {.buyGoodsInfo = {{.ID = kGoldPiece, .buyMethod = cspkg::CS_SHOP_BUY_METHOD_GOLD, .number = 1}}},
        &cspkg::CSShopCmd::dealRsp);
    return shop.has_value();
  };
  // Sets level and expansion back before it asks, so that it can be called again after a success.
  // The level is then 1, which is why the test sets 19 again before the next purchase in the shop.
  const auto expands = [this] {
    change([](Player& player) { player.level = 1, player.expansion = 1; });
    return answer(&CSPkgBody::expansion, &cspkg::CSExpansionUnion::expansionReq,
                  {.id = 2, .payType = cspkg::CS_PAYTYPE_MONEY}, &cspkg::CSExpansionUnion::expansionRsp)
               ->result == cspkg::CS_EXPANSION_RESULT_OK;
  };
  // Sets the rating and enough stamina first, so that the rating decides the outcome.
  const auto takesStarAfter = [this](std::uint32_t rating) {
    change([rating](Player& player) { player.score = rating, player.stamina = 100; });
    return answer(&CSPkgBody::guestScore, &cspkg::CSGuestScoreUnion::CollectScoreReq,
                  {.scenarioId = 1, .type = cspkg::CS_SCORE_SMALL},
                  &cspkg::CSGuestScoreUnion::CollectScoreRsp)
               ->scoreList.score.at(0)
               .result == cspkg::CS_COLLECT_SCORE_OK;
  };
  EXPECT_FALSE(buysPiece());
  EXPECT_FALSE(expands());
  EXPECT_FALSE(takesStarAfter(800));
  buy(kMonth, 1);
  change([](Player& player) { player.level = 19; });
  EXPECT_TRUE(buysPiece());
  EXPECT_TRUE(expands());
  EXPECT_TRUE(takesStarAfter(800));
  // Membership raises the limit without lifting it: 800 is refused before and taken now, 900 is
  // refused even for a member.
  EXPECT_FALSE(takesStarAfter(900));
  pass(31);
  EXPECT_FALSE(expands()) << "and no longer than it runs";
}

TEST_F(MembershipTest, AThirdGuestIsOnOfferAtOnce) {
  change([](Player& player) { player.gold = 5000, player.level = 30; });
  const auto refresh = [this] {
    return answer(&CSPkgBody::roomSys, &cspkg::CSRoomSystemUnion::refreshGuestReq,
                  {.type = cspkg::CS_RFRESH_TYPE_ON_TIME}, &cspkg::CSRoomSystemUnion::refreshGuestRsp)
        .value();
  };
  const auto two = refresh().guestList.guestList;
  ASSERT_EQ(two.size(), 2u);
  // The wait for new guests has begun, so the third guest further down can come from nothing but
  // the purchase.
  EXPECT_EQ(refresh().result, cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE);
  buy(kYear, 2);  // brings level 3
  const auto three = refresh().guestList.guestList;
  ASSERT_EQ(three.size(), 3u);
  // The guests already on offer keep their places, and the new one is added after them. The size
  // was asserted before, so the comparison can't run past the end.
  EXPECT_TRUE(std::equal(two.begin(), two.end(), three.begin()));
  EXPECT_EQ(refresh().result, cspkg::CS_ROOM_SYS_ERROR_TIME_DOESNOT_ARRIVE);
}

TEST_F(MembershipTest, WhoLivesHereStaysAMember) {
  const auto level = [this](std::uint32_t uin) {
    std::uint32_t found = 0;
    server.change([&](World& world) { found = world.the<Members>().levelOf(world.player(uin)); });
    return found;
  };
  // Asks at the start and again after 365 days. The first uin holds its level, the second has lost
  // its own by then, and the third never had one.
  for (int year = 0; year < 2; ++year) {
    EXPECT_EQ(level(640320019), 5u);
    EXPECT_EQ(level(66666), year == 0 ? 3u : 0u);
    EXPECT_EQ(level(55555), 0u);
    pass(365);
  }
}

// --- the daily draw ---

class DrawTest : public MembershipTest {
 protected:
  cspkg::CSDayGiftRsp draw() {
    return answer(&CSPkgBody::dayGift, &cspkg::CSDayGiftUnion::dayGiftReq, {},
                  &cspkg::CSDayGiftUnion::dayGiftRsp)
        .value();
  }
};

TEST_F(DrawTest, PaysMoreForEachDayWithoutAGap) {
  std::map<std::uint32_t, std::uint32_t> prizes;
  // Takes the plain prizes from the server's own table, so the expected sums follow it when it
  // changes.
  server.change([&](World& world) {
    for (const auto& row : world.rows<cspkg::CSResDayGift>()) prizes[row.id] = row.money;
  });
  // Days to let pass before the draw, the count of days in a row it must show, and the factor in
  // tenths. The last case skips a day and falls back to day 1 and factor 10.
  const struct {
    double later;
    std::uint32_t days, factor;
  } cases[] = {{0, 1, 10}, {1, 2, 11}, {1, 3, 13}, {1, 4, 15},
               {1, 5, 20}, {1, 6, 20}, {1, 7, 20}, {2, 1, 10}};
  std::set<std::uint32_t> drawn;
  for (const auto& each : cases) {
    pass(each.later);
    EXPECT_EQ(enter().daygift.onlineDays, each.days);
    // Read after entering and just before the draw, so that the difference is the prize alone.
    const std::uint32_t money = player().money;
    const auto won = draw();
    drawn.insert(won.rewardId);
    EXPECT_EQ(won.onlineDays, each.days);
    // Multiplied before it is divided, and rounded down: a prize of 105 on the second day gives
    // 105 * 11 / 10 = 115.
    EXPECT_EQ(won.addMoney, prizes.at(won.rewardId) * each.factor / 10);
    EXPECT_EQ(won.totalMoney, money + won.addMoney);
    EXPECT_EQ(draw().result, cspkg::CS_DAY_GIFT_ERROR_HAS_GOTTEN_GIFT);
    EXPECT_EQ(player().money, won.totalMoney);
  }
  EXPECT_GT(drawn.size(), 3u);
}

TEST_F(DrawTest, MembersDrawAgain) {
  change([](Player& player) { player.gold = 2000; });
  EXPECT_EQ(draw().result, cspkg::CS_DAY_GIFT_ERROR_OK);
  EXPECT_EQ(draw().result, cspkg::CS_DAY_GIFT_ERROR_HAS_GOTTEN_GIFT);
  buy(kYear, 1);  // brings level 2, with one more
  // The purchase opens another draw on the same day, after the first was used up and a second
  // refused.
  EXPECT_EQ(draw().result, cspkg::CS_DAY_GIFT_ERROR_OK);
  EXPECT_EQ(draw().result, cspkg::CS_DAY_GIFT_ERROR_HAS_GOTTEN_GIFT);
  EXPECT_EQ(enter().daygift.lotteryTimes, 2u);
}

// --- gifts ---

TEST_F(MembershipTest, GiftsOfThePlatformsTiersComeOnceOrDaily) {
  const auto claim = [this](std::uint32_t type, std::uint32_t gift = 0) {
    return answer(&CSPkgBody::vipGift, &cspkg::CSVIPGiftUnion::getVipGiftReq, {.type = type, .giftId = gift},
                  &cspkg::CSVIPGiftUnion::getVipGiftRsp)
        .value();
  };
  const auto claimActivity = [this] {
    return answer(&CSPkgBody::vipGift, &cspkg::CSVIPGiftUnion::getKXVIPActReq, 1,
                  &cspkg::CSVIPGiftUnion::getKXVIPActRsp)
        .value();
  };
  constexpr std::uint32_t kDaily = cspkg::CS_VIP_TYPE_KXVIP, kNew = cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT;
  EXPECT_EQ(claim(kDaily).result, cspkg::CS_VIP_GIFT_GET_ERROR_NOT_VIP_PLAYER);
  EXPECT_EQ(claimActivity(), cspkg::CS_VIP_GIFT_KXVIP_ERROR_NOOPEN);

  // The requests from here on go out as this user; the player before had no tier and was refused.
  JVTUtil::instance().setUserInfo(66666, accounts.signIn(66666));
  std::uint32_t money = 0;
  server.change([&](World& world) { money = world.player(66666).money; });
  EXPECT_EQ(claim(1).result, cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_PLATFORM_TYPE);
  EXPECT_EQ(claim(0).result, cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_VIP_TYPE);
  EXPECT_EQ(claim(kDaily, 7).result, cspkg::CS_VIP_GIFT_GET_ERROR_INVALID_GIFT_ID);
  // The sum starts from the money before the three refusals, so it also shows that they paid
  // nothing.
  EXPECT_EQ(claim(kDaily).curMoney, money + 2000);
  EXPECT_EQ(claim(kDaily).result, cspkg::CS_VIP_GIFT_GET_ERROR_HAS_FETCHED);
  EXPECT_EQ(claim(kNew).vipGift.items.size(), 1u);
  // Two flags in one number: 0x80 for the daily gift and 0x40 for the one that comes once. A day
  // later 0x80 is cleared and 0x40 stays, as the next claims confirm.
  EXPECT_EQ(enter().vipGift.fetched[1], 0xC0u);
  EXPECT_EQ(claimActivity(), 0u);
  EXPECT_EQ(claimActivity(), cspkg::CS_VIP_GIFT_KXVIP_ERROR_ALREADY);
  pass(1);
  EXPECT_EQ(enter().vipGift.fetched[1], 0x40u);
  EXPECT_EQ(claim(kDaily).result, cspkg::CS_VIP_GIFT_GET_ERROR_OK);
  EXPECT_EQ(claim(kNew).result, cspkg::CS_VIP_GIFT_GET_ERROR_HAS_FETCHED);
}

}  // namespace
}  // namespace velora::sandbox
