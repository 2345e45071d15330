/*
 * Turns an amount of gold into a price and into a purchase, and brings the result back as signals.
 * A purchase can be recognised in two ways, by the server's reply or by the player's gold having
 * grown by the amount bought, and both lead to the same ended signal. Screens therefore listen to
 * the signals before they call pay() or askBalance().
 */
#include "features/membership/Recharge.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "app/GameConfig.h"
#include "app/GameUser.h"
#include "app/UnsavedFurniture.h"
#include "features/membership/GiftRules.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/charge.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

using cspkg::CSChargeUnion;
using cspkg::CSPkgBody;

std::string successText(int gold, std::int64_t balance) {
  return "您获得了" + std::to_string(gold) + "金币，您现在拥有" + std::to_string(balance) + "金币";
}

void tellPresent() {
  GameUtil::showUIOK("充值有礼，100万钞票+钢管舞女郎已经发放到您的账户和仓库中，请查收哦");
}

}  // namespace

std::string Recharge::decimals(double number) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f", number);
  return text;
}

std::string Recharge::priceLine(int channel, int gold) {
  // The conversion to double comes before the division, so parts of a coin survive for the two
  // decimals.
  const double coins = double(gold) / GoldSale::kForCoin;
  // A channel other than Coins is priced in yuan at 0.91 for a coin: 30.00 coins read as 27.30
  // yuan.
  return channel == Coins ? "应付 " + decimals(coins) + " Z币(不足自动扣除Z点，1Z币=10Z点)"
                          : "应付 " + decimals(coins * 0.91) + " 元";
}

int Recharge::typed(std::string& text) {
  constexpr int kMost = GoldSale::kMost;
  // Text without leading digits gives 0. Just the upper end is limited here; pay() turns away what
  // is not positive.
  const int gold = std::min(std::atoi(text.c_str()), kMost);
  if (gold == kMost) text = std::to_string(gold);
  return gold;
}

void Recharge::pay(int channel, int gold) {
  // Must come before the casts to unsigned below, which would turn -1 into a huge amount.
  if (gold <= 0) return;
  constexpr std::uint32_t kAny = ~0u;  // the answer tells itself what went wrong
  act(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::chargeReq,
      {.PayChannel = static_cast<std::uint32_t>(channel),
       .gold = static_cast<std::uint32_t>(gold),
       .dnaKey = InterfaceMgr::g_user->dnaKey},
      &CSChargeUnion::chargeRsp,
      {.busy = &paying,
       .take =
           [this, gold](const cspkg::CSChargeRsp& reply) {
             if (reply.Result == 0) return bought(reply, gold);
             const std::string why = "[" + std::to_string(reply.ErrCode) + "]" + reply.ErrMsg;
             ended.send({false, reply.Result == 1 ? "需要先验证账号" : why});
           },
       .isDone =
           [this, gold, before = InterfaceMgr::g_user->clubGold,
            isFirst = rt::the<MemberGifts>().canGetFirstChargeGift] {
             // The gold before the purchase was captured when the request was made. With 200
             // before and 300 bought, exactly 500 counts as arrived.
             const std::uint32_t now = InterfaceMgr::g_user->clubGold;
             const bool came = now == before + static_cast<std::uint32_t>(gold);
             // The gift is announced when its flag was set before the purchase and is cleared by
             // now.
             if (came && isFirst && !rt::the<MemberGifts>().canGetFirstChargeGift) tellPresent();
             if (came) ended.send({true, successText(gold, now)});
             return came;
           },
       .over = [this](bool) { askBalance(); },
       .fine = kAny});
}

void Recharge::bought(const cspkg::CSChargeRsp& reply, int gold) {
  GameUser& user = *InterfaceMgr::g_user;
  // The reply carries the whole balance, so it replaces the player's gold and is not added to it.
  user.setGold(std::int64_t{reply.Balance});
  if (reply.Gift != 0) {
    tellPresent();
    rt::the<MemberGifts>().canGetFirstChargeGift = false;
    user.addMoney(FirstCharge::kMoney);
    receiveFurniture(FirstCharge::kFurniture, 1, reply.GiftDecorationTime);
  }
  // Sent last, because a listener may read the flag of the first gift, as UICharge does to hide
  // its picture.
  ended.send({true, successText(gold, reply.Balance)});
}

void Recharge::askBalance() {
  ask(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::balanceReq, {}, &CSChargeUnion::balanceRsp,
      [this](const cspkg::CSBalanceRsp* balance) {
        // Without an answer there is no signal, and the screens keep the figures they show.
        if (balance) balanceCame.send(*balance);
      });
}

void Recharge::goToWebPage() {
  const auto& config = InterfaceMgr::g_config->config;
  if (config.rechargePage.starts_with("https://")) {
    rt::Runtime::current().native().openAddress(
        config.rechargePage + "charge-coins.jsp?sid=" + config.rechargeToken + "&g_f=20000#pt=2&pid=1");
  } else {
    GameUtil::showUIOK(Servers::current().builtIn ? "夜店每升一级送1个Z币" : "敬请期待");
  }
}

}  // namespace velora
