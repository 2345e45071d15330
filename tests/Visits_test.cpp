// Into friends' clubs and home again, and whatever may come between.

#include "actors/Actor.h"
#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/StaffRules.h"
#include "club/GameFloor.h"
#include "core/EventCenter.h"
#include "features/friends/BuddyController.h"
#include "features/friends/IVisits.h"
#include "features/friends/VisitGifts.h"
#include "features/staff/hire.schema.h"
#include "runtime/KeptPicture.h"
#include "shell/Drops.h"
#include "shell/GameScreen.h"
#include "shell/legacy/UINumber.h"
#include "tests/OtherPlayer.h"
#include "tests/Visiting.h"
#include "ui/trelis/Label.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// Follows a visit from the request to the club that is shown, and back. Each test signs in, sets
// how the server answers friend requests, begins a visit and compares three things: whose club is
// shown, its layout, and the player's money or bag against the server's own record. The game
// counts as away from home as soon as a visit begins, while the old club is still shown until the
// answer has come. Many tests put something into that gap, such as a failure, a second request or
// a tap on the way home, and check that a visit's gift is booked exactly once.
constexpr std::uint32_t kFriend = 640320008, kOther = 640320011;

class Visits : public testing::Test {
 protected:
  void SetUp() override { enter("10001"); }
  // SetUp has signed in already, so a test that wants another account gets a restarted game. The
  // list of friends is waited for because the tests read it, and visits begin from it.
  void enter(const std::string& account) {
    if (InterfaceMgr::g_user->userid != 0) game.restart();
    ASSERT_TRUE(game.enterClub(account));
    ASSERT_TRUE(game.until([] { return !g_friendList->getBuddiesInfo().empty(); }));
  }

  sandbox::GameServer& server() { return game.servers->game; }
  using Manner = sandbox::GameServer::Manner;
  // Touches this one command, so polls and other requests are answered as usual while a visit is
  // in trouble.
  void behave(Manner manner) { server().behave(cspkg::CS_CMD_FRIEND_LIST, manner); }
  // Read from the server's world and not from the game, so that a gift booked twice or not at all
  // shows as a difference.
  std::uint32_t moneyOf(std::uint32_t uin) {
    std::uint32_t money = 0;
    server().change([&](sandbox::World& world) { money = world.player(uin).money; });
    return money;
  }
  static auto club() { return ClubContent::capture(*InterfaceMgr::g_map).layout; }
  static bool isAtHome() { return InterfaceMgr::g_buddy->isAtHome(); }
  static std::uint32_t shown() { return g_visits->clubUinKX(); }

  Playing game;
};

TEST_F(Visits, TakeNothingAlongAndShowTheOtherClubWhole) {
  GameScreen::all().at(std::string(UIDefines::UIID_EXCHANGE))();
  game.settle();
  // Two windows with the same id are open now. Leaving has to close both, not just the first that
  // is found.
  ASSERT_TRUE(InterfaceMgr::g_ui->showUI(UIDefines::UIID_EXCHANGE)) << "once more";
  ASSERT_EQ(InterfaceMgr::g_ui->getAllUI(UIDefines::UIID_EXCHANGE).size(), 2u);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  // The visit is already under way here, so windows opened in the meantime are put to the test
  // too: the bar stays, the wine dialog goes.
  InterfaceMgr::g_nuiDialog->showNUI<BuddyController>();
  GameScreen::all().at("WineMain")();
  ASSERT_TRUE(game.until([] { return shown() == kFriend; }));
  const auto isKept = [] { return rt::the<rt::KeptPicture>().until.active(); };
  // A picture of the old club covers the new one at first. It has to give way within the short
  // limit below, and the floor must be drawn by then.
  EXPECT_TRUE(isKept()) << "the window still shows the own club";
  ASSERT_TRUE(game.until([&] { return !isKept(); }, 2));
  EXPECT_TRUE(InterfaceMgr::g_map->gameFloor().isShown());
  game.settle();
  EXPECT_FALSE(game.control("WineMainDialog"));
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_EXCHANGE));
  EXPECT_TRUE(game.control("BuddyController")) << "the bar leads on to the next friend";
}

