#include "sandbox/WebServer.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <cstring>
#include <string_view>
#include <utility>

namespace velora::sandbox {

namespace {

constexpr std::size_t kLongestHead = std::size_t{64} << 10;
constexpr int kPatience = 5000;  // ms

class Connection : public httplib::Stream {
 public:
  explicit Connection(int socket) : socket_(socket) {}

  bool isReady(short what, int milliseconds) const {
    pollfd waiting{socket_, what, 0};
    return ::poll(&waiting, 1, milliseconds) > 0;
  }
  bool is_readable() const override { return isReady(POLLIN, kPatience); }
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
  std::size_t left_ = kLongestHead;  // that may still be read
  bool inHead_ = true, emptyLine_ = false;
  std::array<char, 4096> held_{};
  std::size_t begin_ = 0, end_ = 0;  // what is held
};

}  // namespace

bool LimitedServer::process_and_close_socket(socket_t socket) {
  Connection connection(socket);
  // A game on a busy machine may take long to send what it has opened a connection for.
  constexpr int kStep = 100, kLongest = 60'000;  // ms
  int waited = 0;
  while (svr_sock_ != INVALID_SOCKET && waited < kLongest && !connection.isReady(POLLIN, kStep))
    waited += kStep;
  bool closed = false;
  const bool served =
      svr_sock_ != INVALID_SOCKET && waited < kLongest && process_request(connection, true, closed, nullptr);
  ::shutdown(socket, SHUT_RDWR);
  ::close(socket);
  return served;
}

}  // namespace velora::sandbox
