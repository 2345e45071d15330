#pragma once

// The native calls on a Linux desktop. A text to share is put on the clipboard; the browser and the installer
// are what the desktop opens such things with, files are chosen by zenity. Programs are started without a
// shell and get none of the game's open files and connections.

#include <sys/types.h>

#include <vector>

#include "runtime/native/FileDialog.h"
#include "runtime/native/Native.h"

namespace velora::rt {

class DesktopNative : public Native, public FileDialog {
 public:
  ~DesktopNative() override;
  bool shareText(const std::string& text, const std::string& scene) override;
  bool openAddress(const std::string& address) override;
  bool installPackage(const std::filesystem::path& package) override;
  bool choose(Scope& scope, const Kind& kind, Chosen chosen) override;
  void poll() override;

 private:
  /// A program that says something writes it into `output`.
  bool start(const std::vector<std::string>& command, int output = -1);
  void readChoice();

  std::vector<pid_t> programs_;  // those that have not been seen to end
  int dialog_ = -1;              // where the open file dialog writes what was chosen
  pid_t dialogProgram_ = 0;
  std::string choice_;  // as far as it has come
  Chosen chosen_;
};

}  // namespace velora::rt
