/*
 * Turns drawing calls into strokes and carries them out through an SDL renderer. With a graphics
 * card a stroke is drawn at once, from textures. With the software renderer clear() begins a list,
 * put() fills it, and drawChanges() compares it with the last picture's and redraws only the areas
 * that differ; the lowest strokes, once they have lasted, are copied from a stored ground instead
 * of being drawn again. Between beginPicture() and endPicture() drawing goes straight into a
 * texture with its own size and clips. A picture on the screen thus runs from clear() to
 * present().
 */
#include "runtime/display/Canvas.h"

#include <array>
#include <set>

#include "runtime/display/Compose.h"
#include "runtime/display/Pieces.h"

namespace velora::rt {

namespace {

constexpr std::size_t kSpare = 8 << 20;  // bytes of pieces that are kept though nobody shows them

std::set<std::uint32_t>& living() {  // ids of the canvases whose textures can still be given back
  static std::set<std::uint32_t> ids;
  return ids;
}

/// For so many pictures a stroke has to stay the same until it counts as lasting.
constexpr int kLong = 60;

SDL_Rect toSdl(const Box& box) {
  return {box.x, box.y, box.width, box.height};
}

constexpr double kInexact = 0.001;  // of a pixel, in what was reckoned

/// Neighbours meet: halves go up on either side of 0, also when one of the two was reckoned a little less.
Box wholePixels(const Rect& area) {
  constexpr auto round = [](double pixels) { return static_cast<int>(std::floor(pixels + 0.5 + kInexact)); };
  const int left = round(area.x), top = round(area.y);
  // The size comes from the rounded edges, not from the rounded size. An area from 0.4 to 1.8
  // becomes 0 to 2, and a neighbour that begins at 1.8 begins at 2, without a gap or an overlap.
  return {left, top, round(area.right()) - left, round(area.bottom()) - top};
}

int inParts(double pixels) {
  return static_cast<int>(std::ceil((pixels - kInexact) * Stroke::kParts));
}

/// How often a picture is halved before it is drawn through this matrix.
int levelFor(const PictureData& data, const Matrix& matrix) {
  const double shrink =
      std::max(matrix.scaleX(), matrix.scaleY()) / data.density();  // target pixels for each of its own
  // The picture is halved while it would still be shown at about half its size or less, four times
  // at most. A shrink of 0.25 gives 0.25, then 0.5, then 1, so level 2; 0.3 gives 0.3, then 0.6,
  // so level 1. The bound of 0.51 lets a scale count that is just above a half.
  int level = 0;
  while (level < 4 && shrink * (1 << level) <= 0.51) ++level;
  return level;
}

// The colour is white with the alpha in its top byte: 0.5 becomes 128, so 0x80FFFFFF. An alpha
// above 1 is cut first, since it would not fit into the byte.
Stroke strokeOf(const PictureData& data, int level, double alpha) {
  return {.kind = Stroke::Picture,
          .colour = static_cast<Pixel>(std::lround(std::min(alpha, 1.0) * 255)) << 24 | 0xFFFFFF,
          .picture = &data,
          .version = data.version(),
          .level = level};
}

/// A part of a picture in the pixels of the halved one, at least one of them.
Box pixelsOf(const PictureData& data, int level, const Rect& part) {
  const double density = data.density() / (1 << level);
  const int width = std::max(1, data.pixelWidth() >> level),
            height = std::max(1, data.pixelHeight() >> level);
  Box box = wholePixels({part.x * density, part.y * density, part.width * density, part.height * density});
  // Rounding can lead past the edge: 101 pixels halved are 50, but the right edge at 50.5 rounds
  // to 51. The corner is moved inside first, because the size is then limited by what is left
  // beyond it.
  box.x = std::min(box.x, width - 1);
  box.y = std::min(box.y, height - 1);
  box.width = std::max(1, std::min(box.width, width - box.x));
  box.height = std::max(1, std::min(box.height, height - box.y));
  return box;
}

/// Places a stroke that isn't upright: `area` of its own units, and the same area of the picture from 0 to 1.
void turn(Stroke& stroke, const Matrix& matrix, const Rect& area, const Rect& inPicture) {
  stroke.turned = true;
  // The corners go round the area; drawTurned() relies on this order for its two triangles.
  constexpr std::array<Point, 4> kCorners{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};
  for (int i = 0; i < 4; ++i) {
    const auto& [x, y] = kCorners[i];
    const Point p = matrix * Point{area.x + x * area.width, area.y + y * area.height};
    stroke.corners[i] = {static_cast<float>(p.x), static_cast<float>(p.y),
                         static_cast<float>(inPicture.x + x * inPicture.width),
                         static_cast<float>(inPicture.y + y * inPicture.height)};
  }
  // Rounded outwards, with a margin: draw() clips to this box in software, so slanted edges
  // outside it would be cut off.
  const Rect around = matrix.bounds(area).grown(1);
  const int left = static_cast<int>(std::floor(around.x)), top = static_cast<int>(std::floor(around.y));
  stroke.to = {left, top, static_cast<int>(std::ceil(around.right())) - left,
               static_cast<int>(std::ceil(around.bottom())) - top};
}

/// Of a window or a surface, if they can be written in place.
Pixels pixelsOf(SDL_Renderer* renderer, SDL_Surface* surface) {
  if (!surface) surface = SDL_GetWindowSurface(SDL_RenderGetWindow(renderer));
  // Only four bytes a pixel with red in bits 16 to 23 can be written as Pixel. Otherwise the
  // result is empty, and drawChanges() then draws through SDL and leaves the ground as it is.
  if (!surface || surface->format->BytesPerPixel != 4 || surface->format->Rmask != 0xFF0000) return {};
  return {static_cast<Pixel*>(surface->pixels), static_cast<std::size_t>(surface->pitch) / sizeof(Pixel)};
}

void copy(const Pixels& from, const Pixels& to, const Box& area) {
  for (int y = area.y; y < area.bottom(); ++y) {
    std::copy_n(from.at(area.x, y), area.width, to.at(area.x, y));
  }
}

}  // namespace

struct Canvas::Software {
  explicit Software(SDL_Renderer* renderer) : pieces(renderer) {}

