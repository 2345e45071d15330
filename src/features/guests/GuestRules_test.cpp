/*
 * Checks the tip's formula and its rounding with and without a lead dancer or comfort.
 */
#include "features/guests/GuestRules.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(GuestRules, TipsGrowWithComfortAndALeadDancer) {
  // Comfort 20000 gives 0.5 + 0.01, so 1000 * 0.51 * 0.7 / 100 = 3.57; plus 1 and cut, 4. Times
  // 0.8 it is 2.856, which gives 3.
  EXPECT_EQ(tipOf(1000, 20'000, 1, true), 4u);
  EXPECT_EQ(tipOf(1000, 20'000, 1, false), 3u);
  EXPECT_EQ(tipOf(100, 0, 1.1, true), 1u);
}

}  // namespace
}  // namespace velora
