#pragma once

// What other features ask about the dated activities: activities->isActive("National").

#include <string_view>

#include "app/InterfaceMgr.h"

namespace velora {

struct IActivities {
  virtual ~IActivities() = default;
  /// Whether the server's time lies within an activity.
  virtual bool isActive(std::string_view /*key*/) const { return false; }
};

inline Slot<IActivities> activities;

}  // namespace velora
