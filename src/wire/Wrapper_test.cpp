/*
 * Checks the frame wrappers of all four protocols from outside, by comparing whole frames as hex
 * text and by reading the trace. Most tests encode a package, then decode or alter the resulting
 * frame and encode again, because the identity that a wrapper holds shows only in the frames it
 * makes next. The fixture redirects the trace for the length of one test. Wrappers reuse their
 * buffer, so a frame that must outlive the next encode is copied first.
 */
#include <gtest/gtest.h>

#include "features/chat/codes.schema.h"
#include "features/hall/codes.schema.h"
#include "features/party/codes.schema.h"
#include "wire/JVTUtil.h"
#include "wire/TcpJVTUtil.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

/// Keeps the trace of a test.
class Wrappers : public testing::Test {
 protected:
  Wrappers() {
    traceTo() = [this](const std::string& line) { traced_ += line + "\n"; };
  }
  // The lambda holds `this`, so it must not stay installed after the fixture is gone.
  ~Wrappers() override { traceTo() = before_; }
  // Empties the trace as well, so each expectation sees only the lines since the last call.
  std::string traced() { return std::exchange(traced_, ""); }

 private:
  // Initialised before the constructor's body runs, and therefore still the sink from before the
  // test.
  std::function<void(const std::string&)> before_ = traceTo();
  std::string traced_;
};

