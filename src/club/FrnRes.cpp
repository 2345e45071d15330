/*
 * Turns a pack's byte table into the pictures, animations, directions and masks of a piece, and
 * makes placed pictures from them. Reader walks the table once from front to back, so the order of
 * the reads is the format. A read past the end gives 0 or an empty name and marks the reader
 * broken for good; read() then throws away what it has built. picture() and mask() later look
 * images up by fileID and leave out what isn't there.
 */
#include "club/FrnRes.h"

#include <iconv.h>

#include <cstring>

#include "base/Log.h"

namespace velora {

namespace {

constexpr std::size_t kNameLength = 64, kElementLength = 20;

/// Reads little-endian numbers, and nothing beyond the end.
class Reader {
 public:
  explicit Reader(const rt::Pack::Bytes& bytes) : bytes_(bytes) {}

  bool broken() const { return broken_; }
  int number() {
    if (!has(4)) return 0;
    const std::uint8_t* b = bytes_.data() + at_;
    at_ += 4;
    return static_cast<std::int32_t>(b[0] | b[1] << 8 | b[2] << 16 | static_cast<std::uint32_t>(b[3]) << 24);
  }
  /// How many entries follow, each at least so long.
  int count(std::size_t entryLength) {
    const int count = number();
    // The sign is tested first, because a negative count would turn into a huge length. The length
    // check keeps a count from asking for more entries than the rest of the table can hold.
    if (count < 0 || !has(count * entryLength)) return broken_ = true, 0;
    return count;
  }
  std::string name() {
    if (!has(kNameLength)) return "";
    const char* text = reinterpret_cast<const char*>(bytes_.data() + at_);
    at_ += kNameLength;
    return {text, ::strnlen(text, kNameLength)};
  }

 private:
  bool has(std::size_t length) {
    // at_ never passes the end, so the difference can't wrap below zero.
    if (length > bytes_.size() - at_) broken_ = true;
    return !broken_;
  }
  const rt::Pack::Bytes& bytes_;
  std::size_t at_ = 0;
  bool broken_ = false;
};

// Text that can't be converted comes back as it was.
std::string fromGb2312(std::string text) {
  static const iconv_t converter = ::iconv_open("UTF-8", "GB2312");
  if (converter == reinterpret_cast<iconv_t>(-1)) return text;
  // Two bytes of GB2312 become at most three of UTF-8, and ASCII stays one, so this is room
  // enough.
  std::string result(text.size() * 3, '\0');
  char *from = text.data(), *to = result.data();
  std::size_t left = text.size(), room = result.size();
  const bool done = ::iconv(converter, &from, &left, &to, &room) != static_cast<std::size_t>(-1);
  ::iconv(converter, nullptr, nullptr, nullptr, nullptr);
  return done ? result.substr(0, result.size() - room) : text;
}

std::vector<FrnResElement> readElements(Reader& reader) {
  std::vector<FrnResElement> elements(reader.count(kElementLength));
  for (FrnResElement& element : elements) {
    element.fileID = reader.number();
    element.animationID = reader.number();
    element.isFlip = reader.number() != 0;
    element.xpos = reader.number();
    element.ypos = reader.number();
  }
  return elements;
}

Ref<rt::PictureData> withThinEdges(const Ref<rt::PictureData>& picture) {
  const auto thin = [picture] {
    auto pixels = picture->pixels();
    for (rt::Pixel& pixel : pixels) {
      pixel = (pixel & 0xFFFFFF) | static_cast<rt::Pixel>(FrnRes::thinAlpha(pixel >> 24)) << 24;
    }
    return pixels;
  };
  return rt::PictureData::take(picture->pixelWidth(), picture->pixelHeight(), {}, picture->density(), thin);
}

}  // namespace

std::shared_ptr<const FrnRes> FrnRes::read(const rt::Pack::Bytes& table, const PictureByName& picture) {
  Reader reader(table);
  auto res = std::make_shared<FrnRes>();
  reader.number();  // two that mean nothing here
  reader.number();
  // An image takes at least 80 bytes. The number of animations isn't checked against the length
  // here; their loop stops as soon as the reader breaks.
  const int images = reader.count(4 + kNameLength + 12), animations = reader.number();
  for (int i = 0; i < images && !reader.broken(); ++i) {
    FrnResImg& image = res->images[reader.number()];
    const std::string file = fromGb2312(reader.name());
    image.offsetX = reader.number();
    image.offsetY = reader.number();
    image.offsetXRight = reader.number();
    // Drops the last four characters, so "lamp.png" is looked up as "lamp".
    const auto found = picture(file.substr(0, file.size() - std::min<std::size_t>(file.size(), 4)));
    if (!found) {
      trace("furniture without its picture ", file);
      return nullptr;
    }
    image.bd = withThinEdges(found);
  }
  for (int i = 0; i < animations && !reader.broken(); ++i) {
    auto& frames = res->animations[reader.number()];
    reader.name();
    // A frame has at least its state and its number of elements, 4 bytes each.
    frames.assign(reader.count(8), {});
    for (FrnResFrame& frame : frames) {
      frame.frameState = reader.number();
      frame.vecElement = readElements(reader);
    }
  }
  std::array<bool, 8> there;
  // All eight flags come before the first list: four for the directions, then four for the masks.
  for (bool& flag : there) flag = reader.number() == 1;
  for (int i = 0; i < 8 && !reader.broken(); ++i) {
    if (there[i]) (i < 4 ? res->directions[i] : res->masks[i - 4]) = readElements(reader);
  }
  if (animations < 0 || reader.broken()) return nullptr;
  return res;
}

std::shared_ptr<const FrnRes> FrnRes::read(const rt::Pack& pack, const std::string& symbol) {
  const auto table = pack.data(symbol);
  auto res = table ? read(*table, [&](const std::string& name) { return pack.picture(name); }) : nullptr;
  if (!res) trace("broken furniture pack ", symbol);
  return res;
}

Ref<rt::Picture> FrnRes::picture(const FrnResElement& element) const {
  const auto image = images.find(element.fileID);
  if (element.fileID <= 0 || image == images.end()) return nullptr;
  const FrnResImg& img = image->second;
  auto picture = make<rt::Picture>(img.bd);
  if (element.isFlip) {
    // Scaled by -1 it is drawn to the left of its x, so x is the right edge: xpos 10, offsetXRight
    // 5 and width 40 give 55, and the picture covers 15 to 55.
    picture->setX(element.xpos + img.offsetXRight + img.bd->width());
    picture->setScaleX(-1);
  } else {
    picture->setX(element.xpos + img.offsetX);
  }
  picture->setY(element.ypos + img.offsetY);
  return picture;
}

Ref<rt::Picture> FrnRes::mask(int direction) const {
  if (direction < 0 || direction > 3) return nullptr;
  // Only one picture can be the mask: the last element with an image wins.
  Ref<rt::Picture> last;
  for (const FrnResElement& element : masks[direction]) {
    const auto image = images.find(element.fileID);
    if (element.fileID <= 0 || image == images.end()) continue;
    const FrnResImg& img = image->second;
    last = make<rt::Picture>(img.bd);
    last->setX(element.isFlip ? -element.xpos - img.offsetXRight - img.bd->width()
                              : img.offsetX - element.xpos);
    last->setScaleX(element.isFlip ? -1 : 1);
    last->setY(img.offsetY - element.ypos);
  }
  return last;
}

}  // namespace velora
