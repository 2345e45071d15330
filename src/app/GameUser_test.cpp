// Money, gold, level, stamina and the club reply.

#include "app/AppTest.h"
#include "app/GDef.h"
#include "app/TaskFinishEvent.h"
#include "app/TimeUtil.h"
#include "app/club.schema.h"
#include "app/codes.schema.h"
#include "app/stamina.schema.h"
#include "tables/club.schema.h"
#include "tables/gifts.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Stands in for a player who is looking at somebody else's club.
struct Visiting : IGameBuddy {
  bool isAtHome() const override { return false; }
};

class GameUserTest : public AppTest {
 protected:
  // One tick of the game's second timer, without waiting for the clock.
  void second() { fire(EventDef::CLIENT_SECOND_TIMER); }
  // Requests sent and not yet answered. Tests that never call settle() see this number only grow,
  // so it serves to count what was asked.
  static int requests() { return NetClient::instance().underWay(); }
};

TEST_F(GameUserTest, BalancesStayWithinWhatCanBeCounted) {
  const std::uint32_t most = GDef::MAX_UINT;
  // Sums past either end stop there instead of wrapping: 30 - 50 gives 0, and most - 5 + 10 gives
  // most. The last two rows change by four times the whole range, so the change must not be cut to
  // 32 bits before it is limited.
  const struct {
    std::uint32_t before;
    std::int64_t change;
    std::uint32_t after;
  } cases[] = {{100, -30, 70},
               {30, -50, 0},
               {most - 5, 10, most},
               {most, 1, most},
               {most, -1, most - 1},
               {5, std::int64_t{most} * 4, most},
               {5, -std::int64_t{most} * 4, 0}};
  for (const auto& c : cases) {
    user.clubMoney = user.clubGold = c.before;
    user.addMoney(c.change);
    user.addGold(c.change);
    EXPECT_EQ(user.clubMoney, c.after) << c.before << " and " << c.change;
    EXPECT_EQ(user.clubGold, c.after) << c.before << " and " << c.change;
  }
  user.setGold(-5);
  EXPECT_EQ(user.clubGold, 0u);
}

TEST_F(GameUserTest, WhatIsNotSavedYetMayCostMoreThanTheWorldSays) {
  user.unsavedMoney = user.unsavedGold = 900;
  // 100 less the unsaved 900 is -800, shown as 0. The shortfall has to be remembered: once the 900
  // come back, -800 + 900 makes 100. Had the balance been kept as the 0 that is shown, it would
  // now read 900.
  user.setMoney(std::int64_t{100});
  user.setGold(std::int64_t{100});
  EXPECT_EQ(user.clubMoney, 0u);
  user.unsavedMoney = user.unsavedGold = 0;  // the player puts it back
  user.addMoney(900);
  user.addGold(900);
  EXPECT_EQ(user.clubMoney, 100u);
  EXPECT_EQ(user.clubGold, 100u);
}

TEST_F(GameUserTest, PendingMoneyIsShownOnceItIsCollected) {
  user.holdMoney(150);
  user.holdMoney(50);
  // Both held sums add up to 200, so 1000 is shown as 800. Collecting 150 of them raises that to
  // 950 and leaves 50 pending.
  user.setMoney(1000);
  EXPECT_EQ(user.clubMoney, 800u);
  user.collectMoney(150);
  EXPECT_EQ(user.clubMoney, 950u);
  user.setMoney(1000);  // the server's total has held it all the time
  EXPECT_EQ(user.clubMoney, 950u);
  // 50 are pending, so 50 are added and not 80: 950 becomes 1000, and the pending sum ends at 0
  // rather than below.
  user.collectMoney(80);  // more than is left
  EXPECT_EQ(user.clubMoney, 1000u);
  EXPECT_EQ(user.clubTempMoney, 0u);
  user.holdMoney(200);
  // With false the pending 200 are not taken off. The next call takes them off again, and 100 -
  // 200 is shown as 0.
  user.setMoney(1000, false);
  EXPECT_EQ(user.clubMoney, 1000u);
  user.setMoney(100);
  EXPECT_EQ(user.clubMoney, 0u);
}

