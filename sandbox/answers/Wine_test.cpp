// What the cellar sells, mixes and refuses.

#include "features/wine/codes.schema.h"
#include "features/wine/mixing.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"
#include "sandbox/DrinkIncome.h"

namespace velora::sandbox {
namespace {

using Cmd = cspkg::CSWineMakingCmd;

// Each test drives a server through requests, moves the clock by hand and compares the replies and
// the player with worked-out sums. A helper's result is false where the expected reply member did
// not come, which is how refusals are tested; query and signIn don't check this, so they are for
// requests that must succeed.
class Wine : public AskingTest {
 protected:
  template <class Request, class Answer>
  auto wine(Request Cmd::*request, typename Request::Value value, Answer Cmd::*member) {
    return answer(&cspkg::CSPkgBody::wineMaking, request, std::move(value), member);
  }
  auto make(std::vector<std::uint32_t> drinks) {
    return wine(&Cmd::makeWineReq, {.wineId = std::move(drinks)}, &Cmd::makeWineRsp);
  }
  auto query() { return *wine(&Cmd::queryWineReq, {}, &Cmd::queryWineRsp); }
  cspkg::CSClubRsp signIn() {
    return *answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
  }
  // Level is a field of the player, but comfort is set through whichever words of the world's
  // answers are called comfort. Tests that need an exact comfort also clear the decoration items.
  void have(std::uint32_t level, std::uint32_t comfort) {
    server.change([&](World& world) {
      world.player(10001).level = level;
      for (const auto& each : world.answers()) {
        for (const auto& word : each->words()) {
          if (word.word == "comfort") word.set(world.player(10001), comfort);
        }
      }
    });
  }
  // Multiplied in 64 bits: the longest time used here is a year of 31536000 seconds, whose
  // milliseconds would overflow a 32-bit int.
  void pass(int seconds) { clock.advance(seconds * std::int64_t{1000}); }
};

TEST_F(Wine, MixesOneBatchAfterTheOtherAndLosesWhatFindsNoRoom) {
  const auto club = signIn();
  ASSERT_EQ(club.wineCabinet.wineList.size(), 2u);
  EXPECT_EQ(club.wineCabinet.wineList[1], (cspkg::CSWine{.id = 2, .stockCount = 2, .level = 1}));
  EXPECT_EQ(club.mixingGlass.mixingGlassId, 1u);

  // The batches cost 1000, 1050 and 1000 of the 5000 at the start, which leaves 1950, and take 20
  // seconds each, one after the other.
  const auto made = make({1, 2, 1});
  ASSERT_TRUE(made);
  EXPECT_EQ(made->totalPaperMoney, 5000u - 1000 - 1050 - 1000);
  EXPECT_EQ(made->mixingGlass.totalTimeLeftInSecond, 60u);
  EXPECT_FALSE(make({1})) << "all places are taken";
  pass(25);
  auto state = query();
  EXPECT_EQ(state.wineQueue.wineQueue, (std::vector<std::uint32_t>{2, 1}));
  EXPECT_EQ(state.wineQueue.firstWineTimeLeftInSecond, 15u);
  EXPECT_EQ(state.wineCabinet.wineList[0].wineOccopied, 350u);

  // Who takes out the batch that is being mixed gets all back, and the next one begins.
  const auto cancelled =
      wine(&Cmd::cancelMakeWineReq, {.wineId = 2, .queuePosition = 0}, &Cmd::cancelMakeWineRsp);
  // The 1050 for drink 2 come back: 1950 + 1050 = 3000. Drink 1 moves up and starts with its full
  // 20 seconds.
  ASSERT_TRUE(cancelled);
  EXPECT_EQ(cancelled->totalPaperMoney, 3000u);
  EXPECT_EQ(cancelled->mixingGlass.firstWineTimeLeftInSecond, 20u);
  EXPECT_FALSE(wine(&Cmd::cancelMakeWineReq, {.wineId = 2, .queuePosition = 0}, &Cmd::cancelMakeWineRsp));
  make({1, 1});
  // The three batches end at seconds 45, 65 and 85 from the start, so at 84 the last is still
  // mixing. The shelf holds 2 x 350 = 700, and a batch that finds it nearly full just replaces
  // what guests have taken.
  pass(59);
  state = query();
  EXPECT_EQ(state.wineQueue.wineQueue.size(), 1u);
  EXPECT_EQ(state.wineCabinet.wineList[0].wineOccopied, 700u - 3) << "guests have bought since";
  pass(1);
  EXPECT_EQ(query().wineCabinet.wineList[0].wineOccopied, 700u);
}

TEST_F(Wine, GuestsBuyEachMinuteAlsoWhileNobodyPlays) {
  signIn();
  make({1});
  // 20 seconds to finish the batch, then ten minutes of sales: 200 guests x 105 / 215 gives 97
  // whole buyers, and 97 x 11 = 1067.
  pass(20 + 60 * 10);
  const auto club = signIn();
  // 20 guests a minute, of whom 105 in 215 want the first drink; the others find theirs sold out. Each of the
  // 97 pays 10 and tips 1.
  EXPECT_EQ(club.wineCabinet.wineList[0].wineOccopied, 350u - 97);
  EXPECT_EQ(club.offlineIncome.paperMoneyAdded, 1067u);
  EXPECT_EQ(signIn().offlineIncome.paperMoneyAdded, 1067u) << "the first reply may have been lost";
  EXPECT_EQ(player().money, 5067u);
  // Until another request comes, signing in repeats the same offline income, though the money is
  // added once: 5000 - 1000 + 1067 = 5067. This query ends the repeating.
  query();
  EXPECT_EQ(signIn().offlineIncome.paperMoneyAdded, 0u) << "the player knows";
  // A year outlasts the stock: all 350 units bring 10 each and 1 in tips, 3500 + 350. The
  // DrinkIncome total below leaves the tips out.
  pass(60 * 60 * 24 * 365);
  EXPECT_EQ(signIn().wineCabinet.wineList[0].wineOccopied, 0u);
  EXPECT_EQ(player().money, 4000u + 3500 + 350);
  server.change([](World& world) { EXPECT_EQ(world.the<DrinkIncome>().total(world.player(10001)), 3500u); });
}

TEST_F(Wine, RefusesWithoutLossWhatTheTablesDontAllow) {
  // Asks for the error reply and gives its code, or -1 when none came, so a request that succeeds
  // yields kDone.
  const auto code = [this](auto request, auto value, auto error, auto field) {
    const auto refused = wine(request, value, error);
    return refused ? static_cast<int>((*refused).*field) : -1;
  };
  const auto unlock = [&](std::uint32_t drink) {
    return code(&Cmd::unlockWineReq, cspkg::CSWineMakingUnlockWineReq{.wineId = drink},
                &Cmd::unlockWineErrorRsp, &cspkg::CSWineMakingUnlockWineErrorRsp::result);
  };
  const auto upgrade = [&](std::uint32_t drink) {
    return code(&Cmd::upgradeWineReq, cspkg::CSWineMakingUpgradeWineReq{.wineId = drink},
                &Cmd::upgradeWineErrorRsp, &cspkg::CSWineMakingUpgradeWineErrorRsp::errorCode);
  };
  const auto addPlace = [&](std::uint32_t) {
    return code(&Cmd::unlockMixingGlassReq, cspkg::CSWineMakingUnlockMixingGlassReq{},
                &Cmd::unlockMixingGlassErrorRsp, &cspkg::CSWineMakingUnlockMixingGlassErrorRsp::result);
  };
  const auto addStock = [&](std::uint32_t drink) {
    return code(&Cmd::addStockReq, cspkg::CSWineMakingAddStockReq{.wineId = drink}, &Cmd::addStockErrorRsp,
                &cspkg::CSWineMakingAddStockErrorRsp::error);
  };
  constexpr std::uint32_t kLemons = 10603;
  constexpr int kDone = -1;
  // The rows share one world and build on each other, so their order matters: the last one is
  // refused because the row before it left drink 1 growing. Limits are tried from both sides, such
  // as 2999 and 3000 for unlocking drink 3.
  const struct {
    const char* what;
    std::function<int(std::uint32_t)> ask;
    std::uint32_t drink, level, comfort, money, lemons;
    int code;
  } cases[] = {
      {"unlock", unlock, 4, 80, 0, 9999999, 0, cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INVALID_WINE_ID},
      {"unlock", unlock, 3, 1, 0, 3000, 0, cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INSUFFICIENT_CLUB_LEVEL},
      {"unlock", unlock, 3, 2, 0, 2999, 0, cspkg::CS_WINE_MAKING_UNLOCK_WINE_ERROR_INSUFFICIENT_MONEY},
      {"unlock", unlock, 3, 2, 0, 3000, 0, kDone},
      {"upgrade", upgrade, 9, 80, 500, 9999, 9, cspkg::CS_WINE_MAKING_UPGRADE_WINE_INVALID_WINE},
      {"upgrade", upgrade, 1, 2, 500, 1500, 2, cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_CLUB_LEVEL},
      {"upgrade", upgrade, 1, 3, 500, 1500, 1, cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_PROPS},
      {"upgrade", upgrade, 1, 3, 500, 1499, 2, cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_MONEY},
      {"upgrade", upgrade, 1, 3, 500, 1500, 2, kDone},
      {"upgrade", upgrade, 1, 6, 0, 3000, 9, cspkg::CS_WINE_MAKING_UPGRADE_WINE_INSUFFICIENT_COMFORT},
      {"glass", addPlace, 0, 2, 0, 5000, 0,
       cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_CLUB_LEVEL},
      {"glass", addPlace, 0, 3, 0, 4999, 0, cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_MONEY},
      {"glass", addPlace, 0, 3, 0, 5000, 0, kDone},
      {"glass", addPlace, 0, 9, 0, 99999, 0,
       cspkg::CS_WINE_MAKING_UPGRADE_MIXING_GLASS_INSUFFICIENT_MATERIAL},
      {"stock", addStock, 9, 9, 0, 99999, 0, cspkg::CS_WINE_MAKING_ADD_STOCK_INVALID_WINE},
      {"stock", addStock, 1, 1, 0, 199, 0, cspkg::CS_WINE_MAKING_ADD_STOCK_INSUFFICIENT_MONEY},
      {"stock", addStock, 1, 1, 0, 200, 0, kDone},
      {"stock", addStock, 2, 1, 0, 9999, 0, cspkg::CS_WINE_MAKING_ADD_STOCK_ALREADY_ADDING},
  };
  for (const auto& c : cases) {
    have(c.level, c.comfort);
    // Sets money and lemons to exactly the row's amounts, whatever earlier rows left over, so that
    // the comparison after a refusal shows whether anything was taken.
    change([&](Player& player) {
      player.decoration.items.clear();  // no comfort but what was asked for
      player.money = c.money;
      player.takeFromBag(kLemons, player.inBag(kLemons));
      player.addToBag(kLemons, c.lemons);
    });
    SCOPED_TRACE(testing::Message() << c.what << " at level " << c.level << " with " << c.money);
    EXPECT_EQ(c.ask(c.drink), c.code);
    if (c.code != kDone) {
      EXPECT_EQ(player().money, c.money);
      EXPECT_EQ(player().inBag(kLemons), c.lemons);
    }
  }
  // One row of each kind went through: drink 3 joined the two from the start, drink 1 rose to
  // level 2 and the mixing glass became number 2.
  const auto state = query();
  EXPECT_EQ(state.wineCabinet.wineList.size(), 3u);
  EXPECT_EQ(state.wineCabinet.wineList[0].level, 2u);
  EXPECT_EQ(state.wineQueue.mixingGlassId, 2u);
}

TEST_F(Wine, RoomGrowsByItselfOrAtOnceForGold) {
  const auto grow = [this](std::uint32_t method, std::uint32_t gold) {
    return wine(&Cmd::addStockReq, {.wineId = 1, .addMethod = method, .accelerateGold = gold},
                &Cmd::addStockRsp);
  };
  const auto units = [this] { return wine(&Cmd::finishAddStockReq, {.wineId = 1}, &Cmd::finishAddStockRsp); };
  signIn();
  // The first growth costs 200 and leaves 4800, so the next one at 3000 leaves 1800, and
  // cancelling that one brings back all 4800.
  EXPECT_EQ(grow(0, 0)->addStockTimeLeftInSecond, 10u);
  EXPECT_FALSE(units());
  pass(10);
  EXPECT_EQ(units()->stockCount, 3u);
  EXPECT_EQ(units()->stockCount, 3u) << "the first answer may have been lost";

  grow(0, 0);  // 300 seconds for 3000
  EXPECT_EQ(player().money, 1800u);
  wine(&Cmd::cancelAddStockReq, {.wineId = 1}, &Cmd::cancelAddStockRsp);
  EXPECT_EQ(player().money, 4800u);
  grow(0, 0);
  // After 60 of 300 seconds 240 are left: four whole minutes and one make 5 gold, so 3 is refused
  // and 20 - 5 leaves 15.
  pass(60);
  EXPECT_FALSE(grow(1, 3)) << "four minutes and one";
  const auto grown = grow(1, 5);
  ASSERT_TRUE(grown);
  EXPECT_EQ(std::tuple(grown->stockCount, grown->addStockTimeLeftInSecond, grown->totalGoldLeft),
            std::tuple(4u, 0u, 15u));
  EXPECT_FALSE(grow(1, 5)) << "nothing grows";
}

TEST_F(Wine, FinishingNowCostsTheWholeMinutesLeftAndOne) {
  const auto finish = [this](std::uint32_t gold) {
    return wine(&Cmd::finisWineReq, {.accelerateGold = gold}, &Cmd::finishWineRsp);
  };
  signIn();
  EXPECT_FALSE(finish(0)) << "nothing is being mixed";
  make({1, 2});
  EXPECT_EQ(finish(0)->totalGoldLeft, 20u) << "at the first level it costs nothing";
  have(2, 0);
  change([](Player& player) { player.money = 99999; });
  wine(&Cmd::unlockWineReq, {.wineId = 3}, &Cmd::unlockWineRsp);
  // Drink 3 mixes for 60 seconds, so 60 + 60 + 20 = 140. Two whole minutes and one make 3 gold; 2
  // is refused without loss, and 20 - 3 leaves 17.
  make({3, 3, 1});  // 140 seconds
  EXPECT_FALSE(finish(2));
  EXPECT_EQ(player().gold, 20u);
  const auto finished = finish(3);
  ASSERT_TRUE(finished);
  EXPECT_EQ(finished->totalGoldLeft, 17u);
  EXPECT_EQ(finished->wineCabinet.wineList[2].wineOccopied, 700u);
  EXPECT_TRUE(finished->wineQueue.wineQueue.empty());
}

TEST_F(Wine, ComfortOpensColoursWhosePlacesDoMore) {
  const auto marks = [this] {
    std::vector<std::uint32_t> types;
    for (const auto& place : query().wineQueue.specialWine.queue) types.push_back(place.type);
    return types;
  };
  const auto mixOne = [this] {
    make({1});
    pass(20);
  };
  signIn();
  EXPECT_EQ(marks(), std::vector<std::uint32_t>(10));
  have(3, 999);
  change([](Player& player) {
    player.money = 100000;
    player.decoration.items.clear();  // no comfort but what was asked for
  });
  EXPECT_EQ(marks(), std::vector<std::uint32_t>(10));
  have(3, 1000);
  EXPECT_EQ(marks(), (std::vector<std::uint32_t>{0, 0, 1, 0, 0, 0, 0, 1, 0, 0}));
  have(3, 8000);
  // This request lets the server see comfort 8000 before it drops to 0; the colours opened by then
  // must stay.
  query();
  have(3, 0);
  EXPECT_EQ(query().wineQueue.specialWine.isAvaliable, std::vector<std::uint32_t>(4, 1)) << "they stay open";

  // The marks move up one place with each finished batch. The pink one at index 2 reaches the
  // front after two batches, and after the third the one from index 7 stands at index 4.
  mixOne();
  mixOne();
  const auto before = player();
  mixOne();  // in a pink place: sold at once, and its place has made room
  EXPECT_EQ(query().wineCabinet.wineList[0].wineOccopied, 700u - 6);
  // Pink sells 350 units at 10 each, 3500 at once. The check asks for at least that much, as
  // ordinary guests pay in the same 20 seconds.
  EXPECT_GE(player().money, before.money - 1000 + 3500);
  EXPECT_EQ(marks()[4], 1u);

  // A cancel moves the drinks and leaves the marks.
  make({1, 2});
  wine(&Cmd::cancelMakeWineReq, {.wineId = 1, .queuePosition = 0}, &Cmd::cancelMakeWineRsp);
  EXPECT_EQ(marks()[4], 1u);
}

TEST_F(Wine, GuestsOrderTenBatchesADay) {
  signIn();
  have(1, 8000);  // at this level all can be finished at once, for nothing
  change([](Player& player) { player.money = 100'000'000; });
  const auto orders = [&] {
    int orders = 0;
    // 100 rounds of three batches. Finishing is free at level 1, so the clock stands still and all
    // 300 fall on one day. Just the three places a round uses up are counted, so no mark counts
    // twice as it moves forward.
    for (int batches = 0; batches < 300; batches += 3) {
      const auto places = query().wineQueue.specialWine.queue;
      orders += static_cast<int>(std::count_if(places.begin(), places.begin() + 3, [](const auto& place) {
        return place.type == cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE;
      }));
      make({1, 1, 1});
      wine(&Cmd::finisWineReq, {.accelerateGold = 0}, &Cmd::finishWineRsp);
    }
    return orders;
  };
  EXPECT_EQ(orders(), 10);
  pass(60 * 60 * 24);
  EXPECT_EQ(orders(), 10);
}

TEST_F(Wine, EachColourKeepsItsPromise) {
  signIn();
  have(12, 8000);
  change([](Player& player) { player.money = 1000000; });
  const auto first = [this] { return query().wineQueue.specialWine.queue[0]; };
  // How long the batch takes, what it leaves on the shelf and what it pays at once: yellow doubles
  // 350 to 700, green needs no time, and pink sells 350 x 10 and leaves nothing.
  struct Case {
    std::uint32_t type;
    int seconds;
    std::uint32_t stock, reward;
  };
  for (const Case& c : {Case{cspkg::CS_MIXING_GLASS_SPECIAL_WINE_PINK, 20, 0, 350 * 10},
                        Case{cspkg::CS_MIXING_GLASS_SPECIAL_WINE_GREEN, 0, 350, 0},
                        Case{cspkg::CS_MIXING_GLASS_SPECIAL_WINE_YELLOW, 20, 700, 0},
                        Case{cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE, 20, 350, 12000}}) {
    SCOPED_TRACE(c.type);
    while (first().type != c.type) {
      make({2});
      pass(20);
    }
    pass(60 * 120);  // all is sold out
    query();
    // The query before this settles the sales so far. 39 seconds here and at most 20 of mixing
    // make 59, one short of a minute.
    pass(60 - 20 - 1);  // nobody buys before it is done
    const std::uint32_t before = player().money;
    ASSERT_TRUE(make({1}));
    pass(c.seconds);
    EXPECT_EQ(query().wineCabinet.wineList[0].wineOccopied, c.stock);
    EXPECT_EQ(player().money, before - 1000 + c.reward);
  }

  // A guest who ordered another level pays nothing on top.
  while (first().type != cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE) {
    make({1});
    pass(20);
  }
  // The order is for drink 2 but drink 1 is mixed, so the 12000 are not paid and the money drops
  // by the price of 1000.
  EXPECT_EQ(first().targetWineId, 2u);
  pass(60 * 120);
  query();
  const std::uint32_t before = player().money;
  make({1});
  pass(20);
  query();
  EXPECT_EQ(player().money, before - 1000);
}

}  // namespace
}  // namespace velora::sandbox
