// Parties on the built-in server: what one player does there, others see, and the world keeps the same books.

#include "club/GameMap.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/PartyRest.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "runtime/input/Back.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Charm.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/Treats.h"
#include "shell/GameScreen.h"
#include "tests/Balances.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;
using Guest = sandbox::Caller<PartyWire>;

// One real game plays against the built-in server, while guests speak to the same server's party
// side without a game of their own. Tests check three places against each other: what the screen
// shows, what a guest hears, and what the sandbox world holds. A test calls start first, then goes
// into a room.
class PartiesTest : public testing::Test {
 protected:
  // With company false, the room is left to the player and the guests a test makes, so actors can
  // be counted exactly and nobody else interferes.
  void start(const std::string& account, bool company) {
    ASSERT_TRUE(game.enterClub(account));
    game.servers->game.change(
        [company](sandbox::World& world) { world.the<sandbox::Company>().comes = company; });
  }
  /// As velora --open does.
  Playing::Outcome open(const std::string& screen) {
    // Opening a screen only sets things going; a room id other than 0 is the sign that the player
    // is in. The result of that wait is returned, for the caller to assert.
    GameScreen::all().at(screen)();
    const auto there = game.until([] { return g_partyManager->room().id != 0; });
    game.settle();
    return there;
  }
  std::unique_ptr<Guest> guest(std::uint32_t uin) {
    return std::make_unique<Guest>(game.servers->party, game.servers->accounts, uin);
  }
  // Null when no answer to the request was heard. Otherwise the pointer leads into the heard
  // message itself, not to a copy.
  static const rtppkg::CSRoomData* enter(Guest& who, std::uint32_t room) {
    who.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = room});
    const auto* entered = who.hears(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp);
    return entered ? &entered->roomData : nullptr;
  }

  Playing game;
};

TEST_F(PartiesTest, OthersSeeWhereThePlayerGoes) {
  start("88888", false);
  ASSERT_TRUE(open("club_fangzhudiban"));
  // The first guest is in the room during the walk and hears it as events. The late one enters
  // afterwards, so it can know the player's place only from the room data.
  const auto other = guest(66666), late = guest(55555);
  ASSERT_TRUE(enter(*other, g_partyManager->room().id));
  EXPECT_TRUE(game.until([] { return g_partyManager->findActor(66666) != nullptr; }));

  ASSERT_TRUE(game.tap("btn_suoqi"));
  game.pass(1000);
  const RoomTile target{8, 3};
  game.tapAt(InterfaceMgr::g_map->tileToStage(target));
  // The start is awaited before the end: a player who has not set off yet is not walking either,
  // and the second wait would be over at once.
  EXPECT_TRUE(game.until([] { return g_partyManager->getSelfActor()->isWalking(); }, 2));
  EXPECT_TRUE(game.until([] { return !g_partyManager->getSelfActor()->isWalking(); }));
  game.pass(500);
  EXPECT_EQ(g_partyManager->getSelfActor()->getPos(), target);
  EXPECT_TRUE(other->hears(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::moveEvent));
  const auto* stands = other->hears(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::standEvent);
  ASSERT_TRUE(stands);
  EXPECT_EQ(stands->curLocation, (rtppkg::CSLocation{.xpos = 8, .ypos = 3}));

  const auto* room = enter(*late, g_partyManager->room().id);
  ASSERT_TRUE(room);
  const auto& members = room->memberList.player;
  const auto player = std::ranges::find(members, wire::UInt64(88888), &rtppkg::CSPlayer::uin);
  ASSERT_NE(player, members.end());
  EXPECT_EQ(sandbox::Room::tileOf(*player), target);
}

