#pragma once

// The displays over the club, for other features.

#include <cstdint>
#include <string>

#include "app/InterfaceMgr.h"

namespace velora {

/// What a visit to a friend's club brought.
struct VisitPrizeInfo {
  std::uint32_t uinKX = 0;  // the friend
  std::string friendName, portrait;
  std::uint32_t energy = 0, money = 0;
  std::string goodsName;  // empty for no item
  std::uint32_t goodsIconID = 0;
};

/// What lies over the club: one display for the own one, one for a friend's.
struct IHuds {
  virtual ~IHuds() = default;
  virtual void showMain() {}
  /// Over a party room: of the own club's display only stamina, gold and money.
  virtual void showParty() {}
  /// Empty until the friend's club is there.
  virtual void showFriend() {}
  virtual void friendCame(const std::string& /*portrait*/, int /*level*/, int /*comfort*/) {}
  virtual void showVisitPrize(const VisitPrizeInfo&) {}
  /// Opens the own club's menu with the buttons of the features, or closes it and the music panel.
  virtual void showMenu(bool /*open*/) {}
};

inline Slot<IHuds> g_huds;

}  // namespace velora