TEST_F(Visits, BookWhatLiesOnTheFloorWithoutAWord) {
  const auto numbers = [] {
    const auto& flying = InterfaceMgr::g_ui->children();
    return std::ranges::count_if(
        flying, [](const auto& each) { return dynamic_cast<const UINumber*>(each.get()) != nullptr; });
  };
  // The amount is held first and then dropped, as the game does with a guest's money. Booking the
  // drop has to clear the hold again, hence the 0 at the end.
  const auto drop = [] {
    user().holdMoney(1000);
    rt::the<Drops>().add({5, 5}, dropMoney(1000, {}));
  };
  game.settle();
  drop();
  fire(EventDef::REMOVE_ALL_DROP);
  ASSERT_EQ(numbers(), 1) << "at home the player sees it";
  // The number from the trial at home must be gone, or the count after the visit begins could not
  // tell the two apart.
  game.pass(2000);
  ASSERT_EQ(numbers(), 0);
  drop();
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  ASSERT_TRUE(game.until([] { return shown() == kFriend; }));
  EXPECT_EQ(numbers(), 0);
  EXPECT_EQ(rt::the<Drops>().count(), 0u);
  EXPECT_EQ(user().clubTempMoney, 0u);
}

TEST_F(Visits, KeepTheLastPictureForAShortWhileHoweverOftenThePlayerGoesOn) {
  constexpr int kNoPictures = 999;
  bool isSeen = false;
  // A new map every 500 ms, looked at in steps of 100. If each map began the waiting anew without
  // end, the picture would cover all four, two seconds in all.
  for (int times = 0; times < 4; ++times) {
    map().createMap(kNoPictures, 10, 10);
    for (int i = 0; i < 5; ++i) {
      game.pass(100);
      isSeen = isSeen || !rt::the<rt::KeptPicture>().until;
    }
  }
  EXPECT_TRUE(isSeen);
}

TEST_F(Visits, LeadFromOneFriendToTheNextAndHomeToAnUnchangedClub) {
  const auto own = club();
  const std::uint32_t money = InterfaceMgr::g_user->clubMoney;
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_FALSE(isAtHome());
  EXPECT_TRUE(game.control("button_returnHome"));
  EXPECT_FALSE(game.control("MobileMainHud"));
  server().change([&](sandbox::World& world) {
    const auto& there = world.player(kFriend).decoration.items;
    EXPECT_EQ(club().items.size(), there.size()) << "each piece stands there";
    EXPECT_EQ(game.control<trelis::Label>("label_shehua")->text(),
              std::to_string(world.comfort(world.player(kFriend))));
  });
  EXPECT_GT(InterfaceMgr::g_user->clubMoney, money);

  // Straight from one friend to the next, without going home in between.
  ASSERT_TRUE(g_visits->enterBuddyHome(kOther, ""));
  const auto comesIn = [](const auto& person) {
    return person->getUinKX() == 10001 &&
           person.template as<Actor>()->getActorName() == g_friendList->getMyInfo()->name();
  };
  EXPECT_TRUE(game.until([&] {
    return shown() == kOther && std::ranges::any_of(InterfaceMgr::g_map->getActorList(), comesIn);
  })) << "the player comes in, by name";
  ASSERT_TRUE(game.tap("button_returnHome"));
  ASSERT_TRUE(game.until([&] { return isAtHome() && isFurnished(); }));
  EXPECT_EQ(club(), own);
  EXPECT_EQ(shown(), 10001u);
  EXPECT_TRUE(game.control("MobileMainHud"));
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, moneyOf(10001));
}