TEST_F(PartiesTest, WhoSitsAndTapsAnotherSeatChangesOver) {
  start("88888", false);
  g_partyManager->enterParty({.room = sandbox::OpenRooms::kOfficialRoom});
  ASSERT_TRUE(game.until([] { return g_partyManager->room().id != 0; }));
  game.settle();
  const Ref<Actor> self = g_partyManager->getSelfActor();
  int seats = 0;
  // The loop goes over a copy, since the game runs on inside it. Seats beyond the third are
  // counted but not tapped; from the second tap on, the player is already sitting and has to
  // change over.
  for (const auto& piece : std::vector(InterfaceMgr::g_map->getFurnitureList())) {
    if (piece->getTypeID() != Furniture::FRN_TYPE_SEAT || ++seats > 3) continue;
    rt::Point at = InterfaceMgr::g_map->tileToStage(piece->getPos());
    // The view is moved to bring the seat towards 400, 240: one found at 500, 300 asks for a move
    // by -100, -60. The stage point is then taken afresh, as the old one no longer holds.
    InterfaceMgr::g_map->moveView(400 - at.x, 240 - at.y);
    at = InterfaceMgr::g_map->tileToStage(piece->getPos());
    game.tapAt({at.x, at.y - 5});
    EXPECT_TRUE(game.until([&] { return ActorState_PartyRest::seatOf(*self) == piece; }, 20)) << seats;
  }
  // More than three seats in the room means that the loop really tapped three and did not pass for
  // want of furniture.
  EXPECT_GT(seats, 3);
}

TEST_F(PartiesTest, ATreatForAllIsPaidAndCountsAsInTheWorld) {
  start("66666", true);
  ASSERT_TRUE(open("club_fangzhudiban"));
  // The treat is for everybody, so there has to be company before it is ordered.
  ASSERT_TRUE(game.until([] { return g_partyManager->getNumActors() > 4; }));
  ASSERT_TRUE(game.tap("btn_qingquanchang"));
  ASSERT_TRUE(game.tap("group_hejiu1/btn_jiu1"));
  ASSERT_TRUE(game.until([this] { return game.sees("您要请全场喝一杯吗"); }));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_TRUE(game.until([this] { return game.sees("请所有人喝了一杯"); }, 10)) << game.texts();
  constexpr int kAnEvening = 170'000;  // in which others treat the player, too
  game.pass(kAnEvening);
  while (game.control("button_close")) {  // somebody asks for a dance
    ASSERT_TRUE(game.tap("button_close"));
    game.settle();
  }
  ASSERT_TRUE(game.tap("btn_likaipaidui"));
  ASSERT_TRUE(game.until(GameMap::isOwnClub));
  game.settle();
  EXPECT_TRUE(balancesAgree(game, 66666));
  const auto& standing = InterfaceMgr::g_user->partyData;
  // The game has kept its own sums from the messages of the evening. They must equal the world's,
  // with nothing lost or counted twice; charm is worked out from the kept player, not read from a
  // field.
  game.servers->game.change([&](sandbox::World& world) {
    auto& kept = world.player(66666);
    EXPECT_EQ(InterfaceMgr::g_user->clubGold, kept.gold);
    EXPECT_EQ(standing.credit, kept.credit);
    const auto charm = world.the<sandbox::Charm>().standing(kept);
    EXPECT_EQ(standing.totalCharm, charm.totalCharm);
    EXPECT_EQ(standing.charmLevel, charm.charmLevel);
    EXPECT_EQ(standing.curCharm, charm.curCharm);
  });
}

TEST_F(PartiesTest, ADanceTakesStaminaAndEndsAfterHalfAMinute) {
  start("88888", true);
  ASSERT_TRUE(open("list_shishipaidui"));
  const int stamina = InterfaceMgr::g_user->actorHP;
  const auto dances = [] { return InterfaceMgr::g_user->actorHP; };
  // A fall in stamina shows that somebody accepted. Up to eight invitations are made, and boxes
  // left over from the last one are closed first, five at most, so that they do not stand in the
  // way.
  for (int asked = 0; asked < 8 && dances() == stamina; ++asked) {  // some say no
    for (int boxes = 0; boxes < 5 && game.control("button_ok"); ++boxes) ASSERT_TRUE(game.tap("button_ok"));
    fire(EventDef::CLICK_PLAYER, g_partyManager->getPlayerInfo().front().uin.low());
    game.pass(500);
    ASSERT_TRUE(game.tap("btn_tiaowu"));
    game.pass(4000);
  }
  // Exactly one point is gone however often the player had to ask, so refusals cost nothing.
  EXPECT_EQ(dances(), stamina - 1) << game.texts();
  EXPECT_FALSE(game.sees("等待对方回复"));
  const Ref<Actor> self = g_partyManager->getSelfActor();
  // The wrapper's origin in stage coordinates must lie well within the picture, which shows that
  // the dance has not thrown the figure off its place.
  const rt::Point feet = self->getWrapper()->toStage({});
  EXPECT_TRUE(feet.x > 50 && feet.x < 700 && feet.y > 150 && feet.y < 400) << feet.x << " " << feet.y;
  EXPECT_EQ(self->getAction().substr(0, 5), "dance");
  EXPECT_TRUE(game.until([&] { return self->isWalking(); }, 40)) << "off the dance floor";
}

