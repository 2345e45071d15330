/*
 * Finds a tile for the dance floor by searching the whole room, and buys the piece there.
 */
#include "features/tasks/guide/DanceFloor.h"

#include "club/GameMap.h"
#include "features/building/IBuilding.h"

namespace velora {

RoomTile DanceFloor::place() {
  constexpr RoomTile kWanted{4, 7};
  const GameMap& map = *InterfaceMgr::g_map;
  // Also the answer when no tile is free.
  RoomTile best = kWanted;
  int nearest = INT32_MAX;
  for (int x = 0; x < map.sizeX(); ++x) {
    for (int y = 0; y < map.sizeY(); ++y) {
      const int far = (x - kWanted.x) * (x - kWanted.x) + (y - kWanted.y) * (y - kWanted.y);
      // Of equally near tiles the first one found stays: (3, 7) goes before (5, 7).
      if (far >= nearest || !map.canAddFurniture(kDecoration, {x, y}, 0)) continue;
      best = {x, y};
      nearest = far;
    }
  }
  return best;
}

bool DanceFloor::isThere() {
  return static_cast<bool>(InterfaceMgr::g_map->findFurniture(kDecoration));
}

bool DanceFloor::buy() {
  return g_building->buy(kDecoration, place());
}

}  // namespace velora
