// Furnishing the club, from the HUD's button to the saved club, and whatever may come between.

#include "features/building/Building.h"
#include "app/GameUser.h"
#include "app/Prizes.h"
#include "club/ClubContent.h"
#include "features/building/BuildingEditor.h"
#include "features/building/ClubExpand.h"
#include "features/building/FurnitureDeals.h"
#include "features/building/MoveHome.h"
#include "features/building/older/UIMoveIncrease.h"
#include "features/shop/deals.schema.h"
#include "sandbox/Answers.h"
#include "shell/EzDialogController.h"
#include "shell/legacy/UIManager.h"
#include "tests/Playing.h"
#include "ui/trelis/FlingPanel.h"
#include "ui/trelis/Label.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// Plays the furnishing of a club by tapping the game's own controls against a simulated server,
// then compares what the game holds with what the world holds. The fixture enters the club of
// player 10001; a test then enters the building mode, takes cards, and saves or leaves. Purchases
// and sales stay open deals until a save, so expectAgreement fits only after saving or discarding.
// What change() does to the world reaches the game by a restart and a new entry; tests that leave
// these out want the two sides to differ.
constexpr int kStool = 23001, kWoodFloor = 25002, kBrickWall = 24002;

class Building : public testing::Test {
 protected:
  // GoogleTest skips the body of a test when a fatal assertion fails in SetUp, so the tests may
  // rely on the club being open.
  void SetUp() override { ASSERT_TRUE(game.enterClub("10001")); }

  // Alters the world's player only. The running game goes on with the amounts it knew before,
  // which some tests use to make a save fail.
  void change(const std::function<void(sandbox::Player&)>& change) {
    game.servers->game.change([&](sandbox::World& world) { change(world.player(10001)); });
  }
  // Copies the player out while the world is open for the change, so the result is a snapshot: a
  // test can keep it and compare it with the world after a save or a discard.
  sandbox::Player player() {
    std::optional<sandbox::Player> found;
    change([&](sandbox::Player& player) { found = player; });
    return *found;
  }
  // The lower bar may be folded up, and then has to be opened before the furnishing button can be
  // tapped. A failed tap is handed back as it is; otherwise the outcome tells whether the
  // controller got to SELECT.
  Playing::Outcome enter() {
    if (game.control("bottom/button_open")) game.tap("bottom/button_open");
    game.settle();
    if (const auto tapped = game.tap("button_zhuangxiu"); !tapped) return tapped;
    game.settle();
    return game.until([] { return InterfaceMgr::g_controller->state() == IController::SELECT; });
  }
  /// Chooses a filter of the purchases and takes what is on a card.
  Playing::Outcome take(int filter, int id) {
    // The tests use filter 3 for stools and tables and filter 4 for walls. The card can be tapped
    // only after its list has been filled, hence the settling in between.
    if (const auto chosen = game.tap("tabs_level2/item" + std::to_string(filter)); !chosen) return chosen;
    game.settle();
    const auto taken = game.tap("item" + std::to_string(id) + "/pic_card");
    game.settle();
    return taken;
  }
  // A stool from a card is merely chosen until the button beside it is tapped, while a wall is up
  // as soon as its card is taken. Either way nothing is paid before the save.
  Playing::Outcome buyStool() {
    if (const auto taken = take(3, kStool); !taken) return taken;
    const auto kept = game.tap("group_follow/button_ok");
    game.settle();
    return kept;
  }
  // A label that isn't there reads as empty text, the same as one that shows nothing.
  std::string read(const std::string& label) const {
    const auto* found = game.control<trelis::Label>(label);
    return found ? found->text() : "";
  }
  // Counts the pieces on the game's map, so those not yet saved are included.
  static int count(int id) {
    const auto& all = InterfaceMgr::g_map->getFurnitureList();
    return static_cast<int>(
        std::ranges::count_if(all, [id](const auto& piece) { return piece->getID() == id; }));
  }
  static bool isBuilding() { return InterfaceMgr::g_controller->isBuilding(); }
  /// The game shows what the world has.
  void expectAgreement() {
    // A multiset makes the order of the two lists irrelevant but still counts equal entries. Other
    // fields, such as endUseTime, aren't compared.
    const auto places = [](const cspkg::CSClubDecorationList& list) {
      std::multiset<std::tuple<std::uint32_t, std::uint32_t, std::uint32_t, std::uint32_t>> all;
      for (const auto& item : list.items) all.emplace(item.id, item.xpos, item.ypos, item.uid);
      return all;
    };
    const sandbox::Player has = player();
    EXPECT_EQ(places(ClubContent::capture(*InterfaceMgr::g_map).layout), places(has.decoration));
    EXPECT_EQ(InterfaceMgr::g_user->buildItems, has.storage.items);
    // Part of the money may still sit in clubTempMoney, so only the sum has to match the world's.
    EXPECT_EQ(InterfaceMgr::g_user->clubMoney + InterfaceMgr::g_user->clubTempMoney, has.money);
    EXPECT_EQ(InterfaceMgr::g_user->clubGold, has.gold);
    EXPECT_FALSE(rt::the<FurnitureDeals>().hasDeals());
  }

