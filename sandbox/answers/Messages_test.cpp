// What waits under the message button, and which gifts the server takes.

#include <set>

#include "app/club.schema.h"
#include "features/messages/codes.schema.h"
#include "features/messages/messages.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/Broadcasts.h"
#include "sandbox/Postbox.h"
#include "wire/codes.schema.h"

namespace velora::sandbox {
namespace {

using Cmd = cspkg::CSMessageCmd;
using cspkg::CSMessage;

// The clock counts in milliseconds: 24 * 3600 * 1000 = 86,400,000, the same unit as the 11 *
// 60'000 further down.
constexpr std::int64_t kDay = 24 * 3600 * 1000;
// Tests count on from kNeighbour for further friends, up to kNeighbour + 8, so another value has
// to start a similar run. A lemon can be given at the starting level, a rose takes level 5 and
// gold.
constexpr std::uint32_t kNeighbour = 640320001, kLemon = 10601, kRose = 12013;

class Messages : public AskingTest {
 protected:
  // Request and Answer are deduced from the member pointers. Request::Value is not deduced, which
  // is why callers can pass a plain braced list as the value.
  template <class Request, class Answer>
  auto message(Request Cmd::*request, typename Request::Value value, Answer Cmd::*member) {
    return answer(&cspkg::CSPkgBody::message, request, std::move(value), member);
  }
  // Entering the club is what brings the messages of the day, so this call changes the inbox,
  // while inbox() asks for the lists without entering. The result is a copy and stays as it was
  // when later requests change the messages.
  cspkg::CSMessageInfo enter() {
    return answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes)
        ->message;
  }
  cspkg::CSMessageIn inbox() { return message(&Cmd::msgInfoReq, 1, &Cmd::msgInfoRsp)->messageIn; }
  static cspkg::CSMessageID idOf(const CSMessage& message) {
    return {.msgType = message.msgType, .msgId = message.msgId};
  }
  // 0 means that the thing was handed over; a second claim of the same message gives another
  // number.
  std::int32_t claim(const CSMessage& each) {
    return *message(&Cmd::getPriseReq, idOf(each), &Cmd::getPriseRsp);
  }
  // All friends go into one request, which succeeds or fails as a whole. With
  // CS_MSGTYPE_WANTPRESENT as type the same request asks the friends for the item instead of
  // giving it.
  std::int32_t give(std::vector<std::uint32_t> friends, std::uint32_t item = kLemon,
                    std::uint32_t type = cspkg::CS_MSGTYPE_SENDPRESENT) {
    return *message(&Cmd::newMsgReq,
                    {.targetUin = std::move(friends), .msgType = type, .itemType = 1, .itemId = item},
                    &Cmd::newMsgRsp);
  }
  // Puts the message straight into the box of player 10001, the one who asks in these tests, so
  // none of the checks behind give() apply and any sender, type and item can be tried.
  void post(CSMessage message) {
    server.change([&](World& world) { world.the<Postbox>().post(world.player(10001), message); });
  }
};

TEST_F(Messages, BringSomethingEachDayAndMoreAfterAWeek) {
  const auto first = enter().messageIn;
  EXPECT_EQ(first.sendMsg.msgs.size(), 2u);
  EXPECT_EQ(first.wantMsg.msgs.size(), 1u);
  EXPECT_EQ(first.frdMsg.msgs.size(), 2u);
  ASSERT_EQ(first.giftPackageMsg.msgs.size(), 1u);
  // A set drops duplicates, so its size is 2 + 1 + 2 + 1 = 6 only if no number occurs twice.
  std::set<std::uint32_t> numbers;
  for (const auto* list : {&first.sendMsg, &first.wantMsg, &first.frdMsg, &first.giftPackageMsg}) {
    for (const auto& each : list->msgs) numbers.insert(each.msgId);
  }
  EXPECT_EQ(numbers.size(), 6u) << "numbers are unique over all kinds";
  EXPECT_EQ(enter().messageIn.sendMsg.msgs.size(), 2u) << "once a day";

  clock.advance(kDay);
  EXPECT_EQ(enter().messageIn.giftPackageMsg.msgs.size(), 2u);
  // Two packages are still unopened. Seven days later one comes for the day and one for the
  // return, which makes 4: the days missed in between bring none of their own.
  clock.advance(7 * kDay);
  const auto packages = enter().messageIn.giftPackageMsg.msgs;
  ASSERT_EQ(packages.size(), 4u);
  EXPECT_EQ(packages.back().itemId, 3u) << "for coming back";
}

TEST_F(Messages, GiveEachThingOnce) {
  const auto in = enter().messageIn;
  // Taken after entering and before the first claim, so the differences below are the sum of both
  // news and the gift.
  const Player before = player();
  for (const auto& news : in.frdMsg.msgs) {
    EXPECT_EQ(claim(news), 0);
    EXPECT_NE(claim(news), 0);
  }
  const CSMessage& gift = in.sendMsg.msgs[0];
  EXPECT_EQ(claim(gift), 0);
  EXPECT_NE(claim(gift), 0);
  EXPECT_NE(claim(in.wantMsg.msgs[0]), 0) << "a request brings nothing";
  EXPECT_EQ(player().money, before.money + 100);
  EXPECT_EQ(player().exp, before.exp + 5);
  EXPECT_EQ(player().inBag(gift.itemId), before.inBag(gift.itemId) + 1);
  // A claimed gift stays in the list, marked as done, because it can still be returned.
  EXPECT_EQ(inbox().sendMsg.msgs[0].status, static_cast<std::uint32_t>(cspkg::CS_MSGSTATUS_DONE));

  const auto returns = [&](std::uint32_t uin) {
    return *message(&Cmd::returnReq, {.uin = uin, .msgId = idOf(gift)}, &Cmd::returnRsp);
  };
  // The wrong receiver has to be tried first: a successful return takes the message out of the
  // list, which then shrinks from 2 to 1.
  EXPECT_NE(returns(gift.opUin.low() + 1), 0);
  EXPECT_EQ(returns(gift.opUin.low()), 0);
  EXPECT_NE(returns(gift.opUin.low()), 0);
  EXPECT_EQ(inbox().sendMsg.msgs.size(), 1u);
  EXPECT_EQ(enter().messageOut.sendHis.Uins, std::vector{gift.opUin.low()});
}

TEST_F(Messages, PackagesHoldWhatTheySay) {
  struct Case {
    CSMessage message;
    std::uint32_t money, gold, exp, lemons;
  };
  // A package uses opUin for its quantity, in the half where other messages have the sender's
  // number.
  const auto package = [](std::uint32_t itemType, std::uint32_t id, std::uint32_t quantity) {
    return CSMessage{.opUin = wire::UInt64(0, quantity),
                     .msgType = cspkg::CS_MSGTYPE_GIFT_PACKAGE,
                     .itemType = itemType,
                     .itemId = id};
  };
  // The last package names another package by its number, 3. Its quantity is 0, and the 10000
  // money and 5 lemons come from what that package holds.
  const Case cases[] = {
      {package(cspkg::CS_MSGITEMTYPE_ITEM, kLemon, 3), 0, 0, 0, 3},
      {package(cspkg::CS_MSGITEMTYPE_MONEY, 0, 70), 70, 0, 0, 0},
      {package(cspkg::CS_MSGITEMTYPE_EXP, 0, 4), 0, 0, 4, 0},
      {package(cspkg::CS_MSGITEMTYPE_GIFT_PACKAGE, 3, 0), 10000, 0, 0, 5},
  };
  for (const Case& each : cases) {
    post(each.message);
    const Player before = player();
    // A new message is appended, so back() is the one just posted.
    const std::uint32_t number = inbox().giftPackageMsg.msgs.back().msgId;
    // Success shows in the list of items, not in a code: a second opening is answered with an
    // empty list.
    ASSERT_FALSE(message(&Cmd::getGiftPackageReq, number, &Cmd::getGiftPackageRsp)->items.empty());
    EXPECT_TRUE(message(&Cmd::getGiftPackageReq, number, &Cmd::getGiftPackageRsp)->items.empty());
    const Player after = player();
    EXPECT_EQ(after.money - before.money, each.money);
    EXPECT_EQ(after.gold - before.gold, each.gold);
    EXPECT_EQ(after.exp - before.exp, each.exp);
    EXPECT_EQ(after.inBag(kLemon) - before.inBag(kLemon), each.lemons);
  }
  // This kind can't be opened on the day it arrives. The same number works after a day, so the
  // early attempt must not use it up.
  post(package(cspkg::CS_MSGITEMTYPE_VIDEO_GOLD, 0, 9));
  const std::uint32_t number = inbox().giftPackageMsg.msgs.back().msgId, gold = player().gold;
  EXPECT_TRUE(message(&Cmd::getGiftPackageReq, number, &Cmd::getGiftPackageRsp)->items.empty());
  clock.advance(kDay);
  EXPECT_FALSE(message(&Cmd::getGiftPackageReq, number, &Cmd::getGiftPackageRsp)->items.empty());
  EXPECT_EQ(player().gold, gold + 9);

  // What the bag has no room for stays in its package.
  change([](Player& player) { player.addToBag(kRose, 9999); });
  post(package(cspkg::CS_MSGITEMTYPE_ITEM, kRose, 1));
  const std::uint32_t full = inbox().giftPackageMsg.msgs.back().msgId;
  EXPECT_TRUE(message(&Cmd::getGiftPackageReq, full, &Cmd::getGiftPackageRsp)->items.empty());
  // Taking out one rose makes room for exactly the one in the package.
  change([](Player& player) { player.takeFromBag(kRose, 1); });
  EXPECT_FALSE(message(&Cmd::getGiftPackageReq, full, &Cmd::getGiftPackageRsp)->items.empty());
}

TEST_F(Messages, FriendsGetAGiftADayAndAnswerTheNext) {
  enter();
  EXPECT_NE(give({}), 0);
  EXPECT_NE(give({10001}), 0) << "not to oneself";
  EXPECT_NE(give({kNeighbour, kNeighbour}), 0);
  EXPECT_NE(give({kNeighbour, 77}), 0) << "all or none";
  EXPECT_NE(give({kNeighbour}, kRose), 0) << "from level 5";
  EXPECT_NE(give({kNeighbour}, 11005), 0) << "no gift";
  // The refused requests above named kNeighbour too. This one succeeds only if none of them
  // counted as the gift of the day.
  EXPECT_EQ(give({kNeighbour, kNeighbour + 1}), 0);
  EXPECT_NE(give({kNeighbour}), 0) << "one a day";
  EXPECT_EQ(give({kNeighbour}, kLemon, cspkg::CS_MSGTYPE_WANTPRESENT), 0) << "asking is another thing";

  // A rose costs 1 gold for each friend: four are more than 3 gold can pay and nothing is sent,
  // two leave 3 - 2 = 1.
  change([](Player& player) { player.level = 5, player.gold = 3; });
  EXPECT_NE(give({kNeighbour + 2, kNeighbour + 3, kNeighbour + 4, kNeighbour + 5}, kRose), 0);
  EXPECT_EQ(give({kNeighbour + 2, kNeighbour + 3}, kRose), 0);
  EXPECT_EQ(player().gold, 1u);

  clock.advance(kDay);
  const auto next = enter();
  EXPECT_TRUE(next.messageOut.sendHis.Uins.empty());
  // Four friends got a gift, two lemons and two roses, and each returns one; the single request
  // for a lemon is met by one help.
  std::map<std::uint32_t, int> kinds;
  for (const auto& gift : next.messageIn.sendMsg.msgs) ++kinds[gift.msgType];
  EXPECT_EQ(kinds[cspkg::CS_MSGTYPE_RETURNPRESENT], 4);
  EXPECT_EQ(kinds[cspkg::CS_MSGTYPE_HELPPRESENT], 1);
}

TEST_F(Messages, AllAtOnceLeavesWhatCostsSomething) {
  // At level 5 a rose may be given, so the request for it is left over because of its price and
  // not because of the level.
  change([](Player& player) { player.level = 5; });
  const auto ask = [&](std::uint32_t friendly, std::uint32_t item) {
    post({.opUin = wire::UInt64(0, friendly),
          .msgType = cspkg::CS_MSGTYPE_WANTPRESENT,
          .itemType = 1,
          .itemId = item});
  };
  ask(kNeighbour + 7, kRose);
  ask(kNeighbour + 8, kLemon);
  ask(kNeighbour + 8, kLemon);  // has had one then
  // For this type itemId is the sum of money, here the 100 expected below.
  post({.opUin = wire::UInt64(0, kNeighbour), .msgType = cspkg::CS_MSGTYPE_HIRE_DJ, .itemId = 100});
  const Player before = player();
  const auto got = message(&Cmd::getAllReq, 0, &Cmd::getAllRsp);
  EXPECT_EQ(got->money, 100u);
  EXPECT_EQ(got->help, 1u);
  EXPECT_EQ(player().money, before.money + 100);
  EXPECT_EQ(player().gold, before.gold);
  // The rose and the second lemon remain; the first lemon is the one help counted.
  EXPECT_EQ(inbox().wantMsg.msgs.size(), 2u);
  EXPECT_TRUE(inbox().frdMsg.msgs.empty());
}

TEST_F(Messages, MoreThanFiftyComeOneAfterTheOther) {
  for (int i = 0; i < 55; ++i) {
    post({.opUin = wire::UInt64(0, kNeighbour), .msgType = cspkg::CS_MSGTYPE_HIRE_DJ, .itemId = 1});
  }
  // Of 55 messages 50 are shown and five wait. After one is claimed the next moves up, so the list
  // still has 50 and not 49.
  const auto news = inbox().frdMsg.msgs;
  ASSERT_EQ(news.size(), 50u);
  EXPECT_EQ(claim(news.back()), 0);
  EXPECT_EQ(inbox().frdMsg.msgs.size(), 50u);
}

TEST_F(Messages, NoticesGoOneByOneOrTogether) {
  server.change([](World& world) {
    // Owner 2 comes twice but gets one notice: five posts make four entries, 1, 2, 3 and 4.
    for (const std::uint32_t owner : {1u, 2u, 2u, 3u, 4u}) {
      world.the<Postbox>().postNotice(world.player(10001), owner);
    }
  });
  const auto dismiss = [&](std::uint32_t index) {
    return *message(&Cmd::delInfoMsgReq, index, &Cmd::delInfoMsgRsp);
  };
  EXPECT_EQ(inbox().frdmsgInfo.message.size(), 4u);
  // Notices are dismissed by position, counted from 0. Without the one at 1, owner 3 moves there,
  // and with three left position 3 is out of range.
  EXPECT_EQ(dismiss(1), 0u);
  EXPECT_EQ(inbox().frdmsgInfo.message[1].uin, 3u);
  EXPECT_NE(dismiss(3), 0u);
  // 51 is no position but stands for all notices at once.
  EXPECT_EQ(dismiss(51), 0u);
  EXPECT_TRUE(inbox().frdmsgInfo.message.empty());
}

TEST_F(Messages, NewsStandInThePollsOfTenMinutes) {
  const auto poll = [this] {
    return answer(&cspkg::CSPkgBody::onTimerEvent, &cspkg::CSOmTimerCmd::padOnTimerReq, 0,
                  &cspkg::CSOmTimerCmd::OnTimerRsp)
        ->broadcastMsgList.items.size();
  };
  server.change([](World& world) {
    world.the<Broadcasts>().announce({.msgType = cspkg::CS_BROCAST_TYPE_FLOWER, .name = "a", .nameTo = "b"});
  });
  EXPECT_EQ(poll(), 1u);
  // Eleven minutes are past the ten for which news is kept.
  clock.advance(11 * 60'000);
  EXPECT_EQ(poll(), 0u);
}

}  // namespace
}  // namespace velora::sandbox
