#pragma once

// The drinks that are being mixed, for features that finish them: world().the<Mixing>().

#include "features/wine/mixing.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Mixing {
  virtual ~Mixing() = default;
  /// Moves the whole queue into the cabinet. False when nothing is being mixed.
  virtual bool finishNow(Player&) { return false; }
  /// How far the cellar has come in what a task asks for (FINISH_EVENT_): the room for a drink, its level,
  /// whether it is unlocked, or the places of the queue.
  virtual std::uint32_t progress(Player&, std::uint32_t /*event*/, std::uint32_t /*drink*/) { return 0; }
  virtual void tellCellar(Player&, cspkg::CSMixingGlass&, cspkg::CSWineCabinet&) {}
};

}  // namespace velora::sandbox
