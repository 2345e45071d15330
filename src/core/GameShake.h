#pragma once

// Shakes one display object for a while, then puts it back.

#include "runtime/Runtime.h"

namespace velora {

class GameShake {
 public:
  /// Moves the object about its place every 50 ms, up to half the intensity each way. A shake in progress
  /// ends first and its object goes back. A time shorter than one step shakes nothing.
  static void go(Ref<rt::DisplayObject> image, double intensity = 10, double seconds = 1);
  static bool running();
};

}  // namespace velora
