#pragma once

// Close friends, for other features: the shop sells some seeds only to those who have one, and in the garden
// close friends help each other.

#include <cstdint>

#include "app/InterfaceMgr.h"

namespace cspkg {
struct CSDearFriendGetDearFriendRsp;
}

namespace velora {

struct ICloseFriends {
  virtual ~ICloseFriends() = default;
  /// The level of closeness with the closest friend.
  virtual int getMaxCloseFriendLevel() const { return 0; }
  virtual bool isCloseFriend(std::uint32_t /*uin*/) const { return false; }
  /// Brings a close friend closer, and tells of a new level.
  virtual void addExp(std::uint32_t /*uin*/, std::uint32_t /*amount*/) {}
  /// Takes what the server keeps.
  virtual void initCloseFriends(const cspkg::CSDearFriendGetDearFriendRsp&) {}
  /// Names, sexes and levels, as far as the friend list knows them.
  virtual void addDetails() {}
};
inline Slot<ICloseFriends> g_closeFriends;

}  // namespace velora
