#include "features/login/kit/LoginMemory.h"

#include <algorithm>

#include "runtime/files/Value.h"

namespace velora::login {

namespace {
constexpr std::string_view kName = "login kit";  // with a blank, as no account has one
}

LoginMemory::LoginMemory(rt::Files& files) : secrets_(files) {
  load();
}

std::optional<PasswordSignature> LoginMemory::password(std::uint32_t uin) const {
  for (const Account& account : accounts_) {
    if (account.uin == uin) return account.password;
  }
  return {};
}

void LoginMemory::setLastHost(const std::string& host) {
  if (host == lastHost_) return;
  load();
  lastHost_ = host;
  save();
}

void LoginMemory::signedIn(std::uint32_t uin, const std::optional<PasswordSignature>& password,
                           const std::string& ksid) {
  load();  // another running game may have remembered somebody since
  const auto held =
      std::find_if(accounts_.begin(), accounts_.end(), [uin](const Account& a) { return a.uin == uin; });
  if (!password) {
    if (held != accounts_.end()) accounts_.erase(held);
  } else if (held != accounts_.end()) {
    held->password = *password;
  } else {
    if (accounts_.size() >= kMostAccounts) accounts_.erase(accounts_.begin());
    accounts_.push_back({uin, *password});
  }
  ksid_ = ksid;
  save();
}

void LoginMemory::load() {
  const auto secret = secrets_.get(kName);
  const auto value = secret ? rt::decode(rt::bytesOf(*secret)) : std::nullopt;
  if (!value) return;
  accounts_.clear();
  for (const rt::Value& account : value->field("accounts").list()) {
    if (accounts_.size() == kMostAccounts) break;
    accounts_.push_back({static_cast<std::uint32_t>(account.field("uin").integer()),
                         {account.field("a1").bytes(), keyOf(account.field("key").bytes())}});
  }
  ksid_ = value->field("ksid").text();
  lastHost_ = value->field("lastHost").text();
}

void LoginMemory::save() {
  rt::List accounts;
  for (const Account& account : accounts_) {
    accounts.push_back(
        rt::Object{"",
                   {{"uin", account.uin},
                    {"a1", account.password.a1},
                    {"key", Bytes(account.password.key.begin(), account.password.key.end())}}});
  }
  const rt::Value value = rt::Object{
      "LoginMemory", {{"accounts", std::move(accounts)}, {"ksid", ksid_}, {"lastHost", lastHost_}}};
  secrets_.set(kName, rt::textOf(rt::encode(value)));
}

}  // namespace velora::login
