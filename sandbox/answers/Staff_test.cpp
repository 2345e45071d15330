// Who works for whom, what it costs, and what it brings.

#include "sandbox/Staff.h"

#include "app/StaffRules.h"
#include "features/friends/friends.schema.h"
#include "features/messages/codes.schema.h"
#include "features/messages/messages.schema.h"
#include "features/staff/codes.schema.h"
#include "features/staff/skill.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSHireCmd;
using cspkg::CSHireSkillUnion;
using cspkg::CSPkgBody;

// Sends hire requests to the sandbox server through answer and checks both the replies and the
// world behind them. SetUp signs in player 10001, and enter can switch to another player at any
// point; requests speak for whoever signed in last. club and friends_ are snapshots taken by
// enter, so a test must enter again to see later changes there, while staff and player ask anew at
// each call. Most rules here depend on time, which a test moves with pass, often to one second
// before a limit and then onto it.
class StaffAsked : public AskingTest {
 protected:
  static constexpr std::uint32_t kContract = 12002;

  // free_ is filled once, from the friends who have no employer at this moment. Later calls of
  // enter renew friends_ but leave free_ alone, so a test can still index it after switching
  // players.
  void SetUp() override {
    enter(10001);
    server.change([&](World& world) {
      Player& player = world.player(10001);
      player.level = 10;
      player.money = player.gold = 1000;
    });
    for (const Friend& each : friends_) {
      if (each.by == 0) free_.push_back(each.uin);
    }
  }

  // by is the low half of the employer's uin, 0 for nobody. since is in the seconds of
  // server.now(), so the two can be subtracted.
  struct Friend {
    std::uint32_t uin, by, since;
  };
  // Both requests must be answered, since their results are used without a check. The signed-in
  // player's own entry is kept out of friends_, which would otherwise offer the player as staff.
  void enter(std::uint32_t uin) {
    JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin));
    club = *answer(&CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
    server.change([uin](World& world) { world.player(uin).character.avatarId = 1; });
    friends_.clear();
    const auto list = answer(&CSPkgBody::friendList, &cspkg::CSFriendListCmd::getPubBriefReq, 1,
                             &cspkg::CSFriendListCmd::getPubBfiefRsp);
    for (const auto& each : list->friendInfo) {
      if (each.friendUin != uin) {
        friends_.push_back({each.friendUin, each.hiredByUin.low(), each.startBeingHiredTime});
      }
    }
  }
  // An unknown uin gives a Friend of zeros, which reads the same as one who works for nobody.
  Friend find(std::uint32_t uin) {
    for (const Friend& each : friends_) {
      if (each.uin == uin) return each;
    }
    return {};
  }

  // The first member pointer picks the request, the second the reply expected to it. Naming an
  // error member is therefore how a test asks for a refusal.
  template <class Request, class Answer>
  auto hire(Request CSHireCmd::*request, typename Request::Value value, Answer CSHireCmd::*member) {
    return answer(&CSPkgBody::hire, request, std::move(value), member);
  }
  auto hireFriend(std::uint32_t post, std::uint32_t uin) {
    return hire(&CSHireCmd::hireFriendReq, {.jobType = post, .Id = wire::UInt64(0, uin)},
                &CSHireCmd::hireFriendRsp);
  }
  // This sends a real hire request: if it isn't refused, the friend is hired. -1 stands for no
  // error reply, which keeps it apart from the error codes.
  auto whyNoFriend(std::uint32_t post, std::uint32_t uin) {
    const auto no = hire(&CSHireCmd::hireFriendReq, {.jobType = post, .Id = wire::UInt64(0, uin)},
                         &CSHireCmd::hireFriendErrorRsp);
    return no ? static_cast<int>(no->errorCode) : -1;
  }
  auto hireAssistant(std::uint32_t post, std::uint32_t id) {
    return hire(&CSHireCmd::hireNPCReq, {.jobType = post, .Id = wire::UInt64(0, id)}, &CSHireCmd::hireNPCRsp);
  }
  auto staff() { return hire(&CSHireCmd::getHireInfoReq, {}, &CSHireCmd::getHireInfoRsp)->employmentItems; }
  // Skill replies carry refusals in their own result field, so the same reply member serves for
  // success and failure and can be dereferenced at once.
  template <class Request, class Answer>
  auto skill(Request CSHireSkillUnion::*request, Answer CSHireSkillUnion::*member) {
    return *answer(&CSPkgBody::hireSkill, request, {}, member);
  }
  auto finishMixing() {
    return skill(&CSHireSkillUnion::finishMakingWineReq, &CSHireSkillUnion::finishMakingWineRsp);
  }
  auto tips() { return skill(&CSHireSkillUnion::getFeeReq, &CSHireSkillUnion::getFeeRsp); }
  // Returns a copy taken inside server.change. Writing to it changes nothing in the world; a test
  // that wants that goes through server.change itself.
  Player player(std::uint32_t uin = 10001) {
    std::optional<Player> found;
    server.change([&](World& world) { found = world.player(uin); });
    return *found;
  }
  // The clock counts milliseconds. The product is made in 64 bits because a 32-bit int would
  // overflow beyond about 24 days.
  void pass(int seconds) { clock.advance(seconds * std::int64_t{1000}); }

  cspkg::CSClubRsp club;
  std::vector<Friend> friends_;      // all others
  std::vector<std::uint32_t> free_;  // who worked for nobody when the test began
};

