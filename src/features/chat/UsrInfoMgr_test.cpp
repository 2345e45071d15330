/*
 * Checks how from() turns a told record into a ShakeUsrInfo, first with the flags for a chosen
 * name and a picture unset, then with both set.
 */
#include "features/chat/UsrInfoMgr.h"

#include <gtest/gtest.h>

#include "runtime/TestRuntime.h"

namespace velora {
namespace {

TEST(UsrInfoMgr, TakesNameFigureAndMembershipsAsTheyAreTold) {
  rt::TestRuntime runtime;
  cspkg::CSShaker told{
      .uin = 42, .headImgURL = "", .name = "小雨", .photoURL = "http://photo", .avatarId = 7};
  told.VIPInfo = {243, 74, 5, 128};
  ShakeUsrInfo info = UsrInfoMgr::from(told);
  EXPECT_EQ(info.name, "42") << "the name was never chosen";
  EXPECT_EQ(info.photo, "");
  EXPECT_EQ(info.avatarID, 7u);
  EXPECT_EQ(info.headIcon, ShakeUsrInfo().headIcon);
  // The levels agree with the low four bits told: 243 is 240 + 3, 74 is 64 + 10, and 128 leaves 0.
  EXPECT_EQ(std::tuple(info.vermoLv, info.calixLv, info.dunmarLv, info.kxLv), std::tuple(3u, 10u, 5u, 0u));
  EXPECT_TRUE(info.isCalixLuxury);

  told.hasChangedPartyNickName = told.isHasPic = 1;
  info = UsrInfoMgr::from(told);
  EXPECT_EQ(info.name, "小雨");
  EXPECT_EQ(info.photo, "http://photo");
  EXPECT_EQ(info.avatarID, 0u);
}

}  // namespace
}  // namespace velora
