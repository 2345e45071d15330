#pragma once

// What the screens say about the player's five vampires.

#include <string>

#include "tables/figures.schema.h"

namespace velora {

/// One kind as the player has it now, or its first row as long as it has never come.
struct VampireRow {
  const cspkg::CSResNeutralVampireAttr* row = nullptr;  // none when the tables lack it
  int gained = 0, needed = 0;  // experience since this level began, and that it takes; both 0 at the last one
  int threshold = 0;           // the day's rating that invites it

  static VampireRow of(int type);
  bool invitedToday() const;
  /// From 0 to 1.
  double progress() const;
  std::string expTip() const;
  /// "80/180", or that it has come.
  std::string invitation() const;
};

}  // namespace velora
