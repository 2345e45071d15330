// The private rooms as the player meets them: unlocked from the button beside the club, with guests on a
// sofa, a heart that pays and a duel with dice. Whatever becomes of the answers, game and world agree.

#include "app/EventDef.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/ClubContent.h"
#include "club/GameFloor.h"
#include "club/PrivateRoom.h"
#include "core/EventCenter.h"
#include "features/building/IClubExpand.h"
#include "features/rooms/StateRoomMgr.h"
#include "features/rooms/private-rooms.schema.h"
#include "sandbox/Answers.h"
#include "shell/Drops.h"
#include "shell/legacy/ModuleLoader.h"
#include "shell/legacy/UIManager.h"
#include "tests/Balances.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;
constexpr std::int64_t kHour = 3'600'000;  // ms

// A fresh fixture is built for each test, so every one starts its own game and none inherits
// rooms, money or server manners from another. The usual path is to set how the server behaves,
// tap something on the stage, wait with game.until for the effect, and then compare client and
// server with expectAgreement.
class Rooms : public testing::Test {
 protected:
  static StateRoomMgr& rooms() { return rt::the<StateRoomMgr>(); }
  sandbox::GameServer& server() { return game.servers->game; }

  /// Brings a room into the view, with what hangs over the guests below the counters.
  static void look(int room) {
    // Three tiles in from the corner is the middle of the seven by seven tiles a room takes. That
    // tile is put at half the stage's width and seven tenths of its height.
    const RoomTile corner = PrivateRoom::corner(room, map().getCurSize());
    const rt::Point at = map().tileToStage({corner.x + 3, corner.y + 3});
    const rt::Stage& stage = rt::Runtime::current().stage();
    map().moveView(stage.stageWidth() / 2 - at.x, stage.stageHeight() * 0.7 - at.y);
  }
  static std::vector<Ref<Furniture>> pieces(int room) {
    std::vector<Ref<Furniture>> all;
    rooms().eachSRoomFrn(room, [&](Furniture& piece) { all.emplace_back(&piece); });
    return all;
  }
  /// Who sits in a room, the first one first.
  static std::vector<Ref<Actor>> guests(int room) {
    // The order is that of the pieces and then of the seats within a piece. Empty seats are
    // skipped, so an index counts the people seated and is not a seat number: with only the second
    // seat taken, that guest has index 0.
    std::vector<Ref<Actor>> all;
    for (const auto& piece : pieces(room)) {
      for (const auto& guest : piece->service().getServiceActor()) {
        if (guest) all.push_back(guest.as<Actor>());
      }
    }
    return all;
  }
  static bool hasIcon(int room, std::size_t slot) {
    // A slot nobody has taken yet counts as no icon, which lets this be polled before the guests
    // have arrived.
    const auto all = guests(room);
    return slot < all.size() && all[slot]->getHeadIcon();
  }
  /// Taps what hangs over a guest: the heart over the first, dice over the second.
  void tapIcon(int room, std::size_t slot) {
    // The tap goes to a point on the stage, so the room has to be in view before the icon's place
    // is measured. The guests are looked up again after the wait because the list may have been
    // empty before it. A failed ASSERT leaves only this helper, and the calling test goes on.
    look(room);
    ASSERT_TRUE(game.until([&] { return hasIcon(room, slot); }));
    game.tapAt(
        guests(room)[slot]->getHeadIcon()->getRes()->boundsIn(rt::Runtime::current().stage()).centre());
  }
  void show(std::string_view screen) {
    Scope scope;
    // The screen is shown from the loader's callback, which needn't have run when loadFor returns.
    // Waiting for it here also keeps the scope alive until the screen is up. The lambda copies
    // only the view, so the name's characters have to outlast the load.
    InterfaceMgr::g_mdLoader->loadFor(scope, screen, [screen] { InterfaceMgr::g_ui->showUI(screen); });
    ASSERT_TRUE(game.until([&] { return InterfaceMgr::g_ui->getUI(screen) != nullptr; }));
    game.settle();
  }
  // Boxes can come one after another, so this goes on until no button_ok is left or a tap on it
  // fails. It confirms whatever is open, a question as well as a notice, so call it only where
  // agreeing does no harm.
  void closeBoxes() {
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  }
  /// What lies on the floor counts with the rest.
  void expectAgreement(std::uint32_t account) {
    // Two records count as equal when each room matches in number, level, experience, skin, heart
    // and count of items. Where the items stand and who the guest is are not compared.
    const auto textOf = [](const cspkg::CSRoomInfomation& all) {
      std::string text;
      for (const auto& room : all.roomList.roomList) {
        for (const std::uint32_t value :
             {room.id, room.level, room.exp, room.curSkinId, room.curGuest.isClickRedHeart,
              static_cast<std::uint32_t>(room.list.items.size())}) {
          text += std::to_string(value) + " ";
        }
      }
      return text;
    };
    // Both texts live outside the lambda so that a failure can print what its last comparison saw.
    std::string theirs, ours;
    EXPECT_TRUE(balancesAgree(game, account,
                              [&](sandbox::World& world) {
                                // The server's side is built as for a sign-in: each of the world's
                                // answers adds its part to one club response, and the room part of
                                // that is compared with what the client holds.
                                cspkg::CSClubRsp club;
                                for (const auto& each : world.answers())
                                  each->signIn(world.player(account), club);
                                theirs = textOf(club.room);
                                ours = textOf(rooms().getAllInfo());
                                return theirs == ours;
                              }))
        << ours << "not " << theirs;
  }

