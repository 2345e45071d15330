#pragma once

// Festivals of a few days, and the gift packages of the player's channel, as other features ask for them:
//
//   const int needed = g_activityMgr->isActive(ActivityDef::NATIONAL) ? 75 : 250;

#include <string_view>
#include <vector>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSResPhoneGiftPackage;
}

namespace velora {

/// The keys of the festivals.
struct ActivityDef {
  static constexpr std::string_view QIXI = "Qixi", KXGAME = "KXGame", MIDAUTUMN = "MidAutumn",
                                    NATIONAL = "National", KXVIP = "KXVip", OCTCALIX = "OctCalix",
                                    HALLOWEEN = "Halloween";
};

struct IActivityMgr {
  virtual ~IActivityMgr() = default;
  virtual bool isActive(std::string_view /*key*/) const { return false; }

  /// Asks which packages the player has fetched, then calls: `known` when the server has told.
  virtual void getGiftState(std::function<void(bool known)> done) { done(false); }
  /// Those that can be fetched now, as of the last answer.
  virtual std::vector<const cspkg::CSResPhoneGiftPackage*> getCurActivity() const { return {}; }
};

inline Slot<IActivityMgr> g_activityMgr;

}  // namespace velora
