#pragma once

// The guest with whom materials are exchanged.

#include "app/InterfaceMgr.h"

namespace velora {

class Actor;

struct ITrader {
  virtual ~ITrader() = default;
  /// He has had a drink, and shows the sign that opens the exchange.
  virtual void showSign(Actor& /*trader*/) {}
};
inline Slot<ITrader> g_trader;

}  // namespace velora
