#pragma once

// The settings: a readable file, "settings.json" in the player's folder.
//
// It is read when the game starts. A second after a change in the game what has changed there is written, and
// what is missing; all else in it stays, such as a setting with a slip in its name, or what has been written
// into it meanwhile. A file of that name among the shipped files comes first. While the file cannot be read the
// defaults count, and it is left as it is: it may name the servers on which the player's club is.

#include <string>

#include "app/Servers.h"

namespace velora {

struct ConfigDataFile {
  bool debugMode = false;    // developers' keys, commands and choice of server
  bool animationOn = false;  // whether furniture moves and the dance floor shines
  bool musicOn = true;

  // The servers. Without a game server the game brings its own.
  std::string gameWebServerUrl;  // files; ends with "/"
  std::string headServer;        // players' pictures: https://host
  std::string photoServer;       // the store of players' photographs: http://host
  std::string photoDomain;       // whose hosts may be sent pictures, such as photos.example
  std::string loginServer;       // https://host (http:// on this machine); or several
  std::string gameServer;        // http://host/data/webpkg
  std::string partyServer, chatServer, roomServer;  // host:port
  std::string partyDomain;                    // whose hosts may have party rooms, too, such as party.example
  std::string roomKey;                        // session key for roomServer
  std::string developmentServer, testServer;  // game servers that debugMode can choose
  std::string identityPage;  // where players register who they are, for the play-time limit: https://…
  std::string newsSite;      // in front of the address of a news page: https://host
  std::string rechargePage;  // where Z币 are bought: https://…/, and what that page knows the game by
  std::string rechargeToken;
  std::string payCentre;     // whose pages sell memberships: https://host
  std::string partnerGames;  // the site of the games that give presents together with this one, likewise

  bool operator==(const ConfigDataFile&) const = default;
};

class GameConfig {
 public:
  static constexpr const char* kFile = "settings.json";

  GameConfig();
  ~GameConfig();

  ConfigDataFile config;
  /// The file that is there and cannot be read; empty when all is well.
  const std::string& damagedFile() const { return damagedFile_; }

  /// Puts the settings into effect, and saves them a little later. What could not be written, as on a full
  /// disk, is written with the next change, at the game's end at the latest.
  void syncSetting();
  /// The servers that the settings name; none without a game server.
  std::optional<Servers> servers() const;
  /// They name other servers, which are of no use without it.
  bool lacksGameServer() const;

  /// None for a text that is no settings file, or names a server by something else than a text. What is
  /// missing in one has its default.
  static std::optional<ConfigDataFile> read(const std::string& text);

 private:
  void save();
  std::string damagedFile_;
  ConfigDataFile kept_;  // as they were last read or written
  Subscription save_;
  Scope scope_;
};

}  // namespace velora
