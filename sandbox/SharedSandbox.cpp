#include "sandbox/SharedSandbox.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>
#include <thread>

#include "sandbox/Guard.h"
#include "sandbox/Sandbox.h"

namespace velora::sandbox {

namespace fs = std::filesystem;

namespace {

// Every game holds the first one, together with the others; the servers wait for the moment when nobody does.
// The second one is the servers'. With the third one games join one after the other, so that only one of them
// starts the servers.
constexpr const char *kPlaying = "playing.lock", *kServing = "serving.lock", *kJoining = "joining.lock";
constexpr const char *kAddress = "address.json", *kTrace = "trace";

constexpr auto kLongestStart = std::chrono::seconds(20);
constexpr unsigned kLongestEnd = 5;  // seconds

const fs::path& madeFolder(const fs::path& folder) {
  fs::create_directories(folder);
  fs::permissions(folder, fs::perms::owner_all);
  return folder;
}

/// Starts a program that lives on when this one, or its terminal, has gone.
pid_t start(const fs::path& program, std::string option, const fs::path& folder) {
  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
  posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_addopen(&files, 2, (folder / kTrace).c_str(),
                                   O_WRONLY | O_CREAT | O_TRUNC | O_APPEND, 0600);
  posix_spawn_file_actions_addclosefrom_np(&files, 3);
  posix_spawnattr_t manner;
  posix_spawnattr_init(&manner);
  posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETSID);
  std::string name = program, where = folder;
  char* const arguments[] = {name.data(), option.data(), where.data(), nullptr};
  pid_t started = 0;
  const int error = posix_spawn(&started, program.c_str(), &files, &manner, arguments, environ);
  posix_spawnattr_destroy(&manner);
  posix_spawn_file_actions_destroy(&files);
  if (error != 0) throw std::runtime_error("cannot start " + name);
  return started;
}

/// The same at every start: players can have the game remember what it has signed in with.
std::string password(const fs::path& file) {
  std::string known;
  if (std::ifstream(file) >> known) return known;
  known = Accounts::newKey();
  std::ofstream(file) << known;
  return known;
}

/// Waits until the servers have said where they are. `started` is their process, 0 if another game started
/// it.
Servers waitForServers(const fs::path& folder, pid_t started) {
  const auto end = std::chrono::steady_clock::now() + kLongestStart;
  while (std::chrono::steady_clock::now() < end) {
    if (std::ifstream address(folder / kAddress); address)
      return nlohmann::json::parse(address).get<Servers>();
    if (started != 0 && waitpid(started, nullptr, WNOHANG) == started) break;
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  throw std::runtime_error("its servers do not start; " + (folder / kTrace).string() + " says why");
}

}  // namespace

FileLock::FileLock(const fs::path& file) : file_(open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
  if (file_ < 0) throw std::runtime_error("cannot write " + file.string());
}

FileLock::~FileLock() {
  close(file_);
}

void FileLock::wait(Kind kind) {
  while (flock(file_, kind == Shared ? LOCK_SH : LOCK_EX) != 0 && errno == EINTR) continue;
}

bool FileLock::take(Kind kind) {
  return flock(file_, (kind == Shared ? LOCK_SH : LOCK_EX) | LOCK_NB) == 0;
}

void FileLock::release() {
  flock(file_, LOCK_UN);
}

SharedSandbox::SharedSandbox(const fs::path& folder, const fs::path& program, bool obeys)
    : playing_(madeFolder(folder) / kPlaying) {
  playing_.wait(FileLock::Shared);
  FileLock joining(folder / kJoining), serving(folder / kServing);
  joining.wait(FileLock::Alone);
  pid_t started = 0;
  if (serving.take(FileLock::Alone)) {
    fs::remove(folder / kAddress);  // of servers that were killed
    serving.release();
    started = start(program, obeys ? "--serve-developers" : "--serve", folder);
  }
  servers_ = waitForServers(folder, started);
}

void serve(const fs::path& application, const fs::path& folder, bool obeys) {
  umask(077);
  // The locks outlive the servers: a game that starts meanwhile waits, and then starts new ones.
  FileLock playing(folder / kPlaying), serving(folder / kServing);
  if (!serving.take(FileLock::Alone)) return;
  const rt::SystemClock clock;
  Sandbox sandbox(application, clock, folder / "world.db", password(folder / "password"));
  sandbox.game.change([obeys](World& world) { guard(world, obeys); });
  const fs::path unfinished = folder / "address.new";
  if (!(std::ofstream(unfinished) << nlohmann::json(sandbox.servers()) << std::flush)) {
    throw std::runtime_error("cannot write " + unfinished.string());
  }
  fs::rename(unfinished, folder / kAddress);

  playing.wait(FileLock::Alone);
  fs::remove(folder / kAddress);
  alarm(kLongestEnd);  // what was accepted has been written: nothing is worth a process that stays
}

}  // namespace velora::sandbox
