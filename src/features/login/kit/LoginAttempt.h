#pragma once

// One attempt to sign in: asks the service step after step until there is an outcome.
//
//   IP signature -> [number of a name ->] password, exchange, picture code or new picture -> outcome
//
// Each step has 15 seconds. When a host doesn't answer, or answers with what can't be read, the attempt goes
// on at the next host: with a new IP signature, then with the step that was lost.

#include <map>
#include <memory>

#include "features/login/kit/LoginLog.h"
#include "features/login/kit/LoginMemory.h"
#include "features/login/kit/LoginMessages.h"

namespace velora::login {

/// What all attempts of a kit share.
struct Shared {
  LoginSettings settings;
  LoginMemory memory;
  LoginLog log;
  std::map<std::uint32_t, Tickets> tickets;    // of this run, by account number
  std::map<std::string, std::uint32_t> names;  // the account numbers of names

  /// The number of an account as it is typed; 0 for a name whose number isn't known yet.
  std::uint32_t numberOf(std::string_view account) const;
};

enum class Step { Name, Password, Exchange, PictureCode, NewPicture };

/// What was filled in, and what the service has asked since. It is kept while the player reads a picture.
struct Form {
  std::string account;  // as typed
  std::uint32_t uin = 0;
  std::string password;
  bool useRemembered = false;  // the remembered signature instead of the password
  bool remember = false;
  PasswordSignature signature;  // as sent last
  PictureSession picture;
  Step askedAt = Step::Password;  // the step that a picture's code lets through
  std::string code;               // as typed
};

class LoginAttempt : public std::enable_shared_from_this<LoginAttempt> {
 public:
  static constexpr std::int64_t kStepTime = 15'000;     // ms
  static constexpr std::uint32_t kLeastNumber = 10000;  // of an account that can play

  using Done = std::function<void(LoginOutcome outcome, Form form)>;

  LoginAttempt(Shared& shared, Form form, Step first);

  /// Calls `done` once, unless stop() comes first; perhaps before it returns.
  void begin(Done done);
  void stop();

 private:
  void askHost();
  void nextHost();
  void sendStep();
  void sendPassword();
  void post(const char* path, Request request, void (LoginAttempt::*then)(const Reply&));

  void onIpSignature(const Reply& reply);
  void onStep(const Reply& reply);
  void onName(const Reply& reply);
  void onTickets(const Reply& reply, Step step);
  void onPicture(const Reply& reply);

  void fail(int code, std::string message);
  void end(LoginOutcome outcome);

  Shared& shared_;
  Form form_;
  Step step_;
  std::vector<std::string> hosts_;  // still to be tried; the first one is being asked
  IpSignature ip_;
  Done done_;
  Scope waiting_;  // for the reply to the present step, or its time to be over
};

}  // namespace velora::login
