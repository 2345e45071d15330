#pragma once

// Reads a photograph of the player's own, as cameras make them: upright even when the camera was held
// sideways, and made smaller while it is read, so that it takes little memory however large it is.

#include "runtime/display/PictureData.h"

namespace velora::rt {

class Photograph {
 public:
  /// At most so many pixels wide and high. None for a damaged file, and one that is no JPEG or PNG.
  static Ref<PictureData> read(const std::vector<std::uint8_t>& file, int longest);

  /// How it was held: 1 to 8 as cameras count (EXIF); 1, upright, when the file does not say.
  static int orientation(const std::vector<std::uint8_t>& jpeg);
};

}  // namespace velora::rt
