// Finding a party: by list, number, city or photograph, or by leaving the choice to the game; from the club,
// and from one party to the next.

#include <SDL_keycode.h>

#include <asio.hpp>
#include <deque>
#include <mutex>

#include "app/GameUser.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/friends/IVisits.h"
#include "features/hall/RoomManager.h"
#include "features/party/IPartyManager.h"
#include "features/party/IPartyTcp.h"
#include "features/party/events.schema.h"
#include "sandbox/CallerTest.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/StreamServer.h"
#include "shell/GameScreen.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;

// 0 while the player is in no party. Tests wait for it to change, and check that it stays 0 when a
// join must lead nowhere.
std::uint32_t here() {
  return g_partyManager->room().id;
}
// The manager's live list and not a copy: its rooms, state and city change as answers come in.
const RoomManager::List& list() {
  return rt::the<RoomManager>().list();
}

/// A room manager that does what a test says.
class RoomHost {
 public:
  // Points the game at this server for connections made from now on. One that is already open
  // stays with the usual room manager, so tests that have used it call RoomManager::clear() first.
  RoomHost() { Servers::current().rooms = {"127.0.0.1", server_.port()}; }

  /// Answers the oldest question that has none yet. None: the question is forgotten.
  void answer(const rmpkg::RMSRV_CSPkg* package) {
    // Has to come before the lock: what is still arriving is filed by take(), which needs the same
    // mutex.
    server_.catchUp();
    const std::lock_guard lock(mutex_);
    ASSERT_FALSE(asked_.empty());
    auto [session, frame] = std::move(asked_.front());
    asked_.pop_front();
    // The question is already off the queue here, so it is forgotten and waiting() no longer
    // counts it.
    if (!package) return;
    // The answer goes out in the question's own frame with only the body exchanged, so everything
    // else the question carried returns with it.
    frame.Body = *package;
    wire::ByteBuffer buffer;
    ASSERT_EQ(wire::makeReady(frame).encode(buffer), 0);
    session->send({buffer.bytes().begin(), buffer.bytes().end()});
  }
  // Sends rooms with consecutive ids and a total that is independent of their number: (200, 50,
  // 120) gives ids 200 to 249 out of 120. The rooms have no name, and their host is not the party
  // server's, so a join from such a row must fail.
  void answerRooms(std::uint32_t first, std::size_t number, std::uint32_t total) {
    rmpkg::RMSRV_CSPkg package;
    auto& list = wire::choose(wire::choose(package, &rmpkg::CSRoomPkgBody::roomList).emplace(),
                              &rmpkg::RoomListUnion::roomListRep)
                     .emplace();
    for (std::uint32_t i = 0; i < number; ++i) {
      list.roomList.push_back({.roomId = first + i, .totalMemberCount = 60, .hostName = "evil.example"});
    }
    list.allRoomsTotal = total;
    answer(&package);
  }
  // Friends' parties are answered by a message type of their own, here with an empty list.
  void answerFriends() {
    rmpkg::RMSRV_CSPkg package;
    wire::choose(wire::choose(package, &rmpkg::CSRoomPkgBody::roomList).emplace(),
                 &rmpkg::RoomListUnion::friendRoomListRsp)
        .emplace();
    answer(&package);
  }
  // Questions received and not yet answered or forgotten, including those the game has long given
  // up on.
  std::size_t waiting() {
    server_.catchUp();
    const std::lock_guard lock(mutex_);
    return asked_.size();
  }
  // The key that came with the latest question, copied under the lock.
  std::string key() {
    const std::lock_guard lock(mutex_);
    return key_;
  }

 private:
  // Files each frame with the session it came by, so that answer() can reply later and in order. A
  // frame that can't be decoded is dropped and not counted. The key is read before the frame is
  // moved into the queue.
  void take(const sandbox::StreamServer::Ref& session, rt::ByteView bytes) {
    wire::ByteBuffer buffer(bytes);
    rmpkg::RmSrvTcpPkg frame;
    if (frame.decode(buffer) != 0) return;
    const std::lock_guard lock(mutex_);
    key_ = RoomWire::user(frame).KXUserSimple->SKey;
    asked_.emplace_back(session, std::move(frame));
  }
  std::mutex mutex_;
  std::string key_;
  std::deque<std::pair<sandbox::StreamServer::Ref, rmpkg::RmSrvTcpPkg>> asked_;
  // Stands last so that the mutex and the queue exist before the first frame can arrive, and so
  // that the server is gone before they are.
  sandbox::StreamServer server_{
      {.onFrame = [this](const auto& session, rt::ByteView frame) { take(session, frame); }}};
};

// Tests start in the player's own club, in no party and with no list open.
class PartyHallTest : public testing::Test {
 protected:
  void SetUp() override { ASSERT_TRUE(game.enterClub("88888")); }

