// Vampires as the player meets them: they are announced, come in, drink, pay, show a heart and grow; and they
// fight. Whatever becomes of the answers, game and world agree.

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/building/IClubExpand.h"
#include "features/guests/EvaluationIcon.h"
#include "features/vampires/VampireExpIcon.h"
#include "features/vampires/VampireGuests.h"
#include "features/vampires/VampireWarManager.h"
#include "features/wine/IClubWine.h"
#include "sandbox/Answers.h"
#include "shell/Drops.h"
#include "shell/HudButton.h"
#include "tests/Balances.h"
#include "tests/Visiting.h"
#include "wire/codes.schema.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

// Plays whole evenings against a sandbox server whose world the tests can change directly. A
// vampire is announced either because a star lifts the rating far enough or because a test calls
// vampireCame; once the welcome window is gone it stands on the map as an actor with a
// neutralVampireID. There it drinks, and then shows a heart that has to be collected. The helpers
// follow these steps in order: enter, collectStar, letIn. The war tests build on the same helpers
// but start the fight themselves, and after most stages the game's balances are held against the
// server's.
class Vampires : public testing::Test {
 protected:
  sandbox::GameServer& server() { return game.servers->game; }
  void change(std::uint32_t account, const std::function<void(sandbox::Player&)>& change) {
    server().change([&](sandbox::World& world) { change(world.player(account)); });
  }
  // One box may hide another, so it settles and looks again after each tap. A button that can't be
  // tapped ends the loop too.
  void closeBoxes() {
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  }

  // Gives the first one in the actor list, or null. With two on the floor the second stays unseen
  // until the first is removed.
  static Ref<Actor> vampire() {
    for (const auto& person : map().getActorList()) {
      if (const auto actor = person.as<Actor>(); actor && actor->neutralVampireID != 0) return actor;
    }
    return nullptr;
  }
  // Null when the guest has no icon or one of another kind. The guest itself must not be null.
  static Ref<VampireExpIcon> heartOf(const Ref<Actor>& guest) {
    return guest->getHeadIcon() ? guest->getHeadIcon().as<VampireExpIcon>() : nullptr;
  }
  /// A guest's star, waited for.
  Ref<EvaluationIcon> pleased() {
    Ref<EvaluationIcon> star;
    // An ASSERT can't be used in a function that returns a value, so a timeout is noted as a
    // failure and the star returned is null.
    EXPECT_TRUE(game.until([&] {
      for (const auto& person : map().getActorList()) {
        const auto guest = person.as<Actor>();
        if (guest && guest->getHeadIcon()) star = guest->getHeadIcon().as<EvaluationIcon>();
        if (star) return true;
      }
      return false;
    }));
    return star;
  }
  /// The star that the day's rating still needs.
  void collectStar() {
    const int rating = user().evaluation;
    pleased()->onClick();
    ASSERT_TRUE(game.until([&] { return user().evaluation > rating; }));
  }
  void enter(std::uint32_t account, std::uint32_t rating) {
    ASSERT_TRUE(game.enterClub(std::to_string(account)));
    closeBoxes();
    change(account, [rating](sandbox::Player& player) {
      player.score = rating;
      player.stamina = 60;
    });
    // The lines above changed the server's world behind the game's back; this request lets the
    // game learn of the new rating.
    InterfaceMgr::g_client->sendTimerReq();
    game.settle();
  }
  /// Who has been announced comes in.
  void letIn() {
    ASSERT_TRUE(game.until([&] { return game.sees("吸血鬼客人将光临本店！"); }));
    game.pass(1000);
    const rt::Stage& stage = game.runtime->stage();
    const rt::Point middle = game.control("VampireWelcomeWindow/HostessUI")->boundsIn(stage).centre();
    EXPECT_NEAR(middle.x, stage.stageWidth() / 2, 1);
    EXPECT_NEAR(middle.y, stage.stageHeight() / 2, 1);
    ASSERT_TRUE(game.tap("VampireWelcomeWindow/btn_close"));
    ASSERT_TRUE(game.until([] { return vampire() != nullptr; }));
  }

