#pragma once

// The native calls on a Linux desktop, by the programs that desktops have for them.
//
// Boxes are shown by zenity, beside the running game; where that is missing, by SDL, and the game stands
// still until they are closed. A text to share is put on the clipboard, and a box says so. Programs are
// started without a shell and get none of the game's open files and connections.

#include <sys/types.h>

#include <optional>
#include <vector>

#include "runtime/native/Native.h"

namespace velora::rt {

class DesktopNative : public Native {
 public:
  ~DesktopNative() override;
  bool askToLeave(Scope& scope, const std::string& question, std::function<void()> leave) override;
  bool showMessage(const std::string& text) override;
  bool shareText(const std::string& text, const std::string& scene) override;
  bool openAddress(const std::string& address) override;
  bool installPackage(const std::filesystem::path& package) override;
  void poll() override;

 private:
  struct Program {
    pid_t id;
    std::function<void(int code)> ended;
  };
  pid_t start(const std::vector<std::string>& command, std::function<void(int code)> ended = {});
  void answer(bool yes);

  std::vector<Program> programs_;
  Subscription question_;  // active while it stands
  std::function<void()> leave_;
  std::optional<bool> answered_;  // by a box that was waited for
};

}  // namespace velora::rt
