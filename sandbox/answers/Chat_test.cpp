// The chat server as one and two bare connections see it.

#include "features/chat/codes.schema.h"
#include "features/chat/profiles.schema.h"
#include "features/chat/relations.schema.h"
#include "features/chat/shake.schema.h"
#include "features/friends/friends.schema.h"
#include "features/party/room.schema.h"
#include "sandbox/AskingTest.h"
#include "sandbox/CallerTest.h"
#include "sandbox/Chats.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"

namespace velora::sandbox {
namespace {

using chatsvrpkg::CSChatSvrPkgBody;
using chatsvrpkg::CSPlayerRelationUnion;
using chatsvrpkg::CSShakeUnion;
using Talker = Caller<ChatWire>;

// The first two are friends from the start, which the friendship test relies on. A number counts
// as connected only while a test holds a talker for it.
constexpr std::uint32_t kRich = 88888, kEverything = 66666, kMidway = 55555;
// Two strangers, of whom the first accepts friendship and the second declines.
constexpr std::uint32_t kFriendly = 640330001, kAloof = 640330002;

// Each talker is a connection of its own to one chat server, and time moves only when a test moves
// it. Tests speak through a talker, let time pass if strangers are to act, and then look at what
// arrived; server.change() reaches the world behind it directly.
class ChatTest : public AskingTest {
 protected:
  ChatTest() {
    // If the choice of strangers ever shifts, this fails in every test and points at the numbers
    // rather than at the chat.
    EXPECT_TRUE(Friendship::isWanted(kFriendly) && !Friendship::isWanted(kAloof));
    server.change([](World& world) {
      // Uninvited visits would mix with the messages the tests wait for. The test about such
      // visits turns this one on again.
      world.the<Strangers>().come = false;
      world.the<Company>().comes = false;
    });
  }

  std::unique_ptr<Talker> talker(std::uint32_t uin) { return std::make_unique<Talker>(chat, accounts, uin); }
  // Goes second by second, so that the server catches up at each of them and not just once at the
  // end.
  void pass(int seconds) {
    for (int i = 0; i < seconds; ++i) {
      clock.advance(1000);
      chat.catchUp();
    }
  }

  // Using up what it finds is what lets a test call this twice to show that something was told
  // only once. The overload follows from the union the member belongs to.
  template <class Member>
  static std::optional<typename Member::Value> heard(Talker& who, Member CSShakeUnion::*member) {
    const auto* value = who.hears(&CSChatSvrPkgBody::shake, member);
    return value ? std::optional(*value) : std::nullopt;
  }
  template <class Member>
  static std::optional<typename Member::Value> heard(Talker& who, Member CSPlayerRelationUnion::*member) {
    const auto* value = who.hears(&CSChatSvrPkgBody::relation, member);
    return value ? std::optional(*value) : std::nullopt;
  }
  static chatsvrpkg::CSShakeMakeAShakeRsp shake(Talker& who) {
    who.say(&CSChatSvrPkgBody::shake, &CSShakeUnion::shakeReq, {});
    // With 99, a missing answer cannot pass for a successful shake.
    return heard(who, &CSShakeUnion::shakeRsp).value_or(chatsvrpkg::CSShakeMakeAShakeRsp{.result = 99});
  }
  static void write(Talker& who, std::uint32_t to, const std::string& line) {
    who.say(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq, {.content = line, .color = 3, .toUin = to});
  }
  static void befriend(Talker& who, std::uint32_t to) {
    who.say(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addReqToInvitee,
            {.toUin = wire::UInt64(0, to)});
  }
  static void block(Talker& who, std::uint32_t uin) {
    who.say(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::addToBlackListReq, {.uin = uin});
  }
  /// Why the latest request was refused; 0 when it was not.
  static std::uint32_t refusal(Talker& who) {
    for (const auto& each : who.heard()) {
      if (const auto* error = wire::chosen(each, &CSChatSvrPkgBody::error)) return error->result;
    }
    return 0;
  }
  // Puts somebody into a room without a room connection, which is enough for whereIs(). The room
  // must exist, as the pointer is not checked.
  void stand(std::uint32_t uin, std::uint32_t room = OpenRooms::kOfficialRoom) {
    server.change([&](World& world) {
      auto& rooms = world.the<OpenRooms>();
      rooms.enter(*rooms.room(room), rooms.figureOf(world.player(uin)));
    });
  }