  /// As velora --open does.
  void open(std::string_view screen) {
    // at() throws for a name that is no screen. The window alone is not enough to go on: its rows
    // depend on the room manager's answer, hence the second wait for the list's state.
    GameScreen::all().at(std::string(screen))();
    ASSERT_TRUE(game.until([&] { return InterfaceMgr::g_ui->getUI(screen) != nullptr; }));
    ASSERT_TRUE(game.until([] { return list().state == RoomManager::List::Here; })) << game.texts();
    game.settle();
  }
  /// A tap on a part of the row or photograph that shows this text.
  Playing::Outcome tapIn(const std::string& text, const char* button) {
    // Looks for the row first and then taps the middle of its button. The result is returned and
    // not asserted, so that a failure is reported at the line of the test and with the texts on
    // screen.
    auto* found = partBeside(InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_JOIN)->getRes(), text, button);
    if (!found) return testing::AssertionFailure() << "no row shows " << text << " in " << game.texts();
    game.tapAt(found->toStage({found->width() / 2, found->height() / 2}));
    return testing::AssertionSuccess();
  }
  // Searches depth first for a text field with exactly this text, then for the button inside the
  // container that holds the field. That is how the right row is found among many whose buttons
  // have the same name. A hidden container is skipped with all it contains, and a matching text
  // without such a button does not end the search.
  static rt::DisplayObject* partBeside(rt::DisplayObject* in, const std::string& text, const char* button) {
    auto* box = dynamic_cast<rt::Container*>(in);
    if (!box || !box->visible()) return nullptr;
    for (const auto& child : box->children()) {
      const auto* field = dynamic_cast<rt::TextField*>(child.get());
      auto* beside = field && field->text() == text ? IUIModule::find(box, button) : nullptr;
      if (beside) return beside;
      if (auto* deeper = partBeside(child.get(), text, button)) return deeper;
    }
    return nullptr;
  }
  // The reference points into the live list, which the next answer may refill. Tests take a copy
  // with auto before they go on.
  const RoomManager::Room& roomWith(const std::function<bool(const RoomManager::Room&)>& which) {
    const auto found = std::ranges::find_if(list().rooms, which);
    EXPECT_NE(found, list().rooms.end());
    return *found;
  }
  /// Somebody on the wall of photographs who is at another party that takes everybody.
  std::uint32_t photographed(std::uint32_t besides, std::string& name) {
    // Tries up to six batches of photographs. For each listed room that is open, unthemed and not
    // the excluded one, it looks for a member whose name is on the wall beside a button to go
    // there. 0 means that nobody was found.
    for (int batch = 0; batch < 6; ++batch) {
      for (const auto& room : list().rooms) {
        if (room.roomId == besides || room.isSetPasswd != 0 || room.themePartyID != 0) continue;
        std::vector<std::string> names;
        // The names are copied out of the world first and looked up in the window afterwards.
        game.servers->game.change([&](sandbox::World& world) {
          for (const auto& each : world.the<sandbox::OpenRooms>().see(room.roomId)->members()) {
            names.push_back(each.name);
          }
        });
        for (const auto& each : names) {
          auto* window = InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_JOIN)->getRes();
          // The assignment is meant: when the search succeeds, the caller's name already holds the
          // person found.
          if (partBeside(window, name = each, "btn_dingwei")) return room.roomId;
        }
      }
      EXPECT_TRUE(game.tap("btn_huanyipi"));
      game.settle();
    }
    return 0;
  }
  // Settles first so that a box still on its way is caught too, and repeats because several can
  // lie on top of each other.
  void closeBoxes() {
    game.settle();
    while (game.control("button_ok")) ASSERT_TRUE(game.tap("button_ok"));
    game.settle();
  }
  // Settles even if the party was not reached, so the texts the caller prints show how it ended.
  Playing::Outcome comes(std::uint32_t room) {
    const auto there = game.until([room] { return here() == room; }, 10);
    game.settle();
    return there;
  }

  Playing game;
};

TEST_F(PartyHallTest, RowsPhotosAndNumbersLeadFromPartyToPartyAndHome) {
  // A copy taken before the player leaves, to check at the end that the parties' rooms left
  // nothing behind in the club.
  const auto club = InterfaceMgr::g_map->getDecoration().items;
  open(UIDefines::UIID_PARTY_JOIN);
  EXPECT_EQ(list().rooms.size(), 2u) << "those of the own city";
  const auto open = roomWith([](const auto& room) { return room.isSetPasswd == 0; });
  ASSERT_TRUE(tapIn(open.name, "btn_canjia"));
  ASSERT_TRUE(comes(open.roomId)) << game.texts();

  ASSERT_TRUE(game.tap("btn_paiduiliebiao"));
  game.settle();
  ASSERT_TRUE(game.tap("btn_xinpaidui"));
  game.settle();
  // A page holds four rooms, so three pages mean that more than the two of the own city are
  // listed.
  EXPECT_TRUE(game.sees("1/3"));
  std::string name;
  // The party the player is in is excluded, as going there would prove nothing.
  const std::uint32_t second = photographed(open.roomId, name);
  ASSERT_NE(second, 0u);
  ASSERT_TRUE(tapIn(name, "label_chengshimingcheng"));
  ASSERT_TRUE(comes(second)) << game.texts();

  ASSERT_TRUE(game.tap("btn_paiduiliebiao"));
  game.settle();
  // The number of the party one is already in must be refused without leaving it.
  game.type("label_soso", std::to_string(second));
  ASSERT_TRUE(game.tap("btn_suosuo1"));
  ASSERT_TRUE(game.until([this] { return game.sees("您已经在派对里了哦"); }));
  closeBoxes();
  EXPECT_EQ(here(), second);
  game.type("label_soso", "1");
  ASSERT_TRUE(game.tap("btn_suosuo1"));
  ASSERT_TRUE(comes(1)) << game.texts();

  ASSERT_TRUE(game.tap("btn_likaipaidui"));
  ASSERT_TRUE(game.until(GameMap::isOwnClub));
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_map->getDecoration().items, club);
}