TEST_F(PartiesTest, FromTheMiddleOfALargeDanceFloorTheNearestWayLeadsOff) {
  constexpr std::uint32_t kHost = 66666;  // with one of ten by ten tiles
  start(std::to_string(kHost), true);
  g_partyManager->createParty({.name = "舞会", .members = 10});
  ASSERT_TRUE(game.until([] { return g_partyManager->getNumActors() > 1; }));
  game.settle();
  std::vector<RoomTile> floors;
  for (const auto& piece : InterfaceMgr::g_map->getFurnitureList()) {
    if (Furniture::isDanceFloor(piece->row())) floors.push_back(piece->getPos());
  }
  // Sorting by x, then y, makes the choice independent of the order in which the map lists its
  // furniture.
  std::ranges::sort(floors, {}, [](RoomTile tile) { return std::pair(tile.x, tile.y); });
  const RoomTile middle = floors[floors.size() / 2];
  // The dance is arranged directly in the world, which allows the exact tiles to be set: the
  // player on the chosen one, the guest next to it at x - 1. The invitation must come before the
  // answer that refers to it.
  game.servers->game.change([&](sandbox::World& world) {
    auto& treats = world.the<sandbox::Treats>();
    sandbox::Room& room = *world.the<sandbox::OpenRooms>().roomOf(kHost);
    rtppkg::CSPlayer& guest = room.members().back();
    treats.inviteToDance(room, *room.member(kHost), guest.uin.low());
    const auto x = static_cast<std::uint32_t>(middle.x), y = static_cast<std::uint32_t>(middle.y);
    treats.answerDance(room, guest,
                       {.fromUin = wire::UInt64(kHost),
                        .result = rtppkg::RESULT_ACCEPT,
                        .fromDanceStatus = {.curLocation = {x, y}},
                        .toDanceStatus = {.curLocation = {x - 1, y}}});
  });
  const Ref<Actor> self = g_partyManager->getSelfActor();
  ASSERT_TRUE(game.until([&] { return self->getPos() == middle; }, 2));
  ASSERT_TRUE(game.until([&] { return self->isWalking(); }, 40));
  // The path is read as soon as the walk begins, while it still has its steps; more than twelve
  // would mean a detour.
  EXPECT_LE(self->getWalkPath().size(), 12u);
}

