// Meeting people from a party room, with a second player and the world's strangers.

#include "app/GameUser.h"
#include "features/chat/ChatMsgMgr.h"
#include "features/chat/IChat.h"
#include "features/chat/ShakeMgr.h"
#include "features/chat/UIShakeChat.h"
#include "features/chat/codes.schema.h"
#include "features/friends/IFriendList.h"
#include "features/party/IPartyManager.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Chats.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/Profiles.h"
#include "sandbox/Treats.h"
#include "shell/Act.h"
#include "shell/GameScreen.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using chatsvrpkg::CSChatSvrPkgBody;
using chatsvrpkg::CSPlayerRelationUnion;
using chatsvrpkg::CSShakeUnion;
using Talker = sandbox::Caller<ChatWire>;

// Plays the party room's shake and chat in a running game while the sandbox servers are changed
// beneath it. SetUp brings player 88888 into a party, and from there shake() taps and waits for
// the result, while loseLink() cuts the chat connection for tests that need it gone. ChatQueueTest
// adds a second player who writes lines and sends invitations; msgNum() counts what waits, and
// tap() takes from it. Answers come later than the taps that cause them, so the tests go through
// until() or settle() before they look.
class ShakeTest : public testing::Test {
 protected:
  void SetUp() override {
    game.servers->game.change([](sandbox::World& world) {
      world.the<sandbox::Company>().comes = false;
      world.the<sandbox::Strangers>().come = false;
    });
    ASSERT_TRUE(game.enterClub("88888"));
    GameScreen::all().at("club_fangzhudiban")();
    ASSERT_TRUE(game.until([] { return g_partyManager->room().id != 0; }));
    game.settle();
  }
  std::unique_ptr<Talker> talker(std::uint32_t uin) {
    return std::make_unique<Talker>(game.servers->chat, game.servers->accounts, uin);
  }
  /// Waits until the player is connected, as everybody is at a party.
  void connect() {
    const auto isThere = [this] {
      bool there = false;
      game.servers->game.change(
          [&](sandbox::World& world) { there = world.the<sandbox::Lines<ChatWire>>().has(88888); });
      return there;
    };
    ASSERT_TRUE(game.until(isThere));
  }
  // There has to be a line before it can be ended, hence connect() first. The last wait is for the
  // game itself to notice, so that whatever a test does next begins without a connection.
  void loseLink() {
    connect();
    game.servers->game.change([](sandbox::World& world) {
      world.the<sandbox::Lines<ChatWire>>().end(88888, sandbox::Stop::Silent);
    });
    ASSERT_TRUE(game.until([] { return !rt::the<ChatSvrMgr>().isConnected(); }));
  }
  // Does nothing unless the environment variable PICTURES names a folder to save into.
  void picture(const char* name) {
    if (const char* folder = getenv("PICTURES")) game.save(std::string(folder) + "/" + name + ".png");
  }
  // A tap that fails is returned at once, so the caller's assertion reports the tap and not a wait
  // that could not succeed. Otherwise the outcome is that of waiting for btn_dazhaohu.
  Playing::Outcome shake() {
    if (const auto tapped = game.tap("club_yinyuekaiguan/btn_yaoyiyao"); !tapped) return tapped;
    const auto found =
        game.until([&] { return game.control<rt::DisplayObject>("btn_dazhaohu") != nullptr; }, 8);
    game.pass(400);  // it has popped up
    return found;
  }

  Playing game;
};

