// Buying, selling and laying out furniture, more room, other scenes, and when the world refuses.

#include <numeric>

#include "features/building/codes.schema.h"
#include "features/building/decoration.schema.h"
#include "features/building/expansion.schema.h"
#include "features/building/scene.schema.h"
#include "features/guests/codes.schema.h"
#include "features/shop/codes.schema.h"
#include "features/shop/deals.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSClubDecorationItem;
using cspkg::CSPkgBody;
using Items = std::vector<CSClubDecorationItem>;

// Plays a game that sends real requests to the sandbox server and compares the answers and the
// stored player with what the rules in Building.cpp demand. The fixture wraps the two main
// requests, deal and lay, and gives ways to count a player's pieces and to write the player out as
// text. Most tests first put the player into a known state with change, then ask, then look at
// both sides. Tables of cases keep one request that succeeds next to others that miss by a single
// condition.
constexpr std::uint32_t kStool = 23001, kThrone = 23005, kPlant = 28001, kFloor = 25002, kSlotMachine = 31001,
                        kRentedTower = 30108, kPumpkinFloor = 20072, kBar = 22001;

class Building : public AskingTest {
 protected:
  /// The number of the answer: 7 when the deal is done.
  std::uint32_t deal(cspkg::CSDealReq asked) {
    // Stays 0 if no shop answer comes, which matches none of the expected numbers.
    std::uint32_t member = 0;
    bool done = false;
    ask(scope, &CSPkgBody::shop, &cspkg::CSShopCmd::dealReq, std::move(asked),
        [&](const cspkg::CSShopPkg* shop) {
          if (shop) member = shop->shopCmdID;
          // Only a deal that is done replaces this, so after a refusal it still holds the one
          // before.
          if (shop && shop->content.dealRsp) last = *shop->content.dealRsp;
          done = true;
        });
    // The callback writes to variables of this call, so the answer has to be waited for before
    // returning.
    EXPECT_TRUE(game.until([&] { return done; }));
    return member;
  }
  // Sends the present layout along, so that the club stays as it is and the new piece is left in
  // storage.
  std::uint32_t buy(std::uint32_t id, std::uint32_t method = cspkg::CS_SHOP_BUY_METHOD_PAPER_MONEY) {
    return deal({.buyGoodsInfo = {{.ID = id, .buyMethod = method, .number = 1}},
                 .clubDecoration = {.items = player().decoration.items}});
  }
  // A refused layout comes back in the same member with its result set, so the answer can be read
  // without a check in either case.
  cspkg::CSDecorationRsp lay(Items items) {
    return *answer(&CSPkgBody::decoration, &cspkg::CSDecorationUnion::decorationReq,
                   {.type = cspkg::CS_DECORATION_TYPE_CLUB, .decoration = {.items = std::move(items)}},
                   &cspkg::CSDecorationUnion::decorationRsp);
  }
  // Standing pieces count one each, stacks by their number. Laying out moves pieces between the
  // two and must leave this sum alone.
  static std::size_t owned(const Player& player) {
    const auto& stored = player.storage.items;
    return std::accumulate(stored.begin(), stored.end(), player.decoration.items.size(),
                           [](std::size_t sum, const auto& stack) { return sum + stack.number; });
  }
  // Lists what differs from a fresh player. Comparing two such texts shows a change in any stored
  // value, without naming the fields one by one.
  static std::string write(const Player& player) {
    std::string text;
    player.changes(Player(10001), [&](const std::string& name, const std::string& value) {
      text += name + "=" + value + "\n";
    });
    return text;
  }

  cspkg::CSDealRsp last;
};

TEST_F(Building, WhatIsBoughtLiesInStorageUntilTheLayoutHoldsIt) {
  const Player before = player();
  ASSERT_EQ(buy(kStool), cspkg::CS_SHOP_CMD_DEAL_RSP);
  EXPECT_EQ(last.totalMoneyInPaperLeft.value(), before.money - 900);
  ASSERT_EQ(player().storage.items.size(), before.storage.items.size() + 1);

  Items club = player().decoration.items;
  club.push_back({.id = kStool, .xpos = 8, .ypos = 5});
  const auto laid = lay(club);
  EXPECT_EQ(laid.result, 0u);
  EXPECT_EQ(laid.clubDecoration.items, club);
  // The stack is gone again, not left behind with a number of 0.
  EXPECT_EQ(laid.decorations.items, before.storage.items);
  EXPECT_EQ(player().decoration.items, club);
  const std::uint32_t assets = laid.assets;

  // Sold from the club, though another one stands there: the one that the new layout misses.
  club.pop_back();
  ASSERT_EQ(deal({.sellGoodsId = {kStool}, .clubDecoration = {.items = club}, .sellGoodsEndUseTime = {0}}),
            cspkg::CS_SHOP_CMD_DEAL_RSP);
  // The stool cost 900 and sells for 360, so the player is 540 poorer in the end.
  EXPECT_EQ(player().money, before.money - 900 + 360);
  EXPECT_EQ(player().decoration.items, club);
  // Assets count what a piece sells for, not what it cost, hence 360 and not 900.
  EXPECT_EQ(lay(club).assets, assets - 360);
}