  Playing game;
};

TEST_F(Vampires, DrinkAllThereIsPayAndGrow) {
  // One star is missing at 19: the one collected next brings the vampire. From 18 it takes two, as
  // the test of the list shows.
  enter(55555, 19);
  collectStar();
  EXPECT_GT(user().clubTempMoney, 1000u) << "what it is going to spend is not in hand yet";
  letIn();
  const Ref<Actor> guest = vampire();
  fire(EventDef::GENERATOR_GUEST_STOP);
  EXPECT_TRUE(balancesAgree(game, 55555));

  // Every drink in turn, a second for each.
  std::vector<int> orders;
  ASSERT_TRUE(game.until([&] {
    // The condition is tried again and again while the same drink is in hand, so an id is noted
    // only when it differs from the last: 3, 3, 4 becomes 3, 4.
    if (guest->buyWine && (orders.empty() || orders.back() != guest->buyWine->id)) {
      orders.push_back(guest->buyWine->id);
    }
    return heartOf(guest) != nullptr;
  }));
  guest->gotoState(ActorStateID::STATE_NONE);  // it doesn't leave meanwhile
  std::vector<int> drinks;
  for (const auto& drink : g_clubWine->drinks()) drinks.push_back(drink.id);
  EXPECT_EQ(orders, drinks);
  EXPECT_TRUE(game.until([] { return rt::the<Drops>().count() == 0; }, 15)) << "comes by itself";
  EXPECT_TRUE(balancesAgree(game, 55555));

  // Its heart, after all that can go wrong.
  for (const Manner manner : {Manner::Failing, Manner::Silent, Manner::Answering}) {
    // Also the check on the round before: after a refusal or silence the heart must still be
    // there. Answering has to be last, as it takes the heart away.
    ASSERT_TRUE(heartOf(guest)) << static_cast<int>(manner);
    server().behave(cspkg::CS_CMD_GUEST_SCORE, manner);
    // Two shakes in a row ask for the same heart twice. After three rounds, six shakes in all, its
    // exp must still be 1.
    for (int shakes = 0; shakes < 2; ++shakes) InterfaceMgr::g_controller->emuShake();
    game.settle(60);
    closeBoxes();
  }
  EXPECT_FALSE(heartOf(guest));
  EXPECT_EQ(rt::the<VampireGuests>().neutralVampire[0].exp, 1u);
  EXPECT_TRUE(balancesAgree(game, 55555));
}

