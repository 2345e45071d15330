#include "runtime/display/PictureData.h"

#include <SDL_image.h>

#include "runtime/display/Canvas.h"
#include "runtime/display/DisplayObject.h"
#include "runtime/display/Gif.h"
#include "runtime/display/PictureFile.h"

namespace velora::rt {

namespace {

/// The part of `area` that lies in a picture of this size, in its pixels.
struct PixelArea {
  int left, top, right, bottom;
  PixelArea(const Rect& area, const PictureData& of)
      : left(std::max(0, static_cast<int>(std::lround(area.x * of.density())))),
        top(std::max(0, static_cast<int>(std::lround(area.y * of.density())))),
        right(std::min(of.pixelWidth(), static_cast<int>(std::lround(area.right() * of.density())))),
        bottom(std::min(of.pixelHeight(), static_cast<int>(std::lround(area.bottom() * of.density())))) {}
};

/// What a PNG file says of its resolution: pixels for each metre, 0 when it says nothing.
std::uint32_t pixelsPerMetre(const std::vector<std::uint8_t>& file) {
  const auto number = [&](std::size_t at) {
    return std::uint32_t{file[at]} << 24 | std::uint32_t{file[at + 1]} << 16 |
           std::uint32_t{file[at + 2]} << 8 | file[at + 3];
  };
  for (std::size_t at = 8; at + 21 <= file.size();) {
    const std::string_view kind(reinterpret_cast<const char*>(&file[at + 4]), 4);
    if (kind == "pHYs") return file[at + 16] == 1 ? number(at + 8) : 0;
    if (kind == "IDAT") return 0;
    const std::uint32_t length = number(at);
    if (length > file.size()) return 0;
    at += 12 + length;
  }
  return 0;
}

Surface surfaceOf(const PictureData& picture) {
  return Surface(SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Pixel*>(picture.pixels().data()),
                                                    picture.pixelWidth(), picture.pixelHeight(), 32,
                                                    picture.pixelWidth() * 4, SDL_PIXELFORMAT_ARGB8888));
}

/// How much each source pixel of a line counts for one target pixel.
struct Weights {
  int first;
  std::vector<float> share;
};

std::vector<Weights> weigh(int from, int to) {
  std::vector<Weights> all;
  all.reserve(to);
  const double ratio = static_cast<double>(from) / to;
  const double reach = std::max(1.0, ratio);  // a triangle: linear when growing, an average when shrinking
  for (int i = 0; i < to; ++i) {
    const double centre = (i + 0.5) * ratio - 0.5;
    const int first = std::max(0, static_cast<int>(std::ceil(centre - reach)));
    const int last = std::min(from - 1, static_cast<int>(std::floor(centre + reach)));
    Weights w{first, {}};
    double sum = 0;
    for (int s = first; s <= last; ++s) {
      const double share = std::max(0.0, 1 - std::abs(s - centre) / reach);
      w.share.push_back(static_cast<float>(share));
      sum += share;
    }
    for (float& share : w.share) share = sum > 0 ? static_cast<float>(share / sum) : 1.0f / w.share.size();
    all.push_back(std::move(w));
  }
  return all;
}

}  // namespace

Ref<PictureData> PictureData::create(double width, double height, Pixel fill, double density) {
  const int w = std::max(1, static_cast<int>(std::lround(std::max(1.0, width) * density)));
  const int h = std::max(1, static_cast<int>(std::lround(std::max(1.0, height) * density)));
  if (static_cast<std::int64_t>(w) * h > kMostPixels) return create(1, 1, fill, density);
  return take(w, h, std::vector<Pixel>(static_cast<std::size_t>(w) * h, fill), density);
}

