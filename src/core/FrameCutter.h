#pragma once

// Cuts a stream of bytes into the frames of the stream servers.
//
// A frame begins with a byte that is not looked at and its whole length, these five bytes included, as a
// big-endian number. However the stream was split on its way, each frame comes out whole and in order.

#include <functional>

#include "runtime/files/Bytes.h"

namespace velora {

class FrameCutter {
 public:
  static constexpr std::uint32_t kShortest = 12, kLongest = 4 << 20;

  /// Takes what has arrived and hands on every frame that is complete. False for a length that no server
  /// sends; the stream cannot be followed any further then.
  bool take(rt::ByteView bytes, const std::function<void(rt::ByteView frame)>& frame);

 private:
  rt::Bytes kept_;  // the beginning of a frame
};

}  // namespace velora
