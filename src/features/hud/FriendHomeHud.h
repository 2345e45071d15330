#pragma once

// What lies over a friend's club: whose it is, how comfortable, and the way home. Until the club is there it
// says that the player is on the way.

#include "app/InterfaceMgr.h"
#include "features/hud/FriendHomeHudUI.h"
#include "features/hud/IHuds.h"

namespace velora {

class FriendHomeHud : public FriendHomeHudUI {
 public:
  void Init(int comfort, int level, const std::string& portrait);
  /// Tells for a moment what the visit brought.
  void setPriseTips(const VisitPrizeInfo& prize);
  void onShow() override;

 private:
  void onCompCreated() override;
  void showWay(bool isOnIt);
  Scope head_;
  Subscription sysTo_;
};

}  // namespace velora