TEST_F(StaffAsked, AFriendWorksTwelveHoursAndCostsOnlyTheDismissal) {
  const std::uint32_t uin = free_[3];
  const std::uint32_t before = player().money, level = player(uin).level;
  const auto hired = hireFriend(StaffRules::Guard, uin);
  ASSERT_TRUE(hired && hired->items.size() == 1);
  // Hiring itself takes no money; the price is in fireMoney and falls due only on a dismissal.
  EXPECT_EQ(hired->totalMoney, before);
  // The level is the friend's, not the employer's. A friend of level 10 would add 185 + 150 = 335
  // comfort and cost 5000 to dismiss.
  EXPECT_EQ(hired->items[0].comfortAddition, 185 + 15 * level);
  EXPECT_EQ(hired->items[0].fireMoney, 500 * level);
  EXPECT_EQ(hired->items[0].name, player(uin).name);
  // Two different refusals: here the same friend is asked for a second post, below another friend
  // for a post already filled.
  EXPECT_EQ(whyNoFriend(StaffRules::Dj, uin), cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_HIRED);
  EXPECT_EQ(whyNoFriend(StaffRules::Guard, free_[4]), cspkg::CS_HIRE_ERROR_INVALID_JOB) << "one a post";

  // The hire has to show to others too, so a second player looks at the friend list and tries to
  // take the same friend.
  enter(10002);
  EXPECT_EQ(find(uin).by, 10001u);
  EXPECT_EQ(whyNoFriend(StaffRules::Dj, uin), cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_HIRED);
  // The term ends exactly at kTerm, not a second later: the friend is free again without a
  // dismissal and can be hired anew.
  pass(StaffRules::kTerm);
  enter(10001);
  EXPECT_EQ(find(uin).by, 0u);
  EXPECT_TRUE(club.hire.employmentItems.empty());
  EXPECT_TRUE(hireFriend(StaffRules::Dj, uin));
}

TEST_F(StaffAsked, AnotherPlayerHearsOfItAndIsPaidLessThanADismissalCosts) {
  enter(10002);
  enter(10001);
  ASSERT_TRUE(hireFriend(StaffRules::Waiter, 10002));
  // Read before switching players, because staff answers for whoever is signed in.
  const std::uint32_t cost = staff()[0].fireMoney;
  enter(10002);
  const auto& news = club.message.messageIn.frdMsg.msgs;
  const auto wage = std::ranges::find(news, 10001u, [](const auto& each) { return each.opUin.low(); });
  ASSERT_NE(wage, news.end());
  EXPECT_EQ(wage->msgType, std::uint32_t{cspkg::CS_MSGTYPE_HIRE_WAITER});
  EXPECT_LT(wage->itemId, cost) << "two could live on hiring and dismissing";
  // The news only announces the wage, with the amount in itemId. The money arrives when the
  // message is claimed, so the balance is taken just before that.
  const std::uint32_t before = player(10002).money;
  EXPECT_EQ(answer(&CSPkgBody::message, &cspkg::CSMessageCmd::getPriseReq,
                   {.msgType = wage->msgType, .msgId = wage->msgId}, &cspkg::CSMessageCmd::getPriseRsp),
            0);
  EXPECT_EQ(player(10002).money, before + wage->itemId);
}

