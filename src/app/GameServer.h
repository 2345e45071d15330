#pragma once

// Asking the game server.
//
//   ask(scope_, &CSPkgBody::message, &CSMessageCmd::delFrdMsgReq, {.type = type, .index = index},
//       &CSMessageCmd::delFrdMsgRsp, [this](const std::uint32_t* result) {
//         unlockButtons();
//         if (result && *result == 0) remove(index);
//       });
//
// One names the feature's package, the member of its union that is asked with, its value, and the member that
// brings the answer. Lists count themselves. The call gets that member, or none. Who has to know why there is
// none takes a second argument, how the request ended:
//
//   [this](const CSDealRsp* deal, ServerReply::End end) { ... }
//
// Answered without the member means that the server said something else, mostly that it refuses. Who needs
// that in detail leaves the answer's member out and gets the feature's whole package.
//
// Every request ends in exactly one call, whatever becomes of it, unless its scope ends first. What a screen
// locks while it waits is unlocked there. The server's verdict that a player cheats is told here, once for
// all. The trace names the line that asked.

#include <functional>
#include <source_location>
#include <type_traits>

#include "base/Scope.h"
#include "runtime/files/Bytes.h"
#include "wire/game.schema.h"

namespace velora {

struct ServerReply {
  enum class End {
    Answered,    // a package for the command that was asked
    Failed,      // the server could not do it
    Cheater,     // the server takes the player for a cheater
    Unreadable,  // not a package, one for another command, or one without what it says it holds
    NotSent,     // the server could not be reached, or the request could not be written
    Lost,        // no answer in time
  };
  End end = End::Lost;
  cspkg::CSPkg package = {};
  rt::Bytes body = {};  // the whole answer; the tables stand behind its package

  bool answered() const { return end == End::Answered; }
};

/// Whether the server may have done it although no answer says so. Then ask how things stand
/// (GameManager::askOwned()) before anything is sent again.
inline bool mayBeDone(ServerReply::End end) {
  return end == ServerReply::End::Lost || end == ServerReply::End::Unreadable;
}

/// An empty package for a command (CS_CMD_).
cspkg::CSPkg command(int cmd);

/// Sends a whole package. ask() below is shorter for nearly everything.
void askServer(Scope& scope, cspkg::CSPkg package, std::function<void(const ServerReply&)> done,
               std::source_location from = std::source_location::current());

/// A package that asks for something.
template <class Feature, class Cmd, class Request>
cspkg::CSPkg packageOf(wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request,
                       typename Request::Value value) {
  cspkg::CSPkg package;
  wire::choose(wire::choose(package, feature).emplace(), request) = std::move(value);
  return wire::makeReady(package);
}

/// Calls `done` with the feature's whole package, or none.
template <class Feature, class Cmd, class Request, class Done>
void ask(Scope& scope, wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request,
         std::type_identity_t<typename Request::Value> value, Done done,
         std::source_location from = std::source_location::current()) {
  askServer(
      scope, packageOf(feature, request, std::move(value)),
      [feature, done = std::move(done)](const ServerReply& reply) mutable {
        const Feature* answer = reply.answered() ? wire::chosen(reply.package, feature) : nullptr;
        if constexpr (std::is_invocable_v<Done, const Feature*, ServerReply::End>) {
          done(answer, reply.end);
        } else {
          done(answer);
        }
      },
      from);
}

/// Calls `done` with the member that answers, or none.
template <class Feature, class Cmd, class Request, class Answer, class Done>
void ask(Scope& scope, wire::Arm<Feature> cspkg::CSPkgBody::*feature, Request Cmd::*request,
         std::type_identity_t<typename Request::Value> value, Answer Cmd::*answer, Done done,
         std::source_location from = std::source_location::current()) {
  using Value = typename Answer::Value;
  ask(
      scope, feature, request, std::move(value),
      [answer, done = std::move(done)](const Feature* package, ServerReply::End end) mutable {
        const Value* value = package ? wire::chosen(*package, answer) : nullptr;
        if constexpr (std::is_invocable_v<Done, const Value*, ServerReply::End>) {
          done(value, end);
        } else {
          done(value);
        }
      },
      from);
}

}  // namespace velora