TEST_F(ShakeTest, FindsPeopleAndTheNextOneHasToWait) {
  const auto other = talker(66666);
  game.servers->game.change([](sandbox::World& world) {
    // The player gets the same cityLocation as 66666, which is what the hint over pic_xin speaks
    // of further down.
    InterfaceMgr::g_user->personInfo.cityLocation =
        world.the<sandbox::ProfileBook>().profileOf(world.player(66666)).cityLocation;
  });
  ASSERT_TRUE(shake());
  EXPECT_TRUE(game.sees("样样有"));
  EXPECT_FALSE(game.control<rt::DisplayObject>("club_yaoyiyaodonghua"));
  const auto* heart = game.control<rt::DisplayObject>("pic_xin");
  ASSERT_TRUE(heart);
  game.runtime->input().move(heart->toStage({8, 8}));
  EXPECT_TRUE(game.until([&] { return game.sees("你们同在"); }, 2));
  const auto found = rt::the<ShakeMgr>().getShakeResult();
  // The second shake is cancelled and the third is refused as too soon, so getShakeResult() must
  // still give the first list.
  ASSERT_TRUE(game.tap("btn_zaiyaoyici"));
  ASSERT_TRUE(game.tap("club_nitevoyaoyiyao/btn_quxiao"));
  game.pass(300);
  ASSERT_TRUE(game.tap("club_yinyuekaiguan/btn_yaoyiyao"));
  EXPECT_TRUE(game.until([&] { return game.sees(ChatSvrMgr::kTooSoon); }, 1));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_EQ(rt::the<ShakeMgr>().getShakeResult(), found);
  // Goes round at most five times and stops at the first list that differs. Each round waits until
  // mayShake() is false before it taps.
  for (int i = 0; i < 5 && rt::the<ShakeMgr>().getShakeResult() == found; ++i) {  // chance may repeat itself
    ASSERT_TRUE(game.until([] { return !rt::the<ShakeMgr>().mayShake(); }, 5));
    ASSERT_TRUE(shake());
  }
  EXPECT_NE(rt::the<ShakeMgr>().getShakeResult(), found);
}

TEST_F(ShakeTest, TheResultWaitsForItsOwnPeopleHoweverLate) {
  // Only the friend list is held up here, not the chat server. The result may not pop up half
  // ready, so 8000 goes by without btn_dazhaohu, and it comes once the command is answered again.
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, sandbox::GameServer::Manner::Late);
  ASSERT_TRUE(game.tap("club_yinyuekaiguan/btn_yaoyiyao"));
  game.pass(8000);
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_dazhaohu"));
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, sandbox::GameServer::Manner::Answering);
  EXPECT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_dazhaohu") != nullptr; }, 8));
}

TEST_F(ShakeTest, PeopleWithoutAProfileGoByTheirNumbers) {
  // With the friend list failing there are no names to show, and each person found must appear as
  // the plain decimal uin.
  game.servers->game.behave(cspkg::CS_CMD_FRIEND_LIST, sandbox::GameServer::Manner::Failing);
  ASSERT_TRUE(shake());
  for (const std::uint32_t uin : rt::the<ShakeMgr>().getShakeResult())
    EXPECT_TRUE(game.sees(std::to_string(uin)));
}

TEST_F(ShakeTest, WithoutTheServerThePlayerIsToldAndTheNextTapBeginsAnew) {
  Servers::Address& server = Servers::current().chat;
  // The port is changed before the link is cut. In the other order, a game that connects again at
  // once could still reach the real server.
  const std::uint16_t port = std::exchange(server.port, 1);
  loseLink();
  ASSERT_TRUE(game.tap("club_yinyuekaiguan/btn_yaoyiyao"));
  EXPECT_TRUE(game.until([&] { return game.sees(kNoServer); }, 40)) << game.texts();
  EXPECT_FALSE(rt::the<ShakeMgr>().mayShake());
  server.port = port;
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  // Opening the chat makes the connection work again, which is the moment when a shake that was
  // still remembered would be sent.
  ASSERT_TRUE(game.tap("club_yinyuekaiguan/group_chat"));
  EXPECT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_heimingdan") != nullptr; }, 8));
  EXPECT_FALSE(rt::the<ShakeMgr>().mayShake()) << "the shake that failed is not made up for";
}

