/*
 * Hands out pictures through subscriptions and loads everything else through a queue with one file
 * under way at a time. load() answers from loaded_ or queues the request and calls next(). That
 * starts a file whose end decodes it, keeps a good result, finishes the request and calls next()
 * again, so the queue drains itself.
 */
#include "ui/trelis/LoaderProxy.h"

#include "core/MobileLoaderManager.h"
#include "runtime/display/Clip.h"
#include "runtime/files/Zlib.h"
#include "ui/trelis/App.h"
#include "ui/trelis/LogManager.h"

namespace velora::trelis {

LoaderProxy& App::loader() {
  return rt::the<LoaderProxy>();
}

Subscription LoaderProxy::loadBMD(Scope& scope, const std::string& url,
                                  std::function<void(const Ref<rt::PictureData>&)> complete) {
  // The copy in the callback and the one returned stand for the same wait. Ending it, or the end
  // of the scope, keeps complete from being called. It is ended before the call, so complete runs
  // at most once.
  Subscription waiting = scope.hold(Subscription::open());
  MobileLoaderManager::getBitmapLoader(
      scope, url, [waiting, complete = std::move(complete)](const Ref<rt::PictureData>& picture) mutable {
        if (!waiting.active()) return;
        waiting.end();
        complete(picture);
      });
  return waiting;
}

void LoaderProxy::load(const std::string& url, Kind kind, Complete complete, Progress progress) {
  if (const auto held = loaded_.find({url, kind}); held != loaded_.end()) {
    if (complete) complete(held->second);
    return;
  }
  queue_.push_back({url, kind, std::move(complete), std::move(progress)});
  next();
}

void LoaderProxy::next() {
  if (loading_ || queue_.empty()) return;
  const Request request = std::move(queue_.front());
  queue_.pop_front();
  // Looked up again because an earlier request in the queue may have brought the same file
  // meanwhile. Two loads of one text then fetch it once.
  if (const auto held = loaded_.find({request.url, request.kind}); held != loaded_.end()) {
    finish(request, held->second);
    return next();
  }
  loading_ = true;
  // Serves success and failure alike; null bytes mean failure. loading_ and progress_ are reset
  // before finish(), because complete may call load() and start the next file at once. The next()
  // at the end then finds loading_ set and returns.
  const auto done = [this, request](const std::shared_ptr<const Bytes>& bytes) {
    loading_ = false;
    progress_.end();
    const Content content = decode(request, bytes);
    if (content.index() != 0) {
      loaded_[{request.url, request.kind}] = content;
    } else if (bytes) {
      MobileLoaderManager::clearOneCache(request.url);  // a damaged copy must not come again
    }
    finish(request, content);
    next();
  };
  const LoaderInfo info = MobileLoaderManager::getBinaryLoader(
      scope_, request.url, [done](const Bytes& bytes) { done(std::make_shared<const Bytes>(bytes)); });
  MobileLoaderManager::onFailed(scope_, request.url, [done] { done(nullptr); });
  if (!request.progress) return;
  progress_ = rt::Runtime::current().frameStart.listen(scope_, [info, tell = request.progress] {
    // With a total of 0 there is no fraction to form, so nothing is told in that frame.
    if (info->getbytesTotal() > 0) {
      tell(static_cast<double>(info->getbytesLoaded()) / static_cast<double>(info->getbytesTotal()));
    }
  });
}

// On the first failure of an address, complete is not called yet: the request goes to the back of
// the queue, and the caller's next() gets to it in its turn. On the second, complete gets the
// empty content. failed_ goes by address alone, whatever the kind.
void LoaderProxy::finish(const Request& request, const Content& content) {
  if (content.index() == 0) {
    App::log().error("Load Error: " + request.url);
    if (failed_.insert(request.url).second) {
      queue_.push_back(request);  // once more, behind all that wait
      return;
    }
    App::log().warn("load error: " + request.url);
  }
  if (request.complete) request.complete(content);
}

// An empty Content is the sign of failure for the callers. TXT cannot fail once there are bytes,
// since they are taken as they are, without inflating.
LoaderProxy::Content LoaderProxy::decode(const Request& request, const std::shared_ptr<const Bytes>& bytes) {
  if (!bytes) return {};
  switch (request.kind) {
    case PACK:
      if (auto pack = MobileLoaderManager::openPack(request.url, *bytes)) {
        rt::Symbols::shared().add(pack);
        return true;
      }
      return {};
    case BMD:
      if (auto picture = rt::PictureData::decode(*bytes)) return picture;
      return {};
    case TXT:
      return std::string(bytes->begin(), bytes->end());
    case BYTE:
      if (auto plain = rt::inflated(*bytes)) return std::make_shared<const Bytes>(std::move(*plain));
      return {};
  }
  return {};
}

void LoaderProxy::loadAssets(const std::vector<Entry>& entries, std::function<void()> complete,
                             Progress progress) {
  if (entries.empty()) return complete();
  struct Batch {
    std::size_t left;
    double whole = 0, done = 0;
  };
  // left starts at the full count, so entries that are at hand and end within the loop below
  // cannot complete the batch early. The callbacks share the batch and keep it alive.
  auto batch = std::make_shared<Batch>(Batch{entries.size()});
  for (const Entry& entry : entries) batch->whole += entry.size;
  for (const Entry& entry : entries) {
    load(
        entry.url, entry.kind,
        [batch, size = entry.size, complete, progress](const Content&) {
          batch->done += size;
          if (progress) progress(batch->done / batch->whole);
          if (--batch->left == 0) complete();
        },
        [batch, size = entry.size, progress](double fraction) {
          // Adding only the current file's part is enough, as files load one by one. With sizes 3
          // and 1, half of the first gives 1.5 / 4 = 0.375 and its end 0.75.
          if (progress) progress((batch->done + size * fraction) / batch->whole);
        });
  }
}

}  // namespace velora::trelis
