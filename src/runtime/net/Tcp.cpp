/*
 * Keeps TCP connections going on one thread, with asio doing its work only inside Tcp::poll(). A
 * connection looks up its host, connects, then reads and writes in the background until end()
 * takes it off the loop's list. Each pending operation holds a reference to its connection, so its
 * buffers outlive even a close(); the handlers therefore check whether the connection has ended
 * before they call anything.
 */
#include "runtime/net/Tcp.h"

#include <algorithm>
#include <array>
#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/write.hpp>

#include "base/Attempt.h"

namespace velora::rt {

using asio::ip::tcp;

// Shared by Tcp and its connections. The list holds the connections and they hold the loop, a
// circle that end() breaks by erasing the connection from the list.
struct Tcp::Loop {
  explicit Loop(const Clock& clock) : clock(clock) {}

  const Clock& clock;
  asio::io_context io{1};
  HostLookup hosts;
  std::vector<Ref<Connection>> connections;  // those that have not ended
};

class Tcp::Connection : public TcpConnection {
 public:
  Connection(std::shared_ptr<Loop> loop, TcpEvents events)
      : loop_(std::move(loop)),
        socket_(loop_->io),
        events_(std::make_shared<TcpEvents>(std::move(events))),
        started_(loop_->clock.now()) {}

  void start(Subscription subscription, std::string host, std::uint16_t port) {
    subscription_ = std::move(subscription);
    // A bare this will do here: the list keeps the connection until end(), which also ends scope_
    // and with it the lookup.
    loop_->hosts.find(
        scope_, std::move(host),
        [this, port](const std::vector<std::string>& addresses) { connect(addresses, port); },
        HostLookup::Kind::Any);
  }

  bool connected() const override { return connected_; }
  std::size_t unsent() const override { return leaving_.size() + waiting_.size(); }

  // Takes all or nothing: with 1,000,000 bytes unsent, another 50,000 would make 1,050,000, more
  // than the 1,048,576 allowed, and are refused. An error of the direct write isn't told here; the
  // bytes are then queued.
  bool send(ByteView bytes) override {
    if (!connected_ || unsent() + bytes.size() > kMostUnsent) return false;
    if (leaving_
            .empty()) {  // what the system takes at once leaves at once, and survives a close() right after
      asio::error_code error;
      bytes = bytes.subspan(socket_.write_some(asio::buffer(bytes.data(), bytes.size()), error));
    }
    waiting_.insert(waiting_.end(), bytes.begin(), bytes.end());
    write();
    return true;
  }

  void close() override { end(); }

  /// Before the events of a frame: goes on reading where the last one left a flood.
  void resume() {
    received_ = 0;
    // No read is pending only if take() stopped at the limit. Two at once would share arriving_.
    if (connected_ && !reading_) read();
  }

  /// After them, so that a connection made during a long pause counts.
  void checkTime() {
    if (events_ && !connected_ && loop_->clock.now() - started_ >= kConnectTimeout) fail("no answer in time");
  }

 private:
  void connect(const std::vector<std::string>& addresses, std::uint16_t port) {
    std::vector<tcp::endpoint> endpoints;
    for (const std::string& text : addresses) {
      asio::error_code error;
      if (const auto address = asio::ip::make_address(text, error); !error)
        endpoints.emplace_back(address, port);
    }
    if (endpoints.empty()) return fail("unknown host");
    asio::async_connect(socket_, endpoints,
                        [self = Ref(this)](const asio::error_code& error, const tcp::endpoint&) {
                          if (!self->events_) return;
                          if (error) return self->fail(error.message());
                          self->opened();
                        });
  }

  void opened() {
    asio::error_code ignored;
    socket_.set_option(tcp::no_delay(true), ignored);
    // Without this the direct write in send() could hold up the frame.
    socket_.non_blocking(true, ignored);
    connected_ = true;
    const auto events = events_;
    if (events->onConnected) attempt("a connection", events->onConnected);
    if (connected_) read();
  }

  void read() {
    reading_ = true;
    socket_.async_read_some(asio::buffer(arriving_),
                            [self = Ref(this)](const asio::error_code& error, std::size_t size) {
                              self->reading_ = false;
                              if (self->events_) self->take(error, size);
                            });
  }

