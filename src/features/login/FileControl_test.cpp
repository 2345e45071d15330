/*
 * Runs several FileControl objects side by side, as games that share one stored list. A fresh
 * object shows what is stored, while an older one may still show the list it held before.
 */
#include "features/login/FileControl.h"

#include <gmock/gmock.h>

#include "runtime/TestRuntime.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct FileControlTest : testing::Test, rt::TestRuntime {};

TEST_F(FileControlTest, GamesSideBySideForgetNobody) {
  FileControl one, other;
  one.saveUserInfo("10001", "first");
  other.saveUserInfo("10002", "second");
  one.saveUserInfo("10003", "");
  FileControl next;
  EXPECT_THAT(next.getUserList(), ElementsAre("10003", "10002", "10001"));
  EXPECT_EQ(next.getPwd("10001"), "first");
  other.deleteUserInfo("10001");
  EXPECT_THAT(FileControl().getUserList(), ElementsAre("10003", "10002"));
}

TEST_F(FileControlTest, ClearingForgetsAllAccountsFromTheNextStartOn) {
  FileControl accounts;
  accounts.saveUserInfo("10001", "secret");
  accounts.clear();
  EXPECT_THAT(accounts.getUserList(), ElementsAre("10001"));
  FileControl next;
  EXPECT_THAT(next.getUserList(), IsEmpty());
  EXPECT_EQ(next.getPwd("10001"), "");
  // This object still lists 10001, yet saving through it must not bring back an account that was
  // cleared.
  accounts.saveUserInfo("10002", "");
  EXPECT_THAT(FileControl().getUserList(), ElementsAre("10002"));
}

}  // namespace
}  // namespace velora
