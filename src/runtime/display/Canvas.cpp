#include "runtime/display/Canvas.h"

#include <array>
#include <set>

#include "runtime/display/Compose.h"

namespace velora::rt {

namespace {

std::set<std::uint32_t>& living() {  // ids of the canvases whose textures can still be given back
  static std::set<std::uint32_t> ids;
  return ids;
}

/// One pixel for each block of two by two, weighed by alpha so that clear pixels lend no colour.
void halve(std::vector<Pixel>& pixels, int& width, int& height) {
  const int w = std::max(1, width / 2), h = std::max(1, height / 2);
  std::vector<Pixel> half(static_cast<std::size_t>(w) * h);
  for (int y = 0; y < h; ++y) {
    const Pixel* upper = &pixels[static_cast<std::size_t>(std::min(2 * y, height - 1)) * width];
    const Pixel* lower = &pixels[static_cast<std::size_t>(std::min(2 * y + 1, height - 1)) * width];
    for (int x = 0; x < w; ++x) {
      const int left = std::min(2 * x, width - 1), right = std::min(2 * x + 1, width - 1);
      const std::array<Pixel, 4> four{upper[left], upper[right], lower[left], lower[right]};
      std::uint32_t a = 0, r = 0, g = 0, b = 0;
      for (Pixel p : four) {
        const std::uint32_t alpha = p >> 24;
        a += alpha;
        r += (p >> 16 & 255) * alpha;
        g += (p >> 8 & 255) * alpha;
        b += (p & 255) * alpha;
      }
      half[static_cast<std::size_t>(y) * w + x] =
          a == 0 ? 0 : (a + 2) / 4 << 24 | (r + a / 2) / a << 16 | (g + a / 2) / a << 8 | (b + a / 2) / a;
    }
  }
  pixels = std::move(half);
  width = w;
  height = h;
}

SDL_Rect wholePixels(const Rect& area) {
  const int left = static_cast<int>(std::lround(area.x)), top = static_cast<int>(std::lround(area.y));
  return {left, top, static_cast<int>(std::lround(area.right())) - left,
          static_cast<int>(std::lround(area.bottom())) - top};
}

}  // namespace

Canvas::Canvas(SDL_Renderer* renderer) : renderer_(renderer) {
  static std::uint32_t made = 0;
  id_ = ++made;
  living().insert(id_);
  SDL_RendererInfo info{};
  SDL_GetRendererInfo(renderer_, &info);
  software_ = info.flags & SDL_RENDERER_SOFTWARE;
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
  static const std::unique_ptr<Canvas> canvas = inMemory(1, 1);
  return *canvas;
}

Canvas::~Canvas() {
  living().erase(id_);
  SDL_DestroyRenderer(renderer_);  // and with it all its textures
  if (surface_) SDL_FreeSurface(surface_);
}

void Canvas::resize(int pixelWidth, int pixelHeight) {
  width_ = pixelWidth;
  height_ = pixelHeight;
}

void Canvas::clear(Pixel colour) {
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_NONE);
  SDL_SetRenderDrawColor(renderer_, colour >> 16 & 255, colour >> 8 & 255, colour & 255, colour >> 24);
  SDL_RenderClear(renderer_);
}

void Canvas::present() {
  SDL_RenderPresent(renderer_);
}

void Canvas::release(std::vector<PictureData::Upload>& uploads) {
  for (auto& upload : uploads) {
    if (living().count(upload.canvas)) SDL_DestroyTexture(upload.texture);
  }
  uploads.clear();
}

