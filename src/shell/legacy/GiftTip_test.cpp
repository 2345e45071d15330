// The reward tip never loses money, whatever becomes of its pictures.

#include "shell/legacy/GiftTip.h"
#include "app/GameUser.h"
#include "shell/legacy/LegacyTest.h"

namespace velora {
namespace {

// The user has 1000, of which 600 are held back: enough for the 300 that each test collects.
class GiftTipTest : public LegacyTest {
 protected:
  GiftTipTest() {
    InterfaceMgr::g_user = &user;
    user.setMoney(1000);
    user.holdMoney(600);
    tip->show();
  }
  // The user is a member and dies with the fixture, so the global pointer must not keep pointing
  // to it.
  ~GiftTipTest() override { InterfaceMgr::g_user = nullptr; }

  GameUser user;
  Ref<GiftTip> tip = make<GiftTip>();
};

TEST_F(GiftTipTest, MoneyIsCollectedWhenItLands) {
  // With this skin the coins can fly; the other test does without it and gets its money at once.
  addSkins(zk::areaClip("pic_money", 20, 20));
  const auto before = user.clubMoney;
  tip->setContext({{GiftEntry::MONEY, 0, 100}, {GiftEntry::ITEM, 12005, 3}, {GiftEntry::MONEY, 0, 200}});
  EXPECT_TRUE(tip->label_3->parent()->visible());
  EXPECT_FALSE(tip->label_4->parent()->visible());
  EXPECT_EQ(tip->label_2->text(), "x3");
  tip->button_ok->send(rt::PointerEvent(rt::PointerEvent::Click, {}, false));
  // The second tap must add nothing: 300 are expected in the end, not 600.
  tip->button_ok->send(rt::PointerEvent(rt::PointerEvent::Click, {}, false));
  EXPECT_FALSE(tip->parent());
  EXPECT_EQ(user.clubMoney, before);
  tip = nullptr;  // the coins are still in the air
  pass(800);
  EXPECT_EQ(user.clubMoney, before + 300);
}

TEST_F(GiftTipTest, MoneyComesAtOnceWhenItCannotFly) {
  const auto before = user.clubMoney;
  tip->setContext({{GiftEntry::MONEY, 0, 100}});
  // Replacing the first content pays its 100 now; the new 200 wait for OK.
  tip->setContext({{GiftEntry::MONEY, 0, 200}});
  EXPECT_EQ(user.clubMoney, before + 100) << "of a tip that another one took the place of";
  tip->button_ok->send(rt::PointerEvent(rt::PointerEvent::Click, {}, false));
  EXPECT_EQ(user.clubMoney, before + 300);
}

}  // namespace
}  // namespace velora
