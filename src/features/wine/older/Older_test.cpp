// The older drink screens, which nothing opens: what they reckon themselves, and the draws at the
// bartender's.

#include "app/AppTest.h"
#include "features/wine/ClubWine.h"
#include "features/wine/IClubWine.h"
#include "features/wine/WineMixingIconsController.h"
#include "features/wine/codes.schema.h"
#include "features/wine/older/UIItemWineMixed.h"
#include "features/wine/older/UIMixerLucky.h"
#include "shell/legacy/UIManager.h"
#include "ui/trelis/App.h"
#include "ui/zk/TestPack.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// A club with one drink in batches of 10, one item with id 7, twelve gifts and 60 gold, with a
// UIManager on the stage and a server whose answers are made up here. The tests tap the buttons of
// plain clips that carry the names the screens look for.
class OlderDrinks : public AppTest {
 protected:
  OlderDrinks() {
    auto tables = levels(1);
    tables->wine = {{.id = 1, .level = 1, .name = "<汽水>", .numberPerUnitWine = 10}};
    tables->wineCount = 1;
    tables->resPackage = {{.id = 7, .name = "<冰块>", .type = 5}};
    tables->packageCount = 1;
    // Gifts 0 to 11 give 100 to 111 of type 2, so that no two are alike.
    for (std::uint32_t i = 0; i < 12; ++i) {
      tables->giveGift.push_back({.id = i, .rewards = {{.type = 2, .count = 100 + i}, {}, {}}});
    }
    // The tenth gift becomes two of item 7, the same that the answer below hands out, so the draw
    // has a place among the twelve that matches it.
    tables->giveGift[9].rewards[0] = {.type = 3, .id = 7, .count = 2};
    tables->giveGiftCount = 12;
    ResManager::onCSResource(tables);

    trelis::App::init();
    layer = make<UIManager>();
    // The global gets the bare pointer while layer keeps the manager alive.
    InterfaceMgr::g_ui = layer.get();
    runtime.stage().addAt(layer, 0);
    const std::string lucky(UIDefines::UIID_MIXER_LUCKY), prize(UIDefines::UIID_MIXER_PRIZE);
    add(zk::areaClip("black_50", 40, 40));
    add(zk::areaClip("item_haoyin", 60, 60));
    add(zk::areaClip(lucky, 600, 400, 1,
                     child("btn_haoyin1ci", 0) + child("btn_haoyin10ci", 50) + child("btn_quxiao", 100)));
    // The label has to be a text field, because prizes() casts it to one and reads its text.
    add(zk::areaClip(
        prize, 300, 100, 1,
        R"(,{"name":"label_content","text":true,"width":300,"height":60})" + child("btn_queding", 0)));
    user.clubGold = 60;
    reply = [this](const cspkg::CSPkg& package) {
      // Other commands get no answer from here.
      if (package.head.cmd != cspkg::CS_CMD_GIVEGIFT) return std::optional<cspkg::CSPkg>();
      const auto& asked = *package.body.giveGift->value.lotteryReq;
      cspkg::CSPkg answer = command(cspkg::CS_CMD_GIVEGIFT);
      auto& gift = wire::choose(answer, &cspkg::CSPkgBody::giveGift).emplace();
      auto& won = wire::choose(gift, &cspkg::CSGiveGiftUnion::lotteryRsp).emplace();
      // Read when the answer is made, so a test can set refusal after the fixture is built.
      won.result = refusal;
      won.subType = asked.subType;
      // Gold and money are totals, not differences, and the same after each draw: 55 and 1234
      // however often one draws.
      won.curZB = wire::UInt64(std::uint64_t{55});
      won.curMoney = 1234;
      won.giftPackage.items = {{.id = 7, .quantity = 2}};
      return std::optional(wire::makeReady(answer));
    };
  }
  // The body runs before the members go, so the global is cleared while layer still holds the
  // manager.
  ~OlderDrinks() override { InterfaceMgr::g_ui = nullptr; }

