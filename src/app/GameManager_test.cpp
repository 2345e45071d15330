// The talk with the game server: how requests end, the tables at sign-in, developers' commands.

#include "app/GameManager.h"

#include "app/AppTest.h"
#include "app/codes.schema.h"
#include "app/gm.schema.h"
#include "app/stamina.schema.h"
#include "features/hall/codes.schema.h"
#include "runtime/text/Markup.h"
#include "tables/codes.schema.h"
#include "ui/trelis/App.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using End = ServerReply::End;

// GameManager logs through trelis::App, so that has to be set up, and sendGetTableInfo() does
// nothing without an account number and a session key.
class GameManagerTest : public AppTest {
 protected:
  GameManagerTest() {
    trelis::App::init();
    user.userid = 10001;
    user.skey = "key";
  }
  // Counts the requests with this command that have reached the test's server, so one still on its
  // way is not included.
  int asks(int cmd) const { return static_cast<int>(std::count(asked.begin(), asked.end(), cmd)); }
};

// Takes one request through the ends a caller can meet, apart from Cheater, and checks that each
// comes exactly once and after askServer() has returned.
TEST_F(GameManagerTest, EveryRequestHasOneEnd) {
  std::vector<End> ends;
  const auto ask = [&](cspkg::CSPkg package) {
    askServer(scope, std::move(package), [&](const ServerReply& reply) { ends.push_back(reply.end); });
    EXPECT_THAT(ends, testing::IsEmpty()) << "never from inside the call";
    EXPECT_TRUE(settle([&] { return !ends.empty(); }));
    EXPECT_EQ(ends.size(), 1u);
    return std::exchange(ends, {}).at(0);
  };
  const auto stamina = [] {
    auto package = command(cspkg::CS_CMD_SYNCHRONIZE_SP);
    auto& body = package.body.synchronizeSP.emplace();
    body.type = cspkg::CS_SYNCHRONIZE_SP_REQ;
    body.value.synchronizeSPReq.emplace();
    return package;
  };
  int answer = cspkg::CS_CMD_SYNCHRONIZE_SP;
  // Sends the request itself back under another command. That is enough for Answered, which asks
  // for the right command and a complete package but not for a response inside it.
  reply = [&](const cspkg::CSPkg& asked) {
    cspkg::CSPkg made = asked;
    made.head.cmd = answer;
    if (answer == cspkg::CS_CMD_ERROR_RESULT) made.body.errorResult.emplace();
    return made;
  };
  EXPECT_EQ(ask(stamina()), End::Answered);
  answer = cspkg::CS_CMD_ERROR_RESULT;
  EXPECT_EQ(ask(stamina()), End::Failed);
  // 0 is neither the command that was sent nor one of the two special ones, so the reply counts as
  // Unreadable.
  answer = 0;
  EXPECT_EQ(ask(stamina()), End::Unreadable);
  // This package cannot be encoded and never reaches NetClient; askServer() reports it from a
  // timer.
  EXPECT_EQ(ask(command(cspkg::CS_CMD_SYNCHRONIZE_SP)), End::NotSent) << "without its body";
  EXPECT_EQ(boxes.shown.size(), 0u);

  server.answers["/data"] = "HTTP/1.1 500 Broken\r\nContent-Length: 0\r\n\r\n";
  EXPECT_EQ(ask(stamina()), End::Failed);
  server.answers["/data"] = "";
  EXPECT_EQ(ask(stamina()), End::Lost);
  // Nothing can be connected to here, so the server cannot have seen the request. That is what
  // sets NotSent apart from Lost, where nobody knows.
  NetClient::instance().setServerIP("http://127.0.0.1:1/");
  EXPECT_EQ(ask(stamina()), End::NotSent);
}

