/*
 * Keeps the list of gold plans that the player holds, and buys plans and collects their returns
 * one request at a time. Each list from the server replaces plans_ as a whole through
 * onGetFinancialInfo(), which also tells the screens. When an answer is lost, the requests compare
 * the list with what they noted before sending, to find out whether they were carried out after
 * all. Refusals that hint at an outdated list ask for a new one.
 */
#include "features/membership/FinancialMgr.h"

#include <algorithm>

#include "app/ClubReplies.h"
#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "app/JoinsGame.h"
#include "app/Prizes.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "features/membership/codes.schema.h"
#include "features/shop/IWardrobe.h"
#include "runtime/text/Markup.h"
#include "shell/GameUtil.h"
#include "shell/MsgBox.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"

namespace velora {

using cspkg::CSChargeUnion;
using cspkg::CSPkgBody;

namespace {

const JoinsGame<FinancialMgr> joins;
const Hears told(&cspkg::CSClubRsp::financialPlan, &FinancialMgr::onGetFinancialInfo);

void tellBonus(bool withOutfit) {
  GameUtil::showUIOK(withOutfit ? "恭喜您获得理财计划奖励，【家具】和【服装】已经发放到您账户哦"
                                : "恭喜您获得理财计划奖励，【家具】已经发放到您账户哦");
}

void tellReturn(std::size_t type) {
  if (type < kPlans.size()) MsgBox::ShowMsgBox("领取成功，获得" + std::to_string(kPlans[type].gold) + "金币");
}

}  // namespace

// --- what is held ---

void FinancialMgr::onGetFinancialInfo(const cspkg::CSFinancialPlan& plans) {
  // Pointers from getThePlan() lead into this vector and are dead after this line, so nobody may
  // keep one across an answer.
  plans_ = plans.items;
  fire(EventDef::UI_UPDATE_FINANCIAL);
  if (canGetReturn()) fire(EventDef::UI_UPDATE_VIP_GIFT_STATUS);
}

std::uint32_t FinancialMgr::totalGold() const {
  std::uint32_t gold = 0;
  for (const Held& plan : plans_) {
    // Counts each plan in full, also returns already collected: eight returns of 10 gold make 80.
    // A type that kPlans does not know is left out rather than read past its end.
    if (plan.type < kPlans.size()) gold += kPlans[plan.type].gold * PlanRules::kReturns;
  }
  return gold;
}

const FinancialMgr::Held* FinancialMgr::getThePlan(std::size_t type) const {
  const Held* found = nullptr;
  for (const Held& plan : plans_) {
    if (plan.type != type) continue;
    // A running plan wins even behind a finished one. With none left in the first and 3 in the
    // second, the second is returned; if all are finished, the first is.
    if (plan.returnCountLeft > 0) return &plan;
    found = found ? found : &plan;
  }
  return found;
}

Obstacle FinancialMgr::mayBuy(std::size_t type) const {
  const Held* plan = getThePlan(type);
  if (!plan || plan->returnCountLeft == 0) return Obstacle::none();
  return {.text = "你已购买了这个计划哦！"};
}

bool FinancialMgr::isDue(const Held& plan) {
  // The server's time is in milliseconds and the due time in seconds. It is widened before the
  // multiplication, which would overflow 32 bits. At the exact due moment the return is not due
  // yet.
  return plan.returnCountLeft > 0 &&
         TimeUtil::getServerTime() > std::int64_t{PlanRules::dueTime(plan)} * 1000;
}

bool FinancialMgr::canGetReturn() const {
  return std::ranges::any_of(plans_, isDue);
}

// --- buying ---

std::uint32_t FinancialMgr::outfitOf(const PlanRules& plan) {
  // Gives no row for 0, which stands for a plan without an outfit.
  const auto rowOf = [](std::uint32_t outfit) {
    return outfit ? ResManager::row<cspkg::CSResAvatar>(static_cast<int>(outfit)) : nullptr;
  };
  const auto* mens = rowOf(plan.mensOutfit);
  // Both rows must exist, though only one outfit is given; otherwise the plan counts as having
  // none.
  if (!mens || !rowOf(plan.womensOutfit)) return 0;
  // The sex in the row of the first outfit decides, and any other value gets the second.
  return g_wardrobe->getSex() == static_cast<int>(mens->sex) ? plan.mensOutfit : plan.womensOutfit;
}

void FinancialMgr::sendBuyFinnacial(std::size_t type) {
  // The type is used as an index right below.
  if (type >= kPlans.size()) return;
  // Refers into the table and not to a copy, so the callback may hold on to it until the answer
  // comes.
  const PlanRules& plan = kPlans[type];
  const std::uint32_t outfit = outfitOf(plan);
  // Found out before sending, because the wardrobe owns the outfit once it is granted. It only
  // chooses the words; the prize below is granted either way.
  const bool withOutfit = outfit != 0 && !g_wardrobe->owns(outfit);
  act(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::buyFinancialPlanReq,
      {.type = static_cast<std::uint32_t>(type), .PayChannel = 1, .dnaKey = InterfaceMgr::g_user->dnaKey},
      &CSChargeUnion::buyFinancialPlanRsp,
      {.busy = &busy,
       .take =
           [this, &plan, outfit, withOutfit](const cspkg::CSBuyFinancialPlanRsp& bought) {
             onGetFinancialInfo(bought.info);
             InterfaceMgr::g_user->setGold(std::int64_t{bought.Balance});
             std::vector<Prize> bonus{{Prize::Furniture, plan.furniture}};
             if (outfit != 0) bonus.push_back({Prize::Outfit, outfit});
             grantPrizes(bonus);
             tellBonus(withOutfit);
           },
       .isDone =
           [this, type, withOutfit, could = !mayBuy(type)] {
             // could was noted when the request left. Only a change from may buy to may not proves
             // the purchase; without it, a plan held all along would pass for a new one.
             const bool bought = could && mayBuy(type);
             if (bought) tellBonus(withOutfit);
             return bought;
           },
       .refused = [this](wire::Said said) { return whyNotBought(said); }});
}

std::string FinancialMgr::whyNotBought(wire::Said said) {
  const auto* error = said.as<cspkg::CSBuyFinancialPlanErrorRsp>();
  // A refusal of another kind carries no such error and ends in the default text.
  switch (error ? error->errorCode : 0) {
    case cspkg::CS_FINANCIAL_PLAN_ERROR_NEED_SECRET_KEY:
      return "需要先验证账号";
    case cspkg::CS_FINANCIAL_PLAN_ERROR_PAY_ERROR:
      // The payment service's message is foreign text and goes into a box that reads markup.
      return "支付失败：" + std::to_string(error->PaymentErrCode) + "\n" +
             rt::escapeMarkup(error->PaymentErrMsg);
    case cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_BOUGHT_THE_TYPE:
      sendGetFinancialInfo();  // perhaps in another window
      return "已经购买了这种类型的理财计划哦！";
    default:
      return "购买失败";
  }
}

// --- returns ---

void FinancialMgr::sendGetReturn(std::size_t type) {
  // Only the number is taken along, since the next list makes the pointer invalid.
  const Held* plan = getThePlan(type);
  act(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::runFinancialPlanReq,
      {.type = static_cast<std::uint32_t>(type)}, &CSChargeUnion::runFinancialPlanRsp,
      {.busy = &busy,
       .take =
           [this, type](const cspkg::CSRunFinancialPlanRsp& paid) {
             onGetFinancialInfo(paid.info);
             InterfaceMgr::g_user->setGold(std::int64_t{paid.Balance});
             tellReturn(type);
           },
       .isDone =
           [this, type, left = plan ? plan->returnCountLeft : 0] {
             const Held* now = getThePlan(type);
             // With 5 left before and 4 now, the return has come although its answer was lost.
             const bool came = now && now->returnCountLeft < left;
             if (came) tellReturn(type);
             return came;
           },
       .refused = [this](wire::Said said) { return whyNotReturned(said.code); }});
}

std::string FinancialMgr::whyNotReturned(std::uint32_t code) {
  // A refusal with a code means that the list here is out of date, so it is fetched again; code 0
  // gives no such hint.
  if (code != 0) sendGetFinancialInfo();  // the game took it for due
  return code == cspkg::CS_FINANCIAL_PLAN_ERROR_TIME_NOT_EXPIRED ? "还未到领取时间哦！"
         : code == cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_NOT_BUY_ANY_TYPE_YET ? "没有购买这种类型的理财计划哦！"
                                                                           : "领取失败";
}

void FinancialMgr::sendGetFinancialInfo() {
  ask(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::getFinancialPlanReq, {},
      &CSChargeUnion::getFinancialPlanRsp, [this](const cspkg::CSGetFinancialPlanRsp* plans) {
        // Without an answer the old list stays.
        if (plans) onGetFinancialInfo(plans->info);
      });
}

}  // namespace velora