  Playing game;
};

TEST_F(Rooms, AreOfferedToWhoPassesTheirLevelAmongOthers) {
  ASSERT_TRUE(game.enterClub("55555"));
  closeBoxes();
  game.servers->game.change([](sandbox::World& world) {
    sandbox::Player& player = world.player(55555);
    // The player starts two levels below the one required and gets just the experience missing to
    // the level above it. As the text expected below is 31, that means from 28 to 31, so the
    // required level is passed without being stopped at. With 500 points held and 2000 needed,
    // 1500 are added.
    player.level = PrivateRoom::kClubLevel - 2;
    world.addExp(player, world.level(PrivateRoom::kClubLevel + 1).Experience - player.exp);
  });
  ASSERT_TRUE(game.until([&] { return game.sees("夜店等级: 31"); }, 120)) << "the next poll tells";
  closeBoxes();
  look(0);
  EXPECT_TRUE(game.control<rt::DisplayObject>("pic_jiesuo"));
}

TEST_F(Rooms, AreNotOfferedAnyMoreInAFriendsClub) {
  constexpr std::uint32_t kFriend = 640320008;
  ASSERT_TRUE(game.enterClub("88888"));
  // The visit has begun but the club shown is still the player's own, so asking to unlock does
  // open the question. Once the friend's club is there, the question has to be gone, or a yes
  // would be given in the wrong club.
  ASSERT_TRUE(g_visits->enterBuddyHome(kFriend, ""));
  rooms().sendUnlockSRoom();
  ASSERT_TRUE(game.sees("是否解锁")) << "on the way the player is still at home";
  ASSERT_TRUE(game.until([] { return g_visits->clubUinKX() == kFriend; }));
  game.settle();
  EXPECT_FALSE(game.sees("是否解锁"));
}

