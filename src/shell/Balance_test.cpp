// The strip with the player's balances.

#include "shell/Balance.h"

#include "app/AppTest.h"
#include "shell/BalanceUI.h"
#include "ui/trelis/App.h"

namespace velora {
namespace {

using BalanceTest = AppTest;

// The first two balances are set before the strip is made and show what creation fills in; the
// money changes afterwards and must arrive by event, with the largest unsigned 32-bit number
// written out in full.
TEST_F(BalanceTest, FollowsWhatThePlayerOwns) {
  user.clubGold = 35;
  user.partyData.credit = 120;
  const auto layout = trelis::App::classCast().applyClassCast(trelis::componentClass<BalanceUI>());
  const auto strip = layout.make().as<Balance>();
  ASSERT_TRUE(strip);
  EXPECT_EQ(strip->label_gold->text(), "35");
  EXPECT_EQ(strip->label_credit->text(), "120");
  user.setMoney(4294967295);
  EXPECT_EQ(strip->label_money->text(), "4294967295");
}

}  // namespace
}  // namespace velora
