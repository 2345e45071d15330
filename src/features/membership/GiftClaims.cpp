#include "features/membership/GiftClaims.h"

#include <array>

#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/building/codes.schema.h"
#include "features/building/scene.schema.h"
#include "features/membership/codes.schema.h"
#include "features/membership/newbie-gold.schema.h"
#include "features/messages/IMsgGift.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;

GameUser& user() {
  return *InterfaceMgr::g_user;
}

void tellChange() {
  fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

}  // namespace

GiftClaims::GiftClaims() {
  for (const auto passed : {EventDef::SERVER_TIME_EVENT, EventDef::UI_UPDATE_ALL}) {
    listen(scope_, passed, [this] { checkDay(); });
  }
}

void GiftClaims::checkDay() {
  if (!TimeUtil::valid()) return;
  const std::int64_t before = std::exchange(lastSeen_, TimeUtil::getServerTime());
  if (before == 0 || TimeUtil::isSameDaye(before, lastSeen_)) return;
  user().canGetSalary = user().salaryType >= 1 && user().salaryType <= kPortions;
  user().canGetMoveIcrease = true;
  user().bHaveGetKXVipGift = false;
  user().lottoTime = 0;
  tellChange();
}

// --- gold ---

void GiftClaims::claimGold() {
  checkDay();
  const std::uint32_t day = user().salaryType;
  act(scope_, &CSPkgBody::dayFreeZBPkg, &cspkg::CSDayFreeZBUnion::dayFreeZBReq, {.type = day},
      &cspkg::CSDayFreeZBUnion::dayFreeZBRsp,
      {.busy = &claiming_,
       .take =
           [this, day](const cspkg::CSDayFreeZBRsp& reply) {
             user().canGetSalary = false;
             user().salaryType = day + 1;
             user().addGold(reply.addZB);
             tellChange();
             goldCame.send(reply.addZB);
           },
       .isDone = [] { return !user().canGetSalary; },
       .refused = "领取失败"});
}

// --- the scene's bonus ---

bool GiftClaims::hasBonus() {
  return user().sceneID != 1 && user().canGetMoveIcrease;
}

void GiftClaims::askBonus() {
  checkDay();
  if (!hasBonus() || asking_) return;
  const auto hadToday = [] {
    user().canGetMoveIcrease = false;
    tellChange();
  };
  act(scope_, &CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::getIncomeReq,
      {.sceneId = static_cast<std::uint32_t>(user().sceneID)}, &cspkg::CSChangeSceneUion::getIncomeRsp,
      {.busy = &asking_,
       .take =
           [this, hadToday](const cspkg::CSChangeSceneGetSceneIncomeRsp& income) {
             if (income.income == 0) return noBonusYet.send();
             onBonus(income);
             hadToday();
           },
       .isDone = [] { return !hasBonus(); },
       .refused =
           [hadToday](wire::Said said) {
             // Perhaps in another window.
             const bool had = said.member == cspkg::CS_CHANGE_SCENE_CMD_GET_SCENE_INCOME_ERROR_RSP;
             if (had) hadToday();
             return had ? Obstacle::none() : Obstacle{.text = "领取失败"};
           },
       .over =
           [this](bool done) {
             if (!done) bonusUnknown.send();
           }});
}

void GiftClaims::onBonus(const cspkg::CSChangeSceneGetSceneIncomeRsp& income) {
  takeBonus();
  bonus_ = income.income;
  user().holdMoney(bonus_);
  user().setMoney(std::int64_t{income.totalMoney});
  if (!takerThere_) takeBonus();
}

void GiftClaims::takeBonus() {
  if (const std::uint32_t money = std::exchange(bonus_, 0)) user().collectMoney(money);
}

void GiftClaims::setTaker(bool there) {
  takerThere_ = there;
  if (!there) takeBonus();
}

// --- packages ---

void GiftClaims::fetchPackage(std::uint32_t id) {
  const auto fetched = [this] {
    user().hasActivity = false;
    g_msgGift->sendGetAllMsg();
    packageCame.send();
    tellChange();
  };
  act(scope_, &CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::fetchPhoneGiftReq, {.actId = id},
      &cspkg::CSTmpActUnion::fetchPhoneGiftRsp,
      {.busy = &fetching_,
       .take =
           [fetched](const cspkg::CSTmpActFetchPhoneGiftPackageRsp&) {
             GameUtil::showUIOK("领取成功");
             fetched();
           },
       .refused = [fetched](wire::Said said) -> std::string {
         constexpr std::array kTexts{"领取失败", "活动过期，无法领取", "ID不对", "渠道不对",
                                     "已经领取过了，不能重复领取！"};
         if (said.code == cspkg::CS_PHONE_GIFTPACKAGE_RESULT_GOTTEN) fetched();
         return said.code < kTexts.size() ? kTexts[said.code] : kTexts[0];
       }});
}

namespace {
const JoinsGame<GiftClaims> joins;
}

}  // namespace velora
