// Who connects to a stream server without being anybody.

#include "sandbox/StreamServer.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <asio.hpp>
#include <atomic>
#include <ctime>
#include <deque>
#include <thread>

namespace velora::sandbox {
namespace {

using asio::ip::tcp;

class Streams : public testing::Test {
 protected:
  tcp::socket connect() {
    tcp::socket socket(io);
    socket.connect({asio::ip::address_v4::loopback(), server.port()});
    return socket;
  }
  // Sends `sent` bytes, all zero but for bytes 1 to 4, which hold `length` with its highest byte
  // first: 12 becomes 0 0 0 12. `sent` has to be at least 5, and may be less than `length` to
  // leave a frame unfinished.
  static void say(tcp::socket& socket, std::uint32_t length, std::size_t sent) {
    rt::Bytes frame(sent);
    for (int i = 0; i < 4; ++i) frame[1 + i] = static_cast<std::uint8_t>(length >> (24 - 8 * i));
    std::error_code ignored;
    asio::write(socket, asio::buffer(frame), ignored);
  }
  /// Whether the server closes it within these seconds.
  static bool ends(tcp::socket& socket, double seconds) {
    socket.non_blocking(true);
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
         std::chrono::steady_clock::now() < end;) {
      std::array<char, 64> bytes;
      std::error_code error;
      socket.read_some(asio::buffer(bytes), error);
      // Without blocking, `would_block` only means that nothing has come yet; any other error, the
      // end of the stream included, counts as closed.
      if (error && error != asio::error::would_block) return true;
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return false;
  }

  asio::io_context io;
  // Stands before the server, whose thread counts in it: the server goes first and joins that
  // thread.
  std::atomic<int> frames{0};
  StreamServer server{{.onFrame = [this](const StreamServer::Ref& session, rt::ByteView frame) {
    ++frames;
    if (frame.size() == 13) session->end();
  }}};
};

TEST_F(Streams, EndWhenNothingComesOrNobodyGoes) {
  auto silent = connect(), ended = connect(), used = connect();
  say(used, 12, 12);
  say(ended, 13, 13);
  ended.shutdown(tcp::socket::shutdown_receive);
  const auto begun = std::chrono::steady_clock::now();
  EXPECT_TRUE(ends(silent, 15));
  EXPECT_GT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(8)) << "a busy game has some time";
  EXPECT_FALSE(ends(used, 1));
  // The server closes this one about 10 seconds after end(), as its client never closes. A first
  // write after that may still succeed, so it takes several to see the error.
  std::error_code gone;
  for (int i = 0; i < 100 && !gone; ++i) {
    asio::write(ended, asio::buffer("x", 1), gone);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
  }
  EXPECT_TRUE(gone);
}

TEST_F(Streams, KeepNobodyWaitingHoweverManyAreSilent) {
  std::deque<tcp::socket> silent;
  for (int i = 0; i < 400; ++i) silent.push_back(connect());
  // From the 65th silent connection on, each new one costs the one with the earliest deadline its
  // place, so the first goes long before its 10 seconds are over.
  EXPECT_TRUE(ends(silent.front(), 2));
  auto game = connect();
  say(game, 12, 12);
  for (int i = 0; i < 200 && frames == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(frames, 1);
}

TEST_F(Streams, RestWhileNobodyElseCanBeTaken) {
#ifdef __SANITIZE_ADDRESS__
  GTEST_SKIP() << "the checks need a descriptor themselves, and take its lack for a fault";
#endif
  rlimit usual{};
  getrlimit(RLIMIT_NOFILE, &usual);
  tcp::socket game(io);
  game.open(tcp::v4());
  // dup() takes the lowest free number. With that as the limit, the server's accept finds no
  // descriptor, while `game` already has its own and the system still completes its connect.
  const int next = ::dup(game.native_handle());
  ::close(next);
  const rlimit full{.rlim_cur = static_cast<rlim_t>(next), .rlim_max = usual.rlim_max};
  setrlimit(RLIMIT_NOFILE, &full);
  game.connect({asio::ip::address_v4::loopback(), server.port()});
  say(game, 12, 12);
  // Counts the processor time of all threads. Retrying without the 50 ms pause could burn most of
  // the half second; a fifth of a second is allowed.
  const std::clock_t before = std::clock();
  std::this_thread::sleep_for(std::chrono::milliseconds(500));
  EXPECT_LT(std::clock() - before, CLOCKS_PER_SEC / 5);
  EXPECT_EQ(frames, 0);
  setrlimit(RLIMIT_NOFILE, &usual);
  for (int i = 0; i < 200 && frames == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
  EXPECT_EQ(frames, 1) << "it comes in as soon as there is room";
}

TEST_F(Streams, TakeNoLongRequest) {
  auto one = connect(), other = connect();
  say(one, 64 << 10, 64 << 10);
  // Promises 4 MiB and sends 80 KiB, which passes the 64 KiB allowed without a whole frame. The
  // other frame has exactly 64 KiB and still gets through.
  say(other, 4 << 20, 80 << 10);
  EXPECT_TRUE(ends(other, 2));
  EXPECT_FALSE(ends(one, 0.2));
  EXPECT_EQ(frames, 1);
}

}  // namespace
}  // namespace velora::sandbox