  /// How many of the lowest strokes are now to be kept as one picture: those that have lasted.
  std::size_t lasting() {
    // `kept` counts the strokes that still match the ground, and `same` falls to the shortest
    // common start since the last check. At each 60th picture the ground may grow to `same`, which
    // then starts again from the full list: with 10 kept and 25 the same out of 40, 25 are kept
    // and `same` becomes 40. As it begins at 0, the first 60 pictures only start the count, and a
    // ground comes with the 120th at the earliest.
    const std::size_t kept = commonStart(under, strokes);
    same = std::min(same, commonStart(shown, strokes));
    if (++pictures % kLong != 0) return kept;
    return std::max(kept, std::exchange(same, strokes.size()));
  }

  Pieces pieces;
  Pixels target;           // of the window or surface, while changes are drawn there
  bool remembers = false;  // between clear() and the moment when the picture must be there
  std::vector<Stroke> shown, strokes;
  // A stroke has only a bare pointer to its picture, whose owner may let go of it before
  // drawChanges().
  std::vector<Ref<const PictureData>> held;  // by the strokes

  std::vector<Stroke> under;  // the lowest ones, as long as they stay the same
  std::vector<Pixel> ground;  // what they leave, for the whole target
  std::size_t same = 0;       // how many have stayed the same of late
  int pictures = 0;
};

Canvas::Canvas(SDL_Renderer* renderer) : renderer_(renderer) {
  // Counted, not taken from the address, which a later canvas could get again: the uploads of one
  // that is gone would then pass for its own.
  static std::uint32_t made = 0;
  id_ = ++made;
  living().insert(id_);
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer_, &info);
  if (info.flags & SDL_RENDERER_SOFTWARE) software_ = std::make_unique<Software>(renderer_);
  SDL_GetRendererOutputSize(renderer_, &width_, &height_);
}

std::unique_ptr<Canvas> Canvas::inMemory(int pixelWidth, int pixelHeight) {
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormat(0, std::max(1, pixelWidth), std::max(1, pixelHeight),
                                                        32, SDL_PIXELFORMAT_ARGB8888);
  auto canvas = std::make_unique<Canvas>(SDL_CreateSoftwareRenderer(surface));
  canvas->surface_ = surface;
  return canvas;
}

Canvas& Canvas::memory() {
  // Its single pixel is no limit for beginPicture(), which draws into a texture of the size asked
  // for.
  static const std::unique_ptr<Canvas> canvas = inMemory(1, 1);
  return *canvas;
}

Canvas::~Canvas() {
  living().erase(id_);
  // The pieces were made with the renderer, and the renderer may draw into the surface, so they go
  // in this order.
  software_ = nullptr;
  SDL_DestroyRenderer(renderer_);  // and with it all its textures
  if (surface_) SDL_FreeSurface(surface_);
}