TEST_F(Rooms, AreUnlockedOneAfterTheOtherFromTheButtonBesideTheClub) {
  ASSERT_TRUE(game.enterClub("88888"));
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    look(room);
    ASSERT_TRUE(game.tap("pic_jiesuo"));
    game.settle();
    EXPECT_TRUE(game.sees(std::to_string(PrivateRoom::at(room).price))) << game.texts();
    const std::uint32_t before = user().clubMoney;
    ASSERT_TRUE(game.tap("button_ok"));
    EXPECT_TRUE(game.until([&] { return game.sees("解锁成功"); })) << game.texts();
    closeBoxes();
    // Other income may arrive meanwhile, hence the million of slack. From 50,000,000 and a price
    // of 10,000,000, at most 41,000,000 may be left. The check proves a payment only for prices
    // above that slack.
    EXPECT_LE(user().clubMoney, before - PrivateRoom::at(room).price + 1'000'000);
    EXPECT_EQ(pieces(room).size(), 7u);
    for (const auto& piece : pieces(room)) {
      const RoomTile corner = PrivateRoom::corner(room, map().getCurSize()), at = piece->getPos();
      // The far edges are exclusive: for a corner at x = 10 the pieces may stand on 10 to 16.
      EXPECT_TRUE(at.x >= corner.x && at.x < corner.x + 7 && at.y >= corner.y && at.y < corner.y + 7);
    }
    EXPECT_TRUE(game.until([&] { return guests(room).size() == 2; })) << "they come at once";
  }
  EXPECT_FALSE(game.control("pic_jiesuo"));
  expectAgreement(88888);
}

TEST_F(Rooms, UnlockingSurvivesWhateverBecomesOfTheAnswer) {
  ASSERT_TRUE(game.enterClub("88888"));
  // Failing and Silent leave the room locked. With Unheard the server does unlock it but the
  // client doesn't get the answer, and still has to find out and report success. Late holds the
  // answer back until the manner is changed.
  const struct {
    Manner manner;
    bool unlocked;
    const char* told;
  } cases[] = {{Manner::Failing, false, "解锁失败"},
               {Manner::Silent, false, "没有连上服务器"},
               {Manner::Unheard, true, "解锁成功"},
               {Manner::Late, true, "解锁成功"}};
  for (const auto& [manner, unlocked, told] : cases) {
    // The number of unlocked rooms is also the index of the next locked one. Starting with none,
    // the first three cases all try room 0, since two of them fail, and the last one tries room 1.
    const int before = rooms().getStateRoomUnlockNum(), asked = server().asked(cspkg::CS_CMD_ROOM);
    server().behave(cspkg::CS_CMD_ROOM, manner);
    look(before);
    ASSERT_TRUE(game.tap("pic_jiesuo"));
    game.settle();
    ASSERT_TRUE(game.tap("button_ok"));
    // The manner may change only after the request has reached the server, otherwise it would be
    // answered normally and the case would test nothing.
    ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_ROOM) > asked; }));
    if (manner == Manner::Late) server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
    EXPECT_TRUE(game.until([&] { return game.sees(told); }, 200)) << game.texts();
    server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
    // The bool adds 0 or 1 to the count.
    EXPECT_EQ(rooms().getStateRoomUnlockNum(), before + unlocked);
    EXPECT_EQ(pieces(before).empty(), !unlocked);
    closeBoxes();
    expectAgreement(88888);
  }
}

TEST_F(Rooms, TwoGuestsTalkOnOneSofaUntilTheirTimeIsOver) {
  ASSERT_TRUE(game.enterClub("66666"));
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    ASSERT_TRUE(game.until([&] { return guests(room).size() == 2; })) << room;
    const auto both = guests(room);
    // Both actions hang under the same parent, which is how sitting on one sofa shows.
    EXPECT_EQ(both[0]->getCurrAction()->parent(), both[1]->getCurrAction()->parent());
    EXPECT_TRUE(game.until([&] { return both[0]->getAction() == "talk"; }));
    EXPECT_TRUE(hasIcon(room, 0) && hasIcon(room, 1));
  }
  // Nobody answers at first, and the question comes again.
  server().behave(cspkg::CS_CMD_ROOM, Manner::Silent);
  // Eight hours outlast the guests' stay. The half minute that follows passes while the server is
  // still silent, so the first question about their leaving gets lost.
  game.sleep(8 * kHour);
  game.pass(30'000);
  server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
  EXPECT_TRUE(game.until([&] { return guests(0).empty() && guests(1).empty() && guests(2).empty(); }, 300));
  EXPECT_TRUE(game.sees("包房客人接待完成"));
}

