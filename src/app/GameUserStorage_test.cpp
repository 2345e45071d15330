// The bag, the storage, and dealing in furniture while the club is being furnished.

#include "app/AppTest.h"
#include "tables/club.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr std::uint32_t kSofa = 20001, kFountain = 20002, kTrophy = 20003, kNothing = 20004;

class StorageTest : public AppTest {
 protected:
  StorageTest() {
    auto tables = std::make_shared<cspkg::CSResourceRsp>();
    auto& rows = tables->decoration;
    rows.resize(3);
    rows[0].ID = kSofa;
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
    user.nVermoVip = 1;
  }
  using Balance = std::pair<std::uint32_t, std::uint32_t>;
  Balance balance() const { return {user.clubMoney, user.clubGold}; }
  void setBalance(std::uint32_t money, std::uint32_t gold) { user.clubMoney = money, user.clubGold = gold; }
};

TEST_F(StorageTest, TheBagHoldsOneEntryOfAKind) {
  struct Tips : IExchangeManager {
    std::vector<int> asked;
    void checkExchangeTips(int item) override { asked.push_back(item); }
  } exchange;
  InterfaceMgr::g_exchangeManager = &exchange;
  user.addToBag(7, 3);
  user.addToBag(7, 2, false);
  user.addToBag(8, 1);
  InterfaceMgr::g_exchangeManager = nullptr;
  EXPECT_THAT(exchange.asked, ElementsAre(7, 8));
  EXPECT_EQ(user.getBagItem(7)->number, 5u);
  user.removeFromBag(7, 4);
  EXPECT_EQ(user.getBagItem(7)->number, 1u);
  user.removeFromBag(7, 4);
  user.removeFromBag(9, 1);
  EXPECT_EQ(user.getBagItem(7), nullptr);
  EXPECT_EQ(user.bagItems.size(), 1u);
}

TEST_F(StorageTest, PiecesWithAnEndStandAlone) {
  Events events{EventDef::UI_UPDATE_STORAGE};
  user.addToStorage(kSofa, 1, 500);
  user.addToStorage(kSofa, 3, 0);
  user.addToStorage(kSofa, 2, 0);
  EXPECT_THAT(events.heard(), IsEmpty());
  user.addToStorage(kSofa, 1, 500, true);
  EXPECT_EQ(events.heard().size(), 1u);
  ASSERT_EQ(user.buildItems.size(), 3u);
  EXPECT_EQ(user.buildItems[1].number, 5u);
  EXPECT_EQ(user.getFrnNum(kSofa), 1);  // of the first entry

  EXPECT_FALSE(user.useStorageFrn(kSofa, 501));
  EXPECT_FALSE(user.useStorageFrn(kSofa, 0, 6));
  EXPECT_THAT(events.heard(), IsEmpty());
  EXPECT_TRUE(user.useStorageFrn(kSofa, 0, 5));
  EXPECT_TRUE(user.useStorageFrn(kSofa, 500));
  EXPECT_EQ(events.heard().size(), 2u);
  EXPECT_EQ(user.buildItems.size(), 1u);
  EXPECT_TRUE(user.isInStorage(kSofa));
  EXPECT_TRUE(user.useStorageFrn(kSofa, 500));
  EXPECT_FALSE(user.isInStorage(kSofa));
}

TEST_F(StorageTest, APurchaseTakesItsPrice) {
  const struct {
    std::uint32_t piece, money, gold;
    bool bought;
    Balance after;
  } cases[] = {{kSofa, 100, 0, true, {0, 0}},        {kSofa, 99, 50, false, {99, 50}},
               {kFountain, 0, 8, true, {0, 0}},      {kFountain, 500, 7, false, {500, 7}},
               {kTrophy, 500, 50, false, {500, 50}}, {kNothing, 500, 50, false, {500, 50}}};
  Events events{EventDef::UI_ADDCOMFORT, EventDef::UI_UPDATE_MONEY};
  for (const auto& c : cases) {
    setBalance(c.money, c.gold);
    EXPECT_EQ(user.buyFrn(c.piece), c.bought) << c.piece;
    EXPECT_EQ(balance(), c.after) << c.piece;
    EXPECT_EQ(events.heard().empty(), !c.bought) << c.piece;
  }
  EXPECT_THAT(user.buyListMoney, ElementsAre(kSofa));
  EXPECT_THAT(user.buyListGold, ElementsAre(kFountain));
}