TEST_F(Visits, AreOpenToWhoeverPlaysInTheWorld) {
  constexpr std::uint32_t kStranger = 88888, kNobody = 99999;  // the first has not signed in yet
  ASSERT_FALSE(g_friendList->getBuddyInfo(kStranger));
  ASSERT_TRUE(visit(game, kStranger));
  const FriendClub there = g_visits->friendClub();
  EXPECT_EQ(there.clubName, "88888");
  EXPECT_EQ(there.clubLevel, 80);
  server().change([&](sandbox::World& world) {
    EXPECT_EQ(there.clubComfort, static_cast<int>(world.comfort(world.player(kStranger))));
    EXPECT_EQ(club().items.size(), world.player(kStranger).decoration.items.size());
  });
  // The request can be sent, so this is true even for an account that doesn't exist. The refusal
  // comes later, and the player stays with the stranger.
  ASSERT_TRUE(g_visits->enterBuddyHome(kNobody, ""));
  ASSERT_TRUE(game.until([] { return g_visits->canEnterPartyFromBuddy(); }));
  EXPECT_TRUE(game.sees("请稍后再试"));
  EXPECT_EQ(shown(), kStranger);
}

TEST_F(Visits, ThatFailEndWhereTheyBegan) {
  // Eight failures: four manners from the own club, and the same four from a friend's.
  for (const std::uint32_t from : {10001u, kFriend}) {
    if (from == kFriend) {
      ASSERT_TRUE(visit(game, kFriend));
    }
    const auto before = club();
    for (const Manner manner : {Manner::Failing, Manner::Rubbish, Manner::Unheard, Manner::Silent}) {
      behave(manner);
      ASSERT_TRUE(g_visits->enterBuddyHome(kOther, ""));
      EXPECT_FALSE(g_visits->enterBuddyHome(640320001, "")) << "one at a time";
      // Being on the way counts as not at home, even though the next line still finds the old club
      // shown.
      EXPECT_FALSE(isAtHome());
      EXPECT_EQ(shown(), from);
      // An event that refreshes the own club's HUD must not bring its buttons back while the
      // player is leaving.
      fire(EventDef::UPDATE_CLUB_LEVEL);
      ASSERT_TRUE(game.until([] { return g_visits->canEnterPartyFromBuddy(); }, 16));
      EXPECT_TRUE(game.sees("请稍后再试"));
      EXPECT_EQ(shown(), from);
      EXPECT_EQ(club(), before);
      EXPECT_EQ(game.control("MobileMainHud") != nullptr, from == 10001);
      EXPECT_EQ(game.control("button_kuojianright") != nullptr, from == 10001) << "the own club can grow";
      behave(Manner::Answering);
      game.settle();
      // In some of these cases the server may have booked the gift although the visit failed. Once
      // it answers again, the game has to catch up with it.
      EXPECT_EQ(InterfaceMgr::g_user->clubMoney, moneyOf(10001)) << static_cast<int>(manner);
      // Gives the notice time to go, since the next round looks for the same words.
      game.pass(3000);
    }
  }
}

TEST_F(Visits, CanBeGivenUpAndTheirGiftCountsAllTheSame) {
  const auto own = club();
  behave(Manner::Late);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  ASSERT_TRUE(game.until([&] { return server().silent(); }));
  ASSERT_TRUE(game.tap("button_banjia"));
  game.settle();
  EXPECT_FALSE(game.control("closeBtn")) << "nobody moves while leaving";
  ASSERT_TRUE(game.tap("button_returnHome"));
  // Checked without waiting: giving up a visit takes effect at once and needs no answer from the
  // server.
  EXPECT_TRUE(isAtHome());
  EXPECT_TRUE(game.control("MobileMainHud"));
  behave(Manner::Answering);
  // The late answer has arrived by now. It may book the gift, but must not carry the player off to
  // the friend after all.
  ASSERT_TRUE(game.until([] { return rt::the<VisitGifts>().giftOf(kFriend) == VisitGifts::None; }));
  game.settle();
  EXPECT_TRUE(isAtHome());
  EXPECT_EQ(club(), own);
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, moneyOf(10001));
  ASSERT_TRUE(visit(game, kFriend)) << "and nothing keeps the player from coming again";
}

