/*
 * Buys membership cards and keeps GameUser::vipRights as the server last told it. New rights come
 * with the club reply or with a purchase, and both fire VIP_INFO_UPDATE. A purchase is confirmed
 * by its reply or by an end that has moved meanwhile; either way leads to onBought().
 */
#include "features/membership/Membership.h"

#include <array>

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/MemberRights.h"
#include "app/club.schema.h"
#include "features/membership/codes.schema.h"
#include "features/membership/rights.schema.h"
#include "features/messages/IMsgGift.h"
#include "shell/GameUtil.h"

namespace velora {

void Membership::onGetRights(const cspkg::CSVIPRights& rights) {
  InterfaceMgr::g_user->vipRights = rights;
  fire(EventDef::VIP_INFO_UPDATE);
}

void Membership::buy(std::uint32_t kind, std::uint32_t cards) {
  // Read before the request, because the reply replaces vipRights: until shows later whether the
  // end has moved, wasMember whether this is a renewal.
  const std::uint64_t until = InterfaceMgr::g_user->vipRights.finishedTime.value();
  const bool wasMember = until != 0;
  act(scope_, &cspkg::CSPkgBody::vipRights, &cspkg::CSVIPRightsUnion::openReq, {.type = kind, .count = cards},
      &cspkg::CSVIPRightsUnion::openRsp,
      {.busy = &buying_,
       .take =
           [this, wasMember](const cspkg::CSVIPRightsOpenRsp& sold) {
             InterfaceMgr::g_user->vipRights = sold.vipRights;
             InterfaceMgr::g_user->setGold(sold.curZB.low());
             onBought(sold.type, wasMember);
           },
       .isDone =
           [this, kind, wasMember, until] {
             // An end later than before proves the purchase without its own reply, so onBought()
             // runs from here with the kind asked for.
             if (InterfaceMgr::g_user->vipRights.finishedTime.value() <= until) return false;
             onBought(kind, wasMember);
             return true;
           },
       .refused = [](wire::Said said) -> Obstacle {
         constexpr std::uint32_t kNoGold = 3;
         constexpr std::array kTexts{"购买失败",           "开通类型不对", "开通失败，你已经是VIP",
                                     "金币不够，开通失败", "开通数量不对", "数量太多，开通失败"};
         // Code 3 picks the fourth text and also reports the lack of gold; 6 and above get the
         // general failure.
         return {.text = said.code < kTexts.size() ? kTexts[said.code] : kTexts[0],
                 .lacks = said.code == kNoGold ? Obstacle::Gold : Obstacle::Nothing};
       }});
}

void Membership::onBought(std::uint32_t kind, bool wasMember) {
  const bool isYear = kind == MemberRules::Year;
  std::string text = wasMember ? "成功续费" : "成功开通";
  text += isYear ? "年费VIP，获得年卡大礼包\n请到消息里查收" : "VIP";
  // Counts on vipRights being updated before onBought() is called. If it comes back empty, the
  // text composed above is dropped.
  const std::string left = memberTimeLeft();
  GameUtil::showUIOK(left.empty() ? "成功开通VIP" : text + "\n" + left);
  g_msgGift->sendGetAllMsg();
  fire(EventDef::VIP_INFO_UPDATE);
  bought.send();
}

namespace {
const Hears told(&cspkg::CSClubRsp::vipRights, &Membership::onGetRights);
}  // namespace

}  // namespace velora
