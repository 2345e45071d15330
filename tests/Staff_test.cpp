// The staff, played: hired and dismissed in its window, seen at work, gone when the time is up; and the same
// in the world, whatever becomes of the answers.

#include "sandbox/Staff.h"

#include <SDL_keycode.h>

#include "actors/FrnService.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "club/Controller.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/IFriendList.h"
#include "features/friends/friends.schema.h"
#include "features/friends/visit.schema.h"
#include "features/staff/FrnWork.h"
#include "features/staff/HireActor.h"
#include "features/staff/HireFriendItem.h"
#include "features/staff/HireManager.h"
#include "features/staff/HireSkillIcon.h"
#include "features/staff/IStaff.h"
#include "features/tasks/ITaskList.h"
#include "features/wine/ClubWine.h"
#include "sandbox/Answers.h"
#include "tests/OtherPlayer.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using cspkg::CSHireCmd;
using cspkg::CSPkgBody;
using sandbox::GameServer;

// The game's own view of the staff is compared with the world's, by here() and world(). A test
// begins with enter(), which sets the account that both of them and free() go by.
class StaffPlayed : public testing::Test {
 protected:
  static constexpr std::uint32_t kFriend = 640320003;

  // The guests are stopped before the map is cleared, or new ones would walk in. Clearing it takes
  // the staff away too, so the workers are then placed anew.
  void enter(std::uint32_t uin) {
    uin_ = uin;
    ASSERT_TRUE(game.enterClub(std::to_string(uin)));
    fire(EventDef::GENERATOR_GUEST_STOP);  // only the staff changes the balances
    InterfaceMgr::g_map->removeAllActor();
    fire(EventDef::GENERATOR_WORKER);
    game.settle();
    free();
  }
  /// Nobody works for a neighbour now.
  void free() {
    // Friends who work for someone else are released in the game's list only, so that they can be
    // chosen. Those who work for this player keep their entry.
    for (const auto& buddy : g_friendList->getBuddiesInfo()) {
      if (buddy->hireByKX.low() != uin_) buddy->hireByKX = {};
    }
  }
  HireManager& staff() { return rt::the<HireManager>(); }
  GameServer& server() { return game.servers->game; }

  /// What the world has: comfort, gold, who works at each post, and money where no guests bring any.
  std::string world() {
    // Written in the same form as here(), so that the two can be compared as text: post and number
    // of each worker, then comfort, gold and, for 10001, money. A change to one needs the same
    // change to the other.
    std::string all;
    server().change([&](sandbox::World& world) {
      auto& player = world.player(uin_);
      for (const auto& each : world.the<sandbox::Staff>().shownToVisitors(player).employment) {
        all += std::to_string(each.jobType) + ":" + each.uin.string() + " ";
      }
      all += std::to_string(world.comfort(player)) + " " + std::to_string(player.gold) + " " +
             paperMoney(player.money);
    });
    return all;
  }
  // The workers are taken in the order of the list, so a comparison with world() also fails when
  // only the order differs.
  std::string here() {
    std::string all;
    for (const auto& each : staff().own().workers) {
      all += std::to_string(each.jobType) + ":" + each.employerId.string() + " ";
    }
    return all + std::to_string(user().clubComfort) + " " + std::to_string(user().clubGold) + " " +
           paperMoney(user().clubMoney);
  }
  std::string paperMoney(std::uint32_t money) const { return uin_ == 10001 ? std::to_string(money) : ""; }
  /// Who is at work: post and name, in the order of the furniture, then those on the floor.
  std::string atWork() {
    // Whoever stands at a piece of furniture goes by its post, those on the floor by the x of
    // their tile. "110001 0 2草莓味的夏天 " thus means the player 10001 at post 1, someone without a
    // name at post 0, and the guard on the tile with x 2.
    std::string all;
    for (const auto& piece : InterfaceMgr::g_map->getFurnitureList()) {
      const auto* work = dynamic_cast<FrnWork*>(&piece->work());
      // Pieces where nobody works are left out. A nameless worker still leaves the bare number of
      // the post.
      if (work && work->actor()) {
        all += std::to_string(*FrnWork::postOf(*piece)) + work->actor()->getActorName() + " ";
      }
    }
    for (const auto& actor : InterfaceMgr::g_map->getActorList()) {
      const RoomTile tile = actor->getPos();
      if (tile == HireActor::kGuard || tile == HireActor::kWaiter) {
        all += std::to_string(tile.x) + actor.as<Actor>()->getActorName() + " ";
      }
    }
    return all;
  }
  void openWindow() {
    ASSERT_TRUE(game.tap("bottom/button_open"));
    game.settle();
    ASSERT_TRUE(game.tap("button_guyong"));
    ASSERT_TRUE(game.until([&] { return game.sees("查看好友"); }));
    game.settle();
  }

