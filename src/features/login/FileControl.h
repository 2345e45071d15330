#pragma once

// The accounts that this device remembers, the latest first.
//
// The list is a plain file of the player's, which several running games share: each change is made to what it
// holds then. A password never goes into it: it lies enciphered in protected storage, one for each account.

#include <string>
#include <vector>

#include "runtime/files/ObjectStore.h"
#include "runtime/files/Secrets.h"

namespace velora {

class FileControl {
 public:
  FileControl();

  const std::vector<std::string>& getUserList() const { return userList_; }
  /// Empty when none is remembered.
  std::string getPwd(const std::string& account);
  /// Remembers the account as the latest one. An empty password forgets the one it had.
  void saveUserInfo(const std::string& account, const std::string& password);
  void deleteUserInfo(const std::string& account);
  /// Forgets all accounts and their passwords on this device. This run still lists the accounts.
  void clear();

 private:
  std::vector<std::string> load();
  void save();

  rt::ObjectStore store_;
  rt::Secrets secrets_;
  std::vector<std::string> userList_;
  Scope scope_;
};

}  // namespace velora