TEST_F(GameUserTest, MoneyIsToldOnlyAtHome) {
  Events events{EventDef::UI_UPDATE_MONEY, EventDef::TASK_UPDATE_FINISH_EVENT};
  user.setMoney(5);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_MONEY, EventDef::TASK_UPDATE_FINISH_EVENT));
  Visiting visiting;
  InterfaceMgr::g_buddy = &visiting;
  // Away from home a change of money reaches the tasks but not the display, whereas gold still
  // updates the display. Each call of heard() gives what has come since the one before.
  user.setMoney(6);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::TASK_UPDATE_FINISH_EVENT));
  user.setGold(7);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_MONEY));
  // The slot holds a plain pointer to a local object, so it has to be emptied before that object
  // goes.
  InterfaceMgr::g_buddy = nullptr;
}

TEST_F(GameUserTest, OnlyTheServerRaisesTheLevel) {
  // In these tables level n is full at (n + 1) * 100, so level 1 takes 200. The last level, 80,
  // keeps the 8000 of level 79.
  ResManager::onCSResource(levels(80));
  user.setExp(0, 1);
  user.setExp(199);
  EXPECT_EQ(requests(), 0);
  // Reaching 200 sends one request, and the level stays 1 until the server names a new one. At 199
  // nothing was sent.
  user.setExp(200);
  EXPECT_EQ(requests(), 1);
  EXPECT_EQ(user.clubLevel, 1);
  user.setExp(8000, 80);
  EXPECT_EQ(user.clubExpMax, 8000);
  user.setExp(9000);  // there is no next one
  EXPECT_EQ(requests(), 1);
  Events events{EventDef::UI_UPDATE_EXP};
  // Level 81 is beyond the tables. From there setExp changes nothing, so the 9000 stay and no
  // event is fired.
  user.clubLevel = 81;
  user.setExp(1, 5);
  EXPECT_EQ(user.clubExp, 9000);
  EXPECT_THAT(events.heard(), IsEmpty());
}

TEST_F(GameUserTest, ALevelRisesWithItsRewards) {
  auto tables = levels(5);
  // Rising from level 2 to 4 pays the rewards of both rows, wherever in the row they stand: 10 +
  // 70 + 500 = 580.
  tables->upgrade[2].rewards[0] = {.type = 1, .value = 70};
  tables->upgrade[3].rewards[1] = {.type = 1, .value = 500};
  tables->upgrade[3].rewards[2] = {.type = 2, .value = 9};
  ResManager::onCSResource(tables);
  struct Boxes : IShowList {
    explicit Boxes(const GameUser& user) : user(user) {}
    const GameUser& user;
    std::vector<int> levels;
    // Notes the player's level at the moment of the call, then the level announced. The expected 2
    // and 4 show that the box is asked for before `clubLevel` changes, so it can still tell where
    // the rise began.
    void levelUp(int level) override { levels.insert(levels.end(), {user.clubLevel, level}); }
  } showlist(user);
  user.setExp(200, 2);
  InterfaceMgr::g_showlist = &showlist;
  user.actorHP = 497;
  user.setMoney(10);
  Events events{EventDef::UI_UPDATE_HP, EventDef::UPDATE_CLUB_LEVEL, EventDef::UI_UPDATE_LEVELINFO,
                EventDef::UI_UPDATE_EXP};
  user.setExp(410, 4);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_HP, EventDef::UPDATE_CLUB_LEVEL,
                                          EventDef::UI_UPDATE_LEVELINFO, EventDef::UI_UPDATE_EXP));
  EXPECT_THAT(showlist.levels, ElementsAre(2, 4)) << "the box tells of all levels between";
  EXPECT_EQ(user.clubExpMax, 500);
  EXPECT_EQ(user.actorHP, 500);
  EXPECT_EQ(user.clubMoney, 580u);

  // The same level again and then a lower one: the level follows the server down to 3, but nothing
  // is paid a second time, and each call fires the experience event alone.
  user.setExp(410, 4);
  user.setExp(300, 3);
  EXPECT_EQ(user.clubLevel, 3);
  EXPECT_EQ(user.clubMoney, 580u);
  EXPECT_THAT(events.heard(), ElementsAre(EventDef::UI_UPDATE_EXP, EventDef::UI_UPDATE_EXP));
  InterfaceMgr::g_showlist = nullptr;
}

