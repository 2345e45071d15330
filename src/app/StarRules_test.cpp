/*
 * Walks the star rule along its edges, with and without membership rights and holidays.
 */
#include "app/StarRules.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(StarRules, StarsAreBigFromARatingOnAndEndWithTheDay) {
  using Rules = StarRules;
  // A big star must fit whole: 790 + 10 just reaches 800, 791 does not. largeScore 3 means index
  // 2, so 150; holidays lower that to index 1, so 75, but leave index 0 at 30.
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
      {{.rights = {.maxScoreNum = 200}}, 800, Rules::Big},
      {{.rights = {.largeScore = 3}}, 150, Rules::Big},
      {{.rights = {.largeScore = 2}}, 74, Rules::Small},
      {{.rights = {.largeScore = 1}}, 30, Rules::Big},
      {{.holidays = true}, 75, Rules::Big},
      {{.rights = {.largeScore = 3}, .holidays = true}, 75, Rules::Big},
      {{.rights = {.largeScore = 1}, .holidays = true}, 29, Rules::Small},
  };
  for (const auto& c : cases)
    EXPECT_EQ(c.rules.starAt(c.rating), c.star) << c.rules.vampire() << " at " << c.rating;
}

}  // namespace
}  // namespace velora
