#pragma once

// The file server in small: the version data, the music list with its tracks, the list of all art, and every
// file that was shipped with the game.

#include <filesystem>

#include "sandbox/WebServer.h"

namespace velora::sandbox {

class FileHost {
 public:
  explicit FileHost(std::filesystem::path application);

  /// Ends with "/", as the addresses of files want it.
  std::string address() const { return web_.address() + "/mobileRes/"; }

  /// What versionData.dat and vantormobile_new.apk hold from now on. An empty version: there is none.
  void publish(const std::string& version, const std::string& package, bool damaged = false);

 private:
  std::string versionData() const;
  std::string fileList() const;

  const std::filesystem::path application_;
  mutable std::mutex mutex_;  // guards what follows
  std::string version_, package_;
  bool damaged_ = false;
  WebServer web_;
};

}  // namespace velora::sandbox
