#pragma once

// The server's notices and news, for other features.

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

struct ISysMessageMgr {
  virtual ~ISysMessageMgr() = default;
  /// Notices that nobody has opened yet.
  virtual int getUnClickedNum() const { return 0; }

  // What has lately been won at the bartender's, by everybody: newest first.
  virtual std::vector<DrawWin> getMixerLuckyStore() const { return {}; }
  /// The player has won something that is worth telling.
  virtual void addMixerLuckyMsg(int /*rewardsType*/, std::uint32_t /*rewardsID*/) {}
};

inline Slot<ISysMessageMgr> g_sysMessageMgr;

}  // namespace velora
