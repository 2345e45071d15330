#include "runtime/files/Pack.h"

#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>

#include "base/Log.h"
#include "runtime/files/Zlib.h"

namespace velora::rt {

namespace {

constexpr std::string_view kMagic = "VPAK";
constexpr std::uint32_t kVersion = 1;
constexpr std::size_t kHead = 12;
constexpr std::size_t kLargestTable = std::size_t{64} << 20;  // bytes
constexpr int kDeepest = 64;                                  // clips in clips
constexpr std::size_t kMostParts = 10000;                     // of one clip, with all that is in it
constexpr int kMostFrames = 10000;                            // of a clip
constexpr std::size_t kLarge = 4 << 20;                       // bytes of a picture

std::uint32_t number(const std::uint8_t* at) {
  return std::uint32_t{at[0]} | std::uint32_t{at[1]} << 8 | std::uint32_t{at[2]} << 16 |
         std::uint32_t{at[3]} << 24;
}

std::shared_ptr<const ClipData> clipOf(const nlohmann::json& entry) {
  auto clip = std::make_shared<ClipData>();
  clip->frames = std::max(1, entry.value("frames", 1));
  if (clip->frames > kMostFrames) throw std::length_error("a clip of too many frames");
  const auto labels = entry.value("labels", nlohmann::json::object());
  for (const auto& [frame, label] : labels.items()) {
    clip->labels[std::stoi(frame)] = label.get<std::string>();
  }
  for (const auto& part : entry.value("children", nlohmann::json::array())) {
    ClipData::Child child;
    const auto take = [&](const char* name, auto& member) { member = part.value(name, member); };
    take("name", child.name);
    take("symbol", child.symbol);
    take("x", child.x);
    take("y", child.y);
    take("scaleX", child.scaleX);
    take("scaleY", child.scaleY);
    take("rotation", child.rotation);
    take("alpha", child.alpha);
    take("visible", child.visible);
    take("first", child.first);
    take("last", child.last);
    take("width", child.width);
    take("height", child.height);
    take("text", child.text);
    take("value", child.value);
    take("size", child.size);
    take("colour", child.colour);
    take("align", child.align);
    take("bold", child.bold);
    if (part.contains("outline")) child.outline = part["outline"].get<std::uint32_t>();
    take("input", child.input);
    take("area", child.area);
    clip->children.push_back(std::move(child));
  }
  return clip;
}

}  // namespace

Ref<Pack> Pack::open(std::shared_ptr<const Bytes> file) {
  if (!file || file->size() < kHead || std::memcmp(file->data(), kMagic.data(), kMagic.size()) != 0 ||
      number(file->data() + 4) != kVersion || number(file->data() + 8) > file->size() - kHead) {
    return nullptr;
  }
  const std::size_t blobs = kHead + number(file->data() + 8);
  auto pack = make<Pack>();
  try {
    const auto index =
        nlohmann::json::parse(file->begin() + kHead, file->begin() + static_cast<std::ptrdiff_t>(blobs));
    for (const auto& item : index.at("entries")) {
      Entry entry{};
      const std::string kind = item.at("kind");
      entry.kind = kind == "clip"   ? Entry::Kind::Clip
                   : kind == "data" ? Entry::Kind::Data
                                    : Entry::Kind::Picture;
      if (entry.kind == Entry::Kind::Clip) {
        entry.clip = clipOf(item);
      } else {
        entry.offset = blobs + item.at("offset").get<std::size_t>();
        entry.packed = item.at("packed");
        entry.size = item.at("size");
        if (entry.offset > file->size() || entry.packed > file->size() - entry.offset) return nullptr;
        if (entry.kind == Entry::Kind::Data && entry.size > kLargestTable) return nullptr;
      }
      if (entry.kind == Entry::Kind::Picture) {
        entry.pixelWidth = item.at("width");
        entry.pixelHeight = item.at("height");
        entry.density = item.value("density", 1);
        const auto pixels = std::int64_t{entry.pixelWidth} * entry.pixelHeight;
        if (entry.pixelWidth < 1 || entry.pixelHeight < 1 || pixels > PictureData::kMostPixels ||
            entry.density < 1 || entry.size != static_cast<std::size_t>(pixels) * 4) {
          return nullptr;
        }
      }
      pack->entries_.emplace(item.at("name"), std::move(entry));
    }
    Parts counted;
    for (const auto& [name, entry] : pack->entries_) pack->count(entry, counted);
  } catch (const std::exception& error) {
    trace("damaged pack: ", error.what());
    return nullptr;
  }
  pack->file_ = std::move(file);
  return pack;
}

std::size_t Pack::count(const Entry& entry, Parts& counted, int depth) const {
  if (!entry.clip) return 1;
  if (const auto known = counted.find(&entry); known != counted.end()) return known->second;
  if (depth > kDeepest) throw std::length_error("a clip that holds itself");
  std::size_t parts = 1;
  for (const auto& child : entry.clip->children) {
    const auto inner = entries_.find(child.symbol);
    parts += inner == entries_.end() ? 1 : count(inner->second, counted, depth + 1);
    if (parts > kMostParts) throw std::length_error("a clip of too many parts");
  }
  return counted[&entry] = parts;
}

Ref<Pack> Pack::open(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) return nullptr;
  return open(
      std::make_shared<Bytes>(std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()));
}

