#pragma once

// What the layers below ask of the friends (IGameBuddy). The list itself is in BuddyInfoCtrl, and other
// features reach it by IFriendList.h.

#include "app/InterfaceMgr.h"

namespace velora {

class GameBuddy : public IGameBuddy {
 public:
  void sendGetAllInfo() override;
};

}  // namespace velora
