/*
 * Signs a second account in and posts its packages to the game server over HTTP, a new client for
 * each, handing back the decoded answer.
 */
#include "tests/OtherPlayer.h"

namespace velora {

OtherPlayer::OtherPlayer(sandbox::Sandbox& servers, std::uint32_t uin) : address_(servers.game.address()) {
  wire_.setUserInfo(uin, servers.accounts.signIn(uin));
}

std::optional<cspkg::CSPkg> OtherPlayer::ask(cspkg::CSPkg package) {
  const auto bytes = wire_.encode(&package)->bytes();
  // Starting two past the "//" skips the scheme's own slashes, so the next one found begins the
  // path.
  const std::size_t path = address_.find('/', address_.find("//") + 2);
  httplib::Client client(address_.substr(0, path));
  const auto answer =
      client.Post(address_.substr(path), {bytes.begin(), bytes.end()}, "application/octet-stream");
  if (!answer || answer->status != 200) return std::nullopt;
  wire::ByteBuffer body(std::vector<std::uint8_t>(answer->body.begin(), answer->body.end()));
  const auto answered = wire_.decode(&body);
  return answered ? std::optional(*answered) : std::nullopt;
}

}  // namespace velora
