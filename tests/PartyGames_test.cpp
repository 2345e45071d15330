// Games at parties, on the built-in server: what the player sees of them, and that game and world agree on
// what they brought.

#include "club/GameMap.h"
#include "features/dice/IDiceMgr.h"
#include "features/dice/dice.schema.h"
#include "features/masquerade/IPumpkinSpy.h"
#include "features/party/IPartyManager.h"
#include "features/party/PartyRing.h"
#include "features/party/PartyTreats.h"
#include "features/party/actions.schema.h"
#include "features/party/events.schema.h"
#include "features/quiz/quiz.schema.h"
#include "features/turntable/VampireTableMgr.h"
#include "features/turntable/turntable.schema.h"
#include "sandbox/CallerTest.h"
#include "sandbox/OpenRooms.h"
#include "sandbox/People.h"
#include "sandbox/Treats.h"
#include "shell/Drops.h"
#include "shell/GameScreen.h"
#include "tests/Balances.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using rtppkg::CSDiceCmd;
using rtppkg::CSRoomUnion;
using rtppkg::CSTcpPkgBody;
using rtppkg::CSVampireTurntableCmd;
using Guest = sandbox::Caller<PartyWire>;

// kPlayer is the account the game itself signs in with; kGuest is a second caller that talks to
// the party server over the wire and has no screen of its own.
constexpr std::uint32_t kPlayer = 88888, kGuest = 55555;

// Each test starts with the player in a party of their own and the guest standing on the player's
// map. What the guest does goes out as raw requests, so a test can look at one exchange from both
// ends: guest->hears() for the wire, game.sees() for the screen.
class PartyGamesTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(game.enterClub(std::to_string(kPlayer)));
    game.servers->game.change([](sandbox::World& world) { world.the<sandbox::Company>().comes = false; });
    GameScreen::all().at("club_fangzhudiban")();
    // Room id 0 means no party yet. come() sends this id, so it must have arrived first.
    ASSERT_TRUE(game.until([] { return g_partyManager->room().id != 0; }));
    come();
    game.settle();
  }
  // Can be called again in the middle of a test to replace a guest whose connection is gone. It
  // waits for the actor on the player's map and not for a reply to the guest, because the tests go
  // on to look the guest up with findActor().
  void come() {
    guest = std::make_unique<Guest>(game.servers->party, game.servers->accounts, kGuest);
    guest->say(&CSTcpPkgBody::room, &CSRoomUnion::enterRoomReq, {.roomId = g_partyManager->room().id});
    ASSERT_TRUE(game.until([] { return g_partyManager->findActor(kGuest) != nullptr; }));
  }
  /// The guest takes up the player's challenge.
  void duel() {
    // The 2 is the kind of wine staked. The guest's acceptance below has to name the same one, and
    // the player as challenger.
    g_diceMgr->sendDiceReq(2, kGuest);
    game.pass(100);
    ASSERT_TRUE(guest->hears(&CSTcpPkgBody::dice, &CSDiceCmd::challengeFromOtherRsp));
    guest->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
               {.acceptOrDeny = 1, .challengerUin = kPlayer, .wineType = 2});
    ASSERT_TRUE(game.until([this] { return game.sees("任意数量的骰子重投"); })) << game.texts();
    game.settle();
  }
  // Closes a test by leaving the party, then checks that no payment was booked on one side only.
  // The settle() before the comparison lets messages that are still on their way reach the client.
  void goHome() {
    ASSERT_TRUE(game.tap("btn_likaipaidui"));
    ASSERT_TRUE(game.until(GameMap::isOwnClub));
    game.settle();
    EXPECT_TRUE(balancesAgree(game, kPlayer));
    // The client's figure stands on the left and the world's on the right, read within one
    // change() so that both belong to the same moment.
    game.servers->game.change([](sandbox::World& world) {
      EXPECT_EQ(InterfaceMgr::g_user->clubGold, world.player(kPlayer).gold);
      EXPECT_EQ(InterfaceMgr::g_user->partyData.credit, world.player(kPlayer).credit);
    });
  }

  Playing game;
  // Declared after game and therefore destroyed before it, while the servers it is connected to
  // still exist.
  std::unique_ptr<Guest> guest;
};

