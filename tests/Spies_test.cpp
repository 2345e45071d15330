// Vampires who spy: sent into a friend's club, called back and caught, and those of others at home. The
// tutorial that leads a new player through it, too.

#include "actors/Actor.h"
#include "app/GDef.h"
#include "features/tasks/IVampireTask.h"
#include "features/vampires/SpyVampireMgr.h"
#include "features/vampires/UIFriendSpyBtn.h"
#include "features/vampires/VampireGuests.h"
#include "sandbox/Answers.h"
#include "shell/Drops.h"
#include "tests/Balances.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

// Two friends whose clubs are visited, so that a test can tell what belongs to one club from what
// holds for both.
constexpr std::uint32_t kFriend = 640320008, kOther = 640320011;

class Spies : public testing::Test {
 protected:
  using Manner = sandbox::GameServer::Manner;
  static SpyVampireMgr& spies() { return rt::the<SpyVampireMgr>(); }
  sandbox::GameServer& server() { return game.servers->game; }

  // News that waits at the start is tapped away until no OK button is left, so that a test sees
  // only the messages it causes itself. The poll then fetches what the server has.
  void enter(const std::string& account) {
    ASSERT_TRUE(game.enterClub(account));
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
    poll();
  }
  // Sends the timer request at once instead of waiting for the next regular one, and lets its
  // answer arrive.
  void poll() {
    InterfaceMgr::g_client->sendTimerReq();
    game.settle();
  }
  // The first person on the map with a spyID, or null. The list can also hold persons that are no
  // Actor, so the cast is tested before the ID is read.
  static Ref<Actor> spy() {
    for (const auto& person : InterfaceMgr::g_map->getActorList()) {
      if (const auto actor = person.as<Actor>(); actor && actor->spyID != 0) return actor;
    }
    return nullptr;
  }
  /// The tool with its list out, which nothing opens yet.
  void openTool(bool open = true) {
    const auto tool = InterfaceMgr::g_ui->getUI(UIDefines::UIID_FRIEND_SPY_BTN).as<UIFriendSpyBtn>();
    ASSERT_TRUE(tool);
    tool->showList(open);
    game.settle();
  }
  Playing game;
};

TEST_F(Spies, AreSentToAFriendAndCalledBackWithMoney) {
  enter("66666");
  ASSERT_TRUE(visit(game, kFriend));
  openTool();
  // The first call fails and must leave the button in place, as the second round taps it again.
  // The loop ends with the server answering.
  for (const Manner manner : {Manner::Failing, Manner::Answering}) {
    server().behave(cspkg::CS_CMD_SPY_VAMPIRE, manner);
    ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
    game.settle();
  }
  ASSERT_TRUE(spy());
  EXPECT_TRUE(game.control<rt::DisplayObject>("pic_xinvampire1/pic_gongzuozhong"));
  EXPECT_FALSE(game.control<rt::DisplayObject>("pic_xinvampire2/btn_zhaohuan")) << "one in each club";
  ASSERT_TRUE(game.until([&] { return game.sees("后回收"); }));
  // The last digit is left out, so that any second from 00:14:50 to 00:14:59 fits.
  EXPECT_TRUE(game.sees("00:14:5"));

  ASSERT_TRUE(goHome(game));
  EXPECT_FALSE(spy());
  // The constant is in seconds and sleep() takes milliseconds. The 64-bit factor keeps the product
  // from being worked out in int.
  game.sleep(GDef::SPY_VAMPIRE_RECYLE_TIME * std::int64_t{1000});
  ASSERT_TRUE(visit(game, kFriend));
  ASSERT_TRUE(spy()) << "he has stayed there";
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_huishou") != nullptr; }, 70));
  // Showing a club of 22 by 22 tiles whole makes everything on the map small, and the button has
  // to stay wide enough even so.
  InterfaceMgr::g_map->showWhole({22, 22});
  EXPECT_GE(game.control<rt::DisplayObject>("btn_huishou")->boundsIn(game.runtime->stage()).width, 88)
      << "also in a large club there is room for a finger";
  openTool(false);  // it may lie over the spy
  InterfaceMgr::g_map->moveActorCenter(*spy());
  ASSERT_TRUE(game.tap("btn_huishou"));
  ASSERT_TRUE(game.until([&] { return game.sees("成功回收吸血鬼"); }));
  game.settle();
  EXPECT_FALSE(spy());
  ASSERT_TRUE(game.tap("club_huishouxixuegui1/btn_queding"));
  ASSERT_TRUE(goHome(game));
  EXPECT_TRUE(balancesAgree(game, 66666));
  EXPECT_FALSE(spies().havePlacedVampire(kFriend));
}