SDL_Texture* Canvas::texture(const PictureData& data, int level, bool mirrored) {
  auto& uploads = data.uploads_;
  for (std::size_t i = 0; i < uploads.size(); ++i) {
    auto& upload = uploads[i];
    if (upload.canvas != id_ || upload.level != level || upload.mirrored != mirrored) continue;
    if (upload.version == data.version_) return upload.texture;
    SDL_DestroyTexture(upload.texture);
    uploads.erase(uploads.begin() + static_cast<std::ptrdiff_t>(i));
    break;
  }
  const Pixel* pixels = data.pixels_.data();
  int width = data.pixelWidth_, height = data.pixelHeight_;
  std::vector<Pixel> other;
  if (level > 0 || mirrored) {
    other = data.pixels_;
    for (int i = 0; i < level; ++i) halve(other, width, height);
    for (int y = 0; mirrored && y < height; ++y) {
      std::reverse(other.begin() + static_cast<std::ptrdiff_t>(y) * width,
                   other.begin() + static_cast<std::ptrdiff_t>(y + 1) * width);
    }
    pixels = other.data();
  }
  SDL_Texture* texture =
      SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STATIC, width, height);
  if (!texture) return nullptr;  // larger than the graphics card takes
  SDL_UpdateTexture(texture, nullptr, pixels, width * 4);
  SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
  SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
  uploads.push_back({id_, level, mirrored, data.version_, texture});
  return texture;
}

void Canvas::picture(const PictureData& data, const Rect& source, const Matrix& matrix, double alpha) {
  const Rect part = source.intersect(data.rect());
  if (part.empty() || alpha <= 0) return;
  const Matrix placed = matrix * Matrix::move(part.x - source.x, part.y - source.y);
  const Rect target = placed.bounds({0, 0, part.width, part.height});
  if (!sees(target)) return;

  const double shrink =
      std::max(matrix.scaleX(), matrix.scaleY()) / data.density();  // target pixels for each of its own
  int level = 0;
  while (level < 4 && shrink * (1 << level) <= 0.51) ++level;
  const bool mirrored = software_ && matrix.upright() && matrix.a < 0;
  SDL_Texture* texture = this->texture(data, level, mirrored);
  if (!texture) return;
  SDL_SetTextureAlphaMod(texture, static_cast<Uint8>(std::lround(std::min(alpha, 1.0) * 255)));

  const double density = data.density() / (1 << level);
  if (matrix.upright()) {
    SDL_Rect from =
        wholePixels({part.x * density, part.y * density, part.width * density, part.height * density});
    int textureWidth = 0, textureHeight = 0;
    SDL_QueryTexture(texture, nullptr, nullptr, &textureWidth, &textureHeight);
    if (mirrored) from.x = textureWidth - from.x - from.w;
    from.w = std::max(1, std::min(from.w, textureWidth - from.x));
    from.h = std::max(1, std::min(from.h, textureHeight - from.y));
    const SDL_Rect to = wholePixels(target);
    if (to.w <= 0 || to.h <= 0) return;
    int flip = SDL_FLIP_NONE;
    if (matrix.a < 0 && !mirrored) flip |= SDL_FLIP_HORIZONTAL;
    if (matrix.d < 0) flip |= SDL_FLIP_VERTICAL;
    if (flip == SDL_FLIP_NONE) {
      SDL_RenderCopy(renderer_, texture, &from, &to);
    } else {
      SDL_RenderCopyEx(renderer_, texture, &from, &to, 0, nullptr, static_cast<SDL_RendererFlip>(flip));
    }
    return;
  }
  const auto corner = [&](double x, double y) {
    const Point p = placed * Point{x * part.width, y * part.height};
    const Point t{(part.x + x * part.width) / data.width(), (part.y + y * part.height) / data.height()};
    return SDL_Vertex{{static_cast<float>(p.x), static_cast<float>(p.y)},
                      {255, 255, 255, static_cast<Uint8>(std::lround(std::min(alpha, 1.0) * 255))},
                      {static_cast<float>(t.x), static_cast<float>(t.y)}};
  };
  SDL_SetTextureAlphaMod(texture, 255);
  const std::array<SDL_Vertex, 4> corners{corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
  const std::array<int, 6> order{0, 1, 2, 0, 2, 3};
  SDL_RenderGeometry(renderer_, texture, corners.data(), 4, order.data(), 6);
}

void Canvas::rectangle(const Rect& area, const Matrix& matrix, Pixel colour) {
  if (colour >> 24 == 0) return;
  const SDL_Color c{static_cast<Uint8>(colour >> 16), static_cast<Uint8>(colour >> 8),
                    static_cast<Uint8>(colour), static_cast<Uint8>(colour >> 24)};
  if (matrix.upright()) {
    const SDL_Rect to = wholePixels(matrix.bounds(area));
    SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_BLEND);
    SDL_SetRenderDrawColor(renderer_, c.r, c.g, c.b, c.a);
    SDL_RenderFillRect(renderer_, &to);
    return;
  }
  const auto corner = [&](double x, double y) {
    const Point p = matrix * Point{x, y};
    return SDL_Vertex{{static_cast<float>(p.x), static_cast<float>(p.y)}, c, {0, 0}};
  };
  const std::array<SDL_Vertex, 4> corners{corner(area.x, area.y), corner(area.right(), area.y),
                                          corner(area.right(), area.bottom()), corner(area.x, area.bottom())};
  const std::array<int, 6> order{0, 1, 2, 0, 2, 3};
  SDL_SetRenderDrawBlendMode(renderer_, SDL_BLENDMODE_BLEND);
  SDL_RenderGeometry(renderer_, nullptr, corners.data(), 4, order.data(), 6);
}

