/*
 * Works directly on 32-bit pixels, alpha in the top byte and colours not multiplied by it, to give
 * drawn pictures their filters, colour offsets and mask shapes. DisplayObject::renderComposed
 * draws an object once, sends the picture through cutByArea, applyFilter and applyOffset in that
 * order, and hands it to a Rendering to keep. On later frames Rendering::fits decides whether that
 * picture can be stretched or must be made again. Surfaces drawn by cairo come in through
 * fromCairo, which undoes cairo's multiplied alpha.
 */
#include "runtime/display/Compose.h"

#include <cairo.h>

#include <array>
#include <cstring>

#include "runtime/display/Stage.h"

namespace velora::rt {

// The larger axis scale counts, so neither direction is drawn too coarsely. An area 3000 units
// wide at scale 2 would need 6000 pixels, so it gets 4096 / 3000, about 1.37. An empty area skips
// the division, and the floor keeps the result above zero.
double Rendering::scaleFor(const Matrix& matrix, const Rect& area) {
  constexpr double kLargest = 4096;  // pixels along a side
  const double scale = std::max(matrix.scaleX(), matrix.scaleY());
  const double side = std::max(area.width, area.height);
  return std::max(0.01, side * scale > kLargest ? kLargest / side : scale);
}

// Remembers the last wanted scale in asked_ and takes two equal requests in a row as settled. With
// a picture kept at 1, a first call for 1.3 accepts it stretched; if the next frame wants 1.3 too,
// the answer is false and the caller draws anew. Beyond 1.6 or below 0.4 times the kept scale it
// does not wait.
bool Rendering::fits(double wanted, Stage* stage) {
  const auto same = [](double a, double b) { return std::abs(a - b) < 0.001 * b; };
  if (!picture) return false;
  if (same(scale, wanted)) return true;
  if (!stage) return false;  // it will not be drawn again once the scale has settled
  const bool settled = same(asked_, wanted);
  asked_ = wanted;
  if (settled || wanted > scale * 1.6 || wanted < scale * 0.4) return false;
  // Without this request a zoom that has just stopped might get no further frame, and the
  // stretched picture would stay.
  stage->drawAgain();
  return true;
}

namespace {

Pixel clampByte(double value) {
  return static_cast<Pixel>(std::clamp(std::lround(value), 0l, 255l));
}

// Rows of the matrix start at 0, 5, 10 and 15 for red, green, blue and alpha: four factors, then a
// constant on the 0 to 255 scale. The old channels are read out first, since each row needs all
// four.
void transform(PictureData& picture, const ColourMatrix& matrix) {
  const auto& m = matrix.entries;
  for (Pixel& p : picture.edit()) {
    const double r = p >> 16 & 255, g = p >> 8 & 255, b = p & 255, a = p >> 24;
    const auto row = [&](int i) {
      return clampByte(m[i] * r + m[i + 1] * g + m[i + 2] * b + m[i + 3] * a + m[i + 4]);
    };
    p = row(15) << 24 | row(0) << 16 | row(5) << 8 | row(10);
  }
}

/// One pass of a running average over lines of `count` values, `step` apart.
void average(std::vector<float>& values, int lines, int lineStep, int count, int step, int radius) {
  if (radius < 1) return;
  std::vector<float> line(count);
  // The full window divides near the ends too, so what lies beyond a line counts as zero. With
  // radius 1, the values 0 0 9 0 0 become 0 3 3 3 0.
  const float share = 1.0f / static_cast<float>(2 * radius + 1);
  for (int l = 0; l < lines; ++l) {
    float* at = &values[static_cast<std::size_t>(l) * lineStep];
    // The sliding sum needs the old values, which the loop below overwrites in place.
    for (int i = 0; i < count; ++i) line[i] = at[static_cast<std::size_t>(i) * step];
    float sum = 0;
    for (int i = 0; i <= radius && i < count; ++i) sum += line[i];
    for (int i = 0; i < count; ++i) {
      at[static_cast<std::size_t>(i) * step] = sum * share;
      if (i + radius + 1 < count) sum += line[i + radius + 1];
      if (i - radius >= 0) sum -= line[i - radius];
    }
  }
}

void light(PictureData& picture, const Glow& glow) {
  const int width = picture.pixelWidth(), height = picture.pixelHeight();
  auto& pixels = picture.edit();
  std::vector<float> shine(pixels.size());
  for (std::size_t i = 0; i < pixels.size(); ++i) shine[i] = static_cast<float>(pixels[i] >> 24);
  // Two passes of an average come close to a soft brush that reaches as far as the blur says.
  const int radiusX = std::max(1, static_cast<int>(std::lround(glow.blurX * picture.density() / 4)));
  const int radiusY = std::max(1, static_cast<int>(std::lround(glow.blurY * picture.density() / 4)));
  for (int pass = 0; pass < 2; ++pass) {
    average(shine, height, width, width, 1, radiusX);
    average(shine, width, 1, height, width, radiusY);
  }
  const double r = glow.colour >> 16 & 255, g = glow.colour >> 8 & 255, b = glow.colour & 255;
  for (std::size_t i = 0; i < pixels.size(); ++i) {
    const double under = std::min(255.0, shine[i] * glow.strength) * glow.alpha / 255;
    // Besides saving work, this keeps a clear pixel without shine from dividing zero by zero
    // below.
    if (under <= 0) continue;
    const Pixel p = pixels[i];
    const double over = static_cast<double>(p >> 24) / 255;
    const double alpha = over + under * (1 - over);
    // The glow lies behind the picture. With over and under both 0.5, alpha is 0.75 and two thirds
    // of the colour stay the picture's own.
    const double share = over / alpha;  // how much of the colour is the picture's own
    const auto mix = [&](double light, int shift) {
      return clampByte((p >> shift & 255) * share + light * (1 - share));
    };
    pixels[i] = clampByte(alpha * 255) << 24 | mix(r, 16) << 16 | mix(g, 8) << 8 | mix(b, 0);
  }
}

}  // namespace

void divideByAlpha(std::vector<Pixel>& pixels) {
  for (Pixel& p : pixels) {
    const std::uint32_t a = p >> 24;
    // Zero cannot divide, and full alpha leaves the colours as they are.
    if (a == 0 || a == 255) continue;
    const auto channel = [&](int shift) {
      // Adding half the divisor rounds to the nearest: a channel of 64 under alpha 128 becomes
      // 128. The limit keeps a channel larger than its alpha from spilling into its neighbour.
      return std::min<std::uint32_t>(255, ((p >> shift & 255) * 255 + a / 2) / a);
    };
    p = a << 24 | channel(16) << 16 | channel(8) << 8 | channel(0);
  }
}

Ref<PictureData> fromCairo(cairo_surface_t* surface, double density) {
  cairo_surface_flush(surface);
  const int width = cairo_image_surface_get_width(surface), height = cairo_image_surface_get_height(surface);
  const int stride = cairo_image_surface_get_stride(surface);
  const unsigned char* data = cairo_image_surface_get_data(surface);
  std::vector<Pixel> pixels(static_cast<std::size_t>(width) * height);
  for (int y = 0; y < height; ++y) {
    // Rows are copied one by one because cairo may pad them, so the stride can exceed four bytes a
    // pixel. The surface remains the caller's to destroy.
    std::memcpy(&pixels[static_cast<std::size_t>(y) * width], data + static_cast<std::ptrdiff_t>(y) * stride,
                static_cast<std::size_t>(width) * 4);
  }
  divideByAlpha(pixels);
  return PictureData::take(width, height, std::move(pixels), density);
}

void applyFilter(PictureData& picture, const Filter& filter) {
  if (const auto* matrix = std::get_if<ColourMatrix>(&filter)) transform(picture, *matrix);
  if (const auto* glow = std::get_if<Glow>(&filter)) light(picture, *glow);
  picture.changed();
}

void applyOffset(PictureData& picture, const ColourOffset& offset) {
  if (offset == ColourOffset{}) return;
  for (Pixel& p : picture.edit()) {
    if (p >> 24 == 0) continue;  // what shows nothing does not begin to
    const auto add = [&](int by, int shift) {
      return static_cast<Pixel>(std::clamp(static_cast<int>(p >> shift & 255) + by, 0, 255)) << shift;
    };
    p = add(offset.alpha, 24) | add(offset.red, 16) | add(offset.green, 8) | add(offset.blue, 0);
  }
  picture.changed();
}

void cutByArea(PictureData& picture, const std::function<void(cairo_t*)>& outline, const Matrix& matrix) {
  const int width = picture.pixelWidth(), height = picture.pixelHeight();
  cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
  cairo_t* cairo = cairo_create(surface);
  const cairo_matrix_t place{matrix.a, matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty};
  // Has to precede the outline, whose points are turned into pixels as they are added to the path.
  cairo_set_matrix(cairo, &place);
  outline(cairo);
  cairo_fill(cairo);
  cairo_surface_flush(surface);
  const unsigned char* cover = cairo_image_surface_get_data(surface);
  const int stride = cairo_image_surface_get_stride(surface);
  auto& pixels = picture.edit();
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      Pixel& p = pixels[static_cast<std::size_t>(y) * width + x];
      // Colours stay untouched since they are not multiplied by alpha. Alpha 200 under a cover of
      // 128 becomes (25600 + 127) / 255 = 100.
      p = (p & 0xFFFFFF) | ((p >> 24) * cover[static_cast<std::ptrdiff_t>(y) * stride + x] + 127) / 255 << 24;
    }
  }
  cairo_destroy(cairo);
  cairo_surface_destroy(surface);
  picture.changed();
}

void multiplyAlpha(PictureData& picture, const PictureData& mask) {
  auto& pixels = picture.edit();
  for (std::size_t i = 0; i < pixels.size() && i < mask.pixels().size(); ++i) {
    pixels[i] = (pixels[i] & 0xFFFFFF) | ((pixels[i] >> 24) * (mask.pixels()[i] >> 24) + 127) / 255 << 24;
  }
  picture.changed();
}

}  // namespace velora::rt