// The world has sent the vampire but the game never hears of it. The spy must turn up all the
// same, and later be reported as caught, once and wherever the player is.
TEST_F(Spies, ThatWereSentUnheardAreFoundAgain) {
  enter("66666");
  ASSERT_TRUE(visit(game, kFriend));
  openTool();
  server().behave(cspkg::CS_CMD_SPY_VAMPIRE, Manner::Unheard);
  ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
  game.settle(60);
  server().behave(cspkg::CS_CMD_SPY_VAMPIRE, Manner::Answering);
  ASSERT_TRUE(game.until([] { return spy() != nullptr; }, 90));

  // Nobody calls it back.
  ASSERT_TRUE(goHome(game));
  // At home he isn't on the map, though after the poll the game knows that one is placed with the
  // friend.
  EXPECT_FALSE(spy());
  poll();
  EXPECT_TRUE(spies().havePlacedVampire(kFriend));
  ASSERT_TRUE(visit(game, kOther));
  // Eight hours go by without a recall, and the poll then brings the news that he was caught.
  game.sleep(8 * 3600 * std::int64_t{1000});
  poll();
  // Looks for the news first and taps OK only if it isn't there, so it closes what lies in front,
  // one message a call, but never the one it waits for.
  const auto told = [&] {
    const bool seen = game.sees("您派过去的吸血鬼被");
    if (!seen && game.control("button_ok")) game.tap("button_ok");  // other news came first
    return seen;
  };
  EXPECT_TRUE(game.until(told)) << "told once, wherever one is";
  EXPECT_FALSE(spies().havePlacedVampire(kFriend));
}

TEST_F(Spies, CalledBackUnheardGoHomeAllTheSame) {
  enter("66666");
  ASSERT_TRUE(visit(game, kFriend));
  openTool();
  ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
  game.settle();
  game.sleep(GDef::SPY_VAMPIRE_RECYLE_TIME * std::int64_t{1000});
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_huishou") != nullptr; }, 70));
  game.pass(5000);  // the minutes that have gone by are made up for
  game.settle();
  // The recall is carried out in the world and only its answer is lost. The spy has to leave the
  // map without it, and the balances must agree with the world afterwards.
  server().behave(cspkg::CS_CMD_SPY_VAMPIRE, Manner::Unheard);
  spies().sendRecyleVampire(spy()->spyID);
  EXPECT_TRUE(game.until([] { return !spy(); }, 150));
  EXPECT_TRUE(balancesAgree(game, 66666));
}

