// Figures and reminders of the HUD.

#include "features/hud/HudText.h"

#include <gtest/gtest.h>

namespace velora::hud {
namespace {

// Checks the tip formula and the order of the reminders on values made by hand, without a club
// behind them.
TEST(HudText, TipsFollowStockAndStaff) {
  const Tips full{.flow = 30, .baseFee = 200, .comfort = 20'000, .served = 1, .leadDancer = true};
  EXPECT_EQ(full.anHour(), 1836u);  // 60 × 30 × 200 × 0.51 ÷ 100
  Tips tips = full;
  tips.leadDancer = false;
  // 48 in place of 60 gives 1468.8, cut to 1468.
  EXPECT_EQ(tips.anHour(), 1468u);
  tips.served = 0.5;
  // Half the stock gives 734.4, cut to 734.
  EXPECT_EQ(tips.anHour(), 734u);
}

TEST(HudText, RemindsOfWhatMattersMost) {
  // Several cases meet the conditions of lesser reminders too, so they fail if the checks change
  // places.
  const struct {
    Standing club;
    Reminder reminder;
  } cases[] = {{{}, TIP_NONE},
               {{.onSale = false, .soldOut = true, .vacantPosts = 5}, TIP_HASWINE},
               {{.soldOut = true, .vacantPosts = 1}, TIP_SOMEWINEEMPTY},
               {{.soldOut = true, .mixing = true, .vacantPosts = 1}, TIP_HIRE},
               {{.hasRoom = true}, TIP_CANMIXWINE},
               {{.hasRoom = true, .mixing = true}, TIP_NONE}};
  for (const auto& c : cases) EXPECT_EQ(reminderFor(c.club), c.reminder);
}

}  // namespace
}  // namespace velora::hud