// Goes through the ring's buttons where duel() calls the manager directly, and follows the game to
// its result.
TEST_F(PartyGamesTest, ADuelBeginsByTheRingAndEndsWithTheSameDiceForBoth) {
  fire(EventDef::CLICK_PLAYER, kGuest);
  game.pass(500);
  ASSERT_TRUE(game.tap("btn_doujiu"));
  game.pass(100);
  ASSERT_TRUE(game.tap("group_doujiu/btn_jiu1"));
  game.pass(100);
  ASSERT_TRUE(guest->hears(&CSTcpPkgBody::dice, &CSDiceCmd::challengeFromOtherRsp));
  // The guest challenges back while the player's own challenge is still open, so the player has a
  // question on screen at the moment the first challenge is accepted.
  guest->say(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq, {.beChallengedUin = kPlayer, .wineType = 2});
  ASSERT_TRUE(game.until([this] { return game.sees("是否应战"); }));  // which the duel answers
  guest->say(&CSTcpPkgBody::dice, &CSDiceCmd::acceptOrDenyChallengeReq,
             {.acceptOrDeny = 1, .challengerUin = kPlayer, .wineType = 2});
  ASSERT_TRUE(game.until([this] { return game.sees("任意数量的骰子重投"); })) << game.texts();
  game.settle();
  // The player confirms without touching a die. The guest's choice follows as a message, and only
  // then is the result looked for, since both sides have to choose.
  ASSERT_TRUE(game.tap("group_2/btn_queding"));
  guest->say(&CSTcpPkgBody::dice, &CSDiceCmd::resetReq, {.count = 5, .diceNum = {0, 0, 0, 0, 0}});
  const auto* result = guest->hears(&CSTcpPkgBody::dice, &CSDiceCmd::resultRsp);
  ASSERT_TRUE(result);
  // The dice differ from run to run, so the expected text is taken from what the guest was told:
  // winUin 0 is a draw, 88888 a win for the player, and 55555 has to read "挑战失败".
  EXPECT_TRUE(game.until([&] {
    return game.sees(result->winUin == 0 ? "双方平局" : result->winUin == kPlayer ? "挑战成功" : "挑战失败");
  })) << game.texts();
  game.pass(1000);
  ASSERT_TRUE(game.tap("group_1/btn_queding"));
  game.settle();
  goHome();
}

TEST_F(PartyGamesTest, TheRingLeavesWhoStandsInItAndHoldsStillWhileADrinkIsChosen) {
  fire(EventDef::CLICK_PLAYER, kGuest);
  game.pass(500);
  // Gives the centre in stage coordinates, so a shift of the ring or of anything that holds it
  // shows up as a different point.
  const auto place = [&](const char* name) {
    return game.control<rt::DisplayObject>(name)->boundsIn(game.runtime->stage()).centre();
  };
  ASSERT_TRUE(game.tap("btn_qinghejiu"));
  game.pass(100);
  // Measured before the view moves by 37. Without the list of drinks holding the ring still, the
  // button would move away from under the finger.
  const rt::Point drink = place("group_hejiu1/btn_jiu2");
  InterfaceMgr::g_map->moveView(37, 0);  // as when the guest walks on
  game.pass(300);
  EXPECT_EQ(place("group_hejiu1/btn_jiu2"), drink);

  // The wrapper's origin is where the actor stands; 50 above it lies on the body.
  const rt::Point feet = g_partyManager->findActor(kGuest)->getWrapper()->toStage({});
  game.tapAt(feet + rt::Point{0, -50});
  EXPECT_EQ(g_partyManager->getRingActor(), nullptr) << "a tap on who stands there closes the ring";

  fire(EventDef::CLICK_PLAYER, kGuest);
  game.pass(500);
  // The position is read again because the view has moved since. The ring's middle is 76 above the
  // feet, so the tap at (-20, 92) from it lands at (-20, 16) from the feet: below the body, yet
  // about 94 from the middle.
  const rt::Point middle = g_partyManager->findActor(kGuest)->getWrapper()->toStage({}) - rt::Point{0, 76};
  game.tapAt(middle + rt::Point{-20, 92});
  EXPECT_EQ(g_partyManager->getRingActor(), nullptr) << "so does one through the dark band";
}