  std::uint32_t uin_ = 0;
  Playing game;
};

// Hires and dismisses through the window alone. Comfort has to rise by the worker's share and fall
// back to where it was, and after both steps the game and the world must agree.
TEST_F(StaffPlayed, FriendsAreHiredAndDismissedInTheWindow) {
  enter(88888);
  openWindow();
  const int before = user().clubComfort;
  ASSERT_TRUE(game.tap("item4/button_guyong"));
  game.settle();
  EXPECT_TRUE(game.sees("等级99"));
  // Dragging by 400 to the left turns the page, and the friend of level 99, who stands on the
  // first one, goes out of sight. That makes the level a mark for the page that is shown.
  ASSERT_TRUE(game.drag("group_friendList", {-400, 0}));
  game.settle();
  EXPECT_FALSE(game.sees("等级99"));
  ASSERT_TRUE(game.tap("button_return"));
  ASSERT_TRUE(game.tap("item4/button_guyong"));
  game.settle();
  EXPECT_TRUE(game.sees("等级99")) << "the first page";
  game.tapAt({280, 320});  // the first friend
  game.settle();
  ASSERT_TRUE(game.sees("您确定雇佣夜店之王老K?"));
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.until([&] { return game.sees("提高小费收入25%"); }));
  game.settle();
  ASSERT_TRUE(staff().own().at(StaffRules::LeadDancer));
  // The share is turned into points by the same function the staff uses. The sum may be off by 1.
  const int more = HireManager::pointsOf(staff().own().at(StaffRules::LeadDancer)->comfortAddition);
  EXPECT_NEAR(user().clubComfort, before + more, 1);
  EXPECT_TRUE(game.sees("奢华度：+" + std::to_string(more)));
  EXPECT_EQ(here(), world());

  const std::uint32_t money = user().clubMoney;
  // The same button on a post that is filled leads to the dismissal, which costs about 35'000.
  ASSERT_TRUE(game.tap("item4/button_guyong"));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_NEAR(money - user().clubMoney, 35'000, 1000) << "guests pay meanwhile";
  EXPECT_EQ(user().clubComfort, before);
  EXPECT_FALSE(g_friendList->getBuddyInfo(640320020)->isHired());
  EXPECT_EQ(here(), world());
}

TEST_F(StaffPlayed, EscapeLeadsFromTheCandidatesToThePosts) {
  enter(88888);
  openWindow();
  const auto escape = [&] {
    game.runtime->input().keyDown(SDLK_ESCAPE);
    game.runtime->input().keyUp(SDLK_ESCAPE);
    game.settle();
  };
  // The candidates can be reached from a post or from the list of friends. From both, one Escape
  // leads back to the posts, and only the next one closes the window.
  for (const char* way : {"item4/button_guyong", "button_chakanhaoyou"}) {
    ASSERT_TRUE(game.tap(way));
    game.settle();
    ASSERT_TRUE(game.sees("等级99")) << way;
    escape();
    EXPECT_FALSE(game.sees("等级99")) << way;
  }
  EXPECT_TRUE(game.sees("查看好友"));
  escape();
  EXPECT_FALSE(game.sees("查看好友"));
}

