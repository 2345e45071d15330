/*
 * Checks the texts of the membership screens: how a membership stands, what cards bring and what a
 * level allows. The fixture loads the sandbox tables before each test, and held() builds rights
 * whose end is counted from the fixed kNow.
 */
#include <gtest/gtest.h>

#include "features/membership/MemberRules.h"
#include "features/membership/UIVip.h"
#include "features/membership/UIVipBuy.h"
#include "features/membership/rights.schema.h"
#include "runtime/TestRuntime.h"
#include "sandbox/Tables.h"
#include "tables/ResManager.h"

namespace velora {
namespace {

constexpr std::int64_t kNow = 2'000'000'000;

class MembershipTexts : public testing::Test {
 protected:
  MembershipTexts() { ResManager::onCSResource(sandbox::loadTables()); }
  static cspkg::CSVIPRights held(std::uint32_t kind, std::uint32_t level, std::uint32_t growth,
                                 std::int64_t left) {
    // left is in seconds and may be negative for a membership that has ended; 0 sets finishedTime
    // itself to 0.
    return {.type = kind,
            .level = level,
            .exp = growth,
            .finishedTime = wire::UInt64(left == 0 ? 0 : static_cast<std::uint64_t>(kNow + left))};
  }
  rt::TestRuntime runtime;
};

TEST_F(MembershipTexts, SayHowTheMembershipStands) {
  // The second and third case fit 250 growth still missing: 250 / 10 is 25 days, 250 / 15 is 16.7
  // and gives 17. Time left rounds up too, so 86460 s are 2 days.
  const struct {
    std::uint32_t kind, level, growth;
    std::int64_t left;
    const char* text;
  } cases[] = {
      {0, 0, 0, 0, "当前级别:      升级还需**天\n当前成长值:    成长速度:0成长值/天"},
      {1, 2, 1000, 86400,
       "当前级别:VIP2  升级还需25天\n当前成长值:1000  成长速度:10成长值/天\n您的VIP还有1天到期"},
      {2, 2, 1000, 86460,
       "当前级别:VIP2  升级还需17天\n当前成长值:1000  成长速度:15成长值/天\n您的VIP还有2天到期"},
      {1, 2, 1251, 1,
       "当前级别:VIP2  升级还需**天\n当前成长值:1251  成长速度:10成长值/天\n您的VIP还有1秒到期"},
      {3, 1, 0, 7 * kDay,
       "当前级别:VIP1  升级还需**天\n当前成长值:0  当前VIP体验券,无成长值\n您的VIP还有7天到期"},
      {0, 3, 900, 0,
       "当前级别:VIP3    升级还需**天\n当前成长值:900  "
       "成长速度:-30成长值/天\n您的VIP已过期，再续费VIP可享受特权"},
      {2, 5, 4800, kDay, "当前级别:VIP5\n当前成长值:4800  成长速度:已达到最大值\n您的VIP还有1天到期"},
      {1, 2, 1000, -5, "当前级别:VIP2  升级还需**天\n当前成长值:1000  成长速度:0成长值/天"},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(UIVip::standing(held(each.kind, each.level, each.growth, each.left), kNow), each.text);
  }
}

TEST_F(MembershipTexts, SayWhatCardsBring) {
  // Month cards count in threes, 200 growth for each full set: 5 cards give 200, 6 give 400. Year
  // cards give 800 each, up to 4800 in all: from 4000, two cards add 800 instead of 1600, and from
  // 4790 even 255 add only 10.
  const struct {
    std::uint32_t kind, cards, level, growth;
    const char* text;
  } cases[] = {
      {1, 2, 0, 0, "额外赠送成长值：0\n升级到下一级需要0成长值"},
      {1, 3, 1, 100, "额外赠送成长值：200\n升级到下一级需要200成长值"},
      {1, 5, 1, 100, "额外赠送成长值：200\n升级到下一级需要200成长值"},
      {1, 6, 1, 100, "额外赠送成长值：400\n升级到下一级需要0成长值"},
      {2, 2, 4, 4000, "额外赠送成长值：800\n升级到下一级需要0成长值"},
      {2, 255, 4, 4790, "额外赠送成长值：10\n升级到下一级需要0成长值"},
      {2, 1, 5, 4800, "额外赠送成长值：0(成长值已达上限)"},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(UIVipBuy::growth(held(1, each.level, each.growth, kDay), each.kind, each.cards), each.text);
  }
}

TEST_F(MembershipTexts, NumberTheRightsOfALevelWithoutGaps) {
  EXPECT_EQ(UIVip::getVipDesc(0), "");
  EXPECT_EQ(UIVip::getVipDesc(1),
            "1.尊贵VIP名称标识\n2.派对内买酒数量上限+5\n3.可以进入人数已满的派对房间\n4.夜店扩建要求降低1级\n"
            "5.所有金币家具的购买等级降低1级\n6.VIP多抽1次每日摇奖\n7.每日点星星数量上限+100\n"
            "8.新增请人喝的纯热度酒郎姆可乐\n9.亲密好友增加1个\n");
  const std::string most = UIVip::getVipDesc(4);
  // Looking for 10 and 11 in one piece shows that they follow each other with nothing between.
  EXPECT_NE(most.find("\n10.巨型星星将在召唤了血玫瑰之后出现\n11.派对请酒加热度翻1.5倍\n"), most.npos)
      << most;
  EXPECT_EQ(std::ranges::count(most, '\n'), 13) << "as many as the column has room for";
}

}  // namespace
}  // namespace velora
