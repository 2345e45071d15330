#pragma once

// Loads files one after the other: packs with skins, texts, plain bytes.
//
//   const auto skins = QLoader::add("res/ui/ui_main.vpak", QLoader::TYPE_FILE, true);
//   skins->progress.listen(scope_, [this](const LoadProgress& p) { showProgress(p); });
//   skins->complete.listen(scope_, [this](const ObjectEvent&) { open(); });
//
// add() gives a loader of its own to each file. getInstance() is the queue itself: it repeats what every
// loader tells, and tells when it begins to load and when nothing is left. A file that fails is not tried
// again, and the next one follows.

#include <memory>
#include <optional>
#include <string>

#include "base/Signal.h"
#include "runtime/files/Bytes.h"
#include "ui/zk/ObjectEvent.h"

namespace velora::zk {

struct LoadProgress {
  std::int64_t loaded, total;  // bytes; a total of 0 is not known yet
};

/// Where the files come from.
class FileSource {
 public:
  struct Answer {
    std::function<void(const LoadProgress&)> progress;
    std::function<void(const rt::Bytes&)> complete;
    std::function<void(const std::string& reason)> failed;
  };
  virtual ~FileSource() = default;
  /// Fetches one file. It answers by one of complete and failed, never before the call has returned, and not
  /// at all once the scope has ended.
  virtual void fetch(Scope& scope, const std::string& address, Answer answer) = 0;
};

class QLoader : public Counted {
 public:
  enum Type { TYPE_XML, TYPE_DATA, TYPE_FILE };

  static Ref<QLoader> getInstance();
  /// Queues a file. A pack's symbols can be found by everybody when it is `shared`, see Reflection.
  static Ref<QLoader> add(const std::string& address, Type type = TYPE_DATA, bool shared = false);
  /// How many files wait for the present one.
  static int getRestCount();
  /// Gives up the present file and goes on with the next. Answers its address, or none when nothing loads.
  static std::optional<std::string> cancelCurrentFile();
  /// The game's file cache unless set. It counts from the next file on.
  static void setSource(std::shared_ptr<FileSource> source);

  Signal<const LoadProgress&> progress;
  /// Carries a std::string for TYPE_XML, rt::Bytes for TYPE_DATA, a Ref<rt::Pack> for TYPE_FILE.
  Signal<const ObjectEvent&> complete;
  Signal<const std::string&> ioError;
  /// Of the queue only: it has something to do, and no more.
  Signal<> start, end;

  /// For the caller's use.
  Value plus;
};

}  // namespace velora::zk
