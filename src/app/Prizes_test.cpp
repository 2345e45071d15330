// Prizes of all kinds, and deals with the server.

#include "app/Prizes.h"

#include "app/AppTest.h"
#include "app/GDef.h"
#include "app/ItemDeals.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Deals : public AppTest {
 protected:
  Deals() {
    auto tables = levels(9);
    tables->resPackage = {{.id = 10601, .name = "柠檬"}, {.id = 12005, .name = "圣水"}};
    tables->packageCount = 2;
    tables->decoration = {{.ID = 20001, .Name = "舞池"}};
    tables->decorationCount = 1;
    tables->avatar = {{.id = 3, .name = "礼服"}};
    tables->avatarCount = 1;
    ResManager::onCSResource(tables);
    user.setGold(std::int64_t{50});
    reply = [this](const cspkg::CSPkg& asked) -> std::optional<cspkg::CSPkg> {
      if (asked.head.cmd != cspkg::CS_CMD_SHOP) return std::nullopt;
      deal = *wire::chosen(*asked.body.shop, &cspkg::CSShopCmd::dealMaterialReq);
      if (silent) return std::nullopt;
      auto made = command(cspkg::CS_CMD_SHOP);
      answer(made.body.shop.emplace());
      return made;
    };
  }
  void buy(std::vector<ItemToBuy> items) {
    sendBuyItemsVec(scope, items, BuyWith::Gold, [this](bool all) { heard += all ? "all " : "not all "; });
    ASSERT_TRUE(settle());
  }
  std::string told() const { return boxes.shown.empty() ? "" : boxes.shown.back().content; }

  bool silent = false;
  cspkg::CSDealMaterialReq deal;  // the last one
  std::function<void(cspkg::CSShopPkg&)> answer;
  std::string heard;
};

TEST_F(Deals, PrizesAreGivenAndNamed) {
  const struct {
    Prize prize;
    const char* name;
  } cases[] = {
      {{Prize::Gold, 0, 5}, "金币x5"},
      {{Prize::Money, 0, 9999}, "钞票9999"},
      {{Prize::Money, 0, 25'000}, "钞票2万"},
      {{Prize::Item, 10601, 3}, "柠檬x3"},
      {{Prize::Furniture, 20001, 2}, "舞池x2"},
      {{Prize::Outfit, 3, 1}, "礼服"},
      {{6, 0, 4}, "未知x4"},
  };
  std::vector<Prize> all;
  std::string names;
  for (const auto& c : cases) {
    EXPECT_EQ(nameOfPrize(c.prize), c.name);
    all.push_back(c.prize);
    names += (names.empty() ? "" : "、") + std::string(c.name);
  }
  Events events{EventDef::UI_UPDATE_BAG};
  EXPECT_EQ(grantPrizes(all), names);
  EXPECT_EQ(user.clubGold, 55u);
  EXPECT_EQ(user.clubMoney, 34'999u);
  EXPECT_EQ(user.getBagItem(10601)->number, 3u);
  EXPECT_EQ(user.getFrnNum(20001), 2);
  EXPECT_EQ(events.heard().size(), 1u);
}

TEST_F(Deals, ExtremePrizesAreHeldAtTheMost) {
  user.clubExp = INT32_MAX - 5;
  user.actorHP = 100;
  grantPrizes({{Prize::Experience, 0, UINT32_MAX}, {Prize::Stamina, 0, UINT32_MAX}});
  EXPECT_EQ(user.clubExp, INT32_MAX);
  EXPECT_EQ(user.actorHP, GDef::MAX_HP);
}

TEST_F(Deals, LargeCountsGoInSeveralLines) {
  answer = [](cspkg::CSShopPkg& shop) {
    auto& done = wire::choose(shop, &cspkg::CSShopCmd::dealRsp).emplace();
    done.buySuccessGoodsId = {{.ID = 10601, .newNumber = 255}, {.ID = 10601, .newNumber = 45}};
    done.buyErrorGoodsId = {12005};
    done.totalMoneyInGoldLeft = wire::UInt64(std::uint64_t{1} << 40);
    wire::makeReady(shop);
  };
  buy({{10601, 300}, {12005, 1}});
  ASSERT_EQ(deal.buyGoodsInfo.size(), 3u);
  EXPECT_EQ(deal.buyGoodsInfo[1].number, 45u);
  EXPECT_EQ(user.getBagItem(10601)->number, 300u);
  EXPECT_EQ(user.clubGold, 0xFFFFFFFFu) << "clamped, not cut";
  EXPECT_EQ(heard, "not all ");
  EXPECT_THAT(told(), HasSubstr("圣水"));
  asked.clear();
  buy({{10601, 129 * 255}});
  EXPECT_TRUE(asked.empty()) << "more than one deal can carry";
  EXPECT_EQ(boxes.shown.size(), 2u);
}

TEST_F(Deals, RefusalsAreTold) {
  const std::pair<cspkg::CSShopPkg, const char*> cases[] = {
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP}, "该物品无法购买"},
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_PAPER_MONEY_ERROR_RSP}, "钞票不足，不能购买！"},
      {{.shopCmdID = cspkg::CS_SHOP_CMD_DEAL_GOLD_ERROR_RSP}, "金币不足，不能购买！"}};
  for (const auto& [said, text] : cases) {
    answer = [said = said](cspkg::CSShopPkg& shop) {
      shop = said;
      shop.content.padDealIdErrorRsp = shop.content.padDealErrorOfPaperMoneyRsp =
          shop.content.padDealErrorOfGoldRsp = 0;
    };
    buy({{10601, 1}});
    EXPECT_EQ(told(), text);
  }
  EXPECT_EQ(heard, "not all not all not all ");
  EXPECT_EQ(user.clubGold, 50u);
  EXPECT_EQ(user.getBagItem(10601), nullptr);
}

}  // namespace
}  // namespace velora