TEST_F(Rooms, AHeartPaysOnceWhateverBecomesOfTheAnswer) {
  ASSERT_TRUE(game.enterClub("66666"));
  const std::pair<Manner, bool> cases[] = {
      {Manner::Failing, false}, {Manner::Unheard, true}, {Manner::Answering, true}};
  // The guests on offer are asked for by themselves.
  ASSERT_TRUE(game.until([&] { return !rooms().getAllInfo().guestList.guestList.empty(); }));
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    // Each room takes one case, so every heart tapped is a fresh one: room 0 fails, room 1 is paid
    // unheard, room 2 is answered.
    const auto [manner, paid] = cases[room];
    const int asked = server().asked(cspkg::CS_CMD_ROOM);
    server().behave(cspkg::CS_CMD_ROOM, manner);
    tapIcon(room, 0);
    ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_ROOM) > asked; })) << room;
    // For the failing case this holds from the start, as the heart wasn't collected before either.
    // There the check on the icon below is the one that waits for the refusal to be dealt with.
    EXPECT_TRUE(game.until([&] { return rooms().getRoomInfo(room)->curGuest.isClickRedHeart == paid; }, 120));
    server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
    EXPECT_TRUE(game.until([&] { return hasIcon(room, 0) != paid; }))
        << "what wasn't paid can be tapped again";
    closeBoxes();
    expectAgreement(66666);
    // The sums have to agree both while the reward lies on the floor and after it is picked up, so
    // that collecting neither loses it nor counts it twice.
    rt::the<Drops>().collectAll();
    expectAgreement(66666);
  }
}

TEST_F(Rooms, AHeartPaysOnceWhenItsAnswerIsLateOrNeverKnown) {
  ASSERT_TRUE(game.enterClub("66666"));
  ASSERT_TRUE(game.until([&] { return !rooms().getAllInfo().guestList.guestList.empty(); }));
  const auto isCollected = [](int room) { return rooms().getRoomInfo(room)->curGuest.isClickRedHeart == 1; };
  // Returns once the server has received the request, with the manner still in force, so the
  // caller decides when answers flow again.
  const auto tapUnanswered = [&](int room, Manner manner) {
    const int asked = server().asked(cspkg::CS_CMD_ROOM);
    server().behave(cspkg::CS_CMD_ROOM, manner);
    tapIcon(room, 0);
    return game.until([&] { return server().asked(cspkg::CS_CMD_ROOM) > asked; });
  };
  // The server has paid already when it is asked for the balance.
  ASSERT_TRUE(tapUnanswered(0, Manner::Late));
  // The balance fetched here already includes the heart's pay, while the heart's own answer is
  // still held back. When that answer is let through, the pay must not be added a second time.
  InterfaceMgr::g_client->sendTimerReq();
  game.pass(3000);
  server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
  ASSERT_TRUE(game.until([&] { return isCollected(0); }));
  closeBoxes();
  expectAgreement(66666);

  // Neither the answer nor what the game asks after it comes through.
  const int asked = server().asked(cspkg::CS_CMD_CLUB);
  // This is set before the tap because the client turns to the club command by itself once the
  // room's answer is missing.
  server().behave(cspkg::CS_CMD_CLUB, Manner::Failing);
  ASSERT_TRUE(tapUnanswered(1, Manner::Unheard));
  ASSERT_TRUE(game.until([&] { return server().asked(cspkg::CS_CMD_CLUB) > asked; }));
  server().behave(cspkg::CS_CMD_ROOM, Manner::Answering);
  server().behave(cspkg::CS_CMD_CLUB, Manner::Answering);
  game.settle();
  // The server has paid, but the client couldn't learn of it, so its record still shows the heart
  // as open and the icon can be tapped again.
  EXPECT_FALSE(isCollected(1));
  tapIcon(1, 0);
  EXPECT_TRUE(game.until([&] { return game.sees("已重新连上服务器"); })) << "nothing is asked for twice";
  EXPECT_TRUE(game.until([&] { return isCollected(1); }));
  closeBoxes();
  expectAgreement(66666);
}

