#pragma once

// A stream server of one protocol. What it answers stands in sandbox/answers/, as for the game server
// (Answers.h); this knows whose each connection is.
//
// A connection belongs to the account of its first frame, as long as the session key holds. The account's
// line is its connection with the latest login; an earlier one ends. Every package is written anew for
// its receiver, whose game takes account and key from it.
//
// A server with a key of its own takes that from every game, in place of the login's.

#include "sandbox/Accounts.h"
#include "sandbox/Answers.h"
#include "sandbox/GameServer.h"
#include "sandbox/Lines.h"

namespace velora::sandbox {

template <class Wire>
class FrameServer {
 public:
  FrameServer(const Accounts& accounts, GameServer& game, std::string key = {});

  std::uint16_t port() const { return server_.port(); }
  const std::string& key() const { return key_; }
  void catchUp() { server_.catchUp(); }

 private:
  using Line = typename Lines<Wire>::Line;

  void take(const StreamServer::Ref& session, rt::ByteView frame);
  void logIn(World& world, const Line& line);
  void hangUp(const StreamServer::Ref& session);

  const Accounts& accounts_;
  GameServer& game_;
  const std::string key_;                              // empty: that of each login
  std::map<StreamServer::Ref, std::uint32_t> owners_;  // of connections that have said something
  StreamServer server_;                                // last: its thread uses the others
};

}  // namespace velora::sandbox
