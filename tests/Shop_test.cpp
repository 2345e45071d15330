// Shop, bag, wardrobe and trader, played: after each deed the game and the world have the same.

#include "actors/Actor.h"
#include "actors/HeadIcon.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/shop/BuyItemWindow.h"
#include "features/shop/ExchangeManager.h"
#include "features/shop/dressUp.h"
#include "sandbox/Answers.h"
#include "shell/HudButton.h"
#include "shell/ItemDeals.h"
#include "shell/legacy/UIManager.h"
#include "tables/ResManager.h"
#include "tables/figures.schema.h"
#include "tests/Playing.h"
#include "ui/trelis/List.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// Plays purchases, sales, outfits and trades and then compares two strings: inGame(), made from
// what the game holds, and inWorld(), made the same way from the sandbox world. Some deeds go
// through the windows, others call the managers directly. enter() must come first, since it sets
// the uin by which change() and inWorld() find the player. What change() does happens in the world
// alone, so a test has to restart the game or get an answer from the server before both sides can
// agree. The later tests spoil the server's answers and expect the two to meet all the same.
class Shopping : public testing::Test {
 protected:
  void enter(const std::string& account) {
    uin = static_cast<std::uint32_t>(std::stoul(account));
    ASSERT_TRUE(game.enterClub(account));
  }
  void change(const std::function<void(sandbox::Player&)>& change) {
    game.servers->game.change([&](sandbox::World& world) { change(world.player(uin)); });
  }
  void open(const char* hudButton, const char* title) {
    // Presses the HUD button by name and then waits for the window's title, so the taps that
    // follow find the window there.
    HudButton::press(hudButton);
    ASSERT_TRUE(game.until([&] { return game.sees(title); }));
    game.settle();
  }
  void tap(const char* name) {
    ASSERT_TRUE(game.tap(name));
    game.settle();
  }

  template <class Items>
  static std::string list(const Items& items) {
    // Adds up stacks of the same id and sorts them, so neither the order nor the splitting of
    // stacks counts. Two stacks of 10501 with 1 and 2 give " 10501x3".
    std::map<std::string, std::uint32_t> all;
    for (const auto& item : items) all[std::to_string(item.id)] += item.number;
    std::string text;
    for (const auto& [id, count] : all) text += " " + id + "x" + std::to_string(count);
    return text;
  }
  // Keeps the order of the list, unlike list(), so here both sides must agree on the order too.
  // Wearing 18, with 18 ending at 500 as the only outfit, gives " wears 18 of 18@500".
  static std::string outfits(const cspkg::CSCharacter& character) {
    std::string text = " wears " + std::to_string(character.avatarId) + " of";
    for (const auto& each : character.list) {
      text += " " + std::to_string(each.avatarId) + "@" + std::to_string(each.endUseTime);
    }
    return text;
  }
  /// What the player has, by the game and by the world. Paper money comes in by itself where there are
  /// guests, so it only counts for a new player.
  std::string inGame() const {
    // The order and the words here must match inWorld() exactly, since the tests compare the
    // finished strings.
    const GameUser& user = *InterfaceMgr::g_user;
    return (uin == 10001 ? std::to_string(user.clubMoney) : "") + " " + std::to_string(user.clubGold) + " " +
           std::to_string(user.partyData.credit) + " bag" + list(user.bagItems) + " storage" +
           list(user.buildItems) + outfits(rt::the<dressUp>().character()) + " charm " +
           std::to_string(dressUp::getCharm()) + " comfort " + std::to_string(user.clubComfort);
  }
  std::string inWorld() {
    std::string all;
    game.servers->game.change([&](sandbox::World& world) {
      sandbox::Player& player = world.player(uin);
      cspkg::CSClubRsp club;
      // Has every part of the world fill in a sign-in reply as if the player came in now. The
      // total charm is taken from that reply.
      for (const auto& each : world.answers()) each->signIn(player, club);
      all = (uin == 10001 ? std::to_string(player.money) : "") + " " + std::to_string(player.gold) + " " +
            std::to_string(player.credit) + " bag" + list(player.bag.items) + " storage" +
            list(player.storage.items) + outfits(player.character) + " charm " +
            std::to_string(club.partyData.totalCharm) + " comfort " + std::to_string(world.comfort(player));
    });
    return all;
  }