// Null gives an empty text, so a failed encode shows up as a mismatch instead of a crash.
std::string hex(const wire::ByteBuffer* buffer) {
  std::string text;
  for (std::uint8_t byte : buffer ? buffer->bytes() : std::span<const std::uint8_t>()) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

// The second number is the key's length with its closing zero: 4 for three letters.
const std::string kUser =
    "00002711"
    "00000004"
    "61626300";  // account 10001 with the key abc

TEST_F(Wrappers, FramesCarryTheSenderAndBothLengths) {
  JVTUtil game;
  game.setUserInfo(10001, "abc");
  cspkg::CSPkg package;
  package.head.version = 7;  // whatever it holds, the current version goes out
  package.head.cmd = cspkg::CS_CMD_ERROR_RESULT;
  package.body.errorResult = cspkg::CSResultPkg{.cmd = 1, .subCmd = 2, .result = 3};
  // The first length covers the whole frame, the second only the package at its end. Here 12 bytes
  // up to the user and 12 for the user make 24, and the package adds 10: 0x22 is 34 and 0x0a is
  // 10.
  EXPECT_EQ(hex(game.encode(&package)),
            "ca"
            "00000022"
            "0000000a"
            "01"
            "02"
            "01" +
                kUser +
                "00d3"
                "1b"
                "0009"
                "0001"
                "0002"
                "03");
  EXPECT_EQ(package.head.platform, 27u);
  EXPECT_TRUE(package.body.errorResult);  // the caller still has all of it

  TcpJVTUtil party;
  party.setUserInfo(10001, "abc");
  rtppkg::CSTcpPkg beat;
  beat.head.cmd = rtppkg::CS_TCP_CMD_HEARBEAT;
  beat.body.heartBeat.emplace();
  EXPECT_EQ(hex(party.encode(&beat)),
            "ca"
            "00000024"
            "0000000c"
            "01"
            "02"
            "01" +
                kUser +
                "0029"
                "0000"
                "00000000"
                "000a"
                "02"
                "00");

  ChatJVTUtil chat;
  chat.setUserInfo(10001, "abc");
  chatsvrpkg::CSChatSvrPkg login;
  login.head.cmd = chatsvrpkg::CS_CHATSVR_CMD_LOGIN;
  login.body.login.emplace().uin.setValue(0, 10001);
  // The login's id fills the last 8 bytes, high half first, and 10001 is 0x2711. The package has
  // 19 bytes, 0x13, and with the 24 before it the frame has 43, 0x2b.
  EXPECT_EQ(hex(chat.encode(&login)),
            "ca"
            "0000002b"
            "00000013"
            "01"
            "02"
            "01" +
                kUser +
                "0006"
                "000000000000"
                "0001"
                "00"
                "0000000000002711");

  // The constructor of this wrapper is private, so the test uses the shared one, which keeps this
  // identity afterwards.
  auto& rooms = RmSrvTcpJVTUtil::instance();
  rooms.setUserInfo(10001, "abc");
  rmpkg::RMSRV_CSPkg servers;
  servers.head.cmd = rmpkg::CS_ROOM_CMD_GET_TZONE_LIST_REQ;
  EXPECT_EQ(hex(rooms.encode(&servers)),
            "ca"
            "00000021"
            "00000009"
            "01"
            "02"
            "01" +
                kUser +
                "0c"
                "04"
                "0000"
                "00000000"
                "00");
}

TEST_F(Wrappers, TheNextEncodeReplacesTheBuffer) {
  JVTUtil game;
  cspkg::CSPkg first, second;
  first.head.cmd = 3;  // no member, so only a head
  wire::ByteBuffer* buffer = game.encode(&first);
  const std::string before = hex(buffer);
  // A null package is refused before the buffer is touched, so the earlier frame can still be
  // read.
  EXPECT_EQ(game.encode(nullptr), nullptr);
  EXPECT_EQ(hex(buffer), before);
  EXPECT_EQ(traced(), "JVT encode msg == null\n");

  second.head.cmd = 7;
  // The same pointer comes back with other bytes in it.
  EXPECT_EQ(game.encode(&second), buffer);
  EXPECT_NE(hex(buffer), before);
}

TEST_F(Wrappers, FailuresAnswerNullAndOneLineWithoutTheKey) {
  JVTUtil game;
  cspkg::CSPkg package;
  package.head.cmd = cspkg::CS_CMD_ERROR_RESULT;
  // The command selects errorResult, but that arm was never set.
  EXPECT_EQ(game.encode(&package), nullptr);
  EXPECT_EQ(traced(), "JVT encode error == reference is null\n");
  // The platform is written into the package even when encoding fails afterwards.
  EXPECT_EQ(package.head.platform, 27u);
  // Eleven letters and the closing zero need 12 units, one more than there is room for. The arm is
  // still missing, so getting the key's error instead shows that the user is encoded before the
  // package's body.
  game.setUserInfo(1, "elevenunits");
  EXPECT_EQ(game.encode(&package), nullptr);
  EXPECT_EQ(traced(), "JVT encode error == length of string surpass customed-size\n");
  EXPECT_EQ(game.decode(nullptr), nullptr);
  EXPECT_EQ(traced(), "JVT decode buf == null\n");
  wire::ByteBuffer nothing;
  EXPECT_EQ(game.decode(&nothing), nullptr);
  EXPECT_EQ(traced(), "JVT decode error == data in buffer do not cover a complete package\n");
}

TEST_F(Wrappers, ARepliedFrameSetsTheIdentityOnlyWhenItIsWhole) {
  JVTUtil server, game;
  cspkg::CSPkg package;
  package.head.cmd = 3;
  server.setUserInfo(99, "server");
  // A copy, because the server's own buffer is reused by its next encode.
  wire::ByteBuffer body = *server.encode(&package);
  const std::string frame = hex(&body);
  // Moves to the end, so that the extra number is appended and does not overwrite the frame.
  body.setPosition(body.size());
  body.writeUint32(0x12345678);  // what follows the frame is for somebody else

  game.setUserInfo(10001, "abc");
  const std::string own = hex(game.encode(&package));
  // The 20 bytes are 12 up to the user, 4 of account number and 4 of key length; the letters of
  // the key are cut off.
  wire::ByteBuffer half(body.bytes().first(20));  // ends within the key, behind the account number
  half.setPosition(1);
  // The frame's length stands at offset 1. As 0 it no longer names more bytes than the 20 at hand.
  half.writeUint32(0);
  half.setPosition(0);
  EXPECT_EQ(game.decode(&half), nullptr);
  // Account 99 could be read from the half frame, yet the wrapper still sends 10001.
  EXPECT_EQ(hex(game.encode(&package)), own);

  body.setPosition(0);
  const auto reply = game.decode(&body);
  ASSERT_TRUE(reply);
  EXPECT_EQ(reply->head.cmd, 3);
  // Decoding stopped exactly behind the frame.
  EXPECT_EQ(body.readUint32(), 0x12345678u);
  // The game now makes the server's frame byte for byte, so it has taken over both account and
  // key.
  EXPECT_EQ(hex(game.encode(&package)), frame);
}

/// The same frame with another session key.
wire::ByteBuffer withKey(const wire::ByteBuffer& frame, std::string_view key) {
  constexpr std::size_t kKey = 16;  // behind the head and the account number
  // Reading moves the position, so it is done on a copy.
  wire::ByteBuffer old = frame, result;
  old.setPosition(kKey);
  const std::uint32_t oldSize = old.readUint32();
  const auto bytes = frame.bytes();
  // Takes the old key length along as a placeholder, which is overwritten below.
  std::vector<std::uint8_t> made(bytes.begin(), bytes.begin() + kKey + 4);
  made.insert(made.end(), key.begin(), key.end());
  made.push_back(0);
  // Skips the old key with its closing zero and appends the package unchanged.
  made.insert(made.end(), bytes.begin() + kKey + 4 + oldSize, bytes.end());
  result = wire::ByteBuffer(made);
  result.setPosition(1);
  // Only the whole frame's length changes; the package's, at offset 5, still holds. From abc to
  // tenletters the key's length goes from 4 to 11, and the frame grows by 7.
  result.writeUint32(static_cast<std::uint32_t>(made.size()));
  result.setPosition(kKey);
  result.writeUint32(static_cast<std::uint32_t>(key.size() + 1));
  result.setPosition(0);
  return result;
}

template <class Wrapper, class Package>
void refusesKeysWithoutRoom(Wrapper& wrapper, Package package) {
  wrapper.setUserInfo(10001, "abc");
  const wire::ByteBuffer frame = *wrapper.encode(&package);
  wire::ByteBuffer fits = withKey(frame, "tenletters"), tooLong = withKey(frame, "elevenunits");
  // The long key has to come first: once `fits` is decoded, the wrapper no longer makes the
  // original frame.
  EXPECT_EQ(wrapper.decode(&tooLong), nullptr);
  EXPECT_EQ(hex(wrapper.encode(&package)), hex(&frame)) << "later requests go on as before";
  EXPECT_TRUE(wrapper.decode(&fits));
  // Ten letters and the zero just fit, and the accepted key goes into the next request.
  EXPECT_EQ(hex(wrapper.encode(&package)), hex(&fits));
}

TEST_F(Wrappers, AKeyWithoutRoomInARequestIsRefused) {
  JVTUtil game;
  TcpJVTUtil party;
  ChatJVTUtil chat;
  cspkg::CSPkg ask;
  ask.head.cmd = 3;
  refusesKeysWithoutRoom(game, ask);
  rtppkg::CSTcpPkg beat;
  beat.head.cmd = rtppkg::CS_TCP_CMD_HEARBEAT;
  beat.body.heartBeat.emplace();
  refusesKeysWithoutRoom(party, beat);
  chatsvrpkg::CSChatSvrPkg login;
  login.head.cmd = chatsvrpkg::CS_CHATSVR_CMD_LOGIN;
  login.body.login.emplace().uin.setValue(0, 10001);
  refusesKeysWithoutRoom(chat, login);
  rmpkg::RMSRV_CSPkg servers;
  servers.head.cmd = rmpkg::CS_ROOM_CMD_GET_TZONE_LIST_REQ;
  // The shared wrapper keeps the accepted key after this test, so whoever uses it next must set an
  // identity first.
  refusesKeysWithoutRoom(RmSrvTcpJVTUtil::instance(), servers);
}

TEST_F(Wrappers, PlatformsHaveNumbers) {
  JVTUtil game;
  for (const auto& [word, id] : std::initializer_list<std::pair<const char*, unsigned>>{
           {"phone", 27}, {"plexa", 1}, {"kxvip", 5}, {"vendrix", 25}, {"wap", 2}, {"", 2}}) {
    game.setPlatform(word);
    // The word is printed on failure, since the rows share this one line.
    EXPECT_EQ(game.getPlatform(), id) << word;
  }
}

}  // namespace
}  // namespace velora
