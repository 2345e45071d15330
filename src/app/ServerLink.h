#pragma once

// The game's connection to one of the stream servers: party rooms, chat or room manager.
//
//   ServerLink<ChatJVTUtil> link_{&Servers::chat, {.onConnected = [this] { sayHello(); },
//                                                  .onSaid = [this](const auto& package) { take(package); },
//                                                  .onEnded = [this](LinkEnd how) { tell(how); }}};
//   link_.connect();
//   link_.send(&CSChatSvrPkgBody::shake, &CSShakeUnion::chatReq, {.content = "Hi", .toUin = uin});
//
// When the address that it is given fails, it tries the usual one; together they have 15 s. An end is told
// once, and nothing is called after disconnect().

#include <functional>

#include "app/Servers.h"
#include "core/GameSocket.h"
#include "wire/TcpJVTUtil.h"

namespace velora {

enum class LinkEnd {
  NotReached,
  Closed,     // by the server, or on the way
  Full,       // the server takes nobody else
  Elsewhere,  // the account has signed in on another device
};

/// `Wrapper` is the one of the server's protocol, such as TcpJVTUtil.
template <class Wrapper>
class ServerLink : private ITcpHandler {
 public:
  static constexpr int kPatience = 15'000;  // ms
  using Package = typename Wrapper::Package;
  struct Events {
    std::function<void()> onConnected = {};
    std::function<void(const Package&)> onSaid = {};
    std::function<void(LinkEnd)> onEnded = {};
  };

  ServerLink(Servers::Address Servers::*usual, Events events,
             GameSocket::Pending pending = GameSocket::Pending::Shown)
      : usual_(usual), events_(std::move(events)), socket_(*this, pending) {}

  /// As the player. A connection that there is ends without a word.
  void connect(const Servers::Address& server);
  void connect() { connect(Servers::current().*usual_); }
  /// Whether the player sees the next attempt.
  void setPending(GameSocket::Pending pending) { socket_.setPending(pending); }
  void disconnect();
  bool isConnecting() const { return patience_.active(); }
  bool isConnected() const { return socket_.connected(); }

  /// False when there is no connection, or no room for the package in a frame.
  bool send(Package& package);
  template <class Body, class Family, class Cmd, class Member>
  bool send(wire::Arm<Family> Body::*family, Member Cmd::*member,
            std::type_identity_t<typename Member::Value> value = {}) {
    Package package;
    wire::choose(wire::choose(package, family).emplace(), member) = std::move(value);
    return send(package);
  }

 private:
  void onServerMsg(rt::ByteView frame) override;
  void onConnected() override;
  void onClosed() override { end(LinkEnd::Closed); }
  void onFailed() override { end(LinkEnd::Closed); }
  void onConnectFailed() override;
  void end(LinkEnd how);

  Servers::Address Servers::*const usual_;
  const Events events_;
  Subscription patience_;  // with an attempt
  GameSocket socket_;
  Scope scope_;
};

}  // namespace velora