Ref<PictureData> PictureData::take(int pixelWidth, int pixelHeight, std::vector<Pixel> pixels, double density,
                                   Maker maker) {
  auto picture = make<PictureData>();
  picture->pixelWidth_ = pixelWidth;
  picture->pixelHeight_ = pixelHeight;
  picture->density_ = density;
  picture->pixels_ = std::move(pixels);
  picture->maker_ = std::move(maker);
  if (picture->maker_ && !picture->pixels_.empty()) made_.insert(picture.get());
  return picture;
}

void PictureData::remake() const {
  if (maker_) pixels_ = maker_();
  pixels_.resize(static_cast<std::size_t>(pixelWidth_) * pixelHeight_);  // clear if it could not
  made_.insert(this);
}

void PictureData::tidy() {
  std::erase_if(made_, [](const PictureData* picture) {
    if (std::exchange(picture->read_, false)) return false;
    picture->pixels_ = std::vector<Pixel>();
    return true;
  });
}

std::vector<Pixel>& PictureData::edit() {
  pixels();
  made_.erase(this);
  maker_ = nullptr;
  nine_ = nullptr;
  return pixels_;
}

Ref<PictureData> PictureData::decode(const std::vector<std::uint8_t>& file, double density) {
  auto picture = decodeOnce(file, density);
  if (!picture) return nullptr;
  picture->maker_ = [file] {
    const auto again = decodeOnce(file, 1);
    return again ? std::move(again->pixels_) : std::vector<Pixel>();
  };
  made_.insert(picture.get());
  return picture;
}

Ref<PictureData> PictureData::decodeOnce(const std::vector<std::uint8_t>& file, double density) {
  if (const auto gif = Gif::read(file, 1); !gif.empty()) return gif[0].picture;
  Surface loaded = readPictureFile(file, kMostInFile);
  if (!loaded) return nullptr;
  const Surface argb(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  if (!argb) return nullptr;
  loaded.reset();
  std::vector<Pixel> pixels(static_cast<std::size_t>(argb->w) * argb->h);
  for (int y = 0; y < argb->h; ++y) {
    const auto* row =
        reinterpret_cast<const Pixel*>(static_cast<const std::uint8_t*>(argb->pixels) + y * argb->pitch);
    std::copy(row, row + argb->w, pixels.begin() + static_cast<std::ptrdiff_t>(y) * argb->w);
  }
  if (density <= 0) density = pixelsPerMetre(file) > 5000 ? 2 : 1;  // 144 dpi are 5669 pixels a metre
  return take(argb->w, argb->h, std::move(pixels), density);
}

Ref<PictureData> PictureData::stretched(const Ref<PictureData>& source, const std::array<double, 4>& margins,
                                        double width, double height) {
  const auto [left, top, right, bottom] = margins;
  if (width <= left + right || height <= top + bottom) return source->scaled(width, height);
  const double density = source->density_;
  const int w = static_cast<int>(std::lround(width * density)),
            h = static_cast<int>(std::lround(height * density));
  if (static_cast<std::int64_t>(w) * h > kMostPixels) return create(1, 1, 0, density);
  const auto nine = std::make_shared<const Nine>(Nine{source,
                                                      {0, left, source->width() - right, source->width()},
                                                      {0, top, source->height() - bottom, source->height()},
                                                      {0, left, width - right, width},
                                                      {0, top, height - bottom, height}});
  auto picture = take(w, h, {}, density, [nine] { return compose(*nine); });
  picture->nine_ = nine;
  return picture;
}

std::vector<Pixel> PictureData::compose(const Nine& nine) {
  const auto& [source, fromX, fromY, toX, toY] = nine;
  auto whole = create(toX[3], toY[3], 0, source->density_);
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      const Rect from{fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]};
      const Rect to{toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]};
      if (from.empty() || to.empty()) continue;
      const auto cell = source->cut(from)->scaled(to.width, to.height);
      whole->copy(*cell, cell->rect(), {to.x, to.y});
    }
  }
  return std::move(whole->pixels_);
}

PictureData::~PictureData() {
  made_.erase(this);
  Canvas::release(uploads_);
}

