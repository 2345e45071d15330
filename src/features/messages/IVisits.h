#pragma once

// What the message boards and the visits to friends' clubs ask of each other.
//
// A message leads to a friend's board: it sets the board's open flag and begins a visit. When that has
// arrived, the visit asks for the board, if the flag is set, and clears it.

#include <cstdint>
#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

struct IVisits {
  virtual ~IVisits() = default;
  /// Whose club is shown while the player is away from their own.
  virtual std::uint32_t clubUinKX() const { return 0; }
  virtual void enterBuddyHome(std::uint32_t /*uin*/, const std::string& /*portrait*/) {}
};
inline Slot<IVisits> g_visits;

struct IClubBoard {
  virtual ~IClubBoard() = default;
  virtual bool getOpenFlag() const { return false; }
  virtual void setOpenFlag(bool) {}
  /// Asks for the board of this club, and shows it.
  virtual void reqAllMsg(std::uint32_t /*owner*/) {}
};
inline Slot<IClubBoard> g_clubBoard;

}  // namespace velora
