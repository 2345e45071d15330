/*
 * Every tick adds to two counters, the server's silence and the time that a question has waited,
 * and decides from both whether to ask again or to say that the connection is lost. A new answer
 * sets both back to zero. A sign-out and a lost connection share one box, which is shown once and
 * leads to a restart.
 */
#include "start/ServerWatch.h"

#include "app/EventDef.h"
#include "app/GameServer.h"
#include "app/stamina.schema.h"
#include "core/NetClient.h"
#include "runtime/Runtime.h"
#include "shell/Hostess.h"
#include "shell/MsgBoxUI.h"

namespace velora {

namespace {
constexpr std::int64_t kSecond = 1000, kAgain = 8 * kSecond, kTried = 3 * kAgain, kLost = 58 * kSecond;
}

ServerWatch::ServerWatch() {
  EventCenter::instance().addActionListener(this, EventDef::CLIENT_SECOND_TIMER);
  NetClient::instance().signedOut.listen(
      scope_, [this] { tell("您的登录已失效，可能是账号已在别处登录，请重新登录。"); });
}

void ServerWatch::onAction(const IEvent&) {
  const NetClient& net = NetClient::instance();
  const std::int64_t now = rt::Runtime::current().clock().now();
  // A tick counts for a second at most. After an hour's sleep the gap is 3,600,000 ms, but 1000
  // are added, so sleep alone can't pass for silence.
  const std::int64_t passed = std::min(now - std::exchange(checked_, now), kSecond);
  if (std::exchange(heard_, net.heard()) != net.heard()) silent_ = waited_ = 0;
  silent_ += passed;
  if (!net.waits()) return;
  const std::int64_t before = std::exchange(waited_, waited_ + passed);
  if (silent_ >= kLost && waited_ >= kTried) return tell("与服务器的连接已断开，请重新登录。");
  // True on the tick that crosses a multiple of 8 s: from 7500 to 8500 ms the quotient goes from 0
  // to 1, from 8500 to 9500 it stays 1.
  if (waited_ / kAgain != before / kAgain) askForSign();
}

/// What it says doesn't matter: it may have crossed something that the player does.
void ServerWatch::askForSign() {
  ask(scope_, &cspkg::CSPkgBody::synchronizeSP, &cspkg::CSSynchronizeSPUnion::synchronizeSPReq, {},
      [](const cspkg::CSSynchronizeSPPkg*) {});
}

/// In a box of its own, which does not wait behind others.
void ServerWatch::tell(const char* text) {
  if (std::exchange(told_, true)) return;
  const auto box = make<MsgBoxUI>();
  say(*box->hostess, text);
  box->button_ok->setClickHandler([] { rt::Runtime::current().startAgain(); });
  box->show();
}

}  // namespace velora
