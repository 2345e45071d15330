/*
 * Opens packs and hands out their pictures, clips and tables by name. open() checks the head, the
 * index and the place of each blob, then counts what the clips unfold to, all before anybody gets
 * the pack. The content of blobs is first looked at when it is asked for, so damage there shows
 * later, as a null result. File does the reading, and pictures share it with the pack. A picture
 * is held firmly for a while and weakly after that, which tidy() and letGo() bring about; clips
 * and inflated tables stay as long as the pack.
 */
#include "runtime/files/Pack.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>
#include <nlohmann/json.hpp>

#include "base/Log.h"
#include "runtime/files/Zlib.h"

namespace velora::rt {

namespace {

constexpr std::string_view kMagic = "VPAK";
constexpr std::uint32_t kVersion = 1;
// Four bytes each for the magic, the version and the length of the index.
constexpr std::size_t kHead = 12;
constexpr std::size_t kLargestTable = std::size_t{64} << 20;  // bytes
constexpr std::size_t kMostGrowth = 1032;                     // of deflated data
constexpr int kDeepest = 64;                                  // clips in clips
constexpr std::size_t kMostParts = 10000;                     // of one clip, with all that is in it
constexpr int kMostFrames = 10000;                            // of a clip

// Needs four readable bytes. Putting them together singly works for any alignment and byte order
// of the machine: 1, 2, 0, 0 gives 1 + 2 * 256 = 513.
std::uint32_t number(const std::uint8_t* at) {
  return std::uint32_t{at[0]} | std::uint32_t{at[1]} << 8 | std::uint32_t{at[2]} << 16 |
         std::uint32_t{at[3]} << 24;
}

// Throws when a field has the wrong type or a label's frame is no number; open() catches that and
// refuses the whole pack.
std::shared_ptr<const ClipData> clipOf(const nlohmann::json& entry) {
  auto clip = std::make_shared<ClipData>();
  clip->frames = std::max(1, entry.value("frames", 1));
  if (clip->frames > kMostFrames) throw std::length_error("a clip of too many frames");
  // Needs a name of its own: items() only refers to the object, and a temporary would be gone
  // before the loop runs.
  const auto labels = entry.value("labels", nlohmann::json::object());
  for (const auto& [frame, label] : labels.items()) {
    clip->labels[std::stoi(frame)] = label.get<std::string>();
  }
  for (const auto& part : entry.value("children", nlohmann::json::array())) {
    ClipData::Child child;
    // A missing field keeps the default that ClipData::Child gives it, and the member's type
    // decides what the JSON is converted to.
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

/// Where a pack's bytes are read from: the memory or the disk.
class Pack::File {
 public:
  // A null pointer acts as an empty file, which open() then refuses for its short head.
  explicit File(std::shared_ptr<const Bytes> bytes) : bytes_(std::move(bytes)) {
    if (bytes_) size_ = bytes_->size();
  }
  // A file that can't be opened keeps size 0 and is refused in the same way. The descriptor stays
  // open as long as this object, so later reads don't need the path.
  explicit File(const std::string& path) : file_(::open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
    struct stat about {};
    if (file_ >= 0 && ::fstat(file_, &about) == 0) size_ = static_cast<std::size_t>(about.st_size);
  }
  ~File() {
    if (file_ >= 0) ::close(file_);
  }
  File(const File&) = delete;
  File& operator=(const File&) = delete;

  std::size_t size() const { return size_; }
  /// What cannot be read is left out.
  Bytes read(std::size_t offset, std::size_t count) const {
    // The inner minimum keeps the subtraction from wrapping. Of 100 bytes, offset 90 and count 20
    // give 10, and offset 120 gives none.
    count = std::min(count, size_ - std::min(offset, size_));
    if (bytes_) return {bytes_->begin() + offset, bytes_->begin() + offset + count};
    Bytes part(count);
    // pread leaves the file position alone, so reads through a shared File don't disturb each
    // other.
    const ssize_t got = ::pread(file_, part.data(), count, static_cast<off_t>(offset));
    part.resize(got > 0 ? got : 0);
    return part;
  }
  /// Bytes or pixels; none when they are damaged.
  template <class T>
  std::optional<std::vector<T>> inflate(const Blob& blob) const {
    // Refuses an impossible size before memory is taken for it: 100 packed bytes may claim up to
    // 104,231 bytes, as 104,232 / 1032 is already 101.
    if (blob.size / kMostGrowth > blob.packed) return {};
    std::vector<T> out(blob.size / sizeof(T));
    // The span must not reach past out, so blob.size has to be a multiple of sizeof(T); for
    // pictures open() demands four bytes a pixel.
    const std::span bytes(reinterpret_cast<std::uint8_t*>(out.data()), blob.size);
    return inflateInto(bytes, read(blob.offset, blob.packed)) ? std::optional(std::move(out)) : std::nullopt;
  }

 private:
  std::shared_ptr<const Bytes> bytes_;
  int file_ = -1;
  std::size_t size_ = 0;
};

Ref<Pack> Pack::open(std::shared_ptr<const Bytes> file) {
  return open(std::make_shared<const File>(std::move(file)));
}

Ref<Pack> Pack::open(const std::string& path) {
  return open(std::make_shared<const File>(path));
}

Ref<Pack> Pack::open(std::shared_ptr<const File> file) {
  const Bytes head = file->read(0, kHead);
  // The length test must come first: it guards the reads from head and keeps size() - kHead from
  // wrapping.
  if (head.size() < kHead || std::memcmp(head.data(), kMagic.data(), kMagic.size()) != 0 ||
      number(head.data() + 4) != kVersion || number(head.data() + 8) > file->size() - kHead) {
    return nullptr;
  }
  const std::size_t blobs = kHead + number(head.data() + 8);
  auto pack = make<Pack>();
  try {
    const auto index = nlohmann::json::parse(file->read(kHead, blobs - kHead));
    for (const auto& item : index.at("entries")) {
      Entry entry{};
      const std::string kind = item.at("kind");
      // An unknown kind is taken for a picture and must then pass a picture's checks.
      entry.kind = kind == "clip"   ? Entry::Kind::Clip
                   : kind == "data" ? Entry::Kind::Data
                                    : Entry::Kind::Picture;
      if (entry.kind == Entry::Kind::Clip) {
        entry.clip = clipOf(item);
      } else {
        // Offsets in the index count from the end of the index; here they become offsets in the
        // file.
        entry.blob = {blobs + item.at("offset").get<std::size_t>(), item.at("packed"), item.at("size")};
        const auto& [offset, packed, size] = entry.blob;
        // Subtracting after the first test avoids a sum that could overflow: in a file of 1000
        // bytes a blob at 900 may have 100.
        if (offset > file->size() || packed > file->size() - offset) return nullptr;
        if (entry.kind == Entry::Kind::Data && size > kLargestTable) return nullptr;
      }
      if (entry.kind == Entry::Kind::Picture) {
        entry.pixelWidth = item.at("width");
        entry.pixelHeight = item.at("height");
        entry.density = item.value("density", 1);
        // In 64 bits, as 100,000 by 100,000 would overflow an int. Both sides are tested as well,
        // since two negative ones have a positive product.
        const auto pixels = std::int64_t{entry.pixelWidth} * entry.pixelHeight;
        if (entry.pixelWidth < 1 || entry.pixelHeight < 1 || pixels > PictureData::kMostPixels ||
            entry.density < 1 || entry.blob.size != static_cast<std::size_t>(pixels) * 4) {
          return nullptr;
        }
      }
      // Of two entries with the same name the first stays.
      pack->entries_.emplace(item.at("name"), std::move(entry));
    }
    // Counting waits until all entries are in, because a clip may show one that comes later in the
    // index.
    Parts counted;
    for (const auto& [name, entry] : pack->entries_) pack->count(entry, counted);
  } catch (const std::exception& error) {
    trace("damaged pack: ", error.what());
    return nullptr;
  }
  pack->file_ = std::move(file);
  return pack;
}

// An entry counts as one, plus all that its children count. A clip with three pictures makes 4,
// and a clip that shows this one twice makes 1 + 2 * 4 = 9. Counts are remembered, so a clip used
// in many places is walked through once.
std::size_t Pack::count(const Entry& entry, Parts& counted, int depth) const {
  if (!entry.clip) return 1;
  if (const auto known = counted.find(&entry); known != counted.end()) return known->second;
  // A clip inside itself is never found in counted, which is filled only after its children, so
  // the descent goes on until it ends here.
  if (depth > kDeepest) throw std::length_error("a clip that holds itself");
  std::size_t parts = 1;
  for (const auto& child : entry.clip->children) {
    const auto inner = entries_.find(child.symbol);
    parts += inner == entries_.end() ? 1 : count(inner->second, counted, depth + 1);
    if (parts > kMostParts) throw std::length_error("a clip of too many parts");
  }
  return counted[&entry] = parts;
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

Ref<PictureData> Pack::picture(std::string_view name) const {
  const Entry* entry = find(name, Entry::Kind::Picture);
  if (!entry) return nullptr;
  entry->asked = true;
  // Whoever still shows the picture keeps the weak reference alive, and then it is shared instead
  // of being inflated a second time.
  Ref<PictureData> picture = entry->shared.get();
  if (!picture) {
    // Captures the file and the blob but not the pack, so the picture can inflate its pixels again
    // after the pack is gone.
    const auto inflate = [file = file_, blob = entry->blob] { return file->inflate<Pixel>(blob); };
    auto pixels = inflate();
    if (!pixels) return nullptr;
    picture = PictureData::take(entry->pixelWidth, entry->pixelHeight, std::move(*pixels), entry->density,
                                [inflate] { return inflate().value_or(std::vector<Pixel>()); });
    entry->shared = picture;
  }
  entry->picture = picture;
  return picture;
}

void Pack::letGo(std::string_view name) const {
  if (const Entry* entry = find(name, Entry::Kind::Picture)) entry->picture = nullptr;
}

void Pack::tidy() {
  for (const Pack* pack : all_) {
    for (const auto& [name, entry] : pack->entries_) {
      // A picture asked for since the last round survives this one and goes in the next, unless it
      // is asked for again.
      if (!std::exchange(entry.asked, false)) entry.picture = nullptr;
    }
  }
}

std::shared_ptr<const ClipData> Pack::clip(std::string_view name) const {
  if (const Entry* entry = find(name, Entry::Kind::Clip)) return entry->clip;
  // Inflates the picture to learn whether it is damaged, which also counts as asking for it.
  if (!picture(name)) return nullptr;
  auto clip = std::make_shared<ClipData>();
  clip->children.push_back({.symbol = std::string(name)});
  return clip;
}

std::shared_ptr<const Pack::Bytes> Pack::data(std::string_view name) const {
  const Entry* entry = find(name, Entry::Kind::Data);
  if (!entry) return nullptr;
  // A damaged table isn't remembered, so the next call tries it again.
  if (!entry->data) {
    if (auto bytes = file_->inflate<std::uint8_t>(entry->blob)) {
      entry->data = std::make_shared<const Bytes>(std::move(*bytes));
    }
  }
  return entry->data;
}

}  // namespace velora::rt
