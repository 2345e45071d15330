#pragma once

// Signs a player in with the login service.
//
//   ZrLogin kit({.hosts = {"https://login.example"}});
//   auto done = [this](const LoginOutcome& outcome) {
//     switch (outcome.end) {
//       case LoginOutcome::End::SignedIn: enter(outcome.user.userUin, outcome.sessionKey); break;
//       case LoginOutcome::End::Failed: say(outcome.message); break;
//       case LoginOutcome::End::NeedsPicture: show(outcome.picture); break;
//     }
//   };
//   if (kit.isNeedLoginWithPasswd(account)) kit.loginWithPasswd(scope_, account, password, remember, done);
//   else kit.loginByExchangeSig(scope_, account, done);
//
// An account is typed as its number or as a name (an alias or a mail address). A text of decimal digits up to
// 3000000000 is a number. The service may ask for the code in a picture first: that ends the attempt, and
// checkPictureAndLogin() or refreshPictureData() begins the next one.
//
// Every attempt ends in exactly one outcome, within 15 seconds for each step and host. The outcome comes on
// the frame thread: a refusal that needs no server before the call returns, any other in a later frame. None
// comes when the attempt's scope or subscription ends first, when the kit goes, or when another attempt for
// the same account takes its place. The kit may be destroyed while an outcome is being told.
//
// Tickets last for the run, so that an account signs in once with its password and later by exchange. On the
// device remain, enciphered: the password signatures of the last five accounts that wanted it, the session id
// that the service gave this device, and the host that answered last.

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Scope.h"
#include "features/login/kit/LoginRecords.h"

namespace velora {

struct LoginSettings {
  /// Addresses of the login service, such as "https://login.example"; http only on this machine. The one that
  /// answered last is tried first, then the others in this order.
  std::vector<std::string> hosts;
  std::string clientVersion = "0.0.0.1";
  std::uint32_t appId = 1;                                             // the game's own
  std::uint32_t gotoAppId = 376512084;                                 // the app that an exchange signs in to
  std::vector<std::uint32_t> appIds = {7359068, 47120958, 214796853};  // those whose tickets are wanted too
  std::uint32_t bitmap = ZrLoginSigInfo::BitA2 | ZrLoginSigInfo::BitST | ZrLoginSigInfo::BitD3_2 |
                         ZrLoginSigInfo::BitSKEY;  // the signatures that are wanted
  /// For a service on this machine whose accounts all have this one password: counts as typed, whatever the
  /// player types. Empty for all others.
  std::string everybodysPassword = {};
};

/// Codes of failures that the kit finds itself. All others are the service's own.
struct ZrLoginReplayCode {
  static constexpr int ZRLOGIN_NETWORK_ERROR = -100001;   // no host answered
  static constexpr int ZRLOGIN_PWD_SIG_ERROR = -100002;   // no password signature is remembered
  static constexpr int ZRLOGIN_ERROR_LOCAL = -100003;     // a reply that leads nowhere
  static constexpr int ZRLOGIN_ERROR_USERNAME = -100004;  // no account can be written like that
  static constexpr int ZRLOGIN_STATE_ERROR = -100006;     // something else has to come first
};

struct LoginOutcome {
  enum class End { SignedIn, Failed, NeedsPicture } end = End::Failed;

  // SignedIn: the account number, at least 10000, is user.userUin.
  std::string sessionKey;  // for the game server; never empty
  ZrLoginSigInfo signatures;
  ZrLoginUserInfo user;

  // Failed
  int code = 0;
  std::string message;  // for the player; the service's may be empty

  // NeedsPicture
  rt::Bytes picture;  // a PNG file that shows the code
};

class ZrLogin {
 public:
  using Done = std::function<void(const LoginOutcome&)>;

  explicit ZrLogin(LoginSettings settings);
  ~ZrLogin();
  ZrLogin(const ZrLogin&) = delete;
  ZrLogin& operator=(const ZrLogin&) = delete;

  // --- signing in ---

  /// Whether this run holds no ticket of the account yet, so that an exchange is not possible.
  bool isNeedLoginWithPasswd(std::string_view account) const;
  /// `remember` keeps a password signature on this device, for loginWithPasswdSig(); without it, one that was
  /// kept is forgotten. Only the first 16 characters of a password count.
  Subscription loginWithPasswd(Scope& scope, const std::string& account, const std::string& password,
                               bool remember, Done done);
  /// With the remembered password signature instead of the password.
  Subscription loginWithPasswdSig(Scope& scope, const std::string& account, Done done);
  /// With the ticket of an earlier sign-in of this run.
  Subscription loginByExchangeSig(Scope& scope, const std::string& account, Done done);

  // --- after NeedsPicture ---

  Subscription checkPictureAndLogin(Scope& scope, const std::string& account, const std::string& code,
                                    Done done);
  /// Asks for another picture; it comes as NeedsPicture again.
  Subscription refreshPictureData(Scope& scope, const std::string& account, Done done);

  // --- after SignedIn ---

  /// The signatures of the account that this run holds, of the kinds in the mask. With exactly BitST: the
  /// ticket of the given app.
  std::vector<ZrLoginSig> getSigInfo(std::string_view account, std::uint32_t appId, std::uint32_t mask) const;
  /// Forgets the account's tickets and signatures of this run.
  void clearUserLoginData(std::string_view account);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace velora
