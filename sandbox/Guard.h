#pragma once

// What keeps players from cheating. Tests foretell what is drawn, and set what players own by developers'
// commands; where real players come, neither may be.

#include "sandbox/World.h"

namespace velora::sandbox {

struct Guard {
  static constexpr const char* kName = "guard";
  static constexpr bool kUnwritten = true;
  bool obeys = true;  // developers' commands
};

/// To be called before anybody can come: from now on draws hang on a secret of this world (Chance.h).
void guard(World& world, bool obeys);

}  // namespace velora::sandbox
