/*
 * Plays the login server for the sandbox over HTTP: one path hands out signatures, the other takes
 * the steps of a sign-in. Each body is opened with a key it carries itself, and a normal reply is
 * enciphered with the same key. A step needs a signature from the first path; a name is turned
 * into a number, a password or an older ticket leads to welcome, and a picture code may come
 * between. Signatures, waiting pictures, tickets and the manner of answering are shared by the
 * request threads and the caller under one mutex.
 */
#include "sandbox/login/LoginService.h"

#include <sodium.h>

#include <algorithm>
#include <condition_variable>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <span>

#include "features/login/kit/LoginCipher.h"
#include "sandbox/WebServer.h"
#include "sandbox/login/CodePicture.h"

namespace velora::sandbox {

using Json = nlohmann::json;
using login::Bytes;
using login::Key;

namespace {

// An opened request. Its key also enciphers the reply, and the text helpers give an empty string
// for a member that is missing or not a string.
struct Call {
  Key key{};
  Json json;

  std::string text(const char* member) const {
    const auto found = json.find(member);
    return found != json.end() && found->is_string() ? found->get<std::string>() : "";
  }
  Json value(const char* tag, const char* name) const {
    for (const Json& entry : json.value("TLV", Json::array())) {
      if (entry.contains(tag) && entry[tag].contains(name)) return entry[tag][name];
    }
    return {};
  }
  std::string text(const char* tag, const char* name) const {
    const Json found = value(tag, name);
    return found.is_string() ? found.get<std::string>() : "";
  }
  std::uint32_t uin() const {
    return static_cast<std::uint32_t>(std::strtoul(text("Uin").c_str(), nullptr, 10));
  }
};

// The body is base64 of 16 key bytes and then the cipher text. Parsing is told not to throw;
// broken JSON then fails the object check and gives an empty result like the other failures.
std::optional<Call> opened(const std::string& body) {
  const auto bytes = login::fromBase64(body);
  if (!bytes || bytes->size() < 16) return {};
  Call call{login::keyOf(*bytes), {}};
  const auto text = login::decipher(rt::ByteView(*bytes).subspan(16), call.key);
  if (!text) return {};
  call.json = Json::parse(text->begin(), text->end(), nullptr, false);
  if (!call.json.is_object()) return {};
  return call;
}

/// An entry whose value only the owner of the key can read.
Json sealed(const char* tag, const char* name, rt::ByteView value, const Key& key) {
  return {{tag, {{name, login::base64(login::encipher(value, key))}}}};
}

Bytes randomBytes(std::size_t count) {
  Bytes bytes(count);
  randombytes_buf(bytes.data(), count);
  return bytes;
}

Json refused(LoginService::Refusal why) {
  const char* text = "";
  switch (why) {
    case LoginService::WrongPassword:
      text = "您输入的密码不正确，请重试";
      break;
    case LoginService::Locked:
      text = "该账号已被冻结";
      break;
    case LoginService::Unknown:
      text = "该账号不存在";
      break;
    case LoginService::WrongCode:
      text = "验证码错误";
      break;
    case LoginService::Expired:
      text = "登录已过期，请重新输入密码";
      break;
  }
  return {{"ReplyCode", static_cast<int>(why)},
          {"TLV", Json::array({{{"0xa", {{"Error", login::base64(rt::bytesOf(text))}}}}})}};
}

}  // namespace

struct LoginService::Inside {
  struct Picture {
    Call asked;  // the step that goes on once the code is right
    std::string code;
  };
  struct Ticket {
    std::uint32_t account;
    Key key;
  };

  Accounts& accounts;
  const std::string everybodysPassword;
  WebServer web;

  mutable std::mutex mutex;  // guards what follows
  std::condition_variable ending;
  bool ended = false;
  Manner ipSignatures = Manner::Answering, signIns = Manner::Answering;
  std::set<std::string> ipSigs;
  std::map<std::string, Picture> pictures;
  std::map<std::string, Ticket> tickets;  // by the ticket's bytes
  std::string lastCode;
  int unanswered = 0;
  std::span<const SpecialAccount> specialAccounts;
  std::chrono::milliseconds silence = std::chrono::minutes(1);

