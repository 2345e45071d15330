// Figures and reminders of the HUD.

#include "features/hud/HudText.h"

#include <gtest/gtest.h>

#include "shell/Amount.h"

namespace velora::hud {
namespace {

TEST(HudText, ShortensBalancesWhereTheyGetLong) {
  const struct {
    std::uint32_t value, limit;
    const char* text;
  } cases[] = {{9'999, kGoldLimit, "9999"},       {10'000, kGoldLimit, "1万"},
               {25'000, kGoldLimit, "2万"},       {999'999, kMoneyLimit, "999999"},
               {1'000'000, kMoneyLimit, "100万"}, {4'294'967'295, kMoneyLimit, "429496万"}};
  for (const auto& c : cases) EXPECT_EQ(shortAmount(c.value, c.limit), c.text);
}

TEST(HudText, TipsFollowStockAndStaff) {
  const Tips full{.flow = 30, .baseFee = 200, .comfort = 20'000, .served = 1, .leadDancer = true};
  EXPECT_EQ(full.anHour(), 1836u);  // 60 × 30 × 200 × 0.51 ÷ 100
  Tips tips = full;
  tips.leadDancer = false;
  EXPECT_EQ(tips.anHour(), 1468u);
  tips.served = 0.5;
  EXPECT_EQ(tips.anHour(), 734u);
}

TEST(HudText, RemindsOfWhatMattersMost) {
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
