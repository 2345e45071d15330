#pragma once

// The texts that go to the login service and come back.
//
// A request is JSON, enciphered under a new random key, with that key in front, as Base64. The reply is JSON
// enciphered under the same key. Its entries are found by a tag and a name, such as 0x10a "A2"; tickets and
// keys among them are enciphered once more, under a key that only the account's owner has: the one inside the
// password signature (A1) after a sign-in with the password, the one that came with the ticket (A2) after an
// exchange.

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "features/login/kit/LoginCipher.h"
#include "features/login/kit/ZrLogin.h"

namespace velora::login {

/// A password as the service takes it, and the key under which it will send the tickets.
struct PasswordSignature {
  Bytes a1;
  Key key{};
};

/// What an account holds for the rest of the run.
struct Tickets {
  Bytes a2;
  Key key{};
  ZrLoginSigInfo signatures;
  ZrLoginUserInfo user;

  std::string sessionKey() const;
};

/// What the service said about this client, to be repeated in the steps that follow.
struct IpSignature {
  std::string signature;
  std::uint32_t time = 0;      // by the service's clock
  std::uint32_t clientIp = 0;  // as the service sees it
};

// --- requests ---

struct Request {
  std::string body;
  Key key{};  // opens the reply
};

Request ipSignatureRequest(const LoginSettings& settings);
/// Asks for the number of an account name.
Request nameRequest(const LoginSettings& settings, const IpSignature& ip, const std::string& name);
/// Signs in with the password. `ksid` is what the service gave at the last sign-in, or empty.
Request passwordRequest(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                        const PasswordSignature& password, const std::string& ksid);
/// Signs in with a ticket.
Request exchangeRequest(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                        const Bytes& a2, const std::string& ksid);

struct PictureSession {
  std::string session;
  std::string signature;
};
Request pictureCodeRequest(const IpSignature& ip, std::uint32_t uin, const PictureSession& picture,
                           const std::string& code);
Request newPictureRequest(const IpSignature& ip, std::uint32_t uin, const PictureSession& picture);

/// `remember` tells the service that the signature is to last.
PasswordSignature signPassword(const LoginSettings& settings, const IpSignature& ip, std::uint32_t uin,
                               std::string_view password, bool remember,
                               const RandomByte& random = secureRandomByte);

/// Four numbers with dots between them as one, the first most significant; 0 for other text.
std::uint32_t dottedNumber(std::string_view text);
/// A text of nothing but decimal digits, when it is not above `largest`.
std::optional<std::uint32_t> decimalNumber(std::string_view text, std::uint32_t largest = UINT32_MAX);

// --- replies ---

class Reply {
 public:
  /// None when it doesn't decipher to a JSON object.
  static std::optional<Reply> read(ByteView body, const Key& key);

  std::optional<std::string> text(std::string_view member) const { return textOf(find(member)); }
  std::optional<std::int64_t> number(std::string_view member) const { return numberOf(find(member)); }

  /// Members of the entries, by their tag.
  std::optional<std::string> text(std::string_view tag, std::string_view name) const;
  std::optional<std::int64_t> number(std::string_view tag, std::string_view name) const;
  std::optional<Bytes> secret(std::string_view tag, std::string_view name, const Key& key) const;

  // What several of them make together:

  /// 0 for success, 2 when a picture's code is needed first, else why the service refuses.
  std::optional<std::int64_t> code() const { return number("ReplyCode"); }
  std::string error() const;
  std::optional<IpSignature> ipSignature() const;
  /// Puts what came for the account into `tickets`. `key` opens them. The apps' tickets are enciphered for
  /// the holder of an A2: the one in this reply, or `oldA2`, the one that was exchanged.
  void readTickets(const LoginSettings& settings, const Key& key, const Bytes* oldA2, Tickets& tickets) const;

 private:
  explicit Reply(nlohmann::json json) : json_(std::move(json)) {}
  static std::optional<std::string> textOf(const nlohmann::json* value);
  static std::optional<std::int64_t> numberOf(const nlohmann::json* value);
  const nlohmann::json* find(std::string_view member) const;
  std::vector<const nlohmann::json*> findAll(std::string_view tag, std::string_view name) const;

  nlohmann::json json_;
};

}  // namespace velora::login
