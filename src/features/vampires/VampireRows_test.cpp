// What the screens say about vampires and their spies.

#include "features/vampires/VampireRows.h"

#include "app/AppTest.h"
#include "features/vampires/UISpyMsg.h"
#include "features/vampires/VampireGuests.h"
#include "features/vampires/VampireWarStates.h"
#include "tables/figures.schema.h"

namespace velora {
namespace {

using testing::HasSubstr;

// Gives kind 0 four levels, all with the same threshold of 20, so that the tests vary experience
// and rating independently.
class VampireRows : public AppTest {
 protected:
  VampireRows() {
    auto tables = levels(3);
    for (std::uint32_t level = 1; level <= 4; ++level) {
      // Totals at which each level ends, not the length of the level: the third runs from 200 to
      // 500.
      const std::uint32_t ends[] = {200, 200, 500, 900};  // the second level takes nothing
      tables->neutralVampire.push_back(
          {.id = level, .needScore = 20, .needExpByUpgrade = ends[level - 1], .level = level});
    }
    tables->neutralVampireCount = 4;
    ResManager::onCSResource(tables);
  }
};

TEST_F(VampireRows, ShowExperienceWithinTheLevel) {
  const struct {
    std::uint32_t id, exp;
    double progress;
    const char* left;
  } cases[] = {
      {0, 0, 0, "还需200经验"},         {1, 50, 0.25, "还需150经验"}, {2, 200, 1, "已是最高等级"},
      {3, 250, 1 / 6.0, "还需250经验"}, {3, 100, 0, "还需300经验"},   {4, 900, 1, "已是最高等级"},
  };
  // Id 0 stands for a vampire that has not come and is measured against the first level. Row 3
  // with 100 experience lies below its own start at 200, so it counts as nothing gained, with the
  // full 300 left.
  for (const auto& c : cases) {
    rt::the<VampireGuests>().neutralVampire[0] = {.id = c.id, .exp = c.exp};
    const VampireRow vampire = VampireRow::of(0);
    EXPECT_DOUBLE_EQ(vampire.progress(), c.progress) << c.id << " with " << c.exp;
    EXPECT_THAT(vampire.expTip(), HasSubstr(c.left));
  }
  // One short of the threshold and exactly on it: reaching 20 is enough.
  user.evaluation = 19;
  EXPECT_EQ(VampireRow::of(0).invitation(), "19/20");
  user.evaluation = 20;
  EXPECT_EQ(VampireRow::of(0).invitation(), "今日已邀请");
}

TEST_F(VampireRows, TheRatingLeadsFromOneVampireToTheNext) {
  auto tables = levels(3);
  for (std::uint32_t id = 1; id <= 10;
       ++id) {  // two of each kind, of which the last one says when a new one comes
    // Kind 0 gets thresholds 10 and 20, kind 1 gets 30 and 40, and so on up to 90 and 100 for kind
    // 4.
    tables->neutralVampire.push_back({.id = id, .type = (id - 1) / 2, .needScore = id * 10});
  }
  tables->neutralVampireCount = 10;
  ResManager::onCSResource(tables);
  VampireGuests& guests = rt::the<VampireGuests>();
  // Kind 1 is owned at row 3 and so asks for 30. The others have not come and ask for their last
  // row's 20, 60, 80 and 100.
  guests.onOwned({.items = {{.id = 0}, {.id = 3}}});  // fewer than there are kinds
  const struct {
    int rating, level, next;
  } cases[] = {{0, 1, 20}, {19, 1, 20}, {20, 2, 30}, {30, 3, 60}, {99, 5, 100}, {100, 6, 100}, {140, 6, 140}};
  // At 30 the first two kinds are invited, so the level is 3 and the next goal 60. From 100 on all
  // five are, and the goal is the rating itself, as 140 shows.
  for (const auto& c : cases) {
    user.evaluation = c.rating;
    EXPECT_EQ(guests.getEvaluationLevel(), c.level) << c.rating;
    EXPECT_EQ(guests.getEvaluationMax(), c.next) << c.rating;
  }
}

TEST(SpyReport, HasSevenEntriesOnAPageAndNoMarkupOfOthers) {
  std::vector<UISpyMsgBox::Loss> losses;
  for (std::uint32_t i = 0; i < 16; ++i) {
    losses.push_back({.setterName = "<b>" + std::to_string(i),
                      .moneyStolen = 100 + i,
                      .recycleCode = i % 4,
                      .moneyStolenOrg = 700});
  }
  losses[3].recycleCode = 9;  // unknown
  losses[4].helperUin = wire::UInt64(0, 5);
  losses[4].helperName = "阿杰&";
  const auto pages = UISpyMsgBox::pagesOf(losses);
  // Of the 16 losses the one with the unknown code is left out; 15 remain and fill pages of 7, 7
  // and 1. Each entry has two line breaks, hence 14 on the first page and 2 on the last.
  ASSERT_EQ(pages.size(), 3u);
  EXPECT_EQ(std::ranges::count(pages[0], '\n'), 14);
  EXPECT_EQ(std::ranges::count(pages[2], '\n'), 2);
  // Names are chosen by players, so their markup must arrive escaped, for the setter as well as
  // the helper.
  EXPECT_THAT(pages[0], HasSubstr("&lt;b&gt;0"));
  EXPECT_THAT(pages[0], HasSubstr("阿杰&amp;</font>举报了！\n挽回一半收入"));
  EXPECT_THAT(pages[0], HasSubstr("挽回全部收入<font color='#90ff00'>700"));
  EXPECT_THAT(pages[0], testing::Not(HasSubstr("&gt;3<")));
  // A report with nothing but unknown codes has no page at all, rather than an empty one.
  EXPECT_TRUE(UISpyMsgBox::pagesOf({{.recycleCode = 4}}).empty());
}

TEST(VampireWarStates, HuntersGoTheLongerWayFirst) {
  const struct {
    RoomTile target, next;
  } cases[] = {{{8, 6}, {6, 5}}, {{2, 6}, {4, 5}}, {{6, 9}, {5, 6}},
               {{6, 2}, {5, 4}}, {{7, 7}, {5, 6}}, {{3, 3}, {5, 4}}};
  // From 5, 5 the target 8, 6 is three away in x and one in y, so the step is in x. With equal
  // distances, as for 7, 7, the step goes in y.
  for (const auto& c : cases) {
    const RoomTile next = ActorState_VWarVampire::stepTowards({5, 5}, c.target);
    EXPECT_EQ(next, c.next) << c.target.x << ", " << c.target.y;
  }
}

}  // namespace
}  // namespace velora
