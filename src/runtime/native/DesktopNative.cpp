#include "runtime/native/DesktopNative.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "base/Log.h"
#include "runtime/net/WebAddress.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {

/// Starts a program found on the search path. False when there is none.
bool DesktopNative::start(const std::vector<std::string>& command) {
  std::vector<char*> arguments;
  for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addclosefrom_np(&files,
                                           3);  // a browser that stays open must not hold our connections
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
  pid_t id = 0;
  const int error = posix_spawnp(&id, arguments[0], &files, &attributes, arguments.data(), environ);
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) {
    trace("can't start ", command[0]);
    return false;
  }
  programs_.push_back(id);
  return true;
}

bool DesktopNative::shareText(const std::string& text, const std::string&) {
  setClipboardText(text);
  return true;
}

bool DesktopNative::openAddress(const std::string& address) {
  const auto web = webAddress(address);
  return web && start({"xdg-open", *web});
}

bool DesktopNative::installPackage(const std::filesystem::path& package) {
  // Only what is a package by its content goes to the installer: any other file might be run instead.
  constexpr std::string_view kMark = "!<arch>\ndebian-binary";
  std::string head(kMark.size(), '\0');
  std::ifstream(package, std::ios::binary).read(head.data(), static_cast<std::streamsize>(head.size()));
  if (head != kMark) {
    trace("no package for this system: ", package.string());
    return false;
  }
  return start({"xdg-open", std::filesystem::absolute(package).string()});
}

void DesktopNative::poll() {
  std::erase_if(programs_, [](pid_t program) { return waitpid(program, nullptr, WNOHANG) != 0; });
}

}  // namespace velora::rt
