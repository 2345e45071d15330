#pragma once

// Where the game finds its servers: those that the settings name, or the built-in ones.

#include <cstdint>
#include <string>

#include "runtime/Runtime.h"

namespace velora {

struct Servers {
  struct Address {
    std::string host;
    std::uint16_t port = 0;
  };
  std::string login;  // with its scheme, such as https://login.example
  std::string game;   // the whole address that packages are posted to
  std::string files;  // in front of the addresses of files; ends with "/"
  Address party, chat, rooms;
  bool builtIn = false;  // they run inside the game

  /// What the built-in login service takes for every account's password, whatever the player types.
  static constexpr const char* kBuiltInPassword = "velora";

  static Servers& current() { return rt::the<Servers>(); }
};

}  // namespace velora