  void take(const asio::error_code& error, std::size_t size) {
    if (error == asio::error::eof) {
      // A copy, since end() drops events_. Ending first means that the callback already finds the
      // connection closed.
      const auto events = events_;
      end();
      if (events->onClosed) attempt("a connection's end", events->onClosed);
      return;
    }
    if (error) return fail(error.message());
    received_ += size;
    const auto events = events_;  // outlives a close() from inside
    if (events->onData) attempt("arriving data", events->onData, ByteView(arriving_.data(), size));
    // A flood must not hold up the frame: the rest waits for the next one.
    if (connected_ && received_ < kMostPerPoll) read();
  }

  // One write at a time: leaving_ must not change while the system reads from it, so new bytes
  // gather in waiting_ and the two are swapped when it is empty. After an error leaving_ stays
  // filled, which keeps further writes from starting.
  void write() {
    if (!leaving_.empty() || waiting_.empty()) return;
    leaving_.swap(waiting_);
    asio::async_write(socket_, asio::buffer(leaving_),
                      [self = Ref(this)](const asio::error_code& error, std::size_t) {
                        // A broken connection is told by read(), once everything that still arrived has been
                        // handed on.
                        if (error) return;
                        self->leaving_.clear();
                        if (self->connected_) self->write();
                      });
  }

  void fail(const std::string& reason) {
    const auto events = events_;
    end();
    if (events->onFailed) attempt("a connection's end", events->onFailed, reason);
  }

  // Every way to end comes through here, and a second call does nothing. events_ is cleared first,
  // so that a close() coming in again from the steps below returns at once. self keeps the object
  // alive when the list held the last reference.
  void end() {
    if (!events_) return;
    const Ref<Connection> self(this);
    events_ = nullptr;
    connected_ = false;
    scope_.end();
    subscription_.end();
    asio::error_code ignored;
    socket_.close(ignored);
    std::erase(loop_->connections, self);
  }

  const std::shared_ptr<Loop> loop_;
  tcp::socket socket_;
  std::shared_ptr<TcpEvents> events_;  // none once the connection has ended
  Subscription subscription_;
  // Set before the lookup, so the timeout covers finding the host as well.
  const std::int64_t started_;
  bool connected_ = false;
  bool reading_ = false;
  std::size_t received_ = 0;  // in this frame
  std::array<std::uint8_t, 16 << 10> arriving_;
  Bytes leaving_, waiting_;
  Scope scope_;
};

Tcp::Tcp(const Clock& clock) : loop_(std::make_shared<Loop>(clock)) {}

Tcp::~Tcp() {
  while (!loop_->connections.empty()) loop_->connections.back()->close();
  // A context that ran out of work stays stopped until restart(), and poll() would do nothing. The
  // aborted handlers must run: they lie in the loop but hold connections that hold the loop, which
  // would otherwise never be freed.
  loop_->io.restart();
  loop_->io.poll();  // lets go of what the broken-off operations hold
}

Ref<TcpConnection> Tcp::connect(Scope& scope, std::string host, std::uint16_t port, TcpEvents events) {
  const Ref<Connection> connection = make<Connection>(loop_, std::move(events));
  loop_->connections.push_back(connection);
  // Listed before it starts, so that an end finds it there. The scope gets a weak reference only
  // and doesn't keep an ended connection alive.
  connection->start(scope.hold(Subscription::open([weak = WeakRef<Connection>(connection)] {
    if (const auto live = weak.get()) live->close();
  })),
                    std::move(host), port);
  return connection;
}

std::size_t Tcp::open() const {
  return loop_->connections.size();
}

void Tcp::poll() {
  // Works on a copy, because callbacks may open and close connections meanwhile. Lookups come
  // before the io, so that a found address begins to connect in the same frame.
  for (const auto& connection : std::vector(loop_->connections)) connection->resume();
  loop_->hosts.poll();
  loop_->io.restart();
  loop_->io.poll();
  for (const auto& connection : std::vector(loop_->connections)) connection->checkTime();
}

}  // namespace velora::rt
