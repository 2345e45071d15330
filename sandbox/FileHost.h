#pragma once

// The file server in small: the version data, the music list with its tracks, the list of all art, and every
// file that was shipped with the game. It signs updates with a key that it makes when it starts and that
// never leaves it. Features add more, such as the players' head pictures (Answers::offer).

#include <filesystem>
#include <functional>

#include "sandbox/WebServer.h"
#include "start/VersionData.h"

namespace velora::sandbox {

class FileHost {
 public:
  /// `more` adds pages before it starts.
  explicit FileHost(std::filesystem::path application, const std::function<void(WebServer&)>& more = {});

  /// Ends with "/", as the addresses of files want it.
  std::string address() const { return web_.address() + "/mobileRes/"; }
  /// Where players' head pictures come from.
  std::string heads() const { return web_.address(); }
  /// Where players put pictures. Only games learn it.
  std::string photos() const { return web_.hiddenAddress(); }

  /// What its updates are checked with.
  std::string updateKey() const { return key_.publicHalf(); }

  /// What versionData.dat and vantormobile_new.apk hold from now on. An empty version: there is none.
  void publish(const std::string& version, const std::string& package, bool damaged = false);

 private:
  std::string versionData() const;
  std::string fileList() const;

  const std::filesystem::path application_;
  const UpdateKey key_;
  mutable std::mutex mutex_;  // guards what follows
  std::string version_, package_;
  bool damaged_ = false;
  WebServer web_;
};

}  // namespace velora::sandbox
