#pragma once

// The photo store in small: where players put their pictures, and where everybody sees them.
//
// A game asks it for the host that takes uploads, and posts a JPEG there. Both work at the server's hidden
// address only, so that nobody else fills the disk. Pictures are kept for good, beside
// the world. The store has another address at each start, so what belongs to the world remembers a picture's
// name, and makes the address when somebody asks.

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>

namespace velora::sandbox {

class WebServer;

class PhotoStore {
 public:
  /// An empty folder: they are not kept.
  explicit PhotoStore(std::filesystem::path folder) : folder_(std::move(folder)) {}

  /// Adds its pages to a server that has its address, and has not started yet.
  void offer(WebServer& web);

  /// Of an uploaded picture, or of a file that was shipped with the game, such as "res/photo/friend2_1.jpg".
  std::string addressOf(const std::string& name) const;
  /// The name of the picture that was uploaded to this address; none for any other address.
  std::optional<std::string> uploadedTo(const std::string& address) const;

 private:
  /// The picture's name; none when it can't be kept.
  std::optional<std::string> keep(const std::string& picture);
  std::string read(const std::string& name) const;

  const std::filesystem::path folder_;
  std::string address_;
  mutable std::mutex mutex_;  // guards what follows
  std::map<std::string, std::string> unkept_;
};

}  // namespace velora::sandbox
