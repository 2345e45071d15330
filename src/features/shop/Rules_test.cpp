// Counting, cups and times: the rules of the shop that need no game.

#include <gtest/gtest.h>

#include "features/shop/BuyItemWindow.h"
#include "features/shop/Cups.h"
#include "features/shop/OutfitRules.h"

namespace velora {
namespace {

// The smallest of three limits counts: the purse (100 at a price of 30 pays for 3), the room in a
// stack that ends at 9999 (9950 held leave 49), and 99. The number already chosen is the lower
// bound, so 7 stays 7 although the purse pays for 3, and a price of 0 gives 1 here.
TEST(DealCount, StopsAtPurseStackAnd99) {
  const struct {
    const char* what;
    int chosen;
    std::uint32_t purse, price;
    int held, most;
  } cases[] = {
      {"a large purse", 1, 4'000'000'000, 1, 0, 99},  {"what it pays", 1, 100, 30, 0, 3},
      {"room in the stack", 1, 100'000, 1, 9950, 49}, {"nothing for one", 1, 29, 30, 0, 1},
      {"a full stack", 1, 100'000, 1, 9999, 1},       {"no price", 1, 100, 0, 0, 1},
      {"never less than chosen", 7, 100, 30, 0, 7},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(DealCount::mostToBuy(c.chosen, c.purse, c.price, c.held), c.most) << c.what;
  }
  // One step for each full 500, rounded down.
  EXPECT_EQ(DealCount::step(499), 0);
  EXPECT_EQ(DealCount::step(500), 1);
  EXPECT_EQ(DealCount::step(1500), 3);
}

// The counts for the cups add up: copper at 2, silver at 2 + 3 = 5, gold at 5 + 5 = 10. After 4
// times copper is held, with 2 of the 3 for silver done.
TEST(Cups, TheBestOneCounts) {
  const cspkg::CSResExchange row{.copperCupCollectCount = 2,
                                 .silverCupCollectCount = 3,
                                 .goldCupCollectCount = 5,
                                 .addComfortByCopper = 10,
                                 .addComfortBySilver = 20,
                                 .addComfortByGold = 30};
  const struct {
    std::uint32_t times;
    Cups::Cup held, next, won;
    std::uint32_t done, needed, comfort;
  } cases[] = {
      {0, Cups::None, Cups::Copper, Cups::None, 0, 2, 0},
      {1, Cups::None, Cups::Copper, Cups::None, 1, 2, 0},
      {2, Cups::Copper, Cups::Silver, Cups::Copper, 0, 3, 10},
      {4, Cups::Copper, Cups::Silver, Cups::None, 2, 3, 10},
      {5, Cups::Silver, Cups::Gold, Cups::Silver, 0, 5, 20},
      {10, Cups::Gold, Cups::None, Cups::Gold, 0, 0, 30},
      {11, Cups::Gold, Cups::None, Cups::None, 0, 0, 30},
  };
  for (const auto& c : cases) {
    const Cups cups = Cups::of(row, c.times);
    EXPECT_EQ(cups.held, c.held) << c.times;
    EXPECT_EQ(cups.next, c.next) << c.times;
    EXPECT_EQ(cups.comfort, c.comfort) << c.times;
    // Without a next cup, done and needed are not compared.
    EXPECT_TRUE(c.next == Cups::None || (cups.done == c.done && cups.needed == c.needed)) << c.times;
    // A cup is won at the exact count only: 5 wins silver, 4 and 11 win nothing.
    EXPECT_EQ(Cups::wonAt(row, c.times), c.won) << c.times;
  }
}

TEST(OutfitRules, WhatIsOverGoesAndTheNextIsWorn) {
  const auto left = [](std::uint32_t worn, double now) {
    // Each pair is an outfit's id and its end; number 3 has no end.
    cspkg::CSCharacter character{.avatarId = worn, .list = {{1, 100}, {2, 200}, {3, 0}}};
    OutfitRules::dropOver(character, now);
    std::string all = std::to_string(character.avatarId) + ":";
    for (const auto& each : character.list) all += std::to_string(each.avatarId);
    return all;
  };
  EXPECT_EQ(left(1, 100), "1:123") << "not before its end has passed";
  EXPECT_EQ(left(1, 100.5), "2:23");
  // At 200 number 2 is still in the list, but now < end no longer holds for it, so the change
  // passes on to 3.
  EXPECT_EQ(left(1, 200), "3:23") << "nobody changes into what ends now";
  EXPECT_EQ(left(3, 300), "3:3");
  cspkg::CSCharacter last{.avatarId = 1, .list = {{1, 100}}};
  // The last outfit leaves the list and is answered, while avatarId goes on naming it.
  EXPECT_EQ(OutfitRules::dropOver(last, 101).size(), 1u);
  EXPECT_EQ(last.avatarId, 1u) << "nobody walks about without clothes";
}

}  // namespace
}  // namespace velora
