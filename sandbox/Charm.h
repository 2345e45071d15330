#pragma once

// What players are at parties: their charm, of outfits and of what they did there, its level, and their fame.

#include "features/party/player.schema.h"
#include "sandbox/Player.h"

namespace velora::sandbox {

struct Charm {
  virtual ~Charm() = default;
  /// As the party server tells it.
  virtual rtppkg::CSPartyData standing(Player&) { return {}; }
  virtual void earn(Player&, std::uint32_t /*charm*/) {}
  /// The heat of the best party given.
  virtual void gainFame(Player&, std::uint32_t /*heat*/) {}
};

}  // namespace velora::sandbox