TEST_F(PartyGamesTest, ADoubleClickOnSomebodyOpensTheRingThoughTheViewMovesAwayBelowIt) {
  fire(EventDef::CLICK_PLAYER, kPlayer);  // the guest stands aside of the middle then
  game.settle();
  ASSERT_TRUE(game.tap("btn_quxiao"));
  game.settle();
  const Ref<Actor> stands = g_partyManager->findActor(kGuest);
  // Fixed as a point on the stage before the first tap. All three taps use it, as a finger that
  // stays in place would.
  const rt::Point body = stands->getWrapper()->toStage({0, -50});
  ASSERT_EQ(InterfaceMgr::g_map->getHitActor(body), stands);
  game.tapAt(body);
  // Proves that the first tap really moved the view. If the guest were still under the point, the
  // second tap would hit them anyway and the test would show nothing.
  EXPECT_NE(InterfaceMgr::g_map->getHitActor(body), stands);
  game.tapAt(body);
  EXPECT_EQ(g_partyManager->getRingActor(), stands);
  // The pause keeps the third tap from counting as part of the double click.
  game.pass(400);
  game.tapAt(body);
  EXPECT_EQ(g_partyManager->getRingActor(), nullptr) << "a later tap closes it";
}

TEST_F(PartyGamesTest, GoldThatTheServerMissesLeadsToTheRecharge) {
  constexpr int kForGold = 3;
  // Only the world's figure is set to 0; g_user is left as it is, so the refusal has to come from
  // the server.
  game.servers->game.change([](sandbox::World& world) { world.player(kPlayer).gold = 0; });
  for (const bool duel : {false, true}) {
    // Wine of kind 3 is paid in gold whether it is given as a treat or staked in a duel. Both ways
    // must end at the same recharge screen, which is closed again so that the second round starts
    // from the party.
    duel ? g_diceMgr->sendDiceReq(kForGold, kGuest) : PartyTreats::sendWineInvite(kGuest, kForGold);
    game.settle();
    EXPECT_TRUE(game.sees("金币不够")) << game.texts();
    ASSERT_TRUE(game.tap("button_ok1"));
    ASSERT_TRUE(game.until([this] { return game.sees("请选择充值数量"); })) << game.texts();
    ASSERT_TRUE(game.tap("btn_close"));
    game.settle();
  }
}

TEST_F(PartyGamesTest, WhoeverLeavesInTheMiddleOfADuelHasLostIt) {
  duel();
  // The window's name is part of the path because other windows have a btn_quxiao too.
  ASSERT_TRUE(game.tap("club_saiziyouxi/btn_quxiao"));
  game.settle();
  ASSERT_TRUE(game.tap("MsgBoxYesNoUI/button_ok")) << game.texts();
  game.settle();
  goHome();
  // Exactly one: leaving must neither go uncounted nor be counted again on the way home.
  EXPECT_EQ(InterfaceMgr::g_user->partyData.diceWineLoseCount, 1u);
}

TEST_F(PartyGamesTest, WhoIsLeftAloneInADuelHasWonItAndReadsWhy) {
  duel();
  // The player's own question about giving up is left open on purpose, so that the guest's
  // departure arrives underneath it.
  ASSERT_TRUE(game.tap("club_saiziyouxi/btn_quxiao"));
  ASSERT_TRUE(game.until([this] { return game.sees("退出游戏将不返回押金"); }));
  guest->say(&CSTcpPkgBody::room, &CSRoomUnion::leaveRoomReq, {});
  EXPECT_TRUE(game.until([this] { return game.sees("对方已经离开，你赢得了比赛"); }, 5)) << game.texts();
  game.pass(1000);
  EXPECT_FALSE(game.sees("退出游戏将不返回押金")) << "there is nothing to give up any more";
  ASSERT_TRUE(game.tap("group_1/btn_queding"));
  game.settle();
  goHome();
  EXPECT_EQ(InterfaceMgr::g_user->partyData.diceWineWinCount, 1u);
}

