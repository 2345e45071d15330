// The drinks window, played as a person plays it: by its buttons alone.

#include "app/GameConfig.h"
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "features/wine/ClubWine.h"
#include "features/wine/StorageUpdateConfirm.h"
#include "features/wine/codes.schema.h"
#include "sandbox/Answers.h"
#include "shell/EzDialogController.h"
#include "tests/Playing.h"
#include "ui/trelis/App.h"
#include "ui/trelis/DialogLayer.h"
#include "ui/trelis/Label.h"

namespace velora {
namespace {

class DrinksWindow : public testing::Test, protected Playing {
 protected:
  ClubWine& wine() { return rt::the<ClubWine>(); }
  // Debug mode is switched on before the command goes out, and settle lets its effects arrive
  // before the test goes on.
  void have(const std::string& what) {
    InterfaceMgr::g_config->config.debugMode = true;
    InterfaceMgr::g_client->GMCall(what);
    settle();
  }
  // Comes in by the same taps as a player. A failed ASSERT leaves only this helper, not the test
  // that called it.
  void open(const std::string& account) {
    ASSERT_TRUE(enterClub(account));
    ASSERT_TRUE(tap("bottom/button_open"));
    settle();
    ASSERT_TRUE(tap("button_jiushui"));
    ASSERT_TRUE(until([&] { return control("WineMainDialog") != nullptr; }));
    settle();
  }
  /// One after the other, each when the one before has done its work.
  void press(std::initializer_list<std::string> buttons) {
    for (const std::string& button : buttons) {
      ASSERT_TRUE(tap(button)) << texts();
      settle();
    }
  }
  /// Passes what the game announces.
  void passNotices() {
    // The list is looked at afresh after each settle, so a notice that appears when another closes
    // is closed as well. The last one shown goes first.
    for (const auto& shown = trelis::App::dialog().shown(); !shown.empty(); settle()) shown.back()->close();
  }
  // One digit for each place, the number of its WineMixingInfo::State: 1 is being mixed, 2 waits
  // at the server, 3 is picked, 4 is free, 5 is offered with the next glass, 6 is closed.
  std::string queue() {
    std::string queue;
    for (const auto& slot : wine().getWinesMixingInfo()) queue += std::to_string(slot.mixState);
    return queue;
  }
};

TEST_F(DrinksWindow, ADrinkToComeSaysWhatItNeeds) {
  open("10001");
  EXPECT_TRUE(sees("鲜酿啤酒"));
  press({"item3/group_item"});
  EXPECT_TRUE(sees("解锁需要夜店等级4"));
}

// Goes through the whole growth of a club: each drink unlocked, each level, each unit of stock and
// each place of the queue, then a restart to see that all of it was kept.
TEST_F(DrinksWindow, LeadsFromTwoDrinksToSixteen) {
  servers->game.change([](sandbox::World& world) { world.player(10001).level = 80; });
  open("10001");
  have("comfort 9900");
  have("money 900000000");
  have("gold 100000");
  passNotices();
  press({"tab/item1"});
  // Each round unlocks one drink, so the count afterwards is drinks + 1: the first round turns 2
  // into 3.
  for (int drinks = 2; drinks < WineRules::kDrinks; ++drinks) {
    if (drinks == 8) {
      ASSERT_TRUE(drag("list_wines", {-400, 0}));
    }
    settle();
    press({"button_unlock", "button_ok"});
    passNotices();
    ASSERT_EQ(wine().drinks().size(), drinks + 1u);
  }
  EXPECT_FALSE(control("button_unlock"));

  // The last drink by hand, the others by what its buttons do.
  for (int level = 1; level < WineRules::kLevels; ++level) {
    // Cards count from 0 and drink ids from 1, so item15 is the drink with the id kDrinks.
    press({"item15/button_shengji", "button_buyall", "button_ok", "button_submit"});
    EXPECT_EQ(wine().getWineStoreInfoByID(WineRules::kDrinks)->level, level + 1);
    passNotices();
  }
  EXPECT_FALSE(control("item15/button_shengji"));
  for (int units = WineRules::kFirstUnits; units < WineRules::kMostUnits; ++units) {
    // An order for more stock takes time; the second pair of buttons finishes it at once, so that
    // the next round can order again.
    press({"item15/button_shengjikucun", "StorageUpdateConfirm/button_ok", "item15/button_zhijiewancheng",
           "button_ok"});
    EXPECT_EQ(wine().getWineStoreInfoByID(WineRules::kDrinks)->stockCount, units + 1);
    passNotices();
  }
  press({"tab/item0"});
  while (wine().getMixGlassNum() < WineRules::kPlaces) {
    press({"button_addmixer"});
    // The button that buys what is missing is not there in every round, so it is tapped only when
    // found.
    if (control("button_buyall")) press({"button_buyall", "button_ok"});
    press({"button_submit"});
  }
  for (int id = 1; id < WineRules::kDrinks; ++id) {
    while (wine().getWineStoreInfoByID(id)->level < WineRules::kLevels) {
      // Materials come first, as mayLevelUp would otherwise report them missing. The ASSERT below
      // ends the test on any obstacle, where the loop would else wait for a level that does not
      // come.
      wine().buyMissing(ClubWine::materialsOf(wine().getWineStoreInfoByID(id)->row()));
      settle();
      ASSERT_FALSE(wine().mayLevelUp(id)) << id;
      wine().upLvlWine(id);
      settle();
    }
    while (wine().getWineStoreInfoByID(id)->stockCount < WineRules::kMostUnits) {
      ASSERT_FALSE(wine().mayAddStock(id)) << id;
      wine().upWineStock(id);
      settle();
      // Finishing needs an order under way, so upWineStock goes first; the price is asked for just
      // before it is paid.
      wine().finishUpStock(id, wine().getStockGold(id));
      settle();
    }
  }
  passNotices();

  // And after a restart everything is there again.
  restart();
  open("10001");
  for (const auto& drink : wine().getWineStoreInfo()) {
    EXPECT_EQ(std::tuple(drink.isLocked, drink.level, drink.stockCount), std::tuple(false, 5, 8)) << drink.id;
  }
  // Ten times 4: all places are open and none holds a drink.
  EXPECT_EQ(queue(), "4444444444");
}

// The confirm window stays open while the stock grows behind it, and its text has to follow
// without being opened anew.
TEST_F(DrinksWindow, AnOpenUpgradeWindowShowsWhatHoldsNow) {
  open("10001");
  InterfaceMgr::g_nuiDialog->popupNUI<StorageUpdateConfirm>()->setContext(1);
  settle();
  // Reads the label at each call, so that the text before and after can be compared.
  const auto price = [&] { return control<trelis::Label>("StorageUpdateConfirm/label_text")->text(); };
  const std::string first = price();
  wine().upWineStock(1);
  settle();
  wine().finishUpStock(1, wine().getStockGold(1));
  ASSERT_TRUE(
      until([&] { return wine().getWineStoreInfoByID(1)->stockCount == WineRules::kFirstUnits + 1; }));
  EXPECT_NE(price(), first);
}

TEST_F(DrinksWindow, ReadsOutWhatAnOrderHasBrought) {
  open("10001");
  // An order for drink 1 at level 1 lies on the first place. The second queue comes without the
  // batch, which by the reckoning of WineMixed::take means that it was finished on that place and
  // met the order.
  cspkg::CSMixingGlass queue{.mixingGlassId = 1, .wineQueue = {1}};
  queue.specialWine.queue = {
      {.targetWineId = 1, .targetWineLevel = 1, .type = cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE}};
  wine().onGetWineMixedInfo(queue);
  wine().onGetWineMixedInfo({.mixingGlassId = 1});
  EXPECT_TRUE(until([&] { return sees("西瓜汁受到客人好评"); }));
}

TEST_F(DrinksWindow, TheBadgeCountsWhatCanBePaidFor) {
  servers->game.change([](sandbox::World& world) { world.player(10001).level = 3; });
  open("10001");
  passNotices();
  // True means that something stands in the way, here the materials. The badge must stay hidden
  // then.
  ASSERT_TRUE(wine().mayLevelUp(1));
  EXPECT_FALSE(control("WineMainDialog/group_num")) << "the level allows it, but materials are missing";
  EXPECT_FALSE(sees("可升级"));
  have("comfort 9900");
  wine().buyMissing(ClubWine::materialsOf(wine().getWineStoreInfoByID(1)->row()));
  settle();
  ASSERT_FALSE(wine().mayLevelUp(1));
  EXPECT_EQ(control<trelis::Label>("group_num/label_messageCount")->text(), "1");
}

TEST_F(DrinksWindow, APadlockSaysWhatIsMissing) {
  open("10001");
  ASSERT_TRUE(tap("item2/group_item"));
  EXPECT_TRUE(until([&] { return sees("解锁需要夜店等级2"); }));
}

// Follows one queue through mixing, cancelling, a full glass, a long press and a restart; each
// part builds on the state that the last one left.
TEST_F(DrinksWindow, ATapMixesAndATapCancels) {
  open("10001");
  ASSERT_TRUE(tap("item0/group_item"));
  EXPECT_TRUE(sees("-1000")) << "what it costs rises beside it";
  settle();
  // The first of three open places is mixing, and the fourth is offered with the next glass.
  EXPECT_EQ(queue(), "1445666666");
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, 4000u);
  press({"list_tiaojiu/item0"});
  EXPECT_EQ(queue(), "4445666666");
  // Cancelling gives back the 1000 that the drink had cost.
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, 5000u);
  press({"item3/button_addmixer"});
  EXPECT_TRUE(sees("需要夜店等级 3"));
  press({"button_ok"});

