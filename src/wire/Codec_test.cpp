// Exact bytes and exact codes. AllRecords_test.cpp has what holds for every
// record.

#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "wire/AnyRecord.h"
#include "wire/ErrorMap.h"
#include "wire/Json.h"
#include "wire/codes.schema.h"
#include "wire/game.schema.h"

namespace velora::wire {
namespace {

// Blanks may stand anywhere, as the digits are paired only after they are gone. A last digit
// without a partner is dropped.
std::vector<std::uint8_t> bytes(const std::string& hex) {
  std::vector<std::uint8_t> bytes;
  std::string digits;
  for (char c : hex) {
    if (c != ' ') {
      digits += c;
    }
  }
  for (std::size_t i = 0; i + 1 < digits.size(); i += 2)
    bytes.push_back(std::stoi(digits.substr(i, 2), nullptr, 16));
  return bytes;
}

std::string hex(const ByteBuffer& buffer) {
  std::string text;
  for (std::uint8_t byte : buffer.bytes()) {
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

// Brings expected bytes to the form that hex gives: "00d3 1b" becomes "00d31b".
std::string joined(const std::string& hex) {
  return velora::wire::hex(ByteBuffer(bytes(hex)));
}

// The name has two words, such as "cspkg CSPkg", and is split at the first blank. An unknown name
// or JSON that does not fit throws, which fails the test that asked.
AnyRecord make(const std::string& record, const std::string& json = "{}") {
  const std::size_t blank = record.find(' ');
  const Type* type = findType(record.substr(0, blank), record.substr(blank + 1));
  if (!type) {
    throw std::runtime_error("there is no " + record);
  }
  AnyRecord made(*type);
  fromJson(*type, made.get(), nlohmann::ordered_json::parse(json));
  return made;
}

// One record as JSON and as bytes, with the version to cut at and, for a union taken by itself,
// the member to select.
struct Example {
  const char* record;
  const char* json;
  const char* hex;
  std::uint32_t at = 0;
  std::int32_t select = 0;

  // googletest finds this by the argument's type; without it a failure would show the raw bytes of
  // the struct.
  friend void PrintTo(const Example& example, std::ostream* out) { *out << example.record; }
};

class Bytes : public testing::TestWithParam<Example> {};

// Encodes the record, compares the bytes, then decodes them into a second, empty record that must
// equal the first. Both ways need the same version and select. An example may set only fields that
// travel at its version, as a value lost on the way makes the records differ.
TEST_P(Bytes, ComeAndGo) {
  const Example& example = GetParam();
  SCOPED_TRACE(example.record);
  const AnyRecord made = make(example.record, example.json);
  ByteBuffer buffer;
  ASSERT_EQ(made.encode(buffer, example.at, example.select), 0);
  EXPECT_EQ(hex(buffer), joined(example.hex));

  AnyRecord read(made.type());
  buffer.setPosition(0);
  ASSERT_EQ(read.decode(buffer, example.at, example.select), 0);
  EXPECT_EQ(buffer.available(), 0u);
  EXPECT_TRUE(read == made) << traceLine(read.type(), read.get());
}

// A text's length counts its closing zero: "abc" has 4, ten Chinese characters of three bytes have
// 31, 0x1f, and an empty text has 1. WebUserInfo is a union encoded by itself; select 3 has no
// member, so there are no bytes and no error. Command -1 becomes ffff and has no body either. In
// CSTcpPkg the head ends with the command at version 10, while at version 41 the platform 02
// follows it.
INSTANTIATE_TEST_SUITE_P(
    OfPackages, Bytes,
    testing::ValuesIn(std::vector<Example>{
        {"cspkg KXUserSimp", R"({})", "00000000 00000001 00"},
        {"cspkg KXUserSimp", R"({"Uin": 10001, "SKey": "abc"})", "00002711 00000004 616263 00"},
        {"cspkg KXUserSimp", R"({"SKey": "酒酒酒酒酒酒酒酒酒酒"})",
         "00000000 0000001f "
         "e98592e98592e98592e98592e98592e98592e98592e98592e98592e98592 00"},
        {"cspkg WebUserInfo", R"({})", "", 0, 3},
        {"cspkg CSPkg",
         R"({"head": {"version": 211, "platform": 27, "cmd": 9}, "body": {"errorResult": {"cmd": 5, "subCmd": 2, "result": 1}}})",
         "00d3 1b 0009 0005 0002 01"},
        {"cspkg CSPkg", R"({"head": {"version": 86, "cmd": 45}, "body": {"cheatRsp": {"DoNotUseMe": 1}}})",
         "0056 00 002d 01", 86},
        {"cspkg CSPkg", R"({"head": {"version": 211, "cmd": -1}})", "00d3 00 ffff"},
        {"rtppkg CSTcpPkg", R"({"head": {"version": 10, "cmd": 1}, "body": {"login": {"uin": "10001"}}})",
         "000a 0000 00000000 0001 0000000000002711", 10},
        {"rtppkg CSTcpPkg",
         R"({"head": {"version": 41, "cmd": 8, "platform": 2}, "body": {"tip": {"pos": -1, "msgId": 7}}})",
         "0029 0000 00000000 0008 02 ff 0007"},
        {"rtppkg CSErrorPkg", R"({"mainCmd": 2, "subCmd": 3, "result": 1})", "02 03 01 00000000"},
        {"chatsvrpkg CSChatSvrPkg", R"({"head": {"version": 6, "cmd": 7}, "body": {"kick": 3}})",
         "0006 0000 00000000 0007 00 03"},
        {"rmpkg ErrorResult", R"({"errorCode": 1, "errorReason": "why"})", "0001 00000004 776879 00"},
        {"rmpkg RMSRV_CSPkg",
         R"({"head": {"version": 12, "cmd": 1}, "body": {"roomList": {"cmd": 0, "value": {"roomListReq": {"StartSeqNo": 50}}}}})",
         "0c 01 0000 00000000 00 00 00000032 00000000"},
    }));

// CSUseItemPkg shows the cut: at 147 the bytes end behind the id, at 0 the count and one more byte
// follow. In CSShopPkg a count of 0 still takes its two bytes, so the sale has 0000 for buyCount,
// then 0001 and one element. A plain number can be a union's member, and a 0 that is set travels:
// useMagicWaterRsp gives 0e 00.
INSTANTIATE_TEST_SUITE_P(
    OfFeatures, Bytes,
    testing::ValuesIn(std::vector<Example>{
        {"cspkg CSUseItemPkg", R"({"type": 1, "value": {"UseItemReq": {"id": 10501, "count": 1}}})",
         "01 00002905 01 00"},
        {"cspkg CSUseItemPkg", R"({"type": 1, "value": {"UseItemReq": {"id": 10501}}})", "01 00002905", 147},
        {"cspkg CSShopPkg",
         R"({"shopCmdID": 3, "content": {"dealMaterialReq": {"buyCount": 1, "buyGoodsInfo": [{"ID": 10501, "buyMethod": 1, "number": 2}]}}})",
         "03 0001 00002905 01 02 0000 0000"},
        {"cspkg CSShopPkg",
         R"({"shopCmdID": 3, "content": {"dealMaterialReq": {"sellCount": 1, "sellGoodsInfo": [{"ID": 10501, "newNumber": 3}]}}})",
         "03 0000 0001 00002905 00 0003"},
        {"cspkg CSCharacterPkg",
         R"({"CharacterCmdID": 6, "content": {"changeAvatarReq": {"avatarId": 225}}})", "06 000000e1"},
        {"cspkg CSCharacterPkg",
         R"({"CharacterCmdID": 9, "content": {"buyAvatarReq": {"buyType": 2, "avatarId": 225}}})",
         "09 02 000000e1"},
        {"cspkg CSCharacterPkg",
         R"({"CharacterCmdID": 10, "content": {"buyAvatarRsp": {"avatar": {"avatarId": 225, "endUseTime": 1700000000}}}})",
         "0a 00 000000e1 6553f100"},
        {"cspkg CSGuestScorePkg", R"({"type": 1, "value": {"CollectScoreReq": {"scenarioId": 1}}})",
         "01 0001 0000 0000"},
        {"cspkg CSFrdGardenPkg",
         R"({"type": 3, "value": {"doPlantAreaReq": {"type": 1, "id": 13000, "position": 3}}})",
         "03 01 000032c8 0003 0000"},
        {"cspkg CSFrdGardenPkg", R"({"type": 12, "value": {"errorRsp": 16}})", "0c 10"},
        {"cspkg CSFrdGardenPkg", R"({"type": 14, "value": {"useMagicWaterRsp": 0}})", "0e 00"},
        {"cspkg CSTmpActGetInviteCardRsp", R"({"type": 2, "id": 300, "num": 1})", "02 00 0000012c 01"},
        {"cspkg CSCandyData", R"({"candyTime": 1, "candyCount": 44})", "00000001 2c"},
        {"rtppkg CSPlayerDrinkReq", R"({"uin": "123456", "type": 3})", "00000000 0001e240 03"},
        {"rtppkg CSPlayerDanceInviteeConfirmReq",
         R"({"fromUin": "123456", "result": 1, "fromDanceStatus": {"curLocation": {"xpos": 3, "ypos": 4}}, "toDanceStatus": {"curLocation": {"xpos": 5, "ypos": 6}}})",
         "00000000 0001e240 01 03 04 05 06"},
        {"rtppkg CSResponseEventPkg",
         R"({"type": 2, "value": {"charmChangedEvent": {"ulUinMale": "123456", "ulUinFemale": "65536"}}})",
         "02 000000000001e240 0000000000010000"},
        {"rtppkg CSChatPublicReq", R"({"content": "hi", "color": 3})", "00000003 6869 00 03"},
        {"rtppkg CSDicePkg",
         R"({"diceCmdID": 1, "content": {"challengeReq": {"beChallengedUin": 100000, "wineType": 3}}})",
         "01 000186a0 0003"},
        {"rtppkg CSDicePkg",
         R"({"diceCmdID": 7, "content": {"resetReq": {"count": 5, "diceNum": [1, 0, 0, 1, 0]}}})",
         "07 05 01 00 00 01 00"},
        {"rtppkg CSVampireTurntableBetReq", R"({"betNumber": 5, "betMoney": 200000})", "00000005 00030d40"},
        {"cspkg CSClubPkg", R"({"type": 1, "value": {"clubReq": {"loginSource": 2200}}})",
         "01 00 0000000100 0000000100 0000000100 0000000100 00000000 00 00000898"},
        {"cspkg CSMessagePkg", R"({"cmd": 22, "content": {"getFrdMsgReq": 5}})", "16 00000005"},
        {"cspkg CSMessagePkg", R"({"cmd": 24, "content": {"delFrdMsgReq": {"type": 2, "index": 3}}})",
         "18 02 03 00"},
        {"cspkg CSMessagePkg", R"({"cmd": 34, "content": {"readTimeReq": 1}})", "22 00000001"},
        {"cspkg CSSortReq", R"({"count": 2, "sort": [{"id": 7, "sort": 1}, {"id": 9}]})",
         "02 00000007 01 00000009 00"},
        {"cspkg CSResTruckSizeUp", R"({"size": 3, "needlv": 5, "needmoney": 10000})", "0003 05 00002710"},
    }));

// Decodes zeros and takes the bytes used as the record's size. Zeros make every count 0, so
// counted elements add nothing. Rows at neighbouring versions pin where a field begins: CSWine
// grows from 8 to 9 bytes at 25, CSScore by four at 110. A record that must carry a text cannot
// stand here, since a text of length 0 is refused.
TEST(Codec, EmptyRecordsHaveTheirSizeAtEachVersion) {
  struct Case {
    const char* record;
    std::uint32_t at;
    std::size_t size;
  };
  const Case cases[] = {
      {"cspkg CSWine", 24, 8},
      {"cspkg CSWine", 25, 9},
      {"cspkg CSScore", 109, 42},
      {"cspkg CSScore", 110, 46},
      {"cspkg CSTaskData", 0, 161},
      {"cspkg CSWaterInfoRsp", 0, 137},
      {"cspkg CSGargenInfo", 0, 12},
      {"cspkg CSFrdGardenInfo", 0, 8},
      {"cspkg CSGetFlowerRsp", 0, 16},
      {"cspkg CSHireSkillGetFeeRsp", 32, 9},
      {"cspkg CSHireSkillGetFeeRsp", 33, 13},
      {"cspkg CSTmpActSendTipsData", 0, 25},
      {"cspkg CSGiveGiftChargeRsp", 0, 10},
      {"cspkg CSCharacter", 48, 6},
  };
  for (const Case& c : cases) {
    AnyRecord record = make(c.record);
    // More than the largest size listed, so that the end of the input plays no part.
    ByteBuffer zeros(std::vector<std::uint8_t>(1000));
    EXPECT_EQ(record.decode(zeros, c.at), 0) << c.record;
    EXPECT_EQ(zeros.position(), c.size) << c.record << " at " << c.at;
  }
}

// JSON is checked against 32 bits, not against the field's width, so a one-byte field accepts 300.
// Encoding keeps the lowest byte: 300 is 0x12c and becomes 2c, -1 becomes ff.
TEST(Codec, NumbersKeepTheirLowBytes) {
  const AnyRecord tip = make("rtppkg CSErrorPkg", R"({"mainCmd": 300, "subCmd": -1, "value": 4294967295})");
  ByteBuffer buffer;
  ASSERT_EQ(tip.encode(buffer), 0);
  EXPECT_EQ(hex(buffer), joined("2c ff 00 ffffffff"));
}

// -1 says that the bytes end too early, -2 that the version in the head is out of range. CSPkg
// takes 00d3, 211, and refuses 00d4. A command without a member at the message's version is no
// error, so a head alone can decode to 0. The text length ffffffff is compared with the bytes left
// before memory is taken for it.
TEST(Codec, InputIsRefusedWithItsCode) {
  struct Case {
    const char* record;
    const char* hex;
    int code;
    std::uint32_t at = 0;
  };
  const Case cases[] = {
      {"cspkg CSPkg", "00", -1},
      {"cspkg CSPkg", "0000 1b 0003", -2},
      {"cspkg CSPkg", "00d4 1b 0003", -2},
      {"cspkg CSPkg", "0064 1b 0032", 0},             // the member of command 50 is younger than 100
      {"cspkg CSPkg", "00d3 1b 0009 0005 0002", -1},  // the failure record lacks its last byte
      {"rtppkg CSTcpPkg", "002a 0000 00000000 0001 02", -2},
      {"rtppkg CSTcpPkg", "0005 0000 00000000 000a", 0},
      {"chatsvrpkg CSChatSvrPkg", "0007 0000 00000000 0001 00", -2},
      {"chatsvrpkg CSChatSvrPkg", "0001 0000 00000000 0006 00", 0},
      {"chatsvrpkg CSChatSvrPkg", "0006 0000 00000000 0007 00", -1},
      {"rmpkg RMSRV_CSPkg", "", -1},
      {"rmpkg RMSRV_CSPkg", "0d 04 0000 00000000", -2},
      {"rmpkg RMSRV_CSPkg", "03 04 0000 00000000", 0},
      {"rmpkg RMSRV_CSPkg", "0c ff 0000 00000000", 0},
      {"cspkg KXUserSimp", "00000001 000000", -1},             // within a text's length
      {"cspkg KXUserSimp", "00000001 00000004 616263", -1},    // within the text
      {"cspkg KXUserSimp", "00000001 00000000 00000000", -1},  // no text lacks its closing zero
      {"cspkg KXUserSimp", "00000001 ffffffff 61", -1},
      {"cspkg KXUserSimp", "00000001 0000000d 313233343536373839303132 00", 0},  // a long one is taken whole
  };
  for (const Case& c : cases) {
    AnyRecord record = make(c.record);
    ByteBuffer buffer(bytes(c.hex));
    EXPECT_EQ(record.decode(buffer, c.at), c.code) << c.record << " " << c.hex;
    // The version is checked before a field is taken, so the message can still be read from its
    // start.
    if (c.code == -2) {
      EXPECT_EQ(buffer.position(), 0u);
    }
  }
}

// Encoding works out both lengths; decoding uses them only as lower bounds for the bytes left. Too
// large a value gives -1, while 0 passes.
TEST(Codec, FramesFillInTheirLengthsAndCheckThem) {
  // 26 bytes, hence PkgLen 1a: 12 up to the user type, 9 for the identity and 5 for the package,
  // which BodyLen counts.
  const std::string whole = "ca 0000001a 00000005 01 03 01 00002711 00000001 00 00d3 00 0003";
  cspkg::TWebPkg frame;
  frame.Head.Base.Magic = 202;
  // The bytes must get the right lengths and version, while the record keeps these.
  frame.Head.Base.PkgLen = frame.Head.Base.BodyLen = frame.Head.Base.Version = 99;  // stale
  frame.Head.Base.Cmd = cspkg::TWEB_CMD_DOWNLOAD;
  frame.Head.Base.UserType = cspkg::TWEB_USER_KXSIMPLE;
  frame.Head.Base.User.KXUserSimple.emplace().Uin = 10001;
  frame.Body.head.cmd = 3;
  ByteBuffer buffer;
  ASSERT_EQ(frame.encode(buffer), 0);
  EXPECT_EQ(hex(buffer), joined(whole));
  EXPECT_EQ(frame.Head.Base.PkgLen, 99u);

  struct Case {
    const char* what;
    std::string hex;
    int code;
    std::size_t left = 0;
  };
  // Without the identity's 9 bytes PkgLen is 17, 0x11. The stop notice has user type 03, which has
  // no member, and then four bytes of reason: 12 + 4 + 5 is 21, 0x15.
  const Case cases[] = {
      {"bytes behind the frame stay", whole + "abcdef", 0, 3},
      {"one byte less than PkgLen", whole.substr(0, whole.size() - 2), -1},
      {"PkgLen is only a lower bound", "ca 00000000 00000005 01 03 01 00002711 00000001 00 00d3 00 0003", 0},
      {"BodyLen too", "ca 0000001a 00000000 01 03 01 00002711 00000001 00 00d3 00 0003", 0},
      {"BodyLen above what is left", "ca 0000001a 00000006 01 03 01 00002711 00000001 00 00d3 00 0003", -1},
      {"any magic will do", "00 0000001a 00000005 01 03 01 00002711 00000001 00 00d3 00 0003", 0},
      {"head version 2", "ca 0000001a 00000005 02 03 01 00002711 00000001 00 00d3 00 0003", -2},
      {"no identity", "ca 00000011 00000005 01 03 00 00d3 00 0003", 0},
      {"stop notice with its reason", "ca 00000015 00000005 01 01 03 00000005 00d3 00 0003", 0},
      {"stop notice without a package", "ca 00000010 00000000 01 01 00 00000005", -1},
  };
  for (const Case& c : cases) {
    cspkg::TWebPkg read;
    ByteBuffer input(bytes(c.hex));
    EXPECT_EQ(read.decode(input), c.code) << c.what;
    if (c.code == 0) {
      EXPECT_EQ(input.available(), c.left) << c.what;
    }
    // The last case fails at its missing package, but its head was read before that and must hold
    // the reason too.
    if (read.Head.Ext.StopExt) {
      EXPECT_EQ(read.Head.Ext.StopExt->Reason, cspkg::TWEB_ERR_AUTH_FAIL);
    }
  }
}

// The number given to encode picks the arm, whatever else is set, so setting the arm of 1 does not
// help member 2. The size 9, 4 for Uin and 5 for the empty SKey, shows that both failures left no
// bytes behind.
TEST(Codec, OnlyTheSelectedArmTravels) {
  cspkg::WebUserInfo user;
  ByteBuffer buffer;
  EXPECT_EQ(user.encode(2, buffer), ErrorMap::ERR_REFERENCE_IS_NULL);
  user.KXUserSimple.emplace().Uin = 1;
  EXPECT_EQ(user.encode(2, buffer), ErrorMap::ERR_REFERENCE_IS_NULL);
  EXPECT_EQ(user.encode(1, buffer), 0);
  EXPECT_EQ(buffer.size(), 9u);

  cspkg::WebUserInfo copy = user;  // arms are values, like all fields
  copy.KXUserSimple->Uin = 2;
  EXPECT_EQ(user.KXUserSimple->Uin, 1u);
  buffer.setPosition(0);
  // The copy's Uin is 2 until the bytes bring back 1, so the arm must really be overwritten.
  EXPECT_EQ(copy.decode(1, buffer), 0);
  EXPECT_TRUE(copy == user);
}

// Length 5 covers 61 ff e9 85 and the closing 00. ff starts no character and e9 85 lacks its third
// byte, so each of the three is replaced on its own. The result is still 0.
TEST(Codec, BrokenTextArrivesMended) {
  cspkg::KXUserSimp user;
  ByteBuffer buffer(bytes("00000001 00000005 61ffe985 00"));
  ASSERT_EQ(user.decode(buffer), 0);
  EXPECT_EQ(user.SKey, "a\uFFFD\uFFFD\uFFFD");
}

// 0 and codes without a text of their own share one text, so success is told by the code, not by
// the text.
TEST(Codec, ErrorsHaveTexts) {
  EXPECT_STREQ(ErrorMap::getErrorString(-8), "value of refer is bigger than that of count");
  for (int unknown : {0, 1, -11}) EXPECT_STREQ(ErrorMap::getErrorString(unknown), "no error");
}

// The write at 3 replaces the last ff and the first zero of the gap, and ends at 5. The position
// must still be 5 after the JvtUtil calls.
TEST(ByteBufferTest, WritesAnywhereAndFillsGaps) {
  ByteBuffer buffer(bytes("ffffffff"));
  buffer.setPosition(6);
  buffer.writeUint16(0x0102);
  buffer.setPosition(3);
  buffer.writeUint16(0x0304);
  EXPECT_EQ(hex(buffer), "ffffff0304000102");
  JvtUtil::directWriteSmallint(buffer, 0, -2);
  // The same bytes fffe are -2 with the sign extended and 65534 without.
  EXPECT_EQ(JvtUtil::directReadSmallint(buffer, 0), -2);
  EXPECT_EQ(JvtUtil::directReadSmalluint(buffer, 0), 0xfffe);
  EXPECT_EQ(JvtUtil::directReadTinyint(buffer, 2), -1);
  EXPECT_EQ(JvtUtil::directReadUint(buffer, 100), 0u);
  EXPECT_EQ(buffer.position(), 5u);
  buffer.clear();
  buffer.setPosition(1);  // what stood there before must not come back
  buffer.writeUint8(1);
  EXPECT_EQ(hex(buffer), "0001");
}

// 10000000000000001 is beyond 2^53, so a text made by way of a double would end in 0. The number
// before it is 2^53 - 1.
TEST(UInt64Test, TextAndOrderAreThoseOfTheWholeNumber) {
  struct Case {
    std::uint32_t high, low;
    const char* text;
  };
  for (const Case& c : std::initializer_list<Case>{{0, 0, "0"},
                                                   {0, 123, "123"},
                                                   {1, 0, "4294967296"},
                                                   {0x1FFFFF, 0xFFFFFFFF, "9007199254740991"},
                                                   {0x2386F2, 0x6FC10001, "10000000000000001"}}) {
    EXPECT_EQ(UInt64(c.high, c.low).string(), c.text);
  }
  // big has the smaller low half, so comparing low halves first would turn the order round.
  const UInt64 big(1, 0), small(0, 0xFFFFFFFF);
  EXPECT_EQ(big.compare(&small), 1);
  EXPECT_EQ(small.compare(&big), -1);
  EXPECT_EQ(big.compare(&big), 0);
  EXPECT_EQ(big.compare(nullptr), -2);
  UInt64 kept = big;
  // One byte too few: neither the position nor the old value may change, not even the high half,
  // for which the bytes would do.
  ByteBuffer seven(std::vector<std::uint8_t>(7, 1));
  EXPECT_EQ(kept.decode(seven), -1);
  EXPECT_EQ(seven.position(), 0u);
  EXPECT_EQ(kept, big);
}

// 4294967296 is 2^32, the first number too large. If make returns, ADD_FAILURE names the JSON that
// was accepted.
TEST(JsonTest, SaysWhatIsWrong) {
  struct Case {
    const char* json;
    const char* message;
  };
  for (const Case& c :
       std::initializer_list<Case>{{R"({"Uni": 1})", "KXUserSimp has no Uni"},
                                   {R"({"Uin": "1"})", "Uin must be a whole number of 32 bits"},
                                   {R"({"Uin": 4294967296})", "Uin must be a whole number of 32 bits"},
                                   {R"({"Uin": 1.5})", "Uin must be a whole number of 32 bits"},
                                   {R"({"SKey": 1})", "SKey must be a text"},
                                   {R"([])", "KXUserSimp must be an object"}}) {
    try {
      make("cspkg KXUserSimp", c.json);
      ADD_FAILURE() << c.json;
    } catch (const JsonError& error) {
      EXPECT_STREQ(error.what(), c.message);
    }
  }
}

// The secret stands in two arms, and neither may let it out. The second check is needed because a
// trace without these fields would pass the first.
TEST(JsonTest, TracesHideSecrets) {
  cspkg::TWebBase base;
  base.User.KXUserSimple = cspkg::KXUserSimp{.Uin = 1, .SKey = "secret"};
  base.User.CommonUser = cspkg::CommUser{.Token = "secret"};
  EXPECT_EQ(traceLine(base).find("secret"), std::string::npos);
  EXPECT_NE(traceLine(base).find("***"), std::string::npos);
}

}  // namespace
}  // namespace velora::wire
