#pragma once

// Where the game finds its servers: those that the settings name, or the built-in ones.

#include <cstdint>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "runtime/Runtime.h"

namespace velora {

struct Servers {
  struct Address {
    std::string host;
    std::uint16_t port = 0;
    NLOHMANN_DEFINE_TYPE_INTRUSIVE(Address, host, port)
  };
  std::vector<std::string> login;  // each with its scheme, such as https://login.example
  std::string game;                // the whole address that packages are posted to
  std::string files;               // in front of the addresses of files; ends with "/"
  std::string heads;               // players' pictures; with its scheme
  std::string photos;       // the photo store, which names the host that takes a picture; with its scheme
  std::string photoDomain;  // the store's hosts: this one, and those whose names end with it
  Address party, chat, rooms;
  std::string partyDomain;   // other hosts of party rooms, that lists may lead to: as photoDomain
  std::string roomKey;       // for the room manager, the same for every player
  bool builtIn = false;      // those that the game brings along
  std::string password;      // what built-in ones take for everybody's, whatever the player types
  std::string updateKey;     // what updates from built-in ones are checked with, in place of the release key
  std::string damagedWorld;  // where their world lies now that they could not read; mostly empty

  // The built-in ones tell the games that share them where they are.
  NLOHMANN_DEFINE_TYPE_INTRUSIVE(Servers, login, game, files, heads, photos, photoDomain, party, chat, rooms,
                                 partyDomain, roomKey, builtIn, password, updateKey, damagedWorld)

  /// Whether a host, with its port if it has one, belongs to a domain.
  static bool belongs(const std::string& host, const std::string& domain);

  static Servers& current() { return rt::the<Servers>(); }
};

}  // namespace velora
