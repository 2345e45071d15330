#pragma once

// What has lately been won at the bartender's, by everybody. Whoever hears the server's news keeps it.

#include <cstdint>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"

namespace velora {

struct DrawWin {
  std::string name;  // of the winner, as the player wrote it
  int rewardsType = 0;
  std::uint32_t rewardsID = 0;
};

struct IDrawWins {
  virtual ~IDrawWins() = default;
  /// Newest first.
  virtual std::vector<DrawWin> getMixerLuckyStore() const { return {}; }
  /// The player has won something that is worth telling.
  virtual void addMixerLuckyMsg(int /*rewardsType*/, std::uint32_t /*rewardsID*/) {}
};

inline Slot<IDrawWins> drawWins;

}  // namespace velora
