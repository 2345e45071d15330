#pragma once

// The furniture of the player's own party rooms, up to three, apart from the club's. A party can be given in
// the club as it is, or in one of them.
//
// The club reply brings the sets, later replies a new one for a single room. Only a party room's save does;
// that of the club leaves them alone.

#include <array>
#include <optional>

#include "app/GDef.h"
#include "features/building/decoration.schema.h"
#include "features/party/own-party.schema.h"

namespace velora {

struct PartyRoomContent {
  cspkg::CSClubDecorationList furnitures;

  bool isFurnitureExist(std::uint32_t id, std::uint32_t endUseTime) const;
};

class PartyRooms {
 public:
  static constexpr int kRooms = 3;

  /// Where the next party takes place: a party room, or GDef::PARTY_MAIN_ROOM for the club as it is.
  std::uint32_t createPartyType = GDef::PARTY_MAIN_ROOM;

  /// Takes all that the server has stored.
  void updateRooms(const cspkg::CSPartyDecoration& rooms);
  void updatePartyRoom(int room, const cspkg::CSClubDecorationList& furniture);
  /// None for a room that has never been furnished.
  const PartyRoomContent* getPartyRoomContent(int room) const;
  bool isFurnitureExist(std::uint32_t id, std::uint32_t endUseTime) const;

 private:
  std::array<std::optional<PartyRoomContent>, kRooms> rooms_;
};

}  // namespace velora
