#pragma once

// Reads picture files from outside, and trusts none of them. A file of some kilobytes can unfold to
// gigabytes, so its head tells the size before anything is decoded, and only the reader of the kind that was
// measured sees it. GIFs have a reader of their own, Gif.h.

#include <SDL_surface.h>

#include <cstdint>
#include <memory>
#include <optional>

#include "runtime/files/Bytes.h"

namespace velora::rt {

struct PictureSize {
  std::uint32_t width, height;
  std::uint64_t pixels() const { return std::uint64_t{width} * height; }
};

/// What the head of a PNG or JPEG file says; none for a damaged one, or one of another kind.
std::optional<PictureSize> pictureSize(ByteView file);

struct SurfaceDeleter {
  void operator()(SDL_Surface* surface) const { SDL_FreeSurface(surface); }
};
using Surface = std::unique_ptr<SDL_Surface, SurfaceDeleter>;

/// Decodes a PNG or JPEG. None when it is damaged, has more pixels than `most`, or is of another kind.
Surface readPictureFile(ByteView file, std::uint64_t most);

}  // namespace velora::rt
