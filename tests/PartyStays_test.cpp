// Party rooms as the player lives them: going there, moving about, and every way home.

#include "app/TimeUtil.h"
#include "features/party/PartySession.h"
#include "features/party/PartyTalk.h"
#include "features/party/actions.schema.h"
#include "features/party/chat.schema.h"
#include "features/party/events.schema.h"
#include "features/rooms/IPrivateRooms.h"
#include "features/turntable/VampireTableMgr.h"
#include "features/turntable/turntable.schema.h"
#include "runtime/text/InputField.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/social.schema.h"
#include "tests/PartyHost.h"
#include "tests/Visiting.h"

namespace velora {
namespace {

using rtppkg::CSBroadcastEventUnion;
using rtppkg::CSPlayerUnion;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

std::uint32_t own() {
  return InterfaceMgr::g_user->userid;
}

// Each test starts in the own club, whose pieces are noted before any party replaces the map.
// expectHome() then compares against these notes, so a test can end a stay in whatever way it
// likes and check the return with one call.
class PartyStaysTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.enterClub("66666"));
    // A copy, not a reference: the map's own list changes as soon as a party room is loaded.
    club = map().getDecoration().items;
    privatePieces = piecesOfPrivateRooms();
  }

  static std::size_t piecesOfPrivateRooms() {
    std::size_t count = 0;
    // Rooms 0, 1 and 2 are added up to a single number, so a piece that moved from one private
    // room to another would not show.
    for (int room = 0; room < 3; ++room)
      InterfaceMgr::g_stateRoomMgr->eachSRoomFrn(room, [&](Furniture&) { ++count; });
    return count;
  }

  /// The own club stands as it was left, can be furnished, and belongs to nobody else's HUD.
  void expectHome(const std::string& message) {
    // Both conditions are needed: a player who set out from the own club may still be standing in
    // it while on the way. The limit of 30 must outlast the game's own patience, as some tests
    // leave a request without an answer and wait for the game to give up.
    EXPECT_TRUE(game.until([] { return GameMap::isOwnClub() && !g_partyManager->isEnteringParty(); }, 30))
        << message;
    EXPECT_TRUE(game.until([&] { return game.sees(message); }, 5)) << game.texts();
    game.settle();
    // Compared only after settle(), once the club has had time to load again.
    EXPECT_EQ(map().getDecoration().items, club) << message;
    EXPECT_EQ(piecesOfPrivateRooms(), privatePieces);
    EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::NORMAL);
    EXPECT_TRUE(game.control("bottom/button_open")) << "the club's own display is back";
    EXPECT_EQ(g_partyManager->getNumActors(), 0);
    EXPECT_FALSE(PartyTcp::instance().isConnected());
  }
  /// Where the open list has its first entry.
  static rt::Point firstPartner() {
    auto* chat = InterfaceMgr::g_ui->getUI(UIDefines::UIID_CHAT)->getRes();
    // The point lies 60 to the right and 30 down from the list's own origin, and is converted to
    // stage coordinates because tapAt() takes those.
    return IUIModule::find(chat, "group_liaotianduixiang")->toStage({60, 30});
  }
  // With the player's own uin this ends the stay, or lets the player go on to the next room if
  // they have asked to leave. With another uin it takes that guest out of the room.
  void leave(std::uint32_t uin, int how) {
    host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::leaveEvent,
             {.uin = wire::UInt64(uin), .type = static_cast<std::uint32_t>(how)});
  }

  Playing game;
  // After game, which it holds by reference: it is built later and destroyed earlier.
  PartyHost host{game};
  std::vector<cspkg::CSClubDecorationItem> club;
  std::size_t privatePieces = 0;
};

