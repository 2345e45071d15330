/*
 * Talks to a running WebServer through raw sockets, so that a request can stop halfway, hide its
 * length or go on without an end. Each test starts a server of its own and looks at the status
 * that comes back, or at the connection being refused.
 */
#include "sandbox/WebServer.h"

#include <gtest/gtest.h>

#include <asio.hpp>

namespace velora::sandbox {
namespace {

/// What it says to the head of a request of which nothing else ever comes.
std::string replyTo(const WebServer& web, const std::string& head) {
  asio::ip::tcp::iostream stream("127.0.0.1", std::to_string(web.port()));
  // If no answer comes in four seconds, the status stays empty and the comparison fails, instead
  // of the test hanging.
  stream.expires_after(std::chrono::seconds(4));
  stream << "POST /a HTTP/1.1\r\n" << head << "\r\n\r\n" << std::flush;
  std::string protocol, status;
  stream >> protocol >> status;
  return status;
}

TEST(WebServerTest, ReadsNothingWithoutALimit) {
  WebServer web;
  web.server.Post("/a", [](const httplib::Request&, httplib::Response& response) { response.status = 200; });
  web.start();
  EXPECT_EQ(replyTo(web, "Content-Length: 0"), "200");
  // 8388609 is one byte more than kLargest (8 << 20 = 8388608); "Host: a" tells no length at all.
  for (const char* head :
       {"Content-Length: 8388609", "Content-Length: -1", "Host: a", "Transfer-Encoding: chunked",
        "Content-Length: 9\r\nTransfer-Encoding: chunked", "Content-Length: 9\r\nContent-Encoding: gzip"}) {
    EXPECT_EQ(replyTo(web, head), "413") << head;
  }
  std::string head;
  // 20,000 lines of 6 bytes are 120,000 bytes, more than the 65,536 that a head may have.
  for (int i = 0; i < 20'000; ++i) head += "A: b\r\n";  // each takes ten times its length in memory
  EXPECT_EQ(replyTo(web, head + "Content-Length: 0"), "400");
}

TEST(WebServerTest, SilentConnectionsHoldUpNobodyForLong) {
  WebServer web;
  web.server.Post("/a", [](const httplib::Request&, httplib::Response& response) { response.status = 200; });
  web.start();
  asio::io_context io;
  std::vector<asio::ip::tcp::socket> silent;
  // 34 of them begin a request and stop; the others say nothing.
  for (int i = 0; i < 100; ++i) {
    silent.emplace_back(io).connect(
        {asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(web.port())});
    if (i % 3 == 0) asio::write(silent.back(), asio::buffer("POST /a HT", 10));
  }
  EXPECT_EQ(replyTo(web, "Content-Length: 0"), "200");
}

TEST(WebServerTest, ReadsNoLineWithoutAnEnd) {
  WebServer web;
  web.start();
  asio::io_context io;
  asio::ip::tcp::socket socket(io);
  socket.connect({asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(web.port())});
  const std::string part(1 << 20, 'x');
  std::error_code refused;
  int sent = 0;
  // Buffers on the way may take some parts before the refusal shows.
  while (sent < 64 && !refused) {
    asio::write(socket, asio::buffer(part), refused);
    ++sent;
  }
  EXPECT_TRUE(refused) << "after " << sent << " MB";
}

}  // namespace
}  // namespace velora::sandbox
