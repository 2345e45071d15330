/*
 * Scales pictures to the size at which they are shown and keeps the results as textures, so that
 * the next stroke alike only copies them. draw() and whole() describe what they need as a Key;
 * piece() finds it or makes it, from the original or from a halved() part, by blending rows and
 * then columns. draw() either lays the pixels into the target itself or leaves that to SDL. Each
 * use stamps a piece with now_, which keep() moves on after each picture and goes by when it drops
 * the oldest.
 */
#include "runtime/display/Pieces.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace velora::rt {

namespace {

/// Pictures shown larger than kLarge are cut into pieces of kSide by kSide pixels.
constexpr int kLarge = 512, kSide = 256;

/// Weighed by alpha, so that clear pixels lend no colour.
Pixel average(const std::array<Pixel, 4>& four) {
  // One opaque red pixel among three clear ones gives an alpha of (255 + 2) / 4 = 64, and its red
  // stays 255. Divided by four instead, the red would darken at the edges.
  std::uint32_t a = 0, r = 0, g = 0, b = 0;
  for (const Pixel p : four) {
    const std::uint32_t alpha = p >> 24;
    a += alpha;
    r += (p >> 16 & 255) * alpha;
    g += (p >> 8 & 255) * alpha;
    b += (p & 255) * alpha;
  }
  return a == 0 ? 0 : (a + 2) / 4 << 24 | (r + a / 2) / a << 16 | (g + a / 2) / a << 8 | (b + a / 2) / a;
}

/// Which two pixels of a line of `from` make the one at `at` in a line of `to` parts of a pixel, and how many
/// 128ths the second one gives.
struct Blend {
  int first = 0, second = 0, share = 0;
  Blend(int from, int to, int at) {
    // Source pixels for each shown one, in 65536ths. The place is measured from centre to centre.
    // When 4 pixels become 8, the step is 0x8000: pixel 0 falls before the first centre and takes
    // source pixel 0 alone, pixel 1 lands at 0x4000 and takes a share of 32, a quarter, from
    // source pixel 1.
    const std::int64_t step = (std::int64_t{from} << 16) * Stroke::kParts / to;
    const std::int64_t place = (step + 1) / 2 - 0x8000 + step * at;
    if (place < 0) return;
    first = std::min(static_cast<int>(place >> 16), from - 1);
    // At the far edge both are the last pixel, so nothing is read beyond the line.
    second = std::min(first + 1, from - 1);
    share = first == second ? 0 : static_cast<int>(place >> 9 & 127);
  }
  void reverse(int from) {
    // The share stays with the second pixel, which now lies before the first.
    first = from - 1 - first;
    second = from - 1 - second;
  }
};

std::vector<Blend> blends(int from, int to, int first, int count, bool reversed) {
  std::vector<Blend> all;
  all.reserve(count);
  for (int i = 0; i < count; ++i) {
    // Counted from the start of the whole shown line, not of the piece, so that neighbouring
    // pieces meet without a seam.
    all.emplace_back(from, to, first + i);
    if (reversed) all.back().reverse(from);
  }
  return all;
}

/// The pixels that a line of blends needs.
std::pair<int, int> reach(const std::vector<Blend>& line) {
  // Places only rise along a line, or only fall when it is reversed, so its two ends hold the
  // extremes. The line must not be empty.
  const auto [a, b] =
      std::minmax({line.front().first, line.front().second, line.back().first, line.back().second});
  return {a, b - a + 1};
}

}  // namespace