TEST_F(PartyStaysTest, EveryEndOfAStayLeadsHomeAndSaysWhy) {
  // The message is a piece of the text that must be on the screen afterwards, and the function
  // brings the stay to its end.
  const struct {
    const char* message;
    std::function<void()> end;
  } cases[] = {
      {"", [this] { leave(own(), rtppkg::LEAVE_TYPE_ACTIVE); }},
      {"踢出了派对", [this] { leave(own(), rtppkg::LEAVE_TYPE_BE_KICKED); }},
      {"欢乐的时光", [this] { leave(own(), rtppkg::LEAVE_TYPE_ROOM_DESTROY); }},
      {"断开", [this] { host.hangUp(); }},
      {"断开",  // by a frame that ends where it should say why
       [this] {
         // Sent as raw bytes, because the other overloads encode a package and so can only produce
         // a whole frame.
         host.say({rtppkg::TWEB_MAGIC, 0, 0, 0, 12, 0, 0, 0, 0, 1, rtppkg::TWEB_CMD_STOP, 1});
       }},
      {"其他地方登录", [this] { host.hangUp(rtppkg::TWEB_ERR_AUTH_FAIL); }},
      {"", [] { g_partyManager->exitParty(); }},  // the server never says that the player may go
      {"踢出了派对",
       [this] {
         // The kick arrives while the game has asked to leave for room 7. It must lead home with
         // its own message, where an ordinary leave event would send the player on to that room.
         g_partyManager->enterParty({.room = 7, .server = host.address()});
         leave(own(), rtppkg::LEAVE_TYPE_BE_KICKED);
       }},
  };
  // The cases share one running game, so each must be back home before the next invite(). A failed
  // ASSERT therefore stops the whole table.
  for (const auto& c : cases) {
    ASSERT_TRUE(host.invite(host.room())) << c.message;
    EXPECT_FALSE(GameMap::isOwnClub());
    // The player, the host and the one guest that host.room() puts there.
    EXPECT_EQ(g_partyManager->getNumActors(), 3);
    c.end();
    // Looks for the message before the dialogs are closed, since the message may stand in one of
    // them.
    expectHome(c.message);
    while (game.control("button_ok")) ASSERT_TRUE(game.tap("button_ok"));
  }
}

// Runs five obstacles twice, ten ways in all: first from the own club, then from another party
// room, where the player has to be let go before the new room is asked for.
TEST_F(PartyStaysTest, EveryObstacleOnTheWayLeadsHomeAndSaysWhy) {
  const struct {
    const char* message;
    std::function<void()> meet;
  } cases[] = {
      {"派对已经人满",
       [this] {
         rtppkg::CSTcpPkg refusal;
         // An error names the request it refuses by main and sub command, so the game can tell
         // that it was the entering that failed, and the result says why.
         wire::choose(refusal, &CSTcpPkgBody::error).emplace() = {.mainCmd = rtppkg::CS_TCP_CMD_ROOM,
                                                                  .subCmd = rtppkg::CS_ROOM_ENTER_REQ,
                                                                  .result = rtppkg::ERROR_ROOM_ROOM_IS_FULL};
         host.say(refusal);
       }},
      {"服务器人数已满",
       [this] {
         rtppkg::CSTcpPkg full;
         // A login answer with nothing filled in is enough to make the game report a full server.
         wire::choose(full, &CSTcpPkgBody::login).emplace();
         host.say(full);
       }},
      {"没有回应", [] {}},
      {"断开", [this] { host.hangUp(); }},
      {"打不开",
       [this] {
         auto room = host.room();
         // No such expansion can be built, so the server lets the player in but the room fails to
         // load. room() would have given the user's own level here.
         room.roomInfo.expansionId = 999;
         host.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp, {.roomData = room});
       }},
  };
  for (const bool fromAnother : {false, true}) {
    for (const auto& c : cases) {
      if (fromAnother) {
        ASSERT_TRUE(host.invite(host.room()));
      }
      g_partyManager->enterParty({.room = 8, .server = host.address()});
      if (fromAnother) {
        // The answer may only follow the request. Once the leave event is there, the game asks for
        // room 8, which is awaited below in both rounds.
        ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq));
        leave(own(), rtppkg::LEAVE_TYPE_ACTIVE);
      }
      // Makes sure that the obstacle meets a game that is waiting for its answer, and not one that
      // is still connecting.
      ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq)) << c.message;
      c.meet();
      expectHome(c.message);
      while (game.control("button_ok")) ASSERT_TRUE(game.tap("button_ok"));
    }
  }
}