  static void add(const std::string& entries) { rt::Symbols::shared().add(zk::packOf(entries)); }
  // Begins with a comma because it is appended to what is already in the entry. The buttons are 40
  // wide and stand 50 apart, so a tap in the middle of one cannot touch the next.
  static std::string child(const std::string& name, int x) {
    return R"(,{"name":")" + name + R"(","x":)" + std::to_string(x) +
           R"(,"y":300,"width":40,"height":30,"area":true})";
  }
  // Presses and releases at the middle of the part as it lies on the stage, then lets one frame
  // pass. The screen has to be open. A failed assertion leaves this helper but not the test that
  // called it.
  void tap(std::string_view screen, std::string_view name) {
    const auto* part = IUIModule::find(layer->getUI(screen)->getRes(), name);
    ASSERT_TRUE(part);
    const rt::Point middle = part->boundsIn(runtime.stage()).centre();
    runtime.input().press(middle);
    runtime.input().release(middle);
    frames(1);
  }
  // Empty when the prize box is not open, which is how the tests tell that nothing has been shown
  // yet.
  std::string prizes() {
    const auto box = layer->getUI(UIDefines::UIID_MIXER_PRIZE);
    return box ? dynamic_cast<rt::TextField*>(IUIModule::find(box->getRes(), "label_content"))->text() : "";
  }

  std::uint32_t refusal = 0;
  Ref<UIManager> layer;
};

TEST_F(OlderDrinks, StockStandsAboveWhatIsOnItsWay) {
  using Unit = StockUnit;
  // With batches of 10, 14 portions make one full unit and 4 in the next. The units fill from the
  // highest index down: units[2] is full and units[1] holds the 4.
  const auto units =
      Unit::of({.id = 1, .curStoreNum = 14, .stockCount = 3, .addStoreNum = 10, .preAddStoreNum = 10});
  ASSERT_EQ(units.size(), 8u);
  // The batch being mixed takes the 6 places left in units[1], and its other 4 spill into
  // units[0], where the picked batch comes on top. A -1 stands for a whole bar.
  EXPECT_EQ(std::tuple(units[0].state, units[0].showAdd, units[0].currAdd, units[0].showPreAdd,
                       units[0].currPreAdd),
            std::tuple(Unit::EMPTY, true, 4, true, -1));
  EXPECT_EQ(std::tuple(units[1].state, units[1].currNum, units[1].showAdd, units[1].currAdd),
            std::tuple(Unit::PARTLY, 4, true, -1));
  EXPECT_EQ(units[2].state, Unit::FULL);
  EXPECT_EQ(units[3].state, Unit::NEXT);
  EXPECT_EQ(units[4].state, Unit::LOCKED);
}

TEST_F(OlderDrinks, NoReplyMakesMoreUnitsThanThereAre) {
  // The stock count is cut to 8 units. The portions are one more than an int can hold, so they are
  // cut to the greatest int, which is still far more than 8 batches of 10.
  static_cast<IClubWine&>(rt::the<ClubWine>())
      .onGetWineStoreInfo(
          {.wineCount = 1,
           .wineList = {{.id = 1, .stockCount = 0xFFFFFFF0, .wineOccopied = 0x80000000, .level = 1}}});
  const auto* drink = rt::the<ClubWine>().getWineStoreInfoByID(1);
  ASSERT_TRUE(drink);
  const auto units = StockUnit::of(*drink);
  ASSERT_EQ(units.size(), 8u);
  for (const StockUnit& unit : units) EXPECT_EQ(unit.state, StockUnit::FULL);
  // The drink's name has angle brackets in it, which must reach the order's text escaped and not
  // as markup.
  const std::string order = WineMixingIconsController::textOf(
      {.targetWineId = 1, .targetWineLevel = 1, .type = cspkg::CS_MIXING_GLASS_SPECIAL_WINE_ORANGE});
  EXPECT_THAT(order, testing::StartsWith("客人订单：一份1级【&lt;汽水&gt;】"));
}

