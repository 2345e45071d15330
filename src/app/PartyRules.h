#pragma once

// Parties: rules that several features and the built-in world share.

#include "app/GDef.h"

namespace velora {

struct PartyRules {
  static constexpr int kHostLevel = 25;  // of the club that gives one; guests need GDef::PARTY_JOIN_LEVEL

  /// Whether a piece of furniture brings dice duels, or the quiz, into a room.
  static constexpr bool isDiceTable(int id) {
    return id == GDef::DICE_FRN_ID || id == GDef::DICE_TEMP_FRN_ID;
  }
  static constexpr bool isPoet(int id) { return id == GDef::POEM_FRN_ID || id == GDef::POEM_FRN_TEMP_ID; }
};

}  // namespace velora
