/*
 * Remembers the accounts used on this device, latest first, with names in one stored list and
 * passwords apart in secrets_. Changes reload the list from the store, alter it and write it back
 * whole.
 */
#include "features/login/FileControl.h"

#include <algorithm>

#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

constexpr const char* kFile = "userInfo";

}  // namespace

FileControl::FileControl()
    : store_(rt::Runtime::current().files()), secrets_(rt::Runtime::current().files()) {
  userList_ = load();
  MobileLoaderManager::clearOneCache("fileList");  // the list of all art is asked for anew in each run
}

std::vector<std::string> FileControl::load() {
  std::vector<std::string> accounts;
  const rt::Stored stored = store_.load(kFile);
  for (const rt::Value& account : stored.value.list()) accounts.push_back(account.text());
  std::erase(accounts, "");
  return accounts;
}

std::string FileControl::getPwd(const std::string& account) {
  return secrets_.get(account).value_or("");
}

void FileControl::saveUserInfo(const std::string& account, const std::string& password) {
  if (account.empty()) return;
  userList_ = load();
  std::erase(userList_, account);
  // Erasing before inserting moves a known account to the front without doubling it: saving c into
  // a, b, c gives c, a, b.
  userList_.insert(userList_.begin(), account);
  save();
  // An empty password also removes one stored earlier for this account.
  if (password.empty()) {
    secrets_.remove(account);
  } else {
    secrets_.set(account, password);
  }
}

void FileControl::deleteUserInfo(const std::string& account) {
  secrets_.remove(account);
  userList_ = load();
  if (std::erase(userList_, account) > 0) save();
}

void FileControl::clear() {
  // Goes through the stored list and the one in memory, so a secret is removed if its account
  // stands in either.
  for (const auto& accounts : {load(), userList_}) {
    for (const std::string& account : accounts) secrets_.remove(account);
  }
  store_.remove(kFile);
}

void FileControl::save() {
  store_.save(scope_, kFile, rt::List(userList_.begin(), userList_.end()));
}

}  // namespace velora
