#include "sandbox/WebServer.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstring>
#include <string_view>
#include <utility>

namespace velora::sandbox {

namespace {

constexpr std::size_t kLongestHead = std::size_t{64} << 10;
constexpr int kPatience = 5000;  // ms

/// Connections of all servers here that something is awaited from. Each holds a thread.
std::atomic<int> silent{0};
constexpr int kMostSilent = 6;

class Connection : public httplib::Stream {
 public:
  Connection(int socket, const std::atomic<socket_t>& server) : socket_(socket), server_(server) {}

  bool isReady(short what, int milliseconds) const {
    pollfd waiting{socket_, what, 0};
    return ::poll(&waiting, 1, milliseconds) > 0;
  }
  bool is_readable() const override { return hears(kPatience); }
  /// Waits until something comes. Where others may need the thread, that is no longer than a few seconds for
  /// the whole request.
  bool hears(int milliseconds) const {
    constexpr int kStep = 50, kIfManyAreSilent = 3000;
    const auto mayWait = [this] {
      return server_ != INVALID_SOCKET && (silent <= kMostSilent || waited_ < kIfManyAreSilent);
    };
    ++silent;
    bool heard = false;
    for (int waited = 0; !heard && waited < milliseconds && mayWait(); waited += kStep) {
      heard = isReady(POLLIN, kStep);
      if (!heard) waited_ += kStep;
    }
    --silent;
    return heard;
  }
  bool is_writable() const override { return isReady(POLLOUT, kPatience); }

  ssize_t read(char* to, std::size_t size) override {
    if (begin_ == end_) {
      const std::size_t room = std::min(held_.size(), left_);
      if (room == 0 || !is_readable()) return -1;
      const ssize_t got = ::recv(socket_, held_.data(), room, 0);
      if (got <= 0) return got;
      begin_ = 0;
      end_ = static_cast<std::size_t>(got);
      left_ -= end_;
    }
    size = std::min(size, end_ - begin_);
    std::memcpy(to, held_.data() + begin_, size);
    begin_ += size;
    if (inHead_) lookForEnd({to, size});
    return static_cast<ssize_t>(size);
  }
  ssize_t write(const char* from, std::size_t size) override {
    return is_writable() ? ::send(socket_, from, size, MSG_NOSIGNAL) : -1;
  }

  void get_remote_ip_and_port(std::string&, int&) const override {}  // always this machine
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return socket_; }

 private:
  /// An empty line ends the head. Only then there is room for what the request brings.
  void lookForEnd(std::string_view read) {
    for (const char c : read) {
      if (c == '\n' && std::exchange(emptyLine_, true)) {
        inHead_ = false;
        left_ += WebServer::kLargest;
        return;
      }
      if (c != '\n' && c != '\r') emptyLine_ = false;
    }
  }

  const int socket_;
  const std::atomic<socket_t>& server_;  // its own, as long as it runs
  mutable int waited_ = 0;               // ms
  std::size_t left_ = kLongestHead;      // that may still be read
  bool inHead_ = true, emptyLine_ = false;
  std::array<char, 4096> held_{};
  std::size_t begin_ = 0, end_ = 0;  // what is held
};

}  // namespace

bool LimitedServer::process_and_close_socket(socket_t socket) {
  Connection connection(socket, svr_sock_);
  constexpr int kLongest = 60'000;  // ms: a game on a busy machine may take long to send what it has to say
  bool closed = false;
  const bool served = connection.hears(kLongest) && process_request(connection, true, closed, nullptr);
  ::shutdown(socket, SHUT_RDWR);
  ::close(socket);
  return served;
}

}  // namespace velora::sandbox