TEST_F(PartyStaysTest, APartyThatMayNotBePreparedSaysSo) {
  ASSERT_TRUE(host.invite(host.room()));
  // Each attempt is awaited at the server, so the answer that follows belongs to this attempt and
  // not to an earlier one.
  const auto asks = [this] {
    g_partyManager->tryCreateParty();
    return host.asks(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomReq);
  };
  ASSERT_TRUE(asks());
  // Result 2 is a refusal. Result 1, used below, is the permission that opens the dialog for the
  // party's name.
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomRsp, {.result = 2});
  EXPECT_TRUE(game.until([this] { return game.sees("暂时无法创建房间"); })) << game.texts();
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));

  ASSERT_TRUE(asks());
  // The player cancels while the answer is still on its way, so the permission arrives too late
  // and must be ignored.
  ASSERT_TRUE(game.tap("button_cancel"));
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomRsp, {.result = 1});
  // That something does not appear cannot be waited for with until(), so the late answer gets a
  // fixed time in which it could do harm.
  game.pass(1000);
  EXPECT_FALSE(game.sees("请输入派对名称")) << "the player has given it up";
  EXPECT_NE(g_partyManager->room().id, 0u);

  // The same answer once more, now without a cancel: giving up one attempt must not spoil the
  // next.
  ASSERT_TRUE(asks());
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::preCreateRoomRsp, {.result = 1});
  EXPECT_TRUE(game.until([this] { return game.sees("请输入派对名称"); })) << game.texts();
}

TEST_F(PartyStaysTest, ANewPartySendsWhatItsHostHasChosen) {
  // createParty() takes no address, unlike enterParty(), so the game has to find this host through
  // its current servers.
  Servers::current().party = host.address();
  g_partyManager->createParty({.name = "周末派对", .password = "88", .members = 12, .city = 5 << 16 | 1});
  rtppkg::CSCreateRoomReq sent, wanted;
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq, &sent));
  // Besides the player's choices this lists what the game adds by itself: the room type, the
  // description and the required levels. The master's name and picture are taken over from what
  // was sent, so the comparison passes over them, and only the name is checked on its own below.
  wanted.roomInfo = {.name = "周末派对",
                     .roomType = rtppkg::ROOM_TYPE_PRIVATE,
                     .desc = "test",
                     .masterName = sent.roomInfo.masterName,
                     .masterHeadUrl = sent.roomInfo.masterHeadUrl,
                     .password = "88",
                     .requireClubLv = 8,
                     .requireCharmLv = 2,
                     .maxMemberCount = 12,
                     .city = 5 << 16 | 1};
  wanted.subStyle = GDef::PARTY_MAIN_ROOM;
  // Compares the whole request, so a field that the game fills in unexpectedly fails here too.
  EXPECT_EQ(sent, wanted);
  EXPECT_EQ(sent.roomInfo.masterName, "样样有");
}

TEST_F(PartyStaysTest, AWayThatThePlayerGivesUpLeadsNowhere) {
  // The notice is checked without waiting: it has to stand as soon as enterParty() returns, or the
  // taps on its cancel button would find nothing.
  const auto sets = [this](std::uint32_t room) {
    g_partyManager->enterParty({.room = room, .server = host.address()});
    EXPECT_TRUE(game.sees("正在去派对的路上"));
  };
  sets(7);
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq));
  ASSERT_TRUE(game.tap("button_cancel"));
  // The server's consent crosses with the cancel. It must not pull the player into room 7 after
  // all, and the connection has to be closed.
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp, {.roomData = host.room(7)});
  expectHome("");

  // Who has left a room already goes home.
  ASSERT_TRUE(host.invite(host.room()));
  sets(7);
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq));
  // The request to leave is already out and cannot be taken back. Cancelling only drops room 7 as
  // the goal, so the leave event now ends at home.
  ASSERT_TRUE(game.tap("button_cancel"));
  leave(own(), rtppkg::LEAVE_TYPE_ACTIVE);
  expectHome("");
}

