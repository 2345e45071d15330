// Comfort and party charm.

#include "app/AppTest.h"
#include "tables/social.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using Parts = GameUser::ComfortParts;

class RatingTest : public AppTest {};

TEST_F(RatingTest, ComfortIsAddedUpFromItsParts) {
  // 9999 and 10'000 lie on both sides of a whole point: a hundredth of a percent makes 9999.9999,
  // which must still be cut to 9999, and exactly 10'001. The last case checks that 1.1 and 10
  // percent add up to 1.2, not 1.21.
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
  // The global points at a local object, so it is cleared at the end of the test. The checks in
  // between are EXPECT ones, which do not leave the function early.
  InterfaceMgr::g_unlockNPC = &unlocking;
  Events events{EventDef::UI_UPDATE_COMFORT, EventDef::TASK_UPDATE_FINISH_EVENT};
  user.setComfort(50, false);
  EXPECT_EQ(unlocking.checks, 0);
  user.setComfort(60);
  EXPECT_EQ(unlocking.checks, 1);
  // Two calls with two events each: the screen's and the tasks', whether or not guests are
  // checked.
  EXPECT_EQ(events.heard().size(), 4u);
  user.setCalComfort();  // nothing stands here
  EXPECT_EQ(user.clubComfort, 0);
  EXPECT_EQ(unlocking.checks, 1);
  // heard() gives just what came since it was last asked, so the four events from before are gone.
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_COMFORT));
  InterfaceMgr::g_unlockNPC = nullptr;
}

TEST_F(RatingTest, CharmClimbsTheTable) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  tables->charm = {{.level = 1, .exp = 100}, {.level = 2, .exp = 200}, {.level = 3, .exp = 300}};
  tables->charmCount = 3;
  ResManager::onCSResource(tables);
  // The changes build on each other: the totals run 0, 150, 299, 300, 9300, 50 and 0. 299 and 300
  // lie on both sides of a level, 9300 is beyond the table, and the last change would end at -10
  // but stops at 0.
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
  // Five values stay as the first call set them; the popularity is written regardless.
  user.setPartyData(-1, -1, -1, -1, -1, 7);
  const auto& party = user.partyData;
  EXPECT_THAT((std::array{party.curCharm, party.maxCharm, party.totalCharm, party.charmLevel, party.credit,
                          party.popularity}),
              ElementsAre(1, 2, 3, 4, 5, 7));
}

}  // namespace
}  // namespace velora