TEST_F(ShakeTest, NothingIsSaidOfAServerThatIsMissingOnTheWayToAParty) {
  Servers::Address& server = Servers::current().chat;
  const std::uint16_t port = std::exchange(server.port, 1);
  loseLink();
  const auto goOn = [&] {
    // The id must be read before exitParty(), because it is 0 once the party has been left.
    const std::uint32_t from = g_partyManager->room().id;
    g_partyManager->exitParty();
    ASSERT_TRUE(game.until([] { return g_partyManager->room().id == 0; }));
    g_partyManager->enterParty({.room = from});
    ASSERT_TRUE(game.until([&] { return g_partyManager->room().id == from; }));
  };
  goOn();
  game.pass(20'000);
  EXPECT_FALSE(game.sees(kNoServer));
  EXPECT_FALSE(game.sees("连接中"));
  server.port = port;
  // With the real port back, entering the party is enough to connect; nothing is tapped for it.
  goOn();
  connect();
}

TEST_F(ShakeTest, AServerThatDoesNotAnswerIsGivenUp) {
  loseLink();
  // The first server takes the request and stays silent, the second ends the session at the first
  // frame. The player is told the same in both cases.
  for (const bool hangsUp : {false, true}) {
    sandbox::StreamServer other({.onFrame = [hangsUp](const auto& session, rt::ByteView) {
      if (hangsUp) session->end();
    }});
    Servers::Address& server = Servers::current().chat;
    const std::uint16_t port = std::exchange(server.port, other.port());
    ASSERT_TRUE(game.tap("club_yinyuekaiguan/btn_yaoyiyao"));
    EXPECT_TRUE(game.until([&] { return game.sees("聊天服务器没有回应"); }, 15));
    // Put back while `other` still lives, so the setting never names the port of a server that has
    // gone. The shake after the loop relies on it too.
    server.port = port;
    ASSERT_TRUE(game.tap("button_ok"));
    // Lets the pause between two shakes go by, or the next round's tap would come too soon.
    game.pass(ShakeMgr::DELAY);
  }
  EXPECT_TRUE(shake());
}

TEST_F(ShakeTest, ARefusalIsAnAnswerInWhateverPackageItComes) {
  sandbox::StreamServer other({.onFrame = [](const auto& session, rt::ByteView bytes) {
    wire::ByteBuffer buffer(bytes);
    chatsvrpkg::ChatSvrWebPkg frame;
    ASSERT_EQ(frame.decode(buffer), 0);
    if (!wire::chosen(frame.chatSvrBody, &CSChatSvrPkgBody::shake)) return;
    // The answer reuses the request's frame, so everything outside the body goes back as it came.
    // Only the body changes, from `shake` to `error`, with the refused command named inside it.
    frame.chatSvrBody = {};
    wire::choose(frame.chatSvrBody, &CSChatSvrPkgBody::error).emplace() = {
        .mainCmd = chatsvrpkg::CS_CHATSVR_CMD_SHAKE,
        .subCmd = chatsvrpkg::CS_SHAKE_MAKE_A_SHAKE_REQ,
        .result = chatsvrpkg::ERROR_SHAKE_IN_COLD_TIME};
    wire::ByteBuffer answer;
    ASSERT_EQ(wire::makeReady(frame).encode(answer), 0);
    session->send({answer.bytes().begin(), answer.bytes().end()});
  }});
  Servers::current().chat.port = other.port();
  loseLink();
  ASSERT_TRUE(game.tap("club_yinyuekaiguan/btn_yaoyiyao"));
  EXPECT_TRUE(game.until([&] { return game.sees("冷却中，稍后再摇"); }, 8)) << game.texts();
  // Runs past the time the game is willing to wait. If the refusal had not been taken as the
  // answer, the message about a silent server would come now.
  game.pass(ChatSvrMgr::kPatience + 1000);
  EXPECT_FALSE(game.sees("聊天服务器没有回应"));
  EXPECT_TRUE(rt::the<ChatSvrMgr>().isConnected());
}

/// What waits for the player, and a tap that takes the oldest of it.
class ChatQueueTest : public ShakeTest {
 protected:
  ChatQueueTest() {  // the host gives no party but this one
    game.servers->game.change([](sandbox::World& world) { world.the<sandbox::Company>().comes = false; });
  }
  // The second player's messages are meant for somebody who is already connected, so the tests
  // start only then.
  void SetUp() override {
    ShakeTest::SetUp();
    connect();
  }
  void write(Talker& who, const std::string& line) {
    who.say(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq, {.content = line, .toUin = 88888});
  }
  // The count must match exactly: with three things waiting, waits(2) fails.
  Playing::Outcome waits(int count) {
    return game.until([count] { return rt::the<ShakeMgr>().msgNum() == count; }, 8);
  }
  Playing::Outcome tap() {
    const auto tapped = game.tap("club_yinyuekaiguan/group_chat");
    game.settle();
    return tapped;
  }
  /// Invites the player to somebody's party, where the inviter is.
  std::uint32_t invite(Talker& inviter) {
    std::uint32_t room = 0;
    if (!host) {
      // The host and the party are made by the first call and kept; later calls invite to the same
      // room.
      host = std::make_unique<sandbox::Caller<PartyWire>>(game.servers->party, game.servers->accounts, kHost);
      host->say(&rtppkg::CSTcpPkgBody::room, &rtppkg::CSRoomUnion::createRoomReq,
                {.roomInfo = {.name = "晚安", .requireClubLv = 8, .maxMemberCount = 4}});
    }
    game.servers->game.change([&](sandbox::World& world) {
      auto& rooms = world.the<sandbox::OpenRooms>();
      room = rooms.partyOf(kHost);
      // An inviter has to be in the party. This puts 66666 there directly in the world, so
      // `inviter` should be that player's talker.
      if (rooms.whereIs(66666) == 0) rooms.enter(*rooms.room(room), rooms.figureOf(world.player(66666)));
    });
    inviter.say(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyReq, {.roomId = room, .uin = 88888});
    return room;
  }
  // Takes one answer off what the inviter has heard, or gives -1 if there is none. A first result
  // of 3 is passed over for the one after it. In the tests below, 0 stands for a player who came,
  // 4 for a box that was closed and 5 for a party that was not reached.
  static int answer(Talker& inviter) {
    const auto* told = inviter.hears(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyRsp);
    if (told && told->result == 3)
      told = inviter.hears(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyRsp);
    return told ? static_cast<int>(told->result) : -1;
  }

  static constexpr std::uint32_t kHost = 640320020;
  // As a member of the derived class it is destroyed before `game`, so the caller goes while the
  // servers it talks to still exist.
  std::unique_ptr<sandbox::Caller<PartyWire>> host;
};

TEST_F(ChatQueueTest, EachTapTakesTheOldestThing) {
  const auto other = talker(66666);
  write(*other, "<b>one");
  invite(*other);
  write(*other, "two");
  ASSERT_TRUE(waits(3));
  picture("waiting");
  // Line, invitation, line are waiting. The tap takes the oldest line and with it the other one
  // from the same person, so the count goes from 3 to 1 although the invitation is older than
  // "two".
  ASSERT_TRUE(tap());
  ASSERT_TRUE(waits(1)) << "both lines are in the chat";
  // What a player writes is shown as it is: the tag must stay visible as text and not turn into
  // markup.
  EXPECT_TRUE(game.sees("<b>one"));
  EXPECT_TRUE(game.sees("two"));
  picture("lines");
  // A line for the chat that is open goes straight into it, so the count stays at 1 for the
  // invitation.
  write(*other, "three");
  EXPECT_TRUE(game.until([&] { return game.sees("three"); }, 8));
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 1);
  ASSERT_TRUE(game.tap("club_liaotian/btn_quxiao"));
  game.settle();
  ASSERT_TRUE(tap());
  EXPECT_TRUE(game.sees("样样有邀请您进入派对"));
  picture("invitation");
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 0);
}

