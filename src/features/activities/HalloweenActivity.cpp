#include "features/activities/HalloweenActivity.h"

#include <array>

#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "base/Log.h"
#include "features/activities/dated.schema.h"
#include "features/activities/joint.schema.h"
#include "features/messages/codes.schema.h"
#include "shell/GameScreen.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTmpActUnion;

constexpr int kLevels = 5;
constexpr int kFirstPackage = 40123;  // of the club's five levels
constexpr std::uint32_t kNoFarm = 6;

void tell(std::uint32_t result) {
  constexpr std::array kTexts{"成功",       "不在活动时间", "找不到ID",     "已经领过奖",    "等级不够",
                              "找不到礼包", "其他错误",     "发送礼包失败", "已经领过该礼包"};
  if (result < kTexts.size()) GameUtil::showUIOK(kTexts[result]);
}

}  // namespace

void HalloweenActivity::onClickIcon() {
  ask(scope_, &CSPkgBody::tmpAct, &CSTmpActUnion::hitIconReq, 1, &CSTmpActUnion::hitIconRsp,
      [](const std::uint32_t* result) {
        if (result && *result != 0) tell(*result);
      });
}

void HalloweenActivity::onGetGift(bool club, int level) {
  if (level < 1 || level > kLevels) return GameUtil::showUIOK("礼包非法");
  // Odd numbers are the club's, even ones the farm's.
  ask(scope_, &CSPkgBody::tmpAct, &CSTmpActUnion::unionGameGetGiftReq,
      static_cast<std::uint32_t>(2 * level - (club ? 1 : 0)), &CSTmpActUnion::unionGameGetGiftRsp,
      [this](const cspkg::CSUnionGameGetGiftRsp* gift) {
        if (gift) take(*gift);
      });
}

void HalloweenActivity::take(const cspkg::CSUnionGameGetGiftRsp& gift) {
  const bool club = gift.giftId % 2 == 1;
  if (gift.result == kNoFarm && !club) return GameUtil::showUIOK("需要开通农场才能获得礼包");
  if (gift.result != 0) return tell(gift.result);
  if (club && !takeClubGift(static_cast<int>(gift.giftId + 1) / 2)) return;
  GameScreen::older(club ? UIDefines::UIID_HALLOWEEN_GIFT : UIDefines::UIID_HALLOWEEN_FARM_GIFT)();
  InterfaceMgr::g_user->halloweenGift = gift.unionGame;
  fire(EventDef::UI_UPDATE_HALLOWEEN_ACT);
}

bool HalloweenActivity::takeClubGift(int level) {
  const auto* package = ResManager::row<cspkg::CSResGiftPackage>(kFirstPackage + level - 1);
  if (!package || level < 1 || level > kLevels) {
    trace("万圣节活动找不到礼包：", kFirstPackage + level - 1);
    return false;
  }
  gains_.clear();
  for (const auto& line : package->giftPackage) {
    if (line.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_MONEY) {
      InterfaceMgr::g_user->addMoney(line.count);
    } else if (line.type == cspkg::CS_MSG_GIFT_PACKAGE_ITEM_TYPE_PROP) {
      InterfaceMgr::g_user->addToBag(line.ID, static_cast<int>(line.count));
    } else {
      continue;
    }
    gains_.push_back({line.type, line.ID, line.count});
  }
  fire(EventDef::UI_UPDATE_BAG);
  return true;
}

}  // namespace velora
