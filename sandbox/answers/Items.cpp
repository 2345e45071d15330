// What can be bought for the bag: the items of resPackage.table that have a price.

#include <algorithm>

#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "sandbox/Answers.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSShopCmd;

class Items : public Answers {
 public:
  explicit Items(World& world) : Answers(world) {
    on(&CSPkgBody::shop, &CSShopCmd::dealMaterialReq,
       [this](Player& player, const cspkg::CSDealMaterialReq& asked, cspkg::CSShopPkg& reply) {
         return buy(player, asked, reply);
       });
  }

 private:
  /// All of it or nothing.
  bool buy(Player& player, const cspkg::CSDealMaterialReq& asked, cspkg::CSShopPkg& reply) const {
    constexpr std::uint32_t kMostOfAKind = 9999, kMostKinds = 300;
    const auto refuse = [&reply](auto member) {
      wire::choose(reply, member) = 0;
      return false;
    };
    if (!asked.sellGoodsInfo.empty()) return refuse(&CSShopCmd::padDealIdErrorRsp);
    cspkg::CSDealRsp deal;
    std::uint64_t money = 0, gold = 0;
    for (const auto& line : asked.buyGoodsInfo) {
      const auto& rows = world().tables().resPackage;
      const auto row = std::ranges::find(rows, line.ID, &cspkg::CSResPackage::id);
      const bool forGold = line.buyMethod == cspkg::CS_SHOP_BUY_METHOD_GOLD;
      const std::uint64_t price = row == rows.end() ? 0 : forGold ? row->priceInGold : row->priceInPaperMoney;
      const std::uint32_t count = std::max(line.number, line.newNumber);
      if (price == 0 || count == 0 || row->needlevel > player.level) {
        return refuse(&CSShopCmd::padDealIdErrorRsp);
      }
      (forGold ? gold : money) += price * count;
      player.addToBag(line.ID, count);
      if (player.inBag(line.ID) > kMostOfAKind || player.bag.items.size() > kMostKinds) {
        return refuse(&CSShopCmd::padDealIdErrorRsp);
      }
      deal.buySuccessGoodsId.push_back({.ID = line.ID, .number = line.number, .newNumber = count});
    }
    if (money > player.money) return refuse(&CSShopCmd::padDealErrorOfPaperMoneyRsp);
    if (!player.pay(money, gold)) return refuse(&CSShopCmd::padDealErrorOfGoldRsp);
    deal.totalMoneyInPaperLeft = wire::UInt64(std::uint64_t{player.money});
    deal.totalMoneyInGoldLeft = wire::UInt64(std::uint64_t{player.gold});
    wire::choose(reply, &CSShopCmd::dealRsp) = std::move(deal);
    return true;
  }
};

const Joins<Items> joins;

}  // namespace

}  // namespace velora::sandbox
