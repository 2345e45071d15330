#pragma once

// An HTTP server on a free port of this machine, which runs in threads of its own from start() to its end.

#include <httplib.h>

#include <string>
#include <thread>

namespace velora::sandbox {

class WebServer {
 public:
  ~WebServer() { stop(); }

  httplib::Server server;  // add the handlers before start()

  /// Takes the address, for handlers that need to know it.
  void bind() { port_ = server.bind_to_any_port("127.0.0.1"); }
  void start() {
    // A game on a busy machine may take long to send what it has opened a connection for. None is kept for a
    // second request: it would hold a thread that others wait for.
    server.set_keep_alive_timeout(60);
    server.set_keep_alive_max_count(1);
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

 private:
  int port_ = 0;
  std::thread thread_;
};

}  // namespace velora::sandbox
