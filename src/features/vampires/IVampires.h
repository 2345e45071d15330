#pragma once

// What others tell the vampires.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IVampires {
  virtual ~IVampires() = default;
  /// The day's rating has brought this one as a guest. What it will spend stands in GameUser.
  virtual void invite(std::uint32_t /*id*/) {}
  /// After the answer to a star was lost, and all has been read anew: the day's rating has grown from this.
  /// What those spend who have come by it is in the balance already.
  virtual void findUnheard(int /*ratingBefore*/) {}
  /// The evil one that is about, or 0.
  virtual void setEvil(std::uint32_t /*id*/) {}
};

inline Slot<IVampires> g_vampires;

}  // namespace velora
