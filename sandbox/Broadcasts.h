#pragma once

// How the features' rules tell all players something, such as who has won a prize:
//
//   world().the<Broadcasts>().announce(
//       {.msgType = cspkg::CS_BROCAST_TYPE_FLOWER, .name = giver, .nameTo = other});

#include "features/messages/notices.schema.h"

namespace velora::sandbox {

struct Broadcasts {
  virtual ~Broadcasts() = default;
  /// It gets its time here, and stands in the polls of the next ten minutes.
  virtual void announce(cspkg::CSBroadcastMsg) {}
};

}  // namespace velora::sandbox
