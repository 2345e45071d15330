/*
 * Checks the friend list as the game receives it: who stands in it and in which order, and what is
 * told of accounts asked for by number. Two players enter one after the other and the later one,
 * 10001, does the asking, while a third account exists in the world without having signed in.
 * Requests go through AskingTest's answer(), but avatars are set directly in the world.
 */
#include "features/friends/friends.schema.h"

#include <set>

#include "app/GDef.h"
#include "sandbox/AskingTest.h"
#include "sandbox/People.h"

namespace velora::sandbox {
namespace {

using cspkg::CSFriendListCmd;

class Friends : public AskingTest {
 protected:
  template <class Request, class Answer>
  auto friends(Request CSFriendListCmd::*request, const typename Request::Value& value,
               Answer CSFriendListCmd::*reply) {
    return answer(&cspkg::CSPkgBody::friendList, request, value, reply);
  }
  // The account is signed in before it asks for its club. The avatar is set directly afterwards,
  // because the list test expects one other than 0 for every entry.
  void enter(std::uint32_t uin) {
    JVTUtil::instance().setUserInfo(uin, accounts.signIn(uin));
    answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
    server.change([uin](World& world) { world.player(uin).character.avatarId = 1; });
  }
};

TEST_F(Friends, AreTheKingTheOfficialAccountThePlayerAndAllOthers) {
  enter(10002);
  enter(10001);
  server.change([](World& world) { world.player(10003); });  // has never signed in
  const auto list = friends(&CSFriendListCmd::getPubBriefReq, 1, &CSFriendListCmd::getPubBfiefRsp);
  ASSERT_TRUE(list);
  const auto& all = list->friendInfo;
  ASSERT_EQ(all.size(), 23u);
  EXPECT_EQ(all[1].friendUin, GDef::TECHER_MIREL);
  EXPECT_EQ(all[2].friendUin, 10001u);
  EXPECT_EQ(all.back().friendUin, 10002u);
  std::set<std::uint32_t> uins;
  for (const auto& each : all) {
    EXPECT_TRUE(uins.insert(each.friendUin).second) << each.friendUin << " stands there twice";
    EXPECT_NE(each.friendAvatar, 0u) << each.friendUin;
    // Entry 0 has to be at least as comfortable as every neighbour, which is what makes it the
    // king.
    if (isNeighbour(each.friendUin)) {
      EXPECT_LE(each.friendClubComfort, all[0].friendClubComfort) << each.friendName;
    }
  }
  const auto own = friends(&CSFriendListCmd::getPrivBriefReq, 1, &CSFriendListCmd::getPrivBfiefRsp);
  ASSERT_TRUE(own && own->friendInfo.size() == 1);
  EXPECT_EQ(own->friendInfo[0].friendUin, all[0].friendUin) << "gifts can go to the king";
}

TEST_F(Friends, TellWhoTheyAre) {
  const std::uint32_t friendly = 640320008, nobody = 77777;
  const auto details = friends(&CSFriendListCmd::getMoreDetailReq, {.friendUin = {friendly, nobody}},
                               &CSFriendListCmd::getMoreDetailRsp);
  ASSERT_TRUE(details && details->friendInfo.size() == 2);
  EXPECT_EQ(details->friendInfo[0].friendName, "<粉红>公主>_<");
  EXPECT_EQ(details->friendInfo[1].friendName, "");
  EXPECT_EQ(details->friendInfo[1].friendHeadImg, "res/actor/portrait.png");
}

}  // namespace
}  // namespace velora::sandbox
