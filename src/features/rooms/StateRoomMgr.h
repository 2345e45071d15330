#pragma once

// The player's private rooms, up to three beside the club: what the server says of them, what of it stands on
// the map, and all that the player does about them.
//
// The stored record holds everything. Answers change it wherever the player is; the map shows it only at
// home, and not while the club is furnished. Once a second the manager looks what has changed: a party whose
// time is over is told to the server, a new one sits down, and hearts and dice are hung up where they are
// due. So nothing gets lost that was refused, came late or never came.
//
// Nobody furnishes a room here. Each save of the club brings the rooms back as the record has them.

#include <array>
#include <cstdint>

#include "features/building/codes.schema.h"
#include "features/rooms/IPrivateRooms.h"
#include "features/rooms/RoomScene.h"
#include "features/rooms/private-rooms.schema.h"
#include "shell/Act.h"

namespace velora {

class StateRoomMgr : public IStateRoomMgr, public IPrivateRooms {
 public:
  StateRoomMgr();

  // --- the rooms ---

  void onGetInfo(const cspkg::CSRoomInfomation&);
  /// None for a room that is still locked.
  const cspkg::CSRoom* getRoomInfo(int room) const;
  const cspkg::CSRoomInfomation& getAllInfo() const { return info_; }
  int getStateRoomUnlockNum() const override { return static_cast<int>(info_.roomList.roomList.size()); }

  void createStateRoomDec() override;
  /// Shows a friend's rooms beside the friend's club, which the map has already.
  void endBuddyHome(const cspkg::CSRoomInfomation&);
  void enterParty(const rtppkg::CSTCPRoomDecoration&) override;
  void updatePos(int dx, int dy) override;
  void eachSRoomFrn(int room, const std::function<void(Furniture&)>& call) override;

  void sendUnlockSRoom() override;
  void sendEditSRoom() override;

  // --- what they bring the club ---

  int getComfortAdd() const override;
  double getComfortPerAdd() const override;

  // --- guests ---

  void createGuestFriend(bool privateList) override;
  /// A picture of one of the two, for screens; empty while it isn't known who they are.
  std::string pictureOf(int room, int slot) const;
  void sendClickRed(int room);
  void sendDiceBegin(int room);
  /// A flag for each die: 1 to throw it again.
  void sendDiceResultReq(int room, const std::vector<std::uint32_t>& again);

  // --- choosing the guests, by the older screens (older/GuestRequests.cpp) ---

  /// Other guests to choose from, for gold or for paper money.
  void freshGuest(bool gold);
  std::uint32_t getFreeNum() const { return info_.freeCountLeft; }
  /// Keeps a guest from the list for later, and lets one go.
  void addGuestToList(int index);
  void removeListGuest(int index);
  void unlockList();
  /// Asks in which room, and serves the guest there: one from the list, or one who was kept.
  void callGuest(int index) { call(false, index); }
  void callListGuest(int index) { call(true, index); }
  void callGuestReal(int room) { serve(false, room); }
  void callListGuestReal(int room) { serve(true, room); }
  /// Ends a stay at once, for gold.
  void speedUpService(int room);

 private:
  /// What the server is asked for again and again, one request at a time.
  struct Query {
    bool out = false;
    std::int64_t notBefore = 0;  // seconds
  };

  cspkg::CSRoom* roomOf(std::uint32_t roomId);
  /// For a deed's isDone: whether this part of the record is another one than now.
  template <class Part>
  std::function<bool()> changes(Part cspkg::CSRoomInfomation::*part) const {
    return [this, part, before = info_.*part] { return info_.*part != before; };
  }

  bool showsOwn() const;
  void clear();
  Obstacle mayUnlock() const;
  void addDefaultRoom();

  void onSecond();
  void freshGuestTime();
  void sendGuestFinish(int room);
  /// Seats who is missing, and hangs up hearts and dice.
  void update();
  /// None for somebody who can't be shown, or not yet.
  std::optional<int> lookOf(const cspkg::CSGuest& party, int slot) const;

  void onHeart(const cspkg::CSRoomSystemClickRedHeartRsp& heart, RoomTile tile);
  void takeLevel(cspkg::CSRoom& room, std::uint32_t exp, std::uint32_t level);
  void onDiceBegun(const cspkg::CSRoomSystemBeginDiceRsp& begun);

  void call(bool kept, int index);
  void serve(bool kept, int room);
  void takeLists(const cspkg::CSGuestList* offered, const cspkg::CSGuestInOrderList* kept);

  cspkg::CSRoomInfomation info_;
  RoomScene scene_;
  bool own_ = false;  // the map was given the player's own rooms last
  Busy unlocking_, board_;
  std::array<bool, 2> friends_{};  // which lists of friends have come
  Query refresh_;
  std::array<Query, PrivateRoom::kMost> finish_;
  std::array<Busy, PrivateRoom::kMost> hearts_;
  Busy dice_;              // there is one window for all
  cspkg::CSGuest called_;  // for whom a room is being chosen; the lists may change meanwhile
  Scope question_, scope_;
};

}  // namespace velora
