#include "features/login/kit/LoginMessages.h"

#include <gtest/gtest.h>

namespace velora::login {
namespace {

using Json = nlohmann::json;

Json opened(const Request& request) {
  const Bytes body = fromBase64(request.body).value();
  EXPECT_EQ(keyOf(body), request.key);
  for (const std::uint8_t byte : request.key) EXPECT_TRUE(byte >= 1 && byte <= 127);
  return Json::parse(decipher(ByteView(body).subspan(16), request.key).value());
}

const LoginSettings kSettings{.clientVersion = "0.0.1.2", .appIds = {7, 8}};
const IpSignature kIp{"ip+sig", 1'700'000'000, 0x01020304};

TEST(LoginMessages, RequestsHaveTheFormThatTheServiceReads) {
  const PictureSession picture{"session", "signature"};
  const std::string app =
      R"("DBBufVer":"1","SSOVer":"1","SubAppID":"1","AppClientVer":"258","GetSig":"6336")";
  const std::string wanted =
      R"({"0x116":{"Ver":"5","MiscBitmap":"10","GetSig":"6336","AppidList":["7","8"]}})";
  const std::string pictures = R"({"0x107":{"PicType":"1","CapType":"1","PicSize":"20","PicRetType":"1"}})";
  const struct {
    Request request;
    std::string command, uin, entries;
  } cases[] = {
      {nameRequest(kSettings, kIp, "a.b@c"), "4", "0",
       R"({"0x112":{"Name":"a.b@c"}},{"0x100":{"AppID":"1",)" + app + "}}," + pictures},
      {passwordRequest(kSettings, kIp, 12345, {{1, 2, 3}, {}}, ""), "1", "12345",
       R"({"0x106":{"A1":"AQID"}},)" + wanted + R"(,{"0x100":{"AppID":"1",)" + app + "}}," + pictures},
      {passwordRequest(kSettings, kIp, 12345, {{1, 2, 3}, {}}, "k"), "1", "12345",
       R"({"0x106":{"A1":"AQID"}},)" + wanted + R"(,{"0x100":{"AppID":"1",)" + app + "}}," + pictures +
           R"(,{"0x108":{"Ksid":"k"}})"},
      {exchangeRequest(kSettings, kIp, 12345, {1, 2, 3}, "k"), "5", "12345",
       R"({"0x10a":{"A2":"AQID"}},)" + wanted + R"(,{"0x100":{"AppID":"376512084",)" + app +
           R"(}},{"0x108":{"Ksid":"k"}})"},
      {pictureCodeRequest(kIp, 12345, picture, "1234"), "2", "12345",
       R"({"0x2":{"PicSigVer":"2","Code":"1234","EncryptKey":"signature"}},{"0x104":{"SigSession":"session"}})"},
      {newPictureRequest(kIp, 12345, picture), "3", "12345", R"({"0x104":{"SigSession":"session"}})"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(opened(c.request), Json::parse(R"({"Uin":")" + c.uin + R"(","SubCmd":")" + c.command +
                                             R"(","IpSig":"ip+sig","TLV":[)" + c.entries + "]}"));
  }
  EXPECT_EQ(opened(ipSignatureRequest(kSettings)), Json::parse(R"({"Uin":"0","Appid":"1"})"));
}

TEST(LoginMessages, SignsThePasswordForItsOwner) {
  const auto made = signPassword({}, kIp, 2'999'999'999, "秘密pass", true, [](auto, auto) { return 60; });
  EXPECT_EQ(base64(made.a1),
            "Av4iwK8GzZWSpKf/nsi9n0R/nEjPku15c4/"
            "R5h9dGe+5eJfOlWRsk39ce3AE4nfl43NKo+2QEWvPF+qX4NqbIZWRB2dI8v3OvyLegGhmNY4=");
  EXPECT_EQ(made.key, keyOf(Bytes(16, 60)));
}

TEST(LoginMessages, OnlyDecimalDigitsAreANumber) {
  for (const char* text : {"", "-1", "+1", "1.0", "1e4", "0x10", " 1", "1 ", "4294967296"})
    EXPECT_FALSE(decimalNumber(text)) << text;
  EXPECT_EQ(decimalNumber("4294967295"), 4294967295u);
  EXPECT_EQ(decimalNumber("3000000001", 3'000'000'000), std::nullopt);

  EXPECT_EQ(dottedNumber("0.0.0.1"), 1u);
  EXPECT_EQ(dottedNumber("127.1.2.3"), 0x7F010203u);
  for (const char* text : {"", "1.2.3", "1.2.3.4.5", "1.2.3.256", "1..2.3"})
    EXPECT_EQ(dottedNumber(text), 0u) << text;
}

// --- replies ---

const Key kKey = keyOf(rt::bytesOf("the ticket's key"));

std::string sealed(ByteView value, const Key& key = kKey) {
  return base64(encipher(value, key));
}

Reply reply(const Json& json) {
  const Bytes body = rt::bytesOf(sealed(rt::bytesOf(json.dump())));
  return Reply::read(body, kKey).value();
}

TEST(LoginMessages, TakesTicketsThatAreWantedAndWhole) {
  const Bytes a2 = rt::bytesOf("a2");
  const auto ticket = [&](std::uint32_t app, std::uint16_t said, std::string_view st) {
    Bytes record;
    append(record, app);
    append(record, Bytes(16, 5));
    append(record, said);
    append(record, rt::bytesOf(st));
    return Json{{"0x11e", {{"D3-2", sealed(encipher(record, md5(a2)))}}}};
  };
  const Reply whole = reply({{"TLV",
                              {{{"0x10a", {{"A2", sealed(a2)}}}},
                               {{"0x10d", {{"GTKey_TGT", sealed(Bytes(16, 9))}}}},
                               {{"0x120", {{"SKey", sealed(rt::bytesOf("session"))}}}},
                               {{"0x115", {{"miniA2", sealed(rt::bytesOf("mini"))}}}},
                               {{"0x121", {{"Sig64", sealed(rt::bytesOf("not wanted"))}}}},
                               ticket(7, 2, "st"),
                               ticket(8, 200, "cut"),
                               ticket(9, 0, "")}}});
  LoginSettings settings;
  settings.bitmap |= ZrLoginSigInfo::BitminiA2;
  Tickets tickets;
  whole.readTickets(settings, kKey, nullptr, tickets);
  EXPECT_EQ(tickets.a2, a2);
  EXPECT_EQ(tickets.key, keyOf(Bytes(16, 9)));
  EXPECT_EQ(tickets.sessionKey(), "session");
  std::string names;
  for (const auto& sig : tickets.signatures.getSig(~0u)) names += sig.name + ' ';
  EXPECT_EQ(names, "A2 mimiA2 SKey ");
  ASSERT_EQ(tickets.signatures.subAppList.size(), 2u);
  EXPECT_EQ(tickets.signatures.subAppList[0].appId, 7u);
  EXPECT_EQ(tickets.signatures.subAppList[0].st, rt::bytesOf("st"));
  EXPECT_EQ(tickets.signatures.subAppList[1].appId, 9u);

  // An exchange for another app leaves the ticket that was exchanged; its apps' tickets are for that holder.
  Tickets held = tickets;
  held.a2 = rt::bytesOf("old");
  whole.readTickets(settings, kKey, &a2, held);
  EXPECT_EQ(held.a2, rt::bytesOf("old"));
  EXPECT_EQ(held.signatures.subAppList.size(), 2u);
}

TEST(LoginMessages, SurvivesAnyReply) {
  for (const char* text : {"", "<html>", "AAAA", "AAAAAAAAAAAAAAAAAAAAAA=="})
    EXPECT_FALSE(Reply::read(rt::bytesOf(text), kKey)) << text;
  EXPECT_FALSE(Reply::read(rt::bytesOf(sealed(rt::bytesOf("[1]"))), kKey));
  EXPECT_FALSE(Reply::read(rt::bytesOf(sealed(rt::bytesOf("{\"a\":\"\xff\"}"))), kKey));

  for (const char* text :
       {"{}", R"({"TLV":5})", R"({"TLV":[1,null,{"0x10a":7},{"0x10a":{"A2":8}},{"0xa":{"Error":"?"}}]})",
        R"({"ReplyCode":"x","TLV":[{"0x120":{"SKey":"AAAA"}},{"0x11a":{"Nick":5,"Age":"old"}}]})"}) {
    const Reply odd = reply(Json::parse(text));
    Tickets tickets;
    odd.readTickets({}, kKey, nullptr, tickets);
    EXPECT_TRUE(tickets.a2.empty() && tickets.sessionKey().empty()) << text;
    EXPECT_EQ(odd.code(), std::nullopt);
    EXPECT_EQ(odd.error(), "");
  }
}

}  // namespace
}  // namespace velora::login