// Elsewhere a lost connection leads home with a message. Here the player has already asked to
// leave, so it counts as the answer to that request and the way goes on.
TEST_F(PartyStaysTest, AServerThatHangsUpWhileThePlayerChangesRoomsHasLetThemGo) {
  ASSERT_TRUE(host.invite(host.room()));
  g_partyManager->enterParty({.room = 7, .server = host.address()});
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq));
  host.hangUp();
  // This request comes over a new connection, as the old one has ended. The host answers on the
  // new one, because it keeps the connection it heard last.
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq)) << game.texts();
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp, {.roomData = host.room(7)});
  EXPECT_TRUE(game.until([] { return g_partyManager->room().id == 7; }));
}

TEST_F(PartyStaysTest, LeadFromAFriendsClubThroughTwoRoomsHome) {
  // Starting in somebody else's club shows that home means the own club, not the place from which
  // the player set out.
  ASSERT_TRUE(visit(game, PartyHost::kHost));
  // Both rooms are made now, while the friend's club is shown, so both get its pieces. Made after
  // the invite, the second would copy whatever the first room had loaded.
  const auto first = host.room(1), second = host.room(2);
  ASSERT_TRUE(host.invite(first));
  g_partyManager->enterParty({.room = 2, .server = host.address()});
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq));
  leave(own(), rtppkg::LEAVE_TYPE_ACTIVE);
  ASSERT_TRUE(host.asks(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq));
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp, {.roomData = second});
  ASSERT_TRUE(game.until([] { return g_partyManager->room().id == 2; }));
  // The server ends this stay unasked: the game has sent no request to leave room 2.
  leave(own(), rtppkg::LEAVE_TYPE_ACTIVE);
  expectHome("");
}

TEST_F(PartyStaysTest, ShowWhatTheServerSaysOfTheOthers) {
  ASSERT_TRUE(host.invite(host.room()));
  // Looked up anew at each use, so no pointer to an actor is kept while the game runs on.
  const auto guest = [] { return g_partyManager->findActor(PartyHost::kGuest); };
  const auto at = [](int x, int y) {
    return rtppkg::CSLocation{.xpos = static_cast<std::uint32_t>(x), .ypos = static_cast<std::uint32_t>(y)};
  };
  const wire::UInt64 uin(PartyHost::kGuest);

  rtppkg::CSPlayerMoveEvent walk{.uin = uin, .curLocation = at(4, 9)};
  // Seven tiles from (4, 9), where room() has put the guest, to (10, 9), with the start included.
  for (int x = 4; x <= 10; ++x) walk.movePath.items.push_back(at(x, 9));
  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::moveEvent, walk);
  // Waits until the guest is past x = 5 and still walking, so that the stand event interrupts a
  // walk that is truly under way.
  EXPECT_TRUE(game.until([&] { return guest()->isWalking() && guest()->getPos().x > 5; }));
  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::standEvent,
           {.uin = uin, .curLocation = at(10, 9)});
  // The short limit of 1 tells a guest who is put in place at once from one who walks the rest of
  // the path.
  EXPECT_TRUE(game.until([&] { return !guest()->isWalking(); }, 1)) << "who stands has arrived";
  EXPECT_EQ(guest()->getPos(), (RoomTile{10, 9}));

  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::enterEvent,
           {.player = PartyHost::player(77, "新来的", {3, 3})});
  EXPECT_TRUE(game.until([] { return g_partyManager->findActor(77) != nullptr; }));
  EXPECT_EQ(g_partyManager->getNumActors(), 4);
  leave(77, rtppkg::LEAVE_TYPE_ACTIVE);
  EXPECT_TRUE(game.until([] { return g_partyManager->findActor(77) == nullptr; }));
}

