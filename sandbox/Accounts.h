#pragma once

// Who is signed in, for all servers of the sandbox. The login service gives out session keys, the other
// servers compare them. Every thread may use it.

#include <cstdint>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

namespace velora::sandbox {

class Accounts {
 public:
  /// 10 letters and digits that nobody can guess.
  static std::string newKey();
  /// A new session key. The account's earlier one is worth nothing from then on.
  std::string signIn(std::uint32_t account);
  bool signedIn(std::uint32_t account, std::string_view sessionKey) const;

 private:
  mutable std::mutex mutex_;
  std::map<std::uint32_t, std::string> keys_;
};

}  // namespace velora::sandbox