TEST_F(ChatQueueTest, AnInvitationGetsOneAnswer) {
  const auto other = talker(66666);
  const auto ask = [&] {
    const std::uint32_t room = invite(*other);
    EXPECT_TRUE(waits(1));
    EXPECT_TRUE(tap());
    return room;
  };
  ask();
  ASSERT_TRUE(game.tap("button_close"));
  game.settle();
  EXPECT_EQ(answer(*other), 4);

  const std::uint32_t room = ask();
  ASSERT_TRUE(game.tap("button_ok"));
  ASSERT_TRUE(game.until([&] { return g_partyManager->room().id == room; }, 20));
  // Leaves time for a second answer, which must not come: the next two lines read 0 and then
  // nothing.
  game.pass(20'000);
  EXPECT_EQ(answer(*other), 0);
  EXPECT_EQ(answer(*other), -1);

  ask();  // to the room where the player is already
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  EXPECT_EQ(answer(*other), 0);

  ask();  // and goes elsewhere, with the box open
  // Going to another party answers the open invitation with 5 and takes its box away, with no tap
  // from the player.
  g_partyManager->enterParty({.room = sandbox::OpenRooms::kOfficialRoom});
  ASSERT_TRUE(game.until([&] { return g_partyManager->room().id == 1; }, 20));
  game.settle();
  EXPECT_EQ(answer(*other), 5);
  EXPECT_FALSE(game.sees("邀请您进入派对"));

  ask();  // and gives up the way there
  ASSERT_TRUE(game.tap("button_ok"));
  // Waits until the player is on the way, so that exitParty() breaks off the entering and not the
  // stay in the old room.
  ASSERT_TRUE(game.until([&] { return g_partyManager->isEnteringParty(); }));
  g_partyManager->exitParty();
  game.settle();
  EXPECT_EQ(answer(*other), 5);
}

TEST_F(ChatQueueTest, WhoNeverGetsToAPartyHasFailed) {
  const auto other = talker(66666);
  const std::uint32_t room = invite(*other);
  ASSERT_TRUE(waits(1));
  ASSERT_TRUE(tap());
  game.servers->game.change([&](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().room(room)->info().requireClubLv = 99;  // it has changed meanwhile
  });
  ASSERT_TRUE(game.tap("button_ok"));
  // Being turned away at the door sends nothing yet. At INVITE_DELAY less 2000 there is no answer,
  // and 3000 later, 1000 past the delay, the inviter hears 5.
  game.pass(PartyInvitations::INVITE_DELAY - 2000);
  EXPECT_EQ(answer(*other), -1);
  game.pass(3000);
  EXPECT_EQ(answer(*other), 5);
}

TEST_F(ChatQueueTest, WithFiveTabsTheBadgeTakesWhatElseThereIs) {
  constexpr std::uint32_t kFirst = 640330001;
  std::vector<std::uint32_t> writers;
  for (std::uint32_t uin = kFirst; uin < kFirst + 6; ++uin) writers.push_back(uin);
  game.servers->game.change([&](sandbox::World& world) {
    auto& chats = world.the<sandbox::Chats>();
    for (const std::uint32_t uin : writers) chats.say(world.player(uin), 88888, "你好", 0);
  });
  // Six lines from 640330001 to 640330006, and then a friend request from the first of them, make
  // seven.
  ASSERT_TRUE(waits(6));
  game.servers->game.change(
      [](sandbox::World& world) { world.the<sandbox::Chats>().befriend(world.player(kFirst), 88888); });
  ASSERT_TRUE(waits(7));
  ASSERT_TRUE(tap());
  const auto badge = [&] {
    EXPECT_TRUE(game.tap("club_liaotian/group_xiaoxi"));
    game.settle();
  };
  // The first tap opened one tab and these four open the others. Five of the seven are taken,
  // which leaves the sixth writer's line and the friend request.
  for (int i = 0; i < 4; ++i) badge();
  ASSERT_TRUE(UIShakeChat::shown()->isFull());
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 2);
  // The line is older than the request but needs a sixth tab, so the badge goes past it and takes
  // the request.
  badge();
  EXPECT_TRUE(game.sees("请求加您为好友"));
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  game.servers->game.change([&](sandbox::World& world) {
    EXPECT_TRUE(world.the<sandbox::Friendship>().areFriends(world.player(88888), kFirst));
  });
  badge();
  EXPECT_TRUE(game.sees("当前聊天窗口已经到上限"));
  EXPECT_EQ(rt::the<ShakeMgr>().msgNum(), 1) << "the line waits for a tab";

  ASSERT_TRUE(game.tap("button_ok"));
  g_partyManager->exitParty();
  EXPECT_TRUE(game.until([] { return g_friendList->getBuddyInfo(kFirst) != nullptr; }, 20));
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_yaoqinglaipaidui")) << "there is no party any more";
}

