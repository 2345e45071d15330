#pragma once

// What the list of friends leaves out: the tiers that they have on other platforms, and the party rooms that
// they hold. Both are asked for when somebody looks at the friends, and are kept in their entries. The
// player's own tiers come with them.

#include "app/GameServer.h"
#include "features/membership/gifts.schema.h"
#include "features/party/own-party.schema.h"

namespace velora {

class BuddyTiers {
 public:
  static constexpr std::size_t kAtOnce = 50;  // players in one request

  void sendGetVipInfo();
  void sendGetFriendPartyInfo();

 private:
  static void take(const cspkg::CSVIPGiftQueryVipInfoRsp& tiers);

  int underWay_ = 0;  // requests for tiers
  Scope scope_;
};

}  // namespace velora
