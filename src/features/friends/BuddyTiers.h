#pragma once

// What the list of friends leaves out: the tiers that they have on other platforms, and the party rooms that
// they hold. Both are asked for when the list has come anew and when somebody looks at it, and are kept in
// its entries. The player's own tiers come with them.
//
// One tier, Sylex, is known only to the page that holds the game in browsers. It is asked for those who work
// for the player.

#include "app/GameServer.h"
#include "features/membership/gifts.schema.h"
#include "features/party/own-party.schema.h"

namespace velora {

class BuddyTiers {
 public:
  static constexpr std::size_t kAtOnce = 50;  // players in one request

  BuddyTiers();

  void sendGetVipInfo();
  void sendGetFriendPartyInfo();

  struct SylexTier {
    std::uint32_t uin = 0;
    int vip = 0, level = 0;
  };
  static void sendGetSylexVipInfo();
  /// The page's answer.
  static void onLoadSylexVip(const std::vector<SylexTier>& tiers);

 private:
  static void take(const cspkg::CSVIPGiftQueryVipInfoRsp& tiers);

  int tiersUnderWay_ = 0, partiesUnderWay_ = 0;  // requests
  Scope scope_;
};

}  // namespace velora
