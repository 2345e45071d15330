/*
 * Loads files one at a time through a single queue. An added file starts at once when nothing
 * loads and waits otherwise. Its bytes come from the source, are turned into text, bytes or a
 * pack, and go out through the file's own loader. The queue listens to that loader too, repeats
 * what it says on the shared one, and moves on after a success or a failure.
 */
#include "ui/zk/QLoader.h"

#include <deque>

#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "ui/zk/CachedFiles.h"

namespace velora::zk {

namespace {

struct Entry {
  std::string address;
  QLoader::Type type;
  bool shared;
  Ref<QLoader> loader;
};

class Queue {
 public:
  static Queue& instance() { return rt::the<Queue>(); }

  const Ref<QLoader> shared = make<QLoader>();
  std::shared_ptr<FileSource> source = std::make_shared<CachedFiles>();

  int waiting() const { return static_cast<int>(waiting_.size()); }

  void add(Entry entry) {
    if (current_) {
      waiting_.push_back(std::move(entry));
      return;
    }
    current_ = std::move(entry);
    shared->start.send();
    load();
  }

  // The given up file sends neither complete nor ioError; its address is copied first because
  // moveOn() clears the entry.
  std::optional<std::string> cancel() {
    if (!current_) return {};
    const std::string address = current_->address;
    moveOn();
    return address;
  }

 private:
  // Listens before fetching. For a file that starts inside add() the queue is thus the first
  // listener, ahead of the caller; for one that waited, the caller's listeners usually come first.
  void load() {
    const Ref<QLoader> loader = current_->loader;
    loader->progress.listen(scope_,
                            [this](const LoadProgress& progress) { shared->progress.send(progress); });
    loader->complete.listen(scope_, [this](const ObjectEvent& event) {
      shared->complete.send(event);
      moveOn();
    });
    loader->ioError.listen(scope_, [this](const std::string& reason) {
      shared->ioError.send(reason);
      moveOn();
    });
    source->fetch(fetching_, current_->address,
                  {.progress = [loader](const LoadProgress& progress) { loader->progress.send(progress); },
                   .complete = [this](const rt::Bytes& file) { take(file); },
                   .failed = [this](const std::string& reason) { fail(reason); }});
  }

  void take(const rt::Bytes& file) {
    // A copy, because sending complete makes the queue move on, which replaces current_ while the
    // loader is still telling its listeners.
    const Entry entry = *current_;
    Value data;
    if (entry.type == QLoader::TYPE_XML) {
      data = std::string(file.begin(), file.end());
    } else if (entry.type == QLoader::TYPE_DATA) {
      data = file;
    } else {
      const Ref<rt::Pack> pack = MobileLoaderManager::openPack(entry.address, file);
      if (!pack) {
        MobileLoaderManager::clearOneCache(entry.address);  // a damaged copy must not fail for ever
        return fail("no pack: " + entry.address);
      }
      // Done before complete is sent, so that listeners can already find the symbols.
      if (entry.shared) rt::Symbols::shared().add(pack);
      data = pack;
    }
    entry.loader->complete.send(ObjectEvent("complete", data));
  }

  void fail(const std::string& reason) {
    // Held here for the same reason as the entry in take().
    const Ref<QLoader> loader = current_->loader;
    loader->ioError.send(reason);
  }

  void moveOn() {
    // Both scopes end before the next file begins, so a late answer for the old one reaches
    // nobody.
    fetching_.end();
    scope_.end();
    // Cleared before end is sent, so a file added by a listener of end starts at once.
    current_.reset();
    if (waiting_.empty()) return shared->end.send();
    current_ = std::move(waiting_.front());
    waiting_.pop_front();
    load();
  }

  std::optional<Entry> current_;
  std::deque<Entry> waiting_;
  Scope scope_;     // what the queue hears from the present loader
  Scope fetching_;  // what the present loader hears from the source
};

}  // namespace

Ref<QLoader> QLoader::getInstance() {
  return Queue::instance().shared;
}

Ref<QLoader> QLoader::add(const std::string& address, Type type, bool shared) {
  const auto loader = make<QLoader>();
  Queue::instance().add({address, type, shared, loader});
  return loader;
}

int QLoader::getRestCount() {
  return Queue::instance().waiting();
}

std::optional<std::string> QLoader::cancelCurrentFile() {
  return Queue::instance().cancel();
}

void QLoader::setSource(std::shared_ptr<FileSource> source) {
  Queue::instance().source = std::move(source);
}

}  // namespace velora::zk
