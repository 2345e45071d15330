#pragma once

// What others ask of the private rooms, besides IStateRoomMgr.
//
// Coming home from a friend's club or a party shows the player's own rooms again:
// InterfaceMgr::g_stateRoomMgr->createStateRoomDec(), which ClubContent::restore() calls by itself.

#include "app/InterfaceMgr.h"

namespace rtppkg {
struct CSTCPRoomDecoration;
}

namespace velora {

struct IPrivateRooms {
  virtual ~IPrivateRooms() = default;
  /// One of the two lists of friends is there, from which the rooms' guests are dressed.
  virtual void createGuestFriend(bool /*privateList*/) {}
  /// Belongs to each save of the club, which goes out first: brings the rooms back as they are.
  virtual void sendEditSRoom() {}
  /// The club has grown by so many tiles, and the rooms move along.
  virtual void updatePos(int /*dx*/, int /*dy*/) {}
  /// Shows those of a party's host. Guests of the party may walk there; the map's strip beside the hall is
  /// open to them (setSpWidth) as far as there are rooms.
  virtual void enterParty(const rtppkg::CSTCPRoomDecoration&) {}
};

inline Slot<IPrivateRooms> g_privateRooms;

}  // namespace velora
