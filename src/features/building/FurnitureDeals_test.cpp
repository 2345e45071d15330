/*
 * Checks the books that FurnitureDeals keeps while a club is being furnished. Each test sets the
 * player's balance by hand, deals in a few pieces, and compares two things: the balance, which
 * purchases change at once, and the total of purchases and sales, where unpaid sales show up too.
 * The fixture fills a small furniture table first, because prices are looked up by piece id.
 */
#include "features/building/FurnitureDeals.h"

#include "app/AppTest.h"
#include "app/TimeUtil.h"
#include "tables/club.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// The first three get a row in the table; kNothing has none, so it stands for an unknown id.
constexpr std::uint32_t kSofa = 20001, kFountain = 20002, kTrophy = 20003, kNothing = 20004;

class DealsTest : public AppTest {
 protected:
  // The sofa can be bought for 100 in paper money, the fountain for 8 gold, and the trophy not at
  // all. All three sell for 30 in paper money, even the one bought with gold.
  DealsTest() {
    auto tables = std::make_shared<cspkg::CSResourceRsp>();
    auto& rows = tables->decoration;
    rows.resize(3);
    rows[0].ID = kSofa;
    rows[0].Name = "沙发";
    rows[0].CanBuyInPaperMoney = 1;
    rows[0].BuyPriceInPaperMoney = 100;
    rows[0].buyPriceInVermoVIP = 1;  // of a service that this edition does not know
    rows[1].ID = kFountain;
    rows[1].CanBuyInGold = 1;
    rows[1].BuyPriceInGold = 8;
    rows[2].ID = kTrophy;
    for (auto& row : rows) {
      row.SellPriceInPaperMoney = 30;
      row.ComfortAddition = 5;
    }
    tables->decorationCount = 3;
    ResManager::onCSResource(tables);
    // The player has the membership that the sofa's price of 1 belongs to. A purchase that took
    // that price would leave 99 of 100, and the tests would notice.
    user.nVermoVip = 1;
  }
  /// What all purchases and sales come to, in money and gold.
  std::pair<int, int> sum() const {
    return {static_cast<int>(deals.dealsInMoney()), static_cast<int>(deals.dealsInGold())};
  }
  FurnitureDeals deals;
  using Balance = std::pair<std::uint32_t, std::uint32_t>;
  Balance balance() const { return {user.clubMoney, user.clubGold}; }
  void setBalance(std::uint32_t money, std::uint32_t gold) { user.clubMoney = money, user.clubGold = gold; }
};

TEST_F(DealsTest, APurchaseTakesItsPrice) {
  const struct {
    std::uint32_t piece, money, gold;
    bool bought;
    Balance after;
  } cases[] = {{kSofa, 100, 0, true, {0, 0}},        {kSofa, 99, 50, false, {99, 50}},
               {kFountain, 0, 8, true, {0, 0}},      {kFountain, 500, 7, false, {500, 7}},
               {kTrophy, 500, 50, false, {500, 50}}, {kNothing, 500, 50, false, {500, 50}}};
  // The cases share one FurnitureDeals and one listener. A refusal that follows a purchase expects
  // silence, so heard() has to give what came since it was last asked.
  Events events{EventDef::UI_ADDCOMFORT, EventDef::UI_UPDATE_MONEY};
  for (const auto& c : cases) {
    setBalance(c.money, c.gold);
    EXPECT_EQ(deals.buyFrn(c.piece), c.bought) << c.piece;
    EXPECT_EQ(balance(), c.after) << c.piece;
    EXPECT_EQ(events.heard().empty(), !c.bought) << c.piece;
  }
  EXPECT_THAT(deals.buyListMoney, ElementsAre(kSofa));
  EXPECT_THAT(deals.buyListGold, ElementsAre(kFountain));
}

// 250 less two sofas is 50, and 10 gold less a fountain is 2. Giving back one sofa and the
// fountain leaves 150 and 10, with one sofa of 100 still owed.
TEST_F(DealsTest, WhatIsBoughtCanBeTakenBack) {
  setBalance(250, 10);
  for (const std::uint32_t piece : {kSofa, kFountain, kSofa}) ASSERT_TRUE(deals.buyFrn(piece));
  EXPECT_EQ(balance(), Balance(50, 2));
  EXPECT_EQ(sum(), std::pair(-200, -8));
  for (const std::uint32_t piece : {kSofa, kFountain}) ASSERT_TRUE(deals.sellFrn(piece, 0));
  EXPECT_EQ(balance(), Balance(150, 10));
  EXPECT_EQ(sum(), std::pair(-100, 0));
  EXPECT_TRUE(deals.isInBuyList(kSofa, true));
  EXPECT_FALSE(deals.isInBuyList(kFountain, false));
}

// The sale would bring 30. With 69 that makes 99, one short of the sofa, so money is lacking; with
// 70 it makes exactly 100, so saving first is enough.
TEST_F(DealsTest, WhoCouldPayWithWhatSalesBringIsToldToSaveFirst) {
  setBalance(69, 0);
  ASSERT_TRUE(deals.sellFrn(kFountain, 0));
  EXPECT_EQ(deals.mayPay(kSofa).lacks, Obstacle::Money);
  setBalance(70, 0);
  EXPECT_THAT(deals.mayPay(kSofa).text, testing::HasSubstr("请先点保存"));
  setBalance(100, 0);
  EXPECT_FALSE(deals.mayPay(kSofa));
}