TEST_F(PartyStaysTest, AVampireThatTheTurntableLacksIsItsLastOne) {
  ASSERT_TRUE(host.invite(host.room()));
  // Number 99 lies beyond the turntable. The history must hold the last valid index, kVampires -
  // 1, in its place, which is checked at the end.
  host.say(&CSTcpPkgBody::vampireTurntable, &rtppkg::CSVampireTurntableCmd::getBetHistoryInfoRsp,
           {.lotteryNumer = {99}});
  // Puts the start of the round back by exactly the time in which bets are taken, so betting is
  // over when the message arrives and the test need not sit through it.
  const auto start = static_cast<std::uint32_t>(TimeUtil::getServerSeconds()) - TurntableRules::kTakesBets;
  // The player has bet 100 and won 160, so the end of the round has a win to announce.
  host.say(&CSTcpPkgBody::vampireTurntable, &rtppkg::CSVampireTurntableCmd::getBetInfoRsp,
           {.startTime = start,
            .betInfo = {{.uin = wire::UInt64(own()), .betInfo = {{{.betMoney = 100, .winMoney = 160}}}}}});
  EXPECT_TRUE(game.until([&] { return game.sees("中奖啦！"); }, 20)) << game.texts();
  EXPECT_EQ(rt::the<VampireTableMgr>().getVampireTurntableHistoryResult(),
            std::vector<std::uint32_t>{VampireTableMgr::kVampires - 1});
}

TEST_F(PartyStaysTest, WhoIsMostCharmingHasTheCrownAlsoAfterComingBack) {
  ASSERT_TRUE(host.invite(host.room()));
  // Run twice with the same guest and the same event. The second time the most charming one is no
  // other than before, yet the actor is new and has to be given the crown again.
  const auto arrives = [this] {
    host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::enterEvent,
             {.player = PartyHost::player(77, "新来的", {3, 3})});
    ASSERT_TRUE(game.until([] { return g_partyManager->findActor(77) != nullptr; }));
    // Counted once the actor is there and before the event, because an actor may carry other
    // overlays from the start.
    const int bare = g_partyManager->findActor(77)->getWrapper()->count();
    host.say(&CSTcpPkgBody::responseEvent, &rtppkg::CSResponseEventUnion::charmChangedEvent,
             {.ulUinMale = wire::UInt64(77)});
    EXPECT_TRUE(game.until([bare] { return g_partyManager->findActor(77)->getWrapper()->count() > bare; }));
  };
  arrives();
  leave(77, rtppkg::LEAVE_TYPE_ACTIVE);
  ASSERT_TRUE(game.until([] { return g_partyManager->findActor(77) == nullptr; }));
  arrives();
}

TEST_F(PartyStaysTest, GiveASeatToWhomTheServerSays) {
  const auto room = host.room();
  ASSERT_TRUE(host.invite(room));
  const auto& pieces = map().getFurnitureList();
  // A seat with exactly one free place, so that two guests sent to it must compete. The ASSERT
  // below stops the test before the iterator is used if the club has none.
  const auto stool = std::ranges::find_if(pieces, [](const auto& piece) {
    return piece->getTypeID() == Furniture::FRN_TYPE_SEAT && piece->service().getFreeServiceNum() == 1;
  });
  ASSERT_NE(stool, pieces.end());
  const rtppkg::CSStatusSit seat{.furnitureUid = (*stool)->getUID(), .curLocation = {.xpos = 5, .ypos = 5}};
  const auto sits = [](std::uint32_t who) {
    return g_partyManager->findActor(who)->getStateID() == ActorStateID::STATE_PARTY_REST;
  };
  // The order decides: the guest is named first and gets the place, the host comes second and
  // finds it taken.
  for (const std::uint32_t uin : {PartyHost::kGuest, PartyHost::kHost}) {
    host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::sitEvent,
             {.uin = wire::UInt64(uin), .sitStatus = seat});
  }
  EXPECT_TRUE(game.until([&] { return sits(PartyHost::kGuest); }));
  // Gives the second event time to take effect, since it is the absence of a change that is
  // checked next.
  game.pass(500);
  EXPECT_FALSE(sits(PartyHost::kHost)) << "there is one place";
  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::standEvent,
           {.uin = wire::UInt64(PartyHost::kGuest), .curLocation = {.xpos = 5, .ypos = 5}});
  EXPECT_TRUE(game.until([&] { return !sits(PartyHost::kGuest); }));
  // The place is free again after the guest has stood up, so the host, who came too late, has
  // neither kept a claim on it nor moved in.
  EXPECT_EQ((*stool)->service().getFreeServiceNum(), 1);
}

