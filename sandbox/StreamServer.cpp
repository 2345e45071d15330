#include "sandbox/StreamServer.h"

#include <algorithm>
#include <asio.hpp>
#include <future>
#include <mutex>
#include <set>
#include <thread>

#include "base/Attempt.h"
#include "core/FrameCutter.h"

namespace velora::sandbox {

using asio::ip::tcp;

namespace {

using std::chrono::steady_clock;

constexpr std::chrono::milliseconds kTick{50};
constexpr std::chrono::seconds kPatience{10};  // with who has said nothing yet, or is to go
constexpr std::ptrdiff_t kMostSilent = 64;
constexpr std::size_t kLongestRequest = 64 << 10;  // bytes

}  // namespace

struct StreamServer::Inside {
  class Connection;

  explicit Inside(Events calls);
  ~Inside();
  void accept();
  void tick();

  // Whoever still has a session keeps this alive, too. No work is left in it by then.
  const std::shared_ptr<asio::io_context> io = std::make_shared<asio::io_context>();
  const Events events;
  tcp::acceptor acceptor{*io, {asio::ip::address_v4::loopback(), 0}};
  const std::uint16_t port = acceptor.local_endpoint().port();
  asio::steady_timer timer{*io}, pause{*io};
  bool ending = false;
  std::set<std::shared_ptr<Connection>> connections;
  std::thread thread;
};

/// Works on the server's thread, but for send() and end().
class StreamServer::Inside::Connection final : public Session,
                                               public std::enable_shared_from_this<Connection> {
 public:
  Connection(Inside& server, tcp::socket socket)
      : io_(server.io), server_(server), socket_(std::move(socket)) {}

  void read() {
    socket_.async_read_some(asio::buffer(arrived_),
                            [self = shared_from_this()](std::error_code error, std::size_t size) {
                              if (error || !self->take({self->arrived_.data(), size})) return self->finish();
                              self->read();
                            });
  }

  void send(rt::Bytes frame) override {
    const std::lock_guard lock(mutex_);
    if (!open_ || ending_) return;
    waiting_ += frame.size();
    outbox_.push_back(std::move(frame));
    if (waiting_ > kMostWaiting) {
      ending_ = true;
      asio::post(*io_, [self = shared_from_this()] { self->cut(); });
    } else if (outbox_.size() == 1) {
      asio::post(*io_, [self = shared_from_this()] { self->write(); });
    }
  }
  void end() override {
    const std::lock_guard lock(mutex_);
    if (!open_ || std::exchange(ending_, true)) return;
    asio::post(*io_, [self = shared_from_this()] {
      self->until_ = steady_clock::now() + kPatience;
      self->write();
    });
  }

  void cut() {
    std::error_code ignored;
    socket_.close(ignored);
  }

  /// When it will be cut, unless it says something; a connection that is used has no such time.
  steady_clock::time_point until() const { return until_; }
  bool isSilent() const { return until_ != steady_clock::time_point::max(); }

 private:
  bool take(rt::ByteView bytes) {
    begun_ += bytes.size();
    const bool sound = cutter_.take(bytes, [this](rt::ByteView frame) {
      begun_ = 0;
      if (ending()) return;
      until_ = steady_clock::time_point::max();
      attempt("a stream server", [&] { server_.events.onFrame(shared_from_this(), frame); });
    });
    return sound && begun_ <= kLongestRequest;
  }
  bool ending() {
    const std::lock_guard lock(mutex_);
    return ending_;
  }

  void write() {
    if (!leaving_.empty()) return;  // the end of that looks again
    {
      const std::lock_guard lock(mutex_);
      leaving_.swap(outbox_);
      waiting_ = 0;
      if (leaving_.empty()) {
        // The game hears the end behind all that was sent, and closes its side.
        std::error_code ignored;
        if (ending_) socket_.shutdown(tcp::socket::shutdown_send, ignored);
        return;
      }
    }
    std::vector<asio::const_buffer> buffers;
    for (const rt::Bytes& frame : leaving_) buffers.push_back(asio::buffer(frame));
    asio::async_write(socket_, buffers, [self = shared_from_this()](std::error_code error, std::size_t) {
      self->leaving_.clear();
      if (error) return self->cut();
      self->write();
    });
  }

  void finish() {
    {
      const std::lock_guard lock(mutex_);
      open_ = false;
    }
    cut();
    const auto self = shared_from_this();
    server_.connections.erase(self);
    if (server_.events.onEnd) attempt("a stream server", [&] { server_.events.onEnd(self); });
  }

  const std::shared_ptr<asio::io_context> io_;
  Inside& server_;  // there as long as its thread
  tcp::socket socket_;
  std::array<std::uint8_t, 4096> arrived_{};
  FrameCutter cutter_;
  std::size_t begun_ = 0;  // bytes since the last whole frame
  steady_clock::time_point until_ = steady_clock::now() + kPatience;
  std::vector<rt::Bytes> leaving_;
  std::mutex mutex_;  // guards what follows
  bool open_ = true, ending_ = false;
  std::vector<rt::Bytes> outbox_;
  std::size_t waiting_ = 0;  // bytes in it
};

StreamServer::Inside::Inside(Events calls) : events(std::move(calls)) {
  accept();
  tick();
  thread = std::thread([this] {
    while (!io->stopped()) attempt("a stream server", [this] { io->run(); });
  });
}

StreamServer::Inside::~Inside() {
  // Without connections the thread runs out of work, and with it the last session ends.
  asio::post(*io, [this] {
    ending = true;
    std::error_code ignored;
    acceptor.close(ignored);
    timer.cancel();
    pause.cancel();
    for (const auto& each : connections) each->cut();
  });
  thread.join();
}

void StreamServer::Inside::accept() {
  acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
    if (ending) return;
    if (error) {  // such as for too many open files, which are as many a moment later
      pause.expires_after(kTick);
      return pause.async_wait([this](std::error_code) {
        if (!ending) accept();
      });
    }
    socket.set_option(tcp::no_delay(true), error);
    (*connections.insert(std::make_shared<Connection>(*this, std::move(socket))).first)->read();
    if (std::ranges::count_if(connections, &Connection::isSilent) > kMostSilent)
      (*std::ranges::min_element(connections, {}, &Connection::until))->cut();
    accept();
  });
}

void StreamServer::Inside::tick() {
  timer.expires_after(kTick);
  timer.async_wait([this](std::error_code) {
    if (ending) return;
    if (events.onTick) attempt("a stream server", events.onTick);
    for (const auto& each : connections) {
      if (each->until() < steady_clock::now()) each->cut();
    }
    tick();
  });
}

StreamServer::StreamServer(Events events) : inside_(std::make_unique<Inside>(std::move(events))) {}
StreamServer::~StreamServer() = default;

std::uint16_t StreamServer::port() const {
  return inside_->port;
}

void StreamServer::catchUp() {
  const auto done = [this](std::function<void()> call) {
    std::promise<void> finished;
    asio::post(*inside_->io, [&] {
      if (call) attempt("a stream server", call);
      finished.set_value();
    });
    finished.get_future().wait();
  };
  done(inside_->events.onTick);
  // Between two calls the thread looks at its sockets: it reads, answers, and what it answers leaves.
  done({});
  done({});
}

}  // namespace velora::sandbox