Pixel PictureData::at(double x, double y) const {
  const int px = static_cast<int>(std::floor(x * density_)), py = static_cast<int>(std::floor(y * density_));
  if (px < 0 || py < 0 || px >= pixelWidth_ || py >= pixelHeight_) return 0;
  return pixels()[static_cast<std::size_t>(py) * pixelWidth_ + px];
}

void PictureData::fill(const Rect& area, Pixel colour) {
  const PixelArea a(area, *this);
  auto& pixels = edit();
  for (int y = a.top; y < a.bottom; ++y) {
    for (int x = a.left; x < a.right; ++x) pixels[static_cast<std::size_t>(y) * pixelWidth_ + x] = colour;
  }
  changed();
}

void PictureData::copy(const PictureData& source, const Rect& area, Point to) {
  if (&source == this) return copy(*source.clone(), area, to);
  if (source.density_ != density_) {
    const Ref<PictureData> part = source.cut(area);
    const Rect cut = area.intersect(source.rect());
    const auto w = std::max(1, static_cast<int>(std::lround(cut.width * density_)));
    const auto h = std::max(1, static_cast<int>(std::lround(cut.height * density_)));
    const Ref<PictureData> fitted = part->scaled(w / part->density_, h / part->density_);
    fitted->density_ = density_;
    return copy(*fitted, fitted->rect(), to + Point{cut.x - area.x, cut.y - area.y});
  }
  const PixelArea from(area, source);
  const auto& read = source.pixels();
  auto& pixels = edit();
  const int dx = static_cast<int>(std::lround((to.x - area.x) * density_));
  const int dy = static_cast<int>(std::lround((to.y - area.y) * density_));
  for (int y = std::max(from.top, -dy); y < std::min(from.bottom, pixelHeight_ - dy); ++y) {
    for (int x = std::max(from.left, -dx); x < std::min(from.right, pixelWidth_ - dx); ++x) {
      pixels[static_cast<std::size_t>(y + dy) * pixelWidth_ + x + dx] =
          read[static_cast<std::size_t>(y) * source.pixelWidth_ + x];
    }
  }
  changed();
}

void PictureData::copyChannel(const PictureData& source, const Rect& area, Point to, Channel from,
                              Channel into) {
  const Rect there{to.x, to.y, area.width, area.height};
  const PixelArea target(there, *this);
  auto& pixels = edit();
  const int fromShift = static_cast<int>(from), intoShift = static_cast<int>(into);
  for (int y = target.top; y < target.bottom; ++y) {
    for (int x = target.left; x < target.right; ++x) {
      const Point p{area.x + (x + 0.5) / density_ - to.x, area.y + (y + 0.5) / density_ - to.y};
      if (!source.rect().contains(p)) continue;
      Pixel& pixel = pixels[static_cast<std::size_t>(y) * pixelWidth_ + x];
      pixel = (pixel & ~(Pixel{255} << intoShift)) | (source.at(p.x, p.y) >> fromShift & 255) << intoShift;
    }
  }
  changed();
}

void PictureData::draw(DisplayObject& object, const Matrix& matrix) {
  Canvas& canvas = Canvas::memory();
  canvas.beginPicture(pixelWidth_, pixelHeight_);
  canvas.picture(*this, rect(), Matrix::scale(density_, density_), 1);
  object.paintAlone(canvas, Matrix::scale(density_, density_) * matrix);
  edit() = std::move(canvas.endPicture(density_)->edit());
  changed();
}

Ref<PictureData> PictureData::clone() const {
  return take(pixelWidth_, pixelHeight_, pixels(), density_);
}

Ref<PictureData> PictureData::cut(const Rect& area) const {
  Ref<PictureData> part = create(area.width, area.height, 0, density_);
  part->copy(*this, area, {0, 0});
  return part;
}

