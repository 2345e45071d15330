/*
 * Loads files by address, from the copy on the device or from the network, and hands them out as
 * bytes, pictures, packs or finished downloads. Requests for one address meet in one loader, which
 * opens a copy in a later timer turn or queues for a fetch. What arrives is decoded, the loader
 * leaves the registry, a fetched file is stored, and then the handlers run. A failure starts over
 * until the retries are used up. The shared state has no lock, so calls and callbacks belong on
 * one thread.
 */
#include "core/MobileLoaderManager.h"

#include "base/Attempt.h"
#include "base/Log.h"
#include "core/NativeFileProxy.h"
#include "runtime/KeptPicture.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"

namespace velora {

namespace {

constexpr int MAX_LOADER = 5;  // fetches at once
// Repeats after the first try, so a load makes up to six. Opening a damaged copy counts as one.
constexpr int kRetries = 5;
// To decode in a frame before the others wait for the next; more while the window keeps its last picture.
constexpr std::int64_t kPixels = 1'000'000, kPixelsUnseen = 5'000'000;

class MobileLoader;

/// What all loaders share.
struct Shared {
  std::unordered_map<std::string, std::shared_ptr<MobileLoader>> loaders;  // those with something to do
  std::deque<std::shared_ptr<MobileLoader>> waiting;
  // Raised in next() and lowered once for each reply, whether good or bad; otherwise places would
  // be lost for good.
  int fetching = 0;
  std::deque<std::shared_ptr<MobileLoader>> undecoded;  // pictures that lie on this device
  std::int64_t decoded = 0;                             // pixels, in this turn
  Subscription turn;                                    // of those
  WeakCache<std::string, rt::PictureData> pictures;
  // Packs stay until the end. An entry may be null, since looking up an unknown address creates
  // it.
  std::unordered_map<std::string, Ref<rt::Pack>> packs;
  std::string referer;
  // Fetches, timers and writes hang on this scope and not on a caller's, so a load runs on and
  // fills the cache even when those who asked have gone.
  Scope scope;
};
Shared& shared() {
  return rt::the<Shared>();
}

/// Calls all who wait, the last to ask first, and forgets them.
template <class Handler, class... Arguments>
void serve(std::vector<Handler>& handlers, const Arguments&... arguments) {
  // The list is emptied before the first call, so a handler that asks again adds to a fresh list
  // and not to the one being walked.
  const auto waiting = std::exchange(handlers, {});
  for (auto handler = waiting.rbegin(); handler != waiting.rend(); ++handler) {
    attempt("a load", *handler, arguments...);
  }
}

/// Loads one address and serves all who wait for it.
class MobileLoader : public ILoaderInfo, public std::enable_shared_from_this<MobileLoader> {
 public:
  explicit MobileLoader(std::string url) : url_(std::move(url)) {}

  // Returned by value: the caller's reference keeps the loader alive when finish() takes it out of
  // the map.
  static std::shared_ptr<MobileLoader> of(const std::string& url) {
    auto& loader = shared().loaders[url];
    if (!loader) loader = std::make_shared<MobileLoader>(url);
    return loader;
  }

  bool isLoaded() const override { return loaded_; }
  std::int64_t getbytesLoaded() const override { return received_; }
  std::int64_t getbytesTotal() const override { return expected_; }

  std::vector<MobileLoaderManager::OnBytes> bytes;
  std::vector<MobileLoaderManager::OnPicture> pictures;
  std::vector<MobileLoaderManager::OnPack> packs, sharedPacks;
  std::vector<std::function<void()>> downloads, failures;
  // Once set it stays for the rest of this load, and it also makes the fetched file replace the
  // copy.
  bool fromNetwork = false;  // whatever copy there is
  std::size_t largest = rt::HttpRequest().largest;

  void start() {
    // A later request only adds its handler to the load under way.
    if (running_) return;
    running_ = true;
    begin();
  }

 private:
  /// From the copy on the device, or else from the network.
  void begin() {
    if (fromNetwork || !NativeFileProxy::instance().getFileCached(url_)) return queue();
    // Not before the caller has its answer.
    if (pictures.empty()) {
      rt::Runtime::current().timers().after(shared().scope, 0, [self = shared_from_this()] { self->open(); });
    } else {
      // Pictures wait in line because decoding them takes time. What counts is who waits when the
      // load begins: one begun for bytes is not moved here when a picture is asked for later.
      shared().undecoded.push_back(shared_from_this());
      decodeSoon();
    }
  }

