// What guests bring, and when the world refuses it.

#include "actors/codes.schema.h"
#include "actors/score.schema.h"
#include "features/guests/business.schema.h"
#include "features/guests/codes.schema.h"
#include "sandbox/Answers.h"
#include "sandbox/AskingTest.h"

namespace velora::sandbox {
namespace {

using cspkg::CSCommercialFurnitureUnion;
using cspkg::CSGuestScoreUnion;

class Guests : public AskingTest {
 protected:
  // A missing reply becomes result 999, so that it fails the comparison of results instead of
  // reading from an empty list.
  cspkg::CSScore collect(std::uint32_t size, std::uint32_t special = 0) {
    const auto stars =
        answer(&cspkg::CSPkgBody::guestScore, &CSGuestScoreUnion::CollectScoreReq,
               {.scenarioId = 1, .NpcId = special, .type = size}, &CSGuestScoreUnion::CollectScoreRsp);
    return stars && !stars->scoreList.score.empty() ? stars->scoreList.score.front()
                                                    : cspkg::CSScore{.result = 999};
  }
};

TEST_F(Guests, AStarIsPaidOnceAndRefusedWithoutLoss) {
  server.change([](World& world) {
    world.player(10001).level = 3;
    world.player(10001).exp = world.level(3).Experience;
  });
  // Makes a change for server.change that sets the player's comfort through the word of that name,
  // wherever among the answers it is defined. The amount is captured by value because the inner
  // function outlives the call.
  const auto comfort = [](std::uint32_t more) {
    return [more](World& world) {
      for (const auto& each : world.answers()) {
        for (const auto& word : each->words()) {
          if (word.word == "comfort") word.set(world.player(10001), more);
        }
      }
    };
  };
  server.change(comfort(1000));
  // Each row gives the state before, the request, and what it should bring. Fields left out of the
  // refusals are zero, so those rows also demand that nothing is paid. Several rows sit right at a
  // limit: 9 stamina for a star that costs 10, a rating of 249 against 250, and 791 against 790.
  const struct {
    std::uint32_t stamina, rating, size, special, result, exp, money, items;
  } cases[] = {
      {5, 0, cspkg::CS_SCORE_SMALL, 0, cspkg::CS_COLLECT_SCORE_OK, 1, 100, 0},
      {5, 0, cspkg::CS_SCORE_SMALL, 2, cspkg::CS_COLLECT_SCORE_OK, 10, 1000, 0},
      {10, 250, cspkg::CS_SCORE_LARGE, 0, cspkg::CS_COLLECT_SCORE_OK, 10, 1000, 1},
      {10, 790, cspkg::CS_SCORE_LARGE, 1, cspkg::CS_COLLECT_SCORE_OK, 50, 5000, 1},
      {0, 0, cspkg::CS_SCORE_SMALL, 0, cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP},
      {9, 250, cspkg::CS_SCORE_LARGE, 0, cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SP},
      {50, 249, cspkg::CS_SCORE_LARGE, 0, cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_SCORE},
      {50, 791, cspkg::CS_SCORE_LARGE, 0, cspkg::CS_COLLECT_SCORE_MAX_SCORE_REACHED},
      {50, 800, cspkg::CS_SCORE_SMALL, 0, cspkg::CS_COLLECT_SCORE_MAX_SCORE_REACHED},
      {50, 0, cspkg::CS_SCORE_SMALL, 5, cspkg::CS_COLLECT_SCORE_SCENE_NOT_EXIST},
      {50, 0, cspkg::CS_SCORE_SMALL, 99, cspkg::CS_COLLECT_SCORE_INVALID_SPECIAL_GUEST},
  };
  for (const auto& c : cases) {
    // Stamina and rating are set anew for each case, but money and experience carry over, so the
    // checks below compare differences.
    change([&](Player& player) {
      player.stamina = c.stamina;
      player.score = c.rating;
    });
    const Player before = player();
    const auto score = collect(c.size, c.special);
    const Player after = player();
    SCOPED_TRACE(testing::Message() << c.result << " at rating " << c.rating << ", guest " << c.special);
    EXPECT_EQ(score.result, c.result);
    EXPECT_EQ(score.materialList.material.size(), c.items);
    // The cost in stamina and the gain in rating are the same number: none on a refusal, 10 for a
    // big star, 1 for a small one. This counts on the codes for success and for a small star being
    // zero.
    const std::uint32_t size = c.result ? 0 : c.size ? 10 : 1;
    EXPECT_EQ(before.stamina - after.stamina, size);
    EXPECT_EQ(after.score - before.score, size);
    EXPECT_EQ(after.money - before.money, c.money);
    EXPECT_EQ(after.exp - before.exp, c.exp);
    // Holds for refusals too: the reply shows the player's state as it stands afterwards.
    EXPECT_EQ(std::tuple(score.curSP, score.score, score.curClubExp),
              std::tuple(after.stamina, after.score, after.exp));
  }
  // Guest 1 came in the table above; without comfort and furniture the same guest is refused.
  server.change(comfort(0));
  change([](Player& player) { player.decoration.items.clear(); });
  EXPECT_EQ(collect(cspkg::CS_SCORE_SMALL, 1).result, cspkg::CS_COLLECT_SCORE_NOT_ENOUGH_COMFORT);
}

TEST_F(Guests, EveryTenthSmallStarBringsAMaterialThatThePlayerCanUse) {
  change([](Player& player) { player.stamina = 200; });
  std::map<std::uint32_t, int> items;
  // A hundred small stars make ten gifts, and stay well below the highest rating.
  for (int i = 0; i < 100; ++i) {
    for (const auto& item : collect(cspkg::CS_SCORE_SMALL).materialList.material) ++items[item.id];
  }
  // Ten gifts in turn pass through the six materials of this level more than once, so at least
  // five kinds must show up.
  EXPECT_GT(items.size(), 4u) << "not always the same";
  int all = 0;
  for (const auto& [id, count] : items) {
    EXPECT_TRUE(id >= 10601 && id <= 10606) << id;  // the others are for higher levels
    all += count;
  }
  EXPECT_EQ(all, 10);
}

TEST_F(Guests, APieceRunsIsEmptiedBreaksAndIsRepaired) {
  constexpr std::uint32_t kSlotMachine = 31001;  // 30 minutes, 12 a guest, 500 in ten thousand
  change([](Player& player) {
    // Put up without a uid, as a new piece would be; the world has to number it.
    player.decoration.items.push_back({.id = kSlotMachine, .xpos = 8, .ypos = 8});
    player.stamina = 30;
  });
  clock.advance(1000);
  // Signs in and returns the one piece. The uid must be the same in both lists of the reply, since
  // the client names a piece by it when gathering.
  const auto pieces = [this] {
    const auto club =
        answer(&cspkg::CSPkgBody::club, &cspkg::CSClubUnion::clubReq, {}, &cspkg::CSClubUnion::clubRes);
    EXPECT_EQ(club->commercialFurniture.items.size(), 1u);
    EXPECT_EQ(club->clubDecoration.items.back().uid, club->commercialFurniture.items.front().uid);
    return club->commercialFurniture.items.front();
  };
  const std::uint32_t uid = pieces().uid;
  ASSERT_NE(uid, 0u);
  const auto gather = [&](std::uint32_t which) {
    return *answer(&cspkg::CSPkgBody::comFurniturePkg, &CSCommercialFurnitureUnion::gatherMoneyReq,
                   {.uid = which}, &CSCommercialFurnitureUnion::gatherMoneyRsp);
  };
  const auto repair = [&] {
    return *answer(&cspkg::CSPkgBody::comFurniturePkg, &CSCommercialFurnitureUnion::repairReq, {.uid = uid},
                   &CSCommercialFurnitureUnion::repairRsp);
  };
  EXPECT_EQ(gather(uid).result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_TIME_DOESNOT_ARRIVE);
  EXPECT_EQ(gather(uid + 1).result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_EXIST);
  EXPECT_EQ(repair().result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_STATUS_OK);
  // Half of the period, so half of the 360 that a full run brings.
  clock.advance(15 * 60'000);
  EXPECT_EQ(pieces().addMoney, 20u * 15 * 12 * 500 / 10'000);
  for (int i = 0; i < 10; ++i) {
    // The first round comes 45 minutes after the start and still pays 360, as a full piece stops
    // earning.
    clock.advance(30 * 60'000);
    EXPECT_EQ(pieces().leftRunTime, 0u);
    const Player before = player();
    const auto gathered = gather(uid);
    ASSERT_EQ(gathered.result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK) << i;
    EXPECT_EQ(gathered.addMoney, 360u);
    EXPECT_EQ(gathered.curMoney, before.money + 360);
    EXPECT_EQ(gathered.curSP, before.stamina - 1);
  }
  // The tenth emptying succeeded and was paid, and broke the piece afterwards.
  EXPECT_EQ(pieces().status, cspkg::CS_COMMERCIAL_FURNITURE_STATUS_MAINTAINANCE);
  // Twice the period goes by, yet a broken piece earns nothing and can't be emptied.
  clock.advance(60 * 60'000);
  EXPECT_EQ(pieces().addMoney, 0u);
  EXPECT_EQ(gather(uid).result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_IS_REPAIRING);
  change([](Player& player) { player.stamina = 0; });
  EXPECT_EQ(repair().result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_NOT_ENOUGH_SP);
  // Exactly the price of a repair, so none is left afterwards.
  change([](Player& player) { player.stamina = 1; });
  const auto repaired = repair();
  EXPECT_EQ(repaired.result, cspkg::CS_COMMERCIAL_FURNITURE_ERROR_OK);
  // A full 30 minutes again: the hour spent broken doesn't count towards the new run.
  EXPECT_EQ(repaired.leftRunTime, 1800u);
  EXPECT_EQ(repaired.curSP, 0u);
}

}  // namespace
}  // namespace velora::sandbox
