/*
 * Reads from the head of a PNG, JPEG or GIF how large its picture claims to be, without decoding
 * any of it. The first bytes choose one of three functions, which walks to the size with a Reader
 * of its own. As a Reader yields zeros behind the end, a file cut short gives a size of 0 or none,
 * and pictureSize() turns both into none.
 */
#include "runtime/display/PictureSize.h"

#include <algorithm>
#include <string_view>

namespace velora::rt {

namespace {

/// Steps through a file. Behind its end there are zeros.
class Reader {
 public:
  explicit Reader(ByteView file, std::size_t at) : file_(file), at_(at) {}

  bool ended() const { return at_ >= file_.size(); }
  // A step is never longer than the file, so a huge length only leads behind the end.
  void skip(std::size_t bytes) { at_ += std::min(bytes, file_.size()); }
  std::uint32_t byte() { return ended() ? 0 : file_[at_++]; }
  std::uint32_t big(int bytes) {
    std::uint32_t number = 0;
    while (bytes-- > 0) number = number << 8 | byte();
    return number;
  }
  std::uint32_t little16() {
    // Read on its own line, since the order of two calls within one expression isn't fixed.
    const std::uint32_t low = byte();
    return byte() << 8 | low;
  }

 private:
  ByteView file_;
  std::size_t at_;
};

std::optional<PictureSize> sizeOfPng(ByteView file) {
  // Behind the mark's 8 bytes, a length and a kind of 4 bytes each.
  Reader reader(file, 16);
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
      reader.skip(1);
      // The height stands before the width in the file.
      const std::uint32_t height = reader.big(2);
      return PictureSize{reader.big(2), height};
    }
    reader.skip(length - 2);
  }
  return {};
}

/// The whole and its first frame each say a size; both are made when it is decoded.
std::optional<PictureSize> sizeOfGif(ByteView file) {
  const auto skipColours = [](Reader& reader, std::uint32_t flags) {
    // Three bytes per colour: with 7 in the low bits it is 3 << 8, or 768 bytes for 256 colours.
    if (flags & 0x80) reader.skip(std::size_t{3} << ((flags & 7) + 1));
  };
  Reader reader(file, 6);
  const std::uint32_t width = reader.little16(), height = reader.little16(), flags = reader.byte();
  reader.skip(2);
  skipColours(reader, flags);
  while (!reader.ended()) {
    const std::uint32_t block = reader.byte();
    if (block == 0x2C) {
      reader.skip(4);
      const std::uint32_t frameWidth = reader.little16();
      // A whole of 10 by 10 with a frame of 300 by 5 counts as 300 by 10.
      return PictureSize{std::max(width, frameWidth), std::max(height, reader.little16())};
    }
    if (block != 0x21) return {};
    // Behind the label come parts, each led by its length, until one of length 0. The end of the
    // file reads as such a 0 too.
    reader.skip(1);
    while (const std::uint32_t part = reader.byte()) reader.skip(part);
  }
  return {};
}

}  // namespace

std::optional<PictureSize> pictureSize(ByteView file) {
  const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
  std::optional<PictureSize> size;
  if (text.starts_with("\x89PNG\r\n\x1a\n")) size = sizeOfPng(file);
  if (text.starts_with("\xFF\xD8")) size = sizeOfJpeg(file);
  if (text.starts_with("GIF87a") || text.starts_with("GIF89a")) size = sizeOfGif(file);
  return size && size->pixels() > 0 ? size : std::nullopt;
}

}  // namespace velora::rt
