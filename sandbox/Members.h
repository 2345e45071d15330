#pragma once

// Who is a member, and what that allows: the one place that every feature asks.
//
//   const auto& rights = world().the<Members>().rightsOf(player);
//   const bool isOpen = size.RequiredLevel <= player.level + rights.expansionLv;

#include <cstdint>

#include "features/membership/rights.schema.h"
#include "sandbox/Player.h"
#include "tables/tables.schema.h"

namespace velora::sandbox {

struct Members {
  virtual ~Members() = default;
  /// 0 for who is none now.
  virtual std::uint32_t levelOf(Player&) { return 0; }
  /// The row of the player's level; one full of zeros for who is none.
  virtual const cspkg::CSResVIPRights& rightsOf(Player&) {
    static const cspkg::CSResVIPRights none;
    return none;
  }
  /// A membership to try, for who has none. False, and nothing happens, for members.
  virtual bool tryOut(Player&, std::uint32_t /*days*/, cspkg::CSVIPRights&) { return false; }
};

}  // namespace velora::sandbox
