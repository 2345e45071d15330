#pragma once

// What others tell the garden, in which close friends help each other.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IGardenHelp {
  virtual ~IGardenHelp() = default;
  /// Whether there is a pot to plant anything in.
  virtual bool hasGarden() const { return false; }
  /// The player has a close friend for the first time: that unlocks the garden.
  virtual void initFirstGarden() {}
  /// Somebody has used a potion, and may help friends so many more times.
  virtual void addHelps(std::uint32_t /*count*/) {}
};

inline Slot<IGardenHelp> g_gardenHelp;

}  // namespace velora
