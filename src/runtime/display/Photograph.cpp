#include "runtime/display/Photograph.h"

#include <algorithm>
#include <array>
#include <cstring>

#include "runtime/display/PictureFile.h"

namespace velora::rt {

namespace {

constexpr std::uint64_t kMostPixels = 150'000'000;

/// Averages squares of `side` pixels.
std::vector<Pixel> shrink(SDL_Surface& from, int side, int width, int height) {
  std::vector<Pixel> pixels, row(from.w);
  pixels.reserve(static_cast<std::size_t>(width) * height);
  std::vector<std::array<std::uint32_t, 4>> sums(width);  // alpha, and colours times alpha
  for (int y = 0; y < height * side; ++y) {
    SDL_ConvertPixels(
        from.w, 1, from.format->format,
        static_cast<const std::uint8_t*>(from.pixels) + static_cast<std::ptrdiff_t>(y) * from.pitch,
        from.pitch, SDL_PIXELFORMAT_ARGB8888, row.data(), from.w * 4);
    for (int x = 0; x < width * side; ++x) {
      const Pixel p = row[x], alpha = p >> 24;
      auto& sum = sums[x / side];
      sum[0] += alpha;
      for (int i = 1; i < 4; ++i) sum[i] += (p >> (24 - 8 * i) & 255) * alpha;
    }
    if (y % side != side - 1) continue;
    for (auto& sum : sums) {
      Pixel p = sum[0] / (side * side) << 24;
      for (int i = 1; i < 4; ++i) p |= sum[i] / std::max(sum[0], 1u) << (24 - 8 * i);
      pixels.push_back(p);
      sum = {};
    }
  }
  return pixels;
}

/// Where a pixel of the upright picture lies in one that is `width` × `height`.
std::pair<int, int> sourceOf(int x, int y, int width, int height, int orientation) {
  const int right = width - 1, bottom = height - 1;
  switch (orientation) {
    case 2:
      return {right - x, y};
    case 3:
      return {right - x, bottom - y};
    case 4:
      return {x, bottom - y};
    case 5:
      return {y, x};
    case 6:
      return {y, bottom - x};
    case 7:
      return {right - y, bottom - x};
    case 8:
      return {right - y, x};
    default:
      return {x, y};
  }
}

}  // namespace

int Photograph::orientation(const std::vector<std::uint8_t>& jpeg) {
  constexpr std::size_t kMark = 10;  // of the segment: its marker, its length and "Exif" with two zeros
  const auto byte = [&jpeg](std::size_t at) { return at < jpeg.size() ? std::uint32_t{jpeg[at]} : 0; };
  std::size_t segment = 2;
  while (byte(segment) == 0xFF && byte(segment + 1) != 0xE1 && byte(segment + 1) != 0xDA) {
    segment += 2 + (byte(segment + 2) << 8 | byte(segment + 3));
  }
  const std::size_t begin = segment + kMark;
  if (byte(segment + 1) != 0xE1 || begin + 8 > jpeg.size() ||
      std::memcmp(&jpeg[segment + 4], "Exif", 5) != 0) {
    return 1;
  }
  const bool little = byte(begin) == 'I';
  const auto number = [&](std::size_t at, int bytes) {
    std::uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value |= byte(at + i) << 8 * (little ? i : bytes - 1 - i);
    return value;
  };
  const std::size_t table = begin + number(begin + 4, 4);
  for (std::uint32_t i = 0, entries = number(table, 2); i < entries && table + 2 + i * 12 < jpeg.size();
       ++i) {
    const std::size_t entry = table + 2 + i * 12;
    if (number(entry, 2) != 0x0112) continue;
    const int found = static_cast<int>(number(entry + 8, 2));
    return found >= 1 && found <= 8 ? found : 1;
  }
  return 1;
}

Ref<PictureData> Photograph::read(const std::vector<std::uint8_t>& file, int longest) {
  Surface decoded = readPictureFile(file, kMostPixels);
  if (decoded && decoded->format->palette) {
    decoded.reset(SDL_ConvertSurfaceFormat(decoded.get(), SDL_PIXELFORMAT_ARGB8888, 0));
  }
  if (!decoded) return nullptr;
  const int side = (std::max(decoded->w, decoded->h) + longest - 1) / longest;
  const int width = decoded->w / side, height = decoded->h / side;
  if (width < 1 || height < 1) return nullptr;  // a mere line
  std::vector<Pixel> pixels = shrink(*decoded, side, width, height);
  const int held = file[0] == 0xFF ? orientation(file) : 1;
  if (held == 1) return PictureData::take(width, height, std::move(pixels), 1);
  const bool lies = held >= 5;
  const int uprightWidth = lies ? height : width, uprightHeight = lies ? width : height;
  std::vector<Pixel> upright(pixels.size());
  for (int y = 0; y < uprightHeight; ++y) {
    for (int x = 0; x < uprightWidth; ++x) {
      const auto [fromX, fromY] = sourceOf(x, y, width, height, held);
      upright[static_cast<std::size_t>(y) * uprightWidth + x] =
          pixels[static_cast<std::size_t>(fromY) * width + fromX];
    }
  }
  return PictureData::take(uprightWidth, uprightHeight, std::move(upright), 1);
}

}  // namespace velora::rt