TEST_F(ChatQueueTest, WhoHasBecomeAFriendDoesNotAskAnyMore) {
  constexpr std::uint32_t kStranger = 640330001;
  const auto chats = [this](auto deed) {
    game.servers->game.change(
        [&](sandbox::World& world) { deed(world.the<sandbox::Chats>(), world.player(kStranger)); });
  };
  const auto ask = [&] {
    chats([](sandbox::Chats& all, sandbox::Player& stranger) { all.befriend(stranger, 88888); });
  };
  ask();
  ASSERT_TRUE(waits(1));
  ASSERT_TRUE(tap());
  ASSERT_TRUE(game.sees("请求加您为好友"));
  game.pass(61'000);  // before that, asking twice is refused
  ask();
  // The first request is open in its box and the second waits in the queue. Once the two are
  // friends both have to go by themselves: the count falls to 0 and the box closes without a tap.
  ASSERT_TRUE(waits(1));
  rt::the<ChatSvrMgr>().addRelation(kStranger);
  game.settle();
  chats([](sandbox::Chats& all, sandbox::Player& stranger) { all.answerRequest(stranger, 88888, true); });
  EXPECT_TRUE(waits(0));
  game.settle();
  EXPECT_FALSE(game.sees("请求加您为好友")) << game.texts();
}

TEST_F(ChatQueueTest, ALostLinkIsMadeAnewByWhatNeedsIt) {
  // Nothing reconnects in between, so the shake itself has to bring the link back before it can be
  // answered.
  loseLink();
  EXPECT_TRUE(shake());
}

}  // namespace
}  // namespace velora