TEST_F(StaffPlayed, AssistantsTakeContractsAndGold) {
  enter(88888);
  // The three contracts are put into the bag in the world and in the game, as neither side tells
  // the other of them here.
  server().change([](sandbox::World& world) { world.player(88888).addToBag(12003, 3); });
  user().addToBag(12003, 3);
  openWindow();
  ASSERT_TRUE(game.tap("item3/button_guyong"));
  game.settle();
  game.tapAt({280, 140});
  game.settle();
  ASSERT_TRUE(game.tap("item2"));  // 48 hours
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  // The 48 hours take four contracts: the three in the bag and one more for 99 gold. Afterwards
  // the bag holds none, and 8888 gold have become 8789.
  ASSERT_TRUE(game.sees("物品不足，需要高级助手合同x1！是否花费99金币直接雇佣？"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_FALSE(user().getBagItem(12003));
  EXPECT_EQ(user().clubGold, 8888u - 99);
  EXPECT_EQ(here(), world());
  // 48 hours are 172'800 seconds, with a minute allowed for what has passed since the hire.
  EXPECT_NEAR(staff().own().at(StaffRules::Guard)->secondsLeft(), 48 * 3600, 60);
}

TEST_F(StaffPlayed, AllStandWhereTheyWorkUntilTheirTimeIsUp) {
  enter(55555);
  // Five are hired here. 半山腰 at post 1 is the player, and the bare 0 is a second piece of post 0
  // with someone nameless at it.
  EXPECT_EQ(atWork(), "0午夜DJ阿杰 0 1半山腰 1小鱼儿&花无缺 4猫咪不吃鱼 2高级助手 3中级助手 ");
  EXPECT_EQ(staff().vacantPosts(), 0);
  const int comfort = user().clubComfort;
  // Eleven hours outlast three of the five. The places of the three are then taken by people
  // without names, while the player and the two assistants on the floor stay.
  game.sleep(11 * 3600 * std::int64_t{1000});
  EXPECT_TRUE(game.until([&] { return staff().own().workers.size() == 2; }, 30));
  game.pass(100);
  EXPECT_EQ(atWork(), "0 0 1半山腰 1 4 2高级助手 3中级助手 ");
  EXPECT_LT(user().clubComfort, comfort);
  // Only the first 12 characters are compared, so what stands further back may differ.
  EXPECT_EQ(here().substr(0, 12), world().substr(0, 12));
}

// A tap while nothing is being mixed must not use up the skill. Used during a mix whose own answer
// is still to come, it must leave the mix finished and the icon gone.
TEST_F(StaffPlayed, TheBartenderFinishesAllMixingOnceADay) {
  enter(55555);
  // Finds the first worker at a piece of furniture with a skill icon over the head and clicks it.
  // It returns false if there is none, which serves as the check that the skill is spent.
  const auto tapIcon = [&] {
    for (const auto& piece : InterfaceMgr::g_map->getFurnitureList()) {
      const auto* work = dynamic_cast<FrnWork*>(&piece->work());
      const auto icon = work && work->actor() ? work->actor()->getHeadIcon().as<HireSkillIcon>() : nullptr;
      if (icon) return icon->onClick(), true;
    }
    return false;
  };
  ASSERT_TRUE(tapIcon());
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  ASSERT_TRUE(game.sees("当前没有在调酒"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.sleep(3600 * 1000);  // guests make room for more
  game.pass(61'000);
  // The answer to the mixing is held back until the skill has been confirmed, so that the two can
  // arrive in an order that the game didn't send them in.
  server().behave(cspkg::CS_CMD_WINE_MAKING, GameServer::Manner::Late);
  rt::the<ClubWine>().mixWine(1);
  ASSERT_TRUE(game.until([&] { return server().silent(); }));
  ASSERT_TRUE(tapIcon());
  game.settle(3);
  ASSERT_TRUE(game.tap("button_ok"));
  server().behave(cspkg::CS_CMD_WINE_MAKING, GameServer::Manner::Answering);
  game.settle();
  EXPECT_TRUE(game.sees("小鱼儿&花无缺突然爆发小宇宙"));
  // An id of 0 means that nothing is being mixed in the first place any more. A mixing answer that
  // comes late must not bring the wine back.
  EXPECT_EQ(rt::the<ClubWine>().getWinesMixingInfo()[0].id, 0) << "whichever answer comes first";
  EXPECT_FALSE(tapIcon()) << "once a day";
}

TEST_F(StaffPlayed, TheWaiterBringsTips) {
  enter(55555);
  // Of the world: the game shows more for a while, what the guests on the screen have paid.
  std::uint32_t tip = 0, money = 0;
  server().change([&](sandbox::World& world) {
    // Tip and money are read from the world before the tap, so the expected sum doesn't rest on
    // what the game shows.
    tip = world.level(20).baseOfFee;
    money = world.player(uin_).money;
  });
  const auto tips = [&] { return game.control<rt::DisplayObject>("btn_shouqian"); };
  ASSERT_TRUE(tips());
  // After 400 ms the clip must still be on its first frame, so it may not play by itself.
  game.pass(400);
  EXPECT_EQ(game.control<rt::Clip>("btn_shouqian")->currentFrame(), 1)
      << "its other frames are pressed and grey";
  game.tapAt(tips()->boundsIn(*tips()->stage()).centre());
  EXPECT_TRUE(game.until([&] { return game.sees("中级助手努力工作为您赚到了额外小费！"); }));
  game.settle();
  EXPECT_GE(user().clubMoney, money + tip);
  EXPECT_EQ(user().clubTempMoney, 0u);
  EXPECT_FALSE(tips());
  // The tap has taken the button away. An hour later there are tips again and it has to be back.
  game.sleep(3600 * 1000);
  game.pass(1500);
  EXPECT_TRUE(tips());
}

TEST_F(StaffPlayed, TheWaiterMakesRoomForFurniture) {
  constexpr int kStool = 23001;
  enter(55555);
  // Has the workers placed anew and returns the waiter's tile. He is known by his name, and he
  // must be on the map, as the result of the search is used without a test.
  const auto waiter = [] {
    fire(EventDef::GENERATOR_WORKER);
    const auto& actors = map().getActorList();
    return (*std::ranges::find_if(
                actors,
                [](const auto& each) { return each.template as<Actor>()->getActorName() == "中级助手"; }))
        ->getPos();
  };
  map().removeAllFurniture();
  // Each round checks where the waiter stands and then puts a stool on that very tile, so he has
  // to move on: from his usual place to 4,0 and then to 5,0.
  for (const RoomTile tile : {HireActor::kWaiter, RoomTile{4, 0}, RoomTile{5, 0}}) {
    EXPECT_EQ(waiter(), tile);
    ASSERT_TRUE(map().addFurniture(kStool, tile, 0));
  }
  // With one stool gone, its tile is the only one of the three that is free, and he has to return
  // to it.
  const auto front = map().findFurniture(kStool);
  map().removeFurniture(front);
  EXPECT_EQ(waiter(), front->getPos());
  constexpr int kBar = 22001;
  map().removeAllFurniture();
  // A bar at 4,1 makes 5,0 a place where guests stand, though no furniture covers it. The waiter
  // must keep off such tiles too.
  ASSERT_TRUE(map().addFurniture(kBar, {4, 1}, 0));
  EXPECT_TRUE(isPlaceToStand({5, 0}));
  EXPECT_FALSE(isPlaceToStand(waiter())) << "guests drink there";
}

// Silent leaves the hire undone, Unheard carries it out and loses the answer. The game can't tell
// the two apart at first and has to find out what the world has. As the first round changes
// nothing, the same friend can be hired in the second.
TEST_F(StaffPlayed, AHireWhoseAnswerIsLostCountsAsTheWorldHasIt) {
  enter(10001);
  for (const auto manner : {GameServer::Manner::Silent, GameServer::Manner::Unheard}) {
    server().behave(cspkg::CS_CMD_HIRE, manner);
    ASSERT_TRUE(staff().hire(StaffRules::Waiter, kFriend));
    EXPECT_TRUE(game.until([&] { return !staff().busy(); }, 120));
    server().behave(cspkg::CS_CMD_HIRE, GameServer::Manner::Answering);
    game.settle();
    EXPECT_EQ(staff().own().at(StaffRules::Waiter) != nullptr, manner == GameServer::Manner::Unheard);
    EXPECT_EQ(here(), world());
  }
  EXPECT_NE(staff().feeStartTime(), 0u);
}

// The start of the tips comes with a request of its own after the hire. If that fails, the waiter
// is there but feeStartTime() stays 0, so the game has to ask again.
TEST_F(StaffPlayed, TipsOfANewWaiterAreAskedForUntilTheServerAnswers) {
  enter(10001);
  server().behave(cspkg::CS_CMD_HIRE_SKILL, GameServer::Manner::Failing);
  ASSERT_TRUE(staff().hire(StaffRules::Waiter, kFriend));
  ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_HIRE_SKILL) > 0; }));
  game.settle();
  server().behave(cspkg::CS_CMD_HIRE_SKILL, GameServer::Manner::Answering);
  EXPECT_TRUE(game.until([&] { return staff().feeStartTime() != 0; }));
}

// The second hire is accepted while the first is under way and waits for it. Once the guard is
// there, the DJ must be too, which is why his entry is read without a test.
TEST_F(StaffPlayed, AHireThatIsConfirmedDuringAnotherOneComesAfterIt) {
  enter(88888);
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend));
  ASSERT_TRUE(staff().hire(StaffRules::Guard, kFriend + 1));
  ASSERT_TRUE(game.until([&] { return staff().own().at(StaffRules::Guard) != nullptr; }));
  EXPECT_EQ(staff().own().at(StaffRules::Dj)->uin(), kFriend);
  EXPECT_EQ(here(), world());
}

