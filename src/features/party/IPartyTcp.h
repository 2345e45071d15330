#pragma once

// The connection to the party-room server: what is asked there, and what it says.
//
//   PartyTcp::send(&CSTcpPkgBody::dice, &CSDiceCmd::challengeReq, {.beChallengedUin = uin, .wineType = 2});
//   PartyTcp::on(scope_, &CSTcpPkgBody::dice, &CSDiceCmd::beginRsp,
//                [this](const auto& duel) { show(duel); });
//
// There is one connection, and PartySession says where it leads. Nothing is sent while there is none, nothing
// is queued, and no request has an answer of its own: whatever the server says comes to all who listen for
// it, in the order in which they began. A refusal comes as a CSErrorPkg, whose text PartyTexts.h shows.

#include <functional>
#include <string>

#include "app/ServerLink.h"
#include "base/Signal.h"
#include "wire/Record.h"
#include "wire/party.schema.h"

namespace velora {

class PartyTcp {
 public:
  static PartyTcp& instance() { return rt::the<PartyTcp>(); }

  // --- the connection ---

  /// Connects, says who the player is, and calls. With a connection it calls at once. An attempt that is
  /// still under way ends with the next one, and its call never comes.
  void startConnect(const Servers::Address& server, std::function<void()> connected);
  bool isConnected() const { return link_.isConnected(); }
  /// Without a word to anybody.
  void disconnect();
  /// The connection has ended, or could not be made.
  Signal<LinkEnd> ended;

  // --- what is said ---

  template <class Family, class Cmd, class Request>
  static void send(wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Request Cmd::*request,
                   typename Request::Value value = {}) {
    instance().link_.send(family, request, std::move(value));
  }
  /// A family that is a single record.
  template <class Family>
  static void send(wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Family value = {}) {
    rtppkg::CSTcpPkg package;
    wire::choose(package, family) = std::move(value);
    instance().link_.send(package);
  }

  /// Calls with this member of a family whenever it comes.
  template <class Family, class Cmd, class Member, class Call>
  static Subscription on(Scope& scope, wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Member Cmd::*member,
                         Call call) {
    return on(scope, family, [member, call = std::move(call)](const Family& package) mutable {
      if (const auto* value = wire::chosen(package, member)) call(*value);
    });
  }
  /// The same for a whole family.
  template <class Family, class Call>
  static Subscription on(Scope& scope, wire::Arm<Family> rtppkg::CSTcpPkgBody::*family, Call call) {
    return instance().said_.listen(scope,
                                   [family, call = std::move(call)](const rtppkg::CSTcpPkg& package) mutable {
                                     if (const auto* value = wire::chosen(package, family)) call(*value);
                                   });
  }

 private:
  void signIn();
  void take(const rtppkg::CSTcpPkg& package);
  void end(LinkEnd how);

  std::function<void()> whenConnected_;
  Signal<const rtppkg::CSTcpPkg&> said_;
  ServerLink<TcpJVTUtil> link_{
      &Servers::party,
      {.onConnected = [this] { signIn(); },
       .onSaid = [this](const rtppkg::CSTcpPkg& package) { take(package); },
       .onEnded = [this](LinkEnd how) { end(how); }},
      GameSocket::Pending::Hidden};  // PartySession says that the player is on the way
};

}  // namespace velora