TEST_F(Rooms, ADuelIsNotEndedByTheOneThatWasLeft) {
  ASSERT_TRUE(game.enterClub("66666"));
  // The group_2 part is on screen while the player chooses dice, and group_1 takes its place with
  // the result.
  const auto isUnderWay = [&] { return game.control<rt::DisplayObject>("group_2") != nullptr; };
  tapIcon(0, 1);
  ASSERT_TRUE(game.until(isUnderWay));
  game.settle();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  tapIcon(1, 1);
  ASSERT_TRUE(game.until(isUnderWay));
  // The roomId in the message counts from one, the index in these tests from zero. So 1 is the
  // duel left in room 0, and 2 is the one now open in room 1.
  cspkg::CSRoomSystemDiceResultRsp late{.diceResult = 1, .roomId = 1};
  late.myDice = late.opponentDice = {1, 2, 3, 4, 5};
  fire(EventDef::UI_UPDATE_SROOM_DICE, late);
  // Checked without letting time pass: the listeners have to be done when fire returns.
  EXPECT_TRUE(isUnderWay());
  late.roomId = 2;
  fire(EventDef::UI_UPDATE_SROOM_DICE, late);
  EXPECT_FALSE(isUnderWay());
  game.settle();
}

TEST_F(Rooms, ADuelShowsBothHandsAndMovesTheStake) {
  ASSERT_TRUE(game.enterClub("66666"));
  tapIcon(1, 1);
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_2"); }));
  game.settle();
  EXPECT_FALSE(hasIcon(1, 1));
  rt::DisplayObject* skin = InterfaceMgr::g_ui->getUI(UIDefines::UIID_DICE)->getRes();
  const rt::Point die = IUIModule::find(skin, "p2_touzi1")->toStage({20, 20});
  // The first tap marks the die and the second takes the mark off again.
  for (const bool marked : {true, false}) {
    game.tapAt(die);
    EXPECT_EQ(game.control<rt::DisplayObject>("pic_xuanzhong1") != nullptr, marked);
  }
  ASSERT_TRUE(game.tap("group_2/btn_queding"));
  EXPECT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_1"); }));
  game.settle();
  for (const char* part : {"pic_paixing1", "pic_paixing2"})
    EXPECT_TRUE(game.control<rt::DisplayObject>(part));
  expectAgreement(66666);
  ASSERT_TRUE(game.tap("group_1/btn_queding"));
  game.settle();
  EXPECT_FALSE(hasIcon(1, 1)) << "there is one duel an hour";

  // The next one begins with nothing of the last, and whoever lets the time run out keeps the dice.
  game.sleep(kHour);
  tapIcon(1, 1);
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_2"); }));
  for (const char* part : {"group_1", "pic_paixing1", "pic_win", "pic_lose", "pic_draw", "pic_xuanzhong1"}) {
    EXPECT_FALSE(game.control<rt::DisplayObject>(part)) << part;
  }
  EXPECT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_1"); }, 20));

  // Without a result the player can leave at once.
  game.tap("group_1/btn_queding");
  game.sleep(kHour);
  tapIcon(1, 1);
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_2"); }));
  game.settle();
  server().behave(cspkg::CS_CMD_ROOM, Manner::Failing);
  ASSERT_TRUE(game.tap("group_2/btn_fangqi"));
  EXPECT_TRUE(game.until([&] { return game.control("button_ok"); }));
  closeBoxes();
  // Here the screen closes without a box to confirm, unlike leaving a duel that is still under
  // way.
  ASSERT_TRUE(game.tap("btn_quxiao"));
  game.settle();
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_DICE));
}

