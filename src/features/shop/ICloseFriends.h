#pragma once

// What the shop asks of friendships: some seeds are only for those who have a close friend.

#include "app/InterfaceMgr.h"

namespace velora {

struct ICloseFriends {
  virtual ~ICloseFriends() = default;
  /// The level of closeness with the closest friend.
  virtual int getMaxCloseFriendLevel() const { return 0; }
};
inline Slot<ICloseFriends> closeFriends;

}  // namespace velora
