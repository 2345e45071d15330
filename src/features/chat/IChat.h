#pragma once

// Meeting people by shaking, and talking with them: what a party room's buttons ask for.

#include "app/InterfaceMgr.h"

namespace velora {

struct IChat {
  virtual ~IChat() = default;
  /// Looks for people, unless the player has just done so.
  virtual void meetPeople() {}
  /// Shows the oldest thing that others have sent, or the talks that were kept.
  virtual void openMessages() {}
};

inline Slot<IChat> g_shakeMgr;

}  // namespace velora
