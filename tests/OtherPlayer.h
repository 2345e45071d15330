#pragma once

// Another player on a game's servers, without a game: a bare connection with a session of its own, which can
// ask the game server for anything.
//
//   OtherPlayer neighbour(*game.servers, 640320001);
//   const auto club = neighbour.ask(&CSPkgBody::club, &CSClubUnion::clubReq, {}, &CSClubUnion::clubRes);
//
// No time of the game passes meanwhile. What changes for the game's player by it comes with the next poll or
// answer.

#include <optional>

#include "app/GameServer.h"
#include "sandbox/Sandbox.h"
#include "wire/JVTUtil.h"

namespace velora {

class OtherPlayer {
 public:
  OtherPlayer(sandbox::Sandbox& servers, std::uint32_t uin);

  /// The whole answer; none when the server did not take the player for one of its own.
  std::optional<cspkg::CSPkg> ask(cspkg::CSPkg package);

  /// The member that answers, or none when something else came.
  template <class Feature, class Cmd, class Request, class Answer>
  std::optional<typename Answer::Value> ask(wire::Arm<Feature> cspkg::CSPkgBody::*feature,
                                            Request Cmd::*request,
                                            std::type_identity_t<typename Request::Value> value,
                                            Answer Cmd::*answer) {
    const auto package = ask(packageOf(feature, request, std::move(value)));
    const Feature* answered = package ? wire::chosen(*package, feature) : nullptr;
    const auto* member = answered ? wire::chosen(*answered, answer) : nullptr;
    return member ? std::optional(*member) : std::nullopt;
  }

 private:
  const std::string address_;
  JVTUtil wire_;
};

}  // namespace velora
