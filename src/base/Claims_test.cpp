/*
 * Checks that a second claim to a name ends the program with a message that names both owners.
 */
#include "base/Claims.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

TEST(ClaimsDeathTest, ANameThatBelongsToTwoEndsTheProgramAndNamesBoth) {
  testing::FLAGS_gtest_death_test_style = "threadsafe";
  Claims screens("screen");
  screens.claim("Cellar", "Wine.cpp:7");
  // One owner may have several names; only a repeated name counts.
  screens.claim("Shop", "Wine.cpp:7");
  EXPECT_EXIT(screens.claim("Cellar", "Shop.cpp:9"), testing::ExitedWithCode(EXIT_FAILURE),
              "screen \"Cellar\" belongs to two: Wine.cpp:7 and Shop.cpp:9");
}

}  // namespace
}  // namespace velora