TEST_F(PartyGamesTest, QuizAndTurntableWaitUntilTheDuelIsOver) {
  // Bets through the manager without opening the table. The light must already be turning before
  // the duel starts, or there would be no draw to hold back.
  rt::the<VampireTableMgr>().sendVampireTurntableBet(1000, 0);
  ASSERT_TRUE(game.until([] { return rt::the<VampireTableMgr>().isTurning(); }, 200));
  game.settle();
  ASSERT_TRUE(game.tap("club_shengguang/btn_quxiao")) << game.texts();
  game.settle();
  come();  // the guest was silent too long
  duel();
  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().tell(
        kPlayer, &CSTcpPkgBody::tmpAct, &rtppkg::CSActTmpCmd::getOneQuestionRsp,
        {.questionID = 1, .question = "几点打烊？", .option = {"不打烊", "十点"}, .totoalSelf = 20});
  });
  // The bet may win or lose, and either text counts as news of the draw.
  const auto tellsDraw = [this] { return game.sees("中奖啦") || game.sees("圣光选中"); };
  // The condition turns true as soon as one of the two appears, so this demands that both stay
  // away for the whole wait. Nobody plays meanwhile, and the duel runs out.
  EXPECT_FALSE(game.until([&] { return game.sees("几点打烊？") || tellsDraw(); }, 40)) << game.texts();
  ASSERT_TRUE(game.tap("group_1/btn_queding")) << "the duel has ended by itself";
  // Both have to be on screen together here, where a single one was enough to fail above.
  EXPECT_TRUE(game.until([&] { return game.sees("几点打烊？") && tellsDraw(); }, 5)) << game.texts();
  game.pass(25'000);
  EXPECT_TRUE(game.sees("几点打烊？")) << "its time runs out under the box";
  // Closing the box on top lets the question below it report that its time is over.
  ASSERT_TRUE(game.tap("button_ok"));
  EXPECT_TRUE(game.until([this] { return game.sees("答题超时"); }, 25)) << game.texts();
}

