// What rating stars bring.

#include "app/GuestScore.h"

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "app/AppTest.h"
#include "tables/items.schema.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class GuestScoreTest : public AppTest {
 protected:
  // Gives the player level 3 with 350 experience, and the tables a single named item, 12005.
  GuestScoreTest() {
    auto tables = levels(9);
    tables->resPackage = {{.id = 12005, .name = "圣水"}};
    tables->packageCount = 1;
    ResManager::onCSResource(tables);
    user.setExp(350, 3);
  }
};

TEST_F(GuestScoreTest, ALevelComesInPlaceOfExperience) {
  cspkg::CSScore score;
  score.curSP = 20;
  score.score = 9;
  score.addExp = 10;
  score.addPaperMoney = 70;
  // The same level as the player's, so the total of 999 is ignored and `addExp` counts: 350 + 10 =
  // 360.
  score.curClubLevel = 3;
  score.curClubExp = 999;
  // Two entries of one id end up as a single bag entry of 2 + 1 = 3.
  score.materialList.material = {{.id = 5, .quantity = 2}, {.id = 5, .quantity = 1}};
  EXPECT_FALSE(takeScore(score));
  EXPECT_EQ(user.clubExp, 360);
  EXPECT_EQ(user.clubMoney, 70u);
  EXPECT_EQ(user.getBagItem(5)->number, 3u);
  EXPECT_EQ(user.actorHP, 20);
  EXPECT_EQ(user.evaluation, 9);
  // Now the star's level is above the player's, and its total of 405 is taken as it is. Adding the
  // 10 as well would count them twice and give 415.
  score.curClubLevel = 4;
  score.curClubExp = 405;
  takeScore(score);
  EXPECT_EQ(user.clubLevel, 4);
  EXPECT_EQ(user.clubExp, 405);
}

TEST_F(GuestScoreTest, AVampireComesWithItsMoneyOnce) {
  struct Club : IVampireGuests {
    std::vector<std::pair<std::uint32_t, std::uint32_t>> came;
    void vampireCame(std::uint32_t id, std::uint32_t money) override { came.emplace_back(id, money); }
  } club;
  InterfaceMgr::g_vampireGuests = &club;
  cspkg::CSScore score;
  score.vampireId = 8;
  score.addMoneyByConsumeWine = 500;
  takeScore(score);
  // A star with vampire id 0 brings nobody, so the club hears of one vampire, together with the
  // money that vampire will spend.
  takeScore({});
  InterfaceMgr::g_vampireGuests = nullptr;
  EXPECT_THAT(club.came, testing::ElementsAre(std::pair(8u, 500u)));
}

TEST_F(GuestScoreTest, APrizeIsGivenAndTold) {
  struct Wardrobe : IDressUp {
    std::vector<std::uint32_t> outfits;
    void addToAvatar(std::uint32_t outfit, std::uint32_t) override { outfits.push_back(outfit); }
  } wardrobe;
  InterfaceMgr::dressup = &wardrobe;
  // Each row is one star with a count of 4. Item 7, the furniture and the outfit have no name
  // here, so no box comes up, yet takeScore answers true because the type isn't 0. Type 6 is told
  // without being added to anything, and type 0 is no prize at all.
  const struct {
    std::uint32_t type, id;
    const char* told;  // none when the tables have no name for it
  } cases[] = {{1, 0, "4金币"},     {2, 0, "4钞票"}, {3, 12005, "圣水"}, {3, 7, nullptr},
               {4, 20001, nullptr}, {5, 3, nullptr}, {6, 0, "4ZB"},      {0, 0, nullptr}};
  for (const auto& c : cases) {
    cspkg::CSScore score;
    score.addRewardsType = c.type;
    score.addValueByActivitiy = c.id;
    score.addCountByActivitiy = 4;
    // Boxes pile up over the rows, so each row compares with the number before it.
    const std::size_t before = boxes.shown.size();
    EXPECT_EQ(takeScore(score), c.type != 0) << c.type;
    ASSERT_EQ(boxes.shown.size() - before, c.told ? 1u : 0u) << c.type;
    EXPECT_THAT(c.told ? boxes.shown.back().content : "", HasSubstr(c.told ? c.told : ""));
  }
  InterfaceMgr::dressup = nullptr;
  // What was granted is there whether it was told or not: the furniture lies in the storage and
  // the outfit reached the wardrobe, both without a box.
  EXPECT_EQ(user.clubGold, 4u);
  EXPECT_EQ(user.clubMoney, 4u);
  EXPECT_EQ(user.getBagItem(12005)->number, 4u);
  EXPECT_EQ(user.getFrnNum(20001), 4);
  EXPECT_THAT(wardrobe.outfits, ElementsAre(3));
}

TEST_F(GuestScoreTest, RefusedStarsBringNothing) {
  std::vector<std::optional<bool>> heard;
  const auto collect = [&] {
    collectScore(scope, [&](std::optional<bool> won) { heard.push_back(won); });
    ASSERT_TRUE(settle());
  };
  // The reply below reads this by reference, so changing it later turns the next answer into one
  // of the wrong kind.
  std::uint32_t type = cspkg::CS_COLLECT_SCORE_RSP;
  reply = [&](const cspkg::CSPkg&) {
    auto made = command(cspkg::CS_CMD_GUEST_SCORE);
    auto& stars = made.body.guestScore.emplace();
    stars.type = type;
    if (type != cspkg::CS_COLLECT_SCORE_RSP) {
      stars.value.CollectScoreReq.emplace();
      return made;
    }
    auto& list = stars.value.CollectScoreRsp.emplace().scoreList;
    list.score.resize(2);
    list.count = 2;
    // A result other than 0 marks a refused star, so its 1000 never reach the player. The second
    // star has result 0 and brings 5 gold, which makes the answer true.
    list.score[0].result = 1;
    list.score[0].addPaperMoney = 1000;
    list.score[1].addRewardsType = 1;
    list.score[1].addCountByActivitiy = 5;
    return made;
  };
  collect();
  EXPECT_EQ(user.clubMoney, 0u);
  EXPECT_EQ(user.clubGold, 5u);
  // The reply now holds a request in place of stars. collectScore takes that as a failure, and
  // `done` hears nullopt instead of false.
  type = cspkg::CS_COLLECT_SCORE_REQ;
  collect();
  EXPECT_THAT(heard, ElementsAre(true, std::nullopt));
}

}  // namespace
}  // namespace velora