TEST_F(Building, ADealIsDoneWholeOrNotAtAll) {
  // The sums sit between the cases: 2000 pays for two stools at 900 but not for three, 3 gold is
  // too little for the throne, and level 17 is too low for piece 28008.
  change([](Player& player) {
    player.money = 2000;
    player.gold = 3;
    player.level = 17;
  });
  using Buy = cspkg::CSBuyGoodsInfo;
  // The numbers of a purchase are id, method and count, with 0 for paper money and 1 for gold.
  // Where a case has several lines, the first could be done alone, so a deal that stopped halfway
  // would show in the player.
  const struct {
    const char* what;
    std::vector<Buy> buy;
    std::vector<std::uint32_t> sell;
    std::uint32_t answer;
  } cases[] = {
      {"no such piece", {{kStool, 0, 1}, {29999, 0, 1}}, {}, cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP},
      {"in the other money", {{kStool, 1, 1}}, {}, cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP},
      {"a gift", {{kPumpkinFloor, 0, 1}}, {}, cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP},
      {"for a higher level", {{kStool, 0, 1}, {28008, 1, 1}}, {}, cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP},
      {"not the player's", {}, {kStool, kThrone}, cspkg::CS_SHOP_CMD_DEAL_ID_ERROR_RSP},
      {"too dear together",
       {{kStool, 0, 1}, {kStool, 0, 1}, {kStool, 0, 1}},
       {kPlant},
       cspkg::CS_SHOP_CMD_DEAL_PAPER_MONEY_ERROR_RSP},
      {"no gold", {{kStool, 0, 1}, {kThrone, 1, 1}}, {}, cspkg::CS_SHOP_CMD_DEAL_GOLD_ERROR_RSP},
  };
  const std::string before = write(player());
  for (const auto& c : cases) {
    // The end times are as many zeros as there are pieces to sell, since none of these is rented.
    EXPECT_EQ(deal({.buyGoodsInfo = c.buy,
                    .sellGoodsId = c.sell,
                    .sellGoodsEndUseTime = std::vector<std::uint32_t>(c.sell.size())}),
              c.answer)
        << c.what;
    EXPECT_EQ(write(player()), before) << c.what;
  }
}

TEST_F(Building, ALayoutKeepsTheRules) {
  // Adds 32 pieces, which the last line of the test counts again.
  change([](Player& player) {
    player.addToStorage(kBar, 1);
    player.addToStorage(kStool, 30);
    player.addToStorage(kFloor, 1);
  });
  const Items club = player().decoration.items;
  Items stools;
  // Twenty stools in rows of eight, from 1, 3 to 4, 5, with no tile used twice. So they fit the
  // room, and only the limit on their number can refuse them.
  for (std::uint32_t i = 0; i < 20; ++i)
    stools.push_back({.id = kStool, .xpos = 1 + i % 8, .ypos = 3 + i / 8});
  const struct {
    const char* what;
    Items items;
    std::uint32_t result;
  } cases[] = {
      {"unknown", {{.id = 29999}}, cspkg::CS_DECORATION_RESULT_NOT_EXIST},
      {"not owned", {{.id = kThrone, .xpos = 8, .ypos = 8}}, cspkg::CS_DECORATION_RESULT_NOT_FIND},
      {"two floors", {{.id = 25001}, {.id = kFloor}}, cspkg::CS_DECORATION_RESULT_NO_SPACE},
      {"on another",
       {{.id = kStool, .xpos = 5, .ypos = 5}, {.id = kStool, .xpos = 5, .ypos = 5}},
       cspkg::CS_DECORATION_RESULT_NO_SPACE},
      {"outside", {{.id = kStool, .xpos = 10, .ypos = 5}}, cspkg::CS_DECORATION_RESULT_NO_SPACE},
      {"before the door", {{.id = kStool, .xpos = 0, .ypos = 2}}, cspkg::CS_DECORATION_RESULT_NO_SPACE},
      {"too many", stools, cspkg::CS_DECORATION_RESULT_EXCEED_MAX_DECORATION_COUNT},
  };
  const std::string before = write(player());
  for (const auto& c : cases) {
    EXPECT_EQ(lay(c.items).result, c.result) << c.what;
    // Pieces have been moved by the time most of these are refused, so this checks that the player
    // is put back.
    EXPECT_EQ(write(player()), before) << c.what;
  }
  EXPECT_EQ(lay(club).result, 0u);
  // The floor bought above replaces the old one, which goes to storage with the rest of the club.
  EXPECT_EQ(lay({{.id = kFloor}}).result, 0u) << "all but the floor may lie in storage";
  // Nothing may be lost or doubled on the way: the pieces of the first club and the 32 added ones
  // are still there.
  EXPECT_EQ(owned(player()), club.size() + 32);
}