TEST_F(GameManagerTest, AsksForTheTablesThreeTimesThenThePlayer) {
  client.sendGetTableInfo();
  // The first request has to arrive before the clock moves, or the counts below would not belong
  // to their waits.
  settle([&] { return asks(cspkg::CS_CMD_RESOURCE) == 1; });
  for (int late = 1; late <= 2; ++late) {
    clock.advance(GameManager::kTableWait);
    EXPECT_TRUE(settle([&] { return asks(cspkg::CS_CMD_RESOURCE) == 1 + late; }));
    EXPECT_EQ(boxes.shown.size(), 0u);
  }
  // The third wait sends nothing more: after requests at 0, 10 and 20 seconds, the question comes
  // at 30.
  clock.advance(GameManager::kTableWait);
  frames(1);
  ASSERT_EQ(boxes.shown.size(), 1u);
  EXPECT_THAT(boxes.shown[0].content, HasSubstr("重试"));
  // A hundred more seconds bring neither a request nor a second box, so the timer ended with the
  // attempt.
  clock.advance(10 * GameManager::kTableWait);
  frames(1);
  EXPECT_EQ(NetClient::instance().underWay(), 0) << "all three are lost, and no other was sent";
  EXPECT_EQ(boxes.shown.size(), 1u);

  // Trying again starts a whole new attempt, whose first request is the fourth in all.
  boxes.shown[0].yes();
  EXPECT_TRUE(settle([&] { return asks(cspkg::CS_CMD_RESOURCE) == 4; }));
  EXPECT_FALSE(runtime.quitting());
  boxes.shown[0].no();
  EXPECT_TRUE(runtime.quitting());
}

// An error and a resource reply without its tables are treated alike: the first request and three
// more, then the question, and the club is never asked for.
TEST_F(GameManagerTest, OnlyAWholeSetIsTakenForTables) {
  cspkg::CSPkg refusal = command(cspkg::CS_CMD_ERROR_RESULT);
  refusal.body.errorResult.emplace();
  cspkg::CSPkg cutShort = command(cspkg::CS_CMD_RESOURCE);  // no tables follow it
  cutShort.body.resouce.emplace().cmd = cspkg::CS_RESOURCE_RSP;
  for (const cspkg::CSPkg& answer : {refusal, cutShort}) {
    SCOPED_TRACE(answer.head.cmd);
    // Both rounds use the same client. The failed first one has left it idle, so the second starts
    // again with fresh counters, and the records here must start afresh as well.
    asked.clear();
    boxes.shown.clear();
    reply = [&](const cspkg::CSPkg&) { return answer; };
    client.sendGetTableInfo();
    EXPECT_TRUE(settle([&] { return !boxes.shown.empty(); }));
    EXPECT_EQ(asks(cspkg::CS_CMD_RESOURCE), 1 + GameManager::kRetries);
    EXPECT_EQ(asks(cspkg::CS_CMD_CLUB), 0);
  }
}

TEST_F(GameManagerTest, NothingNewIsNoAnswerWithoutTables) {
  // ResManager keeps its tables beyond a single test. With any still held, "nothing new" would be
  // a good answer and the club would be asked for.
  ResManager::clearLocalCache();
  cspkg::CSResourceRsp nothingNew{.loadTime = 78, .isUpdate = cspkg::CS_UPDATE_RES_NO};
  tables = &nothingNew;
  reply = [](const cspkg::CSPkg&) {
    cspkg::CSPkg answer = command(cspkg::CS_CMD_RESOURCE);
    answer.body.resouce.emplace().cmd = cspkg::CS_RESOURCE_RSP;
    return answer;
  };
  client.sendGetTableInfo();
  EXPECT_TRUE(settle([&] { return !boxes.shown.empty(); }));
  EXPECT_EQ(asks(cspkg::CS_CMD_RESOURCE), 1 + GameManager::kRetries);
  EXPECT_EQ(asks(cspkg::CS_CMD_CLUB), 0);
}

TEST_F(GameManagerTest, NothingIsAskedWithoutASessionKey) {
  user.skey = "";
  client.sendGetTableInfo();
  EXPECT_EQ(NetClient::instance().underWay(), 0);
}

// A server for developers' commands: it notes each line it receives, turns down the line "refused"
// and replies to others with whatever answer holds at that moment.
class Commands : public GameManagerTest {
 protected:
  Commands() {
    config.config.debugMode = true;
    ResManager::onCSResource(levels(80));
    reply = [this](const cspkg::CSPkg& asked) -> std::optional<cspkg::CSPkg> {
      // Reads the command without checking for it, so tests with this fixture may send nothing but
      // developers' commands.
      const std::string& line = asked.body.gm->value.gmReq->cmd;
      lines.push_back(line);
      if (line == "refused") {
        auto made = command(cspkg::CS_CMD_ERROR_RESULT);
        made.body.errorResult.emplace();
        return made;
      }
      auto made = command(cspkg::CS_CMD_GM);
      auto& gm = made.body.gm.emplace();
      gm.type = cspkg::CS_GM_RSP;
      gm.value.gmRsp.emplace() = answer;
      return made;
    };
  }
  cspkg::CSGMCmdRsp answer{.type = 13, .value = 3};
  std::vector<std::string> lines;
};

