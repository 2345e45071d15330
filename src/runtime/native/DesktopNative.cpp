/*
 * Starts desktop programs for the game's requests and clears up after them. openAddress(),
 * installPackage() and choose() prepare the arguments, and start() spawns the program and keeps
 * its id in programs_. choose() also leaves the reading end of a pipe in dialog_; poll() reads it
 * until the dialog has closed its own end, and then hands on the path. Without regular calls of
 * poll() no choice arrives and ended programs stay behind as zombies.
 */
#include "runtime/native/DesktopNative.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cctype>
#include <fstream>

#include "base/Log.h"
#include "runtime/net/WebAddress.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {

/// Starts a program found on the search path. False when there is none.
bool DesktopNative::start(const std::vector<std::string>& command, int output) {
  // The pointers lead into `command`, which outlives the spawn; the list has to end with a null.
  std::vector<char*> arguments;
  for (const std::string& argument : command) arguments.push_back(const_cast<char*>(argument.c_str()));
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  // The actions run in this order: the output must become stdout before everything from 3 upwards
  // is closed.
  if (output >= 0) posix_spawn_file_actions_adddup2(&files, output, STDOUT_FILENO);
  posix_spawn_file_actions_addclosefrom_np(&files,
                                           3);  // a browser that stays open must not hold our connections
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  // In a session of its own the program isn't ended by a Ctrl+C in the game's terminal.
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
  // A missing or shorter file leaves zero bytes in here, so the comparison fails without a look at
  // the stream.
  std::string head(kMark.size(), '\0');
  std::ifstream(package, std::ios::binary).read(head.data(), static_cast<std::streamsize>(head.size()));
  if (head != kMark) {
    trace("no package for this system: ", package.string());
    return false;
  }
  // An absolute path starts with a slash, so a file name like "-x" can't be taken for an option.
  return start({"xdg-open", std::filesystem::absolute(package).string()});
}

DesktopNative::~DesktopNative() {
  if (dialog_ < 0) return;
  close(dialog_);
  kill(dialogProgram_, SIGTERM);
}

bool DesktopNative::choose(Scope& scope, const Kind& kind, Chosen chosen) {
  // The dialog that is open keeps its callback; the new one is dropped.
  if (dialog_ >= 0) return true;
  std::string filter = "--file-filter=" + kind.name + " |";
  for (const std::string& ending : kind.endings) {
    // "png" becomes " *.[pP][nN][gG]", which matches capitals too.
    std::string pattern = " *.";
    for (const char c : ending) {
      pattern += {'[', c, static_cast<char>(std::toupper(static_cast<unsigned char>(c))), ']'};
    }
    filter += pattern;
  }
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) != 0) return false;
  const bool started = start({"zenity", "--file-selection", filter}, ends[1]);
  // While we held a writing end ourselves, read() would never report the end of the output.
  close(ends[1]);
  if (!started) return close(ends[0]), false;
  fcntl(ends[0], F_SETFL, O_NONBLOCK);
  dialog_ = ends[0];
  dialogProgram_ = programs_.back();
  choice_.clear();
  chosen_ = scope.guard(std::move(chosen));
  return true;
}

/// The dialog writes the path with a line break, or nothing, and ends.
void DesktopNative::readChoice() {
  char part[4096];
  ssize_t length = 0;
  while ((length = read(dialog_, part, sizeof part)) > 0) choice_.append(part, length);
  if (length < 0) return;  // it is still open
  close(std::exchange(dialog_, -1));
  if (choice_.ends_with('\n')) choice_.pop_back();
  // Both dialog_ and chosen_ are reset before the call, so the callback may open the next dialog.
  const Chosen chosen = std::exchange(chosen_, nullptr);
  if (!choice_.empty()) chosen(std::filesystem::path(choice_));
}

void DesktopNative::poll() {
  if (dialog_ >= 0) readChoice();
  // waitpid() gives 0 while a program runs. Its id, or -1 when there is nothing to wait for, takes
  // it off the list.
  std::erase_if(programs_, [](pid_t program) { return waitpid(program, nullptr, WNOHANG) != 0; });
}

}  // namespace velora::rt
