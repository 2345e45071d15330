// Large sums, shortened.

#include "app/Amount.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

// A value equal to the limit is already shortened. Digits past the allowed decimals are cut, not
// rounded: 25,000 with none gives 2万, though 2.5 is nearer the truth. Zeros at the end go, so
// 1,300,000 gives 130万.
TEST(Amount, IsShortenedWhereItGetsLong) {
  const struct {
    std::int64_t value, limit;
    int decimals;
    const char* text;
  } cases[] = {{9'999, 10'000, 0, "9999"},
               {10'000, 10'000, 0, "1万"},
               {25'000, 10'000, 0, "2万"},
               {170'461, 100'000, 0, "17万"},
               {999'999, 1'000'000, 0, "999999"},
               {4'294'967'295, 1'000'000, 0, "429496万"},
               {99'999, 100'000, 4, "99999"},
               {123'456, 100'000, 4, "12.3456万"},
               {1'300'000, 100'000, 4, "130万"},
               {10'050, 0, 4, "1.005万"},
               {900, 0, 4, "0.09万"}};
  for (const auto& c : cases) EXPECT_EQ(shortAmount(c.value, c.limit, c.decimals), c.text);
  // The number counts hundredths: 1250 is 12.50, which loses its last zero.
  EXPECT_EQ(decimal(1250, 2), "12.5");
  EXPECT_EQ(decimal(5, 2), "0.05");
}

}  // namespace
}  // namespace velora