TEST_F(PartyStaysTest, GiveATileToWhomTheServerHasHeardOfFirst) {
  ASSERT_TRUE(host.invite(host.room()));
  const Ref<Actor> self = g_partyManager->getSelfActor();
  // Every event is followed by a fixed time, so it has taken effect before the position is checked
  // or the next one is sent.
  const auto stands = [&](std::uint32_t uin, RoomTile tile) {
    host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::standEvent,
             {.uin = wire::UInt64(uin),
              .curLocation = {.xpos = static_cast<std::uint32_t>(tile.x),
                              .ypos = static_cast<std::uint32_t>(tile.y)}});
    game.pass(500);
  };
  RoomTile target;
  // Runs through the map row by row: with a width of 10, i = 23 is tile (3, 2). Of the tiles with
  // a path of four entries and no furniture in the way, the last one found is kept.
  for (int i = 0; i < map().sizeX() * map().sizeY(); ++i) {
    const RoomTile tile{i % map().sizeX(), i / map().sizeX()};
    if (map().findPath(self->getPos(), tile).size() == 4 && !map().getHitFurniture(map().tileToStage(tile)))
      target = tile;
  }
  // The walk starts in the game itself, without a word from the server, so the player arrives
  // before the server has confirmed the place.
  rt::the<PartySession>().scene().go(map().tileToStage(target));
  ASSERT_TRUE(self->isWalking());
  ASSERT_TRUE(game.until([&] { return !self->isWalking(); }, 5));
  // The guest is reported on the player's tile. As long as the server has not placed the player,
  // nobody knows who was first, so the player stays.
  stands(PartyHost::kGuest, target);
  EXPECT_EQ(self->getPos(), target) << "the server may have heard of the player first";
  // Now the server names the player on the same tile, after the guest. That settles the order, and
  // the player has to walk off to another tile.
  stands(own(), target);
  EXPECT_TRUE(game.until([&] { return self->getPos() != target && !self->isWalking(); }, 5));
}

TEST_F(PartyStaysTest, SayThingsToWhomThePlayerHasChosen) {
  ASSERT_TRUE(host.invite(host.room()));
  // Returns what the tap came to, so a send button that could not be tapped fails at the caller.
  const auto say = [this](const std::string& text) {
    game.pass(1000);  // not too often
    game.type("labelInput", text);
    return game.tap("btn_send");
  };
  ASSERT_TRUE(say("大家好"));
  EXPECT_TRUE(host.asks(&CSTcpPkgBody::chat, &rtppkg::CSChatUnion::publicChatReq));

  // Somebody speaks to the player, who answers by a tap on the partner.
  host.say(&CSTcpPkgBody::chat, &rtppkg::CSChatUnion::privateChatRsp,
           {.content = "<3 你", .fromUin = wire::UInt64(PartyHost::kGuest), .toUin = wire::UInt64(own())});
  // The text contains a "<", which must appear as written and not be read as the beginning of
  // markup.
  EXPECT_TRUE(game.until([this] { return game.sees("阿杰对你说: <3 你"); })) << game.texts();
  // Opens the list of partners, which firstPartner() needs. The guest is in it through having
  // spoken to the player.
  ASSERT_TRUE(game.tap("btn_liaotianduixiang"));
  game.tapAt(firstPartner());
  game.pass(200);
  EXPECT_TRUE(dynamic_cast<rt::InputField*>(rt::Runtime::current().stage().focus())) << "to write at once";
  ASSERT_TRUE(say("在哪儿"));
  EXPECT_TRUE(host.asks(&CSTcpPkgBody::chat, &rtppkg::CSChatUnion::privateChatReq));

  leave(PartyHost::kGuest, rtppkg::LEAVE_TYPE_ACTIVE);
  ASSERT_TRUE(game.until([] { return !g_partyManager->findActor(PartyHost::kGuest); }));
  // Goes back to private talk, whose partner has just left. The game has to say so itself.
  ASSERT_TRUE(game.tap("btn_shiliao"));
  ASSERT_TRUE(say("还在吗"));
  EXPECT_TRUE(game.until([this] { return game.sees("当前聊天对象不在派对里"); })) << game.texts();
}