TEST_F(Rooms, StandWhileTheClubIsFurnishedAndMoveWhenItGrows) {
  ASSERT_TRUE(game.enterClub("66666"));
  ASSERT_TRUE(game.until([&] { return guests(2).size() == 2; }));
  const auto before = rooms().getAllInfo().roomList;
  // Checks that each room's pieces are attached and visible, then waits for the given number of
  // guests: none while furnishing, two otherwise.
  const auto stand = [&](std::size_t seated) {
    for (int room = 0; room < PrivateRoom::kMost; ++room) {
      EXPECT_FALSE(pieces(room).empty());
      for (const auto& piece : pieces(room)) EXPECT_TRUE(piece->parent() && piece->visible());
      EXPECT_TRUE(game.until([&] { return guests(room).size() == seated; })) << room;
    }
  };
  game.tap("bottom/button_open");
  game.settle();
  ASSERT_TRUE(game.tap("button_zhuangxiu"));
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_controller->isBuilding(); }));
  game.settle();
  stand(0);
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  ASSERT_TRUE(game.tap("button_calcel"));
  ASSERT_TRUE(game.until([] { return !InterfaceMgr::g_controller->isBuilding(); }));
  stand(2);
  EXPECT_EQ(rooms().getAllInfo().roomList, before);

  const RoomTile front = pieces(0)[0]->getPos();
  user().clubMoney = 200'000'000;
  // Client and server each keep their own money and level, so both are raised. The button depends
  // on the client's values and the purchase on the server's.
  server().change([](sandbox::World& world) {
    world.player(66666).money = 200'000'000;
    world.player(66666).level = 80;
  });
  user().clubLevel = 80;
  g_clubExpand->setExpandBtn();
  game.settle();
  const int height = map().sizeY();
  map().moveView(0, 0);
  const rt::Point corner = map().tileToStage({0, height});
  // Brings the floor's corner, where the button for growing is, to the point (400, 240). A corner
  // at (100, 700) needs a shift of 300 and -460.
  map().moveView(400 - corner.x, 240 - corner.y);
  ASSERT_TRUE(game.tap("button_kuojianleft"));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.until([&] { return map().sizeY() > height; }));
  // The rooms move down by as many rows as the floor gains: from 20 to 22 rows, a piece at y = 5
  // goes to 7.
  EXPECT_EQ(pieces(0)[0]->getPos().y, front.y + map().sizeY() - height);
  stand(2);
}

TEST_F(Rooms, OfFriendsAreSeenOnAVisitAndTheOwnOnesAgainAtHome) {
  ASSERT_TRUE(game.enterClub("66666"));
  ASSERT_TRUE(game.until([&] { return guests(0).size() == 2; }));
  const std::size_t own = pieces(0).size();
  // The numbers fall from friend to friend, so a room left standing from the visit before would
  // show. With 2, rooms 0 and 1 have furniture and room 2 has none.
  const struct {
    std::uint32_t uin;
    int rooms;
  } friends[] = {{640320020, 3}, {640320018, 2}, {640320005, 0}};
  for (const auto& each : friends) {
    ASSERT_TRUE(visit(game, each.uin));
    for (int room = 0; room < PrivateRoom::kMost; ++room) {
      EXPECT_EQ(!pieces(room).empty(), room < each.rooms) << each.uin;
      EXPECT_TRUE(guests(room).empty());
    }
  }
  ASSERT_TRUE(goHome(game));
  EXPECT_EQ(pieces(0).size(), own);
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    EXPECT_TRUE(game.until([&] { return guests(room).size() == 2; })) << room;
  }
}

