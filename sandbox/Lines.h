#pragma once

// What the world's features say to players who are connected to a stream server: party rooms, chat or room
// manager. Each protocol has its own, found like a feature:
//
//   world().the<Lines<PartyWire>>().tell(uin, &CSTcpPkgBody::room, &CSRoomUnion::enterRoomRsp,
//                                        {.roomData = data});
//
// A player's line is the connection with the latest login. While a request is being answered, it is the one
// that the request came by: so whoever asks without a login is answered, too.
//
// Everything leaves when the step is kept, in the order in which it was said.

#include <map>

#include "features/party/codes.schema.h"
#include "sandbox/StreamServer.h"
#include "sandbox/World.h"
#include "wire/TcpJVTUtil.h"

namespace velora::sandbox {

/// Why a server ends a connection, in all three protocols.
enum class Stop {
  Silent = rtppkg::TWEB_ERR_IDLE_CLOSE,
  Full = rtppkg::TWEB_ERR_MAX_CONN,
  SignedInElsewhere = rtppkg::TWEB_ERR_AUTH_FAIL,
};

template <class Wire>
class Lines {
 public:
  using Package = typename Wire::Package;

  Lines() = default;
  explicit Lines(World& world) : world_(&world) {}
  virtual ~Lines() = default;

  bool has(std::uint32_t uin) const { return lineOf(uin) != nullptr; }
  /// When the game was heard last, in seconds of the world; 0 for who has no line.
  std::uint32_t heard(std::uint32_t uin) const {
    const Line* line = lineOf(uin);
    return line ? line->heard : 0;
  }

  /// Nothing happens for who has no line.
  void tell(std::uint32_t uin, Package package) {
    const Line* line = lineOf(uin);
    if (!line) return;
    world_->whenKept([to = *line, package = std::move(package)]() mutable { send(to, package); });
  }
  /// The same to several.
  void tell(const std::vector<std::uint32_t>& uins, Package package) {
    std::vector<Line> to;
    for (const std::uint32_t uin : uins) {
      if (const Line* line = lineOf(uin)) to.push_back(*line);
    }
    if (to.empty()) return;
    world_->whenKept([to = std::move(to), package = std::move(package)]() mutable {
      for (const Line& each : to) send(each, package);
    });
  }
  template <class Body, class Feature, class Cmd, class Member>
  void tell(std::uint32_t uin, wire::Arm<Feature> Body::*feature, Member Cmd::*member,
            std::type_identity_t<typename Member::Value> value) {
    if (!has(uin)) return;
    Package package;
    wire::choose(wire::choose(package, feature).emplace(), member) = std::move(value);
    tell(uin, std::move(package));
  }

  /// Ends a player's connection behind all that was said. The game is told why.
  void end(std::uint32_t uin, Stop why) {
    const Line* line = lineOf(uin);
    if (line) world_->whenKept([to = *line, why] { stop(to, why); });
  }

  std::uint16_t port = 0;  // of the server, on this machine

  // --- for the server ---

  struct Line {
    std::uint32_t uin = 0;
    std::string key;
    StreamServer::Ref session;
    std::uint32_t heard = 0;
  };
  static void send(const Line& to, Package& package);
  static void stop(const Line& to, Stop why);

  std::map<std::uint32_t, Line> open;  // by account
  const Line* asking = nullptr;        // whose request is being answered

 private:
  const Line* lineOf(std::uint32_t uin) const {
    if (asking && asking->uin == uin) return asking;
    const auto found = open.find(uin);
    return found == open.end() ? nullptr : &found->second;
  }

  World* world_ = nullptr;
};

}  // namespace velora::sandbox
