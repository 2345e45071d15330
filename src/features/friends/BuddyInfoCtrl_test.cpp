// The one list that is made of the server's two, and what changes in it.

#include "features/friends/BuddyInfoCtrl.h"

#include "app/AppTest.h"
#include "app/GDef.h"
#include "app/TimeUtil.h"

namespace velora {
namespace {

using cspkg::CSFriendListCmd;
using cspkg::CSPkgBody;

// Plays the server for the friend list. Tests set the fields below and the replies are built from
// them at the time of asking, so a list changed between two loads arrives with the second.
class Friends : public AppTest {
 protected:
  struct Entry {
    std::uint32_t uin, comfort;
    std::string name = "n";
  };
  static cspkg::CSFriendListBriefInfo list(const std::vector<Entry>& entries) {
    cspkg::CSFriendListBriefInfo brief;
    for (const Entry& each : entries) {
      auto& one = brief.friendInfo.emplace_back();
      one.friendUin = each.uin;
      one.friendClubComfort = each.comfort;
      one.friendName = each.name;
      one.friendHeadImg = "x.png";
    }
    return brief;
  }

  Friends() {
    user.userid = 1;
    reply = [this](const cspkg::CSPkg& asked) -> std::optional<cspkg::CSPkg> {
      const auto& what = *asked.body.friendList;
      cspkg::CSPkg made;
      auto& answer = wire::choose(made, &CSPkgBody::friendList).emplace();
      if (wire::chosen(what, &CSFriendListCmd::getPubBriefReq)) {
        wire::choose(answer, &CSFriendListCmd::getPubBfiefRsp) = list(publicList);
      } else if (wire::chosen(what, &CSFriendListCmd::getPrivBriefReq)) {
        if (privateList) {
          wire::choose(answer, &CSFriendListCmd::getPrivBfiefRsp) = list(*privateList);
        } else {
          // Stands for a refusal: the answer is readable but carries no private list.
          wire::choose(answer, &CSFriendListCmd::padMoreDetailErrorRsp) = 0;
        }
      } else {
        const auto& uins = wire::chosen(what, &CSFriendListCmd::getMoreDetailReq)->friendUin;
        batches.push_back(uins.size());
        // Runs after the request has gone out and before its answer is made, so a test can change
        // an entry in between.
        if (meanwhile) meanwhile();
        auto& details = wire::choose(answer, &CSFriendListCmd::getMoreDetailRsp).emplace();
        for (const std::uint32_t uin : uins) {
          // Whoever is `nobody` is left out of the answer altogether, which differs from coming
          // back with an empty name.
          if (uin != nobody)
            details.friendInfo.push_back({uin, late.empty() ? "" : late + std::to_string(uin), picture});
        }
      }
      return wire::makeReady(made);
    };
  }
  void load() {
    bool done = false;
    // Ends the listener on return, as it writes to a local variable. The wait ends with the first
    // signal, when names may still be on their way.
    Scope waiting;
    friends.changed.listen(waiting, [&] { done = true; });
    friends.sendGetAllInfo();
    ASSERT_TRUE(settle([&] { return done; }));
  }
  std::string order() {
    std::string all;
    for (const auto& each : friends.getBuddiesInfo()) {
      all += std::to_string(each->uinKX) + (each->buddyType == BuddyInfo::TYPE_PRIVATE ? "p " : " ");
    }
    return all;
  }