TEST_F(Rooms, OfAFriendAreShownFromTheirRecord) {
  ASSERT_TRUE(game.enterClub("66666"));
  ASSERT_TRUE(game.until([&] { return guests(0).size() == 2; }));
  // Creating the map anew below clears the floor, so the player's own club is kept here and
  // restored at the end.
  const ClubContent own = ClubContent::capture(map());
  const auto record = rooms().getAllInfo();
  struct Away : IGameBuddy {
    bool isAtHome() const override { return !away; }
    bool away = true;
  } buddy;
  // The global points to a local object and has to be reset before the test ends. The checks in
  // between are EXPECT, which don't leave the test early, so the reset is reached.
  InterfaceMgr::g_buddy = &buddy;
  map().createMap(1, 21, 21);
  for (int room = 0; room < PrivateRoom::kMost; ++room) EXPECT_TRUE(guests(room).empty());
  cspkg::CSRoomInfomation theirs = record;
  theirs.roomList.roomList.resize(1);
  // An item with an unknown id must be passed over without spoiling the rest. If the record holds
  // 8 items, this list has 9, and 7 pieces appear: the floor is no piece and the unknown one is
  // dropped.
  theirs.roomList.roomList[0].list.items.push_back({.id = 999'999});
  rooms().endBuddyHome(theirs);
  game.pass(3000);
  EXPECT_EQ(pieces(0).size(), record.roomList.roomList[0].list.items.size() - 1);  // but for the floor
  EXPECT_TRUE(pieces(1).empty());
  EXPECT_TRUE(guests(0).empty());
  // Showing the friend's record must not overwrite the player's own.
  EXPECT_EQ(rooms().getAllInfo().roomList, record.roomList);

  buddy.away = false;
  map().createMap(1, 21, 21);
  own.restore(map());
  for (int room = 0; room < PrivateRoom::kMost; ++room) {
    EXPECT_TRUE(game.until([&] { return guests(room).size() == 2; })) << room;
  }
  InterfaceMgr::g_buddy = nullptr;
}

TEST_F(Rooms, TheGuestBoardOffersWhatThePlayerCanDo) {
  ASSERT_TRUE(game.enterClub("66666"));
  cspkg::CSRoomInfomation all = rooms().getAllInfo();
  // Two places with one guest listed leave one free. The record goes in through onGetInfo as if
  // the server had sent it. At least two guests have to be on offer, as at() throws otherwise.
  all.orderList.unlockCount = 2;
  all.orderList.guestList = {all.guestList.guestList.at(0)};
  rooms().onGetInfo(all);
  user().clubLevel = 35;
  show(UIDefines::UIID_SROOM_CALLACTOR);
  const auto part = [&](const char* name) { return game.control<rt::DisplayObject>(name); };
  const auto pointAt = [&](const char* name) {
    // Only moves the pointer, without a tap, and gives the board half a second to react.
    game.runtime->input().move(part(name)->boundsIn(rt::Runtime::current().stage()).centre());
    game.pass(500);
  };
  EXPECT_FALSE(part("btn_quxiaoxiao1"));
  pointAt("group_star1");
  EXPECT_TRUE(part("btn_quxiaoxiao1"));
  EXPECT_TRUE(game.sees("【包房经验】")) << game.texts();
  pointAt("btn_quxiaoxiao1");
  EXPECT_TRUE(part("btn_quxiaoxiao1")) << "it stays for the tap";
  pointAt("pic_suomingdan3");
  EXPECT_FALSE(part("btn_quxiaoxiao1"));
  EXPECT_TRUE(game.sees("需要夜店等级35")) << game.texts();

  // A part without filters is drawn normally and can be used; one with filters is shown as
  // unavailable.
  EXPECT_TRUE(part("pic_suomingdan3")->filters().empty()) << "the next place can be had";
  EXPECT_FALSE(part("pic_suomingdan4")->filters().empty());
  EXPECT_TRUE(part("group_keren1/btn_jiarumingdan")->filters().empty());
  all.orderList.guestList.push_back(all.guestList.guestList.at(1));
  rooms().onGetInfo(all);
  fire(EventDef::UPDATE_SROOM_CALLACTOR);
  EXPECT_FALSE(part("group_keren1/btn_jiarumingdan")->filters().empty()) << "all places are taken";

  ASSERT_TRUE(game.tap("btn_jiedai2"));
  game.settle();
  EXPECT_TRUE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_SROOM_CHOOSE));
  // The chooser has to go before the taps on the board below it continue.
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_SROOM_CHOOSE);
  game.settle();
  ASSERT_TRUE(game.tap("pic_suomingdan4"));
  game.settle();
  EXPECT_FALSE(game.sees("解锁需要")) << game.texts();
  user().clubMoney = 4'900'000;  // and what a guest pays meanwhile
  ASSERT_TRUE(game.tap("pic_suomingdan3"));
  game.settle();
  EXPECT_TRUE(game.sees("您的钞票不足")) << game.texts();
}

