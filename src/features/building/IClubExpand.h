#pragma once

// How the club grows, for other features.

#include "app/InterfaceMgr.h"

namespace velora {

struct IClubExpand {
  virtual ~IClubExpand() = default;
  /// Shows the buttons at the room's corners where it can still grow, and takes them away.
  virtual void setExpandBtn() {}
  virtual void hideExpandBtn() {}
  /// Down to where they reach on the stage; 0 where none can be seen.
  virtual double lowerEdge() const { return 0; }
  /// Not while the room is being enlarged or the club is moving.
  virtual bool canVisitFriend() const { return true; }
};

inline Slot<IClubExpand> g_clubExpand;

}  // namespace velora
