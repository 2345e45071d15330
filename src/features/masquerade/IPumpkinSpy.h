#pragma once

// The game of masquerades, in which all guests are pumpkins and one of them is a spy.

#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

struct IPumpkinSpy {
  virtual ~IPumpkinSpy() = default;
  virtual bool isThemeGaming() const { return false; }
  /// What its button tells the host: that a game runs, or when the next one can begin.
  virtual std::string state() const { return ""; }
  /// While a game runs, a tap on somebody says that this is the spy.
  virtual void themeGameClick(std::uint32_t /*uin*/) {}
};

inline Slot<IPumpkinSpy> g_pumpkinSpy;

}  // namespace velora
