// Connections to the stream servers: frames cut from the stream, and what handler and player get to know.

#include "core/GameSocket.h"

#include "core/ServedTest.h"

namespace velora {
namespace {

using asio::ip::tcp;
using testing::ElementsAre;

/// So many bytes of a letter, whose head tells a length: their own, unless given.
std::string frame(std::uint32_t size, char fill, std::optional<std::uint32_t> length = {}) {
  // The length goes into bytes 1 to 4, highest byte first, and byte 0 keeps the fill letter. A
  // size of 300, which is 0x012C, gives 0, 0, 1 and 0x2C. The size must be at least 5 for the head
  // to fit.
  std::string bytes(size, fill);
  for (int i = 0; i < 4; ++i) bytes[1 + i] = static_cast<char>(length.value_or(size) >> (24 - 8 * i));
  return bytes;
}

TEST(FrameCutterTest, FramesComeOutWholeHoweverTheyArrive) {
  const std::vector<std::string> frames{frame(12, 'a'), frame(300, 'b'), frame(13, '\xca')};
  const std::string stream = frames[0] + frames[1] + frames[2] + "rest";
  // The steps run from one byte to the whole stream of 329, so a cut falls at each place, inside
  // the heads too. The closing "rest" has four bytes, too few for a head of five, and must stay
  // unreported.
  for (std::size_t step = 1; step <= stream.size(); ++step) {
    FrameCutter cutter;
    std::vector<std::string> got;
    for (std::size_t at = 0; at < stream.size(); at += step) {
      ASSERT_TRUE(cutter.take(rt::bytesOf(stream.substr(at, step)),
                              [&](rt::ByteView whole) { got.push_back(rt::textOf(whole)); }));
    }
    ASSERT_EQ(got, frames) << "in steps of " << step;
  }
}

// The least length taken is 12 and the greatest is 4 << 20, both included. The second frame brings
// only its first 6 bytes, so a sound length leaves it waiting, while a bad one is refused from the
// head alone. Either way the frame before it has been handed out, hence one call.
TEST(FrameCutterTest, StopsAtALengthThatNoServerSends) {
  const struct {
    std::uint32_t length;
    bool sound;
  } cases[] = {{0, false},         {11, false}, {12, true}, {4 << 20, true}, {(4 << 20) + 1, false},
               {0xFFFFFFFF, false}};
  for (const auto& c : cases) {
    FrameCutter cutter;
    int before = 0;
    const std::string stream = frame(20, 'a') + frame(6, 'b', c.length);
    EXPECT_EQ(cutter.take(rt::bytesOf(stream), [&](rt::ByteView) { ++before; }), c.sound) << c.length;
    EXPECT_EQ(before, 1) << c.length;
  }
}

// The fixture is itself the handler and notes the player's notices in the same list, so a test can
// check the order between the two.
class GameSocketTest : public ServedTest, public ITcpHandler {
 protected:
  GameSocketTest() {
    rt::the<ConnectionNotices>() = {.showPending = [this](const std::string& tip) { heard.push_back(tip); },
                                    .hidePending = [this] { heard.push_back("hide"); }};
  }
  void onServerMsg(rt::ByteView frame) override {
    heard.push_back(rt::textOf(frame));
    if (onFrame) onFrame();
  }
  void onConnected() override { heard.push_back("connected"); }
  void onClosed() override { heard.push_back("closed"); }
  void onFailed() override { heard.push_back("broken"); }
  void onConnectFailed() override {
    heard.push_back(socket->retried() ? "failed again" : "failed");
    if (onFailure) onFailure();
  }

  bool settleUntil(const std::string& last) {
    return settle([&] { return !heard.empty() && heard.back() == last; });
  }
  /// Connects, and answers the server's side.
  tcp::socket connect() {
    // The system completes a connection to a listening port before accept() is called, so waiting
    // for "connected" first does not hang.
    socket->connectByHost("127.0.0.1", port);
    EXPECT_TRUE(settleUntil("connected"));
    heard.clear();
    return acceptor.accept();
  }
  /// Whether the server sees the connection end.
  bool ended(tcp::socket& peer) {
    // A blocking read would stop the frames that the socket under test needs. "Would block" means
    // the connection is still open; another error means that it has ended.
    peer.non_blocking(true);
    return settle([&] {
      char byte;
      asio::error_code error;
      peer.read_some(asio::buffer(&byte, 1), error);
      return error && error != asio::error::would_block;
    });
  }

