#pragma once

// Everything that the game loads by its address: pictures, asset packs, plain files, downloads.
//
// An address is read from the file cache, or fetched and kept there. One fetch serves all who wait for it;
// five run at once, the others wait their turn (copies on this device need none); one that fails is tried
// again five times. Pictures are decoded a few in each frame, the first to be asked for first, so that many of
// them don't hold up the game; and once, to be shared while anybody shows them. Packs are kept for the whole
// run. What is at hand is handed over before the call returns, and the answer is none then; else it tells how
// far the load is.
//
// Handlers are tied to a scope. Each is called once, or never if its file cannot be had: then the load ends
// with those of onFailed().

#include <deque>
#include <memory>
#include <unordered_map>

#include "core/Containers.h"
#include "runtime/files/Pack.h"
#include "runtime/net/Http.h"

namespace velora {

class ILoaderInfo {
 public:
  virtual ~ILoaderInfo() = default;
  virtual bool isLoaded() const = 0;
  virtual std::int64_t getbytesLoaded() const = 0;
  virtual std::int64_t getbytesTotal() const = 0;
};
using LoaderInfo = std::shared_ptr<const ILoaderInfo>;

class MobileLoaderManager {
 public:
  using OnBytes = std::function<void(const rt::Bytes&)>;
  using OnPicture = std::function<void(const Ref<rt::PictureData>&)>;
  using OnPack = std::function<void(const Ref<rt::Pack>&)>;

  static LoaderInfo getBinaryLoader(Scope& scope, const std::string& url, OnBytes handler);
  static LoaderInfo getBitmapLoader(Scope& scope, const std::string& url, OnPicture handler);
  /// With `addToCurrent` the pack's symbols can be found by everybody from then on.
  static LoaderInfo getAppDomainLoader(Scope& scope, const std::string& url, OnPack handler,
                                       bool addToCurrent = false);
  /// Opens a pack that has been loaded as bytes; none for a damaged one. A copy on this device is read where it
  /// lies, so that the bytes need not stay in memory.
  static Ref<rt::Pack> openPack(const std::string& url, const rt::Bytes& file);
  /// Calls once the file is in the cache. `eraseOld` fetches it anew and replaces the copy. One of more than
  /// `largest` bytes is not accepted.
  static LoaderInfo downloadFile(Scope& scope, const std::string& url, std::function<void()> handler,
                                 bool eraseOld = false, std::size_t largest = rt::HttpRequest().largest);
  /// Calls when a load that is under way has failed for good. Its handlers will not be called.
  static void onFailed(Scope& scope, const std::string& url, std::function<void()> handler);

  static bool fileCheck(const std::string& url);
  static std::string getLocalCacheUrl(const std::string& url);
  static void clearCache();
  static void clearOneCache(const std::string& url);
  static void writeBaFileAsUrl(Scope& scope, const std::string& url, rt::Bytes file, bool overwrite = false);
  /// Where relative addresses are fetched from.
  static void setUrl(const std::string& url);
  /// The game's web page, told to the servers that files come from.
  static void setReferer(const std::string& url);
};

}  // namespace velora
