/*
 * Carries one sign-in through its HTTP requests and hands the outcome to the caller together with
 * the form. askHost() gets an IP signature from the front host, sendStep() sends what step_ names,
 * and onStep() sorts the reply into a picture, an error, an account number or tickets. A lost
 * request drops the front host and begins again with the signature, while step_ and form_ keep the
 * progress. waiting_ holds the present request and its timer, so ending it cancels both. Tickets
 * and the numbers of names go into shared_ for later attempts.
 */
#include "features/login/kit/LoginAttempt.h"

#include <algorithm>

#include "base/Text.h"
#include "runtime/Runtime.h"
#include "runtime/net/WebAddress.h"

namespace velora::login {

namespace {

constexpr std::uint32_t kLargestNumber = 3'000'000'000;  // above it, digits are a name
constexpr std::size_t kPasswordLength = 16;
constexpr std::size_t kLargestReply = 1 << 20;

/// The hosts that may be asked, the one that answered last in front. Passwords travel to protected ones only.
std::vector<std::string> hostsToTry(const Shared& shared) {
  std::vector<std::string> hosts;
  // Each host is copied so that its trailing slashes can go: the paths of post() begin with one,
  // and the comparison with lastHost() needs the same spelling.
  for (std::string host : shared.settings.hosts) {
    while (host.ends_with('/')) host.pop_back();
    if (rt::isProtected(host)) {
      hosts.push_back(std::move(host));
    } else {
      shared.log.line("[begin]no safe address for the login service in the settings");
    }
  }
  // Stable, so the others keep the order of the settings: a, b, c with b as the last host becomes
  // b, a, c.
  std::stable_partition(hosts.begin(), hosts.end(),
                        [&](const std::string& host) { return host == shared.memory.lastHost(); });
  return hosts;
}

}  // namespace

std::uint32_t Shared::numberOf(std::string_view account) const {
  // Digits up to the limit never reach the names; 3000000001 is looked up like a name.
  if (const auto number = decimalNumber(account, kLargestNumber)) return *number;
  const auto known = names.find(std::string(account));
  return known == names.end() ? 0 : known->second;
}

// Keeps only a reference to shared, which must outlive the attempt.
LoginAttempt::LoginAttempt(Shared& shared, Form form, Step first)
    : shared_(shared), form_(std::move(form)), step_(first) {}

// The attempt must be owned by a shared_ptr before this, since the reply and timeout handlers call
// shared_from_this(), which throws otherwise.
void LoginAttempt::begin(Done done) {
  done_ = std::move(done);
  hosts_ = hostsToTry(shared_);
  if (hosts_.empty())
    return fail(ZrLoginReplayCode::ZRLOGIN_NETWORK_ERROR, "设置里的“loginServer”不能用，它要以https://开头");
  askHost();
}

void LoginAttempt::stop() {
  waiting_.end();
  // Without done_, a later end() calls nobody.
  done_ = nullptr;
}

// --- asking ---

void LoginAttempt::askHost() {
  if (hosts_.empty()) {
    shared_.log.line("[onConnectError]Connect error");
    return fail(ZrLoginReplayCode::ZRLOGIN_NETWORK_ERROR, "网络错误");
  }
  post("/cgi-bin/zlogin_ip_sig", ipSignatureRequest(shared_.settings), &LoginAttempt::onIpSignature);
}

// A host that failed isn't asked again in this attempt, so the attempt ends after at most as many
// losses as there are hosts.
void LoginAttempt::nextHost() {
  hosts_.erase(hosts_.begin());
  askHost();
}

void LoginAttempt::sendStep() {
  Request request;
  switch (step_) {
    case Step::Name:
      request = nameRequest(shared_.settings, ip_, form_.account);
      break;
    case Step::Password:
      return sendPassword();
    case Step::Exchange: {
      // An exchange works only with the tickets of an earlier sign-in in this run.
      const auto held = shared_.tickets.find(form_.uin);
      if (held == shared_.tickets.end())
        return fail(ZrLoginReplayCode::ZRLOGIN_STATE_ERROR, "流程错误，需重新登录");
      request = exchangeRequest(shared_.settings, ip_, form_.uin, held->second.a2, shared_.memory.ksid());
      break;
    }
    case Step::PictureCode:
      request = pictureCodeRequest(ip_, form_.uin, form_.picture, form_.code);
      break;
    case Step::NewPicture:
      request = newPictureRequest(ip_, form_.uin, form_.picture);
      break;
  }
  post("/cgi-bin/zlogin_http", std::move(request), &LoginAttempt::onStep);
}

void LoginAttempt::sendPassword() {
  if (form_.useRemembered) {
    const auto remembered = shared_.memory.password(form_.uin);
    if (!remembered) {
      shared_.log.line("[A1Login]have no pwdsig:userAccount=", form_.uin);
      return fail(ZrLoginReplayCode::ZRLOGIN_PWD_SIG_ERROR, "记住密码签名错误，需要用户输入密码登录");
    }
    // Kept in form_ because onTickets() opens the reply with this signature's key.
    form_.signature = *remembered;
  } else {
    const std::string& everybodys = shared_.settings.everybodysPassword;
    const bool sandbox = !everybodys.empty() && hosts_.front().starts_with("http://");
    const std::string_view password = sandbox ? everybodys : form_.password;
    // Signed with the present ip_, so the signature is made anew whenever a change of host has
    // brought another one.
    form_.signature =
        signPassword(shared_.settings, ip_, form_.uin, cutToUtf16(password, kPasswordLength), form_.remember);
  }
  post("/cgi-bin/zlogin_http",
       passwordRequest(shared_.settings, ip_, form_.uin, form_.signature, shared_.memory.ksid()),
       &LoginAttempt::onStep);
}

void LoginAttempt::post(const char* path, Request request, void (LoginAttempt::*then)(const Reply&)) {
  waiting_.end();
  rt::Runtime& runtime = rt::Runtime::current();
  runtime.http().send(
      waiting_,
      {.url = hosts_.front() + path,
       .headers = {{"Accept", "*/*"}, {"Accept-Language", "zh-cn"}, {"Cache-Control", "no-cache"}},
       .body = rt::bytesOf(request.body),
       .largest = kLargestReply},
      [this, key = request.key, then](const rt::HttpReply& http) {
        // The outcome may make the caller let go of the attempt; self keeps it alive until the
        // handler is through.
        const auto self = shared_from_this();
        // Stops the timer of this step before the reply is handled, as the handler may start the
        // next request in waiting_.
        waiting_.end();
        // A failed request and a body that can't be read count alike as a lost host. The key is
        // that of this very request.
        const auto reply = http.ok() ? Reply::read(http.body, key) : std::nullopt;
        if (reply) {
          (this->*then)(*reply);
        } else {
          nextHost();
        }
      });
  // Each request gets its own time: a host that gives the IP signature after 14 seconds still has
  // 15 for the step.
  runtime.timers().after(waiting_, kStepTime, [this] {
    const auto self = shared_from_this();
    nextHost();
  });
}

// --- replies ---

void LoginAttempt::onIpSignature(const Reply& reply) {
  const auto signature = reply.ipSignature();
  if (!signature) return nextHost();
  ip_ = *signature;
  sendStep();
}

void LoginAttempt::onStep(const Reply& reply) {
  // Noted before the code is looked at: even a refusal shows that this host answers.
  shared_.memory.setLastHost(hosts_.front());
  const auto code = reply.code();
  if (!code) {
    shared_.log.line("[onLoginComplete]response error");
    return fail(ZrLoginReplayCode::ZRLOGIN_ERROR_LOCAL, "没有收到返回码");
  }
  // Must come before the test for errors, which would take the 2 for a failure.
  if (*code == 2) return onPicture(reply);
  // The reply to a picture's code is that of the step which the picture interrupted. If the
  // password led to it, code 0 goes on to onTickets() as Password.
  const Step step = step_ == Step::PictureCode ? form_.askedAt : step_;
  if (*code != 0) {
    shared_.log.line("[onLoginComplete]login error:code=", *code, " uin=", form_.uin,
                     " appid=", shared_.settings.appId);
    if (step == Step::Exchange) shared_.tickets.erase(form_.uin);  // the password will be needed again
    return fail(static_cast<int>(*code), reply.error());
  }
  switch (step) {
    case Step::Name:
      return onName(reply);
    case Step::Password:
    case Step::Exchange:
      return onTickets(reply, step);
    default:
      // A new picture comes with code 2, so code 0 for NewPicture brings nothing to show.
      return fail(ZrLoginReplayCode::ZRLOGIN_ERROR_LOCAL, "没有收到验证码");
  }
}

void LoginAttempt::onName(const Reply& reply) {
  const auto uin = decimalNumber(reply.text("0x113", "Uin").value_or(""));
  if (!uin || *uin < kLeastNumber) return fail(ZrLoginReplayCode::ZRLOGIN_ERROR_LOCAL, "没有收到账号");
  shared_.log.line("[onLoginComplete]Name2Uin success:userAccount=", form_.account, " uin=", *uin,
                   " appid=", shared_.settings.appId);
  shared_.names[form_.account] = form_.uin = *uin;
  // Set before sending, so that after a lost host the attempt resumes with the password and
  // doesn't ask for the number again. The host and its IP signature stay in use.
  step_ = Step::Password;
  sendPassword();
}

void LoginAttempt::onTickets(const Reply& reply, Step step) {
  const auto held = shared_.tickets.find(form_.uin);
  // Works on a copy of the held tickets: a reply that fails below leaves the shared ones as they
  // were.
  Tickets tickets = held == shared_.tickets.end() ? Tickets{} : held->second;
  if (step == Step::Exchange) {
    // Copied because readTickets() writes into the very tickets that hold a2.
    const Bytes exchanged = tickets.a2;
    reply.readTickets(shared_.settings, tickets.key, &exchanged, tickets);
  } else {
    reply.readTickets(shared_.settings, form_.signature.key, nullptr, tickets);
  }
  tickets.user.userUin = form_.uin;
  LoginOutcome outcome{.end = LoginOutcome::End::SignedIn,
                       .sessionKey = tickets.sessionKey(),
                       .signatures = tickets.signatures,
                       .user = tickets.user};
  if (outcome.sessionKey.empty() || form_.uin < kLeastNumber) {
    shared_.log.line("[onLoginComplete]no session:uin=", form_.uin);
    return fail(ZrLoginReplayCode::ZRLOGIN_ERROR_LOCAL,
                outcome.sessionKey.empty() ? "没有收到登录密钥" : "此账号不能进入游戏");
  }
  shared_.tickets[form_.uin] = std::move(tickets);

  if (step == Step::Password) {
    const Key key = form_.signature.key;
    const auto a1 = reply.secret("0x106", "A1", key);
    const auto a1Key = reply.secret("0x10c", "GTKey_TGTGT", key);
    // The two belong together; when one is missing, the old pair stays.
    if (a1 && a1Key) form_.signature = {*a1, keyOf(*a1Key)};  // renewed: the old one is about to expire
    shared_.memory.signedIn(form_.uin, form_.remember ? std::optional(form_.signature) : std::nullopt,
                            reply.text("0x108", "Ksid").value_or(shared_.memory.ksid()));
  }
  shared_.log.line("[onLoginComplete]", step == Step::Exchange ? "A2Login" : "A1Login",
                   " success:uin=", form_.uin, " appid=", shared_.settings.appId);
  end(std::move(outcome));
}

void LoginAttempt::onPicture(const Reply& reply) {
  // A reply without a session keeps the one from the picture before.
  if (const auto session = reply.text("0x104", "SigSession")) form_.picture.session = *session;
  const auto signature = reply.text("0x105", "Sig");
  auto picture = fromBase64(reply.text("0x105", "PicData").value_or(""));
  if (!signature || !picture || picture->empty())
    return fail(ZrLoginReplayCode::ZRLOGIN_ERROR_LOCAL, "没有收到验证码");
  form_.picture.signature = *signature;
  // A wrong code or a refresh brings another picture, but askedAt must still name the step that
  // was first interrupted.
  if (step_ != Step::PictureCode && step_ != Step::NewPicture) form_.askedAt = step_;
  end({.end = LoginOutcome::End::NeedsPicture, .picture = std::move(*picture)});
}

// --- the end ---

void LoginAttempt::fail(int code, std::string message) {
  end({.end = LoginOutcome::End::Failed, .code = code, .message = std::move(message)});
}

void LoginAttempt::end(LoginOutcome outcome) {
  waiting_.end();
  // Emptying done_ first makes the outcome a single one, even if the callback calls stop(). The
  // form moves out with it, so the caller can begin a new attempt with the picture's code.
  if (const Done done = std::exchange(done_, nullptr)) done(std::move(outcome), std::move(form_));
}

}  // namespace velora::login
