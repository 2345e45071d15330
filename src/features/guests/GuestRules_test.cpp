#include "features/guests/GuestRules.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(GuestRules, TipsGrowWithComfortAndALeadDancer) {
  EXPECT_EQ(tipOf(1000, 20'000, 1, true), 4u);
  EXPECT_EQ(tipOf(1000, 20'000, 1, false), 3u);
  EXPECT_EQ(tipOf(100, 0, 1.1, true), 1u);
}

TEST(GuestRules, StarsAreBigFromARatingOnAndEndWithTheDay) {
  using Rules = StarRules;
  const struct {
    Rules rules;
    int rating;
    Rules::Star star;
  } cases[] = {
      {{}, 249, Rules::Small},
      {{}, 250, Rules::Big},
      {{}, 790, Rules::Big},
      {{}, 791, Rules::Small},
      {{}, 800, Rules::None},
      {{.membership = 2, .moreByMembership = 200}, 800, Rules::Big},
      {{.membership = 3}, 150, Rules::Big},
      {{.membership = 4}, 74, Rules::Small},
      {{.membership = 5}, 30, Rules::Big},
      {{.holidays = true}, 75, Rules::Big},
      {{.membership = 3, .holidays = true}, 75, Rules::Big},
      {{.membership = 5, .holidays = true}, 29, Rules::Small},
  };
  for (const auto& c : cases)
    EXPECT_EQ(c.rules.starAt(c.rating), c.star) << c.rules.membership << " at " << c.rating;
}

}  // namespace
}  // namespace velora
