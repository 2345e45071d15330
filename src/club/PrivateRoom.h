#pragma once

// The private rooms beside the club: what the next one takes, and where each lies. The club and the servers
// go by the same rules.
//
// Rooms are unlocked in turn and counted from 0, the first at the club's front corner. Each has a square of
// tiles along the club's right front side. What stands in a room is placed from the room's back corner, so
// that the rooms move along when the club grows.

#include <cstdint>

#include "club/Tiles.h"

namespace velora {

struct PrivateRoom {
  static constexpr int kMost = 3;
  static constexpr int kClubLevel = 30;
  static constexpr std::uint32_t kFirstStyle = 36001;

  std::uint32_t price;    // paper money
  int expansion;          // that the club needs
  const char* condition;  // how the player is told of it

  static const PrivateRoom& at(int room) {
    static constexpr PrivateRoom kRooms[kMost] = {
        {1'000'000, 0, ""}, {40'000'000, 17, "扩建面积19*19"}, {80'000'000, 21, "扩建面积21*21"}};
    return kRooms[room];
  }
  /// The tile of a room's back corner.
  static constexpr RoomTile corner(int room, TileSize club) {
    return {club.width, club.height - GDef::SP_ROOM_LENGTH * (room + 1)};
  }
};

}  // namespace velora
