#include "start/ServerWatch.h"

#include "app/EventDef.h"
#include "app/GameServer.h"
#include "app/stamina.schema.h"
#include "core/NetClient.h"
#include "runtime/Runtime.h"
#include "shell/MsgBoxUI.h"

namespace velora {

namespace {
constexpr std::int64_t kSecond = 1000, kQuiet = 32 * kSecond, kAgain = 8 * kSecond, kLost = 58 * kSecond;
}

ServerWatch::ServerWatch() {
  EventCenter::instance().addActionListener(this, EventDef::CLIENT_SECOND_TIMER);
  NetClient::instance().signedOut.listen(
      scope_, [this] { tell("您的登录已失效，可能是账号已在别处登录，请重新登录。"); });
}

void ServerWatch::onAction(const IEvent&) {
  const int heard = NetClient::instance().heard();
  const std::int64_t now = rt::Runtime::current().clock().now();
  const std::int64_t passed = std::min(now - std::exchange(checked_, now), kSecond);
  if (std::exchange(heard_, heard) != heard) silent_ = 0;
  const std::int64_t before = silent_;
  silent_ += passed;
  if (silent_ >= kLost) return tell("与服务器的连接已断开，请重新登录。");
  const auto asked = [](std::int64_t silent) { return silent < kQuiet ? 0 : 1 + (silent - kQuiet) / kAgain; };
  if (asked(silent_) != asked(before)) askForSign();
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
  box->text_content->setText(text);
  box->button_ok->setClickHandler([] { rt::Runtime::current().startAgain(); });
  box->show();
}

}  // namespace velora
