#pragma once

// Which special guests the club has won.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IWonGuests {
  virtual ~IWonGuests() = default;
  virtual bool isInUnlockNPCList(std::uint32_t /*id*/) const { return false; }
  /// Whether all guests of a scene have been won.
  virtual bool isSceneAllUnlock(std::uint32_t /*sceneID*/) const { return false; }
};
inline Slot<IWonGuests> g_wonGuests;

}  // namespace velora
