#pragma once

// The guard and the waiter, who stand on the club's floor near the door. The guard wears a badge; the waiter
// makes room for furniture. Over the waiter of the player's club a button comes up when there are tips to
// collect.

#include <memory>

#include "actors/Actor.h"
#include "features/staff/ClubStaff.h"
#include "features/staff/HireTip.h"
#include "shell/legacy/UITooltip.h"

namespace velora {

class HireActor {
 public:
  explicit HireActor(const HireInfo& who);
  ~HireActor();
  HireActor(const HireActor&) = delete;
  HireActor& operator=(const HireActor&) = delete;

  static constexpr RoomTile kGuard{2, 0}, kWaiter{3, 0};  // the waiter's while it is free

 private:
  /// The guard's name, which else lies on the waiter's and under the tips.
  void moveNameAside();
  void wearBadge();
  void carryTips();
  void updateTips();

  const HireInfo who_;
  Ref<Actor> actor_;
  std::unique_ptr<HireTip> tip_;
  Ref<rt::Clip> fee_;
  UITooltip feeTip_;
  Scope scope_;
};

}  // namespace velora
