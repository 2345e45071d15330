#pragma once

// An asset pack: pictures, clips and byte tables found by name. Packs hold data only.
//
// Inside a pack file:
//   "VPAK", format version (u32), length of the index (u32), the index as JSON, then the blobs, each
//   deflated.
// All numbers are little-endian. The art packer (tools/artpack) writes them, this class reads them. Pictures
// are inflated when somebody needs their pixels, so that opening a large pack costs no more than its index.

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "base/Ref.h"
#include "runtime/display/PictureData.h"

namespace velora::rt {

/// What a clip shows: named children, each in its place for some of the frames. Frames count from 1.
struct ClipData {
  struct Child {
    std::string name;  // may be empty
    std::string
        symbol;  // a picture or clip of the same pack, or of the shared ones; empty for a text or an area
    double x = 0, y = 0, scaleX = 1, scaleY = 1, rotation = 0, alpha = 1;
    bool visible = true;
    int first = 1, last = 0;       // frames in which it is there; last 0: to the end
    double width = 0, height = 0;  // a text's or an area's size
    bool text = false;             // a text field
    std::string value;             // a text's first content
    double size = 14;              // of its letters
    std::uint32_t colour = 0xFFFFFF;
    std::string align = "left";  // left, center, right
    bool bold = false;
    std::optional<std::uint32_t> outline;  // the colour of the rim around its letters
    bool input = false;                    // can be typed into
    bool area = false;                     // takes taps and shows nothing
  };
  int frames = 1;
  std::map<int, std::string> labels;  // frame to label
  std::vector<Child> children;        // from back to front
};

class Pack : public Counted {
 public:
  using Bytes = std::vector<std::uint8_t>;

  /// Reads a pack file's bytes. None when they are no pack or a damaged one; one whose clips or tables would
  /// unfold without end counts as damaged.
  static Ref<Pack> open(std::shared_ptr<const Bytes> file);
  /// The same for a file on the disk, which is read only where something is needed.
  static Ref<Pack> open(const std::string& path);

  std::vector<std::string> names() const;
  bool has(std::string_view name) const;

  /// The picture of this name, shared; none when there is none, or a damaged one. The pack keeps it for a
  /// while.
  Ref<PictureData> picture(std::string_view name) const;
  /// The pack keeps this picture no longer; it lives as long as somebody else holds it.
  void letGo(std::string_view name) const;
  /// All packs do that with the pictures that nobody has asked for since the last time.
  static void tidy();
  /// The clip of this name, or none. A picture that is not damaged counts as a clip of one frame.
  std::shared_ptr<const ClipData> clip(std::string_view name) const;
  /// The byte table of this name; none when there is none.
  std::shared_ptr<const Bytes> data(std::string_view name) const;

 private:
  friend Ref<Pack> velora::make<Pack>();
  Pack() { all_.insert(this); }
  ~Pack() override { all_.erase(this); }

  struct Blob {
    std::size_t offset = 0, packed = 0, size = 0;  // deflated and inflated
  };
  struct Entry {
    enum class Kind { Picture, Clip, Data } kind;
    Blob blob;
    int pixelWidth = 0, pixelHeight = 0, density = 1;
    std::shared_ptr<const ClipData> clip;
    mutable bool asked = false;  // for the picture, of late
    mutable Ref<PictureData> picture;
    mutable WeakRef<PictureData> shared;  // when it isn't kept
    mutable std::shared_ptr<const Bytes> data;
  };
  /// How many objects an entry becomes on the stage. Throws when that has no sound end.
  using Parts = std::map<const Entry*, std::size_t>;
  std::size_t count(const Entry& entry, Parts& counted, int depth = 0) const;
  const Entry* find(std::string_view name, Entry::Kind kind) const;

  class File;
  static Ref<Pack> open(std::shared_ptr<const File> file);

  static inline std::set<const Pack*> all_;

  std::shared_ptr<const File> file_;
  std::map<std::string, Entry, std::less<>> entries_;
};

}  // namespace velora::rt
