#pragma once

// A GIF on the stage; one of several pictures plays by itself, again and again. All that show the same one
// show the same picture of it.
//
//   const auto frames = Gif::read(file);
//   if (!frames.empty()) add(make<Gif>(frames));

#include "base/Scope.h"
#include "runtime/display/Picture.h"
#include "runtime/files/Bytes.h"

namespace velora::rt {

class Gif : public Picture {
 public:
  struct Frame {
    Ref<PictureData> picture;  // as the whole looks then
    int milliseconds;
  };

  /// The first pictures of a file: as many as are asked for, sound, and no larger together than
  /// PictureData::kMostInFile. None when it is no GIF.
  static std::vector<Frame> read(ByteView file, std::size_t most = SIZE_MAX);

  /// At least one frame.
  explicit Gif(std::vector<Frame> frames);

 private:
  void created() override;
  void showNow();

  std::vector<Frame> frames_;
  std::int64_t length_ = 0;  // of all frames, in milliseconds
  Scope scope_;
};

}  // namespace velora::rt
