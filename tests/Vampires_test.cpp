// Vampires as the player meets them: they are announced, come in, drink, pay, show a heart and grow; and they
// fight. Whatever becomes of the answers, game and world agree.

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/guests/EvaluationIcon.h"
#include "features/vampires/VampireExpIcon.h"
#include "sandbox/Answers.h"
#include "shell/Drops.h"
#include "tests/Playing.h"

namespace velora {
namespace {

using Manner = sandbox::GameServer::Manner;

class Vampires : public testing::Test {
 protected:
  static GameUser& user() { return *InterfaceMgr::g_user; }
  static GameMap& map() { return *InterfaceMgr::g_map; }
  sandbox::GameServer& server() { return game.servers->game; }
  void change(std::uint32_t account, const std::function<void(sandbox::Player&)>& change) {
    server().change([&](sandbox::World& world) { change(world.player(account)); });
  }
  void closeBoxes() {
    while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  }

  static Ref<Actor> vampire() {
    for (const auto& person : map().getActorList()) {
      if (const auto actor = person.as<Actor>(); actor && actor->neutralVampireID != 0) return actor;
    }
    return nullptr;
  }
  static Ref<VampireExpIcon> heart() {
    const auto guest = vampire();
    return guest && guest->getHeadIcon() ? guest->getHeadIcon().as<VampireExpIcon>() : nullptr;
  }
  /// The star that the day's rating still needs.
  void collectStar() {
    const int rating = user().evaluation;
    Ref<EvaluationIcon> star;
    ASSERT_TRUE(game.until([&] {
      for (const auto& person : map().getActorList()) {
        const auto guest = person.as<Actor>();
        if (guest && guest->getHeadIcon()) star = guest->getHeadIcon().as<EvaluationIcon>();
        if (star) return true;
      }
      return false;
    }));
    star->onClick();
    ASSERT_TRUE(game.until([&] { return user().evaluation > rating; }));
  }
  void enter(std::uint32_t account, std::uint32_t rating) {
    ASSERT_TRUE(game.enterClub(std::to_string(account)));
    closeBoxes();
    change(account, [rating](sandbox::Player& player) {
      player.score = rating;
      player.stamina = 60;
    });
    InterfaceMgr::g_client->sendTimerReq();
    game.settle();
  }
  /// Who has been announced comes in.
  void letIn() {
    ASSERT_TRUE(game.until([&] { return game.sees("吸血鬼客人将光临本店！"); }));
    game.settle();
    ASSERT_TRUE(game.tap("VampireWelcomeWindow/btn_close"));
    ASSERT_TRUE(game.until([] { return vampire() != nullptr; }));
  }

  /// What flies or lies counts with the rest: game and world have the same.
  void expectAgreement(std::uint32_t account) {
    const auto agree = [&] {
      bool same = false;
      change(account, [&](sandbox::Player& player) {
        same = user().clubMoney + user().clubTempMoney == player.money &&
               user().clubExp + user().clubTempExp == static_cast<int>(player.exp) &&
               user().actorHP == static_cast<int>(player.stamina);
      });
      return same;
    };
    for (int polls = 0; polls < 3; ++polls) {
      InterfaceMgr::g_client->sendTimerReq();
      if (game.until(agree, 3)) return;
    }
    ADD_FAILURE() << "the game has " << user().clubMoney << " + " << user().clubTempMoney;
  }

  Playing game;
};

TEST_F(Vampires, DrinkAllThereIsPayAndGrow) {
  enter(55555, 19);
  collectStar();
  const std::uint32_t spends = user().currAddMoneyByConsumeWine;
  EXPECT_GT(spends, 1000u);
  EXPECT_GE(user().clubTempMoney, spends) << "not in hand yet";
  letIn();
  EventCenter::instance().fireAction({}, EventDef::GENERATOR_GUEST_STOP);
  expectAgreement(55555);

  // Every drink in turn, a second for each.
  std::vector<int> orders;
  ASSERT_TRUE(game.until([&] {
    const auto guest = vampire();
    if (guest && guest->buyWine && (orders.empty() || orders.back() != guest->buyWine->id)) {
      orders.push_back(guest->buyWine->id);
    }
    return heart() != nullptr;
  }));
  std::vector<int> drinks;
  for (const auto& drink : InterfaceMgr::g_clubWine->drinks()) drinks.push_back(drink.id);
  EXPECT_EQ(orders, drinks);
  EXPECT_TRUE(game.until([] { return rt::the<Drops>().count() == 0; }, 15)) << "comes by itself";
  expectAgreement(55555);

  // Its heart, after all that can go wrong.
  for (const Manner manner : {Manner::Failing, Manner::Silent, Manner::Answering}) {
    const auto icon = heart();
    ASSERT_TRUE(icon) << static_cast<int>(manner);
    server().behave(cspkg::CS_CMD_GUEST_SCORE, manner);
    icon->onClick();
    icon->onClick();
    game.settle(60);
    closeBoxes();
  }
  EXPECT_FALSE(heart());
  EXPECT_EQ(user().neutralVampire[0].exp, 1u);
  EXPECT_TRUE(game.until([] { return vampire() == nullptr; }, 120)) << "leaves like a guest";
  expectAgreement(55555);
}

}  // namespace
}  // namespace velora