TEST_F(PartyGamesTest, ABetAtTheTurntableShowsForBothAndIsPaidWhenTheLightHasStopped) {
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_zhuanpan")) << game.texts();
  game.settle();
  guest->say(&CSTcpPkgBody::vampireTurntable, &CSVampireTurntableCmd::betReq,
             {.betNumber = 2, .betMoney = 1000});
  EXPECT_TRUE(game.until([this] { return game.sees("半山腰选择5倍吸血鬼1000钞票"); })) << game.texts();
  // A stake on each of the six makes the win certain wherever the light stops. Together they cost
  // 600'000, so "btn_danxuanxiang4" stands for 100'000 a time.
  for (int vampire = 1; vampire <= 6; ++vampire) {  // so that one wins
    ASSERT_TRUE(game.tap("btn_v" + std::to_string(vampire)));
    game.settle();
    ASSERT_TRUE(game.tap("btn_danxuanxiang4"));
    ASSERT_TRUE(game.tap("club_shuliang/btn_queding"));
    game.settle();
  }
  const std::int64_t before = InterfaceMgr::g_user->clubMoney;
  EXPECT_NEAR(before, 888'880'000 - 600'000, 50'000) << "the club at home goes on selling";
  // This picture is there only while the light is running, which makes it the sign that betting is
  // over.
  ASSERT_TRUE(
      game.until([this] { return game.control<rt::DisplayObject>("pic_yaojiangzhong") != nullptr; }, 200));
  game.pass(5000);
  // The same limit is used twice: the money stays below it while the light runs and has reached it
  // once the win is announced. Paying out early would give the result away.
  EXPECT_LT(InterfaceMgr::g_user->clubMoney, before + 160'000) << "nobody knows yet";
  ASSERT_TRUE(game.until([this] { return game.sees("中奖啦"); }));
  EXPECT_GE(InterfaceMgr::g_user->clubMoney, before + 160'000);
  game.pass(25'000);
  ASSERT_TRUE(game.tap("club_shengguang/btn_quxiao"));
  game.settle();
  goHome();
}

TEST_F(PartyGamesTest, WhoHasNotBetReadsWhatTheLightHasChosen) {
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_zhuanpan")) << game.texts();
  // Nobody bets in this test, and the light has to start all the same.
  ASSERT_TRUE(
      game.until([this] { return game.control<rt::DisplayObject>("pic_yaojiangzhong") != nullptr; }, 200));
  EXPECT_TRUE(game.until([this] { return game.sees("圣光选中"); }, 20)) << game.texts();
  EXPECT_FALSE(game.control<rt::DisplayObject>("pic_yaojiangzhong")) << "the light has stopped";
}

TEST_F(PartyGamesTest, InTheSpyGameATapOnTheOddPumpkinCatches) {
  const std::uint32_t id = g_partyManager->room().id;
  game.servers->game.change([id](sandbox::World& world) {
    auto& rooms = world.the<sandbox::OpenRooms>();
    sandbox::Room& room = *rooms.room(id);
    room.info().themePartyID = 1;
    // Neighbours are put straight into the room, with no connection of their own. The size is
    // checked before each one enters, so it stops at 12 members.
    for (const sandbox::Person& person : sandbox::people()) {
      if (sandbox::isNeighbour(person.uin) && room.members().size() < 12)
        rooms.enter(room, rooms.figureOf(world.player(person.uin)));
    }
  });
  ASSERT_TRUE(game.until([] { return g_pumpkinSpy->isThemeGaming(); }, 300));
  game.pass(3000);
  for (const auto& actor : InterfaceMgr::g_map->getActorList()) {
    const rt::Rect pumpkin = actor->getLooks()->boundsIn(game.runtime->stage());
    // Samples near both edges and in the middle: a pumpkin at x 100 with width 80 is tried at 112,
    // 140 and 168. Pumpkins may overlap, so any actor counts as a hit.
    for (const double side : {0.15, 0.5, 0.85}) {
      const rt::Point at{pumpkin.x + pumpkin.width * side, pumpkin.centre().y};
      EXPECT_TRUE(InterfaceMgr::g_map->getHitActor(at)) << "all of it can be tapped, " << side;
    }
  }
  // A copy of the server's state, which stays usable after change() returns and after the spy has
  // left.
  rtppkg::CSPumpkinSpyGame told;
  game.servers->game.change(
      [&](sandbox::World& world) { told = world.the<sandbox::OpenRooms>().see(id)->data.pumpkinSpy; });
  const auto alike = [&](std::uint32_t look) {
    return std::ranges::count(told.guestList.guests, look, &rtppkg::CSPumpkinGuest::type);
  };
  // The spy is the one whose look occurs only once: among looks 4, 4, 7, 4 it is the guest with 7.
  const auto spy =
      std::ranges::find_if(told.guestList.guests, [&](const auto& each) { return alike(each.type) == 1; });
  ASSERT_TRUE(spy != told.guestList.guests.end());

  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().tell(kPlayer, &CSTcpPkgBody::broadcastEvent,
                                         &rtppkg::CSBroadcastEventUnion::danceEvent,
                                         {.fromUin = wire::UInt64(kPlayer), .toUin = wire::UInt64(kGuest)});
  });
  game.settle();
  for (const auto& guest : told.guestList.guests) {
    const Ref<Actor> pumpkin = g_partyManager->findActor(guest.uin);
    const rt::Point middle = pumpkin->getLooks()->boundsIn(game.runtime->stage()).centre();
    // Wants a wrong guess, so the player and the spy are passed over, and so is a pumpkin with
    // another in front of its middle, where the click would catch somebody else. Inside this loop
    // guest hides the fixture's member of that name.
    if (guest.uin == kPlayer || guest.type == spy->type ||
        InterfaceMgr::g_map->getHitActor(middle) != pumpkin)
      continue;
    rt::the<PartyRing>().onClick(middle);
    break;
  }
  ASSERT_TRUE(game.until([this] { return game.sees("抓错人了"); }, 2)) << "who dances plays, too";
  ASSERT_TRUE(game.tap("button_ok"));

  // Read after the wrong guess, so that the difference below is the reward for the catch alone.
  const std::uint32_t credit = InterfaceMgr::g_user->partyData.credit;
  game.servers->game.change([&](sandbox::World& world) { world.the<sandbox::OpenRooms>().leave(spy->uin); });
  game.pass(500);
  EXPECT_FALSE(g_partyManager->findActor(spy->uin));
  // The spy's actor is gone from the manager, so the click is made by number and not by position.
  g_pumpkinSpy->themeGameClick(spy->uin);  // whose pumpkin is still there
  EXPECT_TRUE(game.until([this] { return game.sees("成功抓住南瓜间谍"); }, 2)) << game.texts();
  ASSERT_TRUE(game.until([] { return !g_pumpkinSpy->isThemeGaming(); }, 40));
  game.pass(500);
  EXPECT_EQ(InterfaceMgr::g_user->partyData.credit, credit + 50);
  // Any number of boxes may be open, and they would cover the button that leaves the party.
  while (game.control("button_ok")) {
    ASSERT_TRUE(game.tap("button_ok"));
    game.settle();
  }
  goHome();
}

TEST_F(PartyGamesTest, TheCreditOfAFullBarCountsWhetherItIsThrownOrNot) {
  game.pass(1000);
  ASSERT_TRUE(game.tap("btn_biaoqian0"));
  game.pass(700);
  const std::uint32_t credit = InterfaceMgr::g_user->partyData.credit;
  // Puts the heat one below its maximum, names the player as the only one who brought anything,
  // and lets the guest add 5, which fills the bar.
  const auto fill = [this] {
    game.servers->game.change([](sandbox::World& world) {
      sandbox::Room& room = *world.the<sandbox::OpenRooms>().roomOf(kPlayer);
      const auto* size = world.row<cspkg::CSResExpansion>(room.info().expansionId);
      room.info().hotDegree = size->MaxHotDegree - 1;
      room.brought = {{kPlayer, 900}};
      world.the<sandbox::OpenRooms>().heat(room, 5, kGuest);
    });
  };
  fill();
  game.pass(1000);
  fill();  // while the first one is still being thrown
  game.pass(700);
  ASSERT_TRUE(game.tap("btn_likaipaidui"));  // and leaves in the middle of the second
  ASSERT_TRUE(game.until(GameMap::isOwnClub));
  game.settle();
  // Two like fills give 180, so 90 each for the 900 brought, although the second was cut short by
  // leaving.
  EXPECT_EQ(InterfaceMgr::g_user->partyData.credit, credit + 180);
}

TEST_F(PartyGamesTest, AnAbsurdCreditIsThrownInAFewCards) {
  game.pass(1000);
  const std::uint32_t credit = InterfaceMgr::g_user->partyData.credit;
  // Fits into 32 bits without a sign, whose limit is 4,294,967,295, but not into a signed int.
  constexpr std::uint32_t kAbsurd = 4'000'000'000;
  game.servers->game.change([](sandbox::World& world) {
    world.the<sandbox::OpenRooms>().tell(kPlayer, &rtppkg::CSTcpPkgBody::responseEvent,
                                         &rtppkg::CSResponseEventUnion::hotDegreeIsFullEvent,
                                         {.addCredit = kAbsurd});
  });
  game.pass(2500);
  // The number of cards has a ceiling, while the credit they carry together has to stay exact.
  EXPECT_GT(rt::the<Drops>().count(), 50u);
  EXPECT_LE(rt::the<Drops>().count(), 100u);
  // Clears the cards away before they are collected; their credit must be counted nevertheless.
  fire(EventDef::REMOVE_ALL_DROP);
  game.settle();
  EXPECT_EQ(InterfaceMgr::g_user->partyData.credit, credit + kAbsurd);
}

}  // namespace
}  // namespace velora
