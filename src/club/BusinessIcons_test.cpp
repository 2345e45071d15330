/*
 * Drives the symbols of one piece through its public ways, state updates, taps and pointer moves,
 * and looks at what reaches a recording manager and what hangs in the map's layers. The fixture
 * puts the manager and the three symbols in place before a piece gets its first state.
 */
#include "club/BusinessIcons.h"

#include "club/ClubTest.h"
#include "club/TestPack.h"

namespace velora {
namespace {

// Notes the numbers of the pieces instead of sending anything. Its answer of true makes the sign
// for money disappear after a tap.
struct Business : IBusinessFrnManager {
  std::vector<std::uint32_t> repaired, collected;
  void sendRepair(std::uint32_t uid) override { repaired.push_back(uid); }
  bool sendGetMoney(std::uint32_t uid) override {
    collected.push_back(uid);
    return true;
  }
};
// A state other than NORMAL, in which money and time are not to be shown.
struct Furnishing : IController {
  int state() const override { return SELECT; }
};

class BusinessTest : public ClubTest {
 protected:
  BusinessTest() {
    InterfaceMgr::g_businessFrnMgr = &business;
    TestPack pack;
    for (const char* icon : {"pic_xiuli", "pic_shangyeshouqian", "tips_jiaju"})
      pack.picture(icon, 0xFFFFFFFF);
    rt::Symbols::shared().add(pack.open());
    piece = map->addFurniture(GAME, {5, 5}, 0);
    piece->setUID(42);
  }
  ~BusinessTest() override {
    InterfaceMgr::g_businessFrnMgr = nullptr;
    InterfaceMgr::g_controller = nullptr;
  }
  // Takes both steps of a tap: the signs make their offers while it is sent, and answer() then
  // settles it.
  void tap() {
    SignTap tap(piece->getPosInScreen() + rt::Point{5, 5});
    rt::the<SignTaps>().send(tap);
    tap.answer();
  }
  // Counts signs and also the unseen area, but not the tip, which moves to the map's layer.
  int icons() const { return piece->getWrapper().count(); }

  Business business;
  Ref<Furniture> piece;
};

TEST_F(BusinessTest, MoneyIsCollectedAndDamageRepairedByATap) {
  piece->updateBusiness({.leftSeconds = 0});
  tap();
  EXPECT_EQ(business.collected, std::vector<std::uint32_t>{42});
  EXPECT_EQ(icons(), 0);
  EXPECT_FALSE(piece->getWrapper().parent());
  // With the sign gone there is nothing to offer, so the count must stay at 1.
  tap();
  EXPECT_EQ(business.collected.size(), 1u);

  Furnishing furnishing;
  InterfaceMgr::g_controller = &furnishing;
  piece->updateBusiness({.leftSeconds = 0});
  EXPECT_EQ(icons(), 0) << "only damage is shown while the club is furnished";
  // Damage must appear although the same club has just refused the sign for money.
  piece->updateBusiness({.status = BusinessFrn::BROKEN});
  piece->getWrapper().setVisible(false);
  tap();
  EXPECT_TRUE(business.repaired.empty()) << "nobody sees the sign";
  piece->getWrapper().setVisible(true);
  tap();
  EXPECT_EQ(business.repaired, std::vector<std::uint32_t>{42});
}

TEST_F(BusinessTest, OfSignsThatOverlapTheFrontOneAnswers) {
  const auto behind = map->addFurniture(GAME, {8, 8}, 0);
  behind->setUID(43);
  for (const auto& one : {behind, piece}) one->updateBusiness({.leftSeconds = 0});
  // Both signs now lie on the same spot, and the next line puts that of piece 42 in front. Its
  // sign goes with the first tap, so the second one reaches 43.
  behind->getWrapper().setPosition(piece->getWrapper().x(), piece->getWrapper().y());
  map->switchWrapperTopmost(&piece->getWrapper());
  tap();
  EXPECT_EQ(business.collected, std::vector<std::uint32_t>{42});
  tap();
  EXPECT_EQ(business.collected, (std::vector<std::uint32_t>{42, 43}));
}

TEST_F(BusinessTest, ThePointerBringsTheTimeThatIsLeft) {
  piece->updateBusiness({.leftSeconds = 125, .gatherPeriod = 5});
  EXPECT_EQ(icons(), 1);  // the area
  const int before = map->layerWrapperObject().count();
  // The picture reaches 60 upward from the piece's point, so 50 above it is still on the piece.
  runtime.input().move(piece->getPosInScreen() + rt::Point{0, -50});
  // The tip is looked for only after a frame has run with the pointer in its new place.
  frames(1);
  EXPECT_EQ(map->layerWrapperObject().count(), before + 1);
  runtime.input().move({1, 1});
  frames(1);
  EXPECT_EQ(map->layerWrapperObject().count(), before);
}

TEST_F(BusinessTest, TheTimeThatIsLeftIsShownInFrontAndWhole) {
  const auto other = map->addFurniture(GAME, {8, 8}, 0);
  for (const auto& one : {other, piece}) one->updateBusiness({.leftSeconds = 125, .gatherPeriod = 5});
  map->moveView(-(piece->getPosInScreen().x + 5), 0);  // half of it lies beyond the stage's left edge
  // The picture reaches 20 to each side of its point, so 15 to the right is on the part that still
  // shows.
  runtime.input().move(piece->getPosInScreen() + rt::Point{15, -50});
  frames(1);
  rt::Container& wrappers = map->layerWrapperObject();
  // The last child is drawn in front of the others.
  const rt::DisplayObject& tip = *wrappers.childAt(wrappers.count() - 1);
  EXPECT_FALSE(tip.takesPointer()) << "the piece's area stays behind, and leaves signs beside it their taps";
  // Leaves room for rounding when the position is turned into stage coordinates.
  EXPECT_GE(tip.toStage({0, 0}).x, -1e-9);
}

}  // namespace
}  // namespace velora
