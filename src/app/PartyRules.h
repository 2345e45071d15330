#pragma once

// Parties: rules that several features and the built-in world share.

#include <cstdint>

#include "app/GDef.h"

namespace velora {

struct PartyRules {
  static constexpr int kHostLevel = 25;  // of the club that gives one; guests need GDef::PARTY_JOIN_LEVEL
  static constexpr std::uint32_t kLasts = 3600;     // s that a player's party does
  static constexpr std::uint32_t kDanceLasts = 30;  // s that two dance together

  static constexpr std::uint32_t kMasquerade = 1;  // a theme, of parties, outfits and furniture
  /// Masquerades bring candies, and costumes are got for them: an item, and how many can be won in a day.
  static constexpr std::uint32_t kCandy = 12014, kCandiesADay = 100;

  /// Whether a drink for somebody else, a row of interactRewards.table, takes a higher membership than one whose
  /// rights say `wineLv`.
  static constexpr bool isForHigher(std::uint32_t drink, std::uint32_t wineLv) {
    return drink >= 5 && wineLv < drink;
  }

  /// Whether a piece of furniture brings dice duels, or the quiz, into a room.
  static constexpr bool isDiceTable(int id) {
    return id == GDef::DICE_FRN_ID || id == GDef::DICE_TEMP_FRN_ID;
  }
  static constexpr bool isPoet(int id) { return id == GDef::POEM_FRN_ID || id == GDef::POEM_FRN_TEMP_ID; }
};

}  // namespace velora
