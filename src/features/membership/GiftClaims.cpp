/*
 * Keeps MemberGifts in step with the server and sends the player's claims through act(). The club
 * reply sets the flags, checkDay() renews the daily ones once the server's date has changed, and a
 * successful claim clears its own; each calls tellChange() so that views read them anew. Gold and
 * bonus run checkDay() first, so a claim just after midnight counts for the new day. Bonus money
 * waits in bonus_ until takeBonus() releases it.
 */
#include "features/membership/GiftClaims.h"

#include <array>

#include "app/ClubReplies.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "base/Bits.h"
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/building/codes.schema.h"
#include "features/building/scene.schema.h"
#include "features/membership/GiftRules.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/codes.schema.h"
#include "features/membership/newbie-gold.schema.h"
#include "features/messages/IMsgGift.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;

MemberGifts& gifts() {
  return rt::the<MemberGifts>();
}

void tellChange() {
  fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

}  // namespace

void MemberGifts::onOwned(const cspkg::CSClubRsp& club) {
  canGetSalary = club.dayFreeZB.canGetZB == 0;
  salaryType = club.dayFreeZB.type;
  canGetMoveIcrease = club.hasGetSceneIncome == 0;
  canGetFirstChargeGift = club.hasSendFirstChargeGift == 0;
  const auto fetched = [&club](std::uint32_t type) { return hasBit(club.vipGift.fetched, type); };
  bHaveGetKXVipGift = fetched(cspkg::CS_VIP_TYPE_KXVIP);
  bHaveGetKXVipGiftNew = fetched(cspkg::CS_VIP_TYPE_KXVIP_FRESHMAN_GIFT);
  bHaveGetZPlusNewGift = fetched(cspkg::CS_VIP_TYPE_ZPLUS_FRESHMAN_GIFT);
  bHaveGetTicketGift = fetched(cspkg::CS_VIP_TYPE_VIP_VOTECARD_GIFT);
  loginDays = club.daygift.onlineDays;
  lottoTime = club.daygift.lotteryTimes;
  tellChange();
}

GiftClaims::GiftClaims() {
  for (const auto passed : {EventDef::SERVER_TIME_EVENT, EventDef::UI_UPDATE_ALL}) {
    listen(scope_, passed, [this] { checkDay(); });
  }
}

void GiftClaims::checkDay() {
  if (!TimeUtil::valid()) return;
  // The first valid time only fills lastSeen_: with before at 0 there is no earlier day to
  // compare, and the flags stay as they are.
  const std::int64_t before = std::exchange(lastSeen_, TimeUtil::getServerTime());
  if (before == 0 || TimeUtil::isSameDaye(before, lastSeen_)) return;
  // A claim advances salaryType, not the new day: after day 3 it stands at 4, which opens now;
  // after day 6 it is 7, beyond kDays, and no gold comes.
  gifts().canGetSalary = gifts().salaryType >= 1 && gifts().salaryType <= NewbieGold::kDays;
  gifts().canGetMoveIcrease = true;
  gifts().bHaveGetKXVipGift = false;
  gifts().lottoTime = 0;
  tellChange();
}

// --- gold ---

void GiftClaims::claimGold() {
  checkDay();
  const std::uint32_t day = gifts().salaryType;
  act(scope_, &CSPkgBody::dayFreeZBPkg, &cspkg::CSDayFreeZBUnion::dayFreeZBReq, {.type = day},
      &cspkg::CSDayFreeZBUnion::dayFreeZBRsp,
      {.busy = &claiming_,
       .take =
           [this, day](const cspkg::CSDayFreeZBRsp& reply) {
             gifts().canGetSalary = false;
             gifts().salaryType = day + 1;
             user().addGold(reply.addZB);
             tellChange();
             goldCame.send(reply.addZB);
           },
       .isDone = [] { return !gifts().canGetSalary; },
       .refused = "领取失败"});
}

// --- the scene's bonus ---

bool GiftClaims::hasBonus() {
  return user().sceneID != 1 && gifts().canGetMoveIcrease;
}

void GiftClaims::askBonus() {
  checkDay();
  if (!hasBonus() || asking_) return;
  const auto hadToday = [] {
    gifts().canGetMoveIcrease = false;
    tellChange();
  };
  act(scope_, &CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::getIncomeReq,
      {.sceneId = static_cast<std::uint32_t>(user().sceneID)}, &cspkg::CSChangeSceneUion::getIncomeRsp,
      {.busy = &asking_,
       .take =
           [this, hadToday](const cspkg::CSChangeSceneGetSceneIncomeRsp& income) {
             // Zero leaves canGetMoveIcrease set, so askBonus() can send again the same day;
             // hadToday() would shut it until the next.
             if (income.income == 0) return noBonusYet.send();
             onBonus(income);
             hadToday();
           },
       .isDone = [] { return !hasBonus(); },
       .refused =
           [hadToday](wire::Said said) {
             // Perhaps in another window.
             const bool had = said.member == cspkg::CS_CHANGE_SCENE_CMD_GET_SCENE_INCOME_ERROR_RSP;
             // This refusal means that the day's bonus is gone, so the flag is cleared and no
             // obstacle reported; after others it can be asked for again.
             if (had) hadToday();
             return had ? Obstacle::none() : Obstacle{.text = "领取失败"};
           },
       .over =
           [this](bool done) {
             if (!done) bonusUnknown.send();
           }});
}

void GiftClaims::onBonus(const cspkg::CSChangeSceneGetSceneIncomeRsp& income) {
  // Collects a bonus that still waits, since the next line overwrites bonus_ and would lose that
  // amount.
  takeBonus();
  bonus_ = income.income;
  user().holdMoney(bonus_);
  user().setMoney(std::int64_t{income.totalMoney});
  if (!takerThere_) takeBonus();
}

void GiftClaims::takeBonus() {
  // Emptied before collecting, so a second call adds nothing.
  if (const std::uint32_t money = std::exchange(bonus_, 0)) user().collectMoney(money);
}

void GiftClaims::setTaker(bool there) {
  takerThere_ = there;
  if (!there) takeBonus();
}

// --- packages ---

void GiftClaims::fetchPackage(std::uint32_t id) {
  const auto fetched = [this] {
    gifts().hasActivity = false;
    g_msgGift->sendGetAllMsg();
    packageCame.send();
    tellChange();
  };
  act(scope_, &CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::fetchPhoneGiftReq, {.actId = id},
      &cspkg::CSTmpActUnion::fetchPhoneGiftRsp,
      {.busy = &fetching_,
       .take =
           [fetched](const cspkg::CSTmpActFetchPhoneGiftPackageRsp&) {
             MsgBox::ShowMsgBox("领取成功");
             fetched();
           },
       .refused = [fetched](wire::Said said) -> std::string {
         constexpr std::array kTexts{"领取失败", "活动过期，无法领取", "ID不对", "渠道不对",
                                     "已经领取过了，不能重复领取！"};
         // A package fetched before clears hasActivity and reloads the messages just as a new one
         // does.
         if (said.code == cspkg::CS_PHONE_GIFTPACKAGE_RESULT_GOTTEN) fetched();
         // Codes are positions in kTexts: 2 gives the wrong-ID text, 5 and above the general
         // failure.
         return said.code < kTexts.size() ? kTexts[said.code] : kTexts[0];
       }});
}

namespace {
const JoinsGame<GiftClaims> joins;
const Hears told(&MemberGifts::onOwned);
}  // namespace

}  // namespace velora