TEST_F(PartyHallTest, WhatCantBeEnteredSaysWhyAndTheNextTryWorks) {
  open(UIDefines::UIID_PARTY_JOIN);
  const auto locked = roomWith([](const auto& room) { return room.isSetPasswd != 0; });
  // The wrong password comes first: after its refusal the player is still at home, and the same
  // row must work for the second try. The loop breaks before the check for the refusal when the
  // password is right.
  for (const std::string password : {"wrong", "8866"}) {
    ASSERT_TRUE(tapIn(locked.name, "btn_canjia"));
    game.settle();
    game.type("label_password", password);
    ASSERT_TRUE(game.tap("btn_queding"));
    if (password == "8866") break;
    ASSERT_TRUE(game.until([this] { return game.sees("密码不对哦"); })) << game.texts();
    closeBoxes();
    EXPECT_TRUE(GameMap::isOwnClub());
  }
  ASSERT_TRUE(comes(locked.roomId)) << game.texts();

  // What the list knows is said before the player leaves a party.
  ASSERT_TRUE(game.tap("btn_paiduiliebiao"));
  game.settle();
  // Hands a room straight to the manager, so the figures can be ones that no row shows.
  const auto refuses = [this](const RoomManager::Room& room, const char* why) {
    rt::the<RoomManager>().join(room);
    EXPECT_TRUE(game.until([&] { return game.sees(why); })) << why << game.texts();
    closeBoxes();
  };
  auto room = roomWith([](const auto& each) { return each.isSetPasswd == 0; });
  room.roomId = 77;
  // Changes a single field in a copy, so every refusal has just one possible cause. The room
  // itself stays as it was.
  const auto changed = [&room](auto field, std::uint32_t value) {
    auto other = room;
    other.*field = value;
    return other;
  };
  refuses(changed(&RoomManager::Room::curMemberCount, room.totalMemberCount), "派对已经人满");
  refuses(changed(&RoomManager::Room::requireClubLv, 200), "需要夜店等级200");
  refuses(changed(&RoomManager::Room::requireCharmLv, 300), "需要魅力等级300");
  // After three refusals the player is still in the party they were in.
  EXPECT_EQ(here(), locked.roomId);

  // What only the server knows ends at home.
  const auto next = roomWith([](const auto& each) { return each.isSetPasswd == 0; });
  // The requirement is raised after the list was fetched, so the row still shows the old one. The
  // client can't object and sets out, and the server's refusal comes when the old party has
  // already been left.
  game.servers->game.change([&](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().room(next.roomId)->info().requireClubLv = 200;
  });
  ASSERT_TRUE(tapIn(next.name, "btn_canjia"));
  EXPECT_TRUE(game.until([this] { return game.sees("夜店等级不够哦"); })) << game.texts();
  EXPECT_TRUE(GameMap::isOwnClub());
  closeBoxes();

  open(UIDefines::UIID_PARTY_JOIN);
  // 99999 is no party's number. 4294967297 is 2^32 + 1 and would become party 1, which exists, if
  // it were cut to 32 bits. 0 is what the game uses for no party.
  for (const char* number : {"99999", "4294967297", "0"}) {
    game.type("label_soso", number);
    ASSERT_TRUE(game.tap("btn_suosuo1"));
    ASSERT_TRUE(game.until([this] { return game.sees("找不到派对"); })) << number;
    closeBoxes();
    EXPECT_TRUE(game.sees("1/1"));
  }
}