  std::vector<Entry> publicList;
  // Starts as an empty list, not as a missing one, which would mean a refusal.
  std::optional<std::vector<Entry>> privateList{std::in_place};
  std::uint32_t nobody = 0;
  std::vector<std::size_t> batches;
  std::string picture = "y.png", late = "late";
  std::function<void()> meanwhile;  // while names are on their way
  BuddyInfoCtrl friends;
};

TEST_F(Friends, StandInOneOrderAndOnce) {
  constexpr std::uint32_t kOfficial = GDef::TECHER_MIREL;
  publicList = {{9, 50}, {1, 10}, {2, 30}, {kOfficial, 1}, {3, 70}};
  privateList = {{{2, 30}, {4, 20}}};
  load();
  // 9 leads as the first public entry although 3 has more comfort, and the official one follows in
  // spite of its 1. The rest goes by 70, 30, 20, 10, and 2 is there once, as private.
  EXPECT_EQ(order(), "9 640315927 3 2p 4p 1 ");
  EXPECT_EQ(friends.getBuddyInfo(kOfficial)->name(), "Mirelle老师");
  EXPECT_EQ(friends.getBuddiesNum(), 5);
  EXPECT_FALSE(friends.isKingFriend());
  EXPECT_FALSE(friends.canSetSpyInKing(9));

  user.clubComfort = 60;
  fire(EventDef::UI_UPDATE_COMFORT);
  // Own comfort 60 falls between 70 and 30, which makes the player fourth, counted from one with
  // the king.
  EXPECT_EQ(order(), "9 640315927 3 1 2p 4p ");
  EXPECT_EQ(friends.getMyInfo()->seqNum, 4);

  privateList = {{{9, 50}}};
  load();
  EXPECT_TRUE(friends.isKingFriend());
  EXPECT_TRUE(friends.canSetSpyInKing(9));
  // The king's private entry only marks him as a friend and adds no second card. The player is
  // last again, since the new entries take the comfort 10 from the list.
  EXPECT_EQ(order(), "9 640315927 3 2 1 ");
  privateList.reset();
  publicList = {{9, 50}, {5, 1}};
  load();
  EXPECT_EQ(order(), "9 5 ") << "a refused list stays as it was";
}

TEST_F(Friends, WithoutNamesAreAskedForInTens) {
  publicList = {{100, 999}};
  // Makes 24 friends without names, 101 to 124, with comfort falling from 99 to 76, so they are
  // queued in the order of their uins.
  for (std::uint32_t uin = 101; uin < 125; ++uin) publicList.push_back({uin, 200 - uin, ""});
  nobody = 101;
  listen(scope, EventDef::BUDDY_INFO_LOADED, [&] { friends.askDetails({102}); });  // who works for the player
  load();
  // The list is shown before the names come, and the uin stands in for the missing one.
  EXPECT_EQ(friends.getBuddyInfo(102)->name(), "102");
  const auto pass = [&] {
    // As long as the pause between two batches; the frame then lets the timer send the next one.
    clock.advance(200);
    runtime.frame();
    settle([&] { return runtime.http().underWay() == 0; });
  };
  // More rounds than the three batches need, so that a repeated request would show up as a fourth.
  for (int i = 0; i < 5; ++i) pass();
  EXPECT_EQ(batches, (std::vector<std::size_t>{10, 10, 4})) << "an unknown one is asked for once";
  EXPECT_EQ(friends.getBuddyInfo(102)->name(), "late102");
  EXPECT_FALSE(friends.getBuddyInfo(101)->hasDetail());
}

TEST_F(Friends, WhoseNamesCameEmptyAreAskedForWithTheNextList) {
  publicList = {{9, 50}, {5, 1, ""}};
  late = "";
  load();
  EXPECT_TRUE(settle());
  EXPECT_FALSE(friends.getBuddyInfo(5)->hasDetail());
  // The empty name is in details_ by now and would block another request if the next merge didn't
  // drop it first.
  late = "late";
  load();
  EXPECT_TRUE(settle([&] { return friends.getBuddyInfo(5)->name() == "late5"; }));
}

TEST_F(Friends, KeepANameThatCameBeforeAnEmptyAnswer) {
  publicList = {{9, 50}, {5, 1, ""}};
  late = "";
  // The friend gets a name while the request is out, and the answer then brings an empty one.
  meanwhile = [&] { friends.getBuddyInfo(5)->setName("Ann"); };
  load();
  EXPECT_TRUE(settle());
  EXPECT_EQ(friends.getBuddyInfo(5)->name(), "Ann");
  EXPECT_EQ(friends.detailOf(5).name, "Ann");
}

TEST_F(Friends, WithoutAHeadPictureAreAskedForOnce) {
  constexpr std::uint32_t kWorker = 200;
  picture = "";
  // Each answer fires this event, so the listener asks for the same uin again every time.
  listen(scope, EventDef::BUDDY_INFO_LOADED, [&] { friends.askDetails({kWorker}); });
  friends.askDetails({kWorker});
  EXPECT_TRUE(settle()) << "asks without end";
  EXPECT_EQ(friends.detailOf(kWorker).name, "late200");
}

TEST_F(Friends, AreFoundByPartsOfTheirNames) {
  publicList = {{9, 50, "king"}, {2, 40, "xaby"}, {3, 30, "AB"}, {124, 20, ""}};
  load();
  int redrawn = 0;
  friends.changed.listen(scope, [&] { ++redrawn; });
  const auto found = [&] { return friends.getSearchBuddiesInfo().size(); };
  EXPECT_FALSE(friends.searchFriends("")) << "nobody has looked for anything yet";
  // Case matters: "xaby" matches and "AB" does not.
  EXPECT_TRUE(friends.searchFriends("ab"));
  EXPECT_FALSE(friends.searchFriends("ab"));
  ASSERT_EQ(found(), 1u);
  EXPECT_EQ(friends.getSearchBuddiesInfo()[0]->uinKX, 2u);
  EXPECT_TRUE(friends.searchFriends("12"));
  EXPECT_EQ(found(), 1u) << "by the number that stands for a name";
  EXPECT_TRUE(friends.searchFriends(""));
  EXPECT_EQ(found(), 4u);
  friends.searchFriends("ab");
  friends.delBuddyInfo(9);
  EXPECT_EQ(order(), "2 3 124 ");
  EXPECT_EQ(found(), 3u) << "which ends the search";
  // Three new searches, the repeated "ab" after them and the removal make five; the two searches
  // that returned false sent nothing.
  EXPECT_EQ(redrawn, 5);
}

TEST_F(Friends, AreFreeAfterTwelveHours) {
  publicList = {{9, 50}, {2, 30}, {3, 20}};
  load();
  TimeUtil::adjustServerTime(100'000);
  for (const std::uint32_t uin : {2, 3}) friends.getBuddyInfo(uin)->hireByKX = wire::UInt64(0, 7);
  // Exactly twelve hours have passed for 2, and one second less for 3.
  friends.getBuddyInfo(2)->startEmployTime = 100'000 - 43'200;
  friends.getBuddyInfo(3)->startEmployTime = 100'001 - 43'200;
  fire(EventDef::CLIENT_SECOND_TIMER);
  EXPECT_FALSE(friends.getBuddyInfo(2)->isHired());
  EXPECT_TRUE(friends.getBuddyInfo(3)->isHired());
}

}  // namespace
}  // namespace velora
