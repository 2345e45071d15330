#pragma once

// A server that speaks over streams of frames, to many games at once. It knows no protocol; FrameServer.h
// adds that.
//
// One thread serves all connections of a server. None holds up another: what is sent waits for its receiver
// alone, and who takes too little of it is cut off.

#include <functional>
#include <memory>

#include "runtime/files/Bytes.h"

namespace velora::sandbox {

/// One game's connection. Any thread may use it, also when it has ended.
class Session {
 public:
  static constexpr std::size_t kMostWaiting = std::size_t{4} << 20;  // bytes

  virtual ~Session() = default;
  /// Sends a whole frame, behind those sent before. Nothing happens once the connection has ended.
  virtual void send(rt::Bytes frame) = 0;
  /// Ends the connection as soon as all that was sent before has left. No further frame is heard.
  virtual void end() = 0;
};

class StreamServer {
 public:
  using Ref = std::shared_ptr<Session>;
  /// What happens, told on the server's thread.
  struct Events {
    std::function<void(const Ref&, rt::ByteView frame)> onFrame;
    std::function<void(const Ref&)> onEnd = {};  // once for each connection, whoever ended it
    std::function<void()> onTick = {};           // every 50 ms
  };

  explicit StreamServer(Events events);
  /// Ends all connections first.
  ~StreamServer();

  std::uint16_t port() const;
  /// For tests: returns when everything has been done that had arrived before, and a tick.
  void catchUp();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace velora::sandbox
