// How deeds end, and what the player hears of it.

#include "shell/Act.h"

#include "app/AppTest.h"
#include "app/club.schema.h"
#include "features/staff/codes.schema.h"
#include "features/staff/hire.schema.h"
#include "ui/trelis/App.h"

namespace velora {
namespace {

using cspkg::CSHireCmd;

// Plays the server: reply answers each request as `answer` says at that moment, so a test sets it
// before it acts. What the deed's callbacks do is gathered in heard, in their order.
class Acts : public AppTest {
 protected:
  // The order counts: from Lost on, the request to dismiss gets no usable answer.
  enum Answer { Done, Poor, Refused, Lost, LostButDone, AllLost };

  Acts() {
    trelis::App::init();
    ResManager::onCSResource(levels(9));
    reply = [this](const cspkg::CSPkg& asked) -> std::optional<cspkg::CSPkg> {
      if (asked.head.cmd == cspkg::CS_CMD_CLUB) {
        if (answer == AllLost) return cspkg::CSPkg();
        auto made = command(cspkg::CS_CMD_CLUB);
        wire::choose(made.body.club.emplace(), &cspkg::CSClubUnion::clubRes)
            .emplace()
            .vipGift.fetched.resize(32);
        return wire::makeReady(made);
      }
      if (answer >= Lost) return cspkg::CSPkg();  // rubbish
      if (answer == Refused) return refusal();
      auto made = command(cspkg::CS_CMD_HIRE);
      auto& hire = made.body.hire.emplace();
      if (answer == Done) wire::choose(hire, &CSHireCmd::fireNPCRsp).emplace();
      if (answer == Poor) {
        wire::choose(hire, &CSHireCmd::fireNPCErrorRsp).emplace().errorCode =
            cspkg::CS_HIRE_ERROR_NO_ENOUGH_MONEY_TO_FIRE;
      }
      return made;
    };
  }

  // The same deed each time, with every way out filled in. Only the lack of money names something
  // in `lacks`, which makes endDeed() read everything anew after a refusal.
  bool dismiss() {
    return act(scope, &cspkg::CSPkgBody::hire, &CSHireCmd::fireNPCReq, {}, &CSHireCmd::fireNPCRsp,
               {.busy = &busy,
                .take = [this](const cspkg::CSHireFireRsp&) { heard += "taken "; },
                .isDone = [this] { return answer == LostButDone; },
                .refused = [](wire::Said said) -> Obstacle {
                  if (said.code != cspkg::CS_HIRE_ERROR_NO_ENOUGH_MONEY_TO_FIRE) return {.text = "no"};
                  return {.text = "too little", .lacks = Obstacle::Money};
                },
                .over = [this](bool done) { heard += done ? "done" : "not done"; }});
  }
  // Each request for the club is one reading of all that the player owns.
  int readings() const { return static_cast<int>(std::ranges::count(asked, cspkg::CS_CMD_CLUB)); }

  Answer answer = Done;
  Busy busy;
  std::string heard;
};

TEST_F(Acts, EndInOneOfFewWays) {
  const struct {
    Answer answer;
    const char *heard, *told;
    int readings;
  } cases[] = {{Done, "taken done", "", 0},
               {Refused, "not done", "no", 0},
               {Poor, "not done", "too little", 1},
               {Lost, "not done", "", 1},
               {LostButDone, "done", "", 1}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.answer);
    answer = c.answer;
    heard.clear();
    boxes.shown.clear();
    asked.clear();
    ASSERT_TRUE(dismiss());
    EXPECT_TRUE(busy);
    // Turned away by mayAct() before anything is sent; over() is not called for it, so heard stays
    // as the first deed leaves it.
    EXPECT_FALSE(dismiss()) << "one at a time";
    // The same finish() that clears busy calls over() right after, so heard is complete once this
    // is through.
    ASSERT_TRUE(settle([&] { return !busy; }));
    EXPECT_EQ(heard, c.heard);
    EXPECT_EQ(boxes.shown.empty() ? "" : boxes.shown[0].content, c.told);
    EXPECT_EQ(readings(), c.readings);
  }
}

// With the reading lost as well, endDeed() notes a doubt. The next deed then only sends for the
// club and returns false; that reply clears the doubt, and the third deed goes out.
TEST_F(Acts, NothingIsDoneTwiceWhileNobodyKnowsWhetherItWasDone) {
  answer = AllLost;
  ASSERT_TRUE(dismiss());
  ASSERT_TRUE(settle([&] { return !busy; }));
  answer = Done;
  asked.clear();
  EXPECT_FALSE(dismiss()) << "all is read first";
  // The reading keeps busy set, too; without this wait the last dismiss() would be refused for
  // that reason.
  ASSERT_TRUE(settle([&] { return !busy; }));
  EXPECT_EQ(asked, std::vector<int>{cspkg::CS_CMD_CLUB});
  EXPECT_TRUE(dismiss());
}

}  // namespace
}  // namespace velora
