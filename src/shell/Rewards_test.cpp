/*
 * Checks for one, three and four rewards that the row has as much room on its left as on its
 * right.
 */
#include "shell/Rewards.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora {
namespace {

class RewardsTest : public testing::Test, protected rt::TestRuntime {};

TEST_F(RewardsTest, LieInTheMiddleOfTheirBox) {
  const auto box = make<RewardBoxUI>();
  for (const std::size_t many : {1, 3, 4}) {
    showRewards(*box, std::vector<Reward>(many, {"png.elements.money", "35"}));
    frames(1);
    const auto& tiles = box->list->items();
    double right = 0;
    for (const auto& tile : tiles) {
      // Overwritten by each visible tile, so the last one's right edge remains.
      if (tile->visible()) right = box->list->x() + tile->x() + tile->width();
    }
    EXPECT_EQ(box->list->x(), box->width() - right) << many;
  }
}

}  // namespace
}  // namespace velora
