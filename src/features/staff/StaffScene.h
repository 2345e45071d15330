#pragma once

// Puts the staff of the club that is shown to work, whenever GENERATOR_WORKER asks for it: the owner behind
// the first counter, the hired bartender behind the second, the DJ at the first desk, the lead dancer on the
// first platform, guard and waiter on the floor. Behind further counters, desks and platforms stands somebody
// without a name.
//
// After a change of the own staff, and after pieces were moved, it asks for that itself, as soon as the
// player's club runs again. Names that come late take their places, too.

#include <memory>
#include <optional>
#include <vector>

#include "features/staff/ClubStaff.h"
#include "features/staff/HireActor.h"

namespace velora {

class StaffScene {
 public:
  StaffScene();

  void place();
  void removeAllHireActor() { onFloor_.clear(); }

 private:
  void placeIfStale();
  static std::optional<HireInfo> ownerOf(const ClubStaff& staff);
  static std::string namesOf(const ClubStaff& staff);

  std::vector<std::unique_ptr<HireActor>> onFloor_;
  bool stale_ = false;
  std::string names_;  // by which they were placed
  Scope scope_;
};

}  // namespace velora