TEST_F(PartyHallTest, KeysAreForTheScreenInFront) {
  open(UIDefines::UIID_PARTY_JOIN);
  const auto locked = roomWith([](const auto& room) { return room.isSetPasswd != 0; });
  rt::Input& input = game.runtime->input();
  const auto enter = [&] {
    input.keyDown(SDLK_RETURN);
    input.keyUp(SDLK_RETURN);
  };
  ASSERT_TRUE(game.tap("label_soso"));
  input.text("99999");
  enter();
  ASSERT_TRUE(game.until([this] { return game.sees("找不到派对"); }));
  // These belong to the box in front. If they reached the search field behind it, each would start
  // another search and bring the message back after the box was closed.
  for (int i = 0; i < 3; ++i) enter();
  game.settle();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_FALSE(game.sees("找不到派对")) << "the box's Enter went on searching";

  // Emptied first, since the text that follows is typed as by a keyboard and would be added to
  // what is there.
  game.type("label_soso", "");
  ASSERT_TRUE(game.tap("label_soso"));
  input.text(std::to_string(locked.roomId));
  enter();
  ASSERT_TRUE(game.until([this] { return game.control<rt::TextField>("label_password"); }));
  // Typed without tapping the field first: the password prompt must take the keyboard as soon as
  // it opens.
  input.text("8866");
  enter();
  EXPECT_TRUE(comes(locked.roomId)) << game.texts();
}

TEST_F(PartyHallTest, TheBackKeyLeavesAPartyOnlyWhenNothingElseIsUnderWay) {
  g_party->searchAndJoinParty(1);
  ASSERT_TRUE(comes(1)) << game.texts();
  // Presses and releases the key that Android sends for "back" and tells whether the player is
  // still in party 1.
  const auto goBack = [&] {
    game.runtime->input().keyDown(SDLK_AC_BACK);
    game.runtime->input().keyUp(SDLK_AC_BACK);
    game.settle();
    return here() == 1;
  };
  // Each button with the list it opens. The first press of the back key may close only that list.
  constexpr std::pair<const char*, const char*> kLists[] = {
      {"btn_qingquanchang", "group_hejiu1"},
      {"btn_biaoqing", "group_biaoqin"},
      {"btn_liaotianduixiang", "group_liaotianduixiang"}};
  for (const auto& [opener, list] : kLists) {
    ASSERT_TRUE(game.tap(opener));
    ASSERT_TRUE(game.control<rt::DisplayObject>(list));
    EXPECT_TRUE(goBack()) << list;
    EXPECT_FALSE(game.control<rt::DisplayObject>(list));
  }
  ASSERT_TRUE(game.tap("labelInput"));
  game.runtime->input().text("你好");
  // The first press only ends the typing, and the text stays. The second finds nothing else to
  // close and leaves the party.
  EXPECT_TRUE(goBack());
  EXPECT_TRUE(game.sees("你好"));
  EXPECT_FALSE(goBack());
}

TEST_F(PartyHallTest, AChangeOfPartyGoesOnWhenTheListCloses) {
  g_party->searchAndJoinParty(1);
  ASSERT_TRUE(comes(1)) << game.texts();
  ASSERT_TRUE(game.tap("btn_paiduiliebiao"));
  game.settle();
  const auto next = roomWith([](const auto& room) { return room.isSetPasswd == 0; });
  ASSERT_TRUE(tapIn(next.name, "btn_canjia"));
  // Hidden right after the tap, while the join is still under way. The join must not depend on the
  // window it was started from.
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_PARTY_JOIN);
  EXPECT_FALSE(game.control<rt::DisplayObject>("pic_tips")) << "it goes with its rows";
  ASSERT_TRUE(comes(next.roomId)) << game.texts();
}

// Starts once from the club and then three times from within a party, by two different buttons.
TEST_F(PartyHallTest, QuickJoinGoesToAnotherPartyEachTime) {
  open(UIDefines::UIID_QUICK_PARTY);
  ASSERT_TRUE(game.tap("btn_kuaisucanjia"));
  ASSERT_TRUE(game.until([] { return here() != 0; })) << game.texts();
  EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_QUICK_PARTY));
  for (int i = 0; i < 3; ++i) {
    game.settle();
    const std::uint32_t before = here();
    ASSERT_TRUE(game.tap("btn_kuaishuchanjia"));
    // Between two parties the id can be 0, which also differs from the one before, so both
    // conditions are needed.
    ASSERT_TRUE(game.until([&] { return here() != 0 && here() != before; }, 10)) << game.texts();
  }
}

