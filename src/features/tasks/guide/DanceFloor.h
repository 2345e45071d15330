#pragma once

// The dance floor that the guide lets a new player buy, drag into its place and save.

#include "club/Tiles.h"

namespace velora {

struct DanceFloor {
  static constexpr int kDecoration = 20001;

  /// Where it is to stand: in the middle of the room, or as near to that as there is a place.
  static RoomTile place();
  static bool isThere();
  /// Puts one there and selects it. False when the player can't have it.
  static bool buy();
};

}  // namespace velora
