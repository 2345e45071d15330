#pragma once

// The login service in small: answers on a port of this machine from its construction to its destruction.
//
// Every account number from 10000 signs in, and every name, which gets a number of its own. All have the
// same password. No service can read a sign-in whose password it doesn't know; to let players in with
// any password, the game is told LoginSettings::everybodysPassword.

#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "sandbox/Accounts.h"

namespace velora::sandbox {

/// Accounts, as numbers or names, with which tests try out what can go wrong (LoginService::trySpecialAccounts()).
enum class LoginCase { WrongPassword, Locked, Unknown, Picture, Silent, Rubbish, Cut };

struct SpecialAccount {
  std::uint32_t number;
  std::string_view name;
  LoginCase what;
};
inline constexpr SpecialAccount kSpecialAccounts[] = {
    {90001, "wrong", LoginCase::WrongPassword},  // refused: the password is wrong
    {90002, "locked", LoginCase::Locked},        // refused: the account is locked
    {90003, "nobody", LoginCase::Unknown},       // refused: there is no such account
    {90004, "picture", LoginCase::Picture},      // asks for the code in a picture first, for a name twice
    {90005, "silent", LoginCase::Silent},        // never answers, and lets go after a minute
    {90006, "rubbish", LoginCase::Rubbish},      // answers with what nobody can read
    {90007, "cut", LoginCase::Cut},              // breaks off in the middle of the answer
};

class LoginService {
 public:
  static constexpr std::string_view kPassword = "velora";

  /// What the service says when it refuses.
  enum Refusal { WrongPassword = 10, Locked, Unknown, WrongCode, Expired };

  explicit LoginService(Accounts& accounts, std::string password = std::string(kPassword));
  ~LoginService();
  LoginService(const LoginService&) = delete;
  LoginService& operator=(const LoginService&) = delete;

  int port() const;
  const std::string& password() const;
  /// For LoginSettings::hosts.
  std::string address() const;

  // --- for tests ---

  /// From now on kSpecialAccounts are treated as they say, and not like everybody else.
  void trySpecialAccounts();
  enum class Manner { Answering, Silent, Rubbish, Cut };
  /// How it treats the two kinds of requests from now on.
  void behave(Manner ipSignatures, Manner signIns);
  /// How long it holds a request that it doesn't answer; a minute if nobody says otherwise.
  void letGoAfter(std::chrono::milliseconds silence);
  /// How many requests it has left without an answer.
  int unanswered() const;
  /// What the picture shows that was sent last.
  std::string pictureCode() const;
  /// Makes all tickets worthless that were given out so far.
  void forgetTickets();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace velora::sandbox
