#pragma once

// An HTTP server on a free port of this machine, which runs in threads of its own from start() to its end.
//
// Every program of this machine can reach it, and every page in its browser. What only the game may do needs
// a session key, or stands below the hidden address.

#include <httplib.h>

#include <atomic>
#include <string>
#include <thread>

#include "sandbox/Accounts.h"

namespace velora::sandbox {

/// Serves one request for each connection, and reads a limited amount of each: httplib itself would hold a
/// line without an end in memory, however long it gets.
class LimitedServer : public httplib::Server {
 public:
  LimitedServer();

 private:
  bool process_and_close_socket(socket_t socket) override;

  std::atomic<int> waiting_{0};  // connections that no thread has taken yet
};

class WebServer {
 public:
  static constexpr std::size_t kLargest = std::size_t{8} << 20;  // bytes that a request may bring

  ~WebServer() { stop(); }

  LimitedServer server;  // add the handlers before start()

  /// Takes the address, for handlers that need to know it.
  void bind() { port_ = server.bind_to_any_port("127.0.0.1"); }
  void start() {
    server.set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
      if (isMeasured(request)) return httplib::Server::HandlerResponse::Unhandled;
      response.status = 413;
      return httplib::Server::HandlerResponse::Handled;
    });
    if (port_ == 0) bind();
    thread_ = std::thread([this] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();  // stop() does nothing before that
  }
  void stop() {
    server.stop();
    if (thread_.joinable()) thread_.join();
  }
  int port() const { return port_; }
  std::string address() const { return "http://127.0.0.1:" + std::to_string(port_); }
  /// The same server by a name that nobody can guess: only who was told it can pass isHidden().
  std::string hiddenAddress() const { return "http://" + hiddenHost(); }
  bool isHidden(const httplib::Request& request) const {
    return request.get_header_value("Host") == hiddenHost();
  }

 private:
  std::string hiddenHost() const { return name_ + ".localhost:" + std::to_string(port_); }
  /// Whether a request says how much it brings, and that isn't too much. What is read is held in memory.
  static bool isMeasured(const httplib::Request& request) {
    if (request.method == "GET" || request.method == "HEAD") return true;
    return request.has_header("Content-Length") && !request.has_header("Transfer-Encoding") &&
           !request.has_header("Content-Encoding") &&
           request.get_header_value<std::uint64_t>("Content-Length") <= kLargest;
  }

  const std::string name_ = Accounts::newKey();
  int port_ = 0;
  std::thread thread_;
};

}  // namespace velora::sandbox