  asio::io_context io;
  tcp::acceptor acceptor{io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  // Kept apart from the acceptor, so that the port is still known after the acceptor has been
  // closed.
  const std::uint16_t port = acceptor.local_endpoint().port();
  std::vector<std::string> heard;  // by handler and player, in order
  std::function<void()> onFrame, onFailure;
  // Declared last and so destroyed first: its destructor may still hide the pending window, which
  // writes to `heard`.
  std::unique_ptr<GameSocket> socket = std::make_unique<GameSocket>(*this);
};

TEST_F(GameSocketTest, TalksToItsServer) {
  socket->sendPackage(rt::bytesOf("too early"));
  socket->connectByHost("127.0.0.1", port);
  socket->sendPackage(rt::bytesOf("still too early"));
  ASSERT_TRUE(settleUntil("connected"));
  EXPECT_THAT(heard, ElementsAre("连接中...", "hide", "connected"));
  heard.clear();
  tcp::socket peer = acceptor.accept();
  // Neither the two early packages nor this empty one may leave bytes in the stream: the first
  // five that the server reads are "hello".
  socket->sendPackage({});
  socket->sendPackage(rt::bytesOf("hello"));
  char got[5];
  asio::read(peer, asio::buffer(got));
  EXPECT_EQ(std::string(got, 5), "hello");

  const std::string a = frame(20, 'a'), b = frame(30, 'b');
  // Three bytes of the second frame do not complete its head, so only the first is told until the
  // others follow.
  asio::write(peer, asio::buffer(a + b.substr(0, 3)));
  ASSERT_TRUE(settleUntil(a));
  asio::write(peer, asio::buffer(b.substr(3)));
  peer.close();
  ASSERT_TRUE(settleUntil("closed"));
  EXPECT_THAT(heard, ElementsAre(a, b, "closed"));
  EXPECT_FALSE(socket->connected());
}

TEST_F(GameSocketTest, TellsEveryFailure) {
  // With nobody listening, the port refuses. The retry starts from inside the failure handler and
  // happens once, since retried() is true the second time.
  acceptor.close();
  onFailure = [this] {
    if (!socket->retried()) socket->retryConnect("127.0.0.1", port);
  };
  socket->connectByHost("127.0.0.1", port);
  ASSERT_TRUE(settleUntil("failed again"));
  EXPECT_THAT(heard, ElementsAre("连接中...", "hide", "failed", "连接中...", "hide", "failed again"));
}

TEST_F(GameSocketTest, ABrokenConnectionIsNotOneNeverMade) {
  tcp::socket peer = connect();
  peer.set_option(asio::socket_base::linger(true, 0));  // closes by a reset
  peer.close();
  ASSERT_TRUE(settleUntil("broken"));
  EXPECT_THAT(heard, ElementsAre("broken"));
}

TEST_F(GameSocketTest, AnImpossibleLengthEndsTheConnection) {
  tcp::socket peer = connect();
  const std::string good = frame(20, 'a');
  // A length of 5 is below the least of 12. The good frame before it still arrives, and the end is
  // told as closed, not as broken.
  asio::write(peer, asio::buffer(good + frame(20, 'b', 5)));
  ASSERT_TRUE(settleUntil("closed"));
  EXPECT_THAT(heard, ElementsAre(good, "closed"));
  EXPECT_TRUE(ended(peer));
  heard.clear();

  peer = connect();  // and leaves nothing behind for the next one
  asio::write(peer, asio::buffer(good));
  EXPECT_TRUE(settleUntil(good));
}

TEST_F(GameSocketTest, AFrameMayEndItsConnection) {
  const std::string a = frame(20, 'a');
  // The order matters: the second way destroys the socket, and connect() needs one.
  const std::function<void()> ends[] = {[this] { socket->close(); }, [this] { socket.reset(); }};
  for (const auto& end : ends) {
    onFrame = end;
    tcp::socket peer = connect();
    // After the first frame ends the connection, neither the sound second frame nor the bad length
    // of the third may be told, though all came in one write.
    asio::write(peer, asio::buffer(a + frame(20, 'b') + frame(20, 'c', 1)));
    ASSERT_TRUE(ended(peer));
    EXPECT_THAT(heard, ElementsAre(a));
  }
}

TEST_F(GameSocketTest, ThePendingWindowGoesWithItsConnection) {
  socket->connectByHost("127.0.0.1", port);
  socket->close();
  EXPECT_THAT(heard, ElementsAre("连接中...", "hide"));
  socket->connectByHost("127.0.0.1", port);
  socket.reset();
  // Lets some frames pass, in which a late result of the abandoned connection would show up.
  frames(3);
  EXPECT_THAT(heard, ElementsAre("连接中...", "hide", "连接中...", "hide"));
}

}  // namespace
}  // namespace velora
