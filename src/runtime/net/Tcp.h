#pragma once

// Connections to servers that speak over a stream of bytes.
//
//   connection_ = tcp.connect(scope_, "host", 9000, {
//       .onConnected = [this] { connection_->send(login()); },
//       .onData = [this](ByteView bytes) { cutter_.take(bytes); },
//       .onClosed = [this] { ... },
//       .onFailed = [this](const std::string& reason) { trace(reason); }});
//
// A connection ends once: by onClosed when the other side closed it, by onFailed when it could not be made or
// broke, or silently by close() and by the end of its scope. Nothing is called after that. All calls come in
// poll(), in the order in which things happened.

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "base/Scope.h"
#include "runtime/files/Bytes.h"
#include "runtime/net/HostLookup.h"
#include "runtime/time/Clock.h"

namespace velora::rt {

struct TcpEvents {
  std::function<void()> onConnected = {};
  std::function<void(ByteView)> onData = {};  // the bytes are there until it returns
  std::function<void()> onClosed = {};
  std::function<void(const std::string& reason)> onFailed = {};
};

class TcpConnection : public Counted {
 public:
  static constexpr std::size_t kMostUnsent = std::size_t{1} << 20;

  virtual bool connected() const = 0;
  /// Sends all of the bytes, in the background if need be. False, and nothing sent, while there is no
  /// connection or when the other side is so slow that more than kMostUnsent bytes would be waiting.
  virtual bool send(ByteView bytes) = 0;
  /// Bytes taken by send() that have not left yet.
  virtual std::size_t unsent() const = 0;
  /// Ends the connection; what has not left yet is dropped.
  virtual void close() = 0;
};

class Tcp {
 public:
  static constexpr std::int64_t kConnectTimeout = 30'000;            // ms
  static constexpr std::size_t kMostPerPoll = std::size_t{1} << 20;  // bytes taken from one connection

  explicit Tcp(const Clock& clock);
  ~Tcp();
  Tcp(const Tcp&) = delete;
  Tcp& operator=(const Tcp&) = delete;

  /// Begins to connect. The host is a name or an address.
  Ref<TcpConnection> connect(Scope& scope, std::string host, std::uint16_t port, TcpEvents events);

  /// How many connections have not ended yet.
  std::size_t open() const;
  /// Moves all connections on. The runtime does this once a frame.
  void poll();

 private:
  class Connection;
  struct Loop;
  std::shared_ptr<Loop> loop_;
};

}  // namespace velora::rt
