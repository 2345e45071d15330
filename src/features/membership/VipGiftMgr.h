#pragma once

// Claims the gifts of the platform's membership tiers. Whoever shows them hears UI_UPDATE_VIP_GIFT_STATUS,
// and UI_ACT_KXVIP_UPDATE for the activity's.

#include <cstdint>

#include "shell/Act.h"

namespace cspkg {
struct CSVIPGiftGetVipGiftRsp;
}

namespace velora {

class VipGiftMgr {
 public:
  /// One of CS_VIP_TYPE_.
  void sendGiftReq(std::uint32_t type, std::uint32_t giftId = 0);
  /// Whether the gift of a type has been claimed; a daily one, today.
  static bool hasGot(std::uint32_t type);

  /// The gift for those who became members during the activity. It lies under the message button then.
  void claimActivity();
  static Obstacle mayClaimActivity();

  const Busy& claiming() const { return claiming_; }

 private:
  void onGetGift(const cspkg::CSVIPGiftGetVipGiftRsp& gift);

  Busy claiming_;
  Scope scope_;
};

}  // namespace velora
