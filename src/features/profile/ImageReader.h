#pragma once

// Lets the player choose a picture on the device: a JPEG or PNG file.

#include "runtime/display/PictureData.h"
#include "runtime/native/FileDialog.h"

namespace velora {

class ImageReader {
 public:
  /// The call does not come when nothing is chosen, or no picture; the player is told of the latter.
  static void read(Scope& scope, std::function<void(const Ref<rt::PictureData>&)> callBack);

 private:
  static void open(const std::filesystem::path& file,
                   const std::function<void(const Ref<rt::PictureData>&)>& callBack);
};

}  // namespace velora
