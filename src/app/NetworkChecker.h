#pragma once

// Watches the network. When it changes to one that costs the player, and a request is still unanswered, it
// asks whether to send that again or to leave.

#include "base/Scope.h"
#include "core/EventCenter.h"

namespace velora {

class NetworkChecker : public IActionListener {
 public:
  NetworkChecker();

  /// Whether a good connection is up: a wireless or a wired one. Servers inside the game need none.
  bool hasWifi() const { return hasWifi_; }

  void onAction(const IEvent& event) override;

 private:
  bool look() const;
  bool hasWifi_ = false;
  Scope scope_;
};

}  // namespace velora