// Both hires are accepted at first, as the post is still empty when the second is asked for. The
// first one keeps it, and the second has to end in a message.
TEST_F(StaffPlayed, WhoIsHiredTooLateForAPostIsNotDroppedWithoutAWord) {
  enter(88888);
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend));
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend + 1));
  EXPECT_TRUE(game.until([&] { return game.sees("这个职位已经有人了"); }));
  EXPECT_EQ(staff().own().at(StaffRules::Dj)->uin(), kFriend);
}

TEST_F(StaffPlayed, ANameThatComesLateIsShownAtWork) {
  enter(88888);
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend));
  ASSERT_TRUE(game.until([&] { return staff().own().at(StaffRules::Dj) && !atWork().empty(); }));
  game.settle();
  // Setting the name tells nobody, so the old one is still shown. Only the event makes those at
  // work take their names from the list again.
  g_friendList->getBuddyInfo(kFriend)->setName("迟到的名字");
  EXPECT_EQ(atWork().find("迟到的名字"), std::string::npos);
  fire(EventDef::BUDDY_INFO_LOADED);
  EXPECT_NE(atWork().find("迟到的名字"), std::string::npos) << atWork();
}

TEST_F(StaffPlayed, NobodyBringsTipsWhereThereIsNoWaiter) {
  enter(55555);
  // The waiter goes while the answer to the tap is lost.
  server().behave(cspkg::CS_CMD_HIRE_SKILL, GameServer::Manner::Silent);
  // The request for the tips gets no answer, while hiring is another command and still works, so
  // the waiter can be dismissed in the meantime.
  staff().collectFee({});
  ASSERT_TRUE(staff().dismiss(StaffRules::Waiter));
  ASSERT_TRUE(game.until([&] { return !staff().own().at(StaffRules::Waiter); }));
  EXPECT_TRUE(game.until([&] { return game.sees("没有连上服务器"); }, 120)) << "it counts as not done";
  // Without a waiter there is no start of the tips, and the failed request must not bring one
  // back.
  EXPECT_EQ(staff().feeStartTime(), 0u);
  server().behave(cspkg::CS_CMD_HIRE_SKILL, GameServer::Manner::Answering);
  staff().collectFee({});
  EXPECT_TRUE(game.until([&] { return game.sees("这个职位没有人"); }));
}

