// Plans that pay gold back: eight returns for each, one every 15 days. Who collects late loses none.

#include <algorithm>

#include "base/Day.h"
#include "features/membership/PlanRules.h"
#include "features/membership/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Coins.h"
#include "sandbox/People.h"

namespace velora::sandbox {

namespace {

using cspkg::CSChargeUnion;
using cspkg::CSFinancialPlanItem;
using cspkg::CSPkgBody;

// buy and payBack both return 0 or an error code. The handlers turn a code into the error message,
// and 0 into the balance with the plans as they then stand. The plans lie with the player, in
// Held, so this class adds no field of its own.
class Plans : public Answers {
 public:
  explicit Plans(World& world) : Answers(world) {
    on(&CSPkgBody::chargePkg, &CSChargeUnion::buyFinancialPlanReq,
       [this](Player& player, const cspkg::CSBuyFinancialPlanReq& asked, cspkg::CSChargePkg& reply) {
         cspkg::CSBuyFinancialPlanErrorRsp error{.PayChannel = asked.PayChannel, .Balance = player.gold};
         // Besides returning the code, buy fills in the payment fields of error, but only where
         // paying fails.
         error.errorCode = buy(player, asked, error);
         if (error.errorCode != 0) {
           wire::choose(reply, &CSChargeUnion::buyFinancialPlanErrorRsp) = std::move(error);
           return false;
         }
         wire::choose(reply, &CSChargeUnion::buyFinancialPlanRsp) =
             cspkg::CSBuyFinancialPlanRsp{.Balance = player.gold, .info = heldBy(player)};
         return true;
       });
    on(&CSPkgBody::chargePkg, &CSChargeUnion::runFinancialPlanReq,
       [this](Player& player, const cspkg::CSRunFinancialPlanReq& asked, cspkg::CSChargePkg& reply) {
         // One request pays one return. Who has missed several asks again until refused.
         if (const std::uint32_t error = payBack(player, asked.type)) {
           wire::choose(reply, &CSChargeUnion::runFinancialPlanErrorRsp).emplace().error = error;
           return false;
         }
         wire::choose(reply, &CSChargeUnion::runFinancialPlanRsp) =
             cspkg::CSRunFinancialPlanRsp{.Balance = player.gold, .info = heldBy(player)};
         return true;
       });
    on(&CSPkgBody::chargePkg, &CSChargeUnion::getFinancialPlanReq, &CSChargeUnion::getFinancialPlanRsp,
       [](Player& player, const cspkg::CSGetFinancialPlanReq&, cspkg::CSGetFinancialPlanRsp& plans) {
         plans.info = heldBy(player);
         return true;
       });
  }

  void begin(Player& player) override {
    if (roleOf(player.uin) != Role::Everything) return;
    // One can be bought again, one is due, one runs.
    const std::uint32_t now = world().now();
    // With 15 days between returns, the junior plan was due yesterday and the senior one pays its
    // last return tomorrow. The basic one has no returns left, which is what buy looks at before
    // it sells a type again.
    player.of<Held>().plans = {
        {.type = cspkg::CS_FINANCIAL_PLAN_TYPE_BASIC, .returnCountLeft = 0, .lastReturnTime = now - 9 * kDay},
        {.type = cspkg::CS_FINANCIAL_PLAN_TYPE_JUNIOR,
         .returnCountLeft = 5,
         .lastReturnTime = now - 16 * kDay},
        {.type = cspkg::CS_FINANCIAL_PLAN_TYPE_SENIOR,
         .returnCountLeft = 1,
         .lastReturnTime = now - 14 * kDay}};
  }

  void signIn(Player& player, cspkg::CSClubRsp& club) override { club.financialPlan = heldBy(player); }

 private:
  struct Held {
    static constexpr const char* kName = "plans";
    std::vector<CSFinancialPlanItem> plans;  // one of each type
    NLOHMANN_DEFINE_TYPE_INTRUSIVE_WITH_DEFAULT(Held, plans)
  };

  static cspkg::CSFinancialPlan heldBy(Player& player) { return {.items = player.of<Held>().plans}; }
  // The pointer leads into the player's vector, so it holds only until that vector grows or
  // shrinks. Null means the player has never had this type; a finished plan is still found.
  static CSFinancialPlanItem* find(Player& player, std::uint32_t type) {
    auto& plans = player.of<Held>().plans;
    const auto found = std::ranges::find(plans, type, &CSFinancialPlanItem::type);
    return found == plans.end() ? nullptr : &*found;
  }

  std::uint32_t buy(Player& player, const cspkg::CSBuyFinancialPlanReq& asked,
                    cspkg::CSBuyFinancialPlanErrorRsp& error) const {
    // This must come before kPlans is indexed, as the type is whatever the request says.
    if (asked.type >= kPlans.size()) return cspkg::CS_FINANCIAL_PLAN_ERROR_INVALID_TYPE;
    CSFinancialPlanItem* before = find(player, asked.type);
    if (before && before->returnCountLeft > 0) return cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_BOUGHT_THE_TYPE;
    const PlanRules& plan = kPlans[asked.type];
    // The channel is tested first, so a request with a channel other than 1 spends no coins.
    if (asked.PayChannel != 1 || !world().the<Coins>().spend(player, plan.price * Coins::kOne)) {
      error.PaymentResult = 2;
      error.PaymentErrCode = 1;
      error.PaymentErrMsg = Coins::kTooFew;
      return cspkg::CS_FINANCIAL_PLAN_ERROR_PAY_ERROR;
    }
    const CSFinancialPlanItem begun{
        .type = asked.type, .returnCountLeft = PlanRules::kReturns, .lastReturnTime = world().now()};
    // A finished plan is overwritten rather than joined by a second one: find returns the first
    // match, and would go on finding the finished one.
    if (before) {
      *before = begun;
    } else {
      player.of<Held>().plans.push_back(begun);
    }
    player.addToStorage(plan.furniture, 1);
    const bool male = player.character.sex == cspkg::CS_CHARACTER_SEX_MALE;
    // These gifts come with the purchase, not with the returns, and come again when a plan is
    // bought again. An outfit of 0 means there is none for this sex.
    if (const std::uint32_t outfit = male ? plan.mensOutfit : plan.womensOutfit) player.addOutfit(outfit);
    return 0;
  }

  std::uint32_t payBack(Player& player, std::uint32_t type) const {
    CSFinancialPlanItem* plan = find(player, type);
    if (!plan) return cspkg::CS_FINANCIAL_PLAN_ERROR_HAS_NOT_BUY_ANY_TYPE_YET;
    if (plan->returnCountLeft == 0) return cspkg::CS_FINANCIAL_PLAN_ERROR_RETURN_FINISHED;
    if (world().now() < PlanRules::dueTime(*plan)) return cspkg::CS_FINANCIAL_PLAN_ERROR_TIME_NOT_EXPIRED;
    --plan->returnCountLeft;
    // The next 15 days count from the due time, not from now, so late days are kept. Collected on
    // day 55, the returns of days 30 and 45 leave day 45 here, and the next is due on day 60.
    plan->lastReturnTime = PlanRules::dueTime(*plan);
    // The index needs no check here: types enter the list through buy, which tests the range, or
    // through begin, which names them.
    player.earn(0, kPlans[type].gold);
    return 0;
  }
};

const Joins<Plans> joins;

}  // namespace

}  // namespace velora::sandbox
