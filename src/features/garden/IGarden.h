#pragma once

// What friends ask of the garden, in which close friends help each other. There is none yet.

#include "app/InterfaceMgr.h"

namespace velora {

struct IGarden {
  virtual ~IGarden() = default;
  /// The player has a close friend for the first time: that unlocks the garden.
  virtual void initFirstGarden() {}
};
inline Slot<IGarden> garden;

}  // namespace velora
