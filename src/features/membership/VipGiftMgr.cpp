/*
 * Claims membership gifts and keeps the game's state in step with the answers. An ordinary gift is
 * booked by onGetGift and then marked in MemberGifts, which hasGot reads; the activity's gift has
 * its own state, actKXVip, and is delivered through the message window. Both kinds of claim share
 * claiming_, so the windows' buttons grey together. Each change of state ends in an event that
 * tells open windows to refresh.
 */
#include "features/membership/VipGiftMgr.h"

#include <array>

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Prizes.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/codes.schema.h"
#include "features/membership/gifts.schema.h"
#include "features/messages/IMsgGift.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "shell/legacy/GiftTip.h"
#include "shell/legacy/UIManager.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSVIPGiftUnion;

// Why the activity has nothing for somebody.
constexpr const char *kClaimed = "您已经领取过该奖励",
                     *kNoMember = "您未在活动期间开通KX会员，无法领取该奖励";

/// The player's flag for a type of gifts; none for those that nobody shows.
bool* flagOf(std::uint32_t type) {
  // The one place that ties a type to its flag, for reading and for marking. A type without a case
  // counts as not got, and marking it sets nothing.
  switch (type) {
    case cspkg::CS_VIP_TYPE_ZPLUS_FRESHMAN_GIFT:
      return &rt::the<MemberGifts>().bHaveGetZPlusNewGift;
    case cspkg::CS_VIP_TYPE_KXVIP:
      return &rt::the<MemberGifts>().bHaveGetKXVipGift;
    case cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT:
      return &rt::the<MemberGifts>().bHaveGetKXVipGiftNew;
    case cspkg::CS_VIP_TYPE_VIP_VOTECARD_GIFT:
      return &rt::the<MemberGifts>().bHaveGetTicketGift;
    default:
      return nullptr;
  }
}

// The flag is set before the event, because listeners call hasGot when they hear it. The KX window
// is hidden for its two types; the event fires for every type.
void markGot(std::uint32_t type) {
  if (bool* flag = flagOf(type)) *flag = true;
  if (type == cspkg::CS_VIP_TYPE_KXVIP || type == cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT) {
    InterfaceMgr::g_ui->hideUI(UIDefines::UIID_VIP_KX_VIP);
  }
  fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

}  // namespace

bool VipGiftMgr::hasGot(std::uint32_t type) {
  const bool* flag = flagOf(type);
  return flag && *flag;
}

void VipGiftMgr::sendGiftReq(std::uint32_t type, std::uint32_t giftId) {
  act(scope_, &CSPkgBody::vipGift, &CSVIPGiftUnion::getVipGiftReq, {.type = type, .giftId = giftId},
      &CSVIPGiftUnion::getVipGiftRsp,
      {.busy = &claiming_,
       .take = [this](const cspkg::CSVIPGiftGetVipGiftRsp& gift) { onGetGift(gift); },
       .isDone =
           [type] {
             // Without the answer the contents of the gift aren't known, so this path tells of the
             // success and marks the gift, but books nothing.
             if (!hasGot(type)) return false;
             MsgBox::ShowMsgBox("领取成功");
             markGot(type);
             return true;
           },
       .refused = [](wire::Said said) -> std::string {
         constexpr std::array kTexts{"领取失败",
                                     "当前平台无法领取该礼包",
                                     "礼包类型不对，无法领取礼包",
                                     "礼包id不对，领取失败",
                                     "您今天已经领取过这个礼包了",
                                     "您没有这个特权，无法领取礼包",
                                     "无法领取这个礼包"};
         // The code is the place in the list: 4 says that today's gift was already claimed. Codes
         // past the end fall back to the first, general text.
         return said.code < kTexts.size() ? kTexts[said.code] : kTexts[0];
       }});
}

// Books the contents, shows them all in one GiftTip, and marks the gift last.
void VipGiftMgr::onGetGift(const cspkg::CSVIPGiftGetVipGiftRsp& gift) {
  std::vector<GiftEntry> gains;
  if (gift.addMoney > 0) {
    user().holdMoney(gift.addMoney);
    // The balance is set to the server's total and not raised by the gain, so it can't drift from
    // the server's. Stamina below works the same way, with curSP as the total and addSP for
    // display.
    user().setMoney(std::int64_t{gift.curMoney});
    gains.push_back({GiftEntry::MONEY, 0, gift.addMoney});
  }
  if (gift.addSP > 0) {
    user().setHP(static_cast<int>(gift.curSP));
    gains.push_back({GiftEntry::STAMINA, 0, gift.addSP});
  }
  // Each item needs two kinds: one for granting it, with its end of use, and one for the picture
  // in the tip, which gets only id and number.
  const auto take = [&gains](const cspkg::CSVIPGiftItemlist& list, Prize::Kind kind, int shownAs) {
    for (const auto& each : list.items) {
      grantPrizes({{.kind = kind, .id = each.id, .count = each.quantity, .endUseTime = each.endUseTime}});
      gains.push_back({shownAs, each.id, each.quantity});
    }
  };
  take(gift.vipFuniture, Prize::Furniture, GiftEntry::DECORATION);
  take(gift.vipGift, Prize::Item, GiftEntry::ITEM);
  take(gift.vipAvatar, Prize::Outfit, GiftEntry::AVATAR);
  InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(gains);
  markGot(gift.type);
}

// --- the activity's ---

Obstacle VipGiftMgr::mayClaimActivity() {
  // The default covers every state other than the two named, so an unfamiliar value refuses the
  // claim.
  switch (user().actKXVip) {
    case cspkg::CS_VIP_GIFT_KXVIP_CAN_GET:
      return Obstacle::none();
    case cspkg::CS_VIP_GIFT_KXVIP_ALREADY_GET:
      return {.text = kClaimed};
    default:
      return {.text = kNoMember};
  }
}

void VipGiftMgr::claimActivity() {
  if (const Obstacle obstacle = mayClaimActivity()) return obstacle.tell();
  // Shared by the success and by the refusal that says the gift was already claimed: in both cases
  // the state held here is out of date and the button has to turn grey.
  const auto got = [] {
    user().actKXVip = cspkg::CS_VIP_GIFT_KXVIP_ALREADY_GET;
    fire(EventDef::UI_ACT_KXVIP_UPDATE);
  };
  act(scope_, &CSPkgBody::vipGift, &CSVIPGiftUnion::getKXVIPActReq, 1, &CSVIPGiftUnion::getKXVIPActRsp,
      {.busy = &claiming_,
       .take =
           [got](std::uint32_t) {
             MsgBox::ShowMsgBox("领取成功，礼品已发送到您的礼包中");
             // The gift arrives as a message, so the messages are asked for again to let it
             // appear.
             g_msgGift->sendGetAllMsg();
             got();
           },
       .refused = [got](wire::Said said) -> std::string {
         switch (said.code) {
           case cspkg::CS_VIP_GIFT_KXVIP_ERROR_NOABLE:
             return kNoMember;
           case cspkg::CS_VIP_GIFT_KXVIP_ERROR_NOOPEN:
             return "您不满足活动条件，无法领取该奖励";
           case cspkg::CS_VIP_GIFT_KXVIP_ERROR_ALREADY:
             got();
             return kClaimed;
           default:
             return "领取失败";
         }
       }});
}

}  // namespace velora
