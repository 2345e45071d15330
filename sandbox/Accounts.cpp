/*
 * Gives an account a fresh random key at each sign-in and later compares a presented key with the
 * stored one, both under the mutex. A new sign-in replaces the earlier key, which then stops
 * matching.
 */
#include "sandbox/Accounts.h"

#include <sodium.h>

namespace velora::sandbox {

std::string Accounts::newKey() {
  constexpr std::string_view kCharacters = "ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnpqrstuvwxyz23456789";
  std::string key(10, '\0');
  for (char& c : key) c = kCharacters[randombytes_uniform(kCharacters.size())];
  return key;
}

std::string Accounts::signIn(std::uint32_t account) {
  const std::lock_guard lock(mutex_);
  return keys_[account] = newKey();
}

bool Accounts::signedIn(std::uint32_t account, std::string_view sessionKey) const {
  const std::lock_guard lock(mutex_);
  const auto found = keys_.find(account);
  return found != keys_.end() && found->second == sessionKey;
}

}  // namespace velora::sandbox
