// The servers' clock, countdowns, dates and their texts.

#include "app/TimeUtil.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora {
namespace {

/// Dates are local: eight hours east of Greenwich here.
class TimeUtilTest : public testing::Test, protected rt::TestRuntime {
 protected:
  // POSIX counts offsets westward, so "UTC-8" is eight hours east. `before_` is initialised before
  // this body runs and so still holds the former zone.
  TimeUtilTest() { zone("UTC-8"); }
  // Puts the process's zone back for other tests, or removes the variable if there was none.
  ~TimeUtilTest() override { before_ ? zone(before_->c_str()) : (unsetenv("TZ"), tzset()); }

 private:
  static void zone(const char* name) {
    setenv("TZ", name, 1);
    // Makes the C library take up the changed variable.
    tzset();
  }
  const std::optional<std::string> before_ =
      std::getenv("TZ") ? std::optional<std::string>(std::getenv("TZ")) : std::nullopt;
};

TEST_F(TimeUtilTest, FollowsTheServersClock) {
  EXPECT_FALSE(TimeUtil::valid());
  // Running time is no longer 0, so an offset that ignored it would show.
  clock.advance(5000);
  TimeUtil::adjustServerTime(4'000'000'000);
  EXPECT_TRUE(TimeUtil::valid());
  EXPECT_EQ(TimeUtil::getServerTime(), 4'000'000'000'000);
  clock.advance(1250);
  EXPECT_EQ(TimeUtil::getServerTime(), 4'000'000'001'250);
  // The first argument is the upper half, the milliseconds; the second is the seconds.
  TimeUtil::adjustServerTime(wire::UInt64(800, 4'000'000'000));
  EXPECT_EQ(TimeUtil::getServerTime(), 4'000'000'000'800) << "from a server that tells it exactly";
}

TEST_F(TimeUtilTest, CountdownsRunOnIt) {
  EXPECT_EQ(TimeUtil::getCountDownTime("wine"), 0);
  TimeUtil::adjustServerTime(1'350'000'000);
  TimeUtil::setCountDownTime("wine", 90);
  clock.advance(30'500);
  EXPECT_DOUBLE_EQ(TimeUtil::getCountDownTime("wine"), 59.5);
  // The end stays at second 90 past the first time told; the clock now says 40 instead of 30.5, so
  // 50 are left.
  TimeUtil::adjustServerTime(1'350'000'040);  // the server is further than thought
  EXPECT_DOUBLE_EQ(TimeUtil::getCountDownTime("wine"), 50);
  // Goes 19.5 s past the end, which must read 0 and not a negative number.
  clock.advance(69'500);
  EXPECT_EQ(TimeUtil::getCountDownTime("wine"), 0);
  TimeUtil::setCountDownTime("wine", 5);
  // The 5 s have not run down, so the 0 below comes from the removal.
  TimeUtil::removeCountDownTime("wine");
  EXPECT_EQ(TimeUtil::getCountDownTime("wine"), 0);
}

TEST_F(TimeUtilTest, ReadsAndWritesLocalDates) {
  // 03:04:05 local time less the eight hours of the zone, hence the day before.
  const std::int64_t date = 1'325'703'845'000;  // 2012-01-04 19:04:05 in Greenwich
  EXPECT_EQ(TimeUtil::getTimeByDesc("2012-01-05 03:04:05"), date);
  EXPECT_EQ(TimeUtil::formatDate(date), "2012/01/05 03:04:05");
  EXPECT_EQ(TimeUtil::getTimeFormatMonthDay("2012-01-05 03:04:05"), "1.5");
  EXPECT_EQ(TimeUtil::getTimeFormatMonthDay(""), "");
  // A date without a time has three numbers, and six are needed.
  for (const char* none : {"", "2012-01-05", "soon"}) EXPECT_EQ(TimeUtil::getTimeByDesc(none), 0) << none;

  const std::int64_t midnight = TimeUtil::getTimeByData(2012, 2, 29, 0, 0, 0);
  EXPECT_TRUE(TimeUtil::isSameDaye(midnight, midnight + 86'399'999));
  EXPECT_FALSE(TimeUtil::isSameDaye(midnight, midnight - 1));
  // 29 February 2012 and 1 March 2013 are both the 60th day of their year, so only the year tells
  // them apart.
  EXPECT_FALSE(TimeUtil::isSameDaye(midnight, TimeUtil::getTimeByData(2013, 3, 1, 0, 0, 0)));
  const std::pair<int, bool> years[] = {{2000, true}, {1900, false}, {2012, true}, {2013, false}};
  for (const auto& [year, leap] : years) EXPECT_EQ(TimeUtil::isLeapYear(year), leap) << year;
}

TEST_F(TimeUtilTest, PeriodsIncludeTheirEnds) {
  const std::string start = "2012-10-23 12:00:00", end = "2012-10-23 12:00:10";
  // Sets the clock one second before the start, so 999 ms later it is still 1 ms short.
  TimeUtil::adjustServerTime(static_cast<std::uint32_t>(TimeUtil::getTimeByDesc(start) / 1000 - 1));
  clock.advance(999);
  EXPECT_FALSE(TimeUtil::isTimeInDuration(start, end));
  clock.advance(1);
  EXPECT_TRUE(TimeUtil::isTimeInDuration(start, end));
  EXPECT_FALSE(TimeUtil::isTimeInDuration("2012-10-23", end));
  EXPECT_FALSE(TimeUtil::isTimeInDuration("", end));
  EXPECT_FALSE(TimeUtil::isTimeInDuration(start, ""));
  // From exactly the start to exactly the end, which is still inside; 1 ms more is not.
  clock.advance(10'000);
  EXPECT_TRUE(TimeUtil::isTimeInDuration(start, end));
  clock.advance(1);
  EXPECT_FALSE(TimeUtil::isTimeInDuration(start, end));
}

TEST_F(TimeUtilTest, WritesClocks) {
  // The last case has three-digit hours, and shows only zeros once they are left out.
  const struct {
    std::uint32_t seconds;
    const char *hours, *minutes;
  } cases[] = {{0, "00:00:00", "00:00"},
               {59, "00:00:59", "00:59"},
               {3725, "01:02:05", "02:05"},
               {360'000, "100:00:00", "00:00"}};
  for (const auto& c : cases) {
    EXPECT_EQ(TimeUtil::UintToTime(c.seconds), c.hours);
    EXPECT_EQ(TimeUtil::UintToTime(c.seconds, false), c.minutes);
  }
}

TEST_F(TimeUtilTest, WritesCountdowns) {
  constexpr double kHour = 3600, kDay = 24 * kHour;
  // `text` is for the default two units, `unit` for one. 7 days and 2 s lose the 5 s of lag and
  // round up to 7 days again, not to 7 days and an hour. 100 s less than 7 days also round up to
  // them, as the smaller unit shown is the hour. 90 s in one unit become 85, then 120: "2分钟".
  const struct {
    double seconds;
    const char *text, *unit;
  } cases[] = {{-1, "<1秒", "<1秒"},
               {0.2, "1秒", "1秒"},
               {60, "1分钟", "1分钟"},
               {61.5, "1分2秒", "1分钟"},
               {90, "1分30秒", "2分钟"},
               {3725, "1小时2分", "2小时"},
               {kHour - 1, "59分59秒", "1小时"},
               {7 * kDay, "7天", "7天"},
               {7 * kDay + 2, "7天", "7天"},
               {7 * kDay - 100, "7天", "7天"},
               {1.5 * kDay, "1天12小时", "2天"}};
  for (const auto& each : cases) {
    EXPECT_EQ(TimeUtil::getFormatedCountDown(each.seconds), each.text) << each.seconds;
    EXPECT_EQ(TimeUtil::getFormatedCountDown(each.seconds, 1), each.unit) << each.seconds;
  }
}

}  // namespace
}  // namespace velora
