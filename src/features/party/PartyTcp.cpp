#include "features/party/IPartyTcp.h"
#include "features/party/codes.schema.h"

namespace velora {

void PartyTcp::startConnect(const Servers::Address& server, std::function<void()> connected) {
  if (isConnected()) return connected();
  whenConnected_ = std::move(connected);
  link_.connect(server);
}

void PartyTcp::disconnect() {
  whenConnected_ = nullptr;
  link_.disconnect();
}

void PartyTcp::end(LinkEnd how) {
  disconnect();
  ended.send(how);
}

void PartyTcp::signIn() {
  send(&rtppkg::CSTcpPkgBody::login);  // the frame says who it is
  if (const auto call = std::exchange(whenConnected_, nullptr)) call();
}

void PartyTcp::take(const rtppkg::CSTcpPkg& package) {
  // Who is let in gets no answer to the login.
  package.head.cmd == rtppkg::CS_TCP_CMD_LOGIN ? end(LinkEnd::Full) : said_.send(package);
}

}  // namespace velora
