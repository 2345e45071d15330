#pragma once

// One spot of the garden: what stands there, how far it is, and what is said of it. Nothing here shows
// anything.
//
// Pot i of the plant area and place i of the show area are the same spot. Two rows of them lie along the
// club's left front edge, each on four tiles.

#include <string>

#include "club/Tiles.h"
#include "features/garden/GardenRules.h"

namespace velora {

struct GardenSpot {
  enum Type { Planting, Show, PartyShow, Expand };
  enum Status { STATUS_NONE, STATUS_SEED, STATUS_CHILD, STATUS_ADULT, STATUS_OLD };

  Type type = Planting;
  std::uint32_t id = 0;                    // of the seed or the flower; 0 for an empty one
  cspkg::CSFlowerPlanting plantInfo = {};  // of a plant
  std::uint32_t endTime = 0;               // of a flower on show

  static GardenSpot of(const cspkg::CSFlowerPlanting& plant) {
    return {.type = Planting, .id = plant.id, .plantInfo = plant};
  }
  template <class Flower>
  static GardenSpot of(Type type, const Flower& flower) {
    return {.type = type, .id = flower.id, .endTime = flower.endTime};
  }

  Status statusAt(std::int64_t now) const;
  /// "" for an empty one. Without its seed's row a plant looks like any seed.
  std::string pictureAt(std::int64_t now, const cspkg::CSResSeed* seed) const;
  std::string tipAt(std::int64_t now, const cspkg::CSResSeed* seed, bool atHome) const;

  // --- places, by the depth of the room ---

  /// The front corner of its four tiles.
  static RoomTile cornerOf(int index, int roomHeight);
};

/// What a refusal of the server means to the player (CS_GARDEN_ERROR_).
std::string gardenError(std::uint32_t code);

}  // namespace velora
