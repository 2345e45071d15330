#pragma once

// Who may come to a party with a theme.

#include "sandbox/Player.h"

namespace velora::sandbox {

struct Costumes {
  virtual ~Costumes() = default;
  /// Whether the player has an outfit that suits a theme. All have one for a party without.
  virtual bool has(Player&, std::uint32_t /*theme*/) { return true; }
};

}  // namespace velora::sandbox
