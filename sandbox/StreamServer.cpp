#include "sandbox/StreamServer.h"

#include <asio.hpp>

#include "base/Attempt.h"
#include "core/FrameCutter.h"
#include "features/chat/codes.schema.h"
#include "features/party/codes.schema.h"
#include "sandbox/Accounts.h"
#include "wire/TcpJVTUtil.h"

namespace velora::sandbox {

using asio::ip::tcp;

namespace {

struct Connection : std::enable_shared_from_this<Connection> {
  Connection(tcp::socket from, const StreamServer::Answer& how) : socket(std::move(from)), answer(how) {}

  void read() {
    socket.async_read_some(asio::buffer(arrived),
                           [self = shared_from_this()](std::error_code error, std::size_t size) {
                             if (!error && self->take({self->arrived.data(), size})) self->read();
                           });
  }
  bool take(rt::ByteView bytes) {
    bool stays = true;
    const bool framed = cutter.take(bytes, [&](rt::ByteView frame) {
      const auto reply = stays ? answer(frame) : std::nullopt;
      stays = reply.has_value();
      std::error_code gone;
      if (stays) asio::write(socket, asio::buffer(*reply), gone);
    });
    return framed && stays;
  }

  tcp::socket socket;
  const StreamServer::Answer& answer;
  std::array<std::uint8_t, 4096> arrived{};
  FrameCutter cutter;
};

/// Lets players in by their session key, and sends back what `echoes` names.
template <class Wire>
StreamServer::Answer echo(const Accounts& accounts, std::vector<int> echoes) {
  return [&accounts, echoes = std::move(echoes)](rt::ByteView bytes) -> std::optional<rt::Bytes> {
    wire::ByteBuffer buffer(bytes);
    typename Wire::Frame frame;
    const auto* user = frame.decode(buffer) == 0 ? Wire::user(frame).KXUserSimple.get() : nullptr;
    if (!user || !accounts.signedIn(user->Uin, user->SKey)) return std::nullopt;
    const int cmd = Wire::body(frame).head.cmd;
    if (std::find(echoes.begin(), echoes.end(), cmd) == echoes.end()) return rt::Bytes();
    return rt::Bytes(bytes.begin(), bytes.end());
  };
}

}  // namespace

struct StreamServer::Inside {
  explicit Inside(Answer how) : answer(std::move(how)) {
    accept();
    thread = std::thread([this] {
      while (!io.stopped()) attempt("a stream server", [this] { io.run(); });
    });
  }
  void accept() {
    acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
      if (error) return;
      std::make_shared<Connection>(std::move(socket), answer)->read();
      accept();
    });
  }

  const Answer answer;
  asio::io_context io;
  tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
  std::thread thread;
};

StreamServer::StreamServer(Answer answer) : inside_(std::make_unique<Inside>(std::move(answer))) {}

StreamServer::~StreamServer() {
  inside_->io.stop();
  inside_->thread.join();
}

std::uint16_t StreamServer::port() const {
  return inside_->acceptor.local_endpoint().port();
}

std::unique_ptr<StreamServer> partyServer(const Accounts& accounts) {
  return std::make_unique<StreamServer>(
      echo<PartyWire>(accounts, {rtppkg::CS_TCP_CMD_LOGIN, rtppkg::CS_TCP_CMD_HEARBEAT}));
}

std::unique_ptr<StreamServer> chatServer(const Accounts& accounts) {
  return std::make_unique<StreamServer>(
      echo<ChatWire>(accounts, {chatsvrpkg::CS_CHATSVR_CMD_LOGIN, chatsvrpkg::CS_CHATSVR_CMD_HEARTBEAT}));
}

std::unique_ptr<StreamServer> roomServer(const Accounts& accounts) {
  return std::make_unique<StreamServer>(echo<RoomWire>(accounts, {}));
}

}  // namespace velora::sandbox
