#pragma once

// What others tell the vampires.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSClubRsp;
}

namespace velora {

struct IVampires {
  virtual ~IVampires() = default;
  /// The day's rating has brought this one as a guest. What it will spend stands in GameUser.
  virtual void invite(std::uint32_t /*id*/) {}
  /// After the answers to some stars were lost: the day's rating has grown from this, and the club's state
  /// tells who has come by it. What they spend is in the balance already.
  virtual void findUnheard(int /*ratingBefore*/, const cspkg::CSClubRsp&) {}
  /// The evil one that is about, or 0.
  virtual void setEvil(std::uint32_t /*id*/) {}
};

inline Slot<IVampires> g_vampires;

}  // namespace velora
