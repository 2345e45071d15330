#pragma once

// The game of masquerades, in which everybody is a pumpkin and one of them a spy.

#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

struct IPumpkinSpy {
  virtual ~IPumpkinSpy() = default;
  /// What its button tells the host: that a game runs, or when the next one can begin.
  virtual std::string state() const { return ""; }
};

inline Slot<IPumpkinSpy> pumpkinSpy;

}  // namespace velora
