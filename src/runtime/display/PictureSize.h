#pragma once

// The size that a picture file claims, read from its head alone. A file of some kilobytes can unfold to
// gigabytes: whoever decodes files from outside looks here first.

#include <cstdint>
#include <optional>

#include "runtime/files/Bytes.h"

namespace velora::rt {

struct PictureSize {
  std::uint32_t width, height;
  std::uint64_t pixels() const { return std::uint64_t{width} * height; }
};

/// Of a PNG, JPEG or GIF file; none for a damaged one, or one of another kind.
std::optional<PictureSize> pictureSize(ByteView file);

}  // namespace velora::rt