  Playing game;
  std::uint32_t uin = 0;
};

TEST_F(Shopping, BuysUsesAndSells) {
  enter("10001");
  change([](sandbox::Player& player) { player.stamina = 10; });
  open("button_shop", "商 城");
  tap("tab_main/item1");
  tap("item0/button_buy");
  EXPECT_TRUE(game.sees("体力药水"));
  // The window starts at one, so a single tap on button_add buys two.
  tap("button_add");
  tap("BuyItemWindow/button_OK");
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(10501)->number, 2u);
  EXPECT_EQ(inGame(), inWorld());
  tap("btn_close");

  open("button_item", "我的物品");
  tap("goods_list/item0");
  tap("button_use");
  tap("goods_list/item0");
  tap("button_use");
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(10501), nullptr);
  // From the 10 set at the start, two potions lead to 110.
  EXPECT_EQ(InterfaceMgr::g_user->actorHP, 110);
  EXPECT_EQ(inGame(), inWorld());
  change([](sandbox::Player& player) { player.addToBag(10601, 5); });
  // The five things were put in the bag behind the game's back; signing in again makes it read
  // them.
  game.restart();
  enter("10001");
  open("button_item", "我的物品");
  tap("goods_list/item0");
  tap("button_sell");
  tap("button_add");
  tap("BuyItemWindow/button_OK");
  // Two of the five were sold, which leaves three.
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(10601)->number, 3u);
  EXPECT_TRUE(game.sees("出售成功，获得200钞票"));
  EXPECT_EQ(inGame(), inWorld());
}

TEST_F(Shopping, NothingIsChosenAfterTheLastOfAThingWasUsed) {
  constexpr std::uint32_t kPotion = 10501, kCard = 11005;
  enter("10001");
  change([](sandbox::Player& player) {
    player.stamina = 10;
    // With only a potion and a card in the bag, the card moves into the first place once the
    // potion is used up. The choice must not pass to it.
    player.bag.items.clear();
    for (const std::uint32_t item : {kPotion, kCard}) player.addToBag(item, 1);
  });
  game.restart();
  enter("10001");
  open("button_item", "我的物品");
  tap("goods_list/item0");
  tap("button_use");
  EXPECT_EQ(InterfaceMgr::g_user->getBagItem(kPotion), nullptr);
  EXPECT_TRUE(game.sees("请选择物品"));
  // Calls game.tap() directly, because it does not matter here whether the button can be tapped at
  // all. What counts is that the card is still there.
  game.tap("button_use");
  game.settle();
  EXPECT_TRUE(InterfaceMgr::g_user->getBagItem(kCard));
  EXPECT_EQ(inGame(), inWorld());
}

TEST_F(Shopping, BuysFurnitureIntoTheStorage) {
  enter("88888");
  // Kept to show that bought furniture goes to the storage and leaves the furnished club as it
  // was.
  const auto standing = InterfaceMgr::g_map->getDecoration();
  open("button_shop", "商 城");
  const auto& floor = *game.control<trelis::List>("list_goods")->items().front();
  // Aims at the button of this very item, with its bounds turned into stage coordinates.
  game.tapAt(floor.child("button_buy")->boundsIn(game.runtime->stage()).centre());
  game.settle();
  tap("button_add");
  tap("BuyItemWindow/button_OK");
  EXPECT_TRUE(game.sees("购买成功，已经放入到你的仓库中哦！"));
  EXPECT_EQ(InterfaceMgr::g_user->getFrnNum(20005), 2);
  EXPECT_EQ(InterfaceMgr::g_map->getDecoration(), standing);
  change([&](sandbox::Player& player) { EXPECT_EQ(player.decoration.items.size(), standing.items.size()); });
  EXPECT_EQ(inGame(), inWorld());
  tap("btn_close");

  open("button_item", "我的物品");
  tap("goods_list/item0");
  tap("button_goToStorage");
  EXPECT_TRUE(game.until([&] { return game.control("BuildingHud") != nullptr; }));
  game.pass(1000);
  game.settle();
  EXPECT_TRUE(game.sees("黄金舞池")) << "the storage is open";
}