TEST_F(Visits, BringTheirGiftOnceWhenAllIsReadAnewMeanwhile) {
  const auto bagOf = [](const auto& items) {
    std::map<std::uint32_t, std::uint32_t> bag;
    for (const auto& item : items) bag[item.id] += item.number;
    return bag;
  };
  behave(Manner::Late);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  ASSERT_TRUE(game.until([&] { return server().silent(); }));
  bool read = false;
  // Both answers are held up together, and each may already contain the gift: the visit's own, and
  // the one that reads all belongings anew. The callback writes to a local variable, so the test
  // has to wait for it before it ends.
  InterfaceMgr::g_client->askOwned(InterfaceMgr::g_ui->scope, [&](const cspkg::CSClubRsp*) { read = true; });
  game.pass(3000);
  behave(Manner::Answering);
  ASSERT_TRUE(game.until([] { return shown() == kFriend; }));
  ASSERT_TRUE(game.until([&] { return read; }));
  EXPECT_TRUE(game.until(
      [&] {
        bool same = false;
        server().change([&](sandbox::World& world) {
          same = bagOf(InterfaceMgr::g_user->bagItems) == bagOf(world.player(10001).bag.items);
        });
        return same;
      },
      30));
}

TEST_F(Visits, BringTheirGiftOnceWhenThePollTellsOfItFirst) {
  behave(Manner::Late);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  ASSERT_TRUE(game.until([&] { return server().silent(); }));
  // The poll asks for news while the visit is unanswered, so the gift may be told of twice. Equal
  // money shows that it was booked once.
  InterfaceMgr::g_client->sendTimerReq();
  game.pass(3000);
  behave(Manner::Answering);
  ASSERT_TRUE(game.until([] { return shown() == kFriend; }));
  EXPECT_TRUE(game.until([&] { return InterfaceMgr::g_user->clubMoney == moneyOf(10001); }, 10));
}

TEST_F(Visits, BookNoGiftThatTheGameHasAlready) {
  // Marks the visit as known before it takes place, so what the server then says of it is old
  // news: no greeting, and no second booking.
  rt::the<VisitGifts>().addVisit(kFriend);  // the server tells of it once more, as far as the game knows
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_FALSE(game.sees("欢迎光临我的夜店"));
  EXPECT_TRUE(game.until([&] { return InterfaceMgr::g_user->clubMoney == moneyOf(10001); }, 10));
}

TEST_F(Visits, SayWhereThePlayerIsGoing) {
  behave(Manner::Late);
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  game.pass(500);
  EXPECT_TRUE(game.sees("正在前往好友的夜店"));
  EXPECT_FALSE(game.control("label_shehua")) << "no empty frames";
  behave(Manner::Answering);
  ASSERT_TRUE(game.until([&] { return shown() == kFriend; }));
  game.pass(500);
  EXPECT_FALSE(game.sees("正在前往好友的夜店"));
  EXPECT_TRUE(game.sees("欢迎光临我的夜店"));
  // A second trip begins while the greeting from the first may still be up. After 100 ms it must
  // have gone with the club it belonged to.
  behave(Manner::Late);
  ASSERT_TRUE(g_visits->enterBuddyHome(kOther, ""));
  game.pass(100);
  EXPECT_FALSE(game.sees("欢迎光临我的夜店")) << "that was the last one's";
  behave(Manner::Answering);
  game.settle();
  // Three corners of the floor, the far ends taken from the map's own size, must lie inside a
  // stage of 800 by 480.
  for (const RoomTile corner :
       {RoomTile{0, 0}, {0, InterfaceMgr::g_map->sizeY()}, {InterfaceMgr::g_map->sizeX(), 0}}) {
    const rt::Point at = InterfaceMgr::g_map->tileToStage(corner);
    EXPECT_TRUE(at.x > 0 && at.x < 800 && at.y > 0 && at.y < 480) << "the club is seen whole";
  }
}

TEST_F(Visits, BringHomeWhatWasThere) {
  enter("55555");  // has staff, and business pieces
  const auto own = club();
  const auto people = [] { return InterfaceMgr::g_map->getActorList().size(); };
  // Waits for a busy club first, or the same count after the return would prove nothing.
  ASSERT_TRUE(game.until([&] { return people() > 3; }));
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_GT(people(), 0u) << "the staff, and the player";
  ASSERT_TRUE(goHome(game));
  EXPECT_EQ(club(), own);
  EXPECT_TRUE(game.until([&] { return people() > 3; })) << "guests come again";
}

