#pragma once

// What the rating stars bring that the player collects: money, experience, materials, now and then a vampire
// or a prize.

#include <functional>
#include <optional>

#include "base/Scope.h"

namespace cspkg {
struct CSScore;
}

namespace velora {

/// Puts one star's result into effect. True when it came with a prize, which the player is told.
bool takeScore(const cspkg::CSScore& score);

/// Collects the star of an ordinary guest. `done` hears whether a prize was won; none when that failed.
void collectScore(Scope& scope, std::function<void(std::optional<bool> won)> done);

}  // namespace velora
