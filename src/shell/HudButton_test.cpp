/*
 * Claims one name twice in a death test and expects a failing exit whose message gives the source
 * positions of both claims, for buttons and for screens.
 */
#include "shell/HudButton.h"

#include <gtest/gtest.h>

#include "shell/GameScreen.h"

namespace velora {
namespace {

TEST(HudButtonTest, AButtonOrScreenThatTwoFeaturesClaimEndsTheProgramWhichNamesBoth) {
  const testing::ExitedWithCode refused(EXIT_FAILURE);
  const char* both = "\"taken\".*HudButton_test.cpp:[0-9]+ and .*HudButton_test.cpp:[0-9]+";
  EXPECT_EXIT((HudButton("taken", {}), HudButton("taken", {})), refused, both);
  EXPECT_EXIT((GameScreen("taken", {}), GameScreen("taken", {})), refused, both);
}

}  // namespace
}  // namespace velora
