/*
 * Claims the Halloween presents: one of the club and one of the farm for each stage, and two for
 * members. A claim goes to the server, and its success handler updates the user's record, grants
 * what belongs to this game, opens a box and fires UI_UPDATE_HALLOWEEN_ACT for the windows to
 * redraw. What has been fetched is kept in the user's data, so the checks here are static and hold
 * no copy. Both kinds of claim share one busy flag.
 */
#include "features/activities/HalloweenActivity.h"

#include "app/GameConfig.h"
#include "app/GameServer.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/Prizes.h"
#include "base/Log.h"
#include "features/activities/ActivityMgr.h"
#include "features/activities/UIFarmGift.h"
#include "features/activities/UIGiftShare.h"
#include "features/activities/dated.schema.h"
#include "features/activities/joint.schema.h"
#include "features/membership/gifts.schema.h"
#include "features/messages/codes.schema.h"
#include "features/shop/IWardrobe.h"
#include "features/shop/codes.schema.h"
#include "shell/EzDialogController.h"
#include "shell/GameUtil.h"
#include "tables/ResManager.h"
#include "tables/gifts.schema.h"

namespace velora {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSTmpActUnion;

constexpr std::uint32_t kHasAlready = 3, kNoFarm = 6, kHasPackage = 8;
// Indexed by the server's result code, so the order must not change: 3 and 8 both mean that the
// present was fetched before. Code 6 has only a general text here, because whyNoGift words it
// itself for the farm.
constexpr std::array kTexts{"成功",       "不在活动时间", "找不到ID",     "已经领过奖",    "等级不够",
                            "找不到礼包", "其他错误",     "发送礼包失败", "已经领过该礼包"};

void tellChange() {
  fire(EventDef::UI_UPDATE_HALLOWEEN_ACT);
}

}  // namespace

HalloweenActivity& HalloweenActivity::instance() {
  // Relies on generateActivity having added the festival with this very class; a reference cast to
  // the wrong type throws std::bad_cast.
  return dynamic_cast<HalloweenActivity&>(*rt::the<ActivityMgr>().getActivity(ActivityDef::HALLOWEEN));
}

// --- the adventure ---

bool HalloweenActivity::isReached(int stage) {
  // Stage 3 reads entry 2, level 5. A stage outside 1 to 5 makes at() throw, as stage 0 wraps
  // round to a huge index.
  return user().clubLevel >= kStages.at(static_cast<std::size_t>(stage - 1));
}

bool HalloweenActivity::hasGot(bool club, int stage) {
  // The user's record counts stages from 0 and takes a flag for the farm, hence the two
  // conversions.
  return user().hasGetHalloweenGift(stage - 1, !club);
}

const cspkg::CSResGiftPackage* HalloweenActivity::packageOf(int stage) {
  // Stage 1 has package 40123, stage 5 has 40127.
  return ResManager::row<cspkg::CSResGiftPackage>(kFirstPackage + stage - 1);
}

std::vector<GiftEntry> HalloweenActivity::gainsOf(int stage) {
  std::vector<GiftEntry> gains;
  const auto* package = packageOf(stage);
  if (!package) {
    trace("万圣节活动找不到礼包：", kFirstPackage + stage - 1);
    return gains;
  }
  for (const auto& line : package->giftPackage) {
    // Lines of other types are left out, both of what is granted and of what the box shows, since
    // both come from this list.
    if (line.type == GiftEntry::MONEY || line.type == GiftEntry::ITEM) {
      gains.push_back({static_cast<int>(line.type), line.ID, line.count});
    }
  }
  return gains;
}

void HalloweenActivity::onClickIcon() {
  ask(scope_, &CSPkgBody::tmpAct, &CSTmpActUnion::hitIconReq, 1, &CSTmpActUnion::hitIconRsp,
      [](const std::uint32_t* result) {
        // Success and a lost answer stay silent, as does a code beyond the texts; the window opens
        // regardless of the answer.
        if (result && *result != 0 && *result < kTexts.size()) GameUtil::showUIOK(kTexts[*result]);
      });
}