  void open() {
    // Checked again, because a download that wants a new copy may have joined since begin(). The
    // copy may also have gone meanwhile, which leads to the network too.
    const auto copy = fromNetwork ? std::nullopt : NativeFileProxy::instance().read(url_);
    copy ? take(*copy, false) : queue();
  }

  static void decodeSoon() {
    Shared& all = shared();
    if (!all.turn.active()) all.turn = rt::Runtime::current().timers().after(all.scope, 0, decodeSome);
  }
  static void decodeSome() {
    Shared& all = shared();
    const bool isSeen = !rt::the<rt::KeptPicture>().until;
    // The limit is checked before each file, so at least one is opened and the last may go beyond
    // it. Files that are damaged or already decoded add nothing.
    for (all.decoded = 0; !all.undecoded.empty() && all.decoded < (isSeen ? kPixels : kPixelsUnseen);) {
      const auto loader = all.undecoded.front();
      // Taken out before it is opened, since handlers called from there may put further pictures
      // in the line.
      all.undecoded.pop_front();
      loader->open();
    }
    if (!all.undecoded.empty()) decodeSoon();
  }

  void queue() {
    shared().waiting.push_back(shared_from_this());
    next();
  }

  static void next() {
    Shared& all = shared();
    while (all.fetching < MAX_LOADER && !all.waiting.empty()) {
      const auto loader = all.waiting.front();
      all.waiting.pop_front();
      ++all.fetching;
      loader->fetch();
    }
  }

  void fetch() {
    rt::HttpRequest request{.url = NativeFileProxy::instance().networkAddress(url_),
                            .largest = largest,
                            .onProgress = [this](std::int64_t received, std::int64_t expected) {
                              // A bare `this` is enough: the loader stays in the registry until
                              // finish(), which comes after the reply.
                              received_ = received;
                              expected_ = expected;
                            }};
    if (!shared().referer.empty()) request.headers = {{"Referer", shared().referer}};
    rt::Runtime::current().http().send(shared().scope, std::move(request),
                                       [self = shared_from_this()](rt::HttpReply reply) {
                                         // The place is given back first, because fail() may queue
                                         // the loader again at once. The next() at the end fills
                                         // places still free.
                                         --shared().fetching;
                                         reply.ok() ? self->take(reply.body, true) : self->fail(reply.error);
                                         next();
                                       });
  }

  void fail(const std::string& reason) {
    // Starting from 5, five failures go back to begin() and the sixth is reported.
    if (retries_-- > 0) return begin();
    trace("load file error: ", url_, ", ", reason);
    // Comes before the handlers, so that one of them may ask for the address again and get a new
    // loader.
    finish();
    serve(failures);
  }

  /// Whether the bytes are what those who wait for them need.
  bool decode(const rt::Bytes& file, Ref<rt::PictureData>& picture, Ref<rt::Pack>& pack) const {
    if (!pictures.empty()) {
      picture = shared().pictures.getResource(url_);
      if (!picture) {
        picture = rt::PictureData::decode(file);
        if (!picture) return false;
        shared().decoded += std::int64_t{picture->pixelWidth()} * picture->pixelHeight();
        shared().pictures.addResource(url_, picture);
      }
    }
    if (!packs.empty() || !sharedPacks.empty()) {
      // A pack that does not open leaves a null here, so the next attempt tries again.
      auto& kept = shared().packs[url_];
      if (!kept) {
        kept = fromNetwork
                   ? rt::Pack::open(std::make_shared<const rt::Bytes>(file))  // the copy is an old one
                   : MobileLoaderManager::openPack(url_, file);
      }
      pack = kept;
      if (!pack) return false;
    }
    return true;
  }

  void take(const rt::Bytes& file, bool fetched) {
    received_ = expected_ = static_cast<std::int64_t>(file.size());
    Ref<rt::PictureData> picture;
    Ref<rt::Pack> pack;
    if (!decode(file, picture, pack)) {
      if (!fetched) {
        NativeFileProxy::instance().deleteOneCached(url_);  // a damaged copy must not come again
        fromNetwork = true;
      }
      return fail("damaged");
    }
    loaded_ = true;
    // Before any handler runs, so that each finds the symbols in place.
    if (pack && !sharedPacks.empty()) rt::Symbols::shared().add(pack);
    finish();
    // A file that cannot be kept has failed, unless somebody could use it as it came.
    const bool used = !bytes.empty() || !pictures.empty() || !packs.empty() || !sharedPacks.empty();
    // Whether somebody used the content is settled beforehand, since the lists are empty once they
    // have been served. A failed write then still counts as a download for those waiting.
    const auto kept = [self = shared_from_this(), used](bool written) {
      serve(written || used ? self->downloads : self->failures);
    };
    // True from writeToStorage() means that nothing had to be written and that it will not call
    // back, so the downloads are served here.
    if (!fetched ||
        NativeFileProxy::instance().writeToStorage(shared().scope, url_, file, kept, fromNetwork)) {
      kept(true);
    }
    serve(bytes, file);
    serve(pictures, picture);
    serve(packs, pack);
    serve(sharedPacks, pack);
  }

