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
  const rt::Stored stored = store_.load(kFile);
  for (const rt::Value& account : stored.value.list()) userList_.push_back(account.text());
  std::erase(userList_, "");
  MobileLoaderManager::clearOneCache("fileList");  // the list of all art is asked for anew in each run
}

std::string FileControl::getPwd(const std::string& account) {
  return secrets_.get(account).value_or("");
}

void FileControl::saveUserInfo(const std::string& account, const std::string& password) {
  if (account.empty()) return;
  std::erase(userList_, account);
  userList_.insert(userList_.begin(), account);
  save();
  if (password.empty()) {
    secrets_.remove(account);
  } else {
    secrets_.set(account, password);
  }
}

void FileControl::deleteUserInfo(const std::string& account) {
  secrets_.remove(account);
  if (std::erase(userList_, account) > 0) save();
}

void FileControl::save() {
  store_.save(scope_, kFile, rt::List(userList_.begin(), userList_.end()));
}

}  // namespace velora