void Canvas::pushClip(const Rect& area) {
  clips_.push_back(clips_.empty() ? area : area.intersect(clips_.back()));
  applyClip();
}

void Canvas::popClip() {
  clips_.pop_back();
  applyClip();
}

void Canvas::applyClip() {
  if (clips_.empty()) {
    SDL_RenderSetClipRect(renderer_, nullptr);
    return;
  }
  SDL_Rect clip = wholePixels(clips_.back());
  if (clip.w <= 0 || clip.h <= 0) clip = {-1, -1, 1, 1};  // an empty rectangle would mean no clip at all
  SDL_RenderSetClipRect(renderer_, &clip);
}

bool Canvas::sees(const Rect& area) const {
  const Rect view =
      clips_.empty() ? Rect{0, 0, static_cast<double>(width_), static_cast<double>(height_)} : clips_.back();
  return area.x < view.right() && area.y < view.bottom() && area.right() > view.x && area.bottom() > view.y;
}

void Canvas::beginPicture(int pixelWidth, int pixelHeight) {
  outer_.push_back({SDL_GetRenderTarget(renderer_), width_, height_, std::exchange(clips_, {})});
  width_ = std::max(1, pixelWidth);
  height_ = std::max(1, pixelHeight);
  SDL_SetRenderTarget(renderer_, SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888,
                                                   SDL_TEXTUREACCESS_TARGET, width_, height_));
  applyClip();
  clear(0);
}

Ref<PictureData> Canvas::endPicture(double density) {
  std::vector<Pixel> pixels(static_cast<std::size_t>(width_) * height_);
  SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), width_ * 4);
  divideByAlpha(pixels);
  Ref<PictureData> picture = PictureData::take(width_, height_, std::move(pixels), density);
  SDL_Texture* own = SDL_GetRenderTarget(renderer_);
  Target outer = std::move(outer_.back());
  outer_.pop_back();
  SDL_SetRenderTarget(renderer_, outer.texture);
  SDL_DestroyTexture(own);
  width_ = outer.width;
  height_ = outer.height;
  clips_ = std::move(outer.clips);
  applyClip();
  return picture;
}

Ref<PictureData> Canvas::read() const {
  std::vector<Pixel> pixels(static_cast<std::size_t>(width_) * height_);
  SDL_RenderReadPixels(renderer_, nullptr, SDL_PIXELFORMAT_ARGB8888, pixels.data(), width_ * 4);
  return PictureData::take(width_, height_, std::move(pixels), 1);
}

}  // namespace velora::rt
