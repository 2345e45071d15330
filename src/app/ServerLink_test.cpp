// The game's connection to a stream server, whatever the server does.

#include "app/ServerLink.h"

#include <asio.hpp>

#include "app/AppTest.h"

namespace velora {
namespace {

using asio::ip::tcp;
using testing::ElementsAre;

// Listens on the loopback interface at a port that the system picks, so links go through real
// sockets. Every end that a link tells is collected in `ends`.
class ServerLinkTest : public AppTest {
 protected:
  Servers::Address address() const { return {"127.0.0.1", port}; }
  template <class Link>
  tcp::socket connect(Link& link) {
    link.connect(address());
    // The system completes the handshake from the listening queue, so the link is connected before
    // accept() takes the peer.
    EXPECT_TRUE(settle([&] { return link.isConnected(); }));
    return acceptor.accept();
  }
  std::function<void(LinkEnd)> hear() {
    return [this](LinkEnd how) { ends.push_back(how); };
  }

  // The order of these members matters: the acceptor needs the context, and the port is read from
  // the acceptor.
  asio::io_context io;
  tcp::acceptor acceptor{io, tcp::endpoint(asio::ip::address_v4::loopback(), 0)};
  const std::uint16_t port = acceptor.local_endpoint().port();
  std::vector<LinkEnd> ends;
};

// Encodes a whole stop frame with the given reason, in the protocol of `Wire`.
template <class Wire>
std::string stopFrame(int reason) {
  typename Wire::Frame frame;
  Wire::stampHead(frame);
  Wire::user(frame).KXUserSimple.emplace();
  wire::choose(Wire::head(frame), Wire::kStop).emplace().Reason = reason;
  wire::ByteBuffer buffer;
  EXPECT_EQ(wire::makeReady(frame).encode(buffer), 0);
  return {buffer.bytes().begin(), buffer.bytes().end()};
}

TEST_F(ServerLinkTest, AServerMayStopItInWholeFramesAndInHalves) {
  // Returns the ends told after one frame. The lambda has the member's name, hence this->ends; the
  // first argument only carries the wrapper's type.
  const auto ends = [this](auto wrapper, Servers::Address Servers::*usual, const std::string& frame) {
    using Wrapper = typename decltype(wrapper)::type;
    ServerLink<Wrapper> link{usual, {.onConnected = [] {}, .onSaid = [](const auto&) {}, .onEnded = hear()}};
    tcp::socket peer = connect(link);
    asio::write(peer, asio::buffer(frame));
    EXPECT_TRUE(settle([&] { return !this->ends.empty(); }));
    EXPECT_FALSE(link.isConnected());
    // Empties the list too, so the next call does not see this end.
    return std::exchange(this->ends, {});
  };
  constexpr char kMagic = '\xca', kVersion = 1, kStop = 1, kUser = 1;
  // A head alone, twelve bytes: the stop command stands at index 10, where endSaidBy() looks, and
  // no body with a reason follows.
  const std::string head{kMagic, 0, 0, 0, 12, 0, 0, 0, 0, kVersion, kStop, kUser};
  const std::type_identity<TcpJVTUtil> party;
  const std::type_identity<ChatJVTUtil> chat;
  const std::type_identity<RmSrvTcpJVTUtil> rooms;
  EXPECT_THAT(ends(party, &Servers::party, head), ElementsAre(LinkEnd::Closed));
  EXPECT_THAT(ends(chat, &Servers::chat, head), ElementsAre(LinkEnd::Closed));
  EXPECT_THAT(ends(rooms, &Servers::rooms, head), ElementsAre(LinkEnd::Closed));

  constexpr int kIdle = 1, kSignedIn = 5, kFull = 6;
  // A reason that is neither of the two singled out counts as a plain close.
  EXPECT_THAT(ends(party, &Servers::party, stopFrame<PartyWire>(kIdle)), ElementsAre(LinkEnd::Closed));
  EXPECT_THAT(ends(party, &Servers::party, stopFrame<PartyWire>(kFull)), ElementsAre(LinkEnd::Full));
  EXPECT_THAT(ends(chat, &Servers::chat, stopFrame<ChatWire>(kSignedIn)), ElementsAre(LinkEnd::Elsewhere));
}

TEST_F(ServerLinkTest, TheUsualAddressIsTriedNextAndAllTakes15Seconds) {
  ServerLink<TcpJVTUtil> link{&Servers::party, {.onConnected = [] {}, .onEnded = hear()}};
  // The link holds a pointer to the member, not the address, so a change after its construction
  // still counts.
  Servers::current().party = address();
  link.connect({"127.0.0.1", 1});
  EXPECT_TRUE(settle([&] { return link.isConnected(); }));

  // Now the given address and the usual one are the same dead port, so the retry fails as well.
  Servers::current().party.port = 1;
  link.connect();
  EXPECT_TRUE(settle([&] { return !ends.empty(); }));
  EXPECT_THAT(std::exchange(ends, {}), ElementsAre(LinkEnd::NotReached));

  ::listen(acceptor.native_handle(), 0);  // a server with room for one caller, which is taken
  link.connect(address());
  // The attempt hangs, neither made nor refused, so only the timer can end it: still connecting at
  // 14,999 ms, over at 15,000.
  clock.advance(link.kPatience - 1);
  runtime.frame();
  EXPECT_TRUE(link.isConnecting());
  clock.advance(1);
  runtime.frame();
  EXPECT_FALSE(link.isConnecting());
  EXPECT_THAT(ends, ElementsAre(LinkEnd::NotReached));
}

}  // namespace
}  // namespace velora
