#pragma once

// Which gifts wait for the player. Whoever changes something here fires UI_UPDATE_VIP_GIFT_STATUS:
//
//   rt::the<MemberGifts>().canGetSalary

#include <cstdint>

#include "runtime/Runtime.h"

namespace cspkg {
struct CSClubRsp;
}

namespace velora {

struct MemberGifts {
  bool canGetSalary = false;     // the free gold of today
  std::uint32_t salaryType = 0;  // its day, from 1
  bool canGetMoveIcrease = false, canGetFirstChargeGift = false;
  bool hasActivity = true;  // a package of the player's channel
  // Fetched already: of the membership, today or as its first gift, and others.
  bool bHaveGetKXVipGift = false, bHaveGetKXVipGiftNew = false, bHaveGetZPlusNewGift = false,
       bHaveGetTicketGift = false;
  std::uint32_t loginDays = 0, lottoTime = 0;  // days in a row; draws of today's lottery

  void onOwned(const cspkg::CSClubRsp& club);
};

}  // namespace velora
