#pragma once

// The servers that the game talks to when its settings name none. They run inside this program, on free ports
// of this machine, as long as the object lives; SharedSandbox.h lets several games share them. Their world
// lasts from start to start if it has a file.

#include "app/Servers.h"
#include "sandbox/FileHost.h"
#include "sandbox/GameServer.h"
#include "sandbox/StreamServer.h"
#include "sandbox/login/LoginService.h"

namespace velora::sandbox {

struct Sandbox {
  /// `world` is the world's file; an empty one: it is not kept. The password is everybody's.
  Sandbox(const std::filesystem::path& application, const rt::Clock& clock,
          const std::filesystem::path& world = {},
          std::string password = std::string(LoginService::kPassword));

  Accounts accounts;
  LoginService login;
  GameServer game;
  FileHost files;
  std::unique_ptr<StreamServer> party = partyServer(accounts), chat = chatServer(accounts),
                                rooms = roomServer(accounts);

  Servers servers() const;
};

}  // namespace velora::sandbox