TEST_F(Visits, BeginAndEndAtTheFriendBar) {
  game.tapAt({40, 368});  // the friends' button
  ASSERT_TRUE(game.until([&] { return game.control("BuddyController") != nullptr; }));
  game.settle();
  const auto marked = [&](const std::string& card, const char* mark) {
    return game.control("BuddyController/" + card + "/" + mark) != nullptr;
  };
  EXPECT_TRUE(marked("item0", "pic_isking"));
  EXPECT_FALSE(marked("item2", "pic_isking"));
  EXPECT_TRUE(marked("item2", "pic_newtili"));
  EXPECT_FALSE(marked("item1", "pic_tili")) << "Mirelle gives nothing";

  ASSERT_TRUE(game.tap("BuddyController/item2"));
  const std::uint32_t chosen = g_friendList->getBuddiesInfo()[2]->uinKX;
  ASSERT_TRUE(game.until([&] { return shown() == chosen; }));
  game.settle();
  EXPECT_TRUE(marked("item2", "pic_bg"));
  EXPECT_FALSE(marked("item2", "pic_tili"));

  // The player is the last one, with the least comfort.
  const auto pages = (g_friendList->getBuddiesInfo().size() + 3) / 4;
  for (std::size_t page = 1; page < pages; ++page) {
    ASSERT_TRUE(game.drag("BuddyController/list", {-250, 0}));
    game.settle();
  }
  // seqNum counts from 1 and the cards on a page from 0, so number 9 is item0 of the third page.
  const auto own = (g_friendList->getMyInfo()->seqNum - 1) % 4;
  ASSERT_TRUE(game.tap("BuddyController/item" + std::to_string(own)));
  EXPECT_TRUE(isAtHome());
  game.settle();
  EXPECT_TRUE(marked("item" + std::to_string(own), "pic_bg"));
  ASSERT_TRUE(game.tap("BuddyController/btn_close"));
  game.settle();
  EXPECT_FALSE(game.control("BuddyController"));
}

TEST_F(Visits, EndAlsoWithTheFriendBarOverTheClub) {
  ASSERT_TRUE(visit(game, kFriend));
  ASSERT_TRUE(game.tap("FriendHomeHud/button_friend"));
  ASSERT_TRUE(game.until([&] { return game.control("BuddyController") != nullptr; }));
  ASSERT_TRUE(game.tap("BuddyController/button_returnHome"));
  EXPECT_TRUE(isAtHome());
  game.settle();
  EXPECT_FALSE(game.control("BuddyController/button_returnHome")) << "the player is there";
}

TEST_F(Visits, ThatGoOnIntoAnotherDayBringItsGiftToo) {
  constexpr std::int64_t kDay = 24 * 3600 * 1000;
  ASSERT_TRUE(visit(game, kFriend));
  game.settle();
  const std::uint32_t money = InterfaceMgr::g_user->clubMoney;
  const auto gift = [] { return rt::the<VisitGifts>().giftOf(kFriend); };
  game.clock.advance(kDay);  // the device slept
  ASSERT_TRUE(game.until([&] { return gift() == VisitGifts::Again; }));
  // The player does nothing here: the gift of the new day has to come while the visit simply goes
  // on.
  ASSERT_TRUE(game.until([&] { return game.control("group_tip") != nullptr; }, 120));
  EXPECT_EQ(gift(), VisitGifts::None);
  EXPECT_GT(InterfaceMgr::g_user->clubMoney, money);
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, moneyOf(10001));
}

