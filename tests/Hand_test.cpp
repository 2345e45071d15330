// What a hurried hand does: it presses at places of the stage, whatever lies there by then.

#include <gtest/gtest.h>

#include "app/EventDef.h"
#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "club/GameMap.h"
#include "core/EventCenter.h"
#include "features/wine/ClubWine.h"
#include "shell/Drops.h"
#include "tests/Playing.h"

namespace velora {
namespace {

// On a stage of 800 × 480.
constexpr rt::Point kMenu{755, 435}, kDrinks{133, 434}, kFurnish{235, 434}, kShop{643, 434}, kMusic{38, 441},
    kClose{750, 26};
constexpr rt::Point kJuice{100, 120}, kCola{285, 120}, kTower{338, 381}, kFirstCup{60, 437};

// Tests start with enter(), which stops the guests' payments, so that the balance can be compared
// with money to the last coin.
class Hand : public testing::Test, protected Playing {
 protected:
  // The balance is read after the guests are gone and the game has settled; read earlier, a late
  // payment would look like something the hand had done. A failed ASSERT here leaves just this
  // helper, not the test that called it.
  void enter(const std::string& account) {
    ASSERT_TRUE(enterClub(account));
    fire(EventDef::GENERATOR_GUEST_STOP);  // who would pay
    InterfaceMgr::g_map->removeAllActor();
    settle();
    money = InterfaceMgr::g_user->clubMoney;
  }
  /// As a hand does it: both presses within a fifth of a second.
  void twice(rt::Point at) {
    // The second press follows 80 + 100 = 180 ms after the first. Nothing settles in between, so
    // it meets whatever the first one has opened by then.
    for (int i = 0; i < 2; ++i) {
      runtime->input().press(at);
      pass(80);
      runtime->input().release(at);
      pass(100);
    }
    settle();
  }
  void once(rt::Point at) {
    tapAt(at);
    settle();
    pass(500);  // the loading bar before a window goes
  }
  std::int64_t money = 0;
};

TEST_F(Hand, OpensByADoubleClickWhatItMeansAndTakesNothingThere) {
  enter("55555");
  twice(kMenu);
  EXPECT_TRUE(sees("酒水")) << "the menu stays open";
  twice(kMusic);
  EXPECT_TRUE(control("part_music/btn_close")) << "so does what steers the music";
  twice(kMenu);

  twice(kShop);
  ASSERT_TRUE(sees("香槟塔"));
  // The second press must not answer the question about the price that the first one brings up.
  twice(kTower);
  EXPECT_TRUE(sees("总价：")) << "the price waits for an answer";
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, money);
  once({480, 366});  // 取消
  twice(kClose);
  EXPECT_FALSE(sees("香槟塔"));

  twice(kFurnish);
  EXPECT_TRUE(sees("彩虹舞池"));
  EXPECT_EQ(InterfaceMgr::g_user->clubMoney, money) << "no card has been bought";
}

TEST_F(Hand, MixesEachDrinkItTapsAndThrowsNoneOut) {
  // A slot with id 0 is empty, so this counts the drinks in the queue.
  const auto mixing = [] {
    return std::ranges::count_if(rt::the<ClubWine>().getWinesMixingInfo(),
                                 [](const WineMixingInfo& slot) { return slot.id != 0; });
  };
  enter("10001");
  once(kMenu);
  once(kDrinks);
  tapAt(kJuice);
  tapAt(kCola);
  settle();
  EXPECT_EQ(mixing(), 2) << "each tap counts";
  once(kClose);
  twice(kDrinks);
  EXPECT_TRUE(sees("调酒队列"));
  EXPECT_EQ(mixing(), 2);
  // Two drinks become one: the first press takes out the first cup, the next drink moves into its
  // place, and the second press must leave that one alone.
  twice(kFirstCup);
  EXPECT_EQ(mixing(), 1) << "the one that moved up stays";
}

TEST_F(Hand, PicksMoneyUpByAnyTouchAndMovesTheClub) {
  enter("10001");
  GameMap& map = *InterfaceMgr::g_map;
  Drops& drops = rt::the<Drops>();
  // Worked out once, before the map moves. Later drops go to the same tile, which then lies 30
  // further right on the stage.
  const RoomTile tile = toRoom(map.screenToTile({400, 250}));
  const auto fall = [&] {
    Drop drop = dropBundle(1000, {});
    drop.staysUntilTouched = true;
    // Held separately because the drop is moved away in the next line, while its picture is
    // measured after the fall.
    const Ref<rt::DisplayObject> picture = drop.picture;
    drops.add(tile, std::move(drop));
    pass(700);
    return picture->boundsIn(runtime->stage()).centre();
  };
  // With the next call this makes three drops on one tile, so a single touch has to reach them
  // all.
  for (int i = 0; i < 2; ++i) fall();
  const rt::Point at = fall();
  ASSERT_EQ(drops.count(), 3u);
  const double before = map.x();
  runtime->input().press(at, 1);  // a finger comes from nowhere
  pass(100);
  runtime->input().move({at.x + 30, at.y}, 1);
  pass(100);
  runtime->input().release({at.x + 30, at.y}, 1);
  pass(100);
  EXPECT_EQ(drops.count(), 0u);
  EXPECT_DOUBLE_EQ(map.x(), before + 30);

  // The mouse is put where the tile lies after the drag before anything falls. No input follows,
  // so the drops must be picked up without a new movement.
  runtime->input().move({at.x + 30, at.y});
  pass(100);
  for (int i = 0; i < 3; ++i) {
    Drop drop = dropBundle(1000, {});
    drop.staysUntilTouched = true;
    drops.add(tile, std::move(drop));
  }
  pass(700);
  EXPECT_EQ(drops.count(), 0u) << "they fell under a resting mouse";
}

}  // namespace
}  // namespace velora
