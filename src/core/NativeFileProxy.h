#pragma once

// The file cache: a copy on this device of every file that the loaders fetch by its address.
//
// A file is looked for in the application folder first, then in the documents folder, then in the
// application's storage; what is in none is fetched from the network. Only complete files are kept, in the
// documents folder.
//
// A file's name in the cache follows its address: http://host/a/b.png?v=2 becomes http_/host/a/b.png_v=2, and
// in the two cache folders the suffix "_ravelle" is added.

#include <filesystem>
#include <optional>
#include <string>

#include "runtime/files/Files.h"

namespace velora {

class NativeFileProxy {
 public:
  static NativeFileProxy& instance();

  /// Put in front of relative addresses that are fetched from the network.
  std::string currentDomain;

  /// Where an address is read from now: a "file://" address of the first copy, or a network address.
  std::string selectFileLoadUrl(const std::string& url) const;
  /// The same, whatever copies there are.
  std::string networkAddress(const std::string& url) const;
  /// Whether there is a copy on this device.
  bool getFileCached(const std::string& url) const;
  /// Where that copy lies on the disk, for what reads files itself.
  std::optional<std::filesystem::path> path(const std::string& url) const;
  /// The bytes of that copy.
  std::optional<rt::Bytes> read(const std::string& url) const;
  /// Keeps a copy. True when there was one already and it was left alone; else `cachedHandler` hears whether
  /// the new one could be written.
  bool writeToStorage(Scope& scope, const std::string& url, rt::Bytes file,
                      std::function<void(bool)> cachedHandler = {}, bool overWrite = false);
  void deleteOneCached(const std::string& url);
  /// Empties both cache folders. What belongs to the player lies elsewhere.
  void clearCache();

  static std::string cacheName(const std::string& url);

 private:
  struct Copy {
    rt::Place place;
    std::string name;
  };
  std::optional<Copy> find(const std::string& url) const;
};

}  // namespace velora
