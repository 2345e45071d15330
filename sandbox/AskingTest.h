#pragma once

// For tests of what the game server answers: a server whose world is kept in a file, and player 10001, who is
// signed in and asks it over the network as the game does.

#include <gtest/gtest.h>

#include "app/GameServer.h"
#include "core/NetClient.h"
#include "runtime/TestRuntime.h"
#include "sandbox/GameServer.h"
#include "sandbox/Tables.h"
#include "wire/JVTUtil.h"

namespace velora::sandbox {

class AskingTest : public testing::Test {
 protected:
  AskingTest() {
    NetClient::instance().setServerIP(server.address());
    JVTUtil::instance().setUserInfo(10001, accounts.signIn(10001));
  }

  /// The member that answers a request; none when something else came, and `end` tells how it ended.
  template <class Feature, class Cmd, class Request, class Answer>
  std::optional<typename Answer::Value> answer(wire::Arm<Feature> cspkg::CSPkgBody::*feature,
                                               Request Cmd::*request,
                                               std::type_identity_t<typename Request::Value> value,
                                               Answer Cmd::*answer) {
    std::optional<typename Answer::Value> answered;
    std::optional<ServerReply::End> ended;
    ask(scope, feature, request, std::move(value), answer,
        [&](const typename Answer::Value* given, ServerReply::End how) {
          if (given) answered = *given;
          ended = how;
        });
    // However busy the machine is, the game's time stands still until the answer is there.
    for (int i = 0; i < 1000 && !ended && !server.silent(); ++i) {
      game.runtime.http().wait(20);
      game.runtime.http().poll();
    }
    EXPECT_TRUE(game.until([&] { return ended.has_value(); }));
    end = ended.value_or(ServerReply::End::Lost);
    return answered;
  }

  /// The player as the world has them now.
  Player player() {
    std::optional<Player> found;
    server.change([&](World& world) { found = world.player(10001); });
    return *found;
  }
  void change(const std::function<void(Player&)>& change) {
    server.change([&](World& world) { change(world.player(10001)); });
  }

  rt::TemporaryFolder folder;
  rt::ManualClock clock;
  Accounts accounts;
  GameServer server{accounts, clock, dataFolder(), folder.path() / "world.db"};
  rt::TestRuntime game;
  Scope scope;
  ServerReply::End end = ServerReply::End::Lost;
};

}  // namespace velora::sandbox
