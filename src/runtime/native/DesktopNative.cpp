#include "runtime/native/DesktopNative.h"

#include <SDL.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <fstream>

#include "base/Log.h"
#include "runtime/net/WebAddress.h"
#include "runtime/text/Clipboard.h"

namespace velora::rt {

namespace {

/// The text as zenity takes it, which reads backslashes as the beginning of special letters.
std::string zenityText(const std::string& text) {
  std::string out = "--text=";
  for (const char c : text) {
    if (c == '\\') out += c;
    out += c;
  }
  return out;
}

}  // namespace

DesktopNative::~DesktopNative() {
  question_.end();
}

/// Starts a program found on the search path. Its id, or 0 when there is no such program.
pid_t DesktopNative::start(const std::vector<std::string>& command, std::function<void(int)> ended) {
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
    return 0;
  }
  programs_.push_back({id, std::move(ended)});
  return id;
}

bool DesktopNative::askToLeave(Scope& scope, const std::string& question, std::function<void()> leave) {
  if (question_.active()) return true;
  leave_ = std::move(leave);
  const pid_t box = start({"zenity", "--question", "--title=Velora", "--no-markup", "--ok-label=确定",
                           "--cancel-label=取消", zenityText(question)},
                          [this](int code) { answer(code == 0); });
  if (box != 0) {
    question_ = scope.hold(Subscription::open([this, box] {  // a question that nobody asks any more goes away
      if (std::any_of(programs_.begin(), programs_.end(),
                      [&](const Program& each) { return each.id == box; })) {
        kill(box, SIGTERM);
      }
    }));
    return true;
  }
  const std::array<SDL_MessageBoxButtonData, 2> buttons{{
      {SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, "取消"},
      {SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, "确定"},
  }};
  const SDL_MessageBoxData data{SDL_MESSAGEBOX_INFORMATION,       nullptr,        "Velora", question.c_str(),
                                static_cast<int>(buttons.size()), buttons.data(), nullptr};
  int button = 0;
  if (SDL_ShowMessageBox(&data, &button) != 0) return false;
  question_ = scope.hold(Subscription::open());
  answered_ = button == 1;
  return true;
}

void DesktopNative::answer(bool yes) {
  const auto leave = std::exchange(leave_, {});
  const bool wanted = question_.active();
  question_.end();
  if (yes && wanted && leave) leave();
}

bool DesktopNative::showMessage(const std::string& text) {
  return start({"zenity", "--info", "--title=Velora", "--no-markup", zenityText(text)}) != 0 ||
         SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Velora", text.c_str(), nullptr) == 0;
}

bool DesktopNative::shareText(const std::string& text, const std::string&) {
  setClipboardText(text);
  return showMessage(text + "\n\n已复制，可以粘贴发给好友。");
}

bool DesktopNative::openAddress(const std::string& address) {
  const auto web = webAddress(address);
  return web && start({"xdg-open", *web}) != 0;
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
  return start({"xdg-open", std::filesystem::absolute(package).string()}) != 0;
}

void DesktopNative::poll() {
  if (answered_) answer(*std::exchange(answered_, {}));
  std::vector<std::pair<std::function<void(int)>, int>> ended;
  std::erase_if(programs_, [&](Program& program) {
    int status = 0;
    const pid_t found = waitpid(program.id, &status, WNOHANG);
    if (found == 0) return false;
    ended.emplace_back(std::move(program.ended), found > 0 && WIFEXITED(status) ? WEXITSTATUS(status) : -1);
    return true;
  });
  for (const auto& [tell, code] : ended) {
    if (tell) tell(code);
  }
}

}  // namespace velora::rt
