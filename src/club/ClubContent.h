#pragma once

// What stands in a club, as one value: furniture, floor, wall and door, each piece with its number and the
// end of its use.
//
//   const ClubContent own = ClubContent::capture(map);   // before the club changes, or another one is shown
//   ...
//   map.createMap(background, width, height);            // only after a visit: the room is no part of it
//   own.restore(map);
//
// Pieces come back where they stood, without a test whether they may stand there. A stored club of the server
// is such a value too: ClubContent{reply.clubDecoration}.restore(map).
//
// The private rooms beside the player's own club come back with it. Furnishing the club leaves them standing.

#include "club/GameMap.h"

namespace velora {

struct ClubContent {
  cspkg::CSClubDecorationList layout;

  static ClubContent capture(const GameMap& map) { return {map.getDecoration()}; }
  /// Whatever else stands there goes.
  void restore(GameMap& map) const {
    const auto held = map.getFurnitureList();  // whose pictures the new pieces take
    map.removeAllFurniture();
    map.onDecoration(layout);
    if (GameMap::isOwnClub() && !InterfaceMgr::g_controller->isBuilding())
      InterfaceMgr::g_stateRoomMgr->createStateRoomDec();
  }
};

}  // namespace velora
