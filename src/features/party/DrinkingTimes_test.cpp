/*
 * Checks the text for moments inside, between and around the treats, passing through both
 * functions at once.
 */
#include "features/party/DrinkingTimes.h"

#include <gtest/gtest.h>

#include "app/TimeUtil.h"

namespace velora {
namespace {

TEST(DrinkingTimes, AreTwiceADayForAMonth) {
  // The start belongs to a treat and its end doesn't: 12:30 is running, while 13:30 already counts
  // 06:30:00 to 20:00.
  const struct {
    int month, day, hour, minute;
    const char* shown;
  } cases[] = {
      {4, 16, 12, 30, ""},         {4, 17, 0, 10, "12:20:00"}, {4, 17, 12, 30, "进行中"},
      {4, 17, 13, 30, "06:30:00"}, {4, 18, 0, 10, "进行中"},   {4, 18, 0, 30, "12:00:00"},
      {4, 30, 23, 59, "进行中"},   {5, 1, 0, 29, "进行中"},    {5, 16, 23, 59, "进行中"},
      {5, 17, 0, 10, ""},
  };
  for (const auto& c : cases) {
    const std::int64_t now = TimeUtil::getTimeByData(2012, c.month, c.day, c.hour, c.minute, 0);
    EXPECT_EQ(DrinkingTimes::getNextDrinkTimeStr(DrinkingTimes::getNextDrinkingTime(now)), c.shown)
        << c.month << "." << c.day << " " << c.hour << ":" << c.minute;
  }
}

}  // namespace
}  // namespace velora