std::vector<Pixel> halved(const PictureData& picture, int level, const Box& part) {
  const int left = part.x << level, top = part.y << level;
  int width = part.width << level, height = part.height << level;
  const std::vector<Pixel>& whole = picture.pixels();
  std::vector<Pixel> pixels(static_cast<std::size_t>(width) * height);
  for (int y = 0; y < height; ++y) {
    // Sizes that don't divide evenly repeat their last row and column: at level 1, a part 3 wide
    // of a picture 5 wide reads 6 columns, the sixth being the fifth again.
    const std::size_t row = static_cast<std::size_t>(std::min(top + y, picture.pixelHeight() - 1)) *
                            static_cast<std::size_t>(picture.pixelWidth());
    for (int x = 0; x < width; ++x) {
      pixels[static_cast<std::size_t>(y) * width + x] =
          whole[row + std::min(left + x, picture.pixelWidth() - 1)];
    }
  }
  // Halves in place. What is written never overtakes what is still to be read, as each row shrinks
  // to half its width and only every second one is kept.
  for (; level > 0; --level, width /= 2, height /= 2) {
    for (int y = 0; y < height / 2; ++y) {
      const Pixel* upper = &pixels[static_cast<std::size_t>(2 * y) * width];
      const Pixel* lower = upper + width;
      Pixel* half = &pixels[static_cast<std::size_t>(y) * (width / 2)];
      for (int x = 0; x < width / 2; ++x) {
        half[x] = average({upper[2 * x], upper[2 * x + 1], lower[2 * x], lower[2 * x + 1]});
      }
    }
  }
  pixels.resize(static_cast<std::size_t>(width) * height);
  return pixels;
}

void layOver(Pixel* ground, const Pixel* line, int count) {
  // Four pixels at once, in vectors of the compiler's: it makes do where the machine has none.
  using Four [[gnu::vector_size(16)]] = Pixel;
  using Halves [[gnu::vector_size(16)]] = std::uint64_t;
  using Channels [[gnu::vector_size(16)]] = std::uint16_t;  // two of each pixel
  constexpr int kBytes = sizeof(Four);
  const auto lay = [](Pixel* to, const Pixel* from) {
    Four over, under;
    std::memcpy(&over, from, kBytes);
    const Four alpha = over >> 24;
    const Halves seen = Halves(alpha);
    // Four clear pixels leave the ground as it is, and four opaque ones replace it, without any
    // mixing.
    if ((seen[0] | seen[1]) == 0) return;
    if ((seen[0] & seen[1]) == 0x000000FF000000FF) {
      std::memcpy(to, from, kBytes);
      return;
    }
    std::memcpy(&under, to, kBytes);
    Channels share = Channels(alpha | alpha << 16), rest = 255 - share;  // 256ths; 255 counts as all
    // A comparison gives -1 where it holds, so 255 becomes 256 and a full share keeps a channel
    // exactly. With an alpha of 128, 200 over 100 gives (200 * 128 >> 8) + (100 * 127 >> 8) = 149.
    share -= Channels(share == 255);
    rest -= Channels(rest == 255);
    const auto mix = [&](Four one, Four other) {
      return Four((Channels(one) * share >> 8) + (Channels(other) * rest >> 8));
    };
    const Four redBlue = mix(over & 0xFF00FF, under & 0xFF00FF);
    // The upper pixel's alpha is taken as 255 here, because the share already multiplies by it.
    const Four alphaGreen = mix((over >> 8 & 0xFF) | 0xFF0000, under >> 8 & 0xFF00FF);
    under = redBlue | alphaGreen << 8;
    std::memcpy(to, &under, kBytes);
  };
  for (; count >= 4; count -= 4, ground += 4, line += 4) lay(ground, line);
  // Padded with clear pixels, which change nothing, so that neither line is touched beyond its
  // count.
  std::array<Pixel, 4> to{}, from{};  // the rest
  std::copy_n(ground, count, to.begin());
  std::copy_n(line, count, from.begin());
  lay(to.data(), from.data());
  std::copy_n(to.begin(), count, ground);
}

std::size_t Pieces::Hash::operator()(const Key& key) const {
  // Leaves out the level, the size of `from` and the flips. Keys that differ only in these share a
  // hash and are told apart by ==.
  std::size_t hash = key.version;
  for (const int part : {key.from.x, key.from.y, key.width, key.height, key.column, key.row}) {
    hash = hash * 0x9E3779B97F4A7C15u + static_cast<unsigned>(part);
  }
  return hash ^ hash >> 32;
}