TEST_F(PartyHallTest, ACityShowsItsPartiesAndGoesToWhoeverAsked) {
  open(UIDefines::UIID_PARTY_JOIN);
  const auto choose = [this](const char* button, int city) {
    ASSERT_TRUE(game.tap(button));
    game.settle();
    auto* cities =
        IUIModule::find(InterfaceMgr::g_ui->getUI(UIDefines::UIID_SELECT_CITY)->getRes(), "group_fenye");
    ASSERT_TRUE(cities);
    constexpr double kCell = 116, kHeight = 46;
    // Cities stand in three columns of cells, and the tap goes to a cell's middle: city 3 is
    // column 0 of row 1, at (177 + 58, 69 + 69) = (235, 138). The division of city by 3 is a
    // whole-number one on purpose.
    game.tapAt(cities->parent()->toStage({177 + kCell * (city % 3 + .5), 69 + kHeight * (city / 3 + .5)}));
    game.settle();
  };
  choose("btn_anchengshishousuo", 3);  // behind "全部": 广州, which is a city of another province
  EXPECT_TRUE(game.sees("广东 广州")) << game.texts();
  EXPECT_EQ(list().city, (PartyCity{21, 1}));
  EXPECT_EQ(list().rooms.size(), 2u);
  choose("btn_anchengshishousuo", 0);
  EXPECT_TRUE(game.sees("所有"));
  // Choosing everything lists the parties of all cities, not just the two of one.
  EXPECT_EQ(list().rooms.size(), 9u);
  // 吉林 is both a province and a city in it. Index 0 stands for the whole province; for the city of
  // the same name the word is not written twice.
  EXPECT_EQ(g_party->nameOf({10, 0}), "吉林 全部");
  EXPECT_EQ(g_party->nameOf({10, 2}), "吉林");

  ASSERT_TRUE(game.tap("club_chanjiapaidui/btn_quxiao"));
  game.settle();
  GameScreen::all().at("club_chuangjianpaidui")();
  game.settle();
  // The same cell as above leads to another city here: with "全部" in cell 0, cell 3 holds the third
  // city, and without it the fourth.
  choose("btn_xuanzhechengshi", 3);  // without "全部"
  EXPECT_TRUE(game.sees("广东 深圳")) << game.texts();
}

TEST_F(PartyHallTest, PhotosComeWithoutSigningInAndLeaveTheWayToAPartyFree) {
  open(UIDefines::UIID_PARTY_JOIN);
  // The photographs are on the wall by now, so they were fetched without this connection.
  EXPECT_FALSE(PartyTcp::instance().isConnected());
  ASSERT_TRUE(game.tap("btn_huanyipi"));
  // Follows the tap with no pause, so the request for new photographs is still open when the
  // player wants to give a party.
  g_partyManager->tryCreateParty();
  EXPECT_TRUE(game.until([] { return InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_CREATE) != nullptr; }))
      << game.texts();
}

TEST_F(PartyHallTest, AJoinEndsWithWhateverTheRoomManagerDoesAndTheNextOneWorks) {
  RoomHost host;
  constexpr const char* kFailed = "连接派对失败";
  // Starts a join and leaves it waiting at the host. The second search, for another number, must
  // not get through: a single question arrives. As long as the join lasts, a visit to a friend is
  // refused as well.
  const auto ask = [&](std::uint32_t room) {
    g_party->searchAndJoinParty(room);
    g_party->searchAndJoinParty(room + 1);  // ignored
    EXPECT_TRUE(game.until([&] { return host.waiting() == 1; }));
    EXPECT_TRUE(g_partyManager->isEnteringParty());
    EXPECT_FALSE(g_visits->enterBuddyHome(640320005, "")) << "nobody sets out for two places";
  };
  // Whatever went wrong, the player must get a message and the lock on entering must be gone, or
  // no later join could start. The limit of 20 leaves room for the 15 s after which the game gives
  // up by itself.
  const auto ends = [&](const char* message) {
    EXPECT_TRUE(game.until([&] { return game.sees(message); }, 20)) << message << game.texts();
    EXPECT_FALSE(g_partyManager->isEnteringParty());
    closeBoxes();
  };
  ask(1);
  // The room manager gets a key of its own and must never see the one of the player's account.
  EXPECT_EQ(host.key(), Servers::current().roomKey);
  EXPECT_NE(host.key(), InterfaceMgr::g_user->skey);
  rmpkg::RMSRV_CSPkg refusal;
  wire::choose(refusal, &rmpkg::CSRoomPkgBody::errorResult).emplace().errorCode = 3;
  host.answer(&refusal);
  ends(kFailed);

  ask(1);
  ends(kFailed);  // after 15 s
  // The answer to the question that has just timed out. It comes after the game has given up and
  // must not carry the player off any more. Sending it also empties the queue, so the next ask()
  // again waits for exactly one question.
  rmpkg::RMSRV_CSPkg late;
  auto& found = wire::choose(wire::choose(late, &rmpkg::CSRoomPkgBody::roomQuery).emplace(),
                             &rmpkg::RoomQueryUnion::roomQueryRep)
                    .emplace();
  found.result = 1;
  found.mainRoomInfo = {.roomId = 1, .totalMemberCount = 60};
  host.answer(&late);
  game.pass(2000);
  EXPECT_EQ(here(), 0u);

  // A host that nobody trusts is not asked, nor the usual one, which has another party of this number.
  found.mainRoomInfo.hostName = "evil.example";
  ask(1);
  host.answer(&late);
  ends(kFailed);
  EXPECT_EQ(here(), 0u);
  // Now the answer names the party server itself, host and port, and the same join succeeds.
  found.mainRoomInfo.hostName = Servers::current().party.host;
  found.mainRoomInfo.Port = Servers::current().party.port;
  ask(1);
  host.answer(&late);
  EXPECT_TRUE(comes(1)) << game.texts();
}