void Canvas::resize(int pixelWidth, int pixelHeight) {
  width_ = pixelWidth;
  height_ = pixelHeight;
  if (!software_) return;
  // With nothing shown the next drawChanges() draws everything. The ground has to go as well,
  // since its rows have the old width.
  software_->shown.clear();
  software_->under.clear();
  software_->ground.clear();
}

void Canvas::clear(Pixel colour) {
  // While a picture is made in a texture the list stays untouched, so one can be made in the
  // middle of drawing the window.
  if (software_ && outer_.empty()) {
    software_->remembers = true;
    software_->strokes.clear();
    software_->held.clear();
  }
  put({.kind = Stroke::Ground, .to = all(), .clip = all(), .colour = colour});
}

void Canvas::put(const Stroke& stroke) {
  if (stroke.area().empty()) return;
  if (software_ && outer_.empty()) {
    if (software_->remembers) {
      if (stroke.picture) software_->held.emplace_back(stroke.picture);
      software_->strokes.push_back(stroke);
      return;
    }
    software_->shown.clear();  // nobody knows any more what the target shows
  }
  draw(stroke, all());
}

void Canvas::drawChanges() {
  // Until the next clear() a second call does nothing, so read() may come before present().
  if (!software_ || !std::exchange(software_->remembers, false)) return;
  Software& own = *software_;
  const std::span<const Stroke> strokes = own.strokes;
  std::vector<Box> areas = own.shown.empty() ? std::vector<Box>{all()} : changedAreas(own.shown, strokes);
  own.target = pixelsOf(renderer_, surface_);
  if (own.target) {
    const auto lasting = strokes.first(own.lasting());
    own.ground.resize(static_cast<std::size_t>(all().size()));
    const Pixels ground{own.ground.data(), static_cast<std::size_t>(width_)};
    // Where the lasting strokes differ from those the ground was made of, they are drawn into the
    // target and copied from there.
    for (const Box& area : changedAreas(own.under, lasting)) {
      for (const Stroke& stroke : lasting) draw(stroke, area);
      // SDL collects its commands; without this the copy would take pixels that are not drawn yet.
      SDL_RenderFlush(renderer_);
      copy(own.target, ground, area);
      // The target now shows only the lowest strokes here, so the others have to be drawn over
      // them below.
      areas.push_back(area);
    }
    own.under.assign(lasting.begin(), lasting.end());
  }
  for (const Box& area : areas) {
    if (!own.under.empty()) {
      SDL_RenderFlush(renderer_);  // what is still to be drawn in an area that this one overlaps
      // Stands in for the lowest strokes, which the loop below therefore leaves out. Without a
      // ground it draws all of them.
      copy({own.ground.data(), static_cast<std::size_t>(width_)}, own.target, area);
    }
    for (const Stroke& stroke : strokes.subspan(own.under.size())) draw(stroke, area);
  }
  SDL_RenderSetClipRect(renderer_, nullptr);
  // From here on draw() goes through SDL again, which strokes for a texture need.
  own.target = {};
  std::swap(own.shown, own.strokes);
  own.held.clear();
  // Room for 24 bytes a pixel besides the spare: at 1280 by 720 about 22 million bytes and 8 MiB.
  own.pieces.keep(kSpare + static_cast<std::size_t>(all().size()) * 24);
}

void Canvas::present() {
  drawChanges();
  SDL_RenderPresent(renderer_);
}

void Canvas::release(std::vector<PictureData::Upload>& uploads) {
  for (auto& upload : uploads) {
    // A canvas that is gone has destroyed its textures along with its renderer, so its uploads are
    // only forgotten.
    if (living().count(upload.canvas)) SDL_DestroyTexture(upload.texture);
  }
  uploads.clear();
}

SDL_Texture* Canvas::texture(const PictureData& data, int level) {
  auto& uploads = data.uploads_;
  for (std::size_t i = 0; i < uploads.size(); ++i) {
    auto& upload = uploads[i];
    if (upload.canvas != id_ || upload.level != level) continue;
    // There is one upload for a canvas and a level. If the pixels have changed since, it is
    // destroyed and made again below; the loop must stop then, as erasing has moved the entries.
    if (upload.version == data.version_) return upload.texture;
    SDL_DestroyTexture(upload.texture);
    uploads.erase(uploads.begin() + static_cast<std::ptrdiff_t>(i));
    break;
  }
  const int width = std::max(1, data.pixelWidth_ >> level), height = std::max(1, data.pixelHeight_ >> level);
  std::vector<Pixel> smaller;
  if (level > 0) smaller = halved(data, level, {0, 0, width, height});
  SDL_Texture* texture =
      SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!texture) return nullptr;  // larger than the graphics card takes
  SDL_UpdateTexture(texture, nullptr, level > 0 ? smaller.data() : data.pixels().data(), width * 4);
  SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  uploads.push_back({id_, level, data.version_, texture});
  return texture;
}