TEST_F(Spies, OfOthersLeaveAMarkerThatTellsOfThemOnce) {
  enter("55555");
  // Each answer word called "spy" is set to 4321 for this player, so that the number seen later
  // can only come from here.
  server().change([](sandbox::World& world) {
    for (const auto& each : world.answers()) {
      for (const auto& word : each->words()) {
        if (word.word == "spy") word.set(world.player(55555), 4321);
      }
    }
  });
  poll();
  ASSERT_TRUE(game.until([] { return rt::the<Drops>().count() > 0; }));
  poll();
  // This clears the marker without a tap. The next poll must bring back exactly one, since its
  // message has not been read yet.
  fire(EventDef::REMOVE_ALL_DROP);
  EXPECT_FALSE(game.sees("间谍")) << "dragging the club tells nothing";
  poll();
  ASSERT_EQ(rt::the<Drops>().count(), 1u) << "and it lies there again";
  // The marker is the last child of this layer and therefore drawn on top. It is tapped through
  // its place on the stage.
  const auto& above = InterfaceMgr::g_map->layerWrapperObject().children();
  game.tapAt(above.back()->boundsIn(game.runtime->stage()).centre());
  ASSERT_TRUE(game.until([&] { return game.sees("4321"); }));
  game.settle();
  ASSERT_TRUE(game.tap("club_chumotishi/btn_quxiao"));
  poll();
  EXPECT_EQ(rt::the<Drops>().count(), 0u);
}

// The tutorial follows the player's detours: a change of friend keeps the step, going home too
// early leads back to the choice, and the recall ends it. None of it reaches the server.
TEST_F(Spies, TutorialLeadsToAFriendAndHomeWithTheResult) {
  enter("55555");
  const std::uint32_t money = user().clubMoney;
  // The growth is reported directly, without a guest having to earn it. It sets off the message
  // about level 2 and, with it, the tutorial.
  rt::the<VampireGuests>().grown({.id = 2, .exp = 3});
  ASSERT_TRUE(game.until([&] { return game.sees("伯爵的等级提升至2级"); }));
  // The reward of 1000 counts as temporary money while the message is shown, and is in clubMoney
  // once that has gone.
  EXPECT_GE(user().clubTempMoney, 1000u);
  ASSERT_TRUE(game.until([&] { return !game.sees("伯爵的等级提升至2级"); }, 5)) << "it is only read";
  game.settle();
  EXPECT_GE(user().clubMoney, money + 1000);
  ASSERT_TRUE(game.tap("xw_tips/btn_yuanyi"));
  ASSERT_TRUE(game.until([&] { return game.sees("选择一个你的竞争对手"); }));

  ASSERT_TRUE(visit(game, kFriend));
  ASSERT_TRUE(game.until([&] { return game.sees("点击这里召唤吾"); }));
  ASSERT_TRUE(visit(game, kOther));
  EXPECT_EQ(g_vampireTask->getCurStep(), 4) << "another visit changes nothing";
  ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
  ASSERT_TRUE(game.until([&] { return game.sees("后回收"); }));

  // Who goes on to another friend, calls again there.
  ASSERT_TRUE(visit(game, kFriend));
  ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
  EXPECT_EQ(g_vampireTask->getCurStep(), 5);

  // Home too early: a friend has to be chosen again.
  ASSERT_TRUE(goHome(game));
  EXPECT_TRUE(game.sees("选择一个你的竞争对手"));
  ASSERT_TRUE(visit(game, GDef::TECHER_MIREL));
  ASSERT_TRUE(game.tap("pic_xinvampire1/btn_zhaohuan"));
  game.settle();
  ASSERT_TRUE(game.tap("xw_tips/btn_queding"));
  // Here the recall is offered without the usual time being slept through.
  ASSERT_TRUE(game.until([&] { return game.control<rt::DisplayObject>("btn_huishou") != nullptr; }));
  game.settle();
  ASSERT_TRUE(game.tap("btn_huishou"));
  ASSERT_TRUE(game.until([&] { return game.sees("回收吸血鬼"); }));
  // Nothing in the test went home after the recall, so the tutorial itself must have done it. Step
  // 0 means that it is over.
  EXPECT_TRUE(InterfaceMgr::g_buddy->isAtHome());
  EXPECT_EQ(g_vampireTask->getCurStep(), 0);
  game.settle();
  ASSERT_TRUE(game.tap("club_huishouxixuegui1/btn_queding"));
  EXPECT_FALSE(server().asked(cspkg::CS_CMD_SPY_VAMPIRE)) << "all of it was a play";
}

}  // namespace
}  // namespace velora
