#pragma once

// Who works for the player, as far as other features ask beyond IHireManager.

#include "app/InterfaceMgr.h"

namespace velora {

struct IStaff {
  virtual ~IStaff() = default;
  virtual bool hasDJ() const { return false; }
  /// Whether the player has somebody at a post (CS_HIRE_JOB_TYPE_).
  virtual bool hasWorker(int /*post*/) const { return false; }
  /// Whether somebody works in the club that is shown.
  virtual bool isAtWork(std::uint32_t /*uin*/) const { return false; }
};
inline Slot<IStaff> staff;

}  // namespace velora