std::vector<std::string> Pack::names() const {
  std::vector<std::string> all;
  for (const auto& [name, entry] : entries_) all.push_back(name);
  return all;
}

bool Pack::has(std::string_view name) const {
  return entries_.find(name) != entries_.end();
}

const Pack::Entry* Pack::find(std::string_view name, Entry::Kind kind) const {
  const auto found = entries_.find(name);
  return found != entries_.end() && found->second.kind == kind ? &found->second : nullptr;
}

std::shared_ptr<const Pack::Bytes> Pack::inflate(const Entry& entry) const {
  auto bytes = inflated({file_->data() + entry.offset, entry.packed}, entry.size);
  return bytes && bytes->size() == entry.size ? std::make_shared<const Bytes>(std::move(*bytes)) : nullptr;
}

Ref<PictureData> Pack::picture(std::string_view name) const {
  const Entry* entry = find(name, Entry::Kind::Picture);
  if (!entry) return nullptr;
  entry->asked = true;
  Ref<PictureData> picture = entry->shared.get();
  if (!picture) {
    const auto bytes = inflate(*entry);
    if (!bytes) return nullptr;
    std::vector<Pixel> pixels(bytes->size() / 4);
    std::memcpy(pixels.data(), bytes->data(), bytes->size());
    picture = PictureData::take(entry->pixelWidth, entry->pixelHeight, std::move(pixels), entry->density);
    entry->shared = picture;
  }
  if (entry->size <= kLarge) entry->picture = picture;
  return picture;
}

void Pack::letGo(std::string_view name) const {
  if (const Entry* entry = find(name, Entry::Kind::Picture)) entry->picture = nullptr;
}

void Pack::tidy() {
  for (const Pack* pack : all_) {
    for (const auto& [name, entry] : pack->entries_) {
      if (!std::exchange(entry.asked, false)) entry.picture = nullptr;
    }
  }
}

std::shared_ptr<const ClipData> Pack::clip(std::string_view name) const {
  if (const Entry* entry = find(name, Entry::Kind::Clip)) return entry->clip;
  if (!find(name, Entry::Kind::Picture)) return nullptr;
  auto clip = std::make_shared<ClipData>();
  clip->children.push_back({.symbol = std::string(name)});
  return clip;
}

std::shared_ptr<const Pack::Bytes> Pack::data(std::string_view name) const {
  const Entry* entry = find(name, Entry::Kind::Data);
  if (!entry) return nullptr;
  if (!entry->data) entry->data = inflate(*entry);
  return entry->data;
}

}  // namespace velora::rt
