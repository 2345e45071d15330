#pragma once

// The pictures of the loaded packs by name, cut and scaled for components.
//
// A name such as "png.common.btn_blue" is a symbol of a pack. Any other text that is not empty is the address
// of a picture file. What is given out is shared: a caller that wants to draw into it takes a clone.

#include <array>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/Signal.h"
#include "runtime/display/PictureData.h"

namespace velora::trelis {

using Frames = std::shared_ptr<std::vector<Ref<rt::PictureData>>>;
using SizeGrid = std::array<double, 4>;  // margins: left, top, right, bottom

class AssetManager {
 public:
  /// A name was asked for that no pack holds, or whose picture is damaged.
  Signal<const std::string&> missed;

  /// Whether a pack holds this name. Never logs; the others log "Miss Asset:" for a name that none holds.
  bool hasClass(const std::string& name) const;
  /// A new display object of the symbol, or none.
  Ref<rt::DisplayObject> getAsset(const std::string& name);
  Ref<rt::PictureData> getBitmapData(const std::string& name);
  /// The picture cut into columns and rows, column by column. A name is cut once; later calls get the same
  /// frames whatever counts they ask for.
  Frames getClips(const std::string& name, int xNum, int yNum, bool cache = true);
  void cacheBitmapData(const std::string& name, Ref<rt::PictureData> picture);
  void destoryBitmapData(const std::string& name) { bitmaps_.erase(name); }
  void cacheClips(const std::string& name, Frames frames);

 private:
  void miss(const std::string& name);

  std::map<std::string, Ref<rt::PictureData>> bitmaps_;  // besides those that packs keep
  std::map<std::string, Frames> frames_;
};

/// Keeps pictures for as long as some component shows them.
class WeakCacheForUi {
 public:
  Ref<rt::PictureData> getObj(const std::string& key) const;
  void setObj(const std::string& key, const Ref<rt::PictureData>& value);

 private:
  std::map<std::string, WeakRef<rt::PictureData>> held_;
};

class BitmapUtils {
 public:
  /// The picture at another size, with its corners as they are, edges stretched along and the middle both
  /// ways. One that is too small for its corners is stretched whole. With a name for the cache, equal
  /// requests share a result.
  static Ref<rt::PictureData> scale9Bmd(const Ref<rt::PictureData>& source, const SizeGrid& grid, int width,
                                        int height, const std::string& urlForCache = {});
  /// Columns × rows equal pictures, column by column. What is left over at the right and at the bottom is
  /// dropped.
  static std::vector<Ref<rt::PictureData>> createClips(const Ref<rt::PictureData>& source, int xNum,
                                                       int yNum);
  static Ref<rt::PictureData> createGrayBitmap(const rt::PictureData& source);
};

}  // namespace velora::trelis
