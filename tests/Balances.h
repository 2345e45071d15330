#pragma once

// Whether the game and its world agree on what a player has.

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "sandbox/World.h"
#include "tests/Playing.h"

namespace velora {

/// What flies or lies counts with the rest.
inline Playing::Outcome balancesAgree(Playing& game, std::uint32_t account) {
  const GameUser& user = *InterfaceMgr::g_user;
  std::uint32_t money = 0;
  const auto agree = [&] {
    bool same = false;
    game.servers->game.change([&](sandbox::World& world) {
      const sandbox::Player& player = world.player(account);
      money = player.money;
      same = user.clubMoney + user.clubTempMoney == money &&
             user.clubExp + user.clubTempExp == static_cast<int>(player.exp) &&
             user.actorHP == static_cast<int>(player.stamina);
    });
    return same;
  };
  for (int polls = 0; polls < 3; ++polls) {  // drinks may be sold between the answer and the look
    InterfaceMgr::g_client->sendTimerReq();
    if (game.until(agree, 3)) return testing::AssertionSuccess();
  }
  return testing::AssertionFailure() << "the game has " << user.clubMoney << " + " << user.clubTempMoney
                                     << ", the world " << money;
}

}  // namespace velora
