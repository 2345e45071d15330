#pragma once

// What most deeds need, as an Obstacle for who lacks it, and none for all others:
//
//   if (const Obstacle obstacle = needsGold(price)) return obstacle.tell();    // leads to the recharge

#include <cstdint>

#include "shell/Obstacle.h"

namespace velora {

Obstacle needsGold(std::int64_t price);
Obstacle needsMoney(std::int64_t price);
/// `lacking` says what can't be done without it; a potion is offered.
Obstacle needsStamina(int points, const std::string& lacking);
/// Of the club.
Obstacle needsLevel(int level);

}  // namespace velora
