#include "features/membership/GiftClaims.h"

#include <array>

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/JoinsGame.h"
#include "app/TimeUtil.h"
#include "features/activities/codes.schema.h"
#include "features/activities/dated.schema.h"
#include "features/building/scene.schema.h"
#include "features/membership/codes.schema.h"
#include "features/membership/newbie-gold.schema.h"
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

bool GiftClaims::begin(bool& underWay) {
  checkDay();
  if (underWay) return false;
  return underWay = true;
}

void GiftClaims::checkDay() {
  if (!TimeUtil::valid()) return;
  const std::int64_t before = std::exchange(lastSeen_, TimeUtil::getServerTime());
  if (before == 0 || TimeUtil::isSameDaye(before, lastSeen_)) return;
  user().canGetSalary = user().salaryType >= 1 && user().salaryType <= kPortions;
  user().canGetMoveIcrease = true;
  tellChange();
}

void GiftClaims::askAnew(bool& underWay, std::function<void()> then) {
  GameUtil::showUIOK("连接服务器失败，请检查网络。");
  InterfaceMgr::g_client->askOwned(scope_, [&underWay, then = std::move(then)](const cspkg::CSClubRsp*) {
    underWay = false;
    if (then) then();
  });
}

// --- gold ---

void GiftClaims::claimGold() {
  if (!begin(claiming_)) return;
  const std::uint32_t day = user().salaryType;
  ask(
      scope_, &CSPkgBody::dayFreeZBPkg, &cspkg::CSDayFreeZBUnion::dayFreeZBReq, {.type = day},
      &cspkg::CSDayFreeZBUnion::dayFreeZBRsp,
      [this, day](const cspkg::CSDayFreeZBRsp* reply) {
        if (!reply) return askAnew(claiming_);
        claiming_ = false;
        if (reply->result != cspkg::CS_DAY_FREE_ZB_ERROR_OK) return GameUtil::showUIOK("领取失败");
        user().canGetSalary = false;
        user().salaryType = day + 1;
        user().addGold(reply->addZB);
        tellChange();
        goldCame.send(reply->addZB);
      },
      "GiftClaims:claimGold");
}

// --- the scene's bonus ---

bool GiftClaims::hasBonus() {
  return user().sceneID != 1 && user().canGetMoveIcrease;
}

void GiftClaims::askBonus() {
  if (!hasBonus() || !begin(asking_)) return;
  ask(
      scope_, &CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::getIncomeReq,
      {.sceneId = static_cast<std::uint32_t>(user().sceneID)},
      [this](const cspkg::CSChangeScenePkg* reply) {
        if (!reply) return askAnew(asking_, [this] { bonusUnknown.send(); });
        asking_ = false;
        const auto* income = wire::chosen(*reply, &cspkg::CSChangeSceneUion::getIncomeRsp);
        if (income && income->income == 0) return noBonusYet.send();
        user().canGetMoveIcrease = false;
        onBonus(*reply);
        tellChange();
      },
      "GiftClaims:askBonus");
}

void GiftClaims::onBonus(const cspkg::CSChangeScenePkg& reply) {
  const auto* income = wire::chosen(reply, &cspkg::CSChangeSceneUion::getIncomeRsp);
  if (!income) return;  // had today already, perhaps in another window
  takeBonus();
  bonus_ = income->income;
  user().holdMoney(bonus_);
  user().setMoney(std::int64_t{income->totalMoney});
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
  if (!begin(fetching_)) return;
  ask(
      scope_, &CSPkgBody::tmpAct, &cspkg::CSTmpActUnion::fetchPhoneGiftReq, {.actId = id},
      &cspkg::CSTmpActUnion::fetchPhoneGiftRsp,
      [this](const cspkg::CSTmpActFetchPhoneGiftPackageRsp* reply, ServerReply::End end) {
        fetching_ = false;
        if (mayBeDone(end)) {
          InterfaceMgr::g_msgGift->sendGetAllMsg();  // it may lie there all the same
        }
        if (!reply) return GameUtil::showUIOK("连接服务器失败，请检查网络。");  // asking again does no harm
        constexpr std::array kTexts{"领取成功", "活动过期，无法领取", "ID不对", "渠道不对",
                                    "已经领取过了，不能重复领取！"};
        GameUtil::showUIOK(reply->result < kTexts.size() ? kTexts[reply->result] : "领取失败");
        if (reply->result != cspkg::CS_PHONE_GIFTPACKAGE_RESULT_OK &&
            reply->result != cspkg::CS_PHONE_GIFTPACKAGE_RESULT_GOTTEN) {
          return;
        }
        user().hasActivity = false;
        InterfaceMgr::g_msgGift->sendGetAllMsg();
        packageCame.send();
        tellChange();
      },
      "GiftClaims:fetchPackage");
}

namespace {
const JoinsGame<GiftClaims> joins;
}

}  // namespace velora
