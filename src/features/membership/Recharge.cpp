#include "features/membership/Recharge.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "app/UnsavedFurniture.h"
#include "features/membership/IMemberGifts.h"
#include "features/membership/charge.schema.h"
#include "runtime/Runtime.h"
#include "shell/GameUtil.h"

namespace velora {

namespace {

using cspkg::CSChargeUnion;
using cspkg::CSPkgBody;

constexpr int kGiftMoney = 1000000, kGiftFurniture = 30019;

std::string successText(int gold, std::int64_t balance) {
  return "您获得了" + std::to_string(gold) + "金币，您现在拥有" + std::to_string(balance) + "金币";
}

}  // namespace

std::string Recharge::decimals(double number) {
  char text[32];
  std::snprintf(text, sizeof text, "%.2f", number);
  return text;
}

std::string Recharge::priceLine(int channel, int gold) {
  return channel == Coins ? "应付 " + decimals(gold / 10.0) + " Z币(不足自动扣除Z点，1Z币=10Z点)"
                          : "应付 " + decimals(gold / 10.0 * 0.91) + " 元";
}

int Recharge::typed(std::string& text) {
  const int gold = std::min(std::atoi(text.c_str()), kMostGold);
  if (gold == kMostGold) text = std::to_string(gold);
  return gold;
}

bool Recharge::pay(int channel, int gold) {
  if (paying_ || gold <= 0) return false;
  paying_ = true;
  const std::uint32_t before = InterfaceMgr::g_user->clubGold;
  ask(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::chargeReq,
      {.PayChannel = static_cast<std::uint32_t>(channel),
       .gold = static_cast<std::uint32_t>(gold),
       .dnaKey = InterfaceMgr::g_user->dnaKey},
      &CSChargeUnion::chargeRsp, [this, gold, before](const cspkg::CSChargeRsp* reply, ServerReply::End end) {
        if (!reply && end != ServerReply::End::NotSent && end != ServerReply::End::Failed) {
          return InterfaceMgr::g_client->askOwned(scope_, [this, gold, before](const cspkg::CSClubRsp*) {
            paying_ = false;
            const std::uint32_t now = InterfaceMgr::g_user->clubGold;
            const bool came = now == before + static_cast<std::uint32_t>(gold);
            ended.send(came ? Outcome{Outcome::Bought, successText(gold, now)} : Outcome{Outcome::NoAnswer});
            askBalance();
          });
        }
        paying_ = false;
        if (!reply) return ended.send({Outcome::NoAnswer, {}});
        if (reply->Result == 0) return bought(*reply, gold);
        ended.send({Outcome::Failed, reply->Result == 1
                                         ? "需要先验证账号"
                                         : "[" + std::to_string(reply->ErrCode) + "]" + reply->ErrMsg});
      });
  return true;
}

void Recharge::bought(const cspkg::CSChargeRsp& reply, int gold) {
  GameUser& user = *InterfaceMgr::g_user;
  user.setGold(std::int64_t{reply.Balance});
  const bool withGift = reply.Gift != 0;
  if (withGift) {
    GameUtil::showUIOK("充值有礼，100万钞票+钢管舞女郎已经发放到您的账户和仓库中，请查收哦");
    rt::the<MemberGifts>().canGetFirstChargeGift = false;
    user.addMoney(kGiftMoney);
    receiveFurniture(kGiftFurniture, 1, reply.GiftDecorationTime);
  }
  ended.send({Outcome::Bought, successText(gold, reply.Balance), withGift});
  askBalance();
}

void Recharge::askBalance() {
  ask(scope_, &CSPkgBody::chargePkg, &CSChargeUnion::balanceReq, {}, &CSChargeUnion::balanceRsp,
      [this](const cspkg::CSBalanceRsp* balance) {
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