// The list is open for the guard. Filling the DJ's post only moves the friend who was taken to its
// end, while filling the guard's own post closes it.
TEST_F(StaffPlayed, CandidatesStayWhileAnotherPostIsFilled) {
  enter(88888);
  openWindow();
  ASSERT_TRUE(game.tap("item3/button_guyong"));
  game.settle();
  // The entries before kGrades are passed over, so this is the first friend in the list.
  const auto best = HireFriendItem::candidates()[StaffRules::kGrades].buddy;
  ASSERT_TRUE(staff().hire(StaffRules::Dj, best->uinKX));
  ASSERT_TRUE(game.until([&] { return staff().own().at(StaffRules::Dj) != nullptr; }));
  game.settle();
  EXPECT_TRUE(game.control("group_friendList"));
  EXPECT_EQ(HireFriendItem::candidates().back().buddy, best) << "who is taken stands last";
  ASSERT_TRUE(staff().hire(StaffRules::Guard, 1));
  EXPECT_TRUE(game.until([&] { return !game.control("group_friendList"); }));
}

TEST_F(StaffPlayed, ARefusedHireChangesNothing) {
  enter(10001);
  // A second player hires the friend directly at the server, so this game still believes him to be
  // free when it asks.
  OtherPlayer other(*game.servers, 10002);
  ASSERT_TRUE(other.ask(&CSPkgBody::hire, &CSHireCmd::hireFriendReq, {.Id = wire::UInt64(0, kFriend)},
                        &CSHireCmd::hireFriendRsp));
  const std::string before = here();
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend));
  EXPECT_TRUE(game.until([&] { return game.sees("手慢了，被别人抢走了哦！"); }));
  // Besides the message, the list of friends has to learn that he is taken, or he would be offered
  // again.
  EXPECT_TRUE(game.until([&] { return g_friendList->getBuddyInfo(kFriend)->isHired(); }));
  EXPECT_EQ(here(), before);
}

