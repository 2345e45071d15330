#include "sandbox/WebServer.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <string_view>
#include <utility>

namespace velora::sandbox {

namespace {

constexpr std::size_t kLongestHead = std::size_t{64} << 10;
constexpr int kPatience = 5000;  // ms

/// A server's threads. Those who wait for one are counted.
class Threads final : public httplib::ThreadPool {
 public:
  explicit Threads(std::atomic<int>& waiting) : ThreadPool(CPPHTTPLIB_THREAD_POOL_COUNT), waiting_(waiting) {}
  void enqueue(std::function<void()> connection) override {
    ++waiting_;
    ThreadPool::enqueue([this, connection = std::move(connection)] {
      --waiting_;
      connection();
    });
  }

 private:
  std::atomic<int>& waiting_;
};

class Connection : public httplib::Stream {
 public:
  Connection(int socket, const std::atomic<socket_t>& server, const std::atomic<int>& others)
      : socket_(socket), server_(server), others_(others) {}

  bool isReady(short what, int milliseconds) const {
    pollfd waiting{socket_, what, 0};
    return ::poll(&waiting, 1, milliseconds) > 0;
  }
  bool is_readable() const override { return hears(kPatience); }
  /// Waits until something comes. As soon as others wait for the thread, who has been silent for a second goes.
  bool hears(int milliseconds) const {
    constexpr int kStep = 20, kIfOthersWait = 1000;
    for (int waited = 0; waited < milliseconds && server_ != INVALID_SOCKET; waited += kStep) {
      if (isReady(POLLIN, kStep)) return true;
      waited_ += kStep;
      if (others_ > 0 && std::max(waited_, silence()) >= kIfOthersWait) return false;
    }
    return false;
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
  /// For how many ms nothing has come, also before there was a thread for it.
  int silence() const {
    tcp_info info{};
    socklen_t size = sizeof info;
    ::getsockopt(socket_, IPPROTO_TCP, TCP_INFO, &info, &size);
    return static_cast<int>(info.tcpi_last_data_recv);
  }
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
  const std::atomic<int>& others_;       // that wait for a thread
  mutable int waited_ = 0;               // ms for the whole request
  std::size_t left_ = kLongestHead;      // that may still be read
  bool inHead_ = true, emptyLine_ = false;
  std::array<char, 4096> held_{};
  std::size_t begin_ = 0, end_ = 0;  // what is held
};

}  // namespace

LimitedServer::LimitedServer() {
  new_task_queue = [this] { return new Threads(waiting_); };
}

bool LimitedServer::process_and_close_socket(socket_t socket) {
  Connection connection(socket, svr_sock_, waiting_);
  constexpr int kLongest = 60'000;  // ms: a game on a busy machine may take long to send what it has to say
  bool closed = false;
  const bool served = connection.hears(kLongest) && process_request(connection, true, closed, nullptr);
  ::shutdown(socket, SHUT_RDWR);
  ::close(socket);
  return served;
}

}  // namespace velora::sandbox