TEST_F(Building, ABrokenPieceCanBeSoldButNotPutAway) {
  change([](Player& player) {
    player.decoration.items = {{.id = kSlotMachine, .xpos = 5, .ypos = 5}};
    player.stamina = 30;
  });
  // The piece was put straight into the player without a uid, and laying out the same club gives
  // it one.
  const auto laid = lay(player().decoration.items);
  ASSERT_EQ(laid.commercialFurniture.items.size(), 1u);
  const std::uint32_t uid = laid.commercialFurniture.items[0].uid;
  EXPECT_EQ(laid.clubDecoration.items[0].uid, uid);
  // Each call lets half an hour pass and then collects from the slot machine.
  const auto gather = [&] {
    clock.advance(30 * 60 * 1000);
    return answer(&CSPkgBody::comFurniturePkg, &cspkg::CSCommercialFurnitureUnion::gatherMoneyReq,
                  {.uid = uid}, &cspkg::CSCommercialFurnitureUnion::gatherMoneyRsp)
        ->status;
  };
  // Collects until the status is no longer OK. The 20 rounds only keep the loop finite: if the
  // piece were still whole, the next check would fail.
  for (int i = 0; i < 20 && gather() == cspkg::CS_COMMERCIAL_FURNITURE_STATUS_OK; ++i) {
  }
  EXPECT_EQ(lay({}).result, cspkg::CS_DECORATION_RESULT_IN_REPAIR);
  // The uid makes this the same piece on another tile, so it counts as staying in the club.
  const Items moved{{.id = kSlotMachine, .xpos = 7, .ypos = 7, .uid = uid}};
  EXPECT_EQ(lay(moved).clubDecoration.items, moved) << "it may be moved";
  // No layout is sent, so the sale doesn't pass through furnish and its rule about repairs.
  EXPECT_EQ(deal({.sellGoodsId = {kSlotMachine}, .sellGoodsEndUseTime = {0}}), cspkg::CS_SHOP_CMD_DEAL_RSP);
  EXPECT_EQ(lay({}).result, 0u);
}

TEST_F(Building, WhatIsLentRunsOut) {
  // Clearing the club leaves the tile at 5, 5 free for the tower.
  change([](Player& player) {
    player.money = 100'000;
    player.level = 6;
    player.decoration.items.clear();
  });
  ASSERT_EQ(buy(kRentedTower), cspkg::CS_SHOP_CMD_DEAL_RSP);
  const std::uint32_t end = last.buySuccessGoodsId.at(0).endUseTime;
  EXPECT_EQ(end, server.now() + 7 * 24 * 60 * 60);
  // The end is left out on purpose, and takeOut has to fill it in from storage.
  const auto laid = lay({{.id = kRentedTower, .xpos = 5, .ypos = 5}});
  EXPECT_EQ(laid.clubDecoration.items.at(0).endUseTime, end) << "though the game did not know it yet";
  // Eight days, one more than the piece is lent for.
  clock.advance(std::int64_t{8} * 24 * 60 * 60 * 1000);
  EXPECT_TRUE(player().decoration.items.empty());
  // It must be gone from both lists, not just moved from the club to storage.
  EXPECT_FALSE(std::ranges::count(player().storage.items, kRentedTower, &cspkg::CSStorageDecorationItem::id));
}

