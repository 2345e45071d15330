#pragma once

// The board of a club, on which friends write.
//
// A message leads to a friend's board: it sets the open flag and begins a visit (features/friends/IVisits.h).
// When that has arrived, the visit asks for the board. The flag ends with the visit that it was set for.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IClubBoard {
  virtual ~IClubBoard() = default;
  virtual bool getOpenFlag() const { return false; }
  virtual void setOpenFlag(bool) {}
  /// Asks for the board of this club, and shows it.
  virtual void reqAllMsg(std::uint32_t /*owner*/) {}
};

inline Slot<IClubBoard> g_clubBoard;

}  // namespace velora