// Only the carriage return splits, so the line feed stays with b. "meanwhile" is dropped because
// the first list is still running, and "alone" brings no closing message, being a single line: the
// count of boxes stays at 1.
TEST_F(Commands, GoOutLineByLine) {
  client.GMCall("a\r\nb\rc");
  client.GMCall("meanwhile");
  ASSERT_TRUE(settle([&] { return !boxes.shown.empty(); }));
  EXPECT_THAT(lines, ElementsAre("a", "\nb", "c"));
  EXPECT_EQ(boxes.shown[0].content, "gm指令列表发送完毕");
  client.GMCall("alone");
  ASSERT_TRUE(settle());
  EXPECT_EQ(boxes.shown.size(), 1u);
}

// The second list fails before it is sent, so its line is missing from what the server noted. Its
// angle bracket has to be escaped in the message, and "next" shows that a failed list does not
// block the one after it.
TEST_F(Commands, AListEndsWithALineThatFails) {
  client.GMCall("refused\rnever");
  ASSERT_TRUE(settle([&] { return !boxes.shown.empty(); }));
  EXPECT_THAT(boxes.shown[0].content, HasSubstr("refused"));
  client.GMCall("<a line that is longer than the server takes>\rnever");
  ASSERT_TRUE(settle([&] { return boxes.shown.size() == 2; }));
  EXPECT_THAT(boxes.shown[1].content, HasSubstr("&lt;a line"));
  client.GMCall("next");
  ASSERT_TRUE(settle([&] { return lines.size() == 2; }));
  EXPECT_THAT(lines, ElementsAre("refused", "next"));
}

TEST_F(Commands, NeedTheDevelopersSetting) {
  config.config.debugMode = false;
  client.GMCall("money 5");
  EXPECT_EQ(NetClient::instance().underWay(), 0);
}

// Each case starts from 1 to 7 in the order of numbers(). Level 10 also lifts the stamina from 6
// to 55, while going down to level 2 leaves it at 6. Types 7 and 12 change nothing.
TEST_F(Commands, SetOneNumberOfThePlayer) {
  const auto numbers = [this] {
    return std::vector<int>{user.clubExp,
                            user.clubComfort,
                            user.clubLevel,
                            static_cast<int>(user.clubGold),
                            static_cast<int>(user.clubMoney),
                            user.actorHP,
                            user.evaluation};
  };
  const struct {
    std::uint32_t type, value;
    std::vector<int> after;
  } cases[] = {{0, 15, {15, 2, 3, 4, 5, 6, 7}}, {1, 15, {1, 15, 3, 4, 5, 6, 7}},
               {2, 2, {1, 2, 2, 4, 5, 6, 7}},   {3, 10, {1, 2, 10, 4, 5, 55, 7}},
               {4, 15, {1, 2, 3, 15, 5, 6, 7}}, {5, 15, {1, 2, 3, 4, 14, 6, 7}},
               {6, 15, {1, 2, 3, 4, 5, 15, 7}}, {7, 15, {1, 2, 3, 4, 5, 6, 7}},
               {12, 15, {1, 2, 3, 4, 5, 6, 7}}, {13, 15, {1, 2, 3, 4, 5, 6, 15}}};
  // One coin is held back, so an answer of 15 shows as 14 in the case of type 5.
  user.holdMoney(1);
  for (const auto& c : cases) {
    // Written straight into the fields and not through the setters, so neither the held coin nor a
    // change of level affects the starting numbers.
    user.clubExp = 1, user.clubComfort = 2, user.clubLevel = 3, user.clubGold = 4, user.clubMoney = 5;
    user.actorHP = 6, user.evaluation = 7;
    answer = {.type = c.type, .value = c.value};
    client.GMCall("set");
    ASSERT_TRUE(settle());
    EXPECT_EQ(numbers(), c.after) << c.type;
  }
}

}  // namespace
}  // namespace velora