TEST_F(PartyHallTest, AJoinThatThePlayerGivesUpTakesThemNowhere) {
  g_party->searchAndJoinParty(1);
  ASSERT_TRUE(comes(1));
  rt::the<RoomManager>().clear();  // hangs up
  RoomHost host;
  rmpkg::RMSRV_CSPkg package;
  auto& found = wire::choose(wire::choose(package, &rmpkg::CSRoomPkgBody::roomQuery).emplace(),
                             &rmpkg::RoomQueryUnion::roomQueryRep)
                    .emplace();
  found.result = 1;
  // The host is the right one, so nothing but the player's change of mind keeps them from party 2.
  found.mainRoomInfo = {.roomId = 2, .totalMemberCount = 12, .hostName = Servers::current().party.host};
  // Waits until the question has arrived and the box with the cancel button is up, so that both
  // attempts are given up halfway.
  const auto ask = [&] {
    g_party->searchAndJoinParty(2);
    EXPECT_TRUE(game.until([&] { return host.waiting() == 1; }));
    EXPECT_TRUE(game.sees("正在去派对的路上")) << game.texts();
  };
  ask();
  ASSERT_TRUE(game.tap("button_cancel"));
  EXPECT_FALSE(g_partyManager->isEnteringParty());
  // The answer arrives after the cancelling; the player must stay in party 1.
  host.answer(&package);
  game.pass(1000);
  EXPECT_EQ(here(), 1u);
  EXPECT_FALSE(g_partyManager->isEnteringParty());

  ask();
  // The other way to give up: leaving the present party while the next is being looked for.
  g_partyManager->exitParty();
  host.answer(&package);
  EXPECT_TRUE(game.until(GameMap::isOwnClub));
  // Time enough for the answer to take effect if it still could. Coming home and staying there are
  // checked separately.
  game.pass(3000);
  EXPECT_TRUE(GameMap::isOwnClub());
  EXPECT_FALSE(g_partyManager->isEnteringParty());
}

TEST_F(PartyHallTest, AnEmptyListSaysWhyAndAnotherTapAsksAgain) {
  open(UIDefines::UIID_PARTY_JOIN);
  rt::the<RoomManager>().clear();
  RoomHost host;
  const auto shows = [&](const char* tab, const char* text) {
    ASSERT_TRUE(game.tap(tab));
    ASSERT_TRUE(game.until([&] { return host.waiting() == 1; })) << tab;
    // The tab for friends sends a different question and needs the matching kind of answer.
    tab == std::string("btn_haoyoupaidui") ? host.answerFriends() : host.answerRooms(0, 0, 0);
    EXPECT_TRUE(game.until([&] { return game.sees(text); })) << text << game.texts();
  };
  shows("btn_remenpaidui", "现在还没有派对");
  // The same tab a second time must put a new question instead of showing the empty list again.
  shows("btn_remenpaidui", "现在还没有派对");
  shows("btn_haoyoupaidui", "好友们还没有开派对");
  shows("btn_sousuofenye", "这里还没有派对");
  ASSERT_TRUE(game.tap("btn_kanxinpaidui"));
  ASSERT_TRUE(game.until([&] { return host.waiting() == 1; }));
  // Left without an answer, so the game asks whether to try again. Whoever declines must read that
  // the connection failed, not that there are no parties.
  host.answer(nullptr);
  ASSERT_TRUE(game.until([this] { return game.sees("要再试一次吗"); }, 20)) << game.texts();
  ASSERT_TRUE(game.tap("button_close"));
  EXPECT_TRUE(game.sees("连接派对失败"));
  EXPECT_FALSE(game.sees("还没有派对"));

  // With 0 rooms there is nothing to join; the 3 rooms have a host that is not accepted. Quick
  // join has to tell the two cases apart.
  for (const auto& [rooms, text] : {std::pair(0, "现在还没有派对"), std::pair(3, "现在没有能直接去的派对")}) {
    g_party->quickJoin(rtppkg::ROOM_ENTER_TYPE_QUICK_ACTIVE);
    ASSERT_TRUE(game.until([&] { return host.waiting() == 1; }));
    host.answerRooms(100, rooms, rooms);
    EXPECT_TRUE(game.until([&] { return game.sees(text); })) << game.texts();
    closeBoxes();
  }
}

/// Takes no more callers, and refuses none.
class SilentServer {
 public:
  // The acceptor listens already once it is constructed; the second call cuts its queue down to
  // the least. The single connection then fills the queue, and since nothing ever accepts it,
  // later callers get neither a connection nor a refusal.
  SilentServer() {
    ::listen(acceptor_.native_handle(), 0);
    taken_.connect(acceptor_.local_endpoint());
  }
  Servers::Address address() const { return {"127.0.0.1", acceptor_.local_endpoint().port()}; }