  /// With all that a larger club and every other place ask for.
  void beginRich() {
    constexpr std::uint32_t kPole = 20052;  // a thousand of comfort
    change([](sandbox::Player& player) {
      player.money = 100'000'000;
      player.level = 80;
      // The poles go straight into the world's layout, without a purchase. All 32 share one tile,
      // and by the figure above they add 32 times 1000, or 32,000, of comfort.
      player.decoration.items.insert(player.decoration.items.end(), 32, {.id = kPole, .xpos = 9, .ypos = 9});
    });
    game.restart();
    ASSERT_TRUE(game.enterClub("10001"));
    InterfaceMgr::g_map->moveView(-400, -100);
  }

  Playing game;
};

TEST_F(Building, NobodyIsInTheClubMeanwhile) {
  // Waiting for guests first gives the empty list below its meaning: a club that nobody had
  // visited yet would pass as well.
  ASSERT_TRUE(game.until([] { return InterfaceMgr::g_map->getActorList().size() > 2; }));
  ASSERT_TRUE(enter());
  game.pass(30'000);
  EXPECT_TRUE(InterfaceMgr::g_map->getActorList().empty());
  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  EXPECT_FALSE(isBuilding());
  EXPECT_TRUE(game.until([] { return InterfaceMgr::g_map->getActorList().size() > 2; }));
  expectAgreement();
}

TEST_F(Building, WhatIsBoughtAndSavedStandsThereAfterARestart) {
  ASSERT_TRUE(enter());
  const int stools = count(kStool);
  ASSERT_TRUE(buyStool());
  EXPECT_EQ(count(kStool), stools + 1);
  // The stool costs 900, but until the save the total stays at 5000 and the price is shown beside
  // it. Saving makes it 5000 - 900 = 4100 and empties the second label.
  EXPECT_EQ(read("part_LT/label_money"), "5000") << "what the server has";
  EXPECT_EQ(read("part_LT/label_moneyAdd"), "-900");
  EXPECT_EQ(read("part_LT/label_shehuaAdd"), "+5");
  // The stool is on the map but not saved yet; calculating the comfort anew in this state must
  // give the value that was already shown.
  const int comfort = InterfaceMgr::g_user->clubComfort;
  InterfaceMgr::g_user->setCalComfort();  // as when somebody's hire ends
  EXPECT_EQ(InterfaceMgr::g_user->clubComfort, comfort);
  ASSERT_TRUE(take(4, kBrickWall));
  EXPECT_EQ(InterfaceMgr::g_map->getWallID(), 24001) << "it is for larger clubs";
  EXPECT_TRUE(game.sees("需要夜店等级3"));
  // The notice has to be closed before the save. Its button has the same name as the one that
  // saves, which is why the latter is tapped by its longer path.
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_TRUE(isBuilding()) << "the player goes on";
  EXPECT_EQ(read("part_LT/label_money"), "4100");
  EXPECT_EQ(read("part_LT/label_moneyAdd"), "");
  expectAgreement();
  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  EXPECT_FALSE(isBuilding()) << "nothing has changed since";
  const auto saved = player().decoration;

  game.restartServers();
  ASSERT_TRUE(game.enterClub("10001"));
  // This compares the whole saved layout, including the fields that expectAgreement leaves out.
  EXPECT_EQ(player().decoration, saved);
  EXPECT_EQ(count(kStool), stools + 1);
  expectAgreement();
}

TEST_F(Building, WhatWasRentedSaysSoWhenItsTimeIsOver) {
  // Lets two things run out at the same moment: a stool in the storage and the last piece of the
  // layout. The end is reckoned from the world's clock, and the restart makes the game load both.
  const auto rent = [this](std::uint32_t seconds) {
    game.servers->game.change([&](sandbox::World& world) {
      const std::uint32_t end = world.now() + seconds;
      auto& player = world.player(10001);
      player.addToStorage(kStool, 1, end);
      player.decoration.items.back().endUseTime = end;
    });
    game.restart();
  };
  rent(100);
  ASSERT_TRUE(game.enterClub("10001"));
  ASSERT_TRUE(enter());
  ASSERT_TRUE(game.tap("itemOff2"));
  game.settle();
  // At most 100 seconds are left and the card says two minutes, so the minutes are rounded up.
  // Later the same card has to count in seconds.
  EXPECT_TRUE(game.sees("还剩2分钟")) << game.texts();
  EXPECT_TRUE(game.until([&] { return game.sees("还剩30秒"); }, 90)) << "the open storage counts down";
  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  EXPECT_TRUE(game.until([&] { return game.sees("的使用期限到了"); }, 120)) << "the club is open";
  expectAgreement();

  rent(100);
  // The clock goes 200 seconds ahead before the player signs in, well past the 100 seconds of the
  // rent. As two things ran out together, the notice is also searched for the mark that separates
  // names.
  game.clock.advance(200'000);
  game.signIn("10001");
  EXPECT_TRUE(game.until([&] { return game.sees("的使用期限到了") && game.sees("、"); }))
      << "the game was closed";
  game.settle();
  expectAgreement();
  game.restart();
  game.signIn("10001");
  // Here a failed wait is the wanted result: for 20 seconds after another start the notice must
  // not come again.
  EXPECT_FALSE(game.until([&] { return game.sees("的使用期限到了"); }, 20)) << "it is told once";
}

TEST_F(Building, AFloorThatGoesBackLeavesTheOneFromBefore) {
  const int before = InterfaceMgr::g_map->getFloorID();
  game.servers->game.change([&](sandbox::World& world) {
    auto& player = world.player(10001);
    // Looks for the map's floor in the world's layout, where a floor is an item like any other.
    // The entry is replaced as a whole by the rented one.
    const auto floor = std::ranges::find(player.decoration.items, static_cast<std::uint32_t>(before),
                                         &cspkg::CSClubDecorationItem::id);
    *floor = {.id = kWoodFloor, .endUseTime = world.now() + 100};
    // The earlier floor waits in the storage while the rented one lies. When the rent ends, it
    // must be back on the map without the player doing anything.
    player.addToStorage(static_cast<std::uint32_t>(before), 1);
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  EXPECT_EQ(InterfaceMgr::g_map->getFloorID(), kWoodFloor);
  EXPECT_TRUE(game.until([&] { return game.sees("的使用期限到了"); }, 200));
  EXPECT_EQ(InterfaceMgr::g_map->getFloorID(), before);
  expectAgreement();
}

TEST_F(Building, ADoubleClickPutsUpOneWallOfTheStorage) {
  constexpr int kBlueWall = 24003;
  change([](sandbox::Player& player) {
    for (const int wall : {kBrickWall, kBlueWall}) player.addToStorage(static_cast<std::uint32_t>(wall), 1);
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  ASSERT_TRUE(enter());
  ASSERT_TRUE(game.tap("itemOff2"));
  game.settle();
  for (const int wall : {kBrickWall, kBlueWall}) {
    const auto* card = game.control("item" + std::to_string(wall) + "/pic_card");
    ASSERT_TRUE(card);
    // The point is taken once, before the first tap. That tap uses up the only wall of its kind,
    // so its card may go and another slide under the finger; the second tap must not put that one
    // up.
    const rt::Point at = card->boundsIn(game.runtime->stage()).centre();
    for (int half = 0; half < 2; ++half) game.tapAt(at);
    game.settle();
    EXPECT_EQ(InterfaceMgr::g_map->getWallID(), wall);
  }
}

TEST_F(Building, WhatEndsMeanwhileGoesBackAndTheRestIsSaved) {
  constexpr int kTable = 23021;
  game.servers->game.change([](sandbox::World& world) {
    const std::uint32_t end = world.now() + 100;
    auto& player = world.player(10001);
    // Two rented tables go into the storage and the last piece of the layout gets the same end.
    // One table will be put up and the other sold before their time is over.
    player.addToStorage(kTable, 2, end);
    player.decoration.items.back().endUseTime = end;
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  const std::size_t pieces = InterfaceMgr::g_map->getFurnitureList().size();
  ASSERT_TRUE(enter());
  const int stools = count(kStool);
  ASSERT_TRUE(buyStool());
  for (const char* each : {"itemOff2", "item23021/pic_card", "group_follow/button_ok",
                           "item23021/button_sell", "SellItemWindow/button_OK"}) {
    ASSERT_TRUE(game.tap(each));
    game.settle();
  }
  EXPECT_EQ(count(kTable), 2);
  // 110 seconds outlast the rent of 100 while the changes are still unsaved. The stool is added
  // and the rented piece of the layout goes; the table put up meanwhile comes and goes, so the
  // number of pieces is the same as at the start.
  game.pass(110'000);
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_TRUE(isBuilding()) << game.texts();
  EXPECT_EQ(InterfaceMgr::g_map->getFurnitureList().size(), pieces) << "one more, one less";
  EXPECT_EQ(count(kStool), stools + 1);
  // 5000 - 900 = 4100: the stool is paid, and the table sold before its time ran out brings
  // nothing.
  EXPECT_EQ(player().money, 4100u);
  expectAgreement();
}

TEST_F(Building, WhatTheWorldFindsTooDearShowsWhatThereIs) {
  ASSERT_TRUE(enter());
  ASSERT_TRUE(buyStool());
  // Only the world becomes poor. The game still reckons with 5000 and sends the save, so the
  // refusal has to come from the server.
  change([](sandbox::Player& player) { player.money = 100; });
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_TRUE(game.sees("钞票不足，不能购买！")) << game.texts();
  EXPECT_EQ(read("part_LT/label_money"), "100");
  EXPECT_EQ(read("part_LT/label_moneyAdd"), "-900");
  // The open purchase is already taken off clubMoney. 100 - 900 would be less than nothing, and
  // the unsigned amount has to stop at 0 instead of wrapping round.
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, 0u);
}

TEST_F(Building, DiscardingLeadsBackToTheStartButKeepsWhatWasEarned) {
  change([](sandbox::Player& player) {
    player.addToStorage(kWoodFloor, 1);
    player.money = 20'000;
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  const auto before = player();
  ASSERT_TRUE(enter());
  ASSERT_TRUE(buyStool());
  ASSERT_TRUE(game.tap("itemOff2"));
  game.settle();
  ASSERT_TRUE(game.tap("item25002/pic_card"));
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_map->getFloorID(), kWoodFloor);
  // The game and the world are given the same gains by hand. After discarding, both must have
  // 20,007 and the extra stool in the storage; simply putting back the state from the start would
  // lose them.
  InterfaceMgr::g_user->addMoney(7);  // as when the player picks something up
  grantPrizes({{Prize::Furniture, kStool, 1}});
  change([](sandbox::Player& player) {
    player.money += 7;
    player.addToStorage(kStool, 1);
  });

  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  ASSERT_TRUE(game.tap("BuildSaveMsg/button_notSave"));
  game.settle();
  EXPECT_FALSE(isBuilding());
  EXPECT_EQ(player().decoration, before.decoration);
  expectAgreement();
}

TEST_F(Building, LeavingAsksOnlyWhenSomethingIsDifferent) {
  ASSERT_TRUE(enter());
  InterfaceMgr::g_map->moveView(-150, -70);  // out from under the lists
  const auto speaker = InterfaceMgr::g_map->findFurniture(21001);
  game.tapAt(speaker->boundsIn(game.runtime->stage()).centre());
  game.settle();
  // Turning and cancelling, then buying a stool and selling it again, both end where they began.
  // Leaving must go by what is different in the end and not by whether anything was touched.
  ASSERT_TRUE(game.tap("group_follow/button_turn"));
  ASSERT_TRUE(game.tap("group_follow/button_cancel"));
  ASSERT_TRUE(buyStool());
  // A piece just added is the last of the list, so this chooses the stool that was bought a moment
  // ago and no older one.
  rt::the<BuildingEditor>().select(InterfaceMgr::g_map->getFurnitureList().back());
  ASSERT_TRUE(game.tap("button_sell"));
  game.settle();
  ASSERT_TRUE(game.tap("SellItemWindow/button_OK"));
  game.settle();
  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  EXPECT_FALSE(isBuilding()) << game.texts();
  expectAgreement();

  // The counterpart: the stool stays this time, so the same button has to bring up the question.
  ASSERT_TRUE(enter());
  ASSERT_TRUE(buyStool());
  ASSERT_TRUE(game.tap("button_calcel"));
  game.settle();
  EXPECT_TRUE(game.sees("当前已对装修进行了更改"));
}

TEST_F(Building, WhatCantBePaidStaysForThePlayerToChange) {
  ASSERT_TRUE(enter());
  const int before = count(kStool);
  ASSERT_TRUE(buyStool());
  change([](sandbox::Player& player) { player.money = 0; });
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_TRUE(game.sees("钞票不足")) << game.texts();
  EXPECT_TRUE(isBuilding());
  // The refused save must leave the stool standing and its deal open. Once there is money, saving
  // again takes the 900 exactly once: 5000 becomes 4100.
  EXPECT_EQ(count(kStool), before + 1);
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  change([](sandbox::Player& player) { player.money = 5000; });
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_EQ(player().money, 4100u);
  EXPECT_EQ(count(kStool), before + 1);
  expectAgreement();
}

TEST_F(Building, APieceIsMovedTurnedStoredAndSold) {
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  map.moveView(-150, -70);  // out from under the lists
  const auto speaker = map.findFurniture(21001);
  const RoomTile from = speaker->getPos();
  // The point is reckoned once and used for both taps. That works because cancelling brings the
  // piece back to its tile and direction in between.
  const rt::Point middle = speaker->boundsIn(game.runtime->stage()).centre();
  const auto tapOnIt = [&] {
    game.tapAt(middle);
    game.settle();
  };
  tapOnIt();
  ASSERT_EQ(InterfaceMgr::g_controller->state(), IController::SELECTED);
  const int direction = speaker->getDir();
  ASSERT_TRUE(game.tap("group_follow/button_turn"));
  EXPECT_NE(speaker->getDir(), direction);
  ASSERT_TRUE(game.tap("group_follow/button_cancel"));
  game.settle();
  EXPECT_EQ(speaker->getDir(), direction);
  EXPECT_EQ(speaker->getPos(), from);

  tapOnIt();
  ASSERT_TRUE(game.tap("button_recycle"));
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_user->getFrnNum(21001), 1);
  ASSERT_TRUE(game.tap("itemOff2"));
  game.settle();
  ASSERT_TRUE(game.tap("item21001/button_sell"));
  game.settle();
  ASSERT_TRUE(game.tap("SellItemWindow/button_OK"));
  game.settle();
  // The speaker comes out of the storage and sells for 960. That is only announced at first; the
  // save makes it 5000 + 960 = 5960.
  EXPECT_EQ(read("part_LT/label_moneyAdd"), "+960");
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  EXPECT_EQ(player().money, 5960u);
  expectAgreement();
}

TEST_F(Building, WhatCantTurnHasAGreyButtonAndWhatHasNoRoomSaysSo) {
  constexpr int kPair = 23021, kNeonSign = 27002;
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  // Clears the map so that only the pieces added below can be in each other's way. They are put
  // there directly, without deals.
  map.removeAllFurniture();
  const auto canTurn = [&](const Ref<Furniture>& piece) {
    rt::the<BuildingEditor>().select(piece);
    game.settle();
    return !game.control("group_follow/button_turn")->disabled();
  };
  EXPECT_FALSE(canTurn(map.addFurniture(kStool, {8, 8}, 0)));
  EXPECT_FALSE(canTurn(map.addFurniture(kNeonSign, {6, 0}, 1))) << "it hangs on a wall";
  const auto pair = map.addFurniture(kPair, {5, 5}, 0);
  map.addFurniture(kStool, {5, 4}, 0);
  // Whether the button is grey depends on the piece and not on the room around it. The pair may
  // turn, so its button works, and only the tap finds the stool on 5, 4 in the way and leaves the
  // direction at 0.
  ASSERT_TRUE(canTurn(pair));
  ASSERT_TRUE(game.tap("group_follow/button_turn"));
  game.settle();
  EXPECT_TRUE(game.sees("空间不够")) << game.texts();
  EXPECT_EQ(pair->getDir(), 0);
}

TEST_F(Building, WhoCouldGrowWithWhatSalesBringIsToldToSaveFirst) {
  change([](sandbox::Player& player) {
    player.money = 7500;
    player.level = 2;
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  ASSERT_TRUE(enter());
  // 7500 doesn't cover the price of 8000, but the speaker's 960 would make it 8460. Until the save
  // that money exists only in the game, so the sign has to ask for a save first.
  EXPECT_EQ(ClubExpand::mayExpand().price, 8000);
  rt::the<BuildingEditor>().select(InterfaceMgr::g_map->findFurniture(21001));
  game.settle();
  for (const char* each : {"button_sell", "SellItemWindow/button_OK", "button_kuojianright"}) {
    ASSERT_TRUE(game.tap(each));
    game.settle();
  }
  EXPECT_TRUE(game.sees("请先点保存再扩建")) << game.texts();
  ASSERT_TRUE(game.tap("button_ok"));
  game.settle();
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  game.settle();
  // With 8460 saved the price is covered, and the result of mayExpand must now count as false,
  // although it had a price to give before.
  EXPECT_FALSE(ClubExpand::mayExpand());
}

TEST_F(Building, ATapLeavesAChosenPieceWhereItIsAndAFingerThatMovesTakesItAlong) {
  ASSERT_TRUE(enter());
  InterfaceMgr::g_map->moveView(-150, -70);  // out from under the lists
  const auto speaker = InterfaceMgr::g_map->findFurniture(21001);
  const RoomTile from = speaker->getPos();
  const rt::Point at = speaker->boundsIn(game.runtime->stage()).centre();
  // Presses on the piece, moves in ten equal steps and holds for 300 milliseconds before letting
  // go. The hold makes sure that time alone doesn't pick the piece up.
  const auto drag = [&](rt::Point by) {
    rt::Input& finger = game.runtime->input();
    finger.press(at);
    for (int i = 1; i <= 10; ++i) finger.move(at + by * (i / 10.0));
    game.pass(300);
    finger.release(at + by);
    game.settle();
  };
  game.tapAt(at);
  game.settle();
  // A finger is seldom quite still, so a slip of 9 has to count as a tap just like 0. As the piece
  // stays in place, the last and longer drag can start from the same point.
  for (const double by : {0.0, 9.0}) {
    drag({by, 0});
    EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::SELECTED) << by;
    EXPECT_EQ(speaker->getPos(), from) << by;
  }
  drag({-100, 100});
  EXPECT_NE(speaker->getPos(), from);
}

TEST_F(Building, APieceLetGoAnywhereIsInSightAndCanBeDraggedOn) {
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  map.moveView(-150, -70);  // out from under the lists
  const auto speaker = map.findFurniture(21001);
  const RoomTile from = speaker->getPos();
  const rt::Stage& stage = game.runtime->stage();
  const auto box = [&] { return speaker->boundsIn(stage); };
  // Starts from wherever the piece is now. Time passes after each of the five moves, so that the
  // piece can follow before the next.
  const auto drag = [&](rt::Point to) {
    rt::Input& finger = game.runtime->input();
    const rt::Point at = box().centre();
    finger.press(at);
    for (int i = 1; i <= 5; ++i) {
      finger.move(at + (to - at) * (i / 5.0));
      game.pass(100);
    }
    finger.release(to);
    game.settle();
  };
  const rt::Point home = box().centre();
  game.tapAt(home);
  game.settle();
  // Left of the stage, above it, right of it and below it, each far outside its 800 by 480.
  for (const rt::Point outside : {rt::Point{-300, 240}, {400, -300}, {1200, 240}, {400, 900}}) {
    const std::string where = std::to_string(outside.x) + ", " + std::to_string(outside.y);
    drag(outside);
    ASSERT_EQ(InterfaceMgr::g_controller->state(), IController::NO_PLACE) << where;
    const rt::Rect seen = box().intersect({0, 0, stage.stageWidth(), stage.stageHeight()});
    // At least 100 of the piece must stay in sight each way, or all of it when it is smaller; the
    // 1 allows for rounding.
    EXPECT_GE(seen.width, std::min(box().width, 100.0) - 1) << where;
    EXPECT_GE(seen.height, std::min(box().height, 100.0) - 1) << where;
    // What is hit in the middle of the visible part must be the stage itself or something of the
    // map. A button lying there would catch the finger and the piece couldn't be dragged on.
    const rt::DisplayObject* there = game.runtime->stage().hit(seen.centre());
    EXPECT_TRUE(there == &stage || map.holds(there)) << "its buttons leave it free, " << where;
    const rt::Point before = map.fromStage(box().centre());
    // Brings the piece to the middle of the stage, where the next drag can start, and zooms. Its
    // place is compared in the map's own coordinates, which neither step may change.
    map.moveView(400 - box().centre().x, 240 - box().centre().y);
    map.zoom({0, 0}, 0.9);
    game.pass(100);
    const rt::Point after = map.fromStage(box().centre());
    EXPECT_NEAR(after.x, before.x, 1) << "it keeps its place in the club, " << where;
    EXPECT_NEAR(after.y, before.y, 1) << where;
  }
  const rt::Point view{map.x(), map.y()};
  map.moveView(-400, 0);
  game.pass(200);
  EXPECT_GT(box().right(), 0) << "a view that leaves it takes it along";
  map.moveView(view.x - map.x(), view.y - map.y());
  constexpr rt::Point kLift{0, 50};  // above the finger
  // Moves the finger by as much as the piece is away from its old tile. If it is 120 too far to
  // the right, the finger goes 120 to the left, and 50 further down because the piece is held
  // above it.
  drag(box().centre() + map.tileToStage(from) - rt::the<BuildingEditor>().piece()->place() + kLift);
  EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::SELECTED);
  EXPECT_EQ(speaker->getPos(), from);
}

TEST_F(Building, WhatIsSeenBesideAChosenPieceAnswersAndItsButtonsStayWithIt) {
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  map.moveView(-150, -70);  // out from under the lists
  const auto speaker = map.findFurniture(21001);
  const rt::Stage& stage = game.runtime->stage();
  game.tapAt(speaker->boundsIn(stage).centre());
  game.settle();
  const SelectedBuildingProperty& piece = *rt::the<BuildingEditor>().piece();
  // The distance from the piece to the middle of its buttons. It must stay the same, within 1,
  // when the stage gets wider and the map is zoomed.
  const auto buttons = [&] {
    return game.control<rt::DisplayObject>("group_follow")->boundsIn(stage).centre() - piece.place();
  };
  const rt::Point beside = buttons();
  game.runtime->stage().fit(1000, 480);
  game.settle();
  map.zoom({400, 240}, 1.1);
  game.settle();
  EXPECT_NEAR(buttons().x, beside.x, 1);
  EXPECT_NEAR(buttons().y, beside.y, 1);

  // In its box stools can be seen, and the empty floor.
  const RoomTile tile = speaker->getPos();
  for (const RoomTile next : {RoomTile{tile.x + 1, tile.y}, {tile.x, tile.y + 1}, {tile.x + 1, tile.y + 1}})
    map.addFurniture(kStool, next, 0);
  game.pass(100);
  const rt::Rect box = speaker->boundsIn(stage);
  std::optional<rt::Point> stool, floor;
  // Searches the speaker's box in steps of 2 for a point where no furniture is hit and for the
  // highest point that shows a stool. Both lie within the box, yet they must answer differently.
  for (double x = box.x + 1; x < box.right(); x += 2) {
    for (double y = box.y + 1; y < box.bottom(); y += 2) {
      const auto seen = map.getHitFurniture({x, y});
      if (!seen) floor = {x, y};
      if (seen && seen->getID() == kStool && (!stool || y < stool->y)) stool = {x, y};
    }
  }
  ASSERT_TRUE(stool && floor);
  game.tapAt(*floor);
  game.settle();
  // A tap on the empty floor keeps the speaker chosen. The one on the stool chooses that instead,
  // so piece() is asked anew from here on.
  EXPECT_EQ(rt::the<BuildingEditor>().piece()->furnityreObj(), speaker);
  EXPECT_TRUE(piece.isUnder(*floor));
  game.tapAt(*stool);
  game.settle();
  EXPECT_EQ(rt::the<BuildingEditor>().piece()->furnityreObj()->getID(), kStool);
}

TEST_F(Building, ANewPieceStandsInSightAndTheListStaysWhereItWas) {
  change([](sandbox::Player& player) {
    player.money = 100'000;
    player.level = 6;
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  ASSERT_TRUE(enter());
  // Pushes the view aside, so that a new piece put at a fixed place of the club could end up out
  // of sight.
  InterfaceMgr::g_map->moveView(-400, 0);
  ASSERT_TRUE(game.tap("tabs_level2/item3"));
  game.settle();
  ASSERT_TRUE(game.drag("item23001", {-270, 0}));
  game.settle();
  const auto scrolled = [&] { return game.control<trelis::FlingPanel>("group_fling")->scrolled().x; };
  const double before = scrolled();
  // Without this a list that hadn't scrolled at all would pass the comparison at the end, where it
  // must not have jumped back to its start.
  ASSERT_GT(before, 0);
  ASSERT_TRUE(game.tap("item23021/pic_card"));
  game.settle();
  ASSERT_EQ(InterfaceMgr::g_controller->state(), IController::SELECTED) << "it has found a place";
  const auto& piece = InterfaceMgr::g_map->getFurnitureList().back();
  const rt::Point at = piece->boundsIn(game.runtime->stage()).centre();
  EXPECT_TRUE((rt::Rect{0, 0, 800, 480}).contains(at)) << at.x << ", " << at.y;
  ASSERT_TRUE(game.tap("group_follow/button_ok"));
  game.settle();
  EXPECT_EQ(scrolled(), before);
}

TEST_F(Building, SavingWarnsWhenGuestsFindNoWayToTheBar) {
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  for (const RoomTile tile : {RoomTile{1, 0}, {1, 1}, {1, 2}, {0, 3}}) map.addFurniture(kStool, tile, 0);
  // The number of layouts asked for so far. It must be the same after the warning, which shows
  // that nothing was sent to the server.
  const int asked = game.servers->game.asked(cspkg::CS_CMD_DECORATION);
  ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
  ASSERT_TRUE(game.until([&] { return game.sees("被堵住了"); }));
  ASSERT_TRUE(game.tap("button_close"));
  game.settle();
  EXPECT_TRUE(isBuilding());
  EXPECT_EQ(game.servers->game.asked(cspkg::CS_CMD_DECORATION), asked);
}

TEST_F(Building, TheButtonsOfAPieceStayApartInTheCorner) {
  ASSERT_TRUE(enter());
  GameMap& map = *InterfaceMgr::g_map;
  const auto speaker = map.findFurniture(21001);
  const rt::Point at = speaker->getPosInScreen();
  // Puts the speaker at 300, 100 to choose it in the open. The next move of the view, by 460 and
  // 350, takes it to 760, 450, close to the lower right corner of a stage of 800 by 480.
  map.moveView(300 - at.x, 100 - at.y);
  game.tapAt(speaker->boundsIn(game.runtime->stage()).centre());
  game.settle();
  ASSERT_EQ(InterfaceMgr::g_controller->state(), IController::SELECTED);
  map.moveView(460, 350);
  game.runtime->input().move({300, 100});
  game.settle();
  ASSERT_TRUE(game.tap("button_sell"));
  game.settle();
  ASSERT_TRUE(game.tap("SellItemWindow/button_close"));
  game.settle();
  EXPECT_TRUE(game.tap("group_follow/button_ok"));
}

TEST_F(Building, TheSignsBesideSmallClubsAreSeenWholeAndLieFree) {
  const auto placeOf = [this](const char* control) {
    return game.control(control)->boundsIn(game.runtime->stage());
  };
  // Each size of club is loaded anew and then looked at on three stages. The check against the
  // buttons of the building mode comes after that loop, so it is made on the last and widest
  // stage.
  for (const std::uint32_t step : {1, 3, 5}) {  // squares, which grow to the right
    change([step](sandbox::Player& player) { player.expansion = step; });
    game.restart();
    ASSERT_TRUE(game.enterClub("10001"));
    for (const auto& [width, height] : {std::pair{800, 480}, {1280, 720}, {2340, 1080}}) {
      SCOPED_TRACE(std::to_string(step) + " on " + std::to_string(width));
      game.runtime->stage().fit(width, height);
      InterfaceMgr::g_map->moveCenter();
      game.settle();
      for (const char* sign : {"button_kuojianright", "button_banjia"}) {
        EXPECT_LE(placeOf(sign).right(), game.runtime->stage().stageWidth()) << sign;
      }
    }
    ASSERT_TRUE(enter());
    for (const char* sign : {"button_kuojianright", "button_banjia"}) {
      for (const char* button : {"button_ok", "button_calcel"}) {
        EXPECT_TRUE(placeOf(sign).intersect(placeOf(button)).empty()) << sign << " under " << button;
      }
    }
  }
}

TEST_F(Building, TheClubMovesThroughAllScenes) {
  beginRich();
  for (std::uint32_t scene = 2; scene <= 5; ++scene) {
    SCOPED_TRACE(scene);
    ASSERT_TRUE(game.tap("button_banjia"));
    game.settle();
    ASSERT_TRUE(game.tap("goBtn"));
    ASSERT_TRUE(game.until([&] { return game.sees("成功前往："); }));
    game.settle();
    EXPECT_EQ(player().scene, scene);
    // The notice of the move has to be closed first. How many boxes with new guests follow isn't
    // fixed, so they are closed until none is left.
    ASSERT_TRUE(game.tap("btn_quxiao")) << "the notice comes before the new guests";
    game.settle();
    while (game.control("UnlockCustomer")) {
      ASSERT_TRUE(game.tap("UnlockCustomer/button_ok"));
      game.settle();
    }
  }
  EXPECT_FALSE(game.control("button_banjia")) << "there is no other place";
  EXPECT_TRUE(game.control("button_kuojianright"));
  expectAgreement();
}

TEST_F(Building, TheClubGrowsAndMovesOnceWhateverBecomesOfTheAnswer) {
  using Manner = sandbox::GameServer::Manner;
  beginRich();
  // The second value tells whether the world carries the request out. An unheard or late answer
  // still means that it was done, so size and scene grow by 1 in those cases and by 0 in the
  // others.
  const std::pair<Manner, bool> cases[] = {
      {Manner::Failing, false}, {Manner::Unheard, true}, {Manner::Rubbish, false}, {Manner::Late, true}};
  for (const auto& [manner, done] : cases) {
    SCOPED_TRACE(static_cast<int>(manner));
    const auto sizeAndPlace = [&] { return std::pair(player().expansion, player().scene); };
    const auto [size, scene] = sizeAndPlace();
    const auto behave = [&](Manner manner) {
      for (const int command : {cspkg::CS_CMD_EXPANSION, cspkg::CS_CMD_CHANGE_SCENE})
        game.servers->game.behave(command, manner);
    };
    behave(manner);
    // Waits until the server has counted the request, since a tap returns before that. A failed
    // tap is handed back without waiting.
    const auto asks = [&](int command, const char* button) {
      const int before = game.servers->game.asked(command);
      const auto tapped = game.tap(button);
      return tapped ? game.until([&] { return game.servers->game.asked(command) > before; }) : tapped;
    };
    rt::the<ClubExpand>().onExpand();
    game.settle();
    ASSERT_TRUE(asks(cspkg::CS_CMD_EXPANSION, "button_ok"));
    game.pass(5000);
    // Only the late case goes back to answering at this point. The manner is set again afterwards,
    // so that the move meets the same trouble as the expansion.
    if (manner == Manner::Late) behave(Manner::Answering);
    game.settle(100);
    behave(manner);
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
    InterfaceMgr::g_nuiDialog->showNUI<MoveHome>();
    game.settle();
    ASSERT_TRUE(asks(cspkg::CS_CMD_CHANGE_SCENE, "goBtn"));
    game.pass(8000);
    behave(Manner::Answering);
    game.settle(100);
    for (int boxes = 0; boxes < 5; ++boxes) {  // the notice, and the guests who come there
      for (const char* button : {"btn_quxiao", "button_ok"}) {
        if (game.control<rt::DisplayObject>(button)) game.tap(button);
      }
      game.pass(2000);
      game.settle();
    }
    // A request repeated because its answer was lost must not count twice: the world may be one
    // step further, never two, and the game has to know it.
    EXPECT_EQ(sizeAndPlace(), std::pair(size + done, scene + done));
    EXPECT_EQ(InterfaceMgr::g_user->clubExpandLevel, static_cast<int>(size + done));
    EXPECT_EQ(InterfaceMgr::g_user->sceneID, static_cast<int>(scene + done));
    expectAgreement();
  }
}

TEST_F(Building, TheOlderBoxHandsOverASceneIncomeOnce) {
  const auto box = InterfaceMgr::g_ui->showUI(UIDefines::UIID_MOVE_INCREASE).as<UIMoveIncrease>();
  ASSERT_TRUE(box);
  const GameUser& user = *InterfaceMgr::g_user;
  const std::uint32_t had = user.clubMoney;
  box->updateInfo(300, had + 300);
  EXPECT_EQ(user.clubMoney, had) << "not before it has been collected";
  // Hiding the box is enough to hand the income over. The amount must be had + 300 afterwards, and
  // nothing may be left in clubTempMoney to be added again.
  InterfaceMgr::g_ui->hideUI(UIDefines::UIID_MOVE_INCREASE);
  game.settle();
  EXPECT_EQ(user.clubMoney, had + 300);
  EXPECT_EQ(user.clubTempMoney, 0u);
}

TEST_F(Building, GameAndWorldAgreeWhateverBecomesOfASave) {
  using Manner = sandbox::GameServer::Manner;
  change([](sandbox::Player& player) {
    player.money = 100'000;
    player.level = 8;
  });
  game.restart();
  ASSERT_TRUE(game.enterClub("10001"));
  // The cases share one player, so their order matters. Refused or lost deals cost nothing and
  // leave 100,000. With a refused layout the wall is paid all the same: 12,000 off makes 88,000.
  // The other wall costs 46,000, leaving 42,000, and buying the first one again leaves 30,000.
  const struct {
    const char* what;
    int cmd;
    Manner manner;
    int wall;
    std::uint32_t left;
  } cases[] = {
      {"the deal is refused", cspkg::CS_CMD_SHOP, Manner::Failing, 24002, 100'000},
      {"the deal is lost", cspkg::CS_CMD_SHOP, Manner::Silent, 24002, 100'000},
      {"rubbish answers the deal", cspkg::CS_CMD_SHOP, Manner::Rubbish, 24002, 100'000},
      {"the layout is refused", cspkg::CS_CMD_DECORATION, Manner::Failing, 24002, 88'000},
      {"the layout is lost", cspkg::CS_CMD_DECORATION, Manner::Silent, 24003, 42'000},
      {"the answer to the layout is lost", cspkg::CS_CMD_DECORATION, Manner::Unheard, 24002, 30'000},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ASSERT_TRUE(enter());
    ASSERT_TRUE(take(4, c.wall));
    ASSERT_EQ(InterfaceMgr::g_map->getWallID(), c.wall);
    game.servers->game.behave(c.cmd, c.manner);
    ASSERT_TRUE(game.tap("part_Bottom/button_ok"));
    // A save that succeeds lets the player go on furnishing, but each of these troubles has to end
    // the building mode, within a wait of 120.
    EXPECT_TRUE(game.until([] { return !isBuilding(); }, 120));
    // The server answers properly again before the comparison, and before the next case enters the
    // building mode.
    game.servers->game.behave(c.cmd, Manner::Answering);
    game.settle();
    EXPECT_FALSE(InterfaceMgr::g_ui->getUI(UIDefines::UIID_PENDING)) << "the waiting box is still up";
    // More than one notice of the failure may come up, and a box left open would be in the way of
    // the next case.
    while (game.sees("装修失败")) {
      ASSERT_TRUE(game.tap("button_ok"));
      game.settle();
    }
    EXPECT_EQ(player().money, c.left);
    expectAgreement();
  }
}

}  // namespace
}  // namespace velora
