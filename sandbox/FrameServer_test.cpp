// Stream servers: whose a connection is, what reaches whom, and how connections end.

#include "sandbox/FrameServer.h"

#include "features/party/chat.schema.h"
#include "sandbox/AskingTest.h"
#include "sandbox/CallerTest.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSChatUnion;
using rtppkg::CSTcpPkgBody;

class FrameServerTest : public AskingTest {
 protected:
  /// Says something to a player in a step of the world, which is kept or not.
  void tell(std::uint32_t uin, const std::string& line, bool kept = true) {
    // What the step returns decides whether the package goes out: when it isn't kept, the player
    // hears nothing.
    server.step([&](World& world) {
      world.the<Lines<PartyWire>>().tell(uin, &CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp,
                                         {.content = line});
      return kept;
    });
  }
  // Empty when nothing comes, so that a missing line fails the comparison instead of being read
  // through null.
  static std::string next(Caller<PartyWire>& caller) {
    const auto* line = caller.hears(&CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp);
    return line ? line->content : "";
  }

  // Shares accounts and world with the fixture, so a sign-in or a step in a test acts on what this
  // server sees.
  FrameServer<PartyWire> party{accounts, server};
};

TEST_F(FrameServerTest, EachPlayerHearsWhatKeptStepsSayInFramesOfTheirOwn) {
  Caller<PartyWire> one(party, accounts, 10001), other(party, accounts, 10002);
  tell(10001, "first");
  tell(10001, "never", false);
  tell(10002, "you");
  tell(10001, "second");
  // Has no connection: telling such a player something must neither throw nor reach the others.
  tell(10003, "nobody");
  EXPECT_EQ(next(one), "first");
  EXPECT_EQ(next(one), "second");
  EXPECT_EQ(next(other), "you");
  EXPECT_TRUE(one.heard().empty());
  // One key for each frame received: two for the kept lines, where a third would mean that the
  // dropped step got through.
  EXPECT_EQ(one.toKeys, std::vector({one.key, one.key}));
  EXPECT_EQ(other.toKeys, std::vector({other.key}));
}

TEST_F(FrameServerTest, ALaterLoginTakesTheLine) {
  Caller<PartyWire> first(party, accounts, 10001);
  Caller<PartyWire> second(party, accounts, 10001);
  EXPECT_TRUE(first.ended());
  EXPECT_EQ(first.stopped, rtppkg::TWEB_ERR_AUTH_FAIL);
  first.hangUp();  // this late end is not that of the new line
  tell(10001, "hello");
  // Hearing this shows that hangUp() compares connections and not just accounts, which are equal
  // here.
  EXPECT_EQ(next(second), "hello");
  second.hangUp();
  server.step([](World& world) {
    EXPECT_FALSE(world.the<Lines<PartyWire>>().has(10001));
    return false;
  });
}

TEST_F(FrameServerTest, AForeignKeyEndsTheConnection) {
  Caller<PartyWire> caller(party, accounts, 10001);
  // Signing in again replaces the key that the caller still holds, so its next frame fails the key
  // check.
  accounts.signIn(10001);  // in another game
  caller.logIn();
  EXPECT_TRUE(caller.ended());
  EXPECT_EQ(caller.stopped, rtppkg::TWEB_ERR_AUTH_FAIL);
}

// The first player's connection isn't read after the login. Up to 60,000 steps send it 100 lines
// of 200 characters each, 1.2 billion in all, far more than socket buffers take in.
TEST_F(FrameServerTest, WhoTakesNothingHoldsUpNobodyAndIsCutOff) {
  Caller<PartyWire> deaf(party, accounts, 10001), other(party, accounts, 10002);
  const std::string line(200, 'x');
  for (int i = 0; i < 60'000; ++i) {
    server.step([&](World& world) {
      for (int k = 0; k < 100; ++k) {
        world.the<Lines<PartyWire>>().tell(10001, &CSTcpPkgBody::chat, &CSChatUnion::privateChatRsp,
                                           {.content = line});
      }
      return true;
    });
    // At every hundredth step, so after 2 million more characters, the other player must still get
    // a line of their own.
    if (i % 100 != 0) continue;
    tell(10002, std::to_string(i));
    ASSERT_EQ(next(other), std::to_string(i));
    bool isThere = false;
    server.step([&](World& world) {
      isThere = world.the<Lines<PartyWire>>().has(10001);
      return false;
    });
    // The test passes once the line is gone, however early or late in the loop that is.
    if (!isThere) return;
  }
  FAIL() << "nobody cut it off";
}

}  // namespace
}  // namespace velora::sandbox