 private:
  asio::io_context io_;
  // Port 0 lets the system pick a free one, which address() reads back.
  asio::ip::tcp::acceptor acceptor_{io_, {asio::ip::address_v4::loopback(), 0}};
  // Kept as a member so that the place in the queue stays taken as long as the server exists.
  asio::ip::tcp::socket taken_{io_};
};

TEST_F(PartyHallTest, APartyServerThatDropsConnectionsHoldsUpNothingForLong) {
  const SilentServer silent;
  // The usual address is kept, to be put back halfway through the test.
  const Servers::Address usual = std::exchange(Servers::current().party, silent.address());
  const auto isLocked = [] { return g_partyManager->isEnteringParty(); };
  open(UIDefines::UIID_PARTY_JOIN);
  // Neither opening the list nor asking for more photographs may block the player, though this
  // server never answers.
  EXPECT_FALSE(isLocked()) << "by photographs";
  ASSERT_TRUE(game.tap("btn_huanyipi"));
  game.pass(100);
  EXPECT_FALSE(isLocked());
  ASSERT_TRUE(game.tap("club_chanjiapaidui/btn_quxiao"));
  game.settle();

  g_partyManager->tryCreateParty();
  game.pass(1000);
  EXPECT_TRUE(isLocked());
  // Giving a party does need the server, so it locks until the game gives up, and must unlock
  // then.
  EXPECT_TRUE(game.until([this] { return game.sees("派对服务器没有回应"); }, 16)) << game.texts();
  closeBoxes();
  EXPECT_FALSE(isLocked());
  Servers::current().party = usual;
  // The same request again, now with the usual server, shows that the failed try left nothing
  // behind.
  g_partyManager->tryCreateParty();
  EXPECT_TRUE(game.until([] { return InterfaceMgr::g_ui->getUI(UIDefines::UIID_PARTY_CREATE) != nullptr; }))
      << game.texts();
}

TEST_F(PartyHallTest, AnAnswerCountsOnlyForTheListThatIsStillWanted) {
  open(UIDefines::UIID_PARTY_JOIN);
  rt::the<RoomManager>().clear();  // hangs up
  RoomHost host;
  ASSERT_TRUE(game.tap("btn_remenpaidui"));
  // Tapped before the first tab has its answer, so two questions are open. The first answer
  // belongs to a list that nobody wants any more and must leave the rooms empty.
  ASSERT_TRUE(game.tap("btn_xinpaidui"));
  ASSERT_TRUE(game.until([&] { return host.waiting() == 2; }));
  host.answerRooms(100, 5, 5);
  game.pass(500);
  EXPECT_TRUE(list().rooms.empty());
  host.answerRooms(200, 50, 120);
  ASSERT_TRUE(game.until([] { return list().rooms.size() == 50; }));
  game.settle();
  // Pages come from the total and not from what has been loaded: 120 rooms at four a page make 30.
  EXPECT_TRUE(game.sees("1/30"));

  // Nine taps lead from page 1 to page 10. The 50 rooms loaded fill 13 pages, and with three left
  // the next batch is asked for before the player gets there.
  for (int page = 1; page < 10; ++page) ASSERT_TRUE(game.tap("btn_xiayiye"));
  EXPECT_EQ(host.waiting(), 1u) << "three of the 13 pages are left";
  host.answerRooms(250, 50, 120);
  ASSERT_TRUE(game.until([] { return list().rooms.size() == 100; }));
  EXPECT_TRUE(game.sees("10/30")) << "the page stays";
  // The second batch, 250 to 299, is added behind the first, so the last of the 100 has id 299.
  EXPECT_EQ(list().rooms[99].roomId, 299u);

  ASSERT_TRUE(game.tap("btn_remenpaidui"));
  EXPECT_TRUE(game.until([this] { return game.sees("要再试一次吗"); }, 20)) << game.texts();
  EXPECT_TRUE(game.sees("1/1")) << "an empty list has one page";
  // Drops the question that timed out, so that the wait below counts only the new one.
  host.answer(nullptr);
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.until([&] { return host.waiting() == 1; }));
  // The largest total possible. At four a page it makes 1073741824 pages when rounded up; adding 3
  // before the division would overflow 32 bits and give 0.
  host.answerRooms(1, 4, 0xFFFFFFFF);
  EXPECT_TRUE(game.until([] { return list().rooms.size() == 4; }));
  EXPECT_TRUE(game.until([this] { return game.sees("1/1073741824"); })) << game.texts();
  game.settle();
  // A room without a name is shown as an official one with its number. Its host is not accepted,
  // so the join fails.
  ASSERT_TRUE(tapIn("官方房间4", "btn_canjia"));
  EXPECT_TRUE(game.until([this] { return game.sees("连接派对失败"); })) << game.texts();
}

