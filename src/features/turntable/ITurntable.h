#pragma once

// The vampire turntable of a party room, as the panel beside it shows it.

#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

struct ITurntable {
  virtual ~ITurntable() = default;
  /// Whether the room has one.
  virtual bool isInRoom() const { return false; }
  /// How long bets are taken still, or that it turns; "" before that is known.
  virtual std::string countdown() const { return ""; }
};

inline Slot<ITurntable> g_turntable;

}  // namespace velora
