// Which outfits the shop and the wardrobe list, and what becomes of the player's own.

#include "features/shop/dressUp.h"

#include "app/AppTest.h"
#include "app/TimeUtil.h"
#include "tables/figures.schema.h"

namespace velora {
namespace {

// Sets up outfits that differ in their flags, and a player of sex 1 who wears outfit 1, owns it
// with an end time of 0 and owns outfit 4 until kNow + 100. The tables and the clock are in place
// before onGetCharacter() hands over the character. The tests then compare the ids of a list as
// one text, so the order counts as much as the content.
class Wardrobe : public AppTest {
 protected:
  Wardrobe() {
    auto tables = levels(1);
    const auto add = [&](cspkg::CSResAvatar row) {
      row.increaseCharm = 10;
      tables->avatar.push_back(row);
    };
    add({.id = 1, .sex = 1, .sortID = 2});
    add({.id = 2, .sex = 2, .sortID = 10});
    add({.id = 3, .sex = 1, .canExchangeWithPartyScore = 1, .sortID = 1});
    add({.id = 4, .sex = 1, .sortID = 3, .themePartyType = 1});
    add({.id = 5, .sex = 2, .sortID = 4, .themePartyType = 1});
    add({.id = 6, .sex = 1, .sortID = 5, .isShowInShop = 1, .isShowInChest = 1, .loverId = 7});
    add({.id = 7,
         .sex = 1,
         .sortID = 6,
         .isLimitTimeToSell = 1,
         .startSellTime = "2012-01-01 00:00:00",
         .endSellTime = "2012-02-01 00:00:00",
         .loverId = 6});
    add({.id = 8, .sex = 1, .sortID = 7, .onlyForKXGame = 1});
    add({.id = 9, .sex = 1, .sortID = 8, .isShow = 1});
    tables->avatarCount = static_cast<std::uint32_t>(tables->avatar.size());
    ResManager::onCSResource(tables);
    TimeUtil::adjustServerTime(kNow);
    wardrobe.onGetCharacter({.sex = 1, .avatarId = 1, .list = {{1, 0}, {4, kNow + 100}}});
  }
  static std::string ids(const dressUp::Rows& rows) {
    std::string all;
    for (const auto* row : rows) all += std::to_string(row->id) + " ";
    return all;
  }

  static constexpr std::uint32_t kNow = 1'350'000'000;  // October 2012
  dressUp wardrobe;
};

TEST_F(Wardrobe, ListsWhatIsAsked) {
  const auto all = wardrobe.getResByType(dressUp::ALL_AVATAR);
  // The sort numbers are 1, 10, 2, 3 and 8; as texts "10" comes before "2", which puts outfit 2
  // before outfit 1.
  EXPECT_EQ(ids(all), "3 2 1 4 9 ")
      << "themed ones of the own sex only, in the order of the numbers as texts";
  // With the flag set, outfit 2 drops out, being of the other sex.
  EXPECT_EQ(ids(wardrobe.getResByType(dressUp::ALL_AVATAR, true)), "3 1 4 9 ");
  EXPECT_EQ(ids(wardrobe.getResByType(dressUp::SCORE_AVATAR)), "3 ");
  EXPECT_EQ(ids(wardrobe.getResByType(dressUp::THEME_AVATAR)), "4 ");
  EXPECT_EQ(ids(wardrobe.getResByType(dressUp::LOVER_AVATAR)), "") << "its sale is over";
  EXPECT_EQ(ids(wardrobe.getResByType(4)), "");
  // Outfit 7 is listed here although its sale ended in February, while 6, 8 and 9 are not. Without
  // the owned 1 and 4 this is what getNoOwnRes() gives.
  EXPECT_EQ(ids(wardrobe.getResBySex()), "3 1 4 7 ");
  EXPECT_EQ(ids(wardrobe.getOwnRes()), "1 4 ");
  EXPECT_EQ(ids(wardrobe.getNoOwnRes()), "3 7 ");
  EXPECT_EQ(ids(wardrobe.getOwnResNoTheme()), "1 ");
  EXPECT_EQ(ids(all), "3 2 1 4 9 ") << "a list stays what it was";
}

TEST_F(Wardrobe, KeepsOneRecordOfEachAndItsCharm) {
  wardrobe.addToAvatar(3, kNow + 50);
  // The second call overwrites the end time in the same record, so 1, 4 and 3 make three.
  wardrobe.addToAvatar(3, 0);
  EXPECT_EQ(wardrobe.character().list.size(), 3u);
  EXPECT_EQ(wardrobe.getAvatarInfo(3)->endUseTime, 0u);
  EXPECT_EQ(dressUp::getCharm(), 10);
  // One second past the end of outfit 4. The charm falls from 10 to 0 with it although 1 and 3 are
  // still owned and have 10 in their rows too.
  TimeUtil::adjustServerTime(kNow + 101);
  wardrobe.checkAvatarTimeout();
  EXPECT_EQ(wardrobe.getAvatarInfo(4), nullptr);
  EXPECT_EQ(dressUp::getCharm(), 0);

  wardrobe.onGetCharacter({.sex = 1, .avatarId = 99, .list = {{3, 0}, {1, 0}}});
  EXPECT_EQ(wardrobe.avatarId(), 3u) << "who wears what they don't own wears the first that they do";
  EXPECT_EQ(wardrobe.getAvartId(), 3u) << "and nothing else has been tried on";
  // Neither 3 nor 1 has a themePartyType in its row.
  EXPECT_FALSE(wardrobe.haveThemeDress(1));
}

}  // namespace
}  // namespace velora
