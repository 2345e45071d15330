#pragma once

// The player's friends, for everybody who shows one or asks about them.
//
//   for (const Ref<BuddyInfo>& buddy : g_friendList->getBuddiesInfo()) ...
//   if (const auto buddy = g_friendList->getBuddyInfo(uin)) show(buddy->name(), buddy->urlPortrait);
//
// The king stands first, then the official account, then everybody else by the club's comfort. The player is
// in the list too. It comes a moment after signing in and anew every half hour, which BUDDY_INFO_LOADED
// tells; all entries are new ones then. Names of friends are text of other players.

#include <cstdint>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "base/Ref.h"
#include "base/Signal.h"
#include "wire/UInt64.h"

namespace velora {

struct BuddyInfo : Counted {
  enum Type { TYPE_PUBLIC = 1, TYPE_PRIVATE };

  int seqNum = 0;  // the place in the list, from 1
  std::uint32_t uinKX = 0;
  std::uint32_t comfort = 0, level = 0;
  std::string urlPortrait = "res/actor/portrait.png";
  std::uint32_t avatarID = 0;  // the outfit
  wire::UInt64 hireByKX;       // for whom the friend works, 0 for nobody
  std::uint32_t startEmployTime = 0;
  std::uint32_t hot = 0;
  Type buddyType = TYPE_PUBLIC;  // the list that it came from
  std::uint32_t nVipLv = 0;      // membership of the game, 0 for none
  // Of other platforms, once they have been asked for (BuddyTiers.h).
  bool bLoadVip = false, bLoadSylexVip = false;
  int nVermoVip = 0, nCalixVip = 0, nDunmarVip = 0, nSylexVip = 0, nVipKX = 0;
  bool bCalixVipYear = false, bCalixLuxury = false, nVipKXYear = false;
  std::uint32_t partyRoomId = 0;  // of the party that the friend holds, 0 for none
  std::uint32_t gender = 0;

  /// The account number, as long as no name is known.
  std::string name() const { return name_.empty() ? std::to_string(uinKX) : name_; }
  void setName(const std::string& name) { name_ = name; }
  bool hasDetail() const { return !name_.empty(); }
  bool isHired() const { return hireByKX.low() != 0; }

 private:
  std::string name_;
};

struct IFriendList {
  virtual ~IFriendList() = default;
  virtual const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const {
    static const std::vector<Ref<BuddyInfo>> nobody;
    return nobody;
  }
  /// None for somebody who is not in the list.
  virtual Ref<BuddyInfo> getBuddyInfo(std::uint32_t /*uinKX*/) const { return nullptr; }
  /// The player's own entry, or none.
  virtual Ref<BuddyInfo> getMyInfo() const { return nullptr; }
  /// How many friends there are besides the player.
  int getBuddiesNum() const { return std::max(static_cast<int>(getBuddiesInfo().size()) - 1, 0); }
  /// Asks for the list now, and again every half hour.
  virtual void sendGetAllInfo() {}
  /// Whether the king is also one of the player's friends, to whom gifts can go.
  virtual bool isKingFriend() const { return false; }
  /// Whether a spy may be sent to somebody's club: the king's is open to friends only.
  virtual bool canSetSpyInKing(std::uint32_t /*uin*/) const { return true; }

  /// Name and head picture of somebody who need not be in the list, as far as they are known.
  struct Detail {
    std::string name, urlPortrait;
  };
  virtual Detail detailOf(std::uint32_t /*uin*/) const { return {}; }
  /// Finds out the names and head pictures of such people. BUDDY_INFO_LOADED tells when there are new ones.
  virtual void askDetails(const std::vector<std::uint32_t>& /*uins*/) {}
};

inline Slot<IFriendList> g_friendList;

/// Tells who has just become the player's friend, at a party or in the chat. The list knows of it later.
///
///   rt::the<NewFriends>().made.listen(scope_, [this](std::uint32_t uin) { … });
struct NewFriends {
  Signal<std::uint32_t> made;
};

}  // namespace velora
