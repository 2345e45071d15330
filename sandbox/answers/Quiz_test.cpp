// The quiz of party rooms.

#include "features/quiz/quiz.schema.h"
#include "sandbox/PartiesTest.h"

namespace velora::sandbox {
namespace {

using rtppkg::CSActTmpCmd;
using rtppkg::CSTcpPkgBody;

TEST_F(PartiesTest, TheLadyAsksTwentyTimesADayAndPaysForEachRightAnswerOnce) {
  const auto today = [this] {
    std::int64_t day = 0;
    server.change([&](World& world) { day = World::day(world.now()); });
    return day;
  };
  // Steps of ten minutes until the date changes. The 24 rounds of six minutes take 144 minutes and
  // then fit into the new day, so the counts are not reset midway.
  for (const std::int64_t before = today(); today() == before;) clock.advance(600'000);  // all on one day
  const auto one = guest(kMidway);
  ASSERT_TRUE(enter(*one));
  int asked = 0, right = 0;
  std::vector<std::uint32_t> prizes;
  const auto storage = [this] {
    std::size_t pieces = 0;
    server.change([&](World& world) { pieces = world.player(kMidway).storage.items.size(); });
    return pieces;
  };
  const std::size_t before = storage();
  // Four rounds more than the daily limit, so that the limit shows.
  for (int i = 0; i < 24; ++i) {
    pass(360, {one.get()});
    const auto* told = one->hears(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::getOneQuestionRsp);
    if (!told) continue;
    ++asked;
    const auto question = *told;
    ASSERT_EQ(question.option.size(), 4u) << question.question;
    for (std::uint32_t option = 1; option <= 2; ++option) {  // the second answer comes too late
      // The guesses go round 1, 2, 3, 4, so that some of them hit.
      one->say(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerReq,
               {.questionID = question.questionID, .index = option == 1 ? 1u + i % 4 : option});
    }
    const auto* result = one->hears(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerRsp);
    ASSERT_TRUE(result);
    right += result->result == 0;
    EXPECT_EQ(result->money > 0, result->result == 0);
    if (result->furnitureID) prizes.push_back(result->furnitureID);
    // The late answer must bring no second result, and so no second payment.
    EXPECT_FALSE(one->hears(&CSTcpPkgBody::tmpAct, &CSActTmpCmd::postAnswerRsp));
  }
  EXPECT_EQ(asked, 20);
  EXPECT_GT(right, 0);
  // Each comparison adds 0 or 1: 12 right answers give one prize, 16 give two.
  EXPECT_EQ(prizes.size(), (right >= 10) + (right >= 15));
  EXPECT_EQ(storage(), before + prizes.size());
}

}  // namespace
}  // namespace velora::sandbox
