/*
 * Finds pictures and clips by name, cuts and stretches them, and keeps results for reuse.
 * AssetManager looks in its own maps before the shared symbols and reports a name found in
 * neither. What its maps hold stays alive with them, whereas WeakCacheForUi only remembers a
 * picture while somebody else uses it. BitmapUtils does the work on the pixels and keeps stretched
 * pictures in that weak cache.
 */
#include "ui/trelis/AssetManager.h"

#include "runtime/display/Clip.h"
#include "runtime/display/Compose.h"
#include "runtime/display/Picture.h"
#include "ui/trelis/App.h"
#include "ui/trelis/LogManager.h"
#include "ui/trelis/Value.h"

namespace velora::trelis {

AssetManager& App::asset() {
  return rt::the<AssetManager>();
}
WeakCacheForUi& App::weakRefCache() {
  return rt::the<WeakCacheForUi>();
}

void AssetManager::miss(const std::string& name) {
  App::log().error("Miss Asset: " + name);
  missed.send(name);
}

bool AssetManager::hasClass(const std::string& name) const {
  return rt::Symbols::shared().has(name);
}

Ref<rt::DisplayObject> AssetManager::getAsset(const std::string& name) {
  // A clip goes before a picture of the same name.
  if (auto clip = rt::Clip::create(name)) return clip;
  if (auto picture = rt::Symbols::shared().picture(name)) return make<rt::Picture>(picture);
  miss(name);
  return nullptr;
}

Ref<rt::PictureData> AssetManager::getBitmapData(const std::string& name) {
  // A picture put in by cacheBitmapData hides the symbol of that name. One found among the symbols
  // is not added to the map.
  const auto held = bitmaps_.find(name);
  if (held != bitmaps_.end()) return held->second;
  auto picture = rt::Symbols::shared().picture(name);
  if (!picture) miss(name);
  return picture;
}

Frames AssetManager::getClips(const std::string& name, int xNum, int yNum, bool cache) {
  // Frames are held by name alone, so once held they come back as they were first cut, whatever
  // xNum and yNum say.
  const auto held = frames_.find(name);
  if (held != frames_.end()) return held->second;
  const auto picture = getBitmapData(name);
  if (!picture) return nullptr;
  auto frames =
      std::make_shared<std::vector<Ref<rt::PictureData>>>(BitmapUtils::createClips(picture, xNum, yNum));
  if (cache) frames_[name] = frames;
  return frames;
}

void AssetManager::cacheBitmapData(const std::string& name, Ref<rt::PictureData> picture) {
  if (picture) bitmaps_[name] = std::move(picture);
}

void AssetManager::cacheClips(const std::string& name, Frames frames) {
  if (frames) frames_[name] = std::move(frames);
}

Ref<rt::PictureData> WeakCacheForUi::getObj(const std::string& key) const {
  const auto found = held_.find(key);
  return found == held_.end() ? nullptr : found->second.get();
}

void WeakCacheForUi::setObj(const std::string& key, const Ref<rt::PictureData>& value) {
  // Entries whose picture is gone are swept out when the map holds 255, 511 and so on, before the
  // new one goes in.
  if (held_.size() % 256 == 255)
    std::erase_if(held_, [](const auto& entry) { return entry.second.expired(); });
  held_[key] = value;
}

Ref<rt::PictureData> BitmapUtils::scale9Bmd(const Ref<rt::PictureData>& source, const SizeGrid& grid,
                                            int width, int height, const std::string& urlForCache) {
  // At its own size the source itself is returned, not a copy, so the caller shares its pixels.
  if (source->width() == width && source->height() == height) return source;
  std::string key;
  if (!urlForCache.empty()) {
    key = "scale9Bmd" + urlForCache;
    // The grid and the asked size belong to the key, because the same address stretched otherwise
    // is another picture.
    for (double number : {grid[0], grid[1], grid[2], grid[3], width * 1.0, height * 1.0}) {
      key += "#" + Value(number).text();
    }
    if (auto held = App::weakRefCache().getObj(key)) return held;
  }
  width = std::max(1, width);
  height = std::max(1, height);
  const auto result = rt::PictureData::stretched(source, grid, width, height);
  if (!key.empty()) App::weakRefCache().setObj(key, result);
  return result;
}

std::vector<Ref<rt::PictureData>> BitmapUtils::createClips(const Ref<rt::PictureData>& source, int xNum,
                                                           int yNum) {
  // Frames have whole sizes of at least 1: a width of 100 in 3 columns gives 33 each, and the last
  // pixel column is left out.
  const double width = std::floor(std::max(source->width() / std::max(1, xNum), 1.0));
  const double height = std::floor(std::max(source->height() / std::max(1, yNum), 1.0));
  std::vector<Ref<rt::PictureData>> frames;
  for (int x = 0; x < xNum; ++x) {
    // Goes down each column before the next one, so the frame at x, y has the index x * yNum + y.
    for (int y = 0; y < yNum; ++y) frames.push_back(source->part({x * width, y * height, width, height}));
  }
  return frames;
}

Ref<rt::PictureData> BitmapUtils::createGrayBitmap(const rt::PictureData& source) {
  // The filter changes pixels in place, so it works on a clone and the source keeps its colours.
  auto grey = source.clone();
  rt::applyFilter(*grey, rt::ColourMatrix::grey());
  return grey;
}

}  // namespace velora::trelis