Ref<PictureData> PictureData::part(const Rect& area) {
  const auto read = [whole = Ref<PictureData>(this), area] { return std::move(whole->cut(area)->pixels_); };
  return take(std::max(1, static_cast<int>(std::lround(area.width * density_))),
              std::max(1, static_cast<int>(std::lround(area.height * density_))), {}, density_, read);
}

Ref<PictureData> PictureData::scaled(double width, double height) const {
  const int w = std::max(1, static_cast<int>(std::lround(width * density_)));
  const int h = std::max(1, static_cast<int>(std::lround(height * density_)));
  if (w == pixelWidth_ && h == pixelHeight_) return clone();
  if (static_cast<std::int64_t>(w) * h > kMostPixels) return clone();
  struct Colour {
    float a = 0, r = 0, g = 0, b = 0;  // multiplied by alpha
  };
  const auto across = weigh(pixelWidth_, w), down = weigh(pixelHeight_, h);
  std::vector<Colour> lines(static_cast<std::size_t>(w) * pixelHeight_);
  for (int y = 0; y < pixelHeight_; ++y) {
    const Pixel* row = &pixels()[static_cast<std::size_t>(y) * pixelWidth_];
    for (int x = 0; x < w; ++x) {
      Colour& c = lines[static_cast<std::size_t>(y) * w + x];
      for (std::size_t i = 0; i < across[x].share.size(); ++i) {
        const Pixel p = row[across[x].first + i];
        const float a = static_cast<float>(p >> 24) * across[x].share[i];
        c.a += a;
        c.r += a * static_cast<float>(p >> 16 & 255);
        c.g += a * static_cast<float>(p >> 8 & 255);
        c.b += a * static_cast<float>(p & 255);
      }
    }
  }
  std::vector<Pixel> result(static_cast<std::size_t>(w) * h);
  for (int y = 0; y < h; ++y) {
    for (int x = 0; x < w; ++x) {
      Colour c;
      for (std::size_t i = 0; i < down[y].share.size(); ++i) {
        const Colour& line = lines[static_cast<std::size_t>(down[y].first + i) * w + x];
        const float share = down[y].share[i];
        c.a += line.a * share;
        c.r += line.r * share;
        c.g += line.g * share;
        c.b += line.b * share;
      }
      const auto byte = [](float v) { return static_cast<Pixel>(std::clamp(std::lround(v), 0l, 255l)); };
      if (c.a >= 0.5f) {
        result[static_cast<std::size_t>(y) * w + x] =
            byte(c.a) << 24 | byte(c.r / c.a) << 16 | byte(c.g / c.a) << 8 | byte(c.b / c.a);
      }
    }
  }
  return take(w, h, std::move(result), density_);
}

bool PictureData::savePng(const std::string& path) const {
  return IMG_SavePNG(surfaceOf(*this).get(), path.c_str()) == 0;
}

std::vector<std::uint8_t> PictureData::encodeJpeg(int quality) const {
  // A JPEG has no alpha: what is clear shows white, like paper.
  auto opaque = create(width(), height(), 0xFFFFFFFF, density_);
  for (std::size_t i = 0; i < pixels().size() && i < opaque->pixels_.size(); ++i) {
    const Pixel p = pixels()[i], a = p >> 24;
    const auto over = [&](int shift) {
      return ((p >> shift & 255) * a + 255 * (255 - a) + 127) / 255 << shift;
    };
    opaque->pixels_[i] = 0xFF000000 | over(16) | over(8) | over(0);
  }
  const Surface surface = surfaceOf(*opaque);
  std::vector<std::uint8_t> file(surface->w * surface->h * 4ull + 65536);
  SDL_RWops* out = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
  const bool written = IMG_SaveJPG_RW(surface.get(), out, 0, quality) == 0;
  file.resize(written ? static_cast<std::size_t>(SDL_RWtell(out)) : 0);
  SDL_RWclose(out);
  return file;
}

}  // namespace velora::rt