TEST_F(PartyStaysTest, AGuestIsChosenByTheNameInTheList) {
  ASSERT_TRUE(host.invite(host.room()));
  ASSERT_TRUE(game.tap("btn_biaoqian0"));
  game.pass(1000);
  // Whichever name stands in the list will do. The test compares the chosen actor with this label,
  // so it does not depend on how the list is sorted.
  const auto* name = game.control<rt::TextField>("label_wanjiamingzi");
  ASSERT_TRUE(name);
  game.tapAt(name->toStage({10, 10}));
  const Ref<Actor> chosen = g_partyManager->getRingActor();
  ASSERT_TRUE(chosen) << game.texts();
  EXPECT_EQ(chosen->getActorName(), name->text());
}

TEST_F(PartyStaysTest, ANewPartnerTakesThePlaceOfTheOldestAlsoWhileThatOneIsSpokenTo) {
  auto room = host.room();
  // Six guests, 71 to 76. The first five are taken up as partners, and 76 is the one for whom
  // another must make way.
  constexpr std::uint32_t kFirst = 71, kLast = 76;
  for (std::uint32_t uin = kFirst; uin <= kLast; ++uin) {
    room.memberList.player.push_back(PartyHost::player(uin, "客人" + std::to_string(uin), {3, 3}));
  }
  ASSERT_TRUE(host.invite(room));
  auto& talk = rt::the<PartyTalk>();
  for (std::uint32_t uin = kFirst; uin < kLast; ++uin) EXPECT_TRUE(talk.addPrivateChat(uin));
  // Turns back to 71, the oldest partner and so the one to be replaced, so that it is being spoken
  // to when 76 arrives.
  EXPECT_TRUE(talk.addPrivateChat(kFirst));
  EXPECT_TRUE(talk.addPrivateChat(kLast));
  EXPECT_EQ(talk.partner().m_uid, kLast);
  EXPECT_TRUE(game.sees("客人76")) << game.texts();
}

TEST_F(PartyStaysTest, ADrinkForEverybodyShowsOnEverybody) {
  ASSERT_TRUE(host.invite(host.room()));
  const auto overlays = [](std::uint32_t uin) {
    return g_partyManager->findActor(uin)->getWrapper()->count();
  };
  const std::vector<std::uint32_t> all{own(), PartyHost::kHost, PartyHost::kGuest};
  std::vector<int> before;
  // Noted for each actor before the drink, since they need not all start with the same number of
  // overlays.
  for (const std::uint32_t uin : all) before.push_back(overlays(uin));
  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::drinkEvent,
           {.uin = wire::UInt64(PartyHost::kHost), .hotDegree = 30, .type = 3, .totalHotDegree = 90});
  // The room takes over hotDegree, 30, and not the total of 90 that the same event carries.
  EXPECT_TRUE(game.until([] { return g_partyManager->room().hotDegree == 30; }));
  game.settle();
  for (std::size_t i = 0; i < all.size(); ++i) EXPECT_GT(overlays(all[i]), before[i]) << all[i];
  EXPECT_TRUE(game.sees("小雨请所有人喝了一杯")) << game.texts();

  // What it brings falls at the player's feet, and counts when it is picked up.
  const auto& standing = InterfaceMgr::g_user->partyData;
  // Copies, because standing is a reference to the live values, which change when the reward is
  // picked up.
  const std::uint32_t credit = standing.credit, charm = standing.totalCharm;
  const auto* row = ResManager::row<cspkg::CSResInteractRewards>(3);
  host.say(&CSTcpPkgBody::player, &CSPlayerUnion::drinkpassiveRsp, {.type = 3, .addCreidt = 7});
  EXPECT_TRUE(game.until([&] {
    // Fired again at each poll: the drops may not lie there yet at the first one, and an event
    // that finds none brings nothing.
    fire(EventDef::REMOVE_ALL_DROP);
    return standing.credit == credit + 7;
  }));
  // The charm is not in the message. It comes from the second reward in the table row for type 3,
  // whereas the credit of 7 was sent by the server.
  EXPECT_EQ(standing.totalCharm, charm + row->rewards[1].charm);
}

