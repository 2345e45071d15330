// Prizes of all kinds.

#include "app/Prizes.h"

#include "app/AppTest.h"
#include "app/GDef.h"
#include "tables/club.schema.h"
#include "tables/figures.schema.h"
#include "tables/items.schema.h"

namespace velora {
namespace {

// Supplies one row each for an item, a piece of furniture and an outfit, under the ids that the
// prizes below refer to, and a purse of 50 gold.
class Prizes : public AppTest {
 protected:
  Prizes() {
    auto tables = levels(9);
    tables->resPackage = {{.id = 10601, .name = "柠檬"}};
    tables->packageCount = 1;
    tables->decoration = {{.ID = 20001, .Name = "舞池"}};
    tables->decorationCount = 1;
    tables->avatar = {{.id = 3, .name = "礼服"}};
    tables->avatarCount = 1;
    ResManager::onCSResource(tables);
    user.setGold(std::int64_t{50});
  }
};

TEST_F(Prizes, AreGivenAndNamed) {
  // 25'000 is named in whole units of 10,000, cut down to 2, while 9999 is written out; kind 6
  // gets the name for an unknown one.
  const struct {
    Prize prize;
    const char* name;
  } cases[] = {
      {{Prize::Gold, 0, 5}, "金币x5"},
      {{Prize::Money, 0, 9999}, "钞票9999"},
      {{Prize::Money, 0, 25'000}, "钞票2万"},
      {{Prize::Item, 10601, 3}, "柠檬x3"},
      {{Prize::Furniture, 20001, 2}, "舞池x2"},
      {{Prize::Outfit, 3, 1}, "礼服"},
      {{6, 0, 4}, "未知x4"},
  };
  std::vector<Prize> all;
  std::string names;
  for (const auto& c : cases) {
    EXPECT_EQ(nameOfPrize(c.prize), c.name);
    all.push_back(c.prize);
    names += (names.empty() ? "" : "、") + std::string(c.name);
  }
  Events events{EventDef::UI_UPDATE_BAG};
  EXPECT_EQ(grantPrizes(all), names);
  EXPECT_EQ(user.clubGold, 55u);
  // 9999 + 25'000: both money prizes count in full, whatever their names cut off.
  EXPECT_EQ(user.clubMoney, 34'999u);
  EXPECT_EQ(user.getBagItem(10601)->number, 3u);
  EXPECT_EQ(user.getFrnNum(20001), 2);
  // One event for the whole batch, not one for each prize.
  EXPECT_EQ(events.heard().size(), 1u);
}

TEST_F(Prizes, AreHeldAtTheMost) {
  // Five short of the limit, so adding the prize without a cap would run past it.
  user.clubExp = INT32_MAX - 5;
  user.actorHP = 100;
  grantPrizes({{Prize::Experience, 0, UINT32_MAX}, {Prize::Stamina, 0, UINT32_MAX}});
  EXPECT_EQ(user.clubExp, INT32_MAX);
  EXPECT_EQ(user.actorHP, GDef::MAX_HP);
}

}  // namespace
}  // namespace velora
