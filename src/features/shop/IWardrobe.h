#pragma once

// The player's outfits, for other features. Those of the layers below stand in IDressUp.

#include <cstdint>
#include <vector>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSResAvatar;
}

namespace velora {

struct IWardrobe {
  virtual ~IWardrobe() = default;
  /// A new player has chosen a look: it is all that they own.
  virtual void initCharacterInfo(int /*sex*/, std::uint32_t /*outfit*/) {}
  /// CS_CHARACTER_SEX_; 0 while there is no character.
  virtual int getSex() const { return 0; }
  virtual bool owns(std::uint32_t /*outfit*/) const { return false; }
  /// Whether the player owns an outfit for this theme of parties.
  virtual bool haveThemeDress(int /*theme*/) const { return false; }
  /// Those owned that can be worn anywhere.
  virtual std::vector<const cspkg::CSResAvatar*> getOwnResNoTheme() const { return {}; }
};

inline Slot<IWardrobe> g_wardrobe;

}  // namespace velora
