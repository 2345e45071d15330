#pragma once

// What the world keeps, in one file: texts by their owner and name.
//
// A write is there as a whole or not at all, at whatever moment the program or the machine ends. The file is
// a SQLite database: `sqlite3 world.db` shows it while no game runs. One Store at a time has it open.
//
// A damaged file is renamed, with the time, and a new one begins. So is an empty one: a new file gets its
// name only when it is whole.

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <vector>

struct sqlite3;

namespace velora::sandbox {

class Store {
 public:
  using Texts = std::map<std::string, std::string>;
  struct Change {
    std::uint32_t owner;
    std::string name, text;
  };

  /// Makes the file and its folder if there are none. An empty path keeps everything in memory. Throws
  /// std::runtime_error when that can't be done.
  explicit Store(const std::filesystem::path& file);

  /// Where the file lies now that was found damaged; empty when all was well.
  const std::filesystem::path& damaged() const { return damaged_; }

  bool has(std::uint32_t owner) const;
  Texts read(std::uint32_t owner) const;
  /// Throws std::runtime_error when it can't be written, such as on a full disk; then nothing is.
  void write(const std::vector<Change>& changes);
  /// Renames a text that nobody can read any more, so that a new one can take its place.
  void setAside(std::uint32_t owner, const std::string& name);

 private:
  struct Close {
    void operator()(sqlite3* base) const;
  };
  bool open(const std::string& file);
  void create(const std::filesystem::path& file);
  void run(const char* sql);

  std::unique_ptr<sqlite3, Close> base_;
  std::filesystem::path damaged_;
};

}  // namespace velora::sandbox
