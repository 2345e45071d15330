// Comfort, the day's rating and party charm.

#include "app/AppTest.h"
#include "tables/figures.schema.h"
#include "tables/social.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using Parts = GameUser::ComfortParts;

class RatingTest : public AppTest {};

TEST_F(RatingTest, ComfortIsAddedUpFromItsParts) {
  const std::pair<Parts, int> cases[] = {
      {{}, 0},
      {{.furniture = 300, .rooms = 20, .exchange = 30, .roomFactor = 1.05, .hired = 1500, .sylex = 100}, 520},
      {{.furniture = 333}, 333},
      {{.furniture = 333, .hired = 1}, 333},
      {{.furniture = 9999, .hired = 1}, 9999},
      {{.furniture = 10'000, .hired = 1}, 10'001},
      {{.furniture = 100, .roomFactor = 1.1, .hired = 1000}, 120},
  };
  for (const auto& [parts, comfort] : cases) {
    EXPECT_EQ(GameUser::comfortOf(parts), comfort) << parts.furniture << ", " << parts.hired;
  }
}

TEST_F(RatingTest, TheServersComfortUnlocksGuests) {
  struct Unlocking : IUnlockNPCManager {
    int checks = 0;
    void checkNewUnlockNPC() override { ++checks; }
  } unlocking;
  InterfaceMgr::g_unlockNPC = &unlocking;
  Events events{EventDef::UI_UPDATE_COMFORT, EventDef::TASK_UPDATE_FINISH_EVENT};
  user.setComfort(50, false);
  EXPECT_EQ(unlocking.checks, 0);
  user.setComfort(60);
  EXPECT_EQ(unlocking.checks, 1);
  EXPECT_EQ(events.heard().size(), 4u);
  user.setCalComfort();  // nothing stands here
  EXPECT_EQ(user.clubComfort, 0);
  EXPECT_EQ(unlocking.checks, 1);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_COMFORT));
  InterfaceMgr::g_unlockNPC = nullptr;
}

TEST_F(RatingTest, ARatingLiesBetweenTwoThresholds) {
  const struct {
    int score, level, most, bandMost, bandScore;
  } cases[] = {{0, 1, 5, 5, 0},   {4, 1, 5, 5, 4},    {5, 2, 10, 5, 0},
               {24, 5, 25, 5, 4}, {25, 6, 25, 0, 25}, {40, 6, 40, 0, 40}};
  for (const auto& c : cases) {
    user.evaluation = c.score;
    EXPECT_EQ(user.getEvaluationLevel(), c.level) << c.score;
    EXPECT_EQ(user.getEvaluationMax(), c.most) << c.score;
    EXPECT_EQ(user.getCurrEvaluationMax(), c.bandMost) << c.score;
    EXPECT_EQ(user.getCurrEvaluationMin(), c.bandScore) << c.score;
  }
}

TEST_F(RatingTest, ThresholdsComeFromTheVampires) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  for (std::uint32_t id = 1; id <= 10; ++id) {  // two of each type
    tables->neutralVampire.push_back({.id = id, .type = (id - 1) / 2, .needScore = id * 10});
  }
  tables->neutralVampireCount = 10;
  ResManager::onCSResource(tables);
  user.neutralVampire[1].id = 3;
  user.generateVampireLevel();
  EXPECT_THAT(user.evalution_list, ElementsAre(20, 30, 60, 80, 100));
  EXPECT_THAT(user.evalution_id, ElementsAre(1, 3, 5, 7, 9));
  user.neutralVampire[0].id = 2;
  user.generateVampireLevel();
  EXPECT_EQ(user.evalution_id[0], 2);
}

TEST_F(RatingTest, CharmClimbsTheTable) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  tables->charm = {{.level = 1, .exp = 100}, {.level = 2, .exp = 200}, {.level = 3, .exp = 300}};
  tables->charmCount = 3;
  ResManager::onCSResource(tables);
  const struct {
    int change;
    std::uint32_t level, current, most;
  } cases[] = {{0, 0, 0, 100},      {150, 1, 50, 200},   {149, 1, 199, 200}, {1, 2, 0, 300},
               {9000, 2, 300, 300}, {-9250, 0, 50, 100}, {-60, 0, 0, 100}};
  for (const auto& c : cases) {
    user.addPartyCharm(c.change);
    EXPECT_EQ(user.partyData.charmLevel, c.level) << user.partyData.totalCharm;
    EXPECT_EQ(user.partyData.curCharm, c.current) << user.partyData.totalCharm;
    EXPECT_EQ(user.partyData.maxCharm, c.most) << user.partyData.totalCharm;
  }
  user.setPartyData(1, 2, 3, 4, 5, 6);
  user.setPartyData(-1, -1, -1, -1, -1, 7);
  const auto& party = user.partyData;
  EXPECT_THAT((std::array{party.curCharm, party.maxCharm, party.totalCharm, party.charmLevel, party.credit,
                          party.popularity}),
              ElementsAre(1, 2, 3, 4, 5, 7));
}

}  // namespace
}  // namespace velora
