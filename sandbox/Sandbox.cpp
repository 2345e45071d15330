/*
 * Joins the login, game, file and stream servers over one set of accounts, and gathers their
 * addresses and keys into one Servers record.
 */
#include "sandbox/Sandbox.h"

namespace velora::sandbox {

// Members are built in the order of their declaration, and `game` must stay ahead of `files`: the
// lambda reaches into it, and it must also outlive `files`.
Sandbox::Sandbox(const std::filesystem::path& application, const rt::Clock& clock,
                 const std::filesystem::path& world, std::string password)
    : login(accounts, std::move(password)),
      game(accounts, clock, application / "sandbox", world),
      files(application, [this](WebServer& web) { game.offer(web); }) {}

void Sandbox::catchUp() {
  party.catchUp();
  chat.catchUp();
  rooms.catchUp();
}

Servers Sandbox::servers() const {
  Servers servers;
  servers.login = {login.address()};
  servers.game = game.address();
  servers.files = files.address();
  servers.heads = files.heads();
  servers.photos = files.photos();
  servers.photoDomain = "localhost";
  servers.party = {"127.0.0.1", party.port()};
  servers.chat = {"127.0.0.1", chat.port()};
  servers.rooms = {"127.0.0.1", rooms.port()};
  servers.roomKey = rooms.key();
  servers.builtIn = true;
  servers.password = login.password();
  servers.damagedWorld = game.damagedWorld();
  servers.updateKey = files.updateKey();
  return servers;
}

}  // namespace velora::sandbox