// The light has to keep running for as long as the answer takes, and may end only after land has
// told it where.
TEST_F(OlderDrinks, TheLightSlowsDownOnWhatWasWon) {
  RunningLight light;
  light.run(12);
  for (int i = 0; i < 20; ++i) EXPECT_FALSE(light.tick()) << "nothing has been won yet";
  light.land(2, 5, 10);
  // The limit of 100 ends the loop if the light never stops; the checks below then judge where it
  // is.
  int ticks = 1, slow = 0;
  // The exchange gives the place of the tick before and stores the present one, so slow counts the
  // ticks on which the light did not move.
  for (int last = light.at(); !light.tick() && ticks < 100; ++ticks)
    slow += std::exchange(last, light.at()) == light.at();
  EXPECT_EQ(light.at(), 2);
  // The waits grow by one tick with each of the last steps, 10 ticks in all.
  EXPECT_EQ(slow, 1 + 2 + 3 + 4);
}

TEST_F(OlderDrinks, WhatIsWonIsThePlayersAtOnceAndShownWhenTheLightStands) {
  ASSERT_TRUE(layer->showUI(UIDefines::UIID_MIXER_LUCKY));
  pass(600);
  tap(UIDefines::UIID_MIXER_LUCKY, "btn_haoyin1ci");
  // The second tap comes while the first draw is under way and must send nothing, hence the single
  // request below.
  tap(UIDefines::UIID_MIXER_LUCKY, "btn_haoyin1ci");
  ASSERT_TRUE(settle([&] { return user.getBagItem(7) != nullptr; }));
  EXPECT_EQ(asked.size(), 1u);
  // Gold, money and the item are booked as soon as the answer is in, while the prize box is still
  // closed.
  EXPECT_EQ(std::tuple(user.clubGold, user.clubMoney, user.getBagItem(7)->number), std::tuple(55, 1234u, 2u));
  EXPECT_EQ(prizes(), "");
  pass(8000);
  EXPECT_EQ(prizes(), "恭喜您获得:  <冰块>X2,");
  tap(UIDefines::UIID_MIXER_PRIZE, "btn_queding");
  pass(600);

  // Who closes the window meanwhile is told then.
  tap(UIDefines::UIID_MIXER_LUCKY, "btn_haoyin1ci");
  // Two more join the two in the bag, so 4 tells that the second answer has come.
  ASSERT_TRUE(settle([&] { return user.getBagItem(7)->number == 4; }));
  tap(UIDefines::UIID_MIXER_LUCKY, "btn_quxiao");
  pass(600);
  EXPECT_EQ(prizes(), "恭喜您获得:  <冰块>X2,");
}

TEST_F(OlderDrinks, ADrawThatFailsCostsNothingAndLeavesTheWayFree) {
  ASSERT_TRUE(layer->showUI(UIDefines::UIID_MIXER_LUCKY));
  pass(600);
  refusal = cspkg::CS_GIVEGIFT_ERROR_NOT_ON_TIME;
  // The second round shows that a refused draw does not block the next. Each one sends one request
  // and brings up one message.
  for (std::size_t draws = 1; draws <= 2; ++draws) {
    tap(UIDefines::UIID_MIXER_LUCKY, "btn_haoyin10ci");
    ASSERT_TRUE(settle([&] { return boxes.shown.size() == draws; }));
    EXPECT_EQ(asked.size(), draws);
  }
  // The refused answer carries 55 gold and two of item 7 all the same, so these checks show that
  // neither is taken from it.
  EXPECT_EQ(user.clubGold, 60);
  EXPECT_FALSE(user.getBagItem(7));
  // One short of the price: the count of requests stays at 2, so the client itself holds the draw
  // back.
  user.clubGold = 49;
  tap(UIDefines::UIID_MIXER_LUCKY, "btn_haoyin10ci");
  EXPECT_EQ(asked.size(), 2u) << "ten draws cost fifty";
}

}  // namespace
}  // namespace velora