// While the controller is in SELECT, a change of staff is not shown on the map. Going back to
// NORMAL has to place everyone, also at furniture that was lifted in the meantime.
TEST_F(StaffPlayed, StaffThatChangedWhileTheClubWasFurnishedIsPlacedAfterwards) {
  enter(10001);
  EXPECT_EQ(atWork(), "110001 0 ");
  auto& controller = static_cast<Controller&>(*InterfaceMgr::g_controller.operator->());
  // The controller keeps a pointer to this local state, so it has to be taken out again before the
  // test ends.
  BaseControllerState furnishing;
  controller.setStateObject(IController::SELECT, &furnishing);
  controller.setState(IController::SELECT);
  ASSERT_TRUE(staff().hire(StaffRules::Dj, kFriend));
  game.settle();
  const auto& pieces = InterfaceMgr::g_map->getFurnitureList();
  const auto counter = *std::ranges::find_if(
      pieces, [](const auto& each) { return each->getTypeID() == Furniture::FRN_TYPE_COUNTER; });
  const RoomTile tile = counter->getPos();
  // Lifting the counter takes the player away from it. Only the nameless one at post 0 is left,
  // since the DJ who was just hired isn't placed yet.
  InterfaceMgr::g_map->removeFurniture(counter, false);
  EXPECT_EQ(atWork(), "0 ");
  InterfaceMgr::g_map->addFurnitureExisted(counter, tile, counter->getDir());
  controller.setState(IController::NORMAL);
  game.pass(1500);
  // The counter was put back at the end of the list of furniture, so the player now comes after
  // the DJ, though he came first at the beginning.
  EXPECT_EQ(atWork(), "0草莓味的夏天 110001 ");
  controller.setStateObject(IController::SELECT, nullptr);
}

