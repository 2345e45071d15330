#pragma once

// Whether the game and its world agree on what a player has.
//
// Guests buy drinks all the time, in the world by rule and on the screen by chance. So the two are compared in
// the moment in which the world has told how things stand, before anybody can pay.

#include "app/GameManager.h"
#include "app/GameUser.h"
#include "sandbox/World.h"
#include "tests/Playing.h"
#include "wire/codes.schema.h"

namespace velora {

/// What flies or lies counts with the rest. `isSame` may compare more.
inline Playing::Outcome balancesAgree(Playing& game, std::uint32_t account,
                                      const std::function<bool(sandbox::World&)>& isSame = {}) {
  const GameUser& user = *InterfaceMgr::g_user;
  std::uint32_t money = 0;
  constexpr int kPolls = 3;  // something else may be changed by itself meanwhile
  for (int polls = 0; polls < kPolls; ++polls) {
    game.settle();
    // This one is answered, and waited for, also when the server has kept silent before.
    game.servers->game.behave(cspkg::CS_CMD_ON_TIMER_EVENT, sandbox::GameServer::Manner::Answering);
    InterfaceMgr::g_client->sendTimerReq();
    game.hear();
    bool same = false;
    game.servers->game.change([&](sandbox::World& world) {
      const sandbox::Player& player = world.player(account);
      money = player.money;
      same = user.clubMoney + user.clubTempMoney == money &&
             user.clubExp + user.clubTempExp == static_cast<int>(player.exp) &&
             user.actorHP == static_cast<int>(player.stamina) && (!isSame || isSame(world));
    });
    if (same) return testing::AssertionSuccess();
  }
  return testing::AssertionFailure() << "the game has " << user.clubMoney << " + " << user.clubTempMoney
                                     << ", the world " << money;
}

}  // namespace velora
