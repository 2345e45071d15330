#pragma once

// What the rating stars bring that the player collects: money, experience, materials, now and then a vampire
// or a prize.

#include <functional>
#include <optional>

#include "actors/score.schema.h"
#include "base/Scope.h"

namespace velora {

/// What a star leaves for the player to pick up. Money and experience are pending until then (GameUser).
struct StarGains {
  std::uint32_t money = 0;
  int exp = 0;
  std::vector<cspkg::CSDropMaterial> materials;
};

/// The player has picked them up.
void collectGains(const StarGains& gains);

/// Puts one star's result into effect. `drop` gets the gains; without it they are the player's at once. True
/// when the star came with a prize, which the player is told.
bool takeScore(const cspkg::CSScore& score, const std::function<void(const StarGains&)>& drop = {});

/// Collects the star of an ordinary guest. `done` hears whether a prize was won; none when that failed.
void collectScore(Scope& scope, std::function<void(std::optional<bool> won)> done);

}  // namespace velora
