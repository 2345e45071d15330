#pragma once

// The connection to the room manager, the server that lists party rooms: a question and its answer.
//
//   link_.ask(scope_, &CSRoomPkgBody::roomQuery, &RoomQueryUnion::roomQueryReq, {.roomId = id},
//             &RoomQueryUnion::roomQueryRep, [this](const RoomQueryRep* found) { ... });
//
// There is always one call, with none when there is no answer, unless the scope ends before. It connects when
// something is asked. Answers come in the order of the questions, without naming them, so one that is late
// could be taken for another: after 15 s without any the connection ends, and all who wait have none.

#include <deque>
#include <functional>

#include "app/ServerLink.h"
#include "wire/Record.h"
#include "wire/rooms.schema.h"

namespace velora {

class RoomLink {
 public:
  template <class Family, class Cmd, class Request, class Reply, class Call>
  void ask(Scope& scope, wire::Arm<Family> rmpkg::CSRoomPkgBody::*family, Request Cmd::*request,
           std::type_identity_t<typename Request::Value> value, Reply Cmd::*reply, Call call) {
    rmpkg::RMSRV_CSPkg question;
    wire::choose(wire::choose(question, family).emplace(), request) = std::move(value);
    ask<typename Reply::Value>(
        scope, std::move(question),
        [family, reply](const rmpkg::RMSRV_CSPkg& answer) {
          const Family* package = wire::chosen(answer, family);
          return package ? wire::chosen(*package, reply) : nullptr;
        },
        std::move(call));
  }
  /// Where the party servers are.
  template <class Call>
  void askServers(Scope& scope, Call call) {
    rmpkg::RMSRV_CSPkg question;
    wire::choose(question, &rmpkg::CSRoomPkgBody::tzoneListReq) = 0;
    ask<rmpkg::ServerList>(
        scope, std::move(question),
        [](const rmpkg::RMSRV_CSPkg& answer) {
          return wire::chosen(answer, &rmpkg::CSRoomPkgBody::tzoneListRep);
        },
        std::move(call));
  }

  /// Hangs up as soon as nobody waits any more.
  void release();

 private:
  struct Question {
    rmpkg::RMSRV_CSPkg package;
    std::function<bool(const rmpkg::RMSRV_CSPkg&)> isAnswer;
    std::function<void(const rmpkg::RMSRV_CSPkg*)> answer;
  };
  template <class Reply, class Find, class Call>
  void ask(Scope& scope, rmpkg::RMSRV_CSPkg question, Find find, Call call) {
    const std::function<void(const Reply*)> guarded = scope.guard(std::move(call));
    ask({std::move(question), [find](const rmpkg::RMSRV_CSPkg& said) { return find(said) != nullptr; },
         [find, guarded](const rmpkg::RMSRV_CSPkg* said) { guarded(said ? find(*said) : nullptr); }});
  }
  void ask(Question question);
  void await();
  void fail();
  void take(const rmpkg::RMSRV_CSPkg& package);

  bool released_ = false;
  std::deque<Question> waiting_;
  Subscription patience_;
  ServerLink<RmSrvTcpJVTUtil> link_{&Servers::rooms,
                                    {.onConnected =
                                         [this] {
                                           for (Question& each : waiting_) link_.send(each.package);
                                         },
                                     .onSaid = [this](const auto& package) { take(package); },
                                     .onEnded = [this](LinkEnd) { fail(); }},
                                    GameSocket::Pending::Hidden};  // whoever asks shows that they wait
  Scope scope_;
};

}  // namespace velora
