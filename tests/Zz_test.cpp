/*
 * Plays two scenes in a club, a vampire guest's visit and a vampire war, and saves pictures of
 * their stages under /tmp/s. Each test waits for a game state, lets some time pass, then saves.
 * Only entering the club is asserted; the rest shows in the pictures.
 */
#include "app/GameManager.h"
#include "app/GameUser.h"
#include "club/GameMap.h"
#include "features/vampires/VampireExpIcon.h"
#include "features/vampires/VampireGuests.h"
#include "features/vampires/VampireWarManager.h"
#include "tests/Playing.h"
namespace velora {
namespace {
TEST(Zz, Look) {
  Playing game;
  // A failure ends the test here, before the code below uses the user and map.
  ASSERT_TRUE(game.enterClub("55555"));
  while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  GameUser& user = *InterfaceMgr::g_user;
  user.currAddMoneyByConsumeWine = 123456;
  rt::the<VampireGuests>().invite(1);
  game.settle();
  game.tap("VampireWelcomeWindow/btn_close");
  // Searches the map anew at each call; the result is null while no actor has a nonzero
  // neutralVampireID.
  const auto vampire = [] {
    for (const auto& p : InterfaceMgr::g_map->getActorList())
      if (p.as<Actor>()->neutralVampireID) return p.as<Actor>();
    return Ref<Actor>();
  };
  game.until([&] { return vampire() != nullptr; });
  game.pass(500);
  game.save("/tmp/s/z1.png", 1280, 720);
  game.until([&] { return vampire()->buyWine.has_value(); });
  game.pass(1500);
  game.save("/tmp/s/z2.png", 1280, 720);
  game.pass(3000);
  game.save("/tmp/s/z3.png", 1280, 720);
  game.until([&] {
    auto v = vampire();
    return v->getHeadIcon() && v->getHeadIcon().as<VampireExpIcon>();
  });
  game.pass(700);
  game.save("/tmp/s/z4.png", 1280, 720);
}
TEST(Zz, War) {
  Playing game;
  ASSERT_TRUE(game.enterClub("55555"));
  while (game.control("button_ok") && game.tap("button_ok")) game.settle();
  rt::the<VampireWarManager>().startWarReal();
  game.until([] { return rt::the<VampireWarManager>().isRunning(); });
  for (int i = 0; i < 4; ++i) {
    // The waits add up to 900, 3400, 5900 and 8400 for w0 to w3.
    game.pass(i ? 2500 : 900);
    game.save("/tmp/s/w" + std::to_string(i) + ".png", 1280, 720);
  }
  game.until([] { return !rt::the<VampireWarManager>().isRunning(); }, 60);
  game.pass(1500);
  game.save("/tmp/s/w4.png", 1280, 720);
}
}  // namespace
}  // namespace velora