TEST_F(PartiesTest, NobodyWaitsForADanceThatCanNotBe) {
  constexpr std::uint32_t kOne = 66666, kOther = 55555;
  start("88888", false);
  ASSERT_TRUE(open("list_shishipaidui"));
  const std::uint32_t room = g_partyManager->room().id;
  const auto one = guest(kOne), other = guest(kOther);
  ASSERT_TRUE(enter(*one, room) && enter(*other, room));
  ASSERT_TRUE(game.until([] { return g_partyManager->getNumActors() == 3; }));
  // Invites the first guest through the game's own buttons and expects the given text within two
  // seconds, be it the waiting notice or a refusal.
  const auto ask = [&](const std::string& waits) {
    fire(EventDef::CLICK_PLAYER, kOne);
    game.pass(500);
    ASSERT_TRUE(game.tap("btn_tiaowu"));
    EXPECT_TRUE(game.until([&] { return game.sees(waits); }, 2)) << game.texts();
  };
  // Starts a dance between two members straight in the world, without either being asked. Both
  // must be in the room and two places free, since the results are dereferenced.
  const auto dances = [&](std::uint32_t from, std::uint32_t to) {
    game.servers->game.change([&](sandbox::World& world) {
      auto& treats = world.the<sandbox::Treats>();
      sandbox::Room& here = *world.the<sandbox::OpenRooms>().room(room);
      const auto places = *treats.placesForTwo(here);
      treats.inviteToDance(here, *here.member(from), to);
      treats.answerDance(here, *here.member(to),
                         {.fromUin = wire::UInt64(from),
                          .result = rtppkg::RESULT_ACCEPT,
                          .fromDanceStatus = {.curLocation = places.first},
                          .toDanceStatus = {.curLocation = places.second}});
    });
  };
  // The opposite direction: a guest invites the player, whose game must put the question on the
  // screen.
  const auto asks = [&](Guest& who) {
    who.say(&CSTcpPkgBody::player, &rtppkg::CSPlayerUnion::danceInvitorReq, {.toUin = wire::UInt64(88888)});
    EXPECT_TRUE(game.until([&] { return game.sees("邀请你一起跳舞"); }, 2));
  };

  const std::uint32_t stamina = InterfaceMgr::g_user->actorHP;
  // Only the world's figure is set to 0 here. The invitation has to end in the refusal, with no
  // waiting notice left behind, and the old value is put back for the steps that follow.
  game.servers->game.change([](sandbox::World& world) { world.player(88888).stamina = 0; });
  ask("没有足够的体力");
  game.settle();
  ASSERT_TRUE(game.tap("button_close"));
  game.settle();
  EXPECT_FALSE(game.sees("等待对方回复"));
  game.servers->game.change([&](sandbox::World& world) { world.player(88888).stamina = stamina; });

  ask("等待对方回复");
  // The invited guest starts dancing with somebody else while the player still waits, so the
  // notice has to give way to the explanation.
  dances(kOther, kOne);
  EXPECT_TRUE(game.until([&] { return game.sees("他已经开始跳舞了"); }, 2)) << game.texts();
  EXPECT_FALSE(game.sees("等待对方回复"));
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));

  const auto questionGoes = [&] { return game.until([&] { return !game.sees("邀请你一起跳舞"); }, 2); };
  // Leaving must also take back a question that the guest had asked. With none open that check
  // holds at once, as in the first two calls, which merely end the guests' dance; the third call
  // follows a question and puts it to the test.
  const auto comeAgain = [&](Guest& who) {  // who leaves dances no more
    who.say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
    EXPECT_TRUE(questionGoes());
    ASSERT_TRUE(enter(who, room));
    game.settle();
  };
  comeAgain(*other);
  comeAgain(*one);
  asks(*one);
  comeAgain(*one);
  asks(*one);
  // The player has both a question from this guest and the ring around it open when a dance with
  // the other begins. The guest must be told of the failure, and ring and question must both go.
  fire(EventDef::CLICK_PLAYER, kOne);
  dances(88888, kOther);
  EXPECT_TRUE(one->hears(&CSTcpPkgBody::player, &rtppkg::CSPlayerUnion::danceFailToInviteRsp));
  EXPECT_TRUE(game.until([] { return !g_partyManager->getRingActor(); }, 2));
  EXPECT_TRUE(questionGoes());
}

TEST_F(PartiesTest, WhoAsksForFriendshipIsInTheListOnceThePlayerIsHome) {
  start("88888", true);
  ASSERT_TRUE(open("club_fangzhudiban"));
  ASSERT_TRUE(game.until([] { return rt::the<PartyCounts>().of("group_xiaoxi") > 0; }));
  ASSERT_TRUE(game.tap("group_xiaoxi"));
  ASSERT_TRUE(game.until([this] { return game.sees("请求加您为好友"); }));
  game.settle();
  // Taken before the request is accepted, so that the growth by one can be measured at home, where
  // the list may take a moment to follow.
  const int friends = g_friendList->getBuddiesNum();
  ASSERT_TRUE(game.tap("btn_queding"));
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_likaipaidui"));
  ASSERT_TRUE(game.until(GameMap::isOwnClub));
  EXPECT_TRUE(game.until([&] { return g_friendList->getBuddiesNum() == friends + 1; })) << friends;
}

