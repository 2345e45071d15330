#pragma once

// What the layers below ask of the friends (IGameBuddy). The list itself is in BuddyInfoCtrl, and other
// features reach it by IFriendList.h; visits are in BuddyHome, and begin by IVisits.h.

#include "app/InterfaceMgr.h"

namespace velora {

class GameBuddy : public IGameBuddy {
 public:
  void closeFriendBar() override;
  bool isAtHome() const override;
  void returnHome() override;
};

}  // namespace velora
