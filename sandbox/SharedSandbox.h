#pragma once

// The sandbox that all games of one user share, and its world that outlasts them.
//
// The servers run in a process of their own. The first game starts it, later ones join it, and it ends as
// soon as the last of them has gone, whatever way they went. In their folder lie:
//
//   world.db       the world
//   address.json   where the servers are
//   password       what it takes to sign in there; games know it, players don't need to
//   trace          what they had to say since they started
//   *.lock         who is there: a lock ends with its holder, so nothing stale ever stands in the way
//
// Only this user can read them, and so only this user's games find a way in.

#include <filesystem>

#include "app/Servers.h"

namespace velora::sandbox {

/// A lock on a file, between processes. It ends with its owner.
class FileLock {
 public:
  explicit FileLock(const std::filesystem::path& file);
  ~FileLock();
  FileLock(const FileLock&) = delete;
  FileLock& operator=(const FileLock&) = delete;

  enum Kind { Shared, Alone };
  void wait(Kind kind);
  /// False when another one is in the way.
  bool take(Kind kind);
  void release();

 private:
  const int file_;
};

/// A game's part in it: the servers last at least as long as this.
class SharedSandbox {
 public:
  /// Where they are not running yet, `program --serve FOLDER` is started, which has to call serve(). With
  /// `obeys` that is `--serve-developers`. Throws std::runtime_error when they do not start.
  SharedSandbox(const std::filesystem::path& folder, const std::filesystem::path& program,
                bool obeys = false);

  const Servers& servers() const { return servers_; }

 private:
  FileLock playing_;
  Servers servers_;
};

/// Runs the servers until no game needs them any more. `obeys` is for guard().
void serve(const std::filesystem::path& application, const std::filesystem::path& folder, bool obeys);

}  // namespace velora::sandbox
