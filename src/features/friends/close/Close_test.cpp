// Close friends and marriage: what the answers of the server change, and what the player is told.

#include "app/AppTest.h"
#include "features/friends/close/CloseFriendsMgr.h"
#include "features/friends/close/MarryMgr.h"
#include "features/friends/close/SummonTip.h"
#include "features/friends/friends.schema.h"
#include "shell/legacy/UIDefines.h"
#include "shell/legacy/UIManager.h"
#include "tests/Visiting.h"

namespace velora {
namespace {

using cspkg::CSDearFriendCmd;
using cspkg::CSFrdMarryUnion;
using cspkg::CSPkgBody;

struct TwoFriends : IFriendList {
  TwoFriends() {
    for (const std::uint32_t uin : {7, 8}) {
      all.push_back(make<BuddyInfo>());
      all.back()->uinKX = uin;
      all.back()->setName("<" + std::to_string(uin) + ">");
    }
  }
  const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const override { return all; }
  Ref<BuddyInfo> getBuddyInfo(std::uint32_t uin) const override {
    const auto found = std::ranges::find(all, uin, [](const auto& one) { return one->uinKX; });
    return found == all.end() ? nullptr : *found;
  }
  std::vector<Ref<BuddyInfo>> all;
};

class Closeness : public AppTest {
 protected:
  Closeness() {
    friendList = &friends;
    auto tables = levels(1);
    const std::uint32_t needed[] = {0, 100, 300, 600, 1000};
    for (std::uint16_t id = 1; const std::uint32_t experience : needed) {
      tables->closeFriend.push_back({.id = id,
                                     .experience = experience,
                                     .titile = "同" + std::to_string(id),
                                     .titile2 = "异" + std::to_string(id)});
      ++id;
    }
    tables->closeFriendCount = 5;
    ResManager::onCSResource(tables);
    user.clubLevel = 19;
    reply = [this](const cspkg::CSPkg& package) {
      cspkg::CSPkg made;
      if (package.head.cmd == cspkg::CS_CMD_DEAR_FRIEND) {
        const auto& action = *wire::chosen(*package.body.dearFriend, &CSDearFriendCmd::actionReq);
        sent = action.uin;
        auto& answer = wire::choose(made, &CSPkgBody::dearFriend).emplace();
        wire::choose(answer, &CSDearFriendCmd::actionRsp) = cspkg::CSDearFriendActionRsp{
            .type = answered ? answered : action.type, .errorCode = error, .id = action.uin.front()};
      } else if (package.head.cmd == cspkg::CS_CMD_FRD_MARRY) {
        auto& answer = wire::choose(made, &CSPkgBody::marry).emplace();
        if (marryError) {
          wire::choose(answer, &CSFrdMarryUnion::errorRsp) = marryError;
        } else if (wire::chosen(*package.body.marry, &CSFrdMarryUnion::divorceReq)) {
          wire::choose(answer, &CSFrdMarryUnion::divorceRsp) = 1;
        } else {
          wire::choose(answer, &CSFrdMarryUnion::inviteRsp) = 1;
        }
      }
      if (package.head.cmd == cspkg::CS_CMD_TIPS) {
        auto& answer = wire::choose(made, &CSPkgBody::tips).emplace();
        wire::choose(answer, &cspkg::CSTipsUnion::tipsRsp) = cspkg::CSTipsRsp{.clubExpAdd = summoned};
      }
      return std::optional(wire::makeReady(made));
    };
  }
  ~Closeness() override { friendList = nullptr; }

  std::string told() { return boxes.shown.empty() ? "" : boxes.shown.back().content; }
  void befriend(std::uint32_t uin, std::uint32_t degree) {
    close.initCloseFriends({.friendUin = {{.friendUin = uin, .value = degree, .upgradeLevel = 5}}});
    close.addDetails();
  }