TEST_F(PartyStaysTest, ATreatForAllIsAskedAgainWhenItHasBecomeDearer) {
  ASSERT_TRUE(host.invite(host.room()));
  ASSERT_TRUE(game.tap("btn_qingquanchang"));
  game.pass(500);
  ASSERT_TRUE(game.tap("group_hejiu1/btn_jiu1"));
  // Three actors are in the room, and the player does not count among those treated: 3 - 1 = 2.
  ASSERT_TRUE(game.until([this] { return game.sees("您要请全场喝一杯吗?(2位)"); })) << game.texts();
  host.say(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::enterEvent,
           {.player = PartyHost::player(71, "晚到的", {3, 3})});
  ASSERT_TRUE(game.until([] { return g_partyManager->getNumActors() == 4; }));
  // Confirms the box that still speaks of two. With four actors there are now three to treat, so
  // the game must ask again before it orders.
  ASSERT_TRUE(game.tap("MsgBoxYesNoUI/button_ok"));
  ASSERT_TRUE(game.until([this] { return game.sees("您要请全场喝一杯吗?(3位)"); })) << game.texts();
  // Waits out the whole limit in vain, which shows that the first confirmation has sent nothing.
  EXPECT_FALSE(host.asks(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq));
  ASSERT_TRUE(game.tap("MsgBoxYesNoUI/button_ok"));
  EXPECT_TRUE(host.asks(&CSTcpPkgBody::player, &CSPlayerUnion::drinkAllReq));
}

TEST_F(PartyStaysTest, AMasqueradeTellsThePlayerUnderWhichNameTheyAreThere) {
  auto room = host.room();
  room.roomInfo.themePartyID = PartyRules::kMasquerade;
  for (auto& each : room.memberList.player) {
    // Only the player's own entry gets a nickname. Its "<" must survive on the screen, as in the
    // chat.
    if (each.uin.low() == own()) each.partyNickName = "迷路的<黑猫";
  }
  ASSERT_TRUE(host.invite(room));
  EXPECT_TRUE(game.until([this] { return game.sees("你的昵称为【迷路的<黑猫】"); }, 5)) << game.texts();
}

TEST_F(PartyStaysTest, TheHostSeesAboveTheOwnClubWhatThePartyHasBrought) {
  auto room = host.room();
  // Makes the player the host of the room, where room() would name somebody else, because the
  // summary is for the host.
  room.roomInfo.creatorUin = wire::UInt64(own());
  room.roomInfo.themePartyID = 1;  // with a fifth more
  ASSERT_TRUE(host.invite(room));
  // The figures go out before the leave event, so the game has them when it brings the player
  // home.
  host.say(
      &CSTcpPkgBody::room, &CSRoomUnion::destroyRoomRsp,
      {.roomHotDegree = 1680, .great = 7, .incomeByWine = 200, .incomeByGame = 0, .incomeByHotDegree = 3600});
  leave(own(), rtppkg::LEAVE_TYPE_ROOM_DESTROY);
  expectHome("");
  while (game.control("button_ok")) ASSERT_TRUE(game.tap("button_ok"));
  // The server sends totals, and the screen shows them without the extra fifth and with the factor
  // beside them: 3600 / 1.2 = 3000 for the income, 1680 / 1.2 = 1400 for the heat.
  EXPECT_TRUE(game.sees("3000x 1.2") && game.sees("1400x 1.2")) << game.texts();
  EXPECT_TRUE(game.control<rt::DisplayObject>("pic_a")) << "the grade";
  ASSERT_TRUE(game.tap("btn_pingfenguizhe"));
  game.settle();
  EXPECT_TRUE(game.sees("1600 - 2999"));
  // The path names the window as well as the button, because the summary is still open beneath the
  // rules and is closed last.
  ASSERT_TRUE(game.tap("club_pinfenguizhe/btn_quxiao"));
  game.settle();
  EXPECT_TRUE(game.tap("club_paiduijieshu/btn_queding"));
}

}  // namespace
}  // namespace velora
