#include "runtime/display/PictureFile.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>
#include <string_view>

#include "runtime/files/Zlib.h"

namespace velora::rt {

namespace {

constexpr std::string_view kPngMark = "\x89PNG\r\n\x1a\n", kJpegMark = "\xFF\xD8";
constexpr int kMostScans = 100;
constexpr std::size_t kPngFrame = 12;       // around what is in a part: its length, its kind and a check sum
constexpr std::uint64_t kPngPixel = 9;      // bytes at most, with what goes before a row
constexpr std::uint64_t kSpare = 16 << 20;  // bytes behind the pixels that do no harm

bool begins(ByteView file, std::string_view mark) {
  return file.size() >= mark.size() && std::memcmp(file.data(), mark.data(), mark.size()) == 0;
}

/// Steps through a file. Behind its end there are zeros.
class Reader {
 public:
  explicit Reader(ByteView file, std::size_t at) : file_(file), at_(at) {}

  bool ended() const { return at_ >= file_.size(); }
  void skip(std::size_t bytes) { at_ += std::min(bytes, file_.size()); }
  std::uint32_t byte() { return ended() ? 0 : file_[at_++]; }
  std::uint32_t big(int bytes) {
    std::uint32_t number = 0;
    while (bytes-- > 0) number = number << 8 | byte();
    return number;
  }

 private:
  ByteView file_;
  std::size_t at_;
};

std::optional<PictureSize> sizeOfPng(ByteView file) {
  Reader reader(file, kPngMark.size());
  if (reader.big(4) != 13 || reader.big(4) != 0x49484452) return {};  // "IHDR" comes first
  const std::uint32_t width = reader.big(4);
  return PictureSize{width, reader.big(4)};
}

std::optional<PictureSize> sizeOfJpeg(ByteView file) {
  for (Reader reader(file, 2); !reader.ended();) {
    if (reader.byte() != 0xFF) return {};
    std::uint32_t marker = 0xFF;
    while (marker == 0xFF && !reader.ended()) marker = reader.byte();
    if (marker == 0) return {};  // a decoder would look for the next one elsewhere than this does
    if (marker == 0x01 || (marker >= 0xD0 && marker <= 0xD8)) continue;  // these stand alone
    const std::uint32_t length = reader.big(2);
    if (length < 2) return {};
    const bool frame = marker >= 0xC0 && marker <= 0xCF && marker != 0xC4 && marker != 0xC8 && marker != 0xCC;
    if (frame) {
      if (marker > 0xC2) return {};  // nobody uses these kinds, and they take long
      reader.skip(1);
      const std::uint32_t height = reader.big(2);
      return PictureSize{reader.big(2), height};
    }
    reader.skip(length - 2);
  }
  return {};
}

/// Each scan of a JPEG goes over the whole picture, however short it is, and a file has room for thousands.
bool hasFewScans(ByteView jpeg) {
  int scans = 0;
  for (Reader reader(jpeg, 2); !reader.ended() && scans <= kMostScans;) {
    if (reader.byte() != 0xFF) continue;
    std::uint32_t marker = 0xFF;
    while (marker == 0xFF && !reader.ended()) marker = reader.byte();
    if (marker == 0xD9) break;
    if (marker <= 0x01 || (marker >= 0xD0 && marker <= 0xD8)) continue;
    if (marker == 0xDA) ++scans;
    reader.skip(std::max(reader.big(2), 2u) - 2);
  }
  return scans <= kMostScans;
}

/// The PNG with nothing but the parts that make the picture. The others can unfold as well, and one that ends
/// within a text part keeps its reader waiting for ever. None when a part reaches beyond the file's end, or
/// when behind the last pixel so much follows that its reader would take minutes to pass over it.
std::optional<Bytes> bare(ByteView png, std::uint64_t pixels) {
  Bytes kept(png.begin(), png.begin() + kPngMark.size()), data;
  for (std::size_t at = kPngMark.size(); png.size() - at >= kPngFrame;) {
    const std::size_t length = Reader(png, at).big(4);
    if (length > png.size() - at - kPngFrame) return {};
    const std::string_view kind(reinterpret_cast<const char*>(&png[at + 4]), 4);
    const auto part = png.subspan(at, length + kPngFrame);
    if (kind == "IHDR" || kind == "PLTE" || kind == "tRNS" || kind == "IDAT" || kind == "IEND") {
      kept.insert(kept.end(), part.begin(), part.end());
    }
    if (kind == "IDAT") data.insert(data.end(), part.begin() + 8, part.end() - 4);
    if (kind == "IEND")
      return growsPast(data, pixels * kPngPixel + kSpare) ? std::nullopt : std::optional(kept);
    at += part.size();
  }
  return {};
}

}  // namespace

std::optional<PictureSize> pictureSize(ByteView file) {
  std::optional<PictureSize> size;
  if (begins(file, kPngMark)) size = sizeOfPng(file);
  if (begins(file, kJpegMark)) size = sizeOfJpeg(file);
  return size && size->pixels() > 0 ? size : std::nullopt;
}

Surface readPictureFile(ByteView file, std::uint64_t most) {
  const auto size = pictureSize(file);
  if (!size || size->pixels() > most || file.size() > INT32_MAX) return nullptr;
  const auto read = [](ByteView bytes, auto* reader) {
    const std::unique_ptr<SDL_RWops, int (*)(SDL_RWops*)> source(
        SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), SDL_RWclose);
    return Surface(reader(source.get()));
  };
  if (begins(file, kJpegMark)) return hasFewScans(file) ? read(file, IMG_LoadJPG_RW) : nullptr;
  const auto png = bare(file, size->pixels());
  return png ? read(*png, IMG_LoadPNG_RW) : nullptr;
}

}  // namespace velora::rt
