/*
 * Keeps hasWifi_ in step with the network and fires MOBILE_WIFI_CLOSE with the new state at each
 * change. Separately, SEND_AGAIN from NetClient opens a box that either repeats the request or
 * quits the game.
 */
#include "app/NetworkChecker.h"

#include <algorithm>

#include "app/EventDef.h"
#include "app/InterfaceMgr.h"
#include "app/Servers.h"
#include "core/NetClient.h"

namespace velora {

NetworkChecker::NetworkChecker() : hasWifi_(look()) {
  rt::Runtime::current().network().changed.listen(scope_, [this] {
    hasWifi_ = look();
    fire(EventDef::MOBILE_WIFI_CLOSE, hasWifi_);
  });
  EventCenter::instance().addActionListener(this, NetClient::SEND_AGAIN);
}

bool NetworkChecker::look() const {
  const auto& interfaces = rt::Runtime::current().network().interfaces();
  return Servers::current().builtIn ||
         std::any_of(interfaces.begin(), interfaces.end(),
                     [](const rt::NetworkInterface& each) { return each.active && each.name != "lo"; });
}

void NetworkChecker::onAction(const IEvent& event) {
  const auto* last = event.context(NetClient::SEND_AGAIN);
  if (!last) return;
  // The request is copied into the answer's function, since the player may choose long after the
  // event has gone.
  InterfaceMgr::g_boxes->showUIYesNo(
      scope_, "wifi已经断开，是否重新链接?", [last = *last] { NetClient::instance().sendAgain(last); },
      [] { rt::Runtime::current().quit(); });
}

}  // namespace velora
