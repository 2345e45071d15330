#pragma once

// What other features' answers ask about the pieces that earn money: world().the<IBusiness>().

#include "features/guests/business.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct IBusiness {
  virtual ~IBusiness() = default;
  /// All that stand in the player's club, for replies that tell of them. After a change to the furniture, new
  /// ones get their uid and begin to run.
  virtual cspkg::CSCommericalFurnitureList placed(Player&) { return {}; }
};

}  // namespace velora::sandbox
