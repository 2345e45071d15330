#pragma once

// How long the player may play, for other features.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

/// How long a player whom a law protects has been playing today.
struct IAntiAddictSys {
  enum Status { STATUS_HEALTHY, STATUS_TIRED, STATUS_UNHEALTHY };
  virtual ~IAntiAddictSys() = default;
  virtual Status getStatus() const { return STATUS_HEALTHY; }
  virtual std::uint32_t getOnLineTime() const { return 0; }  // ms
  /// What the player gets of what the club earns: all of it, half, or nothing.
  std::uint32_t shareOf(std::uint32_t income) const {
    return getStatus() == STATUS_HEALTHY ? income : getStatus() == STATUS_TIRED ? income / 2 : 0;
  }
};

inline Slot<IAntiAddictSys> g_antiAddictSys;

}  // namespace velora