TEST_F(Visits, OverMidnightLeaveTheNewDaysGiftForLater) {
  const std::time_t now = server().now();
  std::tm local{};
  localtime_r(&now, &local);
  // Sets the clock to 20 seconds before local midnight. At 22:15:30, 86400 - 80100 - 30 - 20 gives
  // 6250 seconds, which leads to 23:59:40. The visit below lets at least ten seconds pass, so it
  // needs this margin to arrive on the old day.
  game.clock.advance((24 * 3600 - (local.tm_hour * 60 + local.tm_min) * 60 - local.tm_sec - 20) *
                     std::int64_t{1000});
  const auto gift = [] { return rt::the<VisitGifts>().giftOf(kFriend); };
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_EQ(gift(), VisitGifts::None);
  ASSERT_TRUE(game.until([&] { return gift() == VisitGifts::Again; }, 20)) << "another day";
  ASSERT_TRUE(goHome(game));
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_EQ(gift(), VisitGifts::Again) << "back too soon for it";
  ASSERT_TRUE(goHome(game));
  // Coming back at once didn't count as a new visit; after a minute and a half away it does, and
  // the gift is fetched.
  game.sleep(90'000);
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_EQ(gift(), VisitGifts::None);
}

TEST_F(Visits, CanBeginSoonAfterTheListOfFriendsWasRefused) {
  game.restart();
  behave(Manner::Failing);
  // Calls enterClub and not the fixture's enter, which would fail here because it insists on a
  // list of friends. Nobody asks for the list again below, so the game has to do it by itself.
  ASSERT_TRUE(game.enterClub("10001"));
  EXPECT_TRUE(g_friendList->getBuddiesInfo().empty());
  behave(Manner::Answering);
  EXPECT_TRUE(game.until([] { return !g_friendList->getBuddiesInfo().empty(); }, 20));
}

TEST_F(Visits, ShowPrivateRoomsAndBringTheOwnOnesBack) {
  enter("66666");
  const auto pieces = [] {
    std::vector<int> all;
    for (int room = 0; room < 3; ++room) {
      // Ids are gathered room by room in a fixed order, so equal lists mean the same pieces in the
      // same sequence.
      InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(room,
                                                 [&](Furniture& piece) { all.push_back(piece.getID()); });
    }
    return all;
  };
  const auto own = pieces();
  EXPECT_FALSE(own.empty());
  ASSERT_TRUE(visit(game, 640320020));
  EXPECT_FALSE(pieces().empty());
  EXPECT_NE(pieces(), own);
  ASSERT_TRUE(visit(game, kFriend));
  EXPECT_TRUE(pieces().empty()) << "who is below level 30 has none";
  ASSERT_TRUE(goHome(game));
  EXPECT_EQ(pieces(), own);
}

TEST_F(Visits, ShowThePlayerOnceWhereThePlayerWorks) {
  constexpr std::uint32_t kEmployer = 88888;
  // A second player hires account 10001 as a waiter. On the visit, the same account is both staff
  // and guest there, and must stand on the floor once.
  OtherPlayer employer(*game.servers, kEmployer);
  ASSERT_TRUE(employer.ask(&cspkg::CSPkgBody::hire, &cspkg::CSHireCmd::hireFriendReq,
                           {.jobType = StaffRules::Waiter, .Id = wire::UInt64(0, 10001)},
                           &cspkg::CSHireCmd::hireFriendRsp));
  ASSERT_TRUE(visit(game, kEmployer));
  EXPECT_EQ(std::ranges::count(InterfaceMgr::g_map->getActorList(), 10001u, &MapActor::getUinKX), 1);
}

TEST_F(Visits, AskAgainEachMinuteUntilThePlayerIsHome) {
  ASSERT_TRUE(visit(game, kFriend));
  game.settle();
  const auto asked = [&] { return server().asked(cspkg::CS_CMD_FRIEND_LIST); };
  const int before = asked();
  game.pass(61'000);
  ASSERT_TRUE(game.until([&] { return asked() > before; }));
  ASSERT_TRUE(goHome(game));
  const int after = asked();
  // Three minutes would hold several of the requests made each minute, so an unchanged count shows
  // that they have stopped.
  game.pass(180'000);
  EXPECT_EQ(asked(), after);
}

}  // namespace
}  // namespace velora
