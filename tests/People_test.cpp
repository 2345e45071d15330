// Those who live in the world from the beginning: the neighbours in the lists of friends, and the accounts
// for looking at things, in whose clubs the game and the world agree.

#include <gtest/gtest.h>

#include "app/GDef.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "core/MobileLoaderManager.h"
#include "features/friends/friends.schema.h"
#include "features/friends/visit.schema.h"
#include "runtime/display/Picture.h"
#include "sandbox/People.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using cspkg::CSFriendListCmd;
using sandbox::Role;

/// Somebody in their club.
struct InClub : Playing {
  explicit InClub(const std::string& account) {
    if (account == "10001") {
      servers->game.change([](sandbox::World& world) { world.player(10001).character.avatarId = 1; });
    }
    signIn(account);
    EXPECT_TRUE(until([] { return InterfaceMgr::g_map && InterfaceMgr::g_map->gameRunning(); })) << texts();
  }

  /// What the server answers; none when it refuses.
  template <class Request, class Reply>
  std::optional<typename Reply::Value> answer(Request CSFriendListCmd::*request,
                                              const typename Request::Value& value,
                                              Reply CSFriendListCmd::*reply) {
    std::optional<typename Reply::Value> answered;
    bool done = false;
    ask(
        scope, &cspkg::CSPkgBody::friendList, request, value, reply,
        [&](const typename Reply::Value* answer) {
          if (answer) answered = *answer;
          done = true;
        },
        "test");
    EXPECT_TRUE(until([&] { return done; }));
    return answered;
  }
  Scope scope;
};

class Comfort : public testing::TestWithParam<const char*> {};
TEST_P(Comfort, IsTheSameForTheGameAndTheWorld) {
  InClub game(GetParam());
  GameUser& user = *InterfaceMgr::g_user;
  user.clubComfort = 0;
  user.setCalComfort();
  std::uint32_t comfort = 0;
  game.servers->game.change([&](sandbox::World& world) {
    comfort = world.comfort(world.player(static_cast<std::uint32_t>(std::stoul(GetParam()))));
  });
  EXPECT_EQ(static_cast<std::uint32_t>(user.clubComfort), comfort);
  EXPECT_GT(comfort, 0u);
}
INSTANTIATE_TEST_SUITE_P(All, Comfort, testing::Values("10001", "55555", "66666", "88888"),
                         [](const auto& each) { return "Account" + std::string(each.param); });

TEST(Friends, AreTheKingTheOfficialAccountThePlayerAndAllOthers) {
  InClub game("10001");
  game.servers->game.change([](sandbox::World& world) { world.player(10002); });  // has never signed in
  const auto list = game.answer(&CSFriendListCmd::getPubBriefReq, 1, &CSFriendListCmd::getPubBfiefRsp);
  ASSERT_TRUE(list);
  const auto& friends = list->friendInfo;
  ASSERT_EQ(friends.size(), 22u);
  EXPECT_EQ(friends[1].friendUin, GDef::TECHER_MIREL);
  EXPECT_EQ(friends[2].friendUin, 10001u);
  std::set<std::uint32_t> uins;
  for (const auto& each : friends) {
    EXPECT_TRUE(uins.insert(each.friendUin).second) << each.friendUin << " stands there twice";
    if (!sandbox::isNeighbour(each.friendUin)) continue;
    EXPECT_LE(each.friendClubComfort, friends[0].friendClubComfort) << each.friendName;
    EXPECT_NE(each.friendAvatar, 0u) << each.friendName;
  }
  const auto own = game.answer(&CSFriendListCmd::getPrivBriefReq, 1, &CSFriendListCmd::getPrivBfiefRsp);
  ASSERT_TRUE(own && own->friendInfo.size() == 1);
  EXPECT_EQ(own->friendInfo[0].friendUin, friends[0].friendUin) << "gifts can go to the king";
}

TEST(Friends, TellWhoTheyAreAndShowTheirClubs) {
  InClub game("10001");
  const auto details =
      game.answer(&CSFriendListCmd::getMoreDetailReq, {.friendCount = 2, .friendUin = {640320008, 77777}},
                  &CSFriendListCmd::getMoreDetailRsp);
  ASSERT_TRUE(details && details->friendInfo.size() == 2);
  EXPECT_EQ(details->friendInfo[0].friendName, "<粉红>公主>_<");
  EXPECT_EQ(details->friendInfo[1].friendName, "");
  EXPECT_EQ(details->friendInfo[1].friendHeadImg, "res/actor/portrait.png");

  const auto club =
      game.answer(&CSFriendListCmd::getOneFriendReq, 640320008, &CSFriendListCmd::getOneFriendRsp);
  ASSERT_TRUE(club);
  EXPECT_EQ(club->uin, 640320008u);
  EXPECT_GT(club->clubDecoration.items.size(), 20u);
  const auto nobody =
      game.answer(&CSFriendListCmd::getOneFriendReq, 77777, &CSFriendListCmd::getOneFriendRsp);
  EXPECT_TRUE(!nobody || nobody->uin != 77777);
  game.servers->game.change([](sandbox::World& world) { EXPECT_FALSE(world.knows(77777)); });
}

TEST(Friends, HavePicturesOnTheFileServer) {
  Playing game;
  Scope scope;
  std::string address = game.servers->files.address();
  address.resize(address.find("/mobileRes"));
  int arrived = 0;
  for (const sandbox::Person& person : sandbox::people()) {
    const std::string uin = std::to_string(person.uin);
    MobileLoaderManager::getBitmapLoader(
        scope, address + "/plexa/" + uin + "/" + uin + "/100",
        [&](const Ref<rt::PictureData>& picture) { arrived += picture != nullptr; });
  }
  EXPECT_TRUE(game.until([&] { return arrived == static_cast<int>(sandbox::people().size()); })) << arrived;
}

}  // namespace
}  // namespace velora