TEST_F(Shopping, SellsNoMoreFurnitureThanTheClubMayHold) {
  constexpr std::uint32_t kTower = 30101;
  enter("88888");
  const auto buy = [&] { BuyItemWindow::buyFurniture(kTower); };
  buy();
  game.settle();
  // Holding the button drives the number up until the window allows no more.
  ASSERT_TRUE(game.hold("button_add", 5000));
  game.settle();
  tap("BuyItemWindow/button_OK");
  const int bought = user().getFrnNum(kTower);
  EXPECT_GT(bought, 1);
  // The limit of 12 counts what already stands in the club together with what was just bought into
  // the storage.
  EXPECT_EQ(bought + FurnitureKind::of(Furniture::FRN_TYPE_LUXURY, 1)->countIn(map().furnitureRows()), 12);
  // At the limit there is nothing left to choose, so only the notice comes and no window.
  buy();
  game.settle();
  EXPECT_FALSE(game.control("BuyItemWindow"));
  EXPECT_TRUE(game.sees("您目前只能放置")) << game.texts();
}

TEST_F(Shopping, WearsWhatWasBoughtUntilItsTimeIsOver) {
  enter("55555");
  open("button_shop", "商 城");
  EXPECT_TRUE(game.sees("限7天"));
  tap("button_actBuy");
  EXPECT_TRUE(game.sees("可以穿7天，是否确定购买"));
  tap("button_ok");
  EXPECT_EQ(rt::the<dressUp>().avatarId(), 18u) << "the front page's outfit for women";
  EXPECT_TRUE(game.sees("已拥有")) << "nobody is offered what they own";
  EXPECT_EQ(inGame(), inWorld());
  tap("btn_close");
  open("button_daban", "打 扮");
  tap("list_clothes/item5");
  EXPECT_TRUE(game.sees("霓虹猫女—未拥有"));
  tap("item5/btn_buy");
  EXPECT_TRUE(game.sees("购买服装"));
  EXPECT_FALSE(game.sees("霓虹猫女—未拥有")) << "no tip lies over a box";
  tap("BuySuitItemWindow/button_close");
  tap("tab_main/item1");
  tap("list_clothes/item0");
  tap("button_ok");
  EXPECT_TRUE(game.sees("保存成功"));
  EXPECT_EQ(inGame(), inWorld());
  // Eight days in milliseconds, 11,520 minutes of 60,000 each, which is one day more than the
  // outfit lasts.
  game.sleep(8 * 24 * 60 * std::int64_t{60'000});
  EXPECT_TRUE(game.until([] { return !rt::the<dressUp>().getAvatarInfo(18); }, 70));
  // The expired outfit must be gone on both sides, and both must agree on what is worn in its
  // place.
  EXPECT_EQ(outfits(rt::the<dressUp>().character()), [this] {
    std::string all;
    change([&](sandbox::Player& player) { all = outfits(player.character); });
    return all;
  }());
}

TEST_F(Shopping, TheOutfitThatWasChosenLastIsWornInTheEnd) {
  enter("10001");
  change([](sandbox::Player& player) { player.gold = 9999; });
  // The gold was changed only in the world; the timer's reply brings it to the game without a
  // restart.
  InterfaceMgr::g_client->sendTimerReq();
  game.settle();
  dressUp& wardrobe = rt::the<dressUp>();
  std::vector<std::uint32_t> bought;
  for (const auto& row : ResManager::rows<cspkg::CSResAvatar>()) {
    // Passes over rows for which mayBuy() returns something, and all rows once two outfits are
    // bought.
    if (bought.size() == 2 || wardrobe.mayBuy(row, dressUp::Gold)) continue;
    wardrobe.buy(row, dressUp::Gold, true);
    ASSERT_TRUE(game.until([&] { return wardrobe.getAvatarInfo(row.id) != nullptr; }));
    bought.push_back(row.id);
  }
  ASSERT_EQ(bought.size(), 2u);
  game.settle();
  EXPECT_EQ(wardrobe.avatarId(), bought.back());
  // Both choices go out without waiting for an answer. The reply to the first must not undo the
  // second.
  for (const std::uint32_t each : bought) wardrobe.saveSelect(each);
  game.settle();
  EXPECT_EQ(wardrobe.avatarId(), bought.back());
  EXPECT_EQ(inGame(), inWorld());
}

TEST_F(Shopping, TradesWithTheTrader) {
  enter("10001");
  // Twenty of each material cover the five trades below.
  change([](sandbox::Player& player) { player.addToBag(10601, 20), player.addToBag(10605, 20); });
  game.restart();
  enter("10001");
  const auto trader = InterfaceMgr::g_map->addActor(92, kEntrance, 0).as<Actor>();
  trader->gotoState(ActorStateID::STATE_GOTODRINK);
  // The condition also acts: each time it is asked it clicks whatever icon the trader has, until
  // the exchange window is open.
  ASSERT_TRUE(game.until([&] {
    const Ref<HeadIcon> icon = trader->getHeadIcon();
    if (icon) icon->onClick();  // the drink that he orders does nothing
    return static_cast<bool>(InterfaceMgr::g_ui->getUI(UIDefines::UIID_EXCHANGE));
  }));
  game.settle();
  for (int i = 0; i < 5; ++i) {
    rt::the<ExchangeManager>().sendExchange(1);
    // Trades need ExchangeManager::kLock between them, or the next one would fall into the lock of
    // the one before.
    game.pass(ExchangeManager::kLock);
    game.settle();
  }
  EXPECT_EQ(rt::the<ExchangeManager>().getExchangeCount(1), 5);
  EXPECT_EQ(rt::the<ExchangeManager>().getExchangeComfort(), 5) << "a copper cup";
  EXPECT_EQ(inGame(), inWorld());
  // After a restart the comfort can only come from the world, so this shows that the trades were
  // kept there.
  game.restart();
  enter("10001");
  EXPECT_EQ(rt::the<ExchangeManager>().getExchangeComfort(), 5);
  EXPECT_EQ(inGame(), inWorld());
}

TEST_F(Shopping, LostAnswersLoseNothing) {
  enter("88888");
  // The server does what it was asked for, or not, and its answer never comes.
  const struct {
    // `deed` is what the game asks for, and `done` makes the same change directly in the world,
    // for the case that the server did act. Its amounts must fit the deed: three of 10501 cost 6
    // gold.
    int command;
    std::function<void()> deed;
    std::function<void(sandbox::Player&)> done;
  } cases[] = {
      {cspkg::CS_CMD_SHOP,
       [] {
         sendBuyItemsVec(InterfaceMgr::g_ui->scope, {{10501, 3}}, BuyWith::Gold);
       },
       [](sandbox::Player& player) {
         player.addToBag(10501, 3);
         player.pay(0, 6);
       }},
      {cspkg::CS_CMD_USEITEM, [] { InterfaceMgr::g_bag->useItem(10501); },
       [](sandbox::Player& player) { player.takeFromBag(10501, 1); }},
      {cspkg::CS_CMD_CHARACTER,
       [] { rt::the<dressUp>().buy(*ResManager::row<cspkg::CSResAvatar>(12), dressUp::Gold, true); },
       [](sandbox::Player& player) {
         player.addOutfit(12);
         player.pay(0, 30);
       }},
      {cspkg::CS_CMD_EXCHANGE_PRIZE, [] { rt::the<ExchangeManager>().sendExchange(1); },
       [](sandbox::Player& player) { player.takeFromBag(10601, 2); }},
  };
  for (const auto& c : cases) {
    // The round in which nothing was done comes first, so that the second still starts from a
    // player without outfit 12.
    for (const bool done : {false, true}) {
      game.servers->game.behave(c.command, sandbox::GameServer::Manner::Silent);
      c.deed();
      if (done) change(c.done);
      // Stays long enough for the game to give up waiting and look at what the world really holds.
      game.settle(40);
      game.servers->game.behave(c.command, sandbox::GameServer::Manner::Answering);
      EXPECT_EQ(inGame(), inWorld()) << c.command << (done ? " done" : " not done");
    }
  }
}

TEST_F(Shopping, NobodyIsAskedToBuyAgainWhatMayHaveBeenBought) {
  using Manner = sandbox::GameServer::Manner;
  enter("88888");
  game.servers->game.behave(cspkg::CS_CMD_SHOP, Manner::Unheard);
  // With the club command spoiled as well, the game cannot check whether the purchase went
  // through. It may only say that the result will show later, since a second try could buy twice.
  game.servers->game.behave(cspkg::CS_CMD_CLUB, Manner::Rubbish);
  sendBuyFrn(InterfaceMgr::g_ui->scope, {20005, 2}, BuyWith::Gold);
  EXPECT_TRUE(game.until([&] { return game.sees("结果稍后就会显示"); }));
  EXPECT_FALSE(game.sees("请再试一次"));
  game.servers->game.behave(cspkg::CS_CMD_SHOP, Manner::Answering);
  game.servers->game.behave(cspkg::CS_CMD_CLUB, Manner::Answering);
  // Once both commands are answered again, the game has to find its way to the true state without
  // any deed of the player.
  EXPECT_TRUE(game.until([&] { return inGame() == inWorld(); }, 70));
}

TEST_F(Shopping, TellsWhatCameOfADealThatWasNeverAnswered) {
  using Manner = sandbox::GameServer::Manner;
  enter("88888");
  change([](sandbox::Player& player) {
    player.addOutfit(11);
    for (const std::uint32_t material : {10601, 10605}) player.addToBag(material, 2);
  });
  Scope& scope = InterfaceMgr::g_ui->scope;
  // Under Rubbish the deed is not done, under Unheard it is done and only the reply is lost. The
  // club command still works here, so the game can find out which it was and has to say so.
  const struct {
    int command;
    Manner manner;
    std::function<void()> deed;
    const char* says;
  } cases[] = {
      {cspkg::CS_CMD_SHOP, Manner::Rubbish,
       [&] {
         sendBuyFrn(scope, {20005, 2}, BuyWith::Gold);
       },
       "没有连上"},
      {cspkg::CS_CMD_SHOP, Manner::Unheard,
       [&] {
         sendBuyFrn(scope, {20005, 2}, BuyWith::Gold);
       },
       "购买成功"},
      {cspkg::CS_CMD_CHARACTER, Manner::Rubbish, [] { rt::the<dressUp>().saveSelect(11); }, "没有连上"},
      {cspkg::CS_CMD_CHARACTER, Manner::Unheard, [] { rt::the<dressUp>().saveSelect(11); }, "保存成功"},
      {cspkg::CS_CMD_EXCHANGE_PRIZE, Manner::Rubbish, [] { rt::the<ExchangeManager>().sendExchange(1); },
       "没有连上"},
  };
  for (const auto& c : cases) {
    game.servers->game.behave(c.command, c.manner);
    c.deed();
    EXPECT_TRUE(game.until([&] { return game.sees(c.says); }));
    game.servers->game.behave(c.command, Manner::Answering);
    // Some of these messages come in a box and others do not, so the button is tapped only where
    // there is one.
    if (game.control("button_ok")) tap("button_ok");
    EXPECT_EQ(inGame(), inWorld()) << c.says;
  }
  // The first attempt to wear 11 came to nothing; the unheard one took effect.
  EXPECT_EQ(rt::the<dressUp>().avatarId(), 11u);
}

TEST_F(Shopping, AMinutesReplyThatComesLateGivesNoGoldBack) {
  enter("55555");
  auto& server = game.servers->game;
  server.behave(cspkg::CS_CMD_ON_TIMER_EVENT, sandbox::GameServer::Manner::Late);
  InterfaceMgr::g_client->sendTimerReq();
  // Makes sure the server holds the timer's request before anything is bought, so that its reply
  // belongs to the time before the purchase.
  ASSERT_TRUE(game.until([&] { return server.silent(); }));
  const std::uint32_t before = InterfaceMgr::g_user->clubGold;
  bool bought = false;
  sendBuyItemsVec(InterfaceMgr::g_ui->scope, {{10501, 1}}, BuyWith::Gold, [&](bool all) { bought = all; });
  ASSERT_TRUE(game.until([&] { return bought; }));
  EXPECT_TRUE(game.sees("购买成功，已放入背包"));
  const std::uint32_t after = InterfaceMgr::g_user->clubGold;
  ASSERT_LT(after, before);
  server.behave(cspkg::CS_CMD_ON_TIMER_EVENT, sandbox::GameServer::Manner::Answering);
  // Looks at the gold after every 100, twenty times, so that even a short jump back to the old
  // amount is caught.
  for (int i = 0; i < 20; ++i) {
    game.pass(100);
    ASSERT_EQ(InterfaceMgr::g_user->clubGold, after);
  }
}

}  // namespace
}  // namespace velora
