#pragma once

// The potions that let a player help more in friends' gardens.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct HelpPotions {
  virtual ~HelpPotions() = default;
  /// How many more helps they have brought today.
  virtual std::uint32_t moreHelps(Player&) { return 0; }
};

}  // namespace velora::sandbox