void Canvas::picture(const PictureData& data, const Rect& source, const Matrix& matrix, double alpha) {
  const Rect part = source.intersect(data.rect());
  if (part.empty() || alpha <= 0) return;
  // What lies outside the picture is cut off, and the rest must stay where it was: a source that
  // begins at -10 leaves a part from 0, moved by 10.
  const Matrix placed = matrix * Matrix::move(part.x - source.x, part.y - source.y);
  const Rect target = placed.bounds({0, 0, part.width, part.height});
  if (!sees(target)) return;
  if (data.nine_ && matrix.upright() && part == data.rect()) return stretched(data, placed, alpha);

  const int level = levelFor(data, matrix);
  Stroke stroke = strokeOf(data, level, alpha);
  stroke.clip = clip();
  if (matrix.upright()) {
    stroke.from = pixelsOf(data, level, part);
    stroke.to = wholePixels(target);
    // `to` is in whole pixels; the size before that rounding goes along in finer parts.
    stroke.width = inParts(target.width);
    stroke.height = inParts(target.height);
    // The bounds have lost the sign of the scale, so mirroring is noted separately.
    stroke.mirrored = matrix.a < 0;
    stroke.upsideDown = matrix.d < 0;
  } else {
    turn(stroke, placed, {0, 0, part.width, part.height},
         {part.x / data.width(), part.y / data.height(), part.width / data.width(),
          part.height / data.height()});
  }
  put(stroke);
}

void Canvas::stretched(const PictureData& data, const Matrix& matrix, double alpha) {
  const auto& [source, fromX, fromY, toX, toY] = *data.nine_;
  const int level = levelFor(*source, matrix);
  Stroke stroke = strokeOf(*source, level, alpha);
  stroke.clip = clip();
  stroke.mirrored = matrix.a < 0;
  stroke.upsideDown = matrix.d < 0;
  for (int x = 0; x < 3; ++x) {
    for (int y = 0; y < 3; ++y) {
      // Four limits on each axis make three strips, so up to nine strokes. A strip without width
      // or height in the source is left out.
      const Rect from{fromX[x], fromY[y], fromX[x + 1] - fromX[x], fromY[y + 1] - fromY[y]};
      if (from.empty()) continue;
      stroke.from = pixelsOf(*source, level, from);
      stroke.to = wholePixels(matrix.bounds({toX[x], toY[y], toX[x + 1] - toX[x], toY[y + 1] - toY[y]}));
      // The size is that of the rounded box, so each part fills its box exactly and meets its
      // neighbours.
      stroke.width = stroke.to.width * Stroke::kParts;
      stroke.height = stroke.to.height * Stroke::kParts;
      put(stroke);
    }
  }
}

void Canvas::rectangle(const Rect& area, const Matrix& matrix, Pixel colour) {
  if (colour >> 24 == 0) return;
  Stroke stroke{.kind = Stroke::Colour, .clip = clip(), .colour = colour};
  if (matrix.upright()) {
    stroke.to = wholePixels(matrix.bounds(area));
  } else {
    turn(stroke, matrix, area, {});
  }
  put(stroke);
}

