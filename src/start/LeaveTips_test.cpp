/*
 * Compares whole texts for hand-made states, so wording, order and line breaks all count.
 */
#include "start/LeaveTips.h"

#include <gtest/gtest.h>

namespace velora {
namespace {

struct Case {
  LeaveState state;
  const char* text;
};
class LeaveTips : public testing::TestWithParam<Case> {};
TEST_P(LeaveTips, TellWhatWillRunOut) {
  EXPECT_EQ(leaveTips(GetParam().state), GetParam().text);
}
// 19 of 20 leaves no full step of five minutes: 0 * 5 + 0 + 1 = 1 minute. In the last case stamina
// and maximum are both 0, which counts as full, and drinkMinutes of 0 means sold out.
INSTANTIATE_TEST_SUITE_P(
    All, LeaveTips,
    testing::Values(Case{{.stamina = 19, .maxStamina = 20}, "您的体力将于 【1分钟】 后恢复满\n"},
                    Case{{.stamina = 5, .maxStamina = 20, .recoverSeconds = 299, .vacantPost = "DJ"},
                         "您的体力将于 【1小时15分】 后恢复满\nDJ职位空缺，收入下降了，请及时雇佣!"},
                    Case{{.stamina = 20,
                          .maxStamina = 20,
                          .drink = "啤酒",
                          .drinkMinutes = 61,
                          .staff = "保安",
                          .staffSeconds = 3600},
                         "您的体力已经满了，将不再自动恢复！\n啤酒将在 【1小时1分】 后消耗完！\n"
                         "保安将在 【1小时】 之后雇佣到期"},
                    Case{
                        {.drink = "啤酒"},
                        "您的体力已经满了，将不再自动恢复！\n啤酒库存已空，收入下降了，请及时补充酒水！\n"}));

}  // namespace
}  // namespace velora
