// Plans and presents, from their windows to what the player has in the end.

#include "app/GameUser.h"
#include "app/Platform.h"
#include "features/membership/FinancialMgr.h"
#include "shell/GameScreen.h"
#include "shell/legacy/UIDefines.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

class PlansTest : public testing::Test {
 protected:
  // The ASSERT leaves only this helper, not the test that called it. A screen name that is not
  // registered throws from at().
  void open(std::string_view screen) {
    ASSERT_TRUE(game.enterClub("66666"));
    GameScreen::all().at(std::string(screen))();
    game.settle();
  }
  /// Taps, and waits for a box that says this. Then it is closed.
  Playing::Outcome tells(const std::string& button, const std::string& text) {
    // A button that cannot be tapped is reported with its own reason, before any text is looked
    // for.
    if (const auto tapped = game.tap(button); !tapped) return tapped;
    game.settle();
    const bool told = game.sees(text);
    // Read before button_ok closes the box, as a failure has to print what stood there. Whether
    // there was a button to close it is not checked.
    const std::string all = game.texts();
    game.tap("button_ok");
    game.settle();
    return told ? testing::AssertionSuccess() : testing::AssertionFailure() << all;
  }
  // Adds up all entries with this id: one of 2 and another of 1 give 3. A piece that is not there
  // gives 0.
  static std::uint32_t stored(std::uint32_t piece) {
    std::uint32_t count = 0;
    for (const auto& each : user().buildItems) count += each.id == piece ? each.number : 0;
    return count;
  }

  Playing game;
};

TEST_F(PlansTest, ArePaidWithCoinsAndPayGoldWhenTheyAreDue) {
  open(UIDefines::UIID_FINANCIAL);
  const std::uint32_t gold = user().clubGold, pieces = stored(kPlans[0].furniture);
  EXPECT_TRUE(tells("btn_linjigoumai2", "你已购买了这个计划哦"));
  // The button_ok that tells() taps at the end also says yes to the question. What became of the
  // purchase therefore stands in the next box, which is closed by hand.
  EXPECT_TRUE(tells("btn_linjigoumai4", "确定要购买钻石理财计划么"));
  EXPECT_TRUE(game.sees("支付失败：1")) << game.texts();
  game.tap("button_ok");
  game.settle();

  EXPECT_TRUE(tells("btn_linjigoumai1", "确定要购买初级理财计划么"));
  EXPECT_TRUE(game.sees("【家具】已经发放到您账户哦")) << game.texts();
  game.tap("button_ok");
  game.settle();
  // Compared with the count from before the purchase, as the player may own such pieces already.
  EXPECT_EQ(stored(kPlans[0].furniture), pieces + 1);
  EXPECT_EQ(user().clubGold, gold) << "the gold comes later";

  ASSERT_TRUE(game.tap("btn_jinbilingqu"));
  game.settle();
  EXPECT_TRUE(tells("btn_linqujinbi1", "还未到领取时间哦"));
  // A grey button is known by its filters: as long as it has some, the plan is not due.
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_linqujinbi3")->filters().empty());
  ASSERT_TRUE(game.tap("btn_linqujinbi2"));
  EXPECT_TRUE(game.until([&] { return user().clubGold == gold + kPlans[1].gold; }));
  EXPECT_TRUE(game.sees("领取成功，获得" + std::to_string(kPlans[1].gold) + "金币"));
  ASSERT_TRUE(game.tap("btn_linqujinbi2"));  // a double click
  game.settle();
  EXPECT_FALSE(game.sees("还未到领取时间哦")) << game.texts();

  // One hour more than a day. The clock jumps in one go, without frames between, so the open
  // window has to notice the new day by itself afterwards.
  game.sleep(25 * 60 * 60 * 1000);  // the window stays open
  ASSERT_TRUE(game.settle(60));
  // The condition acts as well: each round closes one box, and the wait ends when no button_ok is
  // left to cover the window.
  ASSERT_TRUE(game.until([this] {  // first come the news of the private rooms
    game.tap("button_ok");
    game.settle();
    return !game.control<rt::DisplayObject>("button_ok");
  }));
  EXPECT_TRUE(rt::the<FinancialMgr>().canGetReturn());
  // The manager knows at once that gold is due. The button is looked at only after another 1.1
  // seconds of play.
  game.pass(1100);
  EXPECT_TRUE(game.control<rt::DisplayObject>("btn_linqujinbi3")->filters().empty()) << "no longer grey";
  ASSERT_TRUE(game.tap("btn_linqujinbi3"));
  // Both payments count from the gold at the start, so one paid twice or left out would show.
  EXPECT_TRUE(game.until([&] { return user().clubGold == gold + kPlans[1].gold + kPlans[2].gold; }));
  EXPECT_TRUE(game.until([&] { return game.sees("已全部领取"); })) << game.texts();
}

TEST_F(PlansTest, PresentsOfTheAdventureComeOnce) {
  open(UIDefines::UIID_HALLOWEEN_ACT);
  // Read without a look for null: the account has to own some of these before the present comes.
  const std::uint32_t candies = user().getBagItem(12014)->number;
  ASSERT_TRUE(game.tap("btn_nitevolingqu3"));
  game.settle();
  EXPECT_TRUE(game.sees("20000") && game.sees("x20")) << game.texts();
  EXPECT_EQ(user().getBagItem(12014)->number, candies + 20);
  ASSERT_TRUE(game.tap("btn_guanbi"));
  game.settle();
  // Only the box of the present has closed. The window stays for the next tap, but offers this
  // present no more.
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_nitevolingqu3"));

  // From here the world does what it is asked but its answer is lost. The present has to count as
  // received all the same.
  game.servers->game.behave(cspkg::CS_CMD_TMP_ACT, sandbox::GameServer::Manner::Unheard);
  ASSERT_TRUE(game.tap("btn_nongchanglingqu5"));
  EXPECT_TRUE(game.until([&] { return game.sees("已放入KX农场背包中"); })) << game.texts();
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_nongchanglingqu5"));
}

TEST_F(PlansTest, MembersOfThePlatformGetFurnitureAtHalloween) {
  open(UIDefines::UIID_HALLOWEEN_GIFT_M);
  // As the account comes, it is refused. The window is then closed, since it has to be opened anew
  // under other conditions.
  EXPECT_TRUE(tells("btn_lingqujiaju", "您没有这个特权"));
  ASSERT_TRUE(game.tap("btn_quxiao"));
  game.settle();

  // The word belongs to the whole program. It is changed only while the window opens, and put back
  // before the next ASSERT could leave the test early.
  const auto phone = std::exchange(Platform::word, "zplus");
  user().nVipKX = 3;
  GameScreen::all().at(std::string(UIDefines::UIID_HALLOWEEN_GIFT_M))();
  game.settle();
  Platform::word = phone;
  const std::uint32_t pieces = stored(22038);
  ASSERT_TRUE(game.tap("btn_lingqujiaju"));
  game.settle();
  EXPECT_EQ(stored(22038), pieces + 1);
  EXPECT_FALSE(game.control<rt::DisplayObject>("btn_lingqujiaju"));
}

}  // namespace
}  // namespace velora
