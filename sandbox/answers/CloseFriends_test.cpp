// When a close friendship begins and ends. Two players take turns here.

#include "features/friends/codes.schema.h"
#include "features/friends/friends.schema.h"
#include "features/friends/marriage.schema.h"
#include "features/messages/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/Closeness.h"

namespace velora::sandbox {
namespace {

using cspkg::CSPkgBody;

// Plays both sides of a close friendship against the sandbox server and checks the error codes,
// the message and the levels that follow. act signs in as the given player before it sends an
// action, while closest reads the level from the world without signing in. The steps within a test
// build on one another, so their order matters.
class CloseFriends : public AskingTest {
 protected:
  static constexpr std::uint32_t kOne = 10001, kOther = 55555, kThird = 66666;
  static constexpr int kApply = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_APPLY,
                       kAgree = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_AGREE,
                       kEnd = cspkg::CS_MSGTYPE_DEAR_FRIEND_MSG_DIMISS;

  CloseFriends() {
    server.change([](World& world) { world.player(kOne); });  // has been here before
  }
  void as(std::uint32_t player) { JVTUtil::instance().setUserInfo(player, accounts.signIn(player)); }
  /// The result of what `player` does about somebody.
  int act(std::uint32_t player, int type, std::vector<std::uint32_t> uins) {
    as(player);
    const auto told = answer(&CSPkgBody::dearFriend, &cspkg::CSDearFriendCmd::actionReq,
                             {.type = static_cast<std::uint8_t>(type), .uin = std::move(uins)},
                             &cspkg::CSDearFriendCmd::actionRsp);
    // A result of 0 can also mean that no response came at all.
    return told ? static_cast<int>(told->errorCode) : 0;
  }
  std::uint32_t closest(std::uint32_t player) {
    std::uint32_t level = 0;
    server.change([&](World& world) { level = world.the<Closeness>().highest(world.player(player)); });
    return level;
  }
};

TEST_F(CloseFriends, BeginWhenOneAsksAndTheOtherAgrees) {
  EXPECT_EQ(act(kOther, kAgree, {kOne}), cspkg::CS_DEAR_FRIEND_ERROR_GENERAL) << "nobody has asked";
  // A player is no friend of their own, so the second uin fails, and the question to the first
  // must go with it. Otherwise the agreement on the next line would succeed.
  EXPECT_EQ(act(kOne, kApply, {kOther, kOne}), cspkg::CS_DEAR_FRIEND_ERROR_NOT_FRIEND);
  EXPECT_EQ(act(kOther, kAgree, {kOne}), cspkg::CS_DEAR_FRIEND_ERROR_GENERAL) << "all were asked, or none";
  EXPECT_EQ(act(kOne, kApply, {kOther}), cspkg::CS_DEAR_FRIEND_ERROR_OK);

  as(kOther);
  using Cmd = cspkg::CSMessageCmd;
  answer(&CSPkgBody::message, &Cmd::getAllReq, 0, &Cmd::getAllRsp);
  const auto inbox = answer(&CSPkgBody::message, &Cmd::msgInfoReq, 1, &Cmd::msgInfoRsp)->messageIn;
  // This must stop the test when it fails, since the next line reads the first entry.
  ASSERT_EQ(inbox.frdMsg.msgs.size(), 1u) << "taking all that messages bring leaves the question there";
  EXPECT_EQ(inbox.frdMsg.msgs[0].opUin.low(), kOne);

  EXPECT_EQ(act(kOther, kAgree, {kOne}), cspkg::CS_DEAR_FRIEND_ERROR_OK);
  // The two have done nothing for each other yet, so this is the level for an intimacy of 0.
  EXPECT_EQ(std::pair(closest(kOne), closest(kOther)), std::pair(1u, 1u));
  EXPECT_EQ(act(kOne, kApply, {kOther}), cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_BEEN);
  // The asked player's one place is taken by kOther, and mayBegin looks at both sides for room.
  EXPECT_EQ(act(kThird, kApply, {kOne}), cspkg::CS_DEAR_FRIEND_ERROR_FULL) << "a new club has room for one";
}

TEST_F(CloseFriends, EndForBothAtOnce) {
  act(kOne, kApply, {kOther});
  act(kOther, kAgree, {kOne});
  EXPECT_EQ(act(kOne, kEnd, {kOther}), cspkg::CS_DEAR_FRIEND_ERROR_OK);
  // The level is 0 only without friends here, so one request has cleared both lists.
  EXPECT_EQ(std::pair(closest(kOne), closest(kOther)), std::pair(0u, 0u));
  EXPECT_EQ(act(kOther, kEnd, {kOne}), cspkg::CS_DEAR_FRIEND_ERROR_ALREADY_DISMISSED);
}

TEST_F(CloseFriends, AreNotCloseEnoughToMarry) {
  const auto propose = [this](std::uint32_t player, std::uint32_t mate) {
    as(player);
    // A refused proposal still brings errorRsp, so the answer is read without a check.
    return *answer(&CSPkgBody::marry, &cspkg::CSFrdMarryUnion::proposalReq, {.context = "?", .uin = mate},
                   &cspkg::CSFrdMarryUnion::errorRsp);
  };
  // The cases follow the order of the checks: kOne's own level is too low, then kThird's is enough
  // but kOne's is not, and with 88888 both are, which leaves closeness as the reason.
  EXPECT_EQ(propose(kOne, kThird), cspkg::CS_MARRY_ERROR_LOW_LEVEL_SELF);
  EXPECT_EQ(propose(kThird, kOne), cspkg::CS_MARRY_ERROR_LOW_LEVEL_FRD);
  EXPECT_EQ(propose(kThird, 88888), cspkg::CS_MARRY_ERROR_LOW_CLOSE);
}

}  // namespace
}  // namespace velora::sandbox