  /// Whoever asks from now on starts a load of their own.
  void finish() {
    running_ = false;
    // Holds the loader during the erase: the map's reference may be the last, and the key passed
    // in belongs to the loader.
    const auto self = shared_from_this();
    shared().loaders.erase(url_);
  }

  const std::string url_;
  int retries_ = kRetries;
  bool running_ = false, loaded_ = false;
  std::int64_t received_ = 0, expected_ = 0;
};

}  // namespace

LoaderInfo MobileLoaderManager::getBinaryLoader(Scope& scope, const std::string& url, OnBytes handler) {
  const auto loader = MobileLoader::of(url);
  loader->bytes.push_back(scope.guard(std::move(handler)));
  loader->start();
  return loader;
}

LoaderInfo MobileLoaderManager::getBitmapLoader(Scope& scope, const std::string& url, OnPicture handler) {
  // A decoded picture that somebody still holds is handed over within the call, and null tells the
  // caller that there is nothing to wait for.
  if (const auto picture = shared().pictures.getResource(url)) {
    handler(picture);
    return nullptr;
  }
  const auto loader = MobileLoader::of(url);
  loader->pictures.push_back(scope.guard(std::move(handler)));
  loader->start();
  return loader;
}

LoaderInfo MobileLoaderManager::getAppDomainLoader(Scope& scope, const std::string& url, OnPack handler,
                                                   bool addToCurrent) {
  if (const auto pack = shared().packs[url]) {
    if (addToCurrent) rt::Symbols::shared().add(pack);
    handler(pack);
    return nullptr;
  }
  const auto loader = MobileLoader::of(url);
  (addToCurrent ? loader->sharedPacks : loader->packs).push_back(scope.guard(std::move(handler)));
  loader->start();
  return loader;
}

Ref<rt::Pack> MobileLoaderManager::openPack(const std::string& url, const rt::Bytes& file) {
  // Opens the pack from its file where there is one, and from the bytes in memory when there is no
  // path or the file does not open.
  const auto copy = NativeFileProxy::instance().path(url);
  const auto pack = copy ? rt::Pack::open(copy->string()) : nullptr;
  return pack ? pack : rt::Pack::open(std::make_shared<const rt::Bytes>(file));
}

LoaderInfo MobileLoaderManager::downloadFile(Scope& scope, const std::string& url,
                                             std::function<void()> handler, bool eraseOld,
                                             std::size_t largest) {
  if (!eraseOld && fileCheck(url)) {
    handler();
    return nullptr;
  }
  const auto loader = MobileLoader::of(url);
  // A forced download turns the whole load to the network, also for those already waiting; a plain
  // one that joins later does not undo it.
  loader->fromNetwork = loader->fromNetwork || eraseOld;
  loader->largest = largest;
  loader->downloads.push_back(scope.guard(std::move(handler)));
  loader->start();
  return loader;
}

void MobileLoaderManager::onFailed(Scope& scope, const std::string& url, std::function<void()> handler) {
  // Joins only a load under way, so it must follow the request. When that was answered at once
  // there is none, and the handler is dropped.
  const auto loader = shared().loaders.find(url);
  if (loader != shared().loaders.end()) loader->second->failures.push_back(scope.guard(std::move(handler)));
}

bool MobileLoaderManager::fileCheck(const std::string& url) {
  return NativeFileProxy::instance().getFileCached(url);
}
std::string MobileLoaderManager::getLocalCacheUrl(const std::string& url) {
  return NativeFileProxy::instance().selectFileLoadUrl(url);
}
void MobileLoaderManager::clearCache() {
  NativeFileProxy::instance().clearCache();
}
void MobileLoaderManager::clearOneCache(const std::string& url) {
  NativeFileProxy::instance().deleteOneCached(url);
}
void MobileLoaderManager::writeBaFileAsUrl(Scope& scope, const std::string& url, rt::Bytes file,
                                           bool overwrite) {
  NativeFileProxy::instance().writeToStorage(scope, url, std::move(file), {}, overwrite);
}
void MobileLoaderManager::setUrl(const std::string& url) {
  NativeFileProxy::instance().currentDomain = url;
}
void MobileLoaderManager::setReferer(const std::string& url) {
  shared().referer = url;
}

}  // namespace velora