// At 1101 the sofa's end of 1100 has passed, the fountain's 1200 has not, and 0 means no end. Two
// sales of 30 remain, and a second call finds nothing more to tell.
TEST_F(DealsTest, WhatWentBackSinceItWasSoldIsToldAndBringsNothing) {
  TimeUtil::adjustServerTime(1000);
  ASSERT_TRUE(deals.sellFrn(kSofa, 1100) && deals.sellFrn(kFountain, 1200) && deals.sellFrn(kTrophy, 0));
  TimeUtil::adjustServerTime(1101);
  deals.dropOver();
  EXPECT_EQ(deals.dealsInMoney(), 60);
  EXPECT_THAT(boxes.said, ElementsAre(testing::StartsWith("沙发的使用期限到了")));
  deals.dropOver();
  EXPECT_EQ(boxes.said.size(), 1u);
}

// The balance is 0 throughout, so a purchase can succeed only as the return of a sale. The sale
// that ends at 900 can't be returned; the one without an end can, once. That takes the total from
// 60 to 30, and the next attempt fails.
TEST_F(DealsTest, WhatIsSoldComesBackForNothing) {
  for (const std::uint32_t piece : {kSofa, kFountain}) {
    setBalance(0, 0);
    ASSERT_TRUE(deals.sellFrn(piece, 900));
    EXPECT_TRUE(deals.mayPay(piece)) << "pieces with an end do not come back";
    ASSERT_TRUE(deals.sellFrn(piece, 0));
    EXPECT_EQ(balance(), Balance(0, 0)) << "the server pays";
    EXPECT_EQ(deals.dealsInMoney(), 60);
    EXPECT_TRUE(deals.buyFrn(piece));
    EXPECT_EQ(balance(), Balance(0, 0));
    EXPECT_EQ(deals.dealsInMoney(), 30);
    EXPECT_FALSE(deals.buyFrn(piece));
    deals.clearDeals();
  }
}

// The new total of 1000 is lowered by the 40 of clubTempMoney and the unsaved sofa's 100, giving
// 860; the trophy's 30 is left out until the server pays it. Undoing at the end gives back the
// fountain's 8 gold, 93 to 101, while dropping the sales leaves the balance alone.
TEST_F(DealsTest, TheServersTotalStillHoldsWhatIsNotSaved) {
  setBalance(250, 10);
  user.clubTempMoney = 40;
  ASSERT_TRUE(deals.buyFrn(kSofa) && deals.buyFrn(kFountain) && deals.sellFrn(kTrophy, 0));
  EXPECT_EQ(sum(), std::pair(-70, -8));
  user.setMoney(1000);
  user.setGold(std::int64_t{100});
  EXPECT_EQ(balance(), Balance(1000 - 40 - 100, 92));
  user.addGold(1);
  EXPECT_EQ(balance(), Balance(860, 93));
  EXPECT_TRUE(deals.sellFrn(kSofa, 900)) << "an old one, not the one that was just bought";
  EXPECT_EQ(balance(), Balance(860, 93));
  EXPECT_TRUE(deals.sellFrn(kSofa, 0)) << "takes the purchase back";
  EXPECT_EQ(balance(), Balance(960, 93));
  deals.undoDeals();
  EXPECT_EQ(balance(), Balance(960, 101));
  EXPECT_FALSE(deals.hasDeals());
}

// 128 sofas cost 12,800. The 8 gold would still pay for the fountain, so it is the limit that
// refuses it.
TEST_F(DealsTest, AVisitBuysSoManyPiecesAtMost) {
  setBalance(100'000, 8);
  for (int i = 0; i < 128; ++i) ASSERT_TRUE(deals.buyFrn(kSofa)) << i;
  EXPECT_FALSE(deals.buyFrn(kFountain));
  EXPECT_EQ(balance(), Balance(87'200, 8));
  ASSERT_TRUE(deals.sellFrn(kFountain, 0));
  EXPECT_TRUE(deals.buyFrn(kFountain)) << "taking back a sale is no purchase";
}

// The two kinds alternate, 64 of each, so the limit counts sales for money and for gold together.
TEST_F(DealsTest, AVisitSellsSoManyPiecesAtMost) {
  for (int i = 0; i < 128; ++i) ASSERT_TRUE(deals.sellFrn(i % 2 ? kSofa : kFountain, 0)) << i;
  Events events{EventDef::UI_DELCOMFORT};
  EXPECT_FALSE(deals.sellFrn(kSofa, 0));
  EXPECT_THAT(events.heard(), IsEmpty());
  setBalance(100, 0);
  EXPECT_TRUE(deals.buyFrn(kSofa) && deals.sellFrn(kSofa, 0)) << "one that came back can go again";
}

}  // namespace
}  // namespace velora
