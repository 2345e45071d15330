#include <charconv>

#include "features/login/kit/LoginMessages.h"

namespace velora::login {

using Json = nlohmann::json;

namespace {

enum SubCmd { PasswordLogin = 1, PictureCode = 2, NewPicture = 3, NameToNumber = 4, ExchangeLogin = 5 };

constexpr int kMiscBits = 2 | 8;  // entries wanted in this form; a renewed A1 is understood
constexpr int kPictureSignatureVersion = 2;

std::string decimal(std::uint64_t number) {
  return std::to_string(number);
}

Request sealed(const Json& json) {
  Request request{{}, newKey(1, 127)};
  Bytes body(request.key.begin(), request.key.end());
  const std::string text = json.dump(-1, ' ', true, Json::error_handler_t::replace);  // ASCII only
  append(body, encipher(rt::bytesOf(text), request.key));
  request.body = base64(body);
  return request;
}

Request step(SubCmd command, const IpSignature& ip, std::uint32_t uin, Json entries) {
  return sealed({{"Uin", decimal(uin)},
                 {"SubCmd", decimal(command)},
                 {"IpSig", ip.signature},
                 {"TLV", std::move(entries)}});
}

Json appEntry(const LoginSettings& settings, std::uint32_t appId) {
  return {{"0x100",
           {{"DBBufVer", "1"},
            {"SSOVer", "1"},
            {"AppID", decimal(appId)},
            {"SubAppID", "1"},
            {"AppClientVer", decimal(dottedNumber(settings.clientVersion))},
            {"GetSig", decimal(settings.bitmap)}}}};
}

/// The picture that is wanted, should one be needed: a PNG with four digits, in the reply itself.
Json pictureEntry() {
  return {{"0x107", {{"PicType", "1"}, {"CapType", "1"}, {"PicSize", "20"}, {"PicRetType", "1"}}}};
}

Json wantedEntry(const LoginSettings& settings) {
  Json apps = Json::array();
  for (const std::uint32_t app : settings.appIds) apps.push_back(decimal(app));
  return {{"0x116",
           {{"Ver", "5"},
            {"MiscBitmap", decimal(kMiscBits)},
            {"GetSig", decimal(settings.bitmap)},
            {"AppidList", std::move(apps)}}}};
}

Json list(std::initializer_list<Json> entries, const std::string& ksid = {}) {
  Json all = Json::array();
  for (const Json& entry : entries) all.push_back(entry);
  if (!ksid.empty()) all.push_back({{"0x108", {{"Ksid", ksid}}}});
  return all;
}

}  // namespace

std::uint32_t dottedNumber(std::string_view text) {
  std::uint32_t number = 0;
  for (int part = 0; part < 4; ++part) {
    const std::size_t dot = text.find('.');
    const auto value = decimalNumber(text.substr(0, dot), 255);
    if (!value || (dot == text.npos) != (part == 3)) return 0;
    number = number << 8 | *value;
    text.remove_prefix(dot == text.npos ? text.size() : dot + 1);
  }
  return number;
}

std::optional<std::uint32_t> decimalNumber(std::string_view text, std::uint32_t largest) {
  std::uint32_t number = 0;
  const char* const end = text.data() + text.size();
  const auto [stopped, error] = std::from_chars(text.data(), end, number);
  if (error != std::errc{} || stopped != end || number > largest) return {};
  return number;
}

Request ipSignatureRequest(const LoginSettings& settings) {
  return sealed({{"Uin", "0"}, {"Appid", decimal(settings.appId)}});
}

Request nameRequest(const LoginSettings& settings, const IpSignature& ip, const std::string& name) {
  return step(NameToNumber, ip, 0,
              list({{{"0x112", {{"Name", name}}}}, appEntry(settings, settings.appId), pictureEntry()}));
}

Request passwordRequest(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                        const PasswordSignature& password, const std::string& ksid) {
  return step(PasswordLogin, ip, uin,
              list({{{"0x106", {{"A1", base64(password.a1)}}}},
                    wantedEntry(settings),
                    appEntry(settings, settings.appId),
                    pictureEntry()},
                   ksid));
}

Request exchangeRequest(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                        const Bytes& a2, const std::string& ksid) {
  return step(
      ExchangeLogin, ip, uin,
      list({{{"0x10a", {{"A2", base64(a2)}}}}, wantedEntry(settings), appEntry(settings, settings.gotoAppId)},
           ksid));
}

Request pictureCodeRequest(const IpSignature& ip, std::uint32_t uin, const PictureSession& picture,
                           const std::string& code) {
  return step(PictureCode, ip, uin,
              list({{{"0x2",
                      {{"PicSigVer", decimal(kPictureSignatureVersion)},
                       {"Code", code},
                       {"EncryptKey", picture.signature}}}},
                    {{"0x104", {{"SigSession", picture.session}}}}}));
}

Request newPictureRequest(const IpSignature& ip, std::uint32_t uin, const PictureSession& picture) {
  return step(NewPicture, ip, uin, list({{{"0x104", {{"SigSession", picture.session}}}}}));
}

PasswordSignature signPassword(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                               std::string_view password, bool remember, const RandomByte& random) {
  const Key digest = md5(rt::bytesOf(password));
  PasswordSignature made;
  Bytes block;
  append(block, std::uint16_t{1});  // the version of this block
  for (int i = 0; i < 4; ++i) block.push_back(random(0, 255));
  append(block, std::uint32_t{1});
  append(block, settings.appId);
  append(block, dottedNumber(settings.clientVersion));
  append(block, std::uint64_t{uin});
  append(block, ip.time);
  append(block, ip.clientIp);
  append(block, static_cast<std::uint8_t>(remember));
  append(block, digest);
  made.key = newKey(0, 255, random);
  append(block, made.key);
  append(block, std::uint16_t{0});

  Bytes owner(digest.begin(), digest.end());
  append(owner, std::uint64_t{uin});
  made.a1 = encipher(block, md5(owner), random);
  return made;
}

}  // namespace velora::login
