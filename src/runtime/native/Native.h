#pragma once

// What the game asks of the device it runs on: sharing, the browser, the installer. A device may lack any of
// them; the call then says so by false, and nothing happens.

#include <filesystem>
#include <string>

namespace velora::rt {

class Native {
 public:
  virtual ~Native() = default;

  /// Hands a text on to the player's friends. `scene` names where to: "0" a chat, "1" the timeline.
  virtual bool shareText(const std::string& text, const std::string& scene) = 0;
  /// Opens a web address in the browser. Only http and https ones.
  virtual bool openAddress(const std::string& address) = 0;
  /// Hands a downloaded package to the system's installer.
  virtual bool installPackage(const std::filesystem::path& package) = 0;

  /// Looks after the programs that were started. The runtime does this once a frame.
  virtual void poll() {}
};

}  // namespace velora::rt
