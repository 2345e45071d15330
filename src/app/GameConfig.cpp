/*
 * Loads the settings at the start and merges changes back into the player's file. One table of
 * names serves reading and writing alike. What was last read or written is kept beside the live
 * settings, and the difference between the two decides what a save puts into the file, and whether
 * the end of the game needs one. A file that cannot be read turns saving off for the whole run.
 */
#include "app/GameConfig.h"

#include <charconv>
#include <nlohmann/json.hpp>
#include <sstream>

#include "app/InterfaceMgr.h"
#include "app/MusicLogic.h"
#include "base/Log.h"
#include "core/MobileLoaderManager.h"

namespace velora {

namespace {

constexpr std::int64_t kSaveAfter = 1000;  // ms

/// Goes over all settings with their names, for reading and for writing.
template <class Config, class Call>
void each(Config& config, Call call) {
  // The name is the key in the file. A setting missing from this table is neither read nor saved.
  call("debugMode", config.debugMode);
  call("animationOn", config.animationOn);
  call("musicOn", config.musicOn);
  call("gameWebServerUrl", config.gameWebServerUrl);
  call("headServer", config.headServer);
  call("photoServer", config.photoServer);
  call("photoDomain", config.photoDomain);
  call("loginServer", config.loginServer);
  call("gameServer", config.gameServer);
  call("partyServer", config.partyServer);
  call("chatServer", config.chatServer);
  call("roomServer", config.roomServer);
  call("partyDomain", config.partyDomain);
  call("roomKey", config.roomKey);
  call("developmentServer", config.developmentServer);
  call("testServer", config.testServer);
  call("identityPage", config.identityPage);
  call("newsSite", config.newsSite);
  call("rechargePage", config.rechargePage);
  call("rechargeToken", config.rechargeToken);
  call("payCentre", config.payCentre);
  call("partnerGames", config.partnerGames);
}

// "chat.example:6670" becomes the host and port 6670. Without a colon, or without digits right
// after it, the port stays 0.
Servers::Address addressOf(const std::string& text) {
  Servers::Address address{text, 0};
  const std::size_t colon = text.rfind(':');
  if (colon == std::string::npos) return address;
  std::from_chars(text.data() + colon + 1, text.data() + text.size(), address.port);
  address.host.resize(colon);
  return address;
}

}  // namespace

std::optional<ConfigDataFile> GameConfig::read(const std::string& text) {
  // With false the parser doesn't throw: broken text gives a value that is no object, and is
  // refused below like a list or a bare number.
  const auto file = nlohmann::json::parse(text, nullptr, false);
  if (!file.is_object()) return std::nullopt;
  ConfigDataFile config;
  bool readable = true;
  // A switch of the wrong type keeps its default, but a wrong type for a text refuses the whole
  // file: "musicOn": 1 is passed over, "gameServer": 1 is not.
  each(config, [&]<class T>(const char* name, T& value) {
    const auto found = file.find(name);
    if (found == file.end()) return;
    if constexpr (std::is_same_v<T, bool>) {
      if (found->is_boolean()) value = found->template get<bool>();
    } else if (found->is_string()) {
      value = found->template get<std::string>();
    } else {
      readable = false;
    }
  });
  return readable ? std::optional(config) : std::nullopt;
}

GameConfig::GameConfig() {
  rt::Files& files = rt::Runtime::current().files();
  for (const rt::Place place : {rt::Place::Application, rt::Place::Player}) {
    if (!files.exists(place, kFile)) continue;
    const auto bytes = files.read(place, kFile);
    if (const auto found = bytes ? read(rt::textOf(*bytes)) : std::nullopt) {
      config = kept_ = *found;
    } else {
      damagedFile_ = files.path(place, kFile).string();
      trace("settings: ", damagedFile_, " cannot be read, the defaults are used");
    }
    // The first file that exists decides, even when it is damaged; the player's is then not tried.
    return;
  }
}

GameConfig::~GameConfig() {
  // Catches a change whose second is not yet up, and one that could not be written: both leave
  // config different from kept_.
  if (damagedFile_.empty() && config != kept_) save();
}

void GameConfig::syncSetting() {
  MobileLoaderManager::setUrl(Servers::current().files);
  // The scene has to exist by now, while the music may still be missing.
  InterfaceMgr::g_scene->showEffects(config.animationOn);
  if (InterfaceMgr::g_music_mobile) InterfaceMgr::g_music_mobile->setOn(config.musicOn);
  // A waiting save takes later changes along, since it looks at config only when it runs.
  if (!save_ && damagedFile_.empty()) {
    save_ = rt::Runtime::current().timers().after(scope_, kSaveAfter, [this] { save(); });
  }
}

void GameConfig::save() {
  // Frees save_, or syncSetting() would take the save for still waiting.
  save_.end();
  rt::Files& files = rt::Runtime::current().files();
  // Read afresh, so that edits made during the game survive. With no file yet, the empty object
  // lacks every name and all settings get written.
  const auto bytes = files.read(rt::Place::Player, kFile);
  auto file =
      bytes ? nlohmann::ordered_json::parse(*bytes, nullptr, false) : nlohmann::ordered_json::object();
  if (!file.is_object()) return;  // somebody is at work on it
  nlohmann::json before;
  each(kept_, [&](const char* name, const auto& value) { before[name] = value; });
  each(config, [&](const char* name, const auto& value) {
    // If music was switched off in the game and headServer edited by hand, only musicOn is
    // replaced.
    if (!file.contains(name) || before[name] != value) file[name] = value;
  });
  files.write(scope_, rt::Place::Player, kFile, rt::bytesOf(file.dump(2) + "\n"),
              [this, before = kept_](bool written) {
                if (!written) kept_ = before;
              });
  kept_ = config;
}

bool GameConfig::lacksGameServer() const {
  // Joined, the seven addresses are empty only if each one is. A roomKey or a domain alone doesn't
  // count.
  return config.gameServer.empty() &&
         !(config.gameWebServerUrl + config.headServer + config.photoServer + config.loginServer +
           config.partyServer + config.chatServer + config.roomServer)
              .empty();
}

std::optional<Servers> GameConfig::servers() const {
  if (config.gameServer.empty()) return std::nullopt;
  Servers servers;
  std::istringstream logins(config.loginServer);
  // Splits at white space, so several login servers stand in one text; an empty text gives an
  // empty list.
  for (std::string login; logins >> login;) servers.login.push_back(login);
  servers.game = config.gameServer;
  servers.files = config.gameWebServerUrl;
  servers.heads = config.headServer;
  servers.photos = config.photoServer;
  servers.photoDomain = config.photoDomain;
  servers.party = addressOf(config.partyServer);
  servers.chat = addressOf(config.chatServer);
  servers.rooms = addressOf(config.roomServer);
  servers.partyDomain = config.partyDomain;
  servers.roomKey = config.roomKey;
  return servers;
}

}  // namespace velora