TEST_F(StaffAsked, ADismissalIsPaidAndSetsFree) {
  ASSERT_TRUE(hireFriend(StaffRules::Dj, free_[0]));
  const cspkg::CSHireFireReq asked{
      .jobType = StaffRules::Dj, .playerType = 1, .Id = wire::UInt64(0, free_[0])};
  const auto refused = [&] {
    return hire(&CSHireCmd::fireFriendReq, asked, &CSHireCmd::fireFriendErrorRsp)->errorCode;
  };
  const std::uint32_t cost = staff()[0].fireMoney;
  // One coin short is refused, and the exact cost is accepted and leaves 0. The refusal must not
  // dismiss anyone, or the second request would fail.
  server.change([&](World& world) { world.player(10001).money = cost - 1; });
  EXPECT_EQ(refused(), cspkg::CS_HIRE_ERROR_NO_ENOUGH_MONEY_TO_FIRE);
  server.change([&](World& world) { world.player(10001).money = cost; });
  const auto fired = hire(&CSHireCmd::fireFriendReq, asked, &CSHireCmd::fireFriendRsp);
  ASSERT_TRUE(fired);
  EXPECT_TRUE(fired->items.empty());
  EXPECT_EQ(fired->totalMoney, 0u);
  // Asking again gets its own error rather than the one for lack of money, although the balance is
  // now 0.
  EXPECT_EQ(refused(), cspkg::CS_HIRE_ERROR_FRIEND_HAS_BEEN_FIRED);
  EXPECT_TRUE(hireFriend(StaffRules::Dj, free_[0]));
}

TEST_F(StaffAsked, AnAssistantTakesContractsAndGoldForThoseThatAreMissing) {
  // Taken before anyone is hired, as the base for the comfort check below.
  const std::uint32_t comfort = [&] {
    std::uint32_t flat = 0;
    server.change([&](World& world) { flat = world.comfort(world.player(10001)); });
    return flat;
  }();
  server.change([&](World& world) { world.player(10001).addToBag(kContract, 3); });
  // Takes two of the three contracts, so one is left and the gold stays untouched.
  const auto two = hireAssistant(StaffRules::Dj, 5);  // 24 hours
  ASSERT_TRUE(two);
  EXPECT_EQ(player().inBag(kContract), 1u);
  EXPECT_EQ(two->totalGold, 1000u);
  // An addition of 4 percent in whole numbers, multiplied before dividing: 250 would become
  // 2600000 / 10000 = 260.
  EXPECT_EQ(two->comfort, comfort * 10400 / 10000);
  // Needs four contracts with one in the bag. That one goes first, and the three missing cost 45
  // gold each: 1000 - 135 = 865.
  const auto four = hireAssistant(StaffRules::Guard, 8);  // 48 hours
  ASSERT_TRUE(four);
  EXPECT_EQ(player().inBag(kContract), 0u);
  EXPECT_EQ(four->totalGold, 1000u - 3 * 45);
  // The bag is empty now, and 44 gold is one less than a single contract costs.
  server.change([&](World& world) { world.player(10001).gold = 44; });
  EXPECT_EQ(
      hire(&CSHireCmd::hireNPCReq, {.jobType = 2, .Id = wire::UInt64(0, 2)}, &CSHireCmd::hireNPCErrorRsp)
          ->errorCode,
      cspkg::CS_HIRE_ERROR_INSUFFICIENT_GOLD);
  // Both terms run from nearly the same moment. At 24 hours the first assistant is gone; the
  // second stays through the last second before 48 hours and leaves on it.
  pass(24 * 3600);
  EXPECT_EQ(staff().size(), 1u);
  pass(24 * 3600 - 1);
  EXPECT_EQ(staff().size(), 1u);
  pass(1);
  EXPECT_EQ(staff().size(), 0u);
}

