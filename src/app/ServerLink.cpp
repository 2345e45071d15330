/*
 * Takes one link through its life: an attempt under a timer, at most one retry at the usual
 * address, then frames in and packages out. Each incoming frame is first checked for a stop, which
 * ends the link; others are decoded and passed to onSaid. Refusals, timeouts, closings and stops
 * all go through end(), which closes the socket before it reports.
 */
#include "app/ServerLink.h"

#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/party/codes.schema.h"
#include "runtime/Runtime.h"

namespace velora {

namespace {

/// How the server ends the connection; none for a frame that does not say so.
template <class Wire>
std::optional<LinkEnd> endSaidBy(rt::ByteView bytes) {
  constexpr std::size_t kCommand = 10;  // in the head; these numbers are the same in all three protocols
  // Read straight from the bytes, so a stop whose body is absent or does not decode still ends the
  // link, as Closed. The frame must reach past this index.
  if (bytes[kCommand] != rtppkg::TWEB_CMD_STOP) return std::nullopt;
  wire::ByteBuffer buffer(bytes);
  typename Wire::Frame frame;
  const auto* stop = frame.decode(buffer) == 0 ? wire::chosen(Wire::head(frame), Wire::kStop) : nullptr;
  if (stop && stop->Reason == rtppkg::TWEB_ERR_AUTH_FAIL) return LinkEnd::Elsewhere;
  if (stop && stop->Reason == rtppkg::TWEB_ERR_MAX_CONN) return LinkEnd::Full;
  return LinkEnd::Closed;
}

}  // namespace

template <class Wrapper>
void ServerLink<Wrapper>::connect(const Servers::Address& server) {
  disconnect();
  const Servers& servers = Servers::current();
  const GameUser& user = *InterfaceMgr::g_user;
  // The room manager has one key for everybody.
  Wrapper::instance().setUserInfo(user.userid, usual_ == &Servers::rooms ? servers.roomKey : user.skey);
  // Covers both addresses: the retry in onConnectFailed() does not start it anew.
  patience_ = rt::Runtime::current().timers().after(scope_, kPatience, [this] { end(LinkEnd::NotReached); });
  socket_.connectByHost(server.host, server.port);
}

template <class Wrapper>
void ServerLink<Wrapper>::disconnect() {
  patience_.end();
  socket_.close();
}

template <class Wrapper>
void ServerLink<Wrapper>::end(LinkEnd how) {
  // Closes first, so a new connection that onEnded starts is not torn down here.
  disconnect();
  if (events_.onEnded) events_.onEnded(how);
}

template <class Wrapper>
bool ServerLink<Wrapper>::send(Package& package) {
  const auto* frame = isConnected() ? Wrapper::instance().encode(&wire::makeReady(package)) : nullptr;
  if (frame) socket_.sendPackage(frame->bytes());
  return frame != nullptr;
}

template <class Wrapper>
void ServerLink<Wrapper>::onConnected() {
  // Without this the timer would end a working connection once kPatience is over.
  patience_.end();
  // Not checked as onEnded is, so it must be set: calling an empty std::function throws.
  events_.onConnected();
}

template <class Wrapper>
void ServerLink<Wrapper>::onConnectFailed() {
  if (socket_.retried()) return end(LinkEnd::NotReached);
  const Servers::Address& server = Servers::current().*usual_;
  socket_.retryConnect(server.host, server.port);
}

template <class Wrapper>
void ServerLink<Wrapper>::onServerMsg(rt::ByteView bytes) {
  if (const auto how = endSaidBy<typename Wrapper::Protocol>(bytes)) return end(*how);
  wire::ByteBuffer buffer(bytes);
  if (const auto package = Wrapper::instance().decode(&buffer)) events_.onSaid(*package);
}

// The members are defined in this file, so a further wrapper needs its own line here to link.
template class ServerLink<TcpJVTUtil>;
template class ServerLink<ChatJVTUtil>;
template class ServerLink<RmSrvTcpJVTUtil>;

}  // namespace velora