TEST_F(PartyHallTest, TheHallLeadsEverywhereAndTheChosenOutfitIsWornThere) {
  // Given in the world directly, after SetUp has already signed in. Hence the restart: the new
  // sign-in brings the outfit to the client.
  game.servers->game.change([](sandbox::World& world) { ASSERT_TRUE(world.player(88888).addOutfit(1)); });
  game.restart();
  ASSERT_TRUE(game.enterClub("88888"));
  open(UIDefines::UIID_PARTY);
  EXPECT_TRUE(game.sees("夜店之王老K") && game.sees("派对排名:未上榜")) << game.texts();
  // Written straight into the client's data, so the event is needed to make the window draw it.
  // Level 7 has no title of its own and gets that of level 5.
  InterfaceMgr::g_user->partyData.charmLevel = 7;
  fire(EventDef::UI_UPDATE_PARTY_DATA);
  EXPECT_TRUE(game.sees("气氛担当")) << "the title of level 5";
  ASSERT_TRUE(game.tap("btn_haoyoupaiming"));
  game.settle();
  EXPECT_FALSE(game.sees("Mirelle老师"));
  for (const auto& [button, screen] : {std::pair("btn_paiduichenhao", UIDefines::UIID_PARTY_CHARM_VIEW),
                                       std::pair("btn_gerenxinxi", UIDefines::UIID_PERSONAL_INFO),
                                       std::pair("btn_xiangce", UIDefines::UIID_PERSONAL_INFO)}) {
    ASSERT_TRUE(game.tap(button));
    ASSERT_TRUE(game.until([&] { return InterfaceMgr::g_ui->getUI(screen) != nullptr; })) << button;
    game.settle();
    // Two of the buttons open the same window. It is hidden after each round, or the next wait
    // would be met by the one still open.
    InterfaceMgr::g_ui->hideUI(screen);
    game.settle();
  }
  rt::the<RoomManager>().setPartyOutfit(1);
  ASSERT_TRUE(game.tap("btn_kuaishucanjia"));
  ASSERT_TRUE(game.until([] { return here() != 0; })) << game.texts();
  const auto& players = g_partyManager->getPlayerInfo();
  // Looks the player up among the members the party reports, to see that the outfit chosen
  // beforehand went along with the join.
  const auto me = std::ranges::find(players, wire::UInt64(88888), &rtppkg::CSPlayer::uin);
  ASSERT_NE(me, players.end());
  EXPECT_EQ(me->avatarId, 1u);
}

TEST_F(PartyHallTest, ARankListThatDoesNotComeCanBeAskedForAgain) {
  // Set before the screen opens, because opening it already asks for the ranking.
  game.servers->game.behave(cspkg::CS_CMD_RANK, sandbox::GameServer::Manner::Failing);
  open(UIDefines::UIID_PARTY);
  EXPECT_TRUE(game.until([this] { return game.sees("没连上排行榜"); })) << game.texts();
  game.servers->game.behave(cspkg::CS_CMD_RANK, sandbox::GameServer::Manner::Answering);
  // A tap on the tab must put the question again and not keep the failure.
  ASSERT_TRUE(game.tap("btn_zongpaiming"));
  EXPECT_TRUE(game.until([this] { return game.sees("夜店之王老K"); })) << game.texts();
}

TEST_F(PartyHallTest, APartyThatAnotherGivesIsInTheListForAsLongAsItLasts) {
  sandbox::Caller<PartyWire> host(game.servers->party, game.servers->accounts, 66666);
  sandbox::Caller<PartyWire> guest(game.servers->party, game.servers->accounts, 55555);
  // Host and guest both act over the wire, so the player's game learns of this party from the list
  // alone.
  host.say(&CSTcpPkgBody::room, &CSRoomUnion::createRoomReq,
           {.roomInfo = {.name = "样样都有", .requireClubLv = 8, .maxMemberCount = 30}});
  const auto* created = host.hears(&CSTcpPkgBody::room, &CSRoomUnion::createRoomRsp);
  ASSERT_TRUE(created);
  const std::uint32_t id = created->roomData.roomInfo.id;
  guest.say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = id});
  open(UIDefines::UIID_PARTY_JOIN);
  ASSERT_TRUE(game.tap("btn_xinpaidui"));
  game.settle();
  const auto isIt = [id](const auto& room) { return room.roomId == id; };
  std::size_t members = 0;
  game.servers->game.change(
      [&](sandbox::World& world) { members = world.the<sandbox::OpenRooms>().see(id)->members().size(); });
  // The list was fetched before the members were counted, and others may have entered in between.
  // So it shows at least host and guest, and at most the later count.
  const std::size_t listed = roomWith(isIt).curMemberCount;
  EXPECT_TRUE(listed >= 2 && listed <= members) << "others still come";
  // One second more than an hour, after which the party must be over. The tap that follows is
  // needed because list() still holds the earlier answer.
  game.clock.advance(3601 * 1000);
  ASSERT_TRUE(game.tap("btn_remenpaidui"));
  game.settle();
  EXPECT_TRUE(std::ranges::none_of(list().rooms, isIt));
}

}  // namespace
}  // namespace velora