TEST_F(GameUserTest, StaminaIsAskedForWhenAPointHasGrown) {
  ResManager::onCSResource(levels(5));
  user.clubLevel = 5;  // up to 50
  // Below the limit of 50 each tick counts down and is told. Reaching 0 asks nothing yet; the tick
  // that finds 0 asks the server and starts again at 300. At 50 or more nothing is asked or told,
  // though a countdown of 7 still runs on to 6.
  const struct {
    int stamina, countdown;
    int after, asked;
    bool told;
  } cases[] = {{49, 2, 1, 0, true},  {49, 1, 0, 0, true},  {49, 0, 300, 1, true},
               {50, 0, 0, 0, false}, {50, 7, 6, 0, false}, {60, 0, 0, 0, false}};
  Events events{EventDef::UI_UPDATE_HP};
  for (const auto& c : cases) {
    user.actorHP = c.stamina;
    user.leftHPRecoverTime = c.countdown;
    // Requests of earlier rows are still under way, so the difference is what counts.
    const int before = requests();
    second();
    EXPECT_EQ(user.leftHPRecoverTime, c.after) << c.stamina << ", " << c.countdown;
    EXPECT_EQ(requests() - before, c.asked) << c.stamina << ", " << c.countdown;
    EXPECT_EQ(events.heard().size(), c.told ? 1u : 0u) << c.stamina << ", " << c.countdown;
  }
  user.setHP(50);
  user.setHP(48);  // no longer full: the first point takes its whole time
  EXPECT_EQ(user.leftHPRecoverTime, 300);
  second();
  // Falling from 48 to 47 leaves the running countdown alone at 299. It starts anew only when
  // stamina drops from full, as with 50 to 48 above.
  user.setHP(47);
  EXPECT_EQ(user.leftHPRecoverTime, 299);
  // setHP keeps stamina within 0 to 500, whatever the level's own limit of 50 says.
  user.setHP(600);
  EXPECT_EQ(user.actorHP, 500);
  user.setHP(-1);
  EXPECT_EQ(user.actorHP, 0);
}

