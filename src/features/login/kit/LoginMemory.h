#pragma once

// What the login kit remembers from one run to the next, enciphered under a key of this device: the password
// signatures of the last few accounts that wanted it, the session id that the service gave, and the host that
// answered last. A memory that can't be read counts as empty.

#include <optional>
#include <string>
#include <vector>

#include "features/login/kit/LoginMessages.h"
#include "runtime/files/Secrets.h"

namespace velora::login {

class LoginMemory {
 public:
  static constexpr std::size_t kMostAccounts = 5;  // one more takes the place of the one that came first

  explicit LoginMemory(rt::Files& files);

  std::optional<PasswordSignature> password(std::uint32_t uin) const;
  const std::string& ksid() const { return ksid_; }
  const std::string& lastHost() const { return lastHost_; }

  void setLastHost(const std::string& host);
  /// After a sign-in with the password: keeps the signature, or forgets the account's when there is none.
  void signedIn(std::uint32_t uin, const std::optional<PasswordSignature>& password, const std::string& ksid);

 private:
  struct Account {
    std::uint32_t uin;
    PasswordSignature password;
  };
  void load();
  void save();

  rt::Secrets secrets_;
  std::vector<Account> accounts_;  // in the order in which they came
  std::string ksid_;
  std::string lastHost_;
};

}  // namespace velora::login
