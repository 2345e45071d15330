#pragma once

// Visits to friends' clubs, for whoever begins one or shows something of it. g_buddy tells whether the player
// is at home.
//
//   if (!g_visits->enterBuddyHome(uin, friendly->urlPortrait)) ...   // not now

#include <cstdint>
#include <string>

#include "app/InterfaceMgr.h"
#include "club/ClubContent.h"

namespace velora {

/// What is known of the club that was visited last.
struct FriendClub {
  std::uint32_t uin = 0;
  std::string urlPortrait;
  std::string clubName;  // text of another player
  int clubLevel = 0, clubExp = 0;
  int clubExpMax = 0;  // what the next level takes; 0 at the highest
  int actorLevel = 0, clubPopularity = 0, clubComfort = 0, vipLv = 0;
  int holyLeftTime = 0;  // seconds of holy water that were left when the player came
};

struct IVisits {
  virtual ~IVisits() = default;
  /// Whose club is shown.
  virtual std::uint32_t clubUinKX() const { return 0; }
  /// Sets out for a friend's club, or home. False, and nothing happens, when the player is there already or
  /// can't leave now. What becomes of the journey is shown.
  virtual bool enterBuddyHome(std::uint32_t /*uin*/, const std::string& /*portrait*/) { return false; }
  /// Leaves a friend's club.
  virtual void returnHome() {}
  /// The bar with the friends, over the club.
  virtual void closeFriendBar() {}
  virtual FriendClub friendClub() const { return {}; }

  // For other places than clubs, such as parties.

  /// Whether the player can leave for one now.
  virtual bool canEnterPartyFromBuddy() const { return true; }
  /// Another place is shown from now on. The player counts as being at home, and whoever shows the place puts
  /// the own club back in the end.
  virtual void setAtHome() {}
  /// What stands in the own club, also while another one is shown. To be asked before setAtHome().
  virtual ClubContent ownClub() const { return ClubContent::capture(*InterfaceMgr::g_map); }
};
inline Slot<IVisits> g_visits;

}  // namespace velora