void Canvas::draw(const Stroke& stroke, const Box& area) {
  const Box clip = stroke.clip.intersect(area), seen = stroke.to.intersect(clip);
  if (seen.empty()) return;
  if (software_ && software_->target && stroke.isPlain()) {
    // What SDL still holds back belongs below this stroke, which is written to memory directly and
    // would otherwise be painted over later.
    SDL_RenderFlush(renderer_);
    return software_->pieces.draw(stroke, seen, software_->target);
  }
  const SDL_Rect clipped = toSdl(software_ ? seen : clip), to = toSdl(stroke.to);
  SDL_RenderSetClipRect(renderer_, &clipped);
  if (stroke.turned) return drawTurned(stroke);
  if (stroke.kind != Stroke::Picture) {
    const Pixel c = stroke.colour;
    // A ground replaces what was there, its alpha too; blended, a colour of 0 would clear nothing.
    SDL_SetRenderDrawBlendMode(renderer_,
                               stroke.kind == Stroke::Ground ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
    SDL_SetRenderDrawColor(renderer_, c >> 16 & 255, c >> 8 & 255, c & 255, c >> 24);
    SDL_RenderFillRect(renderer_, &to);
  } else if (software_) {
    software_->pieces.draw(stroke, seen, {});
  } else if (SDL_Texture* texture = this->texture(*stroke.picture, stroke.level)) {
    const SDL_Rect from = toSdl(stroke.from);
    const int flip =
        (stroke.mirrored ? SDL_FLIP_HORIZONTAL : 0) | (stroke.upsideDown ? SDL_FLIP_VERTICAL : 0);
    SDL_SetTextureAlphaMod(texture, static_cast<Uint8>(stroke.colour >> 24));
    if (flip == 0) {
      SDL_RenderCopy(renderer_, texture, &from, &to);
    } else {
      SDL_RenderCopyEx(renderer_, texture, &from, &to, 0, nullptr, static_cast<SDL_RendererFlip>(flip));
    }
  }
}

void Canvas::drawTurned(const Stroke& stroke) {
  const Pixel c = stroke.colour;
  const SDL_Color colour{static_cast<Uint8>(c >> 16), static_cast<Uint8>(c >> 8), static_cast<Uint8>(c),
                         static_cast<Uint8>(c >> 24)};
  std::array<SDL_Vertex, 4> corners;
  for (int i = 0; i < 4; ++i) {
    const auto& [x, y, u, v] = stroke.corners[i];
    corners[i] = {{x, y}, colour, {u, v}};
  }
  SDL_Texture* texture = nullptr;
  if (stroke.kind == Stroke::Picture) {
    texture = software_ ? software_->pieces.whole(stroke) : this->texture(*stroke.picture, stroke.level);
    if (!texture) return;
    // The alpha is in the corners' colour here; this undoes what draw() may have set on the same
    // texture.
    SDL_SetTextureAlphaMod(texture, 255);
  }
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_BLEND);
  const std::array<int, 6> order{0, 1, 2, 0, 2, 3};
  SDL_RenderGeometry(renderer_, texture, corners.data(), 4, order.data(), 6);
}

void Canvas::pushClip(const Rect& area) {
  // Each clip is already cut by those below it, so the last one alone decides. Every push needs
  // its pop, since popping an empty list is undefined.
  clips_.push_back(clips_.empty() ? area : area.intersect(clips_.back()));
}

void Canvas::popClip() {
  clips_.pop_back();
}

Box Canvas::all() const {
  return {0, 0, width_, height_};
}

Box Canvas::clip() const {
  return clips_.empty() ? all() : wholePixels(clips_.back()).intersect(all());
}

bool Canvas::sees(const Rect& area) const {
  const Rect view =
      clips_.empty() ? Rect{0, 0, static_cast<double>(width_), static_cast<double>(height_)} : clips_.back();
  // Areas that only touch the view at an edge are not seen.
  return area.x < view.right() && area.y < view.bottom() && area.right() > view.x && area.bottom() > view.y;
}

void Canvas::beginPicture(int pixelWidth, int pixelHeight) {
  // Clips are in the pixels of the outer target, so the new one starts without them. The entry has
  // to be there before clear(), which would otherwise begin a new list for the window.
  outer_.push_back({SDL_GetRenderTarget(renderer_), width_, height_, std::exchange(clips_, {})});
  width_ = std::max(1, pixelWidth);
  height_ = std::max(1, pixelHeight);
  SDL_SetRenderTarget(renderer_, SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888,
                                                   SDL_TEXTUREACCESS_TARGET, width_, height_));
  clear(0);
}

Ref<PictureData> Canvas::endPicture(double density) {
  std::vector<Pixel> pixels(static_cast<std::size_t>(width_) * height_);
  SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), width_ * 4);
  // Blending onto an empty ground leaves colours multiplied by their alpha: white at alpha 128 is
  // read as 128 and has to become 255 again.
  divideByAlpha(pixels);
  Ref<PictureData> picture = PictureData::take(width_, height_, std::move(pixels), density);
  SDL_Texture* own = SDL_GetRenderTarget(renderer_);
  Target outer = std::move(outer_.back());
  outer_.pop_back();
  // The pixels are read before the target changes, and the texture is destroyed only when it is no
  // longer the target.
  SDL_SetRenderTarget(renderer_, outer.texture);
  SDL_DestroyTexture(own);
  width_ = outer.width;
  height_ = outer.height;
  clips_ = std::move(outer.clips);
  if (software_) software_->pieces.keep(kSpare);
  return picture;
}

Ref<PictureData> Canvas::read() {
  // In software the strokes may still be waiting in the list, and the pixels would be those of the
  // last picture.
  drawChanges();
  std::vector<Pixel> pixels(static_cast<std::size_t>(width_) * height_);
  SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), width_ * 4);
  return PictureData::take(width_, height_, std::move(pixels), 1);
}

}  // namespace velora::rt
