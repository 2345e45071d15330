#include "app/GameUser.h"
#include "app/InterfaceMgr.h"
#include "features/party/IPartyTcp.h"
#include "features/party/codes.schema.h"
#include "wire/TcpJVTUtil.h"

namespace velora {

using rtppkg::CSTcpPkg;

namespace {

/// Why the server ends the connection, or none for a frame that does not say so.
std::optional<int> stopReason(rt::ByteView bytes) {
  constexpr std::size_t kCommand = 10;  // in the frame's head
  if (bytes.size() <= kCommand || bytes[kCommand] != rtppkg::TWEB_CMD_STOP) return std::nullopt;
  wire::ByteBuffer buffer(bytes);
  rtppkg::TcpWebPkg frame;
  frame.decode(buffer);
  return frame.tcpHead.tcpExt.StopExt->Reason;
}

}  // namespace

void PartyTcp::startConnect(const Servers::Address& server, std::function<void()> connected, Login login) {
  if (connected_ && (sendsLogin_ || login == Login::Left)) return connected();
  disconnect();
  TcpJVTUtil::instance().setUserInfo(InterfaceMgr::g_user->userid, InterfaceMgr::g_user->skey);
  whenConnected_ = std::move(connected);
  sendsLogin_ = login == Login::Sent;
  socket_ = std::make_unique<GameSocket>(*this);
  socket_->connectByHost(server.host, server.port);
}

void PartyTcp::disconnect() {
  connected_ = false;
  whenConnected_ = nullptr;
  if (socket_) socket_->close();
}

void PartyTcp::end(End how) {
  disconnect();
  ended.send(how);
}

void PartyTcp::onConnected() {
  connected_ = true;
  if (sendsLogin_) {
    CSTcpPkg package;
    wire::choose(package, &rtppkg::CSTcpPkgBody::login).emplace();  // the frame says who it is
    sendPackage(package);
  }
  if (const auto call = std::exchange(whenConnected_, nullptr)) call();
}

void PartyTcp::onConnectFailed() {
  if (socket_->retried()) return end(End::NotReached);
  const Servers::Address& server = Servers::current().party;
  socket_->retryConnect(server.host, server.port);
}

void PartyTcp::onClosed() {
  end(End::Closed);
}

void PartyTcp::sendPackage(CSTcpPkg& package) {
  if (!connected_) return;
  if (const auto* frame = TcpJVTUtil::instance().encode(&wire::makeReady(package)))
    socket_->sendPackage(frame->bytes());
}

void PartyTcp::onServerMsg(rt::ByteView frame) {
  if (const auto reason = stopReason(frame))
    return end(*reason == rtppkg::TWEB_ERR_AUTH_FAIL ? End::Elsewhere : End::Closed);
  wire::ByteBuffer buffer(frame);
  const auto package = TcpJVTUtil::instance().decode(&buffer);
  if (!package) return;
  if (package->head.cmd == rtppkg::CS_TCP_CMD_LOGIN) return end(End::Full);
  if (!sendsLogin_) disconnect();
  said_.send(*package);
}

}  // namespace velora
