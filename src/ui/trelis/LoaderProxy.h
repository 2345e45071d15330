#pragma once

// Loads what screens need from files.
//
// Pictures (loadBMD) come through the game's file cache, as many at once as it allows. Everything else is
// loaded one after the other: packs, texts, bytes. Each result is kept for the rest of the run under its
// address and kind. A load that fails is tried once more behind all that wait, then ends with nothing; it
// always ends.

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <variant>
#include <vector>

#include "base/Scope.h"
#include "runtime/display/PictureData.h"

namespace velora::trelis {

class LoaderProxy {
 public:
  using Bytes = std::vector<std::uint8_t>;
  enum Kind { PACK, BMD, TXT, BYTE };

  /// What a load delivers: nothing when it failed, true for a pack (its symbols can be found now), a picture,
  /// a text, or inflated bytes.
  using Content =
      std::variant<std::monostate, bool, Ref<rt::PictureData>, std::string, std::shared_ptr<const Bytes>>;
  using Complete = std::function<void(const Content&)>;
  using Progress = std::function<void(double fraction)>;

  /// A picture. Calls at once when it is at hand, so that nothing blinks; not at all when it cannot be had.
  Subscription loadBMD(Scope& scope, const std::string& url,
                       std::function<void(const Ref<rt::PictureData>&)> complete);

  /// Calls at once when the result is at hand.
  void load(const std::string& url, Kind kind, Complete complete, Progress progress = {});

  struct Entry {
    std::string url;
    Kind kind = PACK;
    double size = 1;  // its share of the whole
  };
  /// Loads a batch and calls once, when every entry has ended, failed ones included. An empty batch ends at
  /// once.
  void loadAssets(const std::vector<Entry>& entries, std::function<void()> complete, Progress progress = {});

 private:
  struct Request {
    std::string url;
    Kind kind;
    Complete complete;
    Progress progress;
  };
  void next();
  void finish(const Request& request, const Content& content);
  static Content decode(const Request& request, const std::shared_ptr<const Bytes>& bytes);

  std::map<std::pair<std::string, Kind>, Content> loaded_;
  std::set<std::string> failed_;
  std::deque<Request> queue_;
  bool loading_ = false;
  Subscription progress_;
  Scope scope_;
};

}  // namespace velora::trelis
