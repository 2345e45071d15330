// Buying and selling things of the bag, by their rows in resPackage.table.
//
// A deal is refused as a whole when it names something that isn't sold for that money, or when the player
// can't pay for all of it. What the player may not have yet, or has no room for, fails alone.

#include <algorithm>

#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/Closeness.h"

namespace velora::sandbox {

namespace {

using cspkg::CSPkgBody;
using cspkg::CSShopCmd;

// One request can both buy and sell. Buying is settled first, so what the sales of a request bring
// can't pay for its purchases.
class Items : public Answers {
 public:
  explicit Items(World& world) : Answers(world) {
    on(&CSPkgBody::shop, &CSShopCmd::dealMaterialReq,
       [this](Player& player, const cspkg::CSDealMaterialReq& asked, cspkg::CSShopPkg& reply) {
         return deal(player, asked, reply);
       });
  }

 private:
  bool deal(Player& player, const cspkg::CSDealMaterialReq& asked, cspkg::CSShopPkg& reply) const {
    // Picks the error member that the reply carries and returns false, so that a refusal is a
    // single return.
    const auto refuse = [&reply](auto member) {
      wire::choose(reply, member) = 0;
      return false;
    };
    cspkg::CSDealRsp deal;
    std::uint64_t money = 0, gold = 0;
    for (const auto& line : asked.buyGoodsInfo) {
      const auto* row = rowOf(line.ID);
      const bool forGold = line.buyMethod == cspkg::CS_SHOP_BUY_METHOD_GOLD;
      const std::uint64_t price = !row ? 0 : forGold ? row->priceInGold : row->priceInPaperMoney;
      // The larger of the two numbers counts: 3 and 0 make 3, 2 and 5 make 5. The reply repeats
      // number as it was asked and gives the count really used in newNumber.
      const std::uint32_t count = std::max(line.number, line.newNumber);
      // An unknown row has got the price 0 above, so this line also keeps the *row below from a
      // null pointer.
      if (price == 0 || count == 0) return refuse(&CSShopCmd::padDealIdErrorRsp);
      if (!mayHave(player, *row) || !player.hasRoomFor(line.ID, count)) {
        deal.buyErrorGoodsId.push_back(line.ID);
        continue;
      }
      (forGold ? gold : money) += price * count;
      // Added within the loop, so that hasRoomFor meets the bag with the earlier lines of the same
      // deal in it.
      player.addToBag(line.ID, count);
      deal.buySuccessGoodsId.push_back({.ID = line.ID, .number = line.number, .newNumber = count});
    }
    // Paper money is tested alone first. When pay fails after that, it is the gold that is short,
    // and each refusal names the right money.
    if (!player.has(money)) return refuse(&CSShopCmd::padDealErrorOfPaperMoneyRsp);
    if (!player.pay(money, gold)) return refuse(&CSShopCmd::padDealErrorOfGoldRsp);

    for (const auto& line : asked.sellGoodsInfo) {
      const auto* row = rowOf(line.ID);
      const std::uint32_t count = std::max(line.number, line.newNumber);
      // takeFromBag stands last because it changes the bag: a line that fails for another reason
      // takes nothing out.
      if (!row || !row->canRecycle || count == 0 || !player.takeFromBag(line.ID, count)) {
        deal.sellErrorGoodsId.push_back(line.ID);
        continue;
      }
      player.earn(std::uint64_t{row->recyclePrice} * count);
      deal.sellSuccessGoodsId.push_back({.ID = line.ID, .number = line.number, .newNumber = count});
    }
    // Read after both loops, so that the balances include what was paid and what the sales
    // brought.
    deal.totalMoneyInPaperLeft = wire::UInt64(std::uint64_t{player.money});
    deal.totalMoneyInGoldLeft = wire::UInt64(std::uint64_t{player.gold});
    wire::choose(reply, &CSShopCmd::dealRsp) = std::move(deal);
    return true;
  }

  const cspkg::CSResPackage* rowOf(std::uint32_t id) const { return world().row<cspkg::CSResPackage>(id); }

  // Seeds also ask for closeness: a seed with dearLevel 3 fails while the player's highest is 2.
  // What has no row among the seeds needs the level alone.
  bool mayHave(Player& player, const cspkg::CSResPackage& item) const {
    if (item.needlevel > player.level) return false;
    const auto seeds = world().rows<cspkg::CSResSeed>();
    const auto seed = std::ranges::find(seeds, item.id, &cspkg::CSResSeed::id);
    return seed == seeds.end() || seed->dearLevel <= world().the<Closeness>().highest(player);
  }
};

const Joins<Items> joins;

}  // namespace

}  // namespace velora::sandbox
