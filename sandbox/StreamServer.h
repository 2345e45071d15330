#pragma once

// A server that speaks over a stream of frames: party rooms, chat or room manager. So far it only listens: it
// lets players in who are signed in, and sends every login and heartbeat back.

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <thread>

#include "runtime/files/Bytes.h"

namespace velora::sandbox {

class StreamServer {
 public:
  /// Answers one whole frame; nothing to send for an empty answer. None ends the connection.
  using Answer = std::function<std::optional<rt::Bytes>(rt::ByteView frame)>;

  explicit StreamServer(Answer answer);
  ~StreamServer();

  std::uint16_t port() const;

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

class Accounts;
std::unique_ptr<StreamServer> partyServer(const Accounts& accounts);
std::unique_ptr<StreamServer> chatServer(const Accounts& accounts);
std::unique_ptr<StreamServer> roomServer(const Accounts& accounts);

}  // namespace velora::sandbox