// Stands in for the part that knows where the player is, and says that it isn't home.
struct Visiting : IGameBuddy {
  bool isAtHome() const override { return false; }
};

TEST_F(StaffPlayed, AVisitedClubShowsItsOwn) {
  enter(10001);
  ASSERT_TRUE(staff().hire(StaffRules::Guard, kFriend));
  game.settle();
  EXPECT_EQ(atWork(), "110001 0 2草莓味的夏天 ");
  const std::uint32_t host = 640320011;
  OtherPlayer other(*game.servers, 10002);
  const auto club = other.ask(&CSPkgBody::friendList, &cspkg::CSFriendListCmd::getOneFriendReq, host,
                              &cspkg::CSFriendListCmd::getOneFriendRsp);
  ASSERT_TRUE(club);
  IGameBuddy* const home = InterfaceMgr::g_buddy.operator->();
  Visiting visiting;
  InterfaceMgr::g_buddy = &visiting;
  g_staff->onGetFriendHireInfo(host, club->hireInfo);
  fire(EventDef::GENERATOR_WORKER);
  EXPECT_TRUE(atWork().find("1Lucky七七") != std::string::npos) << atWork();
  // The player has filled one of five posts. The number must not change with the staff of the club
  // that is being visited.
  EXPECT_EQ(staff().vacantPosts(), 4) << "of the player's own";
  InterfaceMgr::g_buddy = home;
  fire(EventDef::GENERATOR_WORKER);
  EXPECT_EQ(atWork(), "110001 0 2草莓味的夏天 ");
}

// A list of tasks under the test's control. The tasks are counted from 1, so n = 1 gives daily[0],
// and a number beyond the end gives none. openTask() only notes the id.
struct Tasks : ITaskList {
  std::vector<Daily> daily;
  std::uint32_t opened = 0;
  std::optional<Daily> getFireDairyTask(int n) const override {
    return n <= static_cast<int>(daily.size()) ? std::optional(daily[n - 1]) : std::nullopt;
  }
  void openTask(std::uint32_t id) override { opened = id; }
};

TEST_F(StaffPlayed, DailyTasksHangOverThePlayerAndTheStaff) {
  const auto open = [](VoteEventDef::Id vote) { return EventCenter::instance().fireVote({}, vote); };
  enter(55555);
  Tasks tasks;
  g_taskList = &tasks;
  fire(EventDef::UI_TASK_UPDATE);
  EXPECT_FALSE(open(VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_ME));
  // The first task is open with 3 of 5 done and hangs over the player. The second is finished for
  // today, so nothing may hang over the DJ.
  tasks.daily = {{.id = 7, .icon = 1, .condition = "调酒", .done = 3, .needed = 5, .finishedToday = false},
                 {.id = 8, .icon = 2, .condition = "", .done = 1, .needed = 1, .finishedToday = true}};
  g_taskList = &tasks;
  fire(EventDef::UI_TASK_UPDATE);
  game.settle();
  EXPECT_TRUE(open(VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_ME));
  EXPECT_FALSE(open(VoteEventDef::VOTE_CAN_FINISH_DAIRY_TASK_DJ));
  ASSERT_TRUE(game.tap("btn_renwutubiao"));
  EXPECT_EQ(tasks.opened, 7u);
  // The list is local, so the global pointer must not keep pointing to it after the test.
  g_taskList = nullptr;
}

}  // namespace
}  // namespace velora