const Pieces::Piece& Pieces::piece(const PictureData& picture, const Key& key, const Box& place) {
  const auto [found, isNew] = pieces_.try_emplace(key);
  Piece& piece = found->second;
  // Stamped when found as well as when made, or keep() could drop a piece that is in use.
  piece.used = now_;
  if (!isNew) return piece;

  const auto columns = blends(key.from.width, key.width, place.x, place.width, key.mirrored);
  const auto rows = blends(key.from.height, key.height, place.y, place.height, key.upsideDown);
  const auto [left, across] = reach(columns);
  const auto [top, down] = reach(rows);
  // Only the source pixels that this piece blends, so a small piece of a large picture doesn't
  // halve all of it.
  const Box part{key.from.x + left, key.from.y + top, across, down};
  std::vector<Pixel> half;
  const Pixel* source = nullptr;
  std::size_t pitch = across;
  if (key.level > 0) {
    half = halved(picture, key.level, part);
    source = half.data();
  } else {
    // The original's rows are as wide as the picture, those of a halved part only as wide as the
    // part. Either way `source` points at the part's first pixel, and the rows and columns below
    // count from there.
    pitch = picture.pixelWidth();
    source = &picture.pixels()[part.y * pitch + part.x];
  }

  piece.texture = SDL_CreateTexture(renderer_, SDL_PIXELFORMAT_ARGB8888, SDL_TEXTUREACCESS_STREAMING,
                                    place.width, place.height);
  void* pixels = nullptr;
  int pixelPitch = 0;
  SDL_LockTexture(piece.texture, nullptr, &pixels, &pixelPitch);  // in memory, where they stay
  piece.pixels = {static_cast<Pixel*>(pixels), static_cast<std::size_t>(pixelPitch) / sizeof(Pixel)};

  std::vector<std::uint16_t> line(static_cast<std::size_t>(across) * 4);  // a row between two, times 128
  Pixel opaque = 0xFF000000;
  for (std::size_t y = 0; y < rows.size(); ++y) {
    const Blend& row = rows[y];
    const auto* upper = reinterpret_cast<const std::uint8_t*>(source + (row.first - top) * pitch);
    const auto* lower = reinterpret_cast<const std::uint8_t*>(source + (row.second - top) * pitch);
    for (std::size_t i = 0; i < line.size(); ++i) {
      // At most 255 * 128 = 32640, which fits into 16 bits. The second blend multiplies by 128
      // again, so 14 bits are shifted away in the end.
      line[i] = static_cast<std::uint16_t>(upper[i] * (128 - row.share) + lower[i] * row.share);
    }
    Pixel* to = piece.pixels.at(0, static_cast<int>(y));
    for (const Blend& column : columns) {
      const std::uint16_t* one = &line[static_cast<std::size_t>(column.first - left) * 4];
      const std::uint16_t* other = &line[static_cast<std::size_t>(column.second - left) * 4];
      std::array<std::uint8_t, 4> channels;
      for (int c = 0; c < 4; ++c) {
        channels[c] =
            static_cast<std::uint8_t>((one[c] * (128 - column.share) + other[c] * column.share) >> 14);
      }
      *to = std::bit_cast<Pixel>(channels);
      // The alpha bits all survive only if every pixel has an alpha of 255.
      opaque &= *to++;
    }
  }

  SDL_UnlockTexture(piece.texture);
  piece.bytes = static_cast<std::size_t>(place.size()) * sizeof(Pixel);
  piece.opaque = opaque >> 24 == 255;
  bytes_ += piece.bytes;
  return piece;
}