  // Built from accounts and server of the base class, which therefore outlive it. Talkers are
  // locals of the tests and are gone before it.
  FrameServer<ChatWire> chat{accounts, server};
};

TEST_F(ChatTest, AShakeFindsPlayersThenStrangersButNobodyOnEithersBlackList) {
  // The third never speaks; it is there to be found.
  const auto one = talker(kRich), other = talker(kEverything), third = talker(kMidway);
  block(*one, kEverything);
  auto found = shake(*one);
  ASSERT_EQ(found.result, 0u);
  // Asserted, not expected, since the lines below index up to 2.
  ASSERT_EQ(found.uin.size(), 3u);
  // With kEverything blocked, kMidway is the only player left and must come before any stranger.
  EXPECT_EQ(found.uin[0], kMidway);
  EXPECT_EQ(roleOf(found.uin[1]), Role::Stranger);
  EXPECT_EQ(roleOf(found.uin[2]), Role::Stranger);
  EXPECT_NE(found.uin[1], found.uin[2]);
  // The other direction: kEverything has blocked nobody, yet must not find who blocked them.
  EXPECT_EQ(std::ranges::count(shake(*other).uin, kRich), 0);

  // Both sides of the limit: 2999 ms is too early, 3000 is enough. The refused try in between must
  // not have started a new wait.
  clock.advance(2999);
  EXPECT_EQ(shake(*one).result, chatsvrpkg::ERROR_SHAKE_IN_COLD_TIME);
  clock.advance(1);
  EXPECT_EQ(shake(*one).result, 0u);
}

TEST_F(ChatTest, LinesReachWhoIsConnectedAndStrangersAnswerThem) {
  const auto one = talker(kRich), other = talker(kEverything);
  // Markup must arrive as it was written, neither escaped nor stripped.
  write(*one, kEverything, "<b>&");
  const auto line = heard(*other, &CSShakeUnion::chatRsp);
  ASSERT_TRUE(line);
  EXPECT_EQ(line->content, "<b>&");
  EXPECT_EQ(line->color, 3u);
  EXPECT_EQ(line->fromUin, kRich);

  // There is no talker for kMidway in this test, hence offline.
  write(*one, kMidway, "are you there?");
  EXPECT_EQ(refusal(*one), chatsvrpkg::ERROR_SHAKE_OFFLINE);
  block(*other, kRich);
  write(*one, kEverything, "still there?");
  EXPECT_EQ(refusal(*one), chatsvrpkg::ERROR_SHAKE_IN_BLACKLIST);
  // The earlier line was used up above, so anything heard here would be the refused one.
  EXPECT_FALSE(heard(*other, &CSShakeUnion::chatRsp));

  write(*one, kFriendly, "hello");
  // The stranger takes longer than one second and at most two.
  pass(1);
  EXPECT_FALSE(heard(*one, &CSShakeUnion::chatRsp));
  pass(1);
  EXPECT_EQ(heard(*one, &CSShakeUnion::chatRsp).value_or(chatsvrpkg::CSShakeChatRsp()).fromUin, kFriendly);
}

TEST_F(ChatTest, FriendshipIsAskedForAnsweredOnceAndMade) {
  const auto one = talker(kRich), other = talker(kEverything);
  const auto failure = [&] {
    const auto told = heard(*one, &CSPlayerRelationUnion::failToAddRsp);
    return told ? told->result : 0u;
  };
  befriend(*one, kEverything);
  EXPECT_EQ(failure(), chatsvrpkg::RELATION_ADD_FAILED_REASON_HAS_BEEN_FRIENDS);

  // Asks twice in a row: the repeat must fail, and yet the first request must still get its
  // answer, exactly once.
  const auto answerOf = [&](std::uint32_t stranger) {
    befriend(*one, stranger);
    EXPECT_TRUE(heard(*one, &CSPlayerRelationUnion::succToAddRsp));
    befriend(*one, stranger);
    EXPECT_EQ(failure(), chatsvrpkg::RELATION_ADD_FAILED_REASON_INVITE_TWICE);
    pass(3);
    const auto answer = heard(*one, &CSPlayerRelationUnion::addRsp);
    EXPECT_FALSE(heard(*one, &CSPlayerRelationUnion::addRsp));
    return answer ? answer->result : 0u;
  };
  EXPECT_EQ(answerOf(kFriendly), chatsvrpkg::RELATION_RESULT_ACCEPT);
  EXPECT_EQ(answerOf(kAloof), chatsvrpkg::RELATION_RESULT_REJECT);
  // The answer alone proves little; this checks that acceptance really made friends and rejection
  // did not.
  server.change([](World& world) {
    EXPECT_TRUE(world.the<Friendship>().areFriends(world.player(kRich), kFriendly));
    EXPECT_FALSE(world.the<Friendship>().areFriends(world.player(kRich), kAloof));
  });
}

TEST_F(ChatTest, AnInvitationIsPassedOnAndAnsweredOnce) {
  const auto one = talker(kRich), other = talker(kEverything);
  const auto invite = [&](std::uint32_t to) {
    one->say(&CSChatSvrPkgBody::shake, &CSShakeUnion::invitePartyReq,
             {.roomId = OpenRooms::kOfficialRoom, .uin = to});
  };
  // -1 means nothing was heard, because 0 is a real answer, as the stranger's below shows.
  const auto result = [&] {
    const auto told = heard(*one, &CSShakeUnion::invitePartyRsp);
    return told ? static_cast<int>(told->result) : -1;
  };
  // Nobody stands in a room yet, so the request is dropped and nothing may be passed on.
  invite(kEverything);  // from outside a room
  EXPECT_FALSE(heard(*other, &CSShakeUnion::forwardInviteReq));
  stand(kRich);
  invite(kEverything);
  EXPECT_EQ(result(), 3);
  const auto asked = heard(*other, &CSShakeUnion::forwardInviteReq);
  ASSERT_TRUE(asked);
  EXPECT_EQ(asked->uin, kRich);
  EXPECT_EQ(asked->roomId, OpenRooms::kOfficialRoom);
  // Inviting works only from inside the room, so after each silence kRich has to be put back, or
  // the invitation would fail for the wrong reason.
  const auto pause = [&](int milliseconds) {
    clock.advance(milliseconds);
    chat.catchUp();  // who is silent leaves the room
    stand(kRich);
  };
  // 59 seconds are refused, and with one more the minute is over. This also shows that the refused
  // try did not prolong it.
  pause(59'000);
  invite(kEverything);
  EXPECT_EQ(refusal(*one), chatsvrpkg::ERROR_SHAKE_INVITE_ONCE);
  pause(1000);
  invite(kEverything);
  EXPECT_EQ(result(), 3);

  // Answers twice; the host must hear 4 once and then nothing.
  for (int i = 0; i < 2; ++i) {
    other->say(&CSChatSvrPkgBody::shake, &CSShakeUnion::forwardInviteRsp,
               {.uin = kRich, .roomId = OpenRooms::kOfficialRoom, .result = 4});
  }
  EXPECT_EQ(result(), 4);
  EXPECT_EQ(result(), -1);

  invite(kFriendly);
  EXPECT_EQ(result(), 3);
  pass(3);
  EXPECT_EQ(result(), 0);
  // A stranger who accepts must also turn up in the room, not just say so.
  server.change(
      [](World& world) { EXPECT_EQ(world.the<OpenRooms>().whereIs(kFriendly), OpenRooms::kOfficialRoom); });
}

TEST_F(ChatTest, TheBlackListIsKeptAndToldAtSignIn) {
  const auto me = talker(10001);
  block(*me, kFriendly);
  EXPECT_TRUE(heard(*me, &CSPlayerRelationUnion::addToBlackListRsp));
  // A repeat is refused, and the list checked below must still hold the number once.
  block(*me, kFriendly);
  EXPECT_EQ(refusal(*me), chatsvrpkg::ERROR_RELATION_IN_BLACKLIST);
  // Runs the sign-in of all answers, so it checks what a client would be told and not merely what
  // is stored.
  const auto listed = [&] {
    std::vector<std::uint32_t> uins;
    server.change([&](World& world) {
      cspkg::CSClubRsp club;
      for (const auto& each : world.answers()) each->signIn(world.player(10001), club);
      uins = club.backList.uin;
    });
    return uins;
  };
  EXPECT_EQ(listed(), std::vector{kFriendly});
  me->say(&CSChatSvrPkgBody::relation, &CSPlayerRelationUnion::delFromBlackListReq, {.uin = kFriendly});
  EXPECT_TRUE(heard(*me, &CSPlayerRelationUnion::delFromBlackListRsp));
  EXPECT_TRUE(listed().empty());
}

TEST_F(ChatTest, ThreeStrangersTurnToWhoShakesForTheFirstTime) {
  server.change([](World& world) { world.the<Strangers>().come = true; });
  const auto me = talker(kRich);
  // Each way of turning to somebody adds at most one number, and the set drops repeats. So 3 means
  // three different strangers, one by a line, one by a friend request and one by an invitation.
  const auto visits = [&] {
    shake(*me);
    pass(20);
    std::set<std::uint32_t> askers;
    if (const auto line = heard(*me, &CSShakeUnion::chatRsp)) askers.insert(line->fromUin);
    if (const auto asked = heard(*me, &CSPlayerRelationUnion::forwardAddReq))
      askers.insert(asked->fromUin.low());
    if (const auto invited = heard(*me, &CSShakeUnion::forwardInviteReq)) {
      askers.insert(invited->uin);
      EXPECT_NE(invited->roomId, 0u);
    }
    return askers.size();
  };
  EXPECT_EQ(visits(), 3u);
  // The 20 seconds passed above are well beyond the wait between shakes, so this one is granted
  // and still brings nobody.
  EXPECT_EQ(visits(), 0u);
}

TEST_F(ChatTest, ProfilesTellNamePhotoAndWhereSomebodyIs) {
  stand(kFriendly);
  // Profiles are asked for over the game's own protocol, so no talker is needed.
  const auto told = answer(&cspkg::CSPkgBody::friendList, &cspkg::CSFriendListCmd::getShakersInfoReq,
                           {.uin = {kFriendly, 12345, 10001}}, &cspkg::CSFriendListCmd::getShakersInfoRsp);
  ASSERT_TRUE(told);
  ASSERT_EQ(told->shakers.size(), 2u);  // nobody has number 12345
  // The reply keeps the order of the question, with the unknown number left out.
  const cspkg::CSShaker &stranger = told->shakers[0], &me = told->shakers[1];
  EXPECT_EQ(stranger.name, findPerson(kFriendly)->name);
  EXPECT_TRUE(stranger.hasChangedPartyNickName);
  EXPECT_TRUE(stranger.isHasPic);
  EXPECT_NE(stranger.photoURL.find("friend24_1"), std::string::npos);
  EXPECT_EQ(stranger.roomId, OpenRooms::kOfficialRoom);
  // This account has neither a party name nor a name of its own, the only case in which the flag
  // is false.
  EXPECT_FALSE(me.hasChangedPartyNickName);
  EXPECT_FALSE(me.isHasPic);
  EXPECT_EQ(me.roomId, 0u);
}

}  // namespace
}  // namespace velora::sandbox