void HalloweenActivity::onGetGift(bool club, int stage) {
  // Checked before sending, because the number in the request is built from the stage: stage 3
  // goes out as 5 for the club and as 6 for the farm.
  if (stage < 1 || stage > static_cast<int>(kStages.size())) return GameUtil::showUIOK("礼包非法");
  // Odd numbers are the club's, even ones the farm's.
  act(scope_, &CSPkgBody::tmpAct, &CSTmpActUnion::unionGameGetGiftReq,
      static_cast<std::uint32_t>(2 * stage - (club ? 1 : 0)), &CSTmpActUnion::unionGameGetGiftRsp,
      {.busy = &claiming_,
       .take =
           [club, stage](const cspkg::CSUnionGameGetGiftRsp& gift) {
             // Stored before showGift fires the change, or the windows would redraw with the old
             // record.
             user().halloweenGift = gift.unionGame;
             // The farm's present goes into the partner's game, so there is nothing to grant here.
             if (club) {
               std::vector<Prize> prizes;
               for (const GiftEntry& gain : gainsOf(stage)) {
                 prizes.push_back({static_cast<std::uint32_t>(gain.type), gain.giftID, gain.count});
               }
               grantPrizes(prizes);
             }
             showGift(club, stage);
           },
       .isDone =
           [club, stage] {
             tellChange();
             // Done only if the user's record already has the present; then its box opens, but
             // nothing is granted a second time.
             if (!hasGot(club, stage)) return false;
             showGift(club, stage);
             return true;
           },
       .refused = [club](wire::Said said) { return whyNoGift(club, said); }});
}

void HalloweenActivity::showGift(bool club, int stage) {
  tellChange();
  if (!club) return UIFarmGift::open();
  const auto gains = gainsOf(stage);
  // A package that is missing, or that has neither money nor items, opens no box.
  if (!gains.empty()) UIGiftShare::open(gains);
}

Obstacle HalloweenActivity::whyNoGift(bool club, wire::Said said) {
  // The way to the farm is offered only if a partner page is configured; otherwise the same code
  // yields a plain text below.
  if (!club && said.code == kNoFarm && !InterfaceMgr::g_config->config.partnerGames.empty()) {
    GameUtil::showUIYesNo(instance().scope_, "需要开通农场才能获得礼包\n是否前往开通KX农场",
                          [] { UIFarmGift::goToFarm(); });
    // The question takes the place of a message.
    return Obstacle::none();
  }
  if (!club && said.code == kNoFarm) return {.text = "需要开通农场才能获得礼包"};
  const auto* gift = said.as<cspkg::CSUnionGameGetGiftRsp>();
  // Such a refusal carries the current record too, so taking it over lets the button disappear.
  if (gift && (said.code == kHasAlready || said.code == kHasPackage)) {  // in another window
    user().halloweenGift = gift->unionGame;
    tellChange();
  }
  // Code 0 and codes above 8 have no text of their own that would fit a refusal, so they get the
  // general one.
  return {.text = said.code > 0 && said.code < kTexts.size() ? kTexts[said.code] : "领取失败"};
}

// --- for members ---

bool HalloweenActivity::hasGot(MemberGift gift) {
  // One bit for each present: 1 is the furniture, 2 the outfit, and 3 means both.
  return (user().hasGetHallowmasVipGift & gift) != 0;
}

void HalloweenActivity::getMemberGift(MemberGift gift) {
  act(scope_, &CSPkgBody::vipGift, &cspkg::CSVIPGiftUnion::getGetHallowmasVipGiftReq, gift,
      &cspkg::CSVIPGiftUnion::getGetHallowmasVipGiftRsp,
      {.busy = &claiming_,
       .take = [gift](const cspkg::CSVIPGiftGetHallowmasVipGiftRsp& given) { take(gift, given); },
       .isDone =
           [gift] {
             tellChange();
             return hasGot(gift);
           },
       .refused = "无法领取礼物哦",
       .fine = Outfit});
}

void HalloweenActivity::take(MemberGift gift, const cspkg::CSVIPGiftGetHallowmasVipGiftRsp& given) {
  // The answer must name the present that was asked for; otherwise nothing is granted and no bit
  // is set.
  if (given.result != gift) return GameUtil::showUIOK("无法领取礼物哦");
  std::vector<Prize> prizes;
  if (gift == Furniture) {
    for (std::size_t i = 0; i < kFurniture.size(); ++i) {
      // The end times run parallel to kFurniture, so the second one belongs to 21073. The outfit
      // has only the first.
      prizes.push_back({Prize::Furniture, kFurniture[i], 1, given.endUseTime.at(i)});
    }
  } else {
    const bool female = g_wardrobe->getSex() == cspkg::CS_CHARACTER_SEX_FEMALE;
    prizes.push_back({Prize::Outfit, female ? kWomensOutfit : kMensOutfit, 1, given.endUseTime.at(0)});
  }
  grantPrizes(prizes);
  // Adds the bit without losing the other: 1 | 2 = 3. It must be set before tellChange, as
  // listeners read it.
  user().hasGetHallowmasVipGift |= gift;
  std::vector<GiftEntry> shown;
  for (const Prize& prize : prizes) shown.push_back({static_cast<int>(prize.kind), prize.id, prize.count});
  InterfaceMgr::g_nuiDialog->showNUI<GiftTip>()->setContext(shown);
  tellChange();
}

}  // namespace velora
