#pragma once

// One connection to the party-room, chat or room-manager server.
//
// Its handler gets whole frames and what becomes of the connection: every end is told, and which one it was.
// What the player reads of it is the handler's. While it connects, the pending window is shown, unless nobody
// waits for it; it goes when the connection stands, has failed or is given up. After a failure the handler
// may try again with retryConnect(), as often as it likes: retried() tells a first failure from a later one.

#include "core/FrameCutter.h"
#include "runtime/net/Tcp.h"

namespace velora {

class ITcpHandler {
 public:
  virtual ~ITcpHandler() = default;
  /// One whole frame. The bytes are there until it returns.
  virtual void onServerMsg(rt::ByteView frame) = 0;
  virtual void onConnected() = 0;
  /// The server closed the connection.
  virtual void onClosed() = 0;
  /// The connection stood, and broke.
  virtual void onFailed() = 0;
  /// The connection could not be made.
  virtual void onConnectFailed() = 0;
};

/// What the player sees of a connection. The game's screens fill it in.
struct ConnectionNotices {
  std::function<void(const std::string& tip)> showPending;
  std::function<void()> hidePending;
};

class GameSocket {
 public:
  enum class Pending { Shown, Hidden };
  explicit GameSocket(ITcpHandler& handler, Pending pending = Pending::Shown)
      : handler_(handler), shows_(pending == Pending::Shown) {}
  ~GameSocket() { close(); }
  GameSocket(const GameSocket&) = delete;
  GameSocket& operator=(const GameSocket&) = delete;

  bool connected() const { return connection_ && connection_->connected(); }
  /// For the next connection.
  void setPending(Pending pending) { shows_ = pending == Pending::Shown; }
  void connectByHost(const std::string& strHost, std::uint16_t nPort);
  void retryConnect(const std::string& strHost, std::uint16_t nPort);
  /// Whether the latest connection was begun by retryConnect().
  bool retried() const { return retried_; }
  /// Nothing is called after this.
  void close();
  /// Sends a whole framed package. Nothing happens while there is no connection.
  void sendPackage(rt::ByteView msg);

 private:
  void start(const std::string& host, std::uint16_t port);
  void take(rt::ByteView bytes);
  void fail(const std::string& reason);
  void hidePending();

  ITcpHandler& handler_;
  bool shows_;
  bool retried_ = false;
  bool pending_ = false;  // our window is shown
  bool stood_ = false;    // it was connected
  FrameCutter cutter_;
  Ref<rt::TcpConnection> connection_;
  Scope scope_;
};

}  // namespace velora
