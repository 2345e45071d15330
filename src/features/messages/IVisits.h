#pragma once

// What boards ask of the visits to friends' clubs.

#include <cstdint>
#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

struct IVisits {
  virtual ~IVisits() = default;
  /// Whose club is shown while the player is away from their own.
  virtual std::uint32_t clubUinKX() const { return 0; }
  virtual void enterBuddyHome(std::uint32_t /*uin*/, const std::string& /*portrait*/) {}
};

inline Slot<IVisits> g_visits;

}  // namespace velora