TEST_F(GameUserTest, TheServersStaminaSetsTheCountdown) {
  ResManager::onCSResource(levels(5));
  std::uint32_t since = 0;
  // Captures `since` by reference, so each round of the loop below decides what the next reply
  // carries.
  reply = [&](const cspkg::CSPkg& asked) {
    cspkg::CSPkg made = command(static_cast<int>(asked.head.cmd));
    auto& stamina = made.body.synchronizeSP.emplace();
    stamina.type = cspkg::CS_SYNCHRONIZE_SP_RSP;
    stamina.value.synchronizeSPRsp.emplace() = {.curSP = 33, .leftSeconds = since};
    return made;
  };
  // The countdown is 300 less the seconds in the reply, and never below 0: 120 leaves 180. The
  // last value doesn't fit a signed 32-bit number; read as one it would be negative and make the
  // countdown huge.
  const std::pair<std::uint32_t, int> cases[] = {{0, 300}, {120, 180}, {300, 0}, {4'000'000'000, 0}};
  for (const auto& [seconds, left] : cases) {
    since = seconds;
    client.sendGetHPInfo();
    ASSERT_TRUE(settle());
    EXPECT_EQ(user.actorHP, 33);
    EXPECT_EQ(user.leftHPRecoverTime, left) << seconds;
  }
}

TEST_F(GameUserTest, HolyWaterRunsOut) {
  Events events{EventDef::UI_UPDATE_HOLY};
  // The first tick brings 1 to 0 and is told. The second finds 0, goes no lower and tells nothing.
  user.nHolyLeftTime = 1;
  second();
  second();
  EXPECT_EQ(user.nHolyLeftTime, 0);
  EXPECT_EQ(events.heard().size(), 1u);
}

TEST_F(GameUserTest, CountsCandyByTheDay) {
  TimeUtil::adjustServerTime(1'350'000'000);
  user.addCandy(3);
  user.addCandy(2);
  EXPECT_EQ(user.candyData.candyCount, 5u);
  // The clock runs in milliseconds, so this is one day. The count starts over at 4 instead of
  // growing to 9, and `candyTime` is the server's time in seconds: 1'350'000'000 + 86'400.
  clock.advance(24 * 3'600'000);
  user.addCandy(4);
  EXPECT_EQ(user.candyData.candyCount, 4u);
  EXPECT_EQ(user.candyData.candyTime, 1'350'086'400u);
}

TEST_F(GameUserTest, APaidMembershipOpensFurnitureEarlier) {
  auto tables = std::make_shared<cspkg::CSResourceRsp>();
  tables->vipRights = {{.level = 1, .goldfurniture = 3}, {.level = 2, .goldfurniture = 5}};
  tables->vipRightsCount = 2;
  ResManager::onCSResource(tables);
  // An end of 0 means no membership, whatever the level. Levels 0 and 3 have no row in the tables
  // and open nothing earlier either.
  const struct {
    std::uint64_t until;
    std::uint32_t level;
    int levels;
  } cases[] = {{0, 2, 0}, {9, 0, 0}, {9, 1, 3}, {9, 2, 5}, {9, 3, 0}};
  for (const auto& c : cases) {
    user.vipRights.finishedTime = wire::UInt64(c.until);
    user.vipRights.level = c.level;
    EXPECT_EQ(user.getVipBuildLvRef(), c.levels) << c.until << ", " << c.level;
  }
}

/// The club's side of the reply, in the order in which it was called.
struct RecordingScene : IClubScene {
  std::string calls;
  void createMap(int background, int width, int height) override {
    calls += "map " + std::to_string(background) + " " + std::to_string(width) + "x" + std::to_string(height);
  }
  void onDecoration(const cspkg::CSClubDecorationList&) override { calls += ", furniture"; }
  void setMapScale() override { calls += ", scale"; }
};

class ClubReply : public GameUserTest {
 protected:
  ClubReply() {
    // The reply names expansion 3, and this row turns it into a room of 12 by 14 tiles, the size
    // that createMap is expected to get.
    auto tables = levels(80);
    tables->expansion = {{.ExpansionID = 3, .XPos = 12, .YPos = 14}};
    tables->expansionCount = 1;
    ResManager::onCSResource(tables);
    InterfaceMgr::g_scene = &scene;
    set(cspkg::CS_ID_EXPANSION_ID).expansionId = 3;
  }
  // The scene is a member of the fixture, so the registry must let go of it before it is
  // destroyed.
  ~ClubReply() override { InterfaceMgr::g_scene = nullptr; }
  // The reference points into the vector and may dangle after the next push_back, so each call is
  // used within its own statement.
  cspkg::CSClubStatusValue& set(std::uint32_t type) {
    club.status.Status.push_back({.type = type});
    return club.status.Status.back().value;
  }
  cspkg::CSClubRsp club;
  RecordingScene scene;
};

TEST_F(ClubReply, SetsUpThePlayerAndTheClub) {
  set(cspkg::CS_ID_PLAYER_MONEY).money = 1;
  set(cspkg::CS_ID_CLUB_LEVEL).clubLevel = 7;
  set(cspkg::CS_ID_CLUB_NAME).clubName.emplace() = "月光";
  set(cspkg::CS_ID_PLAYER_MONEY).money = 1000;  // the last one counts
  club.ServerTime = wire::UInt64(std::uint64_t{1'350'000'000});
  club.sceneId = 4;
  // One second more than the 300 that a point takes, so the countdown ends at 0 and not at -1.
  club.leftUpdateSPTime = 301;
  club.clubPackage.items = {{.id = 12005, .number = 2}};
  user.holdMoney(100);
  // The reply's package replaces the bag instead of adding to it: item 1 is gone afterwards and
  // 12005 is the one entry.
  user.bagItems = {{.id = 1, .number = 1}};
  user.onGetRes(club);
  EXPECT_EQ(user.clubName, "月光");
  EXPECT_EQ(user.clubMoney, 900u);
  EXPECT_EQ(user.clubGold, 0u);
  EXPECT_EQ(user.clubExpMax, 800);
  EXPECT_EQ(user.leftHPRecoverTime, 0);
  EXPECT_EQ(TimeUtil::getServerTime(), 1'350'000'000'000);
  EXPECT_EQ(user.bagItems.size(), 1u);
  EXPECT_TRUE(user.getBagItem(12005));
  // The room has to exist before furniture is put in, so the order matters. The exchange empties
  // the record for the second reply.
  EXPECT_EQ(std::exchange(scene.calls, ""), "map 4 12x14, furniture, scale");

  // A background of its own goes before the scene's number, which is still 4.
  club.backgrdId = 51;
  // With just the expansion left in the list, the name becomes empty rather than staying from the
  // reply before.
  std::erase_if(club.status.Status, [](const auto& s) { return s.type != cspkg::CS_ID_EXPANSION_ID; });
  user.onGetRes(club);
  EXPECT_EQ(user.clubName, "");
  EXPECT_EQ(scene.calls, "map 51 12x14, furniture, scale");
}

TEST_F(ClubReply, KnowsWhatTheNextLevelTakes) {
  // Level 80 has no next one and keeps the 8000 that led to it. Level 81 isn't in the tables and
  // gives 0.
  const std::pair<std::uint32_t, int> cases[] = {{1, 200}, {79, 8000}, {80, 8000}, {81, 0}};
  for (const auto& [level, experience] : cases) {
    set(cspkg::CS_ID_CLUB_LEVEL).clubLevel = level;
    user.onGetRes(club);
    EXPECT_EQ(user.clubExpMax, experience) << level;
  }
}

TEST_F(GameUserTest, ItemsChangeSomeNumbersOfTheClub) {
  ResManager::onCSResource(levels(5));
  user.holdMoney(30);
  user.clubLevel = 3;
  cspkg::CSClubStatusValue value;
  value.sp = 600;
  value.money = 100;
  value.ZB = 40;
  value.clubLevel = 9;
  Events events{EventDef::UI_UPDATE_HP};
  // Money goes through the pending sum, 100 - 30 = 70, while stamina is taken as it comes, even
  // above the 500 that setHP allows. A level in such a value is ignored, and so is the unknown
  // type 99.
  for (const int type : {cspkg::CS_ID_PLAYER_SP, cspkg::CS_ID_PLAYER_MONEY, cspkg::CS_ID_PLAYER_ZB,
                         cspkg::CS_ID_CLUB_LEVEL, 99}) {
    user.setStatusValue(type, value);
  }
  EXPECT_EQ(user.actorHP, 600);
  EXPECT_EQ(events.heard().size(), 1u);
  EXPECT_EQ(user.clubMoney, 70u);
  EXPECT_EQ(user.clubGold, 40u);
  EXPECT_EQ(user.clubLevel, 3);
}

}  // namespace
}  // namespace velora