  Inside(Accounts& all, std::string password) : accounts(all), everybodysPassword(std::move(password)) {}

  void answer(const httplib::Request& request, httplib::Response& response, bool signIn);

  std::uint32_t numberOfName(const std::string& name) const;
  std::optional<LoginCase> specialCase(std::uint32_t account) const;

  Json ipSignature();
  /// The reply to a step of a sign-in. `codeSeen` once the picture's code was right.
  Json step(const Call& call, bool codeSeen = false);
  Json name(const Call& call);
  Json password(const Call& call);
  Json exchange(const Call& call);
  Json pictureCode(const Call& call);
  Json newPicture(const std::string& session);
  Json welcome(const Call& call, std::uint32_t account, const Key& key, const Bytes* oldTicket);
};

void LoginService::Inside::answer(const httplib::Request& request, httplib::Response& response, bool signIn) {
  const auto call = opened(request.body);
  if (!call) {
    response.status = 400;
    return;
  }
  std::unique_lock lock(mutex);
  // A copy, so that one account's special case bends just this answer. Unknown, Picture,
  // WrongPassword and Locked take effect later, in step and password.
  Manner manner = signIn ? signIns : ipSignatures;
  if (signIn) {
    const auto special = specialCase(call->uin());
    if (special == LoginCase::Silent) manner = Manner::Silent;
    if (special == LoginCase::Rubbish) manner = Manner::Rubbish;
    if (special == LoginCase::Cut) manner = Manner::Cut;
  }
  switch (manner) {
    case Manner::Answering: {
      const std::string text = (signIn ? step(*call) : ipSignature()).dump();
      response.set_content(login::base64(login::encipher(rt::bytesOf(text), call->key)), "text/plain");
      break;
    }
    case Manner::Silent:
      // Counted before the wait, which gives the mutex up, so unanswered can report the request
      // while it still hangs.
      ++unanswered;
      // Each holds a thread, and others want to sign in, too.
      ending.wait_for(lock, silence, [this] { return ended; });
      response.status = 503;
      break;
    case Manner::Rubbish:
      response.set_content("<html>502 Bad Gateway</html>", "text/html");
      break;
    case Manner::Cut:
      // Promises 1000 bytes and sends 9: the next call comes with at = 9 and returns false, which
      // ends the reply early.
      response.set_content_provider(1000, "text/plain",
                                    [](std::size_t at, std::size_t, httplib::DataSink& sink) {
                                      return at == 0 && sink.write("beginning", 9);
                                    });
      break;
  }
}

// A name that is not special gets its number from 4 bytes of its MD5, so the same name gives the
// same number without a table. The range is 100000 to 900099999, above the least number that step
// takes.
std::uint32_t LoginService::Inside::numberOfName(const std::string& name) const {
  const auto special = std::ranges::find(specialAccounts, name, &SpecialAccount::name);
  if (special != specialAccounts.end()) return special->number;
  const Key digest = login::md5(rt::bytesOf(name));
  return 100'000 + static_cast<std::uint32_t>(login::numberAt(digest, 0, 4) % 900'000'000);
}

std::optional<LoginCase> LoginService::Inside::specialCase(std::uint32_t account) const {
  const auto special = std::ranges::find(specialAccounts, account, &SpecialAccount::number);
  return special != specialAccounts.end() ? std::optional(special->what) : std::nullopt;
}

Json LoginService::Inside::ipSignature() {
  const std::string signature = login::base64(randomBytes(24));
  // A signature is kept after use: it can serve several steps, and the call stored for a picture
  // is checked against it a second time.
  ipSigs.insert(signature);
  return {{"IpSig", signature}, {"Time", std::to_string(std::time(nullptr))}, {"Ip", "127.0.0.1"}};
}

// 2 is a picture's code, 3 a new picture, 5 an exchange of tickets and 4 a name; anything else
// counts as a password.
Json LoginService::Inside::step(const Call& call, bool codeSeen) {
  if (!ipSigs.contains(call.text("IpSig"))) return refused(Expired);
  const std::string command = call.text("SubCmd");
  if (command == "2") return pictureCode(call);
  if (command == "3") return newPicture(call.text("0x104", "SigSession"));
  if (command == "5") return exchange(call);

  const bool byName = command == "4";
  const std::uint32_t account = byName ? numberOfName(call.text("0x112", "Name")) : call.uin();
  const auto special = specialCase(account);
  if (special == LoginCase::Unknown || account < 10000) return refused(Unknown);
  if (special == LoginCase::Picture && !codeSeen) {
    const std::string session = login::base64(randomBytes(12));
    // The call is stored first, because newPicture refuses a session it does not find. codeSeen
    // keeps the resumed step from asking for a picture again.
    pictures[session].asked = call;
    return newPicture(session);
  }
  return byName ? name(call) : password(call);
}

Json LoginService::Inside::name(const Call& call) {
  return {{"ReplyCode", "0"},
          {"TLV",
           Json::array({{{"0x113", {{"Uin", std::to_string(numberOfName(call.text("0x112", "Name")))}}}}})}};
}

Json LoginService::Inside::password(const Call& call) {
  const std::uint32_t account = call.uin();
  const auto special = specialCase(account);
  if (special == LoginCase::WrongPassword) return refused(WrongPassword);
  if (special == LoginCase::Locked) return refused(Locked);

  // Only who knows the password can read the block with the key for the tickets.
  const Key digest = login::md5(rt::bytesOf(everybodysPassword));
  // The block's key is the MD5 of the password's MD5 followed by the account as 8 bytes, so it
  // depends on both.
  Bytes owner(digest.begin(), digest.end());
  login::append(owner, std::uint64_t{account});
  const auto frame = login::fromBase64(call.text("0x106", "A1"));
  const auto block = frame ? login::decipher(*frame, login::md5(owner)) : std::nullopt;
  // The size is checked first because the reads after it rely on it. Of the 69 bytes the account
  // takes 18 to 25 and the password's MD5 35 to 50; the key for the tickets starts at 51.
  if (!block || block->size() != 69 || login::numberAt(*block, 18, 8) != account ||
      !std::equal(digest.begin(), digest.end(), block->begin() + 35)) {
    return refused(WrongPassword);
  }
  return welcome(call, account, login::keyOf(rt::ByteView(*block).subspan(51)), nullptr);
}

// Swaps a ticket for new ones without the password. Text that is not base64 becomes empty bytes
// and is refused like an unknown ticket, and the ticket must belong to the Uin sent. The old
// ticket stays in the map.
Json LoginService::Inside::exchange(const Call& call) {
  const Bytes a2 = login::fromBase64(call.text("0x10a", "A2")).value_or(Bytes{});
  const auto ticket = tickets.find(rt::textOf(a2));
  if (ticket == tickets.end() || ticket->second.account != call.uin()) return refused(Expired);
  return welcome(call, ticket->second.account, ticket->second.key, &a2);
}

Json LoginService::Inside::pictureCode(const Call& call) {
  const auto picture = pictures.find(call.text("0x104", "SigSession"));
  if (picture == pictures.end()) return refused(Expired);
  // Taken out before the code is compared, so a session has one try: after a wrong code the next
  // attempt gets Expired.
  const Picture seen = std::move(picture->second);
  pictures.erase(picture);
  if (call.text("0x2", "Code") != seen.code || call.text("0x2", "EncryptKey") != "for " + seen.code)
    return refused(WrongCode);
  return step(seen.asked, true);
}

Json LoginService::Inside::newPicture(const std::string& session) {
  const auto picture = pictures.find(session);
  if (picture == pictures.end()) return refused(Expired);
  // 1000 plus 0 to 8999 gives 1000 to 9999, four digits without a leading zero. A second picture
  // for a session replaces its code.
  lastCode = std::to_string(1000 + randombytes_uniform(9000));
  picture->second.code = lastCode;
  return {
      {"ReplyCode", 2},
      {"TLV",
       Json::array(
           {{{"0x104", {{"SigSession", session}}}},
            {{"0x105", {{"PicData", login::base64(codePicture(lastCode))}, {"Sig", "for " + lastCode}}}}})}};
}

// Builds the reply for both ways in. The key that seals the entries comes from the client's block
// after a password, and is the old ticket's key after an exchange; oldTicket is null after a
// password.
Json LoginService::Inside::welcome(const Call& call, std::uint32_t account, const Key& key,
                                   const Bytes* oldTicket) {
  Json entries = Json::array();
  Bytes a2 = randomBytes(64);
  const Key ticketKey = login::newKey();
  entries.push_back(sealed("0x10a", "A2", a2, key));
  entries.push_back(sealed("0x10d", "GTKey_TGT", ticketKey, key));
  entries.push_back(sealed("0x114", "ST", randomBytes(48), key));
  entries.push_back(sealed("0x10e", "GTKey_ST", login::newKey(), key));
  entries.push_back(sealed("0x120", "SKey", rt::bytesOf(accounts.signIn(account)), key));
  const Key holder = login::md5(oldTicket ? *oldTicket : a2);
  // One record for each app asked for: its number, a new key, the length 32 and 32 random bytes.
  // It is enciphered with the MD5 of the old ticket, or of the new one after a password, and then
  // sealed. Without a list the value is null and the loop does nothing.
  for (const Json& app : call.value("0x116", "AppidList")) {
    Bytes record;
    login::append(record, static_cast<std::uint32_t>(std::stoul(app.get<std::string>())));
    login::append(record, login::newKey());
    login::append(record, std::uint16_t{32});
    login::append(record, randomBytes(32));
    entries.push_back(sealed("0x11e", "D3-2", login::encipher(record, holder), key));
  }
  entries.push_back({{"0x108", {{"Ksid", login::base64(randomBytes(12))}}}});
  entries.push_back({{"0x11a",
                      {{"Face", "1"},
                       {"Age", "20"},
                       {"Gender", "1"},
                       {"Nick", login::base64(rt::bytesOf("玩家" + std::to_string(account)))}}}});
  // Stored under the raw bytes with the key sealed above, so that exchange can find both.
  tickets[rt::textOf(a2)] = {account, ticketKey};
  return {{"ReplyCode", 0}, {"TLV", std::move(entries)}};
}

// Both paths are registered before the server starts. The handlers hold a plain pointer to Inside,
// which lives on the heap and so stays in place.
LoginService::LoginService(Accounts& accounts, std::string password)
    : inside_(std::make_unique<Inside>(accounts, std::move(password))) {
  for (const bool signIn : {false, true}) {
    inside_->web.server.Post(
        signIn ? "/cgi-bin/zlogin_http" : "/cgi-bin/zlogin_ip_sig",
        [inside = inside_.get(), signIn](const httplib::Request& request, httplib::Response& response) {
          inside->answer(request, response, signIn);
        });
  }
  inside_->web.start();
}

// ended is set under the mutex so that no waiter misses it between its check and its sleep. Silent
// requests are woken before the server stops, or they would wait out their silence first.
LoginService::~LoginService() {
  {
    const std::lock_guard lock(inside_->mutex);
    inside_->ended = true;
  }
  inside_->ending.notify_all();
  inside_->web.stop();
}

const std::string& LoginService::password() const {
  return inside_->everybodysPassword;
}

int LoginService::port() const {
  return inside_->web.port();
}

std::string LoginService::address() const {
  return inside_->web.address();
}

void LoginService::trySpecialAccounts() {
  const std::lock_guard lock(inside_->mutex);
  inside_->specialAccounts = kSpecialAccounts;
}

void LoginService::behave(Manner ipSignatures, Manner signIns) {
  const std::lock_guard lock(inside_->mutex);
  inside_->ipSignatures = ipSignatures;
  inside_->signIns = signIns;
}

void LoginService::letGoAfter(std::chrono::milliseconds silence) {
  const std::lock_guard lock(inside_->mutex);
  inside_->silence = silence;
}

int LoginService::unanswered() const {
  const std::lock_guard lock(inside_->mutex);
  return inside_->unanswered;
}

std::string LoginService::pictureCode() const {
  const std::lock_guard lock(inside_->mutex);
  return inside_->lastCode;
}

// Signatures and waiting pictures stay. An exchange with an older ticket is then refused as
// Expired, and the client needs the password again.
void LoginService::forgetTickets() {
  const std::lock_guard lock(inside_->mutex);
  inside_->tickets.clear();
}

}  // namespace velora::sandbox
