/*
 * Tests Tcp against real sockets on this machine, and HostLookup and NetworkState besides. Server
 * and client share one thread: the server's side uses plain asio calls, while until() polls the
 * client between tries. The events of a connection are gathered as words in heard, so a test can
 * compare which came and in what order. Timeouts follow the manual clock, which moves only when a
 * test advances it.
 */
#include "runtime/net/Tcp.h"

#include <gmock/gmock.h>
#include <sys/socket.h>

#include <asio.hpp>

#include "runtime/net/NetworkState.h"

using namespace velora;
using namespace velora::rt;
using asio::ip::tcp;
using testing::ElementsAre;

namespace {

struct TcpTest : testing::Test {
  asio::io_context io;
  // Port 0 lets the system choose a free one, which is read back below.
  tcp::acceptor acceptor{io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  const std::uint16_t port = acceptor.local_endpoint().port();
  ManualClock clock;
  Scope scope;
  Tcp client{clock};
  std::vector<std::string> heard;

  // Events that write down what they hear; arriving bytes are noted as their text. Tests replace
  // single callbacks where they need others.
  TcpEvents hear() {
    return {.onConnected = [this] { heard.push_back("connected"); },
            .onData = [this](ByteView bytes) { heard.push_back(textOf(bytes)); },
            .onClosed = [this] { heard.push_back("closed"); },
            .onFailed = [this](const std::string&) { heard.push_back("failed"); }};
  }
  // Polls before each look at the condition, at most 3000 times with a pause of a millisecond, so
  // a missing event fails the test after some seconds.
  bool until(const std::function<bool()>& condition) {
    for (int i = 0; i < 3000; ++i) {
      client.poll();
      if (condition()) return true;
      usleep(1000);
    }
    return false;
  }
  bool untilHeard(const std::string& last) {
    return until([&] { return !heard.empty() && heard.back() == last; });
  }
  /// The server's side of the next connection.
  tcp::socket accept() {
    // Accepting must not block, since the client needs its polls meanwhile. The accepted socket is
    // set to block again, so that tests can read and write it in single calls.
    acceptor.non_blocking(true);
    tcp::socket socket(io);
    EXPECT_TRUE(until([&] {
      asio::error_code error;
      acceptor.accept(socket, error);
      return !error;
    }));
    socket.non_blocking(false);
    return socket;
  }
};

// Follows one connection from start to end. send() is refused before and after, and what the
// server wrote just before closing is heard ahead of the end.
TEST_F(TcpTest, TalksAndHearsTheEndLast) {
  const auto connection = client.connect(scope, "localhost", port, hear());
  EXPECT_FALSE(connection->send(bytesOf("too early")));
  ASSERT_TRUE(untilHeard("connected"));
  tcp::socket server = accept();
  EXPECT_TRUE(connection->send(bytesOf("ping")));
  char got[4];
  asio::read(server, asio::buffer(got));  // it left at once, without a poll()
  EXPECT_EQ(std::string(got, 4), "ping");

  asio::write(server, asio::buffer(std::string("last words")));
  server.close();
  ASSERT_TRUE(untilHeard("closed"));
  // One more poll would show an event that came after the end.
  client.poll();
  EXPECT_THAT(heard, ElementsAre("connected", "last words", "closed"));
  EXPECT_FALSE(connection->connected());
  EXPECT_FALSE(connection->send(bytesOf("too late")));
}

TEST_F(TcpTest, FailsOnce) {
  // Frees the port, so that the first host refuses the connection. The other two already fail at
  // the lookup.
  acceptor.close();
  for (const auto& [host, at] : {std::pair("127.0.0.1", port), {"", port}, {"no such host", port}}) {
    heard.clear();
    client.connect(scope, host, at, hear());
    EXPECT_THAT(heard, testing::IsEmpty());
    EXPECT_TRUE(untilHeard("failed")) << host;
    // The time limit passes after the failure and must not make the connection fail again.
    clock.advance(Tcp::kConnectTimeout);
    client.poll();
    EXPECT_THAT(heard, ElementsAre("failed")) << host;
  }
}

TEST_F(TcpTest, GivesUpOnASilentHostByTheClock) {
  // With the queue full, the second caller gets neither an acceptance nor a refusal, so only the
  // time limit can end it.
  listen(acceptor.native_handle(), 0);  // a server with room for one caller, which is taken
  client.connect(scope, "127.0.0.1", port, {});
  client.connect(scope, "127.0.0.1", port, hear());
  for (int i = 0; i < 20; ++i) client.poll();
  // At 29,999 ms nothing may happen; the one more below reaches the 30,000.
  clock.advance(Tcp::kConnectTimeout - 1);
  client.poll();
  ASSERT_THAT(heard, testing::IsEmpty());
  clock.advance(1);
  client.poll();
  EXPECT_THAT(heard, ElementsAre("failed"));
}

// The server doesn't read at first, so the buffers of the system fill up and then those of the
// connection, until send() refuses. Once the server reads, all that was accepted has to arrive,
// complete and in order.
TEST_F(TcpTest, TakesNoMoreThanTheOtherSideCanFollow) {
  const auto connection = client.connect(scope, "127.0.0.1", port, hear());
  ASSERT_TRUE(untilHeard("connected"));
  tcp::socket server = accept();
  Bytes sent, got;
  for (std::uint32_t i = 0;; ++i) {
    // Each piece is filled with its own number, modulo 256, so that lost or swapped pieces show in
    // the comparison.
    Bytes piece(50'000, static_cast<std::uint8_t>(i));
    if (!connection->send(piece)) break;
    sent.insert(sent.end(), piece.begin(), piece.end());
    ASSERT_LT(sent.size(), 200'000'000u);
    client.poll();
  }
  EXPECT_LE(connection->unsent(), TcpConnection::kMostUnsent);
  // The refusal came because 50,000 more would have passed 1,048,576, so at least 998,577 bytes
  // are waiting.
  EXPECT_GT(connection->unsent(), TcpConnection::kMostUnsent / 2);

  server.non_blocking(true);
  Bytes buffer(1 << 20);
  ASSERT_TRUE(until([&] {
    asio::error_code error;
    const std::size_t size = server.read_some(asio::buffer(buffer), error);
    got.insert(got.end(), buffer.begin(), buffer.begin() + static_cast<std::ptrdiff_t>(size));
    return got.size() >= sent.size();
  }));
  EXPECT_TRUE(got == sent);
  EXPECT_EQ(connection->unsent(), 0u);
}

// Sends 4 MiB as fast as the client takes them and measures how much a single poll() hands on. The
// connection stops reading only after the limit is reached, so the last read may go beyond it by
// less than its 16 KiB; the margin of 100,000 covers that.
TEST_F(TcpTest, AFloodIsSpreadOverFrames) {
  std::size_t got = 0;
  client.connect(scope, "127.0.0.1", port, {.onData = [&](ByteView bytes) { got += bytes.size(); }});
  tcp::socket server = accept();
  server.non_blocking(true);
  const Bytes flood(4 << 20);
  std::size_t sent = 0, most = 0;
  ASSERT_TRUE(until([&] {
    asio::error_code error;
    sent += server.write_some(asio::buffer(flood.data() + sent, flood.size() - sent), error);
    const std::size_t before = got;
    client.poll();
    most = std::max(most, got - before);
    return got == flood.size();
  }));
  EXPECT_LT(most, Tcp::kMostPerPoll + 100'000);
}

// Ends two connections from inside their own onData, one by close() and one by destroying its
// scope. The 100,000 bytes sent to each need at least seven reads of 16 KiB, so more data is there
// to be heard after the first piece.
TEST_F(TcpTest, NothingIsHeardAfterClosing) {
  auto owner = std::make_unique<Scope>();
  Ref<TcpConnection> byCall, byScope;
  TcpEvents first = hear(), second = hear();
  first.onData = [&](ByteView) {
    heard.push_back("data");
    byCall->send(bytesOf("bye"));
    byCall->close();
  };
  second.onData = [&](ByteView) {
    heard.push_back("data");
    owner = nullptr;
  };
  byCall = client.connect(scope, "127.0.0.1", port, std::move(first));
  // The first has to be connected before the second begins, so that accept() returns them in this
  // order.
  ASSERT_TRUE(untilHeard("connected"));
  tcp::socket one = accept();
  byScope = client.connect(*owner, "127.0.0.1", port, std::move(second));
  tcp::socket two = accept();
  ASSERT_TRUE(until([&] { return byScope->connected(); }));
  heard.clear();
  for (tcp::socket* server : {&one, &two}) asio::write(*server, asio::buffer(Bytes(100'000)));
  ASSERT_TRUE(until([&] { return heard.size() == 2; }));
  for (int i = 0; i < 10; ++i) client.poll();
  EXPECT_THAT(heard, ElementsAre("data", "data"));
  EXPECT_FALSE(byScope->connected());
}

// Without a kind given, find() has no answer for the IPv6 address ::1. An unusable host still gets
// its one answer, an empty list, and no answer comes from inside find().
TEST(HostLookupTest, FindsIPv4Addresses) {
  HostLookup lookup;
  Scope scope;
  const auto find = [&](const char* host) {
    std::vector<std::vector<std::string>> answers;
    lookup.find(scope, host, [&](std::vector<std::string> found) { answers.push_back(std::move(found)); });
    EXPECT_TRUE(answers.empty());
    for (int i = 0; i < 5000 && answers.empty(); ++i) {
      lookup.poll();
      if (answers.empty()) usleep(1000);
    }
    // Polls again after the answer to show that it isn't repeated.
    lookup.poll();
    EXPECT_EQ(answers.size(), 1u);
    return answers.empty() ? std::vector<std::string>() : answers[0];
  };
  EXPECT_THAT(find("10.1.2.3"), ElementsAre("10.1.2.3"));
  EXPECT_THAT(find("localhost"), testing::Contains("127.0.0.1"));
  EXPECT_THAT(find("::1"), testing::IsEmpty());
  EXPECT_THAT(find(""), testing::IsEmpty());

  bool called = false;
  lookup.find(scope, "10.1.2.3", [&](const std::vector<std::string>&) { called = true; });
  // Even an address that needs no lookup is answered only in poll(), so ending the scope before it
  // suppresses the call.
  scope.end();
  lookup.poll();
  EXPECT_FALSE(called);
}

TEST(NetworkStateTest, TellsChangesOnce) {
  ManualClock clock;
  Scope scope;
  std::vector<NetworkInterface> interfaces{{"wifi w", true}};
  NetworkState state(clock, [&] { return interfaces; });
  int changes = 0;
  state.changed.listen(scope, [&] { ++changes; });
  interfaces[0].active = false;
  // The interfaces have changed, but no time has passed, so poll() doesn't look yet.
  state.poll();
  EXPECT_EQ(changes, 0);
  // The first of the three looks finds the change; the other two see the same state again and stay
  // quiet.
  for (int i = 0; i < 3; ++i) {
    clock.advance(NetworkState::kInterval);
    state.poll();
  }
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(state.interfaces(), interfaces);
  EXPECT_THAT(NetworkState::ofSystem(), testing::Contains(NetworkInterface{"lo", true}));
}

}  // namespace