TEST_F(StaffAsked, ABartenderFinishesAllMixingOnceADay) {
  EXPECT_EQ(finishMixing().result, cspkg::CS_HIRE_SKILL_ERROR_NO_SKILL);
  ASSERT_TRUE(hireAssistant(StaffRules::Bartender, 1));
  // This refusal must not use up the day's skill, as the finishing below still has to succeed.
  EXPECT_EQ(finishMixing().result, cspkg::CS_HIRE_SKILL_ERROR_NO_MIXING_WINE);
  // Money is topped up on each call so that the price never decides the outcome. Exactly two wines
  // in the queue also means that nothing was left mixing from before.
  const auto mix = [&] {
    server.change([&](World& world) { world.player(10001).money = 9999; });
    const auto made = answer(&CSPkgBody::wineMaking, &cspkg::CSWineMakingCmd::makeWineReq, {.wineId = {1, 2}},
                             &cspkg::CSWineMakingCmd::makeWineRsp);
    return made && made->mixingGlass.wineQueue.size() == 2;
  };
  ASSERT_TRUE(mix());
  const auto done = finishMixing();
  EXPECT_EQ(done.result, cspkg::CS_HIRE_SKILL_ERROR_OK);
  EXPECT_TRUE(done.wineQueue.wineQueue.empty());
  EXPECT_GT(done.wineCabinet.wineList[1].wineOccopied, 0u);

  ASSERT_TRUE(mix());
  EXPECT_EQ(finishMixing().result, cspkg::CS_HIRE_SKILL_ERROR_SKILL_HAS_BEEN_USED);
  // The use belongs to the day and not to the assistant: dismissing one and hiring another leaves
  // the count at 1.
  ASSERT_TRUE(hire(&CSHireCmd::fireNPCReq, {.jobType = 1, .Id = wire::UInt64(0, 1)}, &CSHireCmd::fireNPCRsp));
  ASSERT_TRUE(hireAssistant(StaffRules::Bartender, 7));
  EXPECT_EQ(staff()[0].skill.useTime, 1u) << "a new one brings no new use";
  EXPECT_EQ(finishMixing().result, cspkg::CS_HIRE_SKILL_ERROR_SKILL_HAS_BEEN_USED);
  // The second bartender must still be employed after a day, or staff would have no first entry to
  // read.
  pass(24 * 3600);
  EXPECT_EQ(staff()[0].skill.useTime, 0u);
}

TEST_F(StaffAsked, AWaiterBringsTipsEachHour) {
  EXPECT_EQ(tips().result, cspkg::CS_HIRE_SKILL_ERROR_NO_SKILL);
  ASSERT_TRUE(hireAssistant(StaffRules::Waiter, 1));
  // One second short of the period is refused, and the next second pays.
  pass(StaffRules::kTipPeriod - 1);
  EXPECT_EQ(tips().result, cspkg::CS_HIRE_SKILL_ERROR_TIME_DOESNOT_ARRIVE);
  pass(1);
  const std::uint32_t before = player().money;
  const auto paid = tips();
  EXPECT_EQ(paid.result, cspkg::CS_HIRE_SKILL_ERROR_OK);
  // Level 10 is what SetUp gave the player, so the fee comes from that row.
  server.change([&](World& world) { EXPECT_EQ(paid.addMoney, world.level(10).baseOfFee); });
  EXPECT_GE(paid.totalMoney, before + paid.addMoney);
  EXPECT_EQ(tips().result, cspkg::CS_HIRE_SKILL_ERROR_TIME_DOESNOT_ARRIVE) << "the hour begins anew";
  pass(StaffRules::kTerm);
  EXPECT_EQ(tips().startSkillTime, 0u);
}

TEST_F(StaffAsked, SixNeighboursAtMostWorkForOthersAndEachComesFree) {
  std::set<std::uint32_t> worked;
  // Three days in steps of an hour. Each step enters again, since friends_ would otherwise stay as
  // it was in the first hour.
  for (int hour = 0; hour < 72; ++hour, pass(3600)) {
    enter(10001);
    int busy = 0;
    for (const Friend& each : friends_) {
      if (each.by == 0) continue;
      ++busy;
      worked.insert(each.uin);
      // Nobody may still be listed as employed once the term is over.
      EXPECT_LT(server.now() - each.since, StaffRules::kTerm) << each.uin;
    }
    EXPECT_LE(busy, 6);
    EXPECT_GT(busy, 0);
  }
  // worked gathers everyone seen in a job at least once, so the few posts must pass round among 20
  // different friends.
  EXPECT_EQ(worked.size(), 20u);
}

TEST_F(StaffAsked, TheMidGameAccountHasAFullStaffAndTipsDue) {
  enter(55555);
  ASSERT_EQ(club.hire.employmentItems.size(), 5u);
  // Tips are due right at sign-in, without any time passed by the test.
  EXPECT_EQ(tips().result, cspkg::CS_HIRE_SKILL_ERROR_OK);
  server.change([&](World& world) {
    Player& host = world.player(55555);
    EXPECT_TRUE(world.the<Staff>().hadLeadDancer(host, world.now()));
    // The same question one term later, with the clock itself unmoved: the time is passed in as an
    // argument.
    EXPECT_FALSE(world.the<Staff>().hadLeadDancer(host, world.now() + StaffRules::kTerm));
    EXPECT_EQ(world.the<Staff>().shownToVisitors(host).employment.size(), 5u);
    int counters = 0;
    // Whole division selects the ids 22000 to 22999, and each match adds 1.
    for (const auto& piece : host.decoration.items) counters += piece.id / 1000 == 22;
    EXPECT_GE(counters, 2);
  });
}

}  // namespace
}  // namespace velora::sandbox
