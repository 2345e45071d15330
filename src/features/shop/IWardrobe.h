#pragma once

// The player's outfits, for other features. Those of the layers below stand in IDressUp.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace velora {

struct IWardrobe {
  virtual ~IWardrobe() = default;
  /// A new player has chosen a look: it is all that they own.
  virtual void initCharacterInfo(int /*sex*/, std::uint32_t /*outfit*/) {}
  /// Whether the player owns an outfit for this theme of parties.
  virtual bool haveThemeDress(int /*theme*/) const { return false; }
};

inline Slot<IWardrobe> g_wardrobe;

}  // namespace velora
