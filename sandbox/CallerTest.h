#pragma once

// For tests: a connection to a stream server without a game, as that of an account which signs in for it.
//
//   Caller<PartyWire> guest(party, accounts, 10001);
//   guest.say(&CSTcpPkgBody::chat, &CSChatUnion::publicChatReq, {.content = "hello"});
//   const auto* line = guest.hears(&CSTcpPkgBody::broadcastEvent, &CSBroadcastEventUnion::publicChatEvent);

#include <gtest/gtest.h>

#include <asio.hpp>
#include <deque>

#include "core/FrameCutter.h"
#include "sandbox/FrameServer.h"

namespace velora::sandbox {

template <class Wire>
class Caller {
 public:
  using Package = typename Wire::Package;

  Caller(FrameServer<Wire>& server, Accounts& accounts, std::uint32_t uin, bool logsIn = true)
      : server_(server) {
    socket_.connect({asio::ip::address_v4::loopback(), server.port()});
    socket_.non_blocking(true);
    socket_.set_option(asio::ip::tcp::no_delay(true));  // what is said arrives before catchUp()
    wire_.setUserInfo(uin, key = server.key().empty() ? accounts.signIn(uin) : server.key());
    if (logsIn) logIn();
  }

  /// Where the protocol has a login.
  void logIn() {
    const auto choose = [](auto& body) {
      if constexpr (requires { body.login; }) return &std::decay_t<decltype(body)>::login;
    };
    Package login;
    if constexpr (!std::is_void_v<decltype(choose(login.body))>) {
      wire::choose(login, choose(login.body)).emplace();
      say(std::move(login));
    }
  }
  /// Returns when the server has done it.
  void say(Package package) {
    wire::makeReady(package);
    const wire::ByteBuffer* frame = wire_.encode(&package);
    ASSERT_TRUE(frame);
    std::error_code gone;
    asio::write(socket_, asio::buffer(frame->bytes().data(), frame->bytes().size()), gone);
    server_.catchUp();
  }
  template <class Body, class Feature, class Cmd, class Member>
  void say(wire::Arm<Feature> Body::*feature, Member Cmd::*member,
           std::type_identity_t<typename Member::Value> value) {
    Package package;
    wire::choose(wire::choose(package, feature).emplace(), member) = std::move(value);
    say(std::move(package));
  }

  /// What has come since it was last asked, in order.
  std::vector<Package> heard() {
    read();
    return std::exchange(packages_, {});
  }
  /// The next of these that has come; what came before it is forgotten. There until the next call.
  template <class Body, class Feature, class Cmd, class Member>
  const typename Member::Value* hears(wire::Arm<Feature> Body::*feature, Member Cmd::*member) {
    read();
    for (std::size_t i = 0; i < packages_.size(); ++i) {
      const Feature* package = wire::chosen(packages_[i], feature);
      if (!package || !wire::chosen(*package, member)) continue;
      last_ = std::move(packages_[i]);
      packages_.erase(packages_.begin(), packages_.begin() + static_cast<std::ptrdiff_t>(i) + 1);
      return wire::chosen(*wire::chosen(last_, feature), member);
    }
    return nullptr;
  }
  /// Whether the server has ended the connection.
  bool ended() {
    read();
    return ended_;
  }
  void hangUp() {
    socket_.close();
    server_.catchUp();
  }

  std::string key;                  // of the session
  std::optional<int> stopped;       // why the server ended it, if it said so
  std::vector<std::string> toKeys;  // the keys in the frames that have come

 private:
  void read() {
    server_.catchUp();
    std::array<std::uint8_t, 4096> bytes;
    std::error_code error;
    while (const std::size_t size = socket_.read_some(asio::buffer(bytes), error)) {
      EXPECT_TRUE(cutter_.take({bytes.data(), size}, [this](rt::ByteView frame) { take(frame); }));
    }
    ended_ = error && error != asio::error::would_block;
  }
  void take(rt::ByteView bytes) {
    typename Wire::Frame frame;
    wire::ByteBuffer buffer(bytes);
    ASSERT_EQ(frame.decode(buffer), 0);
    toKeys.push_back(Wire::user(frame).KXUserSimple->SKey);
    if (const int* why = stopOf(frame)) {
      stopped = *why;
    } else {
      packages_.push_back(std::move(Wire::body(frame)));
    }
  }
  static const int* stopOf(const rtppkg::TcpWebPkg& frame) {
    const auto* stop = wire::chosen(frame.tcpHead, &rtppkg::TcpWebExt::StopExt);
    return stop ? &stop->Reason : nullptr;
  }
  static const int* stopOf(const chatsvrpkg::ChatSvrWebPkg& frame) {
    const auto* stop = wire::chosen(frame.chatSvrHead, &chatsvrpkg::ChatSvrWebExt::StopExt);
    return stop ? &stop->Reason : nullptr;
  }
  static const int* stopOf(const rmpkg::RmSrvTcpPkg& frame) {
    const auto* stop = wire::chosen(frame.Head, &rmpkg::RmSrvTcpExt::StopExt);
    return stop ? &stop->Reason : nullptr;
  }

  FrameServer<Wire>& server_;
  asio::io_context io_;
  asio::ip::tcp::socket socket_{io_};
  FrameWrapper<Wire> wire_;
  FrameCutter cutter_;
  std::vector<Package> packages_;
  Package last_;
  bool ended_ = false;
};

}  // namespace velora::sandbox
