#pragma once

// What a piece of furniture costs, in which money, and when it can be bought.
//
// Pure functions of its row, by which both the building mode and the game server go.

#include <cstdint>

#include "club/FurnitureRow.h"

namespace velora::sale {

/// Whether it is bought, taken back and sold on the side of paper money, which comes before gold.
bool isForMoney(const FurnitureRow::Row& row);
/// What one piece costs; 0 for one that has no price.
std::uint32_t price(const FurnitureRow::Row& row);
/// Whether the building mode offers it to everybody. Some pieces have a season, in local time.
bool isOffered(const FurnitureRow::Row& row, std::int64_t now);
/// The level from which it can be bought. `earlier` are the levels by which a membership lets pieces for gold
/// come sooner.
int level(const FurnitureRow::Row& row, int earlier = 0);
/// Until when one that is bought now can be used, in seconds; 0 for ever.
std::uint32_t endUseTime(const FurnitureRow::Row& row, std::uint32_t now);

}  // namespace velora::sale
