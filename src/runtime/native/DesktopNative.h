#pragma once

// The native calls on a Linux desktop. A text to share is put on the clipboard; the browser and the installer
// are what the desktop opens such things with. Programs are started without a shell and get none of the
// game's open files and connections.

#include <sys/types.h>

#include <vector>

#include "runtime/native/Native.h"

namespace velora::rt {

class DesktopNative : public Native {
 public:
  bool shareText(const std::string& text, const std::string& scene) override;
  bool openAddress(const std::string& address) override;
  bool installPackage(const std::filesystem::path& package) override;
  void poll() override;

 private:
  bool start(const std::vector<std::string>& command);

  std::vector<pid_t> programs_;  // those that have not been seen to end
};

}  // namespace velora::rt