  // Holding a special place tells what it does, and leaves the drink where it is.
  have("comfort 1000");
  passNotices();
  EXPECT_TRUE(until(
      [&] {
        return std::ranges::any_of(wine().getWinesMixingInfo(),
                                   [](const auto& slot) { return slot.specialElement.type != 0; });
      },
      5))
      << "a new colour is there at once";
  press({"item0/group_item"});
  pass(1100);
  press({"item1/group_item"});
  pass(1100);
  press({"item1/group_item"});
  pass(1100);
  settle();
  // All three batches are at the server. Picks that were still to be sent would show 3 instead of
  // 2.
  EXPECT_EQ(queue(), "1225666666");
  const std::string text = "调制完成后立刻售完并获得所有收益";
  const rt::Point place = control("list_tiaojiu/item2")->boundsIn(runtime->stage()).centre();
  runtime->input().press(place);
  // 800 ms is beyond the 500 ms from which WineMixingIconsController takes a press as held, so
  // letting go must not cancel the drink.
  pass(800);
  EXPECT_TRUE(sees(text));
  runtime->input().release(place);
  settle();
  EXPECT_FALSE(sees(text));
  EXPECT_EQ(queue(), "1225666666");

  // Time goes on while nobody plays.
  const double left = wine().getMixWineTime();
  restart();
  clock.advance(12'000);
  const auto before = clock.now();
  open("10001");
  // The 12 seconds passed before the reading of the clock, so the time that opening took is
  // subtracted on its own. With 100 seconds left and 3 spent on opening, about 85 are expected.
  EXPECT_NEAR(wine().getMixWineTime(), left - 12 - (clock.now() - before) / 1000.0, 1.5);
}

}  // namespace
}  // namespace velora