TEST_F(Vampires, ComeEachWithTheirOwnMoneyAndLoseNoneOfIt) {
  enter(55555, 0);
  fire(EventDef::GENERATOR_GUEST_STOP);
  // Nobody may be left who could still pay, or the balance noted below would move by itself.
  map().removeAllActor();
  game.settle();  // what guests have paid has flown to the balance
  const std::uint32_t before = user().clubMoney;
  for (const auto& [id, money] : {std::pair(1u, 23'456u), std::pair(6u, 5'000u)}) {
    rt::the<VampireGuests>().vampireCame(id, money);
  }
  EXPECT_EQ(user().clubTempMoney, 28'456u);
  letIn();
  EXPECT_EQ(vampire()->neutralVampireID, 1u);
  ASSERT_TRUE(game.until([&] { return game.sees("吸血鬼客人将光临本店！"); })) << "the next one waits";
  game.pass(1000);
  EXPECT_EQ(user().clubTempMoney, 28'456u);
  // Whoever is taken off the floor in the middle of it has paid all the same.
  map().removeAllActor();
  fire(EventDef::REMOVE_ALL_DROP);
  // Both brought 23456 + 5000 = 28456. The first has paid its part, so just the second one's 5000
  // is still held.
  EXPECT_EQ(user().clubTempMoney, 5'000u);
  EXPECT_GE(user().clubMoney, before + 23'456u);
  ASSERT_TRUE(game.until([] { return vampire() != nullptr; }, 4)) << "the window goes by itself";
  const Ref<Actor> second = vampire();
  EXPECT_EQ(second->neutralVampireID, 6u);
  // The Ref taken earlier is asked, as vampire() finds nobody once the guest has left the map.
  EXPECT_TRUE(game.until([&] { return !second->getWrapper()->stage(); }, 180)) << "leaves like a guest";
}

TEST_F(Vampires, ComeWhetherOrNotTheirNewsIsHeardAndRead) {
  enter(55555, 19);
  // The star is found while the server still answers as usual; only the click on it meets the
  // trouble.
  const auto star = pleased();
  server().behave(cspkg::CS_CMD_GUEST_SCORE, Manner::Unheard);
  star->onClick();
  game.settle(60);
  server().behave(cspkg::CS_CMD_GUEST_SCORE, Manner::Answering);
  ASSERT_TRUE(game.until([&] { return game.sees("吸血鬼客人将光临本店！"); }));
  EXPECT_EQ(rt::the<VampireGuests>().neutralVampire[0].id, 1u);
  EXPECT_TRUE(balancesAgree(game, 55555));

  // Another window hides the news, and another vampire is announced meanwhile.
  game.settle();
  HudButton::press("group_pingjia");
  game.settle();
  rt::the<VampireGuests>().vampireCame(6, 5000);
  ASSERT_TRUE(game.until([] { return vampire() != nullptr; }));
  EXPECT_EQ(vampire()->neutralVampireID, 1u);
  // Without this, vampire() would go on finding the first one, and letIn would not wait for the
  // second.
  map().removeActorReal(vampire());
  letIn();
  EXPECT_EQ(vampire()->neutralVampireID, 6u);
}

TEST_F(Vampires, WaitForThePlayerToComeHome) {
  enter(55555, 0);
  ASSERT_TRUE(visit(game, 640320008));
  rt::the<VampireGuests>().vampireCame(1, 1000);
  game.pass(5000);
  EXPECT_FALSE(game.sees("吸血鬼客人将光临本店！"));
  ASSERT_TRUE(goHome(game));
  letIn();
}

TEST_F(Vampires, ComeBackWithTheHeartThatNobodyHadTimeToTake) {
  enter(55555, 19);
  collectStar();
  letIn();
  ASSERT_TRUE(game.until([] { return heartOf(vampire()) != nullptr; }));
  ASSERT_TRUE(visit(game, 640320008));
  EXPECT_FALSE(vampire());
  ASSERT_TRUE(goHome(game));
  ASSERT_TRUE(game.until([] { return vampire() && heartOf(vampire()); }));
  heartOf(vampire())->onClick();
  ASSERT_TRUE(game.until([] { return rt::the<VampireGuests>().neutralVampire[0].exp == 1; }));
  ASSERT_TRUE(visit(game, 640320008));
  ASSERT_TRUE(goHome(game));
  // Time enough for a vampire to turn up wrongly before its absence is checked.
  game.pass(5000);
  EXPECT_FALSE(vampire()) << "its heart was taken";
}

TEST_F(Vampires, AreListedBehindTheRatingWhichFollowsEachStar) {
  enter(55555, 18);
  ASSERT_TRUE(game.tap("button_vampire"));
  ASSERT_TRUE(game.until([&] { return game.sees("18/280"); }));
  collectStar();
  // The list is still open from the tap above, so it has to follow the rating without being opened
  // anew.
  EXPECT_TRUE(game.sees("19/280"));
  collectStar();
  letIn();
  ASSERT_TRUE(game.until([&] { return game.sees("今日已邀请"); }));
  game.settle();
  EXPECT_TRUE(game.tap("btn_ok"));
}

// Starts the war through its manager and not through a window, then plays it by taps on the stage.
class VampireWar : public Vampires {
 protected:
  static VampireWarManager& war() { return rt::the<VampireWarManager>(); }
  static std::vector<Ref<Actor>> fighters(bool vampires) {
    std::vector<Ref<Actor>> all;
    for (const auto& person : map().getActorList()) {
      if (person->isVampire() == vampires) all.push_back(person.as<Actor>());
    }
    return all;
  }
  void begin() {
    enter(55555, 0);
    war().startWarReal();
    ASSERT_TRUE(game.until([] { return war().isRunning(); }));
  }
  /// Taps on every vampire, as fast as one can.
  void fight() {
    ASSERT_TRUE(game.until([&] {
      for (const auto& vampire : fighters(true)) {
        // The beaten are passed over, and so are those without a current action, whose bounds the
        // tap needs. They get their turn at a later try, until no timer is left.
        if (vampire->getHP() <= 0 || !vampire->getCurrAction()) continue;
        // The map has to move before the bounds are read, since the tap goes to a point on the
        // stage.
        map().moveActorCenter(*vampire);
        game.tapAt(vampire->getCurrAction()->boundsIn(game.runtime->stage()).centre());
      }
      return war().timerCount() == 0;
    }));
  }
  void expectPeace() {
    EXPECT_TRUE(game.until([] { return !war().isRunning(); }));
    game.settle();
    EXPECT_EQ(InterfaceMgr::g_controller->state(), IController::NORMAL);
    EXPECT_FALSE(game.sees("点击吸血鬼"));
    for (const auto& piece : map().getFurnitureList()) EXPECT_TRUE(piece->visible());
    EXPECT_TRUE(game.until([] { return fighters(false).size() > 2; })) << "guests and staff come again";
    EXPECT_TRUE(game.tap("bottom/button_open"));
    game.settle();
    EXPECT_TRUE(game.tap("bottom/button_close"));
  }
};

TEST_F(VampireWar, IsWonByTappingAndLeavesTheClubAsItWas) {
  begin();
  EXPECT_GE(fighters(true).size(), 1u);
  EXPECT_GE(fighters(false).size(), 1u);
  (void)game.tap("bottom/button_open");
  EXPECT_FALSE(game.control("bottom/button_close")) << "the HUD rests";
  // Either of these two calls might bring the expansion buttons back in the middle of the war.
  fire(EventDef::UPDATE_CLUB_LEVEL);
  g_clubExpand->setExpandBtn();
  EXPECT_FALSE(game.control("button_kuojianright") || game.control("button_kuojianleft"));
  fight();
  ASSERT_TRUE(game.until([&] { return game.sees("获得钞票:+12000"); }));
  EXPECT_TRUE(balancesAgree(game, 55555));
  game.settle();
  ASSERT_TRUE(game.tap("btn_queding"));
  expectPeace();
}

TEST_F(VampireWar, EndsWhateverTheServerSays) {
  enter(55555, 0);
  // Three wars in one sign-in: each can begin only because expectPeace has seen the one before it
  // end completely.
  for (const Manner manner : {Manner::Failing, Manner::Rubbish, Manner::Silent}) {
    SCOPED_TRACE(static_cast<int>(manner));
    server().behave(cspkg::CS_CMD_KILL_EVIL_VAMPIRE, manner);
    war().startWarReal();
    ASSERT_TRUE(game.until([] { return war().isRunning(); }));
    fight();
    EXPECT_TRUE(game.until([&] { return game.sees("没有收到这次战斗的结果"); }));
    EXPECT_FALSE(game.sees("请再试一次")) << "nobody can";
    expectPeace();
    EXPECT_TRUE(balancesAgree(game, 55555));
  }
}

TEST_F(VampireWar, IsLostWhenNobodyHelps) {
  begin();
  ASSERT_TRUE(game.until([&] { return game.sees("挑战失败") || game.sees("挑战成功"); }));
  game.settle();
  // Nobody taps, yet the war may end either way, and each result has its own window with its own
  // button.
  ASSERT_TRUE(game.tap(game.sees("挑战失败") ? "button_ok" : "club_tiaozhenxixuegui/btn_queding"));
  expectPeace();
}

}  // namespace
}  // namespace velora
