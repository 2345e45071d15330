#pragma once

// The game's folders and the files in them.
//
//   files.write(scope, Place::Player, "settings", bytes, [](bool written) { ... });
//   if (auto bytes = files.read(Place::Player, "settings")) ...
//
// A file is addressed by its place and a name with "/" between its parts. Names may come from outside:
// whatever steps they hold, they stay below their place.
//
// Writing goes on in the background, in the order of the calls. A file is replaced as a whole or not at all,
// also when the power fails; what a killed game has left unfinished goes with the next write to its folder.
// What was handed to write() counts at once: exists(), size() and read() answer from it while it is on its
// way to the disk. Only path() leads to the disk itself; use it after the write has ended.

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "base/Scope.h"
#include "runtime/files/Bytes.h"

namespace velora::rt {

enum class Place {
  Application,  // shipped with the game; read only
  Documents,    // cached files, first choice
  Storage,      // the application's own storage; cached files too
  Player,       // settings, remembered accounts, histories: what clearing the cache leaves alone
};

struct Folders {
  std::filesystem::path application, documents, storage, player;

  /// The usual places of this user (XDG), with the given folder of shipped files.
  static Folders ofUser(std::filesystem::path application);
  /// All of them below one folder, for tests.
  static Folders below(const std::filesystem::path& root);
};

class Files {
 public:
  explicit Files(Folders folders);
  /// Waits until everything is written.
  ~Files();
  Files(const Files&) = delete;
  Files& operator=(const Files&) = delete;

  // --- reading ---

  bool exists(Place place, std::string_view name) const;
  std::optional<std::uintmax_t> size(Place place, std::string_view name) const;
  /// None when there is no such file or it can't be read.
  std::optional<Bytes> read(Place place, std::string_view name) const;
  /// The names of the files and folders in a folder, sorted.
  std::vector<std::string> list(Place place, std::string_view folder = {});

  // --- changing ---

  /// Replaces a file, or makes it and the folders it needs. `done` hears whether that worked. Once called,
  /// the file is written also when the scope ends before.
  Subscription write(Scope& scope, Place place, std::string_view name, Bytes bytes,
                     std::function<void(bool written)> done = {});
  /// Deletes a file, or a folder with all that is in it. False when that failed; a missing one counts as
  /// deleted.
  bool remove(Place place, std::string_view name);
  /// Deletes all that a place holds.
  bool clear(Place place);

  // --- addresses ---

  /// Where a file lies, or would lie, on the disk.
  std::filesystem::path path(Place place, std::string_view name) const;
  /// The same as a "file://" address.
  std::string address(Place place, std::string_view name) const;
  /// Reads such an address. None for an address that leads out of the game's folders.
  std::optional<Bytes> readAddress(std::string_view address) const;

  // --- running ---

  /// Calls back for every write that has ended. The runtime does this once a frame.
  void poll();
  /// Waits until all writes have ended; the next poll() tells their outcomes.
  void finish();

 private:
  struct Write {
    std::filesystem::path path;
    std::shared_ptr<const Bytes> bytes;
    Subscription subscription;
    std::function<void(bool)> done;
    bool written = false;
  };
  const std::filesystem::path& folder(Place place) const;
  std::shared_ptr<const Bytes> underWay(const std::filesystem::path& path) const;
  std::optional<Bytes> readPath(const std::filesystem::path& path) const;
  void work();

  const Folders folders_;
  mutable std::mutex mutex_;  // guards what follows
  std::condition_variable changed_;
  std::deque<std::shared_ptr<Write>> waiting_;  // the first one is being written
  std::vector<std::shared_ptr<Write>> ended_;
  bool closing_ = false;
  std::thread writer_;  // starts with the first write
};

}  // namespace velora::rt