TEST_F(StorageTest, WhatIsBoughtCanBeTakenBack) {
  setBalance(250, 10);
  int money = 0, gold = 0;  // the running totals of the screen
  struct Totals : IActionListener {
    std::function<void()> add;
    void onAction(const IEvent&) override { add(); }
  } totals;
  totals.add = [&] {
    money += user.selectPriceMoney;
    if (user.selectPriceMoney == 0) gold += user.selectPriceGold;
  };
  for (const auto id : {EventDef::UI_ADDCOMFORT, EventDef::UI_DELCOMFORT}) {
    EventCenter::instance().addActionListener(&totals, id);
  }
  for (const std::uint32_t piece : {kSofa, kFountain, kSofa}) ASSERT_TRUE(user.buyFrn(piece));
  EXPECT_EQ(balance(), Balance(50, 2));
  EXPECT_EQ(std::pair(money, gold), std::pair(-200, -8));
  user.removeInBuyListMoney(kSofa);
  user.removeInBuyListMoney(kFountain);  // was not bought with money
  user.removeInBuyListGold(kFountain);
  EXPECT_EQ(balance(), Balance(150, 10));
  EXPECT_EQ(std::pair(money, gold), std::pair(-100, 0));
  EXPECT_TRUE(user.isInBuyList(kSofa, true));
  EXPECT_FALSE(user.isInBuyList(kFountain, false));
}

TEST_F(StorageTest, WhatIsSoldComesBackForNothing) {
  for (const std::uint32_t piece : {kSofa, kFountain}) {
    const bool money = piece == kSofa;
    const auto sell = [&](int count, std::uint32_t endUseTime) {
      return money ? user.sellFrnMoney(piece, count, endUseTime) : user.sellFrnGold(piece, count, endUseTime);
    };
    setBalance(0, 0);
    ASSERT_TRUE(sell(1, 900));
    EXPECT_FALSE(user.canPayFrn(piece)) << "pieces with an end do not come back";
    ASSERT_TRUE(sell(1, 0));
    EXPECT_EQ(user.selectPriceMoney, 30);
    EXPECT_EQ(balance(), Balance(0, 0)) << "the server pays";
    EXPECT_EQ(user.dealsInMoney(), 60);
    EXPECT_TRUE(user.buyFrn(piece));
    EXPECT_EQ(balance(), Balance(0, 0));
    EXPECT_EQ(user.dealsInMoney(), 30);
    EXPECT_FALSE(user.buyFrn(piece));
    user.clearDeals();
  }
}

TEST_F(StorageTest, TheServersTotalStillHoldsWhatIsNotSaved) {
  setBalance(250, 10);
  user.clubTempMoney = 40;
  ASSERT_TRUE(user.buyFrn(kSofa) && user.buyFrn(kFountain) && user.sellFrn(kTrophy, 0));
  EXPECT_EQ(std::pair(user.dealsInMoney(), user.dealsInGold()),
            std::pair(std::int64_t{-70}, std::int64_t{-8}));
  user.setMoney(1000);
  user.setGold(std::int64_t{100});
  EXPECT_EQ(balance(), Balance(1000 - 40 - 100, 92));
  user.addGold(1);
  EXPECT_EQ(balance(), Balance(860, 93));
  EXPECT_TRUE(user.sellFrn(kSofa, 900)) << "an old one, not the one that was just bought";
  EXPECT_EQ(balance(), Balance(860, 93));
  EXPECT_TRUE(user.sellFrn(kSofa, 0)) << "takes the purchase back";
  EXPECT_EQ(balance(), Balance(960, 93));
  user.undoDeals();
  EXPECT_EQ(balance(), Balance(960, 101));
  EXPECT_FALSE(user.hasDeals());
}

TEST_F(StorageTest, AVisitBuysSoManyPiecesAtMost) {
  setBalance(100'000, 8);
  for (int i = 0; i < 128; ++i) ASSERT_TRUE(user.buyFrn(kSofa)) << i;
  EXPECT_FALSE(user.buyFrn(kFountain));
  EXPECT_EQ(balance(), Balance(87'200, 8));
  ASSERT_TRUE(user.sellFrnGold(kFountain, 1, 0));
  EXPECT_TRUE(user.buyFrn(kFountain)) << "taking back a sale is no purchase";
}

TEST_F(StorageTest, AVisitSellsSoManyPiecesAtMost) {
  EXPECT_TRUE(user.sellFrnMoney(kSofa, 100, 0));
  EXPECT_TRUE(user.sellFrnGold(kFountain, 27, 0));
  Events events{EventDef::UI_DELCOMFORT};
  EXPECT_FALSE(user.sellFrnMoney(kSofa, 2, 0));
  EXPECT_THAT(events.heard(), IsEmpty());
  EXPECT_TRUE(user.sellFrnMoney(kSofa, 1, 0));
  EXPECT_FALSE(user.sellFrnGold(kFountain, 1, 0));
  EXPECT_EQ(user.sellListMoney.size() + user.sellListGold.size(), 128u);
  user.removeInSellListGold(kFountain);
  EXPECT_TRUE(user.sellFrnGold(kFountain, 1, 0));
}

}  // namespace
}  // namespace velora
