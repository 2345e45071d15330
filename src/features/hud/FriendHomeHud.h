#pragma once

// What lies over a friend's club: whose it is, how comfortable, and the way home. It is empty until the club
// is there.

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
  Scope head_;
  Subscription sysTo_;
};

}  // namespace velora
