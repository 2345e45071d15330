/*
 * Reads the list of emoticons, gets their pictures, and turns codes in text into image tags. One
 * shared Loader holds the state: read() parses the list, fetch() gives an icon the function that
 * makes its picture, and arrived() counts the answers and publishes the finished list in one go.
 * markup() and picture() search that list, so they find nothing before a load has finished. The
 * address links the two: markup() writes it as the image source, and picture() looks it up.
 */
#include "core/Emoticons.h"

#include <algorithm>
#include <pugixml.hpp>

#include "base/Signal.h"
#include "base/Text.h"
#include "core/MobileLoaderManager.h"
#include "runtime/Runtime.h"
#include "runtime/display/Clip.h"
#include "runtime/display/Gif.h"
#include "runtime/text/Markup.h"

namespace velora {

namespace {

/// What has been read of the file, and who waits for it.
class Loader {
 public:
  void load(Scope& scope, std::function<void()> done) {
    if (!icons.empty()) return done();
    loaded_.listen(scope, std::move(done));
    // Callers that come during a load only join loaded_; one request serves them all.
    if (std::exchange(loading_, true)) return;
    const char* file = "res/face/face.xml";
    MobileLoaderManager::getBinaryLoader(scope_, file, [this](const rt::Bytes& bytes) { read(bytes); });
    // The waiting calls stay registered after a failure, and the next load() asks for the file
    // again.
    MobileLoaderManager::onFailed(scope_, file, [this] { loading_ = false; });
  }

  std::vector<Emoticons::Icon> icons;

 private:
  void read(const rt::Bytes& file) {
    pugi::xml_document document;
    document.load_buffer(file.data(), file.size());
    std::vector<std::string> kinds;
    for (const pugi::xml_node icon : document.document_element().children("icon")) {
      coming_.push_back({icon.attribute("iconStr").value(), icon.attribute("iconUrl").value(),
                         std::string_view(icon.attribute("hide").value()) == "true"});
      if (coming_.back().code.empty() || coming_.back().address.empty()) {
        coming_.pop_back();
      } else {
        kinds.push_back(icon.attribute("iconType").value());
      }
    }
    // One more than there are icons, for the loop itself: 3 icons start at 4. An answer that comes
    // during the loop, as for a movieClip, then cannot bring the count to zero and empty coming_
    // under it.
    missing_ = coming_.size() + 1;
    for (std::size_t i = 0; i < coming_.size(); ++i) fetch(coming_[i], kinds[i]);
    arrived();
  }

  void fetch(Emoticons::Icon& icon, std::string_view kind) {
    if (kind == "movieClip") {
      if (rt::Symbols::shared().has(icon.address)) {
        icon.show = [symbol = icon.address] { return rt::Clip::create(symbol); };
      }
      return arrived();
    }
    if (kind == "gif") {
      // The callback keeps a reference into coming_, so the vector must not change until the last
      // answer is in.
      MobileLoaderManager::getBinaryLoader(scope_, icon.address, [this, &icon](const rt::Bytes& file) {
        const auto frames = rt::Gif::read(file);
        if (!frames.empty()) icon.show = [frames] { return make<rt::Gif>(frames); };
        arrived();
      });
    } else {
      MobileLoaderManager::getBitmapLoader(scope_, icon.address,
                                           [this, &icon](const Ref<rt::PictureData>& picture) {
                                             icon.show = [picture] { return make<rt::Picture>(picture); };
                                             arrived();
                                           });
    }
    MobileLoaderManager::onFailed(scope_, icon.address, [this] { arrived(); });
  }

  void arrived() {
    if (--missing_ > 0) return;
    loading_ = false;
    // Dropping icons without a picture lets picture() call show unchecked. If none is left the
    // waiters are still told, and a later load() starts over.
    std::erase_if(coming_, [](const auto& icon) { return !icon.show; });
    icons = std::exchange(coming_, {});
    loaded_.send();
  }

  std::vector<Emoticons::Icon> coming_;
  std::size_t missing_ = 0;
  bool loading_ = false;
  Signal<> loaded_;
  Scope scope_;
};

}  // namespace

const std::vector<Emoticons::Icon>& Emoticons::all() {
  return rt::the<Loader>().icons;
}

void Emoticons::load(Scope& scope, std::function<void()> done) {
  rt::the<Loader>().load(scope, std::move(done));
}

std::string Emoticons::markup(const std::string& text, int height) {
  const std::string size = std::to_string(height);
  std::string markup;
  for (std::size_t at = 0; at < text.size();) {
    // The first match in list order wins, which matters when one code begins another. Empty codes
    // would match everywhere and never move `at` on; read() has dropped them.
    const auto icon = std::ranges::find_if(
        all(), [&](const Icon& each) { return text.compare(at, each.code.size(), each.code) == 0; });
    const bool isCode = icon != all().end();
    const std::size_t next = isCode ? at + icon->code.size() : nextCharacter(text, at);
    markup += isCode ? "<img src='" + rt::escapeMarkup(icon->address) + "' width='" + size + "' height='" +
                           size + "'/>"
                     : rt::escapeMarkup(text.substr(at, next - at));
    at = next;
  }
  return markup;
}

Ref<rt::DisplayObject> Emoticons::picture(const std::string& source) {
  const auto icon = std::ranges::find(all(), source, &Icon::address);
  return icon == all().end() ? nullptr : icon->show();
}

}  // namespace velora
