#pragma once

// Asking the game server.
//
//   cspkg::CSPkg package = command(cspkg::CS_CMD_HIRE);
//   package.body.hire.emplace() = ...;
//   askServer(scope_, package, [this](const ServerReply& reply) {
//     unlockButtons();
//     if (reply.answered()) use(*reply.package.body.hire);
//   }, "HireManager:sendHire");
//
// Every request ends in exactly one reply, whatever becomes of it, unless its scope ends first. What a screen
// locks while it waits is unlocked there. The server's verdict that a player cheats is told here, once for
// all.

#include <functional>
#include <string>

#include "base/Scope.h"
#include "runtime/files/Bytes.h"
#include "wire/game.schema.h"

namespace velora {

struct ServerReply {
  enum class End {
    Answered,    // a package for the command that was asked
    Failed,      // the server could not do it
    Cheater,     // the server takes the player for a cheater
    Unreadable,  // not a package, or one for another command
    NotSent,     // the server could not be reached, or the request could not be written
    Lost,        // no answer in time
  };
  End end = End::Lost;
  cspkg::CSPkg package = {};
  rt::Bytes body = {};  // the whole answer; the tables stand behind its package

  bool answered() const { return end == End::Answered; }
};

/// An empty package for a command (CS_CMD_).
cspkg::CSPkg command(int cmd);

void askServer(Scope& scope, cspkg::CSPkg package, std::function<void(const ServerReply&)> done,
               const std::string& description);

}  // namespace velora
