#pragma once

// What stands beside the club on the map: the private rooms' floors, furniture and guests, whoever owns them.
//
// The map may take it away by itself: another scene takes all, furnishing the club the guests. So whoever
// asks for a piece or a guest gets what is there now.

#include <array>
#include <vector>

#include "actors/Actor.h"
#include "club/Furniture.h"
#include "club/PrivateRoom.h"
#include "features/building/decoration.schema.h"

namespace velora {

class RoomScene {
 public:
  static constexpr int kGuests = 2;  // of a party

  /// Lays out a room beside the club that the map shows. What the tables don't know, and walls and doors, are
  /// left out.
  void build(int room, const std::vector<cspkg::CSClubDecorationItem>& items);
  void clear();
  /// After the club has grown. The guests leave.
  void moveBy(int dx, int dy);
  const std::vector<Ref<Furniture>>& pieces(int room) const { return rooms_[room].pieces; }

  /// Seats somebody on the first sofa with a free place. Without one they stand at the club's entrance.
  void seat(int room, int slot, int npcID);
  /// None while nobody is there.
  Ref<Actor> guest(int room, int slot) const;
  void sendAway(int room);

 private:
  struct Guest {
    Ref<Actor> actor;
    Ref<Furniture> sofa;
  };
  struct Room {
    std::vector<Ref<Furniture>> pieces;
    std::array<Guest, kGuests> guests;
  };
  std::array<Room, PrivateRoom::kMost> rooms_;
};

}  // namespace velora
