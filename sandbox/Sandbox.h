#pragma once

// The servers that the game talks to when its settings name none. They run inside this program, on free ports
// of this machine, as long as the object lives; SharedSandbox.h lets several games share them. Their world
// lasts from start to start if it has a file.

#include "app/Servers.h"
#include "sandbox/FileHost.h"
#include "sandbox/FrameServer.h"
#include "sandbox/GameServer.h"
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
  FrameServer<PartyWire> party{accounts, game};
  FrameServer<ChatWire> chat{accounts, game};
  FrameServer<RoomWire> rooms{accounts, game, Accounts::newKey()};

  /// For tests, in which time runs faster than threads do: lets the stream servers do all that has arrived.
  void catchUp();

  Servers servers() const;
};

}  // namespace velora::sandbox