TEST_F(Building, TheRoomGrowsAsFarAsTheSceneAllows) {
  const auto expand = [this](std::uint32_t id) {
    return *answer(&CSPkgBody::expansion, &cspkg::CSExpansionUnion::expansionReq,
                   {.id = id, .payType = cspkg::CS_PAYTYPE_MONEY}, &cspkg::CSExpansionUnion::expansionRsp);
  };
  // The first row has exactly the level and the money it needs; the next two lack one of either.
  // Sizes 6 and 24 are both beyond the scene, but 24 has no row at all, and that is checked first.
  const struct {
    std::uint32_t from, to, level, money, result;
  } cases[] = {
      {1, 2, 2, 8000, cspkg::CS_EXPANSION_RESULT_OK},
      {1, 2, 2, 7999, cspkg::CS_EXPANSION_RESULT_NOT_ENOUGH_MONEY},
      {1, 2, 1, 8000, cspkg::CS_EXPANSION_RESULT_LOW_LEVEL},
      {1, 3, 80, 99999999, cspkg::CS_EXPANSION_RESULT_EXPANDID_TOOLOW_OR_TOOHIGH},
      {5, 6, 80, 99999999, cspkg::CS_EXPANSION_RESULT_SCENE_MAX_REACHED},
      {23, 24, 80, 99999999, cspkg::CS_EXPANSION_RESULT_NOT_EXIST},
  };
  for (const auto& c : cases) {
    change([&](Player& player) {
      player.expansion = c.from;
      player.level = c.level;
      player.money = c.money;
    });
    const auto reply = expand(c.to);
    EXPECT_EQ(reply.result, c.result) << c.from << " to " << c.to;
    EXPECT_EQ(player().expansion, c.result ? c.from : c.to);
    // The first row brings exactly the price of 8000, so nothing is left; a refusal takes nothing.
    EXPECT_EQ(player().money, c.result ? c.money : 0);
  }
}

TEST_F(Building, TheClubMovesToTheNextSceneOnly) {
  // As above, the first row just meets level 10, comfort 800 and price 100'000, and the next three
  // miss one of them by 1. The last rows have plenty of everything, so only the choice of scene
  // can refuse them.
  const struct {
    std::uint32_t from, to, level, comfort, money, error;
  } cases[] = {
      {1, 2, 10, 800, 100'000, 0},
      {1, 2, 10, 800, 99'999, cspkg::CS_CHANGE_SCENE_ERROR_MONEY_NOT_ENOUGH},
      {1, 2, 10, 799, 100'000, cspkg::CS_CHANGE_SCENE_ERROR_COMFORT_NOT_ENOUGH},
      {1, 2, 9, 800, 100'000, cspkg::CS_CHANGE_SCENE_ERROR_CLUB_LEVEL_NOT_REACHED},
      {1, 1, 80, 99'999, 99'999'999, cspkg::CS_CHANGE_SCENE_ERROR_SAME_SCENE_ID},
      {1, 3, 80, 99'999, 99'999'999, cspkg::CS_CHANGE_SCENE_ERROR_INVALID_SCENE_ID},
      {5, 6, 80, 99'999, 99'999'999, cspkg::CS_CHANGE_SCENE_ERROR_INVALID_SCENE_ID},
  };
  for (const auto& c : cases) {
    // This needs the world and not just the player, because comfort is set through a word that one
    // of the answers offers.
    server.change([&](World& world) {
      Player& player = world.player(10001);
      player.decoration.items.clear();
      player.scene = c.from;
      player.level = c.level;
      player.money = c.money;
      for (const auto& each : world.answers()) {
        for (const auto& word : each->words()) {
          if (word.word == "comfort") word.set(player, c.comfort);
        }
      }
    });
    // An error comes in another member, changeErrorRsp, so a refused move gives no value here.
    const auto moved = answer(&CSPkgBody::changeScene, &cspkg::CSChangeSceneUion::changeReq,
                              {.sceneId = c.to}, &cspkg::CSChangeSceneUion::changeRsp);
    EXPECT_EQ(moved.has_value(), c.error == 0) << c.from << " to " << c.to << ", error " << c.error;
    EXPECT_EQ(player().scene, c.error ? c.from : c.to);
    EXPECT_EQ(player().money, c.error ? c.money : 0);
  }
}

}  // namespace
}  // namespace velora::sandbox
