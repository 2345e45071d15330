#pragma once

// Furnishing the club, as far as other features begin it, put a piece in and end it.

#include "app/InterfaceMgr.h"
#include "club/Tiles.h"

namespace velora {

struct IBuilding {
  virtual ~IBuilding() = default;
  /// All people leave the club, and the player furnishes it. Nothing changes when that is so already.
  virtual void enter() {}
  /// Buys a piece and selects it, on this tile. False when the player can't have it.
  virtual bool buy(std::uint32_t /*decoration*/, RoomTile) { return false; }
  /// Ends it without saving.
  virtual void discard() {}
};

inline Slot<IBuilding> g_building;

}  // namespace velora