void Pieces::draw(const Stroke& stroke, const Box& seen, const Pixels& target) {
  constexpr auto pixels = [](int parts) { return (parts + Stroke::kParts - 1) / Stroke::kParts; };
  const int width = pixels(stroke.width), height = pixels(stroke.height);
  // At 600 by 100 there are three pieces, 256, 256 and 88 wide; up to 512 either way, a single one
  // does.
  const int side = std::max(width, height) > kLarge ? kSide : kLarge;
  const int alpha = static_cast<int>(stroke.colour >> 24);
  // Starts at the piece in which `seen` begins: 300 pixels into a large picture, that is number 1.
  // `seen` must not reach beyond the shown picture, since a piece there would be empty.
  for (int row = (seen.y - stroke.to.y) / side; stroke.to.y + row * side < seen.bottom(); ++row) {
    for (int column = (seen.x - stroke.to.x) / side; stroke.to.x + column * side < seen.right(); ++column) {
      const Box place = Box{column * side, row * side, side, side}.intersect({0, 0, width, height});
      const Piece& piece = this->piece(*stroke.picture,
                                       {stroke.version, stroke.level, stroke.from, stroke.width,
                                        stroke.height, stroke.mirrored, stroke.upsideDown, column, row},
                                       place);
      const Box to{stroke.to.x + place.x, stroke.to.y + place.y, place.width, place.height};
      if (target) {
        // The stroke's colour plays no part on this way; only the piece's own alpha counts.
        const Box part = to.intersect(seen);
        for (int y = part.y; y < part.bottom(); ++y) {
          Pixel* ground = target.at(part.x, y);
          const Pixel* line = piece.pixels.at(part.x - to.x, y - to.y);
          piece.opaque ? void(std::copy_n(line, part.width, ground)) : layOver(ground, line, part.width);
        }
        continue;
      }
      const SDL_Rect there{to.x, to.y, to.width, to.height};
      // Set each time, as strokes of different alpha can share one texture.
      SDL_SetTextureAlphaMod(piece.texture, static_cast<Uint8>(alpha));
      SDL_SetTextureBlendMode(piece.texture,
                              piece.opaque && alpha == 255 ? SDL_BLENDMODE_NONE : SDL_BLENDMODE_BLEND);
      SDL_RenderCopy(renderer_, piece.texture, nullptr, &there);
    }
  }
}

SDL_Texture* Pieces::whole(const Stroke& stroke) {
  // Never less than one pixel, even where a small picture is halved often: 3 >> 2 would be 0. With
  // kParts for each pixel the blends have no share, so the pixels are copied unchanged and in one
  // piece, however large.
  const Box all{0, 0, std::max(1, stroke.picture->pixelWidth() >> stroke.level),
                std::max(1, stroke.picture->pixelHeight() >> stroke.level)};
  const Piece& piece = this->piece(*stroke.picture,
                                   {stroke.version, stroke.level, all, all.width * Stroke::kParts,
                                    all.height * Stroke::kParts, false, false, 0, 0},
                                   all);
  SDL_SetTextureBlendMode(piece.texture, SDL_BLENDMODE_BLEND);
  return piece.texture;
}

void Pieces::keep(std::size_t bytes) {
  // Pieces stamped with `last` belong to the picture just finished and are passed over, even if
  // they alone exceed the limit. Zero bytes takes these too, which the destructor relies on.
  const std::uint64_t last = now_++;
  if (bytes_ <= bytes + bytes / 4) return;  // it would be sorted after each picture
  std::vector<std::pair<std::uint64_t, Key>> byAge;
  for (const auto& [key, piece] : pieces_) {
    if (piece.used < last || bytes == 0) byAge.emplace_back(piece.used, key);
  }
  std::sort(byAge.begin(), byAge.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  // The keys are copies, so they outlast the entries erased here.
  for (const auto& [used, key] : byAge) {
    if (bytes_ <= bytes) return;
    const auto old = pieces_.find(key);
    bytes_ -= old->second.bytes;
    SDL_DestroyTexture(old->second.texture);
    pieces_.erase(old);
  }
}

}  // namespace velora::rt