TEST_F(Rooms, TheGuestBoardShowsNewGuestsWhenTheyCome) {
  ASSERT_TRUE(game.enterClub("66666"));
  cspkg::CSRoomInfomation all = rooms().getAllInfo();
  all.guestList.guestList.clear();
  rooms().onGetInfo(all);
  show(UIDefines::UIID_SROOM_CALLACTOR);
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_keren1"));
  // The board stays open all the while and has to fill itself when new guests are fetched.
  game.sleep(2 * kHour);
  EXPECT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("group_keren1") != nullptr; }));
}

TEST_F(Rooms, ALockedRoomSaysWhatItTakes) {
  ASSERT_TRUE(game.enterClub("66666"));
  cspkg::CSRoomInfomation all = rooms().getAllInfo();
  all.roomList.roomList.clear();
  rooms().onGetInfo(all);
  show(UIDefines::UIID_SROOM_INFO);
  const struct {
    const char *tab, *condition;
  } cases[] = {{"btn_2haofang", "19*19"}, {"btn_3haofang", "21*21"}, {"btn_1haofang", "夜店等级30"}};
  for (const auto& each : cases) {
    ASSERT_TRUE(game.tap(each.tab));
    game.settle();
    EXPECT_TRUE(game.sees(each.condition)) << each.tab << game.texts();
  }
}

TEST_F(Rooms, AGuestIsServedOnlyInAFreeRoom) {
  ASSERT_TRUE(game.enterClub("66666"));
  cspkg::CSRoomInfomation all = rooms().getAllInfo();
  // Cut to two entries, the third room counts as locked. The second is emptied and given a level,
  // and the first keeps its guest, which gives one room for each of the three states.
  all.roomList.roomList.resize(2);
  all.roomList.roomList[1].curGuest = {};
  all.roomList.roomList[1].level = 3;
  rooms().onGetInfo(all);
  rooms().callGuest(0);
  game.settle();
  for (const char* state : {"(正在接待)", "(3级)", "(未解锁)"}) EXPECT_TRUE(game.sees(state)) << state;
  const struct {
    const char *room, *refusal;
  } cases[] = {{"btn_1hao", "该包房正在接待客人"}, {"btn_3hao", "包房未解锁,无法接待"}};
  for (const auto& each : cases) {
    ASSERT_TRUE(game.tap(each.room));
    game.settle();
    EXPECT_TRUE(game.sees(each.refusal)) << game.texts();
    closeBoxes();
    EXPECT_TRUE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_SROOM_CHOOSE));
  }
  ASSERT_TRUE(game.tap("btn_2hao"));
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_SROOM_CHOOSE));
}

TEST_F(Rooms, NobodyIsServedWhoWasNotCalled) {
  ASSERT_TRUE(game.enterClub("66666"));
  cspkg::CSRoomInfomation all = rooms().getAllInfo();
  // The room is freed first, so the refusal can't come from a guest already in it. The chooser is
  // opened directly and not through callGuest, so no guest has been picked.
  all.roomList.roomList.at(0).curGuest = {};
  rooms().onGetInfo(all);
  show(UIDefines::UIID_SROOM_CHOOSE);
  ASSERT_TRUE(game.tap("btn_1hao"));
  game.settle();
  EXPECT_TRUE(game.sees("接待失败")) << game.texts();
}

}  // namespace
}  // namespace velora
