#pragma once

// The drinks that are being mixed, for features that finish them: world().the<Mixing>().

#include "features/wine/mixing.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Mixing {
  virtual ~Mixing() = default;
  /// Moves the whole queue into the cabinet. False when nothing is being mixed.
  virtual bool finishNow(Player&) { return false; }
  virtual void tellCellar(Player&, cspkg::CSMixingGlass&, cspkg::CSWineCabinet&) {}
};

}  // namespace velora::sandbox
