#include "features/login/kit/ZrLogin.h"

#include <algorithm>

#include "features/login/kit/LoginAttempt.h"
#include "runtime/Runtime.h"

namespace velora {

using login::Form;
using login::Step;

namespace {

bool wellFormed(std::string_view account) {
  return !account.empty() && std::all_of(account.begin(), account.end(), [](char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '.' ||
           c == '-' || c == '_' || c == '@';
  });
}

}  // namespace

struct ZrLogin::Inside {
  login::Shared shared;
  std::map<std::string, Subscription> attempts;  // under way, by account as typed
  std::map<std::string, Form> pictures;          // sign-ins that wait for a picture's code

  ~Inside() {
    for (auto& [account, attempt] : attempts) attempt.end();
  }

  Subscription begin(Scope& scope, const char* operation, Form form, Step first, Done done);
  Subscription goOn(Scope& scope, const char* operation, const std::string& account, const std::string& code,
                    Step first, Done done);
  static Subscription refuse(int code, const char* message, const Done& done) {
    done({.end = LoginOutcome::End::Failed, .code = code, .message = message});
    return {};
  }
};

/// Starts an attempt, which lives as long as its subscription.
Subscription ZrLogin::Inside::begin(Scope& scope, const char* operation, Form form, Step first, Done done) {
  const std::string account = form.account;
  if (!wellFormed(account)) {
    shared.log.line('[', operation, "]userAccount illegal");
    return refuse(ZrLoginReplayCode::ZRLOGIN_ERROR_USERNAME, "用户名错误", done);
  }
  shared.log.line('[', operation, ']', operation, " begin:userAccount=", account);
  attempts[account].end();
  pictures.erase(account);

  const auto attempt = std::make_shared<login::LoginAttempt>(shared, std::move(form), first);
  Subscription alive = scope.hold(Subscription::open([attempt] { attempt->stop(); }));
  attempts[account] = alive;
  attempt->begin([this, alive, done = std::move(done)](LoginOutcome outcome, Form left) mutable {
    attempts.erase(left.account);
    if (outcome.end == LoginOutcome::End::NeedsPicture) pictures[left.account] = std::move(left);
    alive.end();
    done(outcome);  // may destroy the kit
  });
  return alive;
}

Subscription ZrLogin::Inside::goOn(Scope& scope, const char* operation, const std::string& account,
                                   const std::string& code, Step first, Done done) {
  const auto waiting = pictures.find(account);
  if (waiting == pictures.end())
    return refuse(ZrLoginReplayCode::ZRLOGIN_STATE_ERROR, "流程错误，需重新登录", done);
  Form form = waiting->second;
  form.code = code;
  return begin(scope, operation, std::move(form), first, std::move(done));
}

ZrLogin::ZrLogin(LoginSettings settings) {
  rt::Runtime& runtime = rt::Runtime::current();
  const std::string head = '[' + settings.clientVersion + ']';
  inside_.reset(new Inside{{.settings = std::move(settings),
                            .memory = login::LoginMemory(runtime.files()),
                            .log = login::LoginLog(runtime.files(), runtime.clock(), head)}});
}

ZrLogin::~ZrLogin() = default;

bool ZrLogin::isNeedLoginWithPasswd(std::string_view account) const {
  return !inside_->shared.tickets.contains(inside_->shared.numberOf(account));
}

Subscription ZrLogin::loginWithPasswd(Scope& scope, const std::string& account, const std::string& password,
                                      bool remember, Done done) {
  const std::uint32_t uin = inside_->shared.numberOf(account);
  return inside_->begin(scope, "loginWithPasswd",
                        {.account = account, .uin = uin, .password = password, .remember = remember},
                        uin ? Step::Password : Step::Name, std::move(done));
}

Subscription ZrLogin::loginWithPasswdSig(Scope& scope, const std::string& account, Done done) {
  const std::uint32_t uin = inside_->shared.numberOf(account);
  return inside_->begin(scope, "loginWithPasswdSig",
                        {.account = account, .uin = uin, .useRemembered = true, .remember = true},
                        uin ? Step::Password : Step::Name, std::move(done));
}

Subscription ZrLogin::loginByExchangeSig(Scope& scope, const std::string& account, Done done) {
  return inside_->begin(scope, "loginByExchangeSig",
                        {.account = account, .uin = inside_->shared.numberOf(account)}, Step::Exchange,
                        std::move(done));
}

Subscription ZrLogin::checkPictureAndLogin(Scope& scope, const std::string& account, const std::string& code,
                                           Done done) {
  return inside_->goOn(scope, "checkPictureAndLogin", account, code, Step::PictureCode, std::move(done));
}

Subscription ZrLogin::refreshPictureData(Scope& scope, const std::string& account, Done done) {
  return inside_->goOn(scope, "refreshPictureData", account, {}, Step::NewPicture, std::move(done));
}

std::vector<ZrLoginSig> ZrLogin::getSigInfo(std::string_view account, std::uint32_t appId,
                                            std::uint32_t mask) const {
  const login::Shared& shared = inside_->shared;
  const auto held = shared.tickets.find(shared.numberOf(account));
  if (held == shared.tickets.end()) return {};
  const ZrLoginSigInfo& signatures = held->second.signatures;
  if (mask != ZrLoginSigInfo::BitST || appId == shared.settings.appId) return signatures.getSig(mask);
  for (const ZrLoginSubSigInfo& ticket : signatures.subAppList) {
    if (ticket.appId == appId) return {{7, "ST", ticket.st, ticket.key}};
  }
  return {};
}

void ZrLogin::clearUserLoginData(std::string_view account) {
  inside_->shared.tickets.erase(inside_->shared.numberOf(account));
}

}  // namespace velora
