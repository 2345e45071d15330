#pragma once

// For tests: a web server on this machine that runs within the test's own loop, by step(). Its answers are
// raw, so that they can be broken ones; a request without an answer leaves the client waiting. Like real
// servers, it keeps a connection for the next request after every answer that tells its length and is whole.

#include <array>
#include <asio.hpp>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velora::rt {

class WebServer {
 public:
  std::map<std::string, std::string> answers;  // by path
  /// Answers the body of a request for any other path.
  std::function<std::optional<std::string>(const std::string& body)> other;
  std::vector<std::string> requests;  // head and body as they came

  std::string url(const std::string& path) const {
    return "http://127.0.0.1:" + std::to_string(acceptor_.local_endpoint().port()) + path;
  }
  void step() {
    io_.restart();
    io_.poll();
  }
  WebServer() { accept(); }

  /// A good answer with this body.
  static std::string ok(const std::string& body) {
    return "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
  }

 private:
  struct Client {
    explicit Client(asio::ip::tcp::socket socket) : socket(std::move(socket)) {}
    asio::ip::tcp::socket socket;
    std::string received, answer;
    std::array<char, 4096> buffer;
  };
  void accept() {
    acceptor_.async_accept([this](const asio::error_code& error, asio::ip::tcp::socket socket) {
      if (error) return;
      read(std::make_shared<Client>(std::move(socket)));
      accept();
    });
  }
  void read(const std::shared_ptr<Client>& client) {
    client->socket.async_read_some(asio::buffer(client->buffer),
                                   [=, this](const asio::error_code& error, auto size) {
                                     if (error) return;
                                     client->received.append(client->buffer.data(), size);
                                     if (whole(client->received)) {
                                       answer(client);
                                     } else {
                                       read(client);
                                     }
                                   });
  }
  /// Whether a request, or an answer, has all that its length promises.
  static bool whole(const std::string& message) {
    const std::size_t head = message.find("\r\n\r\n");
    if (head == message.npos) return false;
    const std::size_t length = message.find("Content-Length: ");
    const std::size_t body = length < head ? std::stoul(message.substr(length + 16, 20)) : 0;
    return message.size() >= head + 4 + body;
  }
  void answer(const std::shared_ptr<Client>& client) {
    requests.push_back(client->received);
    const std::size_t path = client->received.find(' ') + 1;
    const auto found = answers.find(client->received.substr(path, client->received.find(' ', path) - path));
    std::optional<std::string> answer;
    if (found != answers.end()) {
      answer = found->second;
    } else if (other) {
      answer = other(client->received.substr(client->received.find("\r\n\r\n") + 4));
    }
    if (!answer) {
      silent_.push_back(client);
      return;
    }
    client->answer = std::move(*answer);
    client->received.clear();
    asio::async_write(client->socket, asio::buffer(client->answer),
                      [client, this](const asio::error_code& error, auto) {
                        if (!error && keeps(client->answer)) read(client);  // else it closes
                      });
  }
  static bool keeps(const std::string& answer) {
    return answer.find("Content-Length: ") < answer.find("\r\n\r\n") && whole(answer);
  }

  asio::io_context io_;
  asio::ip::tcp::acceptor acceptor_{io_, asio::ip::tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  std::vector<std::shared_ptr<Client>> silent_;
};

}  // namespace velora::rt