  TwoFriends friends;
  CloseFriendsMgr& close = rt::the<CloseFriendsMgr>();
  std::uint8_t answered = 0, error = 1, marryError = 0;
  std::uint32_t summoned = 0;  // the experience for calling a friend back
  std::vector<std::uint32_t> sent;
};

TEST_F(Closeness, RoomGrowsWithTheClubAndTheMembership) {
  struct Case {
    int level, tier;
    std::uint32_t room;
  };
  for (const Case& each : {Case{19, 0, 1}, {20, 2, 3}, {29, 0, 2}, {30, 0, 3}, {30, 3, 5}}) {
    user.clubLevel = each.level;
    user.vipRights.level = static_cast<std::uint8_t>(each.tier);
    EXPECT_EQ(close.getMaxFriendsNum(), each.room) << each.level;
  }
}

TEST_F(Closeness, PicksStayUntilTheServerTakesTheApplication) {
  close.reqBecomeCloseFriend();
  EXPECT_EQ(told(), "请选择1~5名好友");
  EXPECT_TRUE(close.addIntoApplyList(7));
  EXPECT_FALSE(close.addIntoApplyList(8)) << "there is room for one";
  error = cspkg::CS_DEAR_FRIEND_ERROR_FULL;
  close.reqBecomeCloseFriend();
  ASSERT_TRUE(settle([&] { return told() == "您或TA的亲密好友已经达到上限"; }));
  EXPECT_TRUE(close.inApplyList(7));
  error = cspkg::CS_DEAR_FRIEND_ERROR_OK;
  close.reqBecomeCloseFriend();
  ASSERT_TRUE(settle([&] { return told() == "亲密好友申请发送成功"; }));
  EXPECT_EQ(sent, std::vector<std::uint32_t>{7});
  EXPECT_FALSE(close.inApplyList(7));
}

TEST_F(Closeness, IntimacyRaisesOneLevelAtATimeAndAsksForTheFourthOnce) {
  befriend(7, 99);
  EXPECT_EQ(close.getMaxCloseFriendLevel(), 1);
  close.addExp(7, 400);
  EXPECT_EQ(close.getMaxCloseFriendLevel(), 2);
  EXPECT_EQ(told(), "【&lt;7&gt;】与您亲密等级达到：2\n 获得亲密称号 异2");
  close.addExp(7, 1);
  close.addExp(7, 200);
  close.addExp(7, 1);
  ASSERT_EQ(boxes.shown.size(), 3u) << "the question comes once";
  answered = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_UPGRADE_AGREE;
  boxes.shown.back().yes();
  ASSERT_TRUE(settle([&] { return close.getMaxCloseFriendLevel() == 4; }));
  close.addExp(8, 100);
  EXPECT_FALSE(close.getCloseFriend(8));
}

TEST_F(Closeness, WhoHasEndedTheTieIsNoCloseFriendAnyMore) {
  befriend(7, 0);
  error = cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED;
  close.delCloseFriend(7);
  ASSERT_TRUE(settle([&] { return !close.getCloseFriend(7); }));
  EXPECT_EQ(told(), "您要删除的对象已将您从亲密好友中删除");
}

TEST_F(Closeness, ADivorceTakesItsItemAndTheIntimacy) {
  MarryMgr& marriage = rt::the<MarryMgr>();
  befriend(7, 500);
  marriage.marryStatus = cspkg::CS_MARRY_MARRIED;
  marryError = cspkg::CS_MARRY_ERROR_NO_SELF_MARRIED;
  marriage.sendDivorce(7);
  ASSERT_TRUE(settle([&] { return told() == "你已经离过婚啦"; }));
  EXPECT_EQ(close.getCloseFriend(7)->degree, 500u);
  marryError = 0;
  marriage.sendDivorce(7);
  ASSERT_TRUE(settle([&] { return marriage.marryStatus == cspkg::CS_MARRY_SINGLE; }));
  EXPECT_EQ(close.getCloseFriend(7)->degree, 0u);
  EXPECT_EQ(close.getCloseFriend(7)->level, 1u);
}

TEST_F(Closeness, InvitationsGoToThePickedFriendsOnce) {
  MarryMgr& marriage = rt::the<MarryMgr>();
  marriage.sendInvite();
  EXPECT_EQ(told(), "当前没有选中任何好友哦");
  EXPECT_TRUE(asked.empty());
  marriage.addIntoApplyList(7);
  marriage.addIntoApplyList(7);
  marriage.sendInvite();
  ASSERT_TRUE(settle([&] { return marriage.hasInvited(7); }));
  marriage.sendInvite();
  EXPECT_EQ(told(), "当前没有选中任何好友哦");
}

TEST_F(Closeness, CallingAFriendBackBringsExperienceToTheFirst) {
  SummonTip tip;
  summoned = SummonTip::kTooLate;
  tip.sendTip(7);
  ASSERT_TRUE(settle([&] { return told() == "手慢了哦，好友已被召唤过了哦"; }));
  EXPECT_EQ(user.clubExp, 0);
  summoned = 30;
  tip.sendTip(7);
  EXPECT_TRUE(settle([&] { return user.clubExp == 30; }));
}

TEST(CloseFriendsClub, HasABadgeForAsLongAsThePlayerIsThere) {
  constexpr std::uint32_t kClose = 640320005, kOther = 640320006;
  Playing game;
  ASSERT_TRUE(game.enterClub("88888"));
  ASSERT_TRUE(game.until([] { return friendList->getBuddyInfo(kClose) != nullptr; }));
  rt::the<CloseFriendsMgr>().addNewFrd(kClose);
  const auto badge = [] { return InterfaceMgr::g_ui->getUI(UIDefines::UIID_CLOSEFRIEND_HOME) != nullptr; };
  ASSERT_TRUE(visit(game, kClose));
  EXPECT_TRUE(game.until(badge));
  ASSERT_TRUE(visit(game, kOther));
  EXPECT_TRUE(game.until([&] { return !badge(); }));
  ASSERT_TRUE(visit(game, kClose));
  EXPECT_TRUE(game.until(badge));
  ASSERT_TRUE(goHome(game));
  EXPECT_TRUE(game.until([&] { return !badge(); }));
}

}  // namespace
}  // namespace velora
