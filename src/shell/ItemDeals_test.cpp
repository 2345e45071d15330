// Deals with the server's shop.

#include "shell/ItemDeals.h"

#include "app/AppTest.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "tables/items.schema.h"
#include "ui/trelis/App.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::HasSubstr;

// Answers shop requests with whatever a test puts into `answer`, keeps the request for inspection
// and collects the results passed to the callback.
class Deals : public AppTest {
 protected:
  Deals() {
    trelis::App::init();
    auto tables = levels(9);
    tables->resPackage = {{.id = 10601, .name = "柠檬"}, {.id = 12005, .name = "圣水"}};
    tables->packageCount = 2;
    ResManager::onCSResource(tables);
    user.setGold(std::int64_t{50});
    reply = [this](const cspkg::CSPkg& asked) -> std::optional<cspkg::CSPkg> {
      // Commands other than the shop's are refused, so `answer` needs to know about deals alone.
      if (asked.head.cmd != cspkg::CS_CMD_SHOP) return refusal();
      deal = *wire::chosen(*asked.body.shop, &cspkg::CSShopCmd::dealMaterialReq);
      auto made = command(cspkg::CS_CMD_SHOP);
      answer(made.body.shop.emplace());
      return made;
    };
  }
  void buy(std::vector<ItemToBuy> items) {
    // Appended and not overwritten, so that a missing or doubled call would show as well.
    sendBuyItemsVec(scope, items, BuyWith::Gold, [this](bool all) { heard += all ? "all " : "not all "; });
    ASSERT_TRUE(settle());
  }
  std::string told() const { return boxes.shown.empty() ? "" : boxes.shown.back().content; }

  cspkg::CSDealMaterialReq deal;  // the last one
  std::function<void(cspkg::CSShopPkg&)> answer;
  std::string heard;
};

TEST_F(Deals, LargeCountsGoInSeveralLines) {
  answer = [](cspkg::CSShopPkg& shop) {
    auto& done = wire::choose(shop, &cspkg::CSShopCmd::dealRsp).emplace();
    // The purchase comes back in two lines, which have to add up to 300 in the bag, while the
    // other item fails and makes the deal a partial one.
    done.buySuccessGoodsId = {{.ID = 10601, .newNumber = 255}, {.ID = 10601, .newNumber = 45}};
    done.buyErrorGoodsId = {12005};
    // Lies above the 32-bit range. Cutting it to 32 bits would give 0, whereas the balance is
    // expected at the largest value.
    done.totalMoneyInGoldLeft = wire::UInt64(std::uint64_t{1} << 40);
    wire::makeReady(shop);
  };
  buy({{10601, 300}, {12005, 1}});
  // Two lines for the 300, 255 and 45, and one for the single item.
  ASSERT_EQ(deal.buyGoodsInfo.size(), 3u);
  EXPECT_EQ(deal.buyGoodsInfo[1].number, 45u);
  EXPECT_EQ(user.getBagItem(10601)->number, 300u);
  EXPECT_EQ(user.clubGold, 0xFFFFFFFFu) << "clamped, not cut";
  EXPECT_EQ(heard, "not all ");
  EXPECT_THAT(told(), HasSubstr("圣水"));
  asked.clear();
  // Makes 129 full lines, which send turns down before any request leaves.
  buy({{10601, 129 * 255}});
  EXPECT_TRUE(asked.empty()) << "more than one deal can carry";
  // One box names the failed item and the other says that the deal was too large.
  EXPECT_EQ(boxes.shown.size(), 2u);
}

TEST_F(Deals, RefusalsAreTold) {
  const std::pair<cspkg::CSShopPkg, const char*> cases[] = {
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP}, "该物品无法购买"},
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_PAPER_MONEY_ERROR_RSP}, "钞票不足，不能购买！"},
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_GOLD_ERROR_RSP}, ""}};  // offers the recharge
  for (const auto& [said, text] : cases) {
    answer = [said = said](cspkg::CSShopPkg& shop) {
      shop = said;
      // Fills the content of all three refusals, so the one that belongs to the command is present
      // in each case.
      shop.content.padDealIdErrorRsp = shop.content.padDealErrorOfPaperMoneyRsp =
          shop.content.padDealErrorOfGoldRsp = 0;
    };
    boxes.shown.clear();
    buy({{10601, 1}});
    EXPECT_EQ(told(), text);
  }
  EXPECT_EQ(heard, "not all not all not all ");
  // From here the shop command is refused too, so the answer names no reason that could be told.
  reply = [](const cspkg::CSPkg&) { return refusal(); };  // as from a full disk
  boxes.shown.clear();
  buy({{10601, 1}});
  EXPECT_EQ(told(), "") << "nobody knows whether it can be bought";
  // Covers all four deals: none of them may have touched the balance or the bag.
  EXPECT_EQ(user.clubGold, 50u);
  EXPECT_EQ(user.getBagItem(10601), nullptr);
}

}  // namespace
}  // namespace velora
