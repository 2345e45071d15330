#pragma once

// The pixels of a picture, in memory. Many display objects share one PictureData; a change shows in all of
// them.
//
// Sizes and places are design units, like everywhere on the stage. A picture may hold several pixels for each
// unit: that is its density, 2 for the game's own art, 1 for photographs and files from outside.

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "base/Ref.h"
#include "runtime/display/Geometry.h"

struct SDL_Texture;

namespace velora::rt {

class DisplayObject;

/// 0xAARRGGBB with colours not multiplied by alpha.
using Pixel = std::uint32_t;

enum class Channel { Blue = 0, Green = 8, Red = 16, Alpha = 24 };  // the channel's place in a Pixel

class PictureData : public Counted {
 public:
  static constexpr int kArtDensity = 2;
  static constexpr int kMostPixels = 1 << 26;  // 256 MiB; what is larger counts as damaged
  static constexpr int kMostInFile = 1 << 24;  // of a file to decode, which needs that memory three times

  /// A picture of one colour, clear unless given. Sizes below one unit become one.
  static Ref<PictureData> create(double width, double height, Pixel fill = 0, double density = kArtDensity);
  /// Makes a picture's pixels, the same ones each time.
  using Maker = std::function<std::vector<Pixel>()>;
  /// Takes over pixels, row by row from the top. `pixels` holds pixelWidth × pixelHeight of them; or none, if
  /// `maker` is to make them when somebody reads them. What it can make is in memory only while it is read.
  static Ref<PictureData> take(int pixelWidth, int pixelHeight, std::vector<Pixel> pixels, double density,
                               Maker maker = {});
  /// Pixels that can be made again leave the memory, unless somebody has read them since the last call.
  static void tidy();
  /// Decodes a PNG, JPEG or GIF (its first frame) file. None when it is damaged, larger than kMostInFile or of
  /// another kind. Density 0 takes what the file says of its resolution: 144 dpi for two pixels a unit, else
  /// one.
  static Ref<PictureData> decode(const std::vector<std::uint8_t>& file, double density = 0);
  /// `source` at another size: the margins (left, top, right, bottom) keep theirs, the edges are stretched
  /// along, the middle both ways. One that is too small for its margins is stretched whole. A canvas draws it
  /// from the nine parts of the source; pixels of its own are made only when somebody asks for them.
  static Ref<PictureData> stretched(const Ref<PictureData>& source, const std::array<double, 4>& margins,
                                    double width, double height);

  ~PictureData() override;

  double width() const { return pixelWidth_ / density_; }
  double height() const { return pixelHeight_ / density_; }
  Rect rect() const { return {0, 0, width(), height()}; }
  double density() const { return density_; }
  int pixelWidth() const { return pixelWidth_; }
  int pixelHeight() const { return pixelHeight_; }

  /// The colour at a place, clear outside the picture.
  Pixel at(double x, double y) const;
  /// Whether a tap at this place of the picture meets it: an alpha of at least 128.
  bool solidAt(double x, double y) const { return at(x, y) >> 24 >= 128; }

  /// Not to be kept beyond the present call.
  const std::vector<Pixel>& pixels() const {
    read_ = true;
    if (pixels_.empty()) remake();
    return pixels_;
  }
  /// For writing. Call changed() when done.
  std::vector<Pixel>& edit();
  /// The pixels are other ones now; whatever shows them draws them anew.
  void changed() {
    version_ = ++versions_;
    ++edits_;
  }
  /// Another number for each content that any picture ever had.
  std::uint64_t version() const { return version_; }
  /// Counts the changes to all pictures; while it stands still, none has changed.
  static std::uint64_t edits() { return edits_; }

  void fill(const Rect& area, Pixel colour);
  /// Copies a part of `source`, alpha included, replacing what was there. What lies outside either is left
  /// out.
  void copy(const PictureData& source, const Rect& area, Point to);
  /// Copies one channel of a part of `source` into a channel of this one.
  void copyChannel(const PictureData& source, const Rect& area, Point to, Channel from, Channel into);
  /// Draws `object` and its children over the picture, as `matrix` places them; its own place, its visibility
  /// and whether it is on the stage do not matter.
  void draw(DisplayObject& object, const Matrix& matrix = {});

  Ref<PictureData> clone() const;
  /// The part as a picture of its own.
  Ref<PictureData> cut(const Rect& area) const;
  /// The same for a picture that nobody writes to: the part is read from it when it is needed.
  Ref<PictureData> part(const Rect& area);
  /// The whole, smoothly scaled to a size.
  Ref<PictureData> scaled(double width, double height) const;

  /// Writes a PNG file. False when the disk refuses.
  bool savePng(const std::string& path) const;
  std::vector<std::uint8_t> encodeJpeg(int quality) const;

 private:
  friend class Canvas;
  friend Ref<PictureData> velora::make<PictureData>();
  PictureData() = default;

  static inline std::uint64_t edits_ = 0, versions_ = 0;

  struct Upload {  // the picture as a texture of one canvas
    std::uint32_t canvas = 0;
    int level = 0;  // halved that many times
    std::uint64_t version = 0;
    SDL_Texture* texture = nullptr;
  };

  struct Nine {  // what a stretched picture is made of: three columns and rows, by their four edges
    Ref<PictureData> source;
    std::array<double, 4> fromX, fromY, toX, toY;
  };
  static Ref<PictureData> decodeOnce(const std::vector<std::uint8_t>& file, double density);
  static std::vector<Pixel> compose(const Nine& nine);
  void remake() const;

  static inline std::set<const PictureData*> made_;  // whose pixels are there and can be made again

  int pixelWidth_ = 1, pixelHeight_ = 1;
  double density_ = 1;
  std::uint64_t version_ = ++versions_;
  Maker maker_;
  mutable std::vector<Pixel> pixels_;  // empty while nobody needs what can be made
  mutable bool read_ = false;          // of late
  std::shared_ptr<const Nine> nine_;
  mutable std::vector<Upload> uploads_;
};

}  // namespace velora::rt