TEST_F(PartiesTest, TheWindowLeadsIntoAnOwnParty) {
  start("88888", false);
  GameScreen::all().at("club_chuangjianpaidui")();
  game.settle();
  // Blank names must be refused, the wide space U+3000 included. The empty entry types nothing,
  // which leaves the field untouched for the first try.
  for (const std::string name : {"", "  ", "\u3000 "}) {  // first as it is, with a hint that is no name
    if (!name.empty()) game.type("label_name", name);
    ASSERT_TRUE(game.tap("btn_kaishipaidui"));
    EXPECT_TRUE(game.until([this] { return game.sees("派对名称不能为空"); })) << name;
    game.settle();
    ASSERT_TRUE(game.tap("button_ok"));
    game.settle();
  }
  game.type("label_name", "周末派对");
  // All that the player has, and the last of it paid by guests a moment ago.
  const auto money =
      static_cast<std::uint32_t>(std::stoul(game.control<rt::TextField>("label_jingfei")->text()));
  // The world is set 60 behind the game: with 1000 in the field it holds 940 while the game shows
  // 1000. The party must come about all the same.
  game.servers->game.change([&](sandbox::World& world) { world.player(88888).money = money - 60; });
  InterfaceMgr::g_user->setMoney(money, false);
  ASSERT_TRUE(game.tap("btn_kaishipaidui"));
  ASSERT_TRUE(game.until([] { return g_partyManager->isPartyOwner(); })) << game.texts();
  EXPECT_LT(InterfaceMgr::g_user->clubMoney, money);
  EXPECT_EQ(g_partyManager->room().name, "周末派对");
  game.settle();
  ASSERT_TRUE(game.tap("btn_likaipaidui"));
  EXPECT_TRUE(game.until(GameMap::isOwnClub));
}

TEST_F(PartiesTest, APartyThatIsGivenUpTooLateHasBeenPaidFor) {
  start("66666", false);
  const std::uint32_t money = InterfaceMgr::g_user->clubMoney;
  // The city carries 4 above the lower sixteen bits and 1 within them, 262145 in all.
  g_partyManager->createParty({.name = "周末派对", .members = 50, .city = 4 << 16 | 1});
  ASSERT_TRUE(game.until([] { return PartyTcp::instance().isConnected(); }));
  // Giving up only after the connection stands and the servers have caught up makes it too late to
  // avoid the payment. The money must fall, and the player must still get home.
  game.servers->catchUp();
  g_partyManager->exitParty();
  EXPECT_TRUE(game.until([&] { return InterfaceMgr::g_user->clubMoney < money; }, 10));
  EXPECT_TRUE(game.until(GameMap::isOwnClub)) << "the server may have let the player in by then";
}

/// Only the club can be furnished.
TEST_F(PartiesTest, APartyRoomIsTakenAsItIs) {
  start("88888", false);
  g_partyManager->tryCreateParty();
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_CREATE) != nullptr; }));
  game.settle();
  ASSERT_TRUE(game.tap("btn_xiala"));
  game.settle();
  EXPECT_TRUE(game.control<rt::DisplayObject>("group_btn"));
  // Going back once closes the list alone; the window is still there, as the next tap on its
  // button needs it.
  rt::goBack(game.runtime->stage());
  EXPECT_FALSE(game.control<rt::DisplayObject>("group_btn")) << "the list goes before the window";
  ASSERT_TRUE(game.tap("btn_xiala"));
  game.settle();
  ASSERT_TRUE(game.tap("group_btn/btn_1hao"));
  game.settle();
  // Choosing a room must not raise a box to confirm; the name can be typed straight away.
  EXPECT_FALSE(game.control("button_ok")) << game.texts();
  game.type("label_name", "新房间");
  ASSERT_TRUE(game.tap("btn_kaishipaidui"));
  EXPECT_TRUE(game.until([] { return g_partyManager->isPartyOwner(); })) << game.texts();
}

}  // namespace
}  // namespace velora
