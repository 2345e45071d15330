/*
 * Describes friends for the message features and gives them one slot through which to ask for
 * them. The defaults answer as for a player without friends: an empty list, null for a person,
 * false for the king. Callers therefore have to check the Ref they get.
 */
#pragma once

// What messages, gifts and boards ask of the player's friends.

#include <cstdint>
#include <string>
#include <vector>

#include "app/InterfaceMgr.h"
#include "base/Ref.h"

namespace velora {
inline namespace friendsOfMessages {

struct BuddyInfo : Counted {
  std::uint32_t uinKX = 0, level = 0;
  std::string urlPortrait;
  // Falls back to the number, so it is never empty; hasDetail tells whether a real name is there.
  std::string name() const { return name_.empty() ? std::to_string(uinKX) : name_; }
  void setName(const std::string& name) { name_ = name; }
  bool hasDetail() const { return !name_.empty(); }

 private:
  std::string name_;
};

struct IFriendList {
  virtual ~IFriendList() = default;
  virtual const std::vector<Ref<BuddyInfo>>& getBuddiesInfo() const {
    static const std::vector<Ref<BuddyInfo>> nobody;
    return nobody;
  }
  virtual Ref<BuddyInfo> getBuddyInfo(std::uint32_t /*uinKX*/) const { return nullptr; }
  virtual Ref<BuddyInfo> getMyInfo() const { return nullptr; }
  // One entry of the list isn't counted: 5 entries give 4, and an empty list gives 0. The cast
  // comes before the subtraction, as an unsigned size would wrap.
  int getBuddiesNum() const { return std::max(static_cast<int>(getBuddiesInfo().size()) - 1, 0); }
  virtual bool isKingFriend() const { return false; }
};

inline Slot<IFriendList> friendList;

}  // namespace friendsOfMessages
}  // namespace velora
