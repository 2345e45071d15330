#pragma once

// What waits for the player in the message window.

#include "app/InterfaceMgr.h"

namespace velora {

struct IMsgGift {
  virtual ~IMsgGift() = default;
  /// Messages, gifts and news that wait for the player.
  virtual int getMsgNum() const { return 0; }
  /// Asks the server for all of them: something has been put there.
  virtual void sendGetAllMsg() {}
};

inline Slot<IMsgGift> g_msgGift;

}  // namespace velora
